/*
 * Starts and stops a text tween on what the control's Shown() gives, and does nothing where the
 * control or that text is missing.
 */
#include "ui/framework/controls/GameTextComponent.h"
#include "util/CommonUtil.h"
#include "util/screen/TextTween.h"

namespace SlgGame {

void CommonUtil::DoTextTween(VlkGame::GameTextComponent* component, std::string value, float duration) {
  if (auto* text = component ? component->Shown() : nullptr) Utils::TextTween::Play(text, std::move(value), duration);
}

void CommonUtil::DoTextTweenKill(VlkGame::GameTextComponent* component, bool complete) {
  if (auto* text = component ? component->Shown() : nullptr) Utils::TextTween::Kill(text, complete);
}

}  // namespace SlgGame
