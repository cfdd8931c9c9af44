#include "ui/framework/lists/GameUILayoutTween.h"

#include "engine/core/TimerMod.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/LayoutGroup.h"
#include "ui/framework/lists/GameUIContainer.h"
#include "ui/widgets/lists/LayoutTweenConfig.h"
#include "ui/widgets/tween/TweenLook.h"
#include "ui/widgets/tween/TweenPlace.h"

using host::GameObject;
using host::Vec3;
using VkGUI::UITweener;

namespace VlkGame {
namespace {

using Style = UITweener::Style;

// The node's tween for that occasion.
template <class T, class Value>
T* Prepare(GameObject* node, Style style, float duration, const host::AnimationCurve& curve, const Value& from, const Value& to) {
  T* tween = nullptr;
  for (T* own : node->GetComponents<T>())
    if (!tween && own->style == style) tween = own;
  if (!tween) {
    tween = node->AddComponent<T>();
    tween->Enabled(false);
  }
  tween->style = style;
  tween->duration = duration;
  tween->animationCurve = curve;
  tween->from = from, tween->to = to;
  return tween;
}

float Longest(const std::vector<Ref<UITweener>>& tweens) {
  float longest = 0;
  for (const auto& tween : tweens) longest = std::max(longest, tween->duration + tween->delayTotal());
  return longest;
}

}  // namespace

int GameUILayoutTween::GetGroupCount(GameUIContainer& container) {
  auto* layout = container.ContainerTransform() ? container.ContainerTransform()->GetComponent<host::LayoutGroup>() : nullptr;
  if (!layout || container.ChildCount() == 0) return 0;
  int axis = dynamic_cast<host::HorizontalLayoutGroup*>(layout) ? 0 : 1, count = 1;
  float first = container.GetChildByIndex(0)->AnchoredPosition()[axis];
  while (count < container.ChildCount() && container.GetChildByIndex(count)->AnchoredPosition()[axis] == first) ++count;
  return count;
}

void GameUILayoutTween::RunTween() {
  TimerMod::RemoveTimeaction({this, &GameUILayoutTween::End});
  auto* config = container_.gameObject->GetComponent<VkGUI::LayoutTweenConfig>();
  if (!config || container_.ChildCount() == 0) return;
  const VkGUI::LayoutTweenData& data = config->TweenData;
  int group = data.groupType == VkGUI::TweenGroupType::RowCol ? std::max(GetGroupCount(container_), 1) : 1;

  tweens_.clear();
  float delay = data.allDelayTime;
  for (int i = 0; i < container_.ChildCount(); ++i) {
    GameObject* item = container_.GetChildByIndex(i)->gameObject();
    size_t own = tweens_.size();
    if (data.bAlpha) {
      item->GetOrAddComponent<host::CanvasGroup>()->Alpha(data.alphaStart);
      tweens_.emplace_back(
          Prepare<VkGUI::TweenAlpha>(item, Style::ListShow, data.alphaDuration, data.alphaCurve, data.alphaStart, 1.0f));
    }
    if (data.bScale)
      tweens_.emplace_back(
          Prepare<VkGUI::TweenScale>(item, Style::ListShow, data.scaleDuration, data.scaleCurve, data.scaleStart, Vec3(1)));
    host::Transform* inner = data.bPosition ? item->transform()->Find("ItemAnimation") : nullptr;
    if (inner)
      tweens_.emplace_back(Prepare<VkGUI::TweenPosition>(inner->gameObject(), Style::ListShow, data.positionDuration,
                                                         data.positionCurve, data.positionStart, Vec3(0)));
    for (size_t at = own; at < tweens_.size(); ++at) {
      tweens_[at]->staticDelay = delay;
      tweens_[at]->ResetAndPlayForward();
    }
    // The first item leads; the others come in groups after it.
    if (i % group == 0) delay += data.spaceTime > 0 ? data.spaceTime : 0.01f;
  }
  if (float longest = Longest(tweens_); longest > 0) TimerMod::SetTimeout({this, &GameUILayoutTween::End}, longest);
}

// These tweens go on until they are stopped.
void GameUILayoutTween::End() {
  TimerMod::RemoveTimeaction({this, &GameUILayoutTween::End});
  for (const auto& tween : tweens_) {
    if (!tween || tween->style != Style::ListShow) continue;
    tween->ResetToEnd();
    tween->Enabled(false);
  }
  tweens_.clear();
}

void GameUILayoutItemRemoveTween::RunTween(GameObject* item, const Func<void>& callBack, bool isReverse) {
  callBack_ = callBack;
  auto* config =
      container_.VisibleInHierarchy() ? container_.gameObject->GetComponent<VkGUI::LayoutItemRemoveTweenConfig>() : nullptr;
  if (config && config->TweenData.bAlpha) {
    const auto& data = config->TweenData;
    item->GetOrAddComponent<host::CanvasGroup>()->Alpha(data.alphaStart);
    tweens_.emplace_back(Prepare<VkGUI::TweenAlpha>(item, Style::ListItemRemove, data.alphaDuration, data.alphaCurve,
                                                    data.alphaStart, data.alphaEnd));
    tweens_.back()->staticDelay = data.alphaDelay + data.delayTime;
  }
  if (config && config->TweenData.bScale) {
    const auto& data = config->TweenData;
    tweens_.emplace_back(Prepare<VkGUI::TweenScale>(item, Style::ListItemRemove, data.scaleDuration, data.scaleCurve,
                                                    data.scaleStart, data.scaleEnd));
    tweens_.back()->staticDelay = data.scaleDelay + data.delayTime;
  }
  for (const auto& tween : tweens_) isReverse ? tween->ResetAndPlayReverse() : tween->ResetAndPlayForward();
  float longest = Longest(tweens_);
  if (longest > 0) TimerMod::SetTimeout({this, &GameUILayoutItemRemoveTween::ClearTweens}, longest);
  else ClearTweens();
}

// The next user of the item's node finds it as it was.
void GameUILayoutItemRemoveTween::Stop() {
  TimerMod::RemoveTimeaction({this, &GameUILayoutItemRemoveTween::ClearTweens});
  for (const auto& tween : tweens_) {
    if (!tween) continue;
    tween->Stop();
    tween->Enabled(false);
    if (auto* alpha = dynamic_cast<VkGUI::TweenAlpha*>(tween.get())) alpha->value(alpha->from);
    if (auto* scale = dynamic_cast<VkGUI::TweenScale*>(tween.get())) scale->value(Vec3(1));
  }
  tweens_.clear();
}
void GameUILayoutItemRemoveTween::ClearTweens() {
  Stop();
  if (auto done = std::exchange(callBack_, nullptr)) done();
}

}  // namespace VlkGame
