/*
 * Works out which pixels a camera covers and whether its drawing goes straight there or through a
 * temporary target. Open makes that choice, Aim and CopyTo follow it by looking at own_, and
 * Finish brings the temporary target to its destination and drops it. From then on own_ is null
 * and the same calls work on the destination.
 */
#include <algorithm>

#include "host/base/Numbers.h"
#include "host/device/Screen.h"
#include "host/draw/Camera.h"
#include "host/draw/DrawSteps.h"
#include "host/draw/RenderQuality.h"
#include "host/draw/pipeline/CameraFrame.h"
#include "host/draw/pipeline/PipelineAsset.h"

namespace host {

CameraPicture::CameraPicture(Gpu& gpu, const Camera& camera)
    : gpu_(gpu), destination_(camera.TargetTexture() ? camera.TargetTexture() : ScreenInstead()) {
  Rect pixels = camera.PixelRect();
  // Camera pixels count in screen units, so they are scaled when a texture stands in for the
  // screen: 960 wide for a screen of 1920 gives 0.5, and x = 100 becomes 50.
  float scale = destination_ && !camera.TargetTexture() ? float(destination_->Width()) / float(Screen::Width()) : 1;
  x_ = Truncate(pixels.x * scale);
  y_ = Truncate(pixels.y * scale);
  width_ = std::min(Truncate(pixels.width * scale), 16384);
  height_ = std::min(Truncate(pixels.height * scale), 16384);
}

TargetDescription CameraPicture::Destination() const {
  return {width_, height_, destination_ ? destination_->Format() : TextureFormat::Rgba8};
}

TargetDescription CameraPicture::Description() const {
  return own_ ? TargetDescription{own_->Width(), own_->Height(), own_->Description().format} : Destination();
}

void CameraPicture::Open(const Camera& camera, bool post) {
  // Overlays call this too, but the first camera's needs decide for the whole picture.
  if (std::exchange(open_, true)) return;
  const PipelineAsset& pipeline = PipelineAsset::Current();
  bool toScreen = !camera.TargetTexture();
  TargetDescription wanted = Destination();
  float scale =
      std::clamp((camera.IgnoreRenderScale() ? 1 : pipeline.renderScale) * RenderQuality::Current().resolutionScale, 0.1f, 2.0f);
  if (toScreen && std::fabs(scale - 1) > 0.001f) {
    // At a scale of 0.5, 1920 by 1080 becomes 960 by 540; neither side falls below 1.
    for (int* side : {&wanted.width, &wanted.height}) *side = std::clamp(int(float(*side) * scale), 1, 16384);
  }
  if (toScreen && camera.ClearsColor()) wanted.samples = std::max(pipeline.msaaSampleCount, 1);
  // Without post effects, light above white would only be cut off later.
  if (post && camera.AllowHdr() && pipeline.supportsHDR && !HoldsFloats(wanted.format))
    wanted.format = toScreen ? RenderTexture::kHdr : TextureFormat::RgbaHalf;
  if (wanted == Destination() && !post && !camera.RequiresDepthTexture()) return;

  // A camera that doesn't clear colour draws over what is there, so that is saved and later filled
  // into the new target. The copy has to be taken while own_ is still null, as CopyTo would
  // otherwise read the new target.
  RenderTexture* before = camera.ClearsColor() ? nullptr : RenderTexture::Temporary(Destination());
  if (before) CopyTo(*before);
  // Set after the comparison above, so that depth alone doesn't call for a target.
  wanted.depth = true;
  own_ = RenderTexture::Temporary(wanted);
  if (!before) return;
  Aim();
  gpu_.Clear(nullptr, true);
  FillTarget(gpu_, before, nullptr);
  RenderTexture::Release(before);
}

void CameraPicture::Aim() {
  if (own_) host::Aim(gpu_, own_);
  else gpu_.UseTarget(destination_ ? destination_->Target() : 0, x_, y_, width_, height_);
}

void CameraPicture::CopyTo(RenderTexture& texture) {
  if (own_) gpu_.Copy(own_->Resolved(), 0, 0, own_->Width(), own_->Height(), texture.Ready());
  else gpu_.Copy(destination_ ? destination_->Resolved() : 0, x_, y_, width_, height_, texture.Ready());
}

void CameraPicture::Finish(Material* material) {
  // Emptied first, so that Aim picks the destination. A second call finds null and does nothing,
  // so a pass may finish the picture before the camera does.
  RenderTexture* own = std::exchange(own_, nullptr);
  if (!own) return;
  Aim();
  FillTarget(gpu_, own, material);
  RenderTexture::Release(own);
}

}  // namespace host
