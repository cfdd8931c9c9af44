/*
 * Starts and stops the OnShow and OnHide tweens of a screen or control. Show and Hide first end
 * the opposite style, then play their own and return the longest time, so that the two never pull
 * at the same object.
 */
#include "ui/framework/ShowTweens.h"

#include "ui/widgets/tween/VkGUITools.h"

namespace VlkGame {
namespace {

using VkGUI::UITweener;
using Style = UITweener::Style;

template <class Act>
void Each(const ShowTweens::Tweens& tweens, Style style, Act act) {
  for (const auto& tween : tweens)
    if (tween && tween->style == style && tween->gameObject()->ActiveInHierarchy()) act(*tween);
}

float Play(const ShowTweens::Tweens& tweens, Style style) {
  float longest = 0;
  Each(tweens, style, [&](UITweener& tween) {
    // Puts the object where the tween stands now, without waiting for the next frame.
    tween.Sample(tween.tweenFactor(), false);
    tween.PlayForward();
    // A delay of 0.25 and a duration of 0.25 count as 0.5.
    longest = std::max(longest, tween.delay + tween.duration);
  });
  return longest;
}

void End(const ShowTweens::Tweens& tweens, Style style) {
  Each(tweens, style, [](UITweener& tween) { tween.Enabled(false); });
}

}  // namespace

void ShowTweens::Begin(const Tweens& tweens, bool isSeen) {
  Each(tweens, Style::OnShow, isSeen ? &VkGUI::VkGUITools::JoinIn : &VkGUI::VkGUITools::ToStart);
}
float ShowTweens::Show(const Tweens& tweens) {
  End(tweens, Style::OnHide);
  return Play(tweens, Style::OnShow);
}
float ShowTweens::Hide(const Tweens& tweens) {
  EndShow(tweens);
  Each(tweens, Style::OnHide, &VkGUI::VkGUITools::JoinIn);  // it may still have been on its way in
  return Play(tweens, Style::OnHide);
}
void ShowTweens::EndShow(const Tweens& tweens) { End(tweens, Style::OnShow); }
void ShowTweens::EndHide(const Tweens& tweens) {
  for (const auto& tween : tweens) {
    // Tweens on inactive nodes are included here, unlike in Each, since a finished hide may have
    // switched the node off. One that hasn't moved yet isn't reset, as that would overwrite the
    // object's present state.
    if (!tween || tween->style != Style::OnHide) continue;
    if (tween->tweenFactor() > 0) tween->ResetToBeginning();
    tween->Enabled(false);
  }
}

}  // namespace VlkGame
