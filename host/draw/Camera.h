#pragma once
#include <array>
#include <memory>
#include <string_view>
#include <vector>

#include "host/draw/Texture.h"
#include "host/objects/Component.h"

namespace host {

class RenderPass;

// Skybox: the background colour where the Environment has none.
enum class ClearFlags : uint8_t { Color, Depth, Nothing, Skybox };
enum class CameraOption : uint8_t { Off, On, UsePipelineSettings };
enum class AntialiasingMode : uint8_t { None, Fast };  // Fast smooths edges as a post effect

// Sees the scene along its object's forward axis. Viewport points go from (0, 0) at the lower left to (1, 1); screen
// points are in pixels from the lower left; the z of both is the distance along the view direction.
class Camera : public Component {
  DESCRIBE(Camera, Component)

 public:
  // The first enabled one whose object is tagged "MainCamera"; none where there is none.
  static Camera* Main();
  // The enabled ones, in the order of drawing.
  static const std::vector<Camera*>& All();

  bool Orthographic() const { return v_.orthographic; }
  void Orthographic(bool orthographic) { v_.orthographic = orthographic; }
  float OrthographicSize() const { return v_.size; }  // half the height of what is seen
  void OrthographicSize(float size) { v_.size = size; }
  float FieldOfView() const { return v_.fieldOfView; }  // vertical
  void FieldOfView(float degrees) { v_.fieldOfView = degrees; }
  float NearClip() const { return v_.nearClip; }
  void NearClip(float distance) { v_.nearClip = distance; }
  float FarClip() const { return v_.farClip; }
  void FarClip(float distance) { v_.farClip = distance; }
  float Aspect() const;                                    // width by height, of the viewport
  unsigned CullingMask() const { return v_.cullingMask; }  // one bit a layer
  void CullingMask(unsigned mask) { v_.cullingMask = mask; }
  float Depth() const { return v_.depth; }  // the lowest is drawn first
  void Depth(float depth) { v_.depth = depth; }
  ClearFlags Clear() const { return v_.clear; }
  void Clear(ClearFlags clear) { v_.clear = clear; }
  const Color& BackgroundColor() const { return v_.background; }
  void BackgroundColor(const Color& color) { v_.background = color; }
  const Rect& Viewport() const { return v_.viewport; }  // part of the target, from 0 to 1
  void Viewport(const Rect& part) { v_.viewport = part; }
  // None: the screen.
  RenderTexture* TargetTexture() const { return v_.target; }
  void TargetTexture(RenderTexture* target) { v_.target = target; }
  Rect PixelRect() const;

  // An overlay camera is drawn only right after the cameras that name it, into their picture.
  bool IsOverlay() const { return v_.overlay; }
  void IsOverlay(bool overlay) { v_.overlay = overlay; }
  std::vector<Ref<Camera>>& Overlays() { return overlays_; }

  // Which of the pipeline's renderers draws it; -1: the default one.
  int RendererIndex() const { return v_.renderer; }
  void RendererIndex(int index) { v_.renderer = index; }
  bool IgnoreRenderScale() const { return v_.ignoreRenderScale; }  // as a camera with a target texture always does
  void IgnoreRenderScale(bool ignore) { v_.ignoreRenderScale = ignore; }
  bool AllowHdr() const { return v_.hdr; }
  void AllowHdr(bool allow) { v_.hdr = allow; }
  bool RenderPostProcessing() const { return v_.post; }
  void RenderPostProcessing(bool on) { v_.post = on; }
  AntialiasingMode Antialiasing() const { return v_.antialiasing; }
  void Antialiasing(AntialiasingMode mode) { v_.antialiasing = mode; }
  unsigned VolumeLayerMask() const { return v_.volumeLayers; }
  void VolumeLayerMask(unsigned mask) { v_.volumeLayers = mask; }
  // For "_CameraDepthTexture" and "_CameraOpaqueTexture". A camera that draws over the picture of another takes neither
  // from the pipeline's settings, nor its samples.
  CameraOption RequiresDepthOption() const { return v_.depthTexture; }
  void RequiresDepthOption(CameraOption option) { v_.depthTexture = option; }
  CameraOption RequiresColorOption() const { return v_.opaqueTexture; }
  void RequiresColorOption(CameraOption option) { v_.opaqueTexture = option; }
  bool RequiresDepthTexture() const;
  void RequiresDepthTexture(bool on) { v_.depthTexture = CameraOption(on); }
  bool RequiresColorTexture() const;
  void RequiresColorTexture(bool on) { v_.opaqueTexture = CameraOption(on); }
  bool ClearsColor() const { return !v_.overlay && (v_.clear == ClearFlags::Color || v_.clear == ClearFlags::Skybox); }

  // From the world to the camera's space, in which it looks along +z.
  Mat4 View() const;
  // Replaces what its transform gives.
  void View(const Mat4& view) {
    v_.view = view;
    v_.freeView = true;
  }
  Mat4 Projection() const;
  // Replaces what field of view, size and clip planes give; to clip space from -1 to 1.
  void Projection(const Mat4& projection) {
    v_.projection = projection;
    v_.freeProjection = true;
  }
  // Its projection with a plane in the camera's space as the near one: what lies where the normal points is kept.
  Mat4 ObliqueProjection(const Vec4& plane) const;
  // Left, right, bottom, top, near, far; of unit length, pointing inwards.
  std::array<Plane, 6> FrustumPlanes() const;

  Vec3 WorldToViewportPoint(const Vec3& world) const;
  Vec3 WorldToScreenPoint(const Vec3& world) const;
  Vec3 ViewportToWorldPoint(const Vec3& viewport) const;
  Vec3 ScreenToWorldPoint(const Vec3& screen) const;
  Vec3 ScreenToViewportPoint(const Vec3& screen) const;
  Vec3 ViewportToScreenPoint(const Vec3& viewport) const;
  Ray ViewportPointToRay(const Vec2& viewport) const;
  Ray ScreenPointToRay(const Vec2& screen) const;

  // All settings and the place in the world.
  void CopyFrom(const Camera& other);
  // Draws what it sees at once, whether it is enabled or not.
  void Render();
  // The same without its overlays and without raising PipelineAsset::BeginCameraRendering.
  void RenderAlone();

  // Run in the order of their events, among those of its renderer, each time the camera draws.
  void AddPass(std::shared_ptr<RenderPass> pass);
  void RemovePass(std::string_view name);
  const std::vector<std::shared_ptr<RenderPass>>& RenderPasses() const { return passes_; }

  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  struct Values {
    bool orthographic = false, overlay = false, freeProjection = false, freeView = false;
    bool ignoreRenderScale = false, hdr = true, post = false;
    CameraOption depthTexture = CameraOption::UsePipelineSettings, opaqueTexture = CameraOption::UsePipelineSettings;
    AntialiasingMode antialiasing = AntialiasingMode::None;
    int renderer = -1;
    ClearFlags clear = ClearFlags::Color;
    float size = 5, fieldOfView = 60, nearClip = 0.3f, farClip = 1000, depth = 0;
    unsigned cullingMask = ~0u, volumeLayers = 1;
    Color background{0.19f, 0.3f, 0.47f, 0};
    Rect viewport{0, 0, 1, 1};
    Ref<RenderTexture> target;
    Mat4 projection{1}, view{1};
  } v_;
  std::vector<Ref<Camera>> overlays_;
  std::vector<std::shared_ptr<RenderPass>> passes_;
};

}  // namespace host
