/*
 * Builds a renderer that queues a clear and two draws, each with its own material and layer mask.
 * The data asset supplies these when the renderer is created.
 */
#include "render/passes/OverdrawRenderer.h"

namespace SlgGame {

using host::RenderFilter;

REGISTER(OverdrawRendererData);

void OverdrawRenderPass::Run(host::PassContext& context) {
  RenderFilter filter =
      renderQueueType == RenderQueueType::Transparent ? RenderFilter::Transparent(layerMask_) : RenderFilter::Opaque(layerMask_);
  // Replaces the objects' own materials, so that all of them count alike.
  filter.overrideMaterial = overrideMaterial;
  if (Has(overrideMaterial)) context.DrawRenderers(filter);
}

std::unique_ptr<host::CameraRenderer> OverdrawRendererData::Create() { return std::make_unique<OverdrawRenderer>(*this); }

void OverdrawRendererData::Fields(host::FieldList& f) {
  RendererData::Fields(f);
  f("overdrawMaterialOpaque", overdrawMaterialOpaque);
  f("overdrawMaterialTransparent", overdrawMaterialTransparent);
  f("opaqueLayerMask", m_OpaqueLayerMask);
  f("transparentLayerMask", m_TransparentLayerMask);
}

// Materials and masks are taken over here, and the pass's mask is const: a changed mask shows only
// in a renderer created afterwards.
OverdrawRenderer::OverdrawRenderer(const OverdrawRendererData& data)
    : opaquePass(RenderQueueType::Opaque, data.OverdrawMaterialOpaque(), data.opaqueLayerMask()),
      transparentPass(RenderQueueType::Transparent, data.OverdrawMaterialTransparent(), data.transparentLayerMask()) {}

// The passes' own events place the clear before the opaque and transparent draws.
void OverdrawRenderer::Setup(host::PassQueue& queue, host::Camera&) {
  queue.Enqueue(clearPass);
  queue.Enqueue(opaquePass);
  queue.Enqueue(transparentPass);
}

}  // namespace SlgGame
