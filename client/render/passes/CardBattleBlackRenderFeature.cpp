/*
 * Darkens the full screen first and then draws the bright layers again on top; with an empty layer
 * mask the second step is left out.
 */
#include "render/passes/CardBattleBlackRenderFeature.h"

#include "render/passes/ScriptableRendererDataExternal.h"

namespace SlgGame {

REGISTER(CardBattleBlackRenderFeature);

bool CardBattleBlackRenderFeature::isEnabled = false;

void CardBattleBlackPass::Run(host::PassContext& context) {
  FullScreenPass::Run(context);
  if (brightLayers_) context.DrawRenderers({.layers = brightLayers_});
  RenderingDebugTag::DebugTag = "CardBattleBlackPass Execute 3";
}

}  // namespace SlgGame
