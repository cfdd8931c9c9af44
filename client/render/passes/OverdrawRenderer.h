/*
 * Declares a whole camera renderer in place of the usual one. OverdrawRendererData is the asset
 * with materials and masks; its Create makes an OverdrawRenderer, which owns three passes and
 * queues them at each Setup. The clear has to come first, since the draws add to what is already
 * there.
 */
#pragma once
// Shows how often each pixel is drawn: all things in two materials that add up, on black.
#include "render/passes/MaterialPass.h"

namespace SlgGame {

// Needs no material, so it derives from RenderPass directly and has nothing to check.
class ClearColorPass : public host::RenderPass {
 public:
  ClearColorPass() : RenderPass("Clear Color", host::PassEvent::BeforePrePasses) {}
  void Run(host::PassContext& context) override { context.Clear({0, 0, 0, 1}); }
};

// One class serves both queues; the type given to the constructor picks the filter and the event.
class OverdrawRenderPass : public QueuePass {
 public:
  using QueuePass::QueuePass;
  void Run(host::PassContext& context) override;
};

class OverdrawRendererData : public host::RendererData {
  DESCRIBE(OverdrawRendererData, host::RendererData)

 public:
  host::Material* OverdrawMaterialOpaque() const { return overdrawMaterialOpaque; }
  host::Material* OverdrawMaterialTransparent() const { return overdrawMaterialTransparent; }
  uint32_t opaqueLayerMask() const { return m_OpaqueLayerMask; }
  // The setters mark the data dirty, because an existing renderer keeps the mask it was built
  // with.
  void opaqueLayerMask(uint32_t mask) {
    SetDirty();
    m_OpaqueLayerMask = mask;
  }
  uint32_t transparentLayerMask() const { return m_TransparentLayerMask; }
  void transparentLayerMask(uint32_t mask) {
    SetDirty();
    m_TransparentLayerMask = mask;
  }

  void Fields(host::FieldList& f) override;

 protected:
  std::unique_ptr<host::CameraRenderer> Create() override;

 private:
  Ref<host::Material> overdrawMaterialOpaque, overdrawMaterialTransparent;
  // All bits set: every layer is drawn unless the asset says otherwise.
  uint32_t m_OpaqueLayerMask = ~0u, m_TransparentLayerMask = ~0u;
};

class OverdrawRenderer : public host::CameraRenderer {
 public:
  explicit OverdrawRenderer(const OverdrawRendererData& data);
  void Setup(host::PassQueue& queue, host::Camera& camera) override;

 private:
  // Members, so they live as long as the renderer and are not made anew for each frame.
  ClearColorPass clearPass;
  OverdrawRenderPass opaquePass, transparentPass;
};

}  // namespace SlgGame
