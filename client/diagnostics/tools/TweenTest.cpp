/*
 * Gathers the tweeners below its object once at start; playTweens then rewinds and runs those of
 * the chosen style and switches each listed effect off and on.
 */
#include "diagnostics/tools/TweenTest.h"

#include "host/objects/Fields.h"
#include "host/objects/GameObject.h"

REGISTER(TweenTest);

void TweenTest::Fields(host::FieldList& f) {
  f("style", style);
  f("EffectObjs", EffectObjs);
}

void TweenTest::Start() {
  auto found = gameObject()->GetComponentsInChildren<VkGUI::UITweener>(true);
  tweens.assign(found.begin(), found.end());
}

void TweenTest::playTweens() {
  for (const auto& tween : tweens)
    if (tween && tween->style == style) tween->ResetAndPlayForward();
  // What starts with an effect may change the list.
  for (const auto& effect : std::vector(EffectObjs)) {
    // Tested before each call, because switching off may leave the reference empty.
    if (effect) effect->SetActive(false);
    if (effect) effect->SetActive(true);
  }
}
