/*
 * Draws a camera and its overlays into one shared picture, and keeps the state of each drawing in
 * a frame object picked by nesting depth. A drawing sets up its view, opens the picture, queues
 * passes, gathers light, culls, draws the shadow map if wanted, publishes shader globals, clears,
 * and then runs the passes. Shader globals and the GPU's target are shared by all depths, so an
 * outer frame publishes again after an inner one, and passes aim before they draw. Textures asked
 * for by name belong to the frame until they are released or it ends.
 */
#include "host/draw/pipeline/CameraFrame.h"

#include <algorithm>

#include "host/base/InvokeEach.h"
#include "host/base/Log.h"
#include "host/draw/Camera.h"
#include "host/draw/DrawSteps.h"
#include "host/draw/Graphics.h"
#include "host/draw/Shader.h"
#include "host/draw/pipeline/PipelineAsset.h"
#include "host/draw/post/PostPass.h"

namespace host {
namespace {

// A pass that draws its own camera would never end.
constexpr size_t kDeepest = 8;

}  // namespace

void Camera::Render() {
  if (!Gpu::Current()) return;
  InvokeEach(PipelineAsset::BeginCameraRendering(), *this);
  CameraPicture picture(*Gpu::Current(), *this);
  if (!Alive() || picture.IsEmpty()) return;
  auto drawn = [&](Camera* overlay) { return overlay && overlay != this && overlay->ActiveAndEnabled(); };
  // The flag for the last drawing is true here when no overlay would follow, which lets a pass of
  // this camera count as the picture's last.
  CameraFrame::Draw(*this, picture, false, std::ranges::none_of(overlays_, drawn));
  for (size_t i = 0; i < overlays_.size(); ++i) {
    Camera* overlay = overlays_[i];
    if (!drawn(overlay)) continue;
    // Into this camera's picture, as long as it draws.
    struct Lent {
      // Keeps a copy of all values but puts back just the target and viewport, so other changes
      // made to the overlay while it draws remain. Being a destructor, it also runs when the loop
      // body is left early.
      Values &to, kept = to;
      ~Lent() {
        to.target = kept.target;
        to.viewport = kept.viewport;
      }
    } lent{overlay->v_};
    overlay->v_.target = v_.target;
    overlay->v_.viewport = v_.viewport;
    InvokeEach(PipelineAsset::BeginCameraRendering(), *overlay);
    if (overlay->Alive()) CameraFrame::Draw(*overlay, picture, true, i + 1 == overlays_.size());
  }
  picture.Finish();
}

// Raises no event and draws no overlays, so a handler of BeginCameraRendering can call it without
// setting off the handlers again.
void Camera::RenderAlone() {
  if (!Gpu::Current()) return;
  CameraPicture picture(*Gpu::Current(), *this);
  if (picture.IsEmpty()) return;
  CameraFrame::Draw(*this, picture, false, true);
  picture.Finish();
}

void CameraFrame::Draw(host::Camera& camera, CameraPicture& picture, bool overlay, bool last) {
  // One for each camera that is drawing: a pass may draw another camera.
  static auto& frames = *new std::vector<std::unique_ptr<CameraFrame>>;
  static size_t drawing = 0;
  if (drawing == kDeepest)
    return Console::Write(LogType::Error, "Camera \"" + camera.Name() + "\" is drawn inside too many others");
  // Frames are held by pointer, so `frame` below stays valid when an inner drawing makes this
  // vector grow.
  if (frames.size() == drawing) frames.push_back(std::make_unique<CameraFrame>());
  CameraFrame& frame = *frames[drawing];
  ++drawing;
  frame.picture_ = &picture;
  frame.last_ = last;
  Guarded([&] { frame.Run(camera, overlay); });
  // Empties the frame before the count drops, because the next drawing at this depth takes the
  // same object.
  frame.End();
  --drawing;
  // The inner drawing has overwritten the shared globals and set its released textures to null.
  // With two drawings nested, this brings back the values of frame 0.
  if (drawing > 0) frames[drawing - 1]->Publish();
}

void CameraFrame::Run(host::Camera& camera, bool overlay) {
  view_ = {.camera = &camera, .view = camera.View(), .projection = camera.Projection(), .layers = camera.CullingMask()};
  view_.cameraToWorld = glm::inverse(view_.view);
  view_.lod = {Vec3(view_.cameraToWorld[3]), camera.Orthographic(), camera.OrthographicSize(), camera.FieldOfView()};
  mirrored_ = Graphics::InvertCulling();
  blended_ = false;
  post_ = camera.RenderPostProcessing() && PostPass::IsNeeded(camera, Volumes());
  picture_->Open(camera, post_);
  // Read after Open, which decides whether there is a target of its own to take depth from. Using
  // volumes_ directly is fine here: post_ can only be true if Volumes() has blended them just
  // above.
  depth_ = picture_->Own() && !overlay && (camera.RequiresDepthTexture() || (post_ && PostPass::NeedsDepth(volumes_)));

  RendererData& renderer = PipelineAsset::Current().RendererAt(camera.RendererIndex());
  held_ = camera.RenderPasses();
  renderer.CollectPasses(queue_, camera);
  // Queued after the renderer's and the features' passes, so that among equal events the camera's
  // own come last.
  for (const auto& pass : held_) queue_.Enqueue(*pass);

  light_.Gather(view_, renderer.shadowTransparentReceive);
  seen_.Clear(view_, &light_);
  if (view_.layers) seen_.Collect();
  if (light_.WantsShadows() && seen_.ReceivesShadows()) DrawShadows();
  // Must follow DrawShadows, which gives light_ the map that is published here.
  Publish();

  Aim(nullptr);
  if (camera.Clear() != ClearFlags::Nothing) {
    // An overlay keeps the colours beneath it and clears depth alone, as does a camera set to
    // Depth.
    bool color = !overlay && camera.Clear() != ClearFlags::Depth;
    Gpu().Clear(color ? &camera.BackgroundColor() : nullptr, true);
  }
  RunPasses();
}

void CameraFrame::DrawShadows() {
  static const PropertyId name = "_ShadowMap", position = "_CameraPosition";
  int side = std::clamp(PipelineAsset::Current().mainLightShadowmapResolution, 64, 8192);
  DrawList::View sun = light_.FitShadows(view_, side);
  // Borrows the list that Cull also fills; the shadow map is done before a pass can ask for it.
  other_.Clear(sun, &light_);
  other_.Collect();
  RenderTexture* map = Temporary(name, {side, side, TextureFormat::Shadow});
  host::Aim(Gpu(), map);
  LookThrough(Gpu(), sun.projection * sun.view);
  // The viewing camera's place, not the sun's. Publish has not run yet, so the global could still
  // hold another camera's.
  Shader::Globals().SetVector(position, view_.cameraToWorld[3]);
  Gpu().Clear(nullptr, true);
  other_.Draw(Gpu(), RenderFilter::Opaque());
  light_.UseShadows(map);
}

void CameraFrame::RunPasses() {
  for (running_ = 0; running_ < queue_.Passes().size(); ++running_) {
    RenderPass& pass = *queue_.Passes()[running_];
    PassContext context(*this);
    if (pass.enabled)
      Guarded([&] {
        pass.Configure(context);
        pass.Run(context);
      });
  }
  // A second loop, so that what an early pass made stays there for the later ones.
  for (RenderPass* pass : queue_.Passes()) {
    PassContext context(*this);
    if (pass->enabled) Guarded([&] { pass->FrameCleanup(context); });
  }
}

void CameraFrame::Publish() {
  static const PropertyId position = "_CameraPosition", size = "_PictureSize", depth = "_DepthToDistance";
  PropertyBlock& globals = Shader::Globals();
  light_.Publish();
  globals.SetVector(position, view_.cameraToWorld[3]);
  TargetDescription picture = picture_->Description();
  Vec2 pixels(picture.width, picture.height);
  // Width, height and their inverses; an empty picture never gets this far, so neither side is
  // zero.
  globals.SetVector(size, {pixels, 1.0f / pixels});
  const Mat4& lens = view_.projection;
  // Projection gives depth = (A*z + B) / (C*z + D), hence z = (B - D*depth) / (C*depth - A), and
  // these are the four factors. With A = -2, B = -3, C = -1, D = 0, depth -1 gives z = -1 and
  // depth 1 gives z = -3.
  globals.SetVector(depth, {-lens[3].w, lens[3].z, lens[2].w, -lens[2].z});
  // From a place in the picture to its direction; an orthographic camera sees the sky through a usual lens.
  static const PropertyId toWorld = "_PictureToWorld";
  // A zero in lens[3].w marks a perspective lens, whose inverse scales are the tangents of its
  // half angles. Otherwise an aspect of 2 gives (1, 0.5), about 53 degrees high.
  Vec2 spread = lens[3].w == 0 ? 1.0f / Vec2(lens[0].x, lens[1].y) : Vec2(Camera().Aspect(), 1) * 0.5f;
  globals.SetMatrix(toWorld, view_.cameraToWorld * Compose(Vec3(0), Quat(1, 0, 0, 0), Vec3(spread, 1)));
  for (const Named& one : temporaries_) globals.SetTexture(one.name, one.texture);
}

void CameraFrame::End() {
  while (!temporaries_.empty()) Release(temporaries_.back().name);
  // The queue holds bare pointers into held_, so it goes first.
  queue_.Clear();
  held_.clear();
  Gpu().Mirror(false);
}

VolumeStack& CameraFrame::Volumes() {
  // Blends at the first call of a drawing; later calls get the same result, since Run alone resets
  // the flag.
  if (!std::exchange(blended_, true)) volumes_.Update(Camera());
  return volumes_;
}

// The list returned is shared: the next call refills it, so use one result before asking for
// another.
DrawList& CameraFrame::Cull(unsigned layers) {
  DrawList::View view = view_;
  view.layers = layers;
  other_.Clear(view, &light_);
  other_.Collect();
  return other_;
}

bool CameraFrame::IsLastPass() const {
  // Meant for a running pass, when running_ + 1 is at most the queue's size, as subspan demands.
  // Later passes that are disabled don't count.
  return last_ && std::ranges::none_of(std::span(queue_.Passes()).subspan(running_ + 1), &RenderPass::enabled);
}

void CameraFrame::Aim(RenderTexture* target) {
  LookThrough(Gpu(), view_.projection * view_.view, mirrored_);
  if (target) host::Aim(Gpu(), target);
  else picture_->Aim();
}

RenderTexture* CameraFrame::Temporary(PropertyId name, const TargetDescription& description) {
  TargetDescription wanted = description;
  wanted.width = std::max(wanted.width, 1);
  wanted.height = std::max(wanted.height, 1);  // halved once too often
  for (const Named& one : temporaries_)
    if (one.name == name && one.texture && one.texture->Description() == wanted) return one.texture;
  // A different size or format replaces the old texture, so pointers to it must not be used any
  // more. This also keeps one entry for each name, which Release relies on.
  Release(name);
  RenderTexture* texture = RenderTexture::Temporary(wanted);
  temporaries_.push_back({name, texture});
  Shader::Globals().SetTexture(name, texture);
  return texture;
}

void CameraFrame::Release(PropertyId name) {
  auto found = std::ranges::find(temporaries_, name, &Named::name);
  if (found == temporaries_.end()) return;
  Shader::Globals().SetTexture(name, nullptr);
  RenderTexture::Release(found->texture);
  temporaries_.erase(found);
}

}  // namespace host
