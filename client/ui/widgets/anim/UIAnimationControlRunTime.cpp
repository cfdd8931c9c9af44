/*
 * Starts the clips listed for showing or hiding a screen and returns the longest configured time.
 * They are started together, not one after another, so times of 0.3 and 0.5 give 0.5.
 */
#include "ui/widgets/anim/UIAnimationControlRunTime.h"

#include "host/animation/Animation.h"

REGISTER(UIAnimationControlRunTime);
REGISTER(UIAnimationControlEditor);

float UIAnimationControlRunTime::OnEnterStyle(VkGUI::UITweener::Style style) {
  using enum VkGUI::UITweener::Style;
  float longest = 0;
  if (style != OnShow && style != OnHide) return longest;
  // Must come before the Play calls: afterwards it could undo what a show clip on the same
  // component has begun.
  if (style == OnShow)  // what it moved out comes back, also where no clip moves it in
    for (const UIAniRunInfo& info : HidePlayList)
      if (info.AnimationCom) info.AnimationCom->TakeBack(info.AnimationClipName);
  for (const UIAniRunInfo& info : style == OnShow ? ShowPlayList : HidePlayList) {
    if (!info.AnimationCom) continue;
    info.AnimationCom->Play(info.AnimationClipName);
    longest = std::max(longest, info.Time);
  }
  return longest;
}

void UIAniRunInfo::Fields(host::FieldList& f) {
  f("AnimationCom", AnimationCom);
  f("AnimationClipName", AnimationClipName);
  f("Time", Time);
}
void UIAniSerializeInfo::Fields(host::FieldList& f) {
  f("Style", Style);
  f("AnimationClip", AnimationClip);
}
