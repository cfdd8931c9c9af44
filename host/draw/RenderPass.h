#pragma once
#include <span>
#include <string>
#include <vector>

#include "host/draw/PropertyBlock.h"
#include "host/draw/Texture.h"

namespace host {

class Camera;
class CameraFrame;
class Material;
class Mesh;
class VolumeStack;

// Data files hold these numbers. The camera's own steps lie between them, so a pass at BeforeOpaques runs before them.
enum class PassEvent {
  BeforePrePasses = 150,
  BeforeOpaques = 250,
  Opaques = 275,
  AfterOpaques = 300,
  Skybox = 375,
  AfterSkybox = 400,
  CameraTextures = 425,
  BeforeTransparents = 450,
  Transparents = 475,
  AfterTransparents = 500,
  BeforePost = 550,
  Post = 575,
  AfterPost = 600,
};

constexpr int kLastOpaqueQueue = 2500;

// Which of the things in sight to draw.
struct RenderFilter {
  int firstQueue = 0, lastQueue = 5000;
  unsigned layers = ~0u;
  Material* overrideMaterial = nullptr;
  // Only things whose own shader has one of these tags. None: the three that cameras draw by themselves (see Shader.h).
  std::span<const PropertyId> shaderTags{};

  static RenderFilter Opaque(unsigned layers = ~0u) { return {0, kLastOpaqueQueue, layers}; }
  static RenderFilter Transparent(unsigned layers = ~0u) { return {kLastOpaqueQueue + 1, 5000, layers}; }
};

// What a pass can do while its camera draws. Every call takes effect at once.
class PassContext {
 public:
  explicit PassContext(CameraFrame& frame) : frame_(frame) {}

  host::Camera& Camera() const;
  // Size and format of the camera's picture, with render scale; without depth and with one sample.
  TargetDescription Description() const;
  // The volumes as they hold for this camera.
  VolumeStack& Volumes() const;

  // Whether anything of these layers is in sight.
  bool Sees(unsigned layers) const;
  void DrawRenderers(const RenderFilter& filter);
  // The same for what the camera would see with this culling mask instead of its own.
  void CullAndDrawRenderers(unsigned cullingMask, const RenderFilter& filter);
  void DrawMesh(Mesh& mesh, const Mat4& world, Material& material, int submesh = 0, const PropertyBlock* properties = nullptr) {
    DrawInstanced(mesh, {&world, 1}, material, submesh, properties);
  }
  void DrawInstanced(Mesh& mesh, std::span<const Mat4> worlds, Material& material, int submesh = 0,
                     const PropertyBlock* properties = nullptr);
  // Draws `source` over the whole of `target` with a material, which reads it as _MainTex. None for either, or both, is
  // the camera's picture.
  void Blit(Texture* source, RenderTexture* target, Material* material = nullptr);

  // Where this pass's next draws and clears go; none is the camera's picture.
  void Target(RenderTexture* target) { target_ = target; }
  void Clear(const Color& color, bool depth = true);
  // A target that lives until it is released or the camera is done. The same name and description give the same one,
  // and shaders read it by that name.
  RenderTexture* Temporary(PropertyId name, const TargetDescription& description);
  void ReleaseTemporary(PropertyId name);
  // A temporary with a copy of what the camera has drawn so far.
  RenderTexture* Grab(PropertyId name);

  CameraFrame& Frame() const { return frame_; }  // for the host's own passes

 private:
  CameraFrame& frame_;
  RenderTexture* target_ = nullptr;
};

class RenderPass {
 public:
  RenderPass(std::string_view name, PassEvent event, int offset = 0) : name(name), event(int(event) + offset) {}
  virtual ~RenderPass() = default;
  // Right before Run, with the same context: for temporaries and the target.
  virtual void Configure(PassContext& context) {}
  virtual void Run(PassContext& context) = 0;
  // After the camera's last pass.
  virtual void FrameCleanup(PassContext& context) {}

  const std::string name;
  const int event;
  bool enabled = true;
};

}  // namespace host
