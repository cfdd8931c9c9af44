/*
 * Passes draw through the camera's frame here. Each drawing call first aims the frame at the
 * pass's own target, because a Blit or another pass may have aimed it elsewhere. Nothing is
 * queued.
 */
#include "host/draw/RenderPass.h"

#include "host/draw/DrawSteps.h"
#include "host/draw/pipeline/CameraFrame.h"

namespace host {

Camera& PassContext::Camera() const { return frame_.Camera(); }
TargetDescription PassContext::Description() const { return frame_.Picture().Description(); }
VolumeStack& PassContext::Volumes() const { return frame_.Volumes(); }

bool PassContext::Sees(unsigned layers) const { return frame_.Seen().Holds(layers); }

void PassContext::Clear(const Color& color, bool depth) {
  frame_.Aim(target_);
  frame_.Gpu().Clear(&color, depth);
}

void PassContext::DrawRenderers(const RenderFilter& filter) {
  frame_.Aim(target_);
  frame_.Seen().Draw(frame_.Gpu(), filter);
}

void PassContext::CullAndDrawRenderers(unsigned cullingMask, const RenderFilter& filter) {
  DrawList& list = frame_.Cull(cullingMask);
  frame_.Aim(target_);
  list.Draw(frame_.Gpu(), filter);
}

void PassContext::DrawInstanced(Mesh& mesh, std::span<const Mat4> worlds, Material& material, int submesh,
                                const PropertyBlock* properties) {
  frame_.Aim(target_);
  DrawNow(frame_.Gpu(), mesh, submesh, worlds, material, properties, nullptr, &frame_.Light());
}

// A source that is given is read directly. With no source but a target, the picture's own texture
// serves if it has one; otherwise, and when both are none, a temporary copy is read. The pass's
// own target stays set for its next draws.
void PassContext::Blit(Texture* source, RenderTexture* target, Material* material) {
  static const PropertyId copy = "_BlitSource";
  // Nothing can be read while it is drawn into, and the screen not at all.
  if (!source && target) source = frame_.Picture().Own();
  const bool grabs = !source;
  // Has to come before the fill, which may write over the very picture being copied.
  if (grabs) source = Grab(copy);
  frame_.Aim(target);
  FillTarget(frame_.Gpu(), source, material);
  if (grabs) ReleaseTemporary(copy);
}

RenderTexture* PassContext::Temporary(PropertyId name, const TargetDescription& description) {
  return frame_.Temporary(name, description);
}
void PassContext::ReleaseTemporary(PropertyId name) { frame_.Release(name); }

// Grabbing again under the same name writes over the earlier copy while the description is the
// same.
RenderTexture* PassContext::Grab(PropertyId name) {
  RenderTexture* texture = Temporary(name, Description());
  frame_.Picture().CopyTo(*texture);
  return texture;
}

}  // namespace host
