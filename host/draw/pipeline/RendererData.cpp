/*
 * Supplies the passes of a camera's drawing. CollectPasses first creates what is missing, then
 * lets the renderer and after it the active features add to the queue, which sorts by event. The
 * queue keeps bare pointers to passes that live in the renderer or elsewhere, so these must
 * outlast the drawing. The same pass objects serve each camera that uses the renderer, nested
 * drawings included.
 */
#include "host/draw/pipeline/RendererData.h"

#include <algorithm>

#include "host/draw/Camera.h"
#include "host/draw/DrawSteps.h"
#include "host/draw/light/Environment.h"
#include "host/draw/pipeline/CameraFrame.h"
#include "host/draw/post/PostPass.h"

namespace host {

REGISTER(RenderFeature);
REGISTER(RendererData);

namespace {

class QueuePass : public RenderPass {
 public:
  QueuePass(std::string_view name, PassEvent event, const RenderFilter& filter) : RenderPass(name, event), filter_(filter) {}
  void Run(PassContext& context) override { context.DrawRenderers(filter_); }

 private:
  RenderFilter filter_;
};

// After the opaque things, so that it colours only what they leave.
class SkyboxPass : public RenderPass {
 public:
  SkyboxPass() : RenderPass("skybox", PassEvent::Skybox) {}

  void Run(PassContext& context) override {
    Material* sky = Environment::Current().skybox;
    // Without a sky the cleared background colour stays.
    if (!sky) return;
    CameraFrame& frame = context.Frame();
    // An earlier pass may have left another target or view in place.
    frame.Aim(nullptr);
    FillTarget(frame.Gpu(), nullptr, sky);
  }
};

class CameraTexturesPass : public RenderPass {
 public:
  CameraTexturesPass() : RenderPass("camera textures", PassEvent::CameraTextures) {}

  void Run(PassContext& context) override {
    static const PropertyId opaque = "_CameraOpaqueTexture", depth = "_CameraDepthTexture";
    CameraFrame& frame = context.Frame();
    if (frame.Camera().RequiresColorTexture()) context.Grab(opaque);
    if (!frame.NeedsDepthTexture()) return;
    // NeedsDepthTexture is true only if the picture had its own target when the drawing began. A
    // pass that runs before this one must therefore not finish the picture.
    RenderTexture& own = *frame.Picture().Own();
    RenderTexture& copy = *context.Temporary(depth, {own.Width(), own.Height(), TextureFormat::Depth});
    // Copies depth as it stands now, so things drawn by later passes are not in it.
    frame.Gpu().Resolve(own.Target(), copy.Target(), own.Width(), own.Height(), true);
  }
};

class ForwardRenderer : public CameraRenderer {
 public:
  void Setup(PassQueue& queue, Camera& camera) override {
    queue.Enqueue(opaques_);
    // An overlay gets no sky, which would cover the picture beneath it.
    if (camera.Clear() == ClearFlags::Skybox && !camera.IsOverlay()) queue.Enqueue(skybox_);
    queue.Enqueue(textures_);
    queue.Enqueue(transparents_);
    if (camera.RenderPostProcessing()) queue.Enqueue(post_);
  }

 private:
  QueuePass opaques_{"opaques", PassEvent::Opaques, RenderFilter::Opaque()};
  SkyboxPass skybox_;
  CameraTexturesPass textures_;
  QueuePass transparents_{"transparents", PassEvent::Transparents, RenderFilter::Transparent()};
  PostPass post_;
};

}  // namespace

void PassQueue::Enqueue(RenderPass& pass) {
  // Inserts behind passes with an equal event: into 1, 2, 2, 3 a new 2 goes just before the 3. The
  // place is fixed here, so changing a pass's event afterwards doesn't move it.
  passes_.insert(std::ranges::upper_bound(passes_, pass.event, {}, &RenderPass::event), &pass);
}

std::unique_ptr<CameraRenderer> RendererData::Create() { return std::make_unique<ForwardRenderer>(); }

void RendererData::Prepare() {
  // Reset before anything is created, so a SetDirty called from within Create holds for the next
  // Prepare. When it was set, features already created are created again as well.
  bool anew = std::exchange(dirty_, false);
  if (anew) renderer_ = Create();
  for (size_t i = 0; i < rendererFeatures.size(); ++i) {
    RenderFeature* feature = rendererFeatures[i];
    if (!feature || (feature->created_ && !anew)) continue;
    // Marked before the call, so a feature whose Create fails is not tried again at each drawing,
    // only after SetDirty.
    feature->created_ = true;
    Guarded([&] { feature->Create(); });
  }
}

void RendererData::CollectPasses(PassQueue& queue, Camera& camera) {
  // Runs for each drawing, so features added to the list since the last one are created before
  // they are asked. Inactive ones are created too, but not asked.
  Prepare();
  if (renderer_) renderer_->Setup(queue, camera);
  for (size_t i = 0; i < rendererFeatures.size(); ++i)
    if (RenderFeature* feature = rendererFeatures[i]; feature && feature->active)
      Guarded([&] { feature->AddRenderPasses(queue, camera); });
}

void RendererData::Fields(FieldList& f) {
  f("features", rendererFeatures);
  f("shadowTransparentReceive", shadowTransparentReceive);
}

}  // namespace host
