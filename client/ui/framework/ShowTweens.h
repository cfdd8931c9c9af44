#pragma once
// How screens and controls come and go: with the tweens of their style OnShow or OnHide, on their node and below it. Those on
// hidden nodes are left alone, since lists make their rows of them.
#include "ui/widgets/tween/UITweener.h"

namespace VlkGame::ShowTweens {

using Tweens = std::vector<Ref<VkGUI::UITweener>>;

// Takes those that show to where their objects are, where the player sees these go, otherwise to their beginning.
void Begin(const Tweens& tweens, bool isSeen);
// Both end what the other one does. How many seconds they take.
float Show(const Tweens& tweens);
float Hide(const Tweens& tweens);
void EndShow(const Tweens& tweens);
// What a hide has moved is back where it was.
void EndHide(const Tweens& tweens);

}  // namespace VlkGame::ShowTweens
