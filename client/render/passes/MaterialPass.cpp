/*
 * Holds what the material passes share: the check for a missing material, the blit over the
 * camera's picture, and the choice of name and moment for queue passes.
 */
#include "render/passes/MaterialPass.h"

#include "engine/core/D.h"

namespace SlgGame {

bool MaterialPass::Has(const host::Material* material) {
  // The exchange runs only for a missing material. The flag is never reset, so each pass object
  // logs once at most.
  if (!material && !std::exchange(complained_, true)) VlkGame::D::Error("[{0}] a material is missing", name);
  return material != nullptr;
}

void MaterialPass::Filter(host::PassContext& context, host::Material* material) {
  if (Has(material)) context.Blit(nullptr, nullptr, material);
}

QueuePass::QueuePass(RenderQueueType renderQueueType, host::Material* overrideMaterial, uint32_t layerMask)
    : MaterialPass(
          renderQueueType == RenderQueueType::Transparent ? "Render Transparent" : "Render Opaque",
          renderQueueType == RenderQueueType::Transparent ? host::PassEvent::BeforeTransparents : host::PassEvent::BeforeOpaques),
      renderQueueType(renderQueueType),
      overrideMaterial(overrideMaterial),
      layerMask_(layerMask) {}

}  // namespace SlgGame
