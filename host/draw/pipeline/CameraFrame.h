#pragma once
// One drawing of one camera. Used by the host's drawing alone.
#include <vector>

#include "host/draw/DrawList.h"
#include "host/draw/light/SceneLight.h"
#include "host/draw/pipeline/RendererData.h"
#include "host/draw/post/Volume.h"

namespace host {

// What a camera and its overlays draw into: their part of the screen or of the target texture, or, where that won't do,
// a target of their own that is brought there in the end.
class CameraPicture {
 public:
  CameraPicture(Gpu& gpu, const Camera& camera);
  ~CameraPicture() { RenderTexture::Release(own_); }
  CameraPicture(const CameraPicture&) = delete;

  bool IsEmpty() const { return width_ < 1 || height_ < 1; }
  // Decides, once, whether it needs a target of its own.
  void Open(const Camera& camera, bool post);
  RenderTexture* Own() const { return own_; }
  TargetDescription Description() const;
  void Aim();
  void CopyTo(RenderTexture& texture);
  // Brings its own target to the destination through a material, and draws there from then on.
  void Finish(Material* material = nullptr);

 private:
  TargetDescription Destination() const;

  Gpu& gpu_;
  Ref<RenderTexture> destination_, own_;  // no destination: the screen
  int x_, y_, width_, height_;
  bool open_ = false;
};

class CameraFrame {
 public:
  // `last`: no other camera draws into the picture after this one.
  static void Draw(host::Camera& camera, CameraPicture& picture, bool overlay, bool last);

  host::Camera& Camera() const { return *view_.camera; }
  host::Gpu& Gpu() const { return *host::Gpu::Current(); }
  CameraPicture& Picture() const { return *picture_; }
  const DrawList::View& View() const { return view_; }
  const SceneLight& Light() const { return light_; }
  VolumeStack& Volumes();
  DrawList& Seen() { return seen_; }
  DrawList& Cull(unsigned layers);
  bool HasPostEffects() const { return post_; }
  bool NeedsDepthTexture() const { return depth_; }
  // Whether nothing is drawn into the picture after the running pass.
  bool IsLastPass() const;

  // Before each call, since a pass may have drawn another camera meanwhile. None is the picture.
  void Aim(RenderTexture* target);
  RenderTexture* Temporary(PropertyId name, const TargetDescription& description);
  void Release(PropertyId name);

 private:
  struct Named {
    PropertyId name;
    Ref<RenderTexture> texture;
  };
  void Run(host::Camera& camera, bool overlay);
  void DrawShadows();
  void RunPasses();
  void Publish();
  void End();

  CameraPicture* picture_ = nullptr;
  DrawList::View view_;
  SceneLight light_;
  DrawList seen_, other_;
  VolumeStack volumes_;
  PassQueue queue_;
  std::vector<std::shared_ptr<RenderPass>> held_;  // the camera's own, which a pass may remove
  std::vector<Named> temporaries_;
  size_t running_ = 0;
  bool last_ = false, post_ = false, depth_ = false, mirrored_ = false, blended_ = false;
};

}  // namespace host
