/*
 * Draws the map effect layer with one override material into a temporary mask, which is cleared to
 * black first so that just the effects leave a trace.
 */
#include "render/passes/AirDistortionFeature.h"

#include "game/LayerConst.h"

REGISTER(AirDistortionFeature);

namespace Distortion {

REGISTER(RenderMaskFeature);

void RenderMaskPass::Configure(host::PassContext& context) {
  static const host::PropertyId mask = "_MaskSoildColor";
  // The size is fixed and doesn't follow the screen.
  context.Target(context.Temporary(mask, {720, 1080}));
  context.Clear({0, 0, 0, 1});
}

void RenderMaskPass::Run(host::PassContext& context) {
  constexpr unsigned kLayers = 1u << SlgGame::LayerConst::Layer_MapEffect;
  static const host::PropertyId tag = "UniversalForward";
  // If this fails, the mask stays black.
  if (Has(material))
    context.CullAndDrawRenderers(kLayers, {.layers = kLayers, .overrideMaterial = material, .shaderTags = {&tag, 1}});
}

}  // namespace Distortion
