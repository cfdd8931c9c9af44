/*
 * Animates the items of a list: GameUILayoutTween brings them in one after another,
 * GameUILayoutItemRemoveTween sends one out. Both collect tweens, from the settings on the
 * container's node or else from the item itself, play them, and book a call after the Longest of
 * them to bring things to their end. A tween may start another run or destroy the object while it
 * is played, so runs_ is raised with each run and stop, and the loops leave when it has moved on
 * or self is gone.
 */
#include "ui/framework/lists/GameUILayoutTween.h"

#include "host/canvas/Canvas.h"
#include "host/canvas/LayoutGroup.h"
#include "ui/framework/facade/UI.h"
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
using Externals = Facade::UI::Externals;

// The node's tween for that occasion.
template <class T, class Value>
T* Prepare(GameObject* node, Style style, float duration, const host::AnimationCurve& curve, const Value& from, const Value& to) {
  T* tween = nullptr;
  // A tween of this style from an earlier run is used again, so that runs don't pile up components
  // on the node.
  for (T* own : node->GetComponents<T>())
    if (!tween && own->style == style) tween = own;
  if (!tween) {
    tween = node->AddComponent<T>();
    tween->Enabled(false);
  }
  tween->style = style;
  tween->duration = duration;
  tween->animationCurve = curve;
  tween->from = from;
  tween->to = to;
  return tween;
}

// Durations of 0.3 s with total delays of 0, 0.1 and 0.2 s give 0.5 s. Tweens that are gone don't
// count, and none at all give 0.
float Longest(const std::vector<Ref<UITweener>>& tweens) {
  float longest = 0;
  for (const auto& tween : tweens)
    if (tween) longest = std::max(longest, tween->duration + tween->delayTotal());
  return longest;
}

}  // namespace

GameUILayoutTween::GameUILayoutTween(GameUIContainer& root) : container_(&root) {}

int GameUILayoutTween::GetGroupCount(GameUIContainer& container) {
  auto* layout = container.ContainerTransform() ? container.ContainerTransform()->GetComponent<host::LayoutGroup>() : nullptr;
  if (!layout || container.ChildCount() == 0) return 0;
  bool across = dynamic_cast<host::HorizontalLayoutGroup*>(layout);
  if (!across && !dynamic_cast<host::VerticalLayoutGroup*>(layout) && !dynamic_cast<host::GridLayoutGroup*>(layout)) return 0;
  int axis = across ? 0 : 1, count = 1;
  // Counts the items at the start that share the first one's coordinate: 10 items in a grid of 4
  // columns, filled row by row, have 4 at the same height, so the result is 4. The layout must
  // have placed them before.
  float first = container.GetChildByIndex(0)->AnchoredPosition()[axis];
  while (count < container.ChildCount() && container.GetChildByIndex(count)->AnchoredPosition()[axis] == first) ++count;
  return count;
}

void GameUILayoutTween::RunTween(bool forceSort, GameUIContainer* root) {
  if (root) container_ = root;
  int count = container_ ? container_->ChildCount() : 0;
  if (count == 0) return;
  auto* config = container_->gameObject->GetComponent<VkGUI::LayoutTweenConfig>();
  // Without settings the items' own ListShow tweens are played, and their starts are spread over a
  // second: 5 items start 0.2 s apart.
  if (!config) return RunTween(0, 1.0f / float(count), 1, count, false, forceSort, Style::ListShow, nullptr);
  const VkGUI::LayoutTweenData& data = config->TweenData;
  int group = data.groupType == VkGUI::TweenGroupType::RowCol ? GetGroupCount(*container_) : 1;
  RunTween(data.allDelayTime, data.spaceTime, group, count, false, forceSort, Style::ListShow, &data);
}

void GameUILayoutTween::RunTween(float allDelayTime, float spaceTime, int groupCount, int defalutCount, bool bForceReFresh,
                                 bool forceSort, Style defaultStyle, const VkGUI::LayoutTweenData* TweenTemplate) {
  // self turns null when this object is destroyed; checkTween brings an earlier run to its end and
  // may lead to that.
  const Ref<GameUILayoutTween> self = this;
  checkTween();
  if (!self) return;
  std::vector<Ref<GameObject>> items;
  const int wanted = defalutCount > 0 ? defalutCount : INT_MAX;
  for (int i = 0; container_ && i < wanted && container_->GetChildByIndex(i); ++i)
    items.emplace_back(container_->GetChildByIndex(i)->gameObject());
  if (items.empty()) return;

  // Unchanged items keep their tweens and delays from the last run. A container whose IsTileList
  // is true passes forceSort and so has them collected each time.
  if (bForceReFresh || forceSort || items != items_ || tweens_.empty()) {
    items_ = std::move(items);
    tweens_.clear();
    float delay = allDelayTime;
    for (int i = 0, lastGroup = -1; i < int(items_.size()); ++i) {
      size_t first = tweens_.size();
      Collect(items_[size_t(i)], defaultStyle, TweenTemplate);
      // An item without tweens takes no turn, and the delay stays for the next one. With
      // groupCount 1, spaceTime 0.1 and allDelayTime 0, items with tweens start at 0, 0.1 and 0.2
      // s; a spaceTime of 0 still puts 0.01 s between them.
      if (first == tweens_.size()) continue;
      for (size_t at = first; at < tweens_.size(); ++at) tweens_[at]->staticDelay = delay;
      const int group = i / std::max(groupCount, 1);
      if (group != lastGroup) delay += spaceTime > 0 ? spaceTime : 0.01f;
      lastGroup = group;
    }
  }
  const int run = ++runs_;
  for (size_t i = 0; i < tweens_.size(); ++i) {
    if (tweens_[i]) tweens_[i]->ResetAndPlayForward();
    if (!self || run != runs_) return;
  }
  Externals::After(Longest(tweens_), {this, &GameUILayoutTween::checkTween});
}

void GameUILayoutTween::Collect(GameObject* item, Style style, const VkGUI::LayoutTweenData* settings) {
  if (!settings) {
    for (UITweener* own : item->GetComponentsInChildren<UITweener>())
      if (own->style == style) tweens_.emplace_back(own);
    return;
  }
  const VkGUI::LayoutTweenData& data = *settings;
  if (data.bAlpha) {
    // Set at once, so that the item isn't seen in full while its tween waits for its turn.
    item->GetOrAddComponent<host::CanvasGroup>()->Alpha(data.alphaStart);
    tweens_.emplace_back(
        Prepare<VkGUI::TweenAlpha>(item, Style::ListShow, data.alphaDuration, data.alphaCurve, data.alphaStart, 1.0f));
  }
  if (data.bScale)
    tweens_.emplace_back(
        Prepare<VkGUI::TweenScale>(item, Style::ListShow, data.scaleDuration, data.scaleCurve, data.scaleStart, Vec3(1)));
  // Only an inner node is moved, as the layout group sets the item's own position; an item without
  // that node gets no position tween.
  if (host::Transform* inner = data.bPosition ? item->transform()->Find("ItemAnimation") : nullptr)
    tweens_.emplace_back(Prepare<VkGUI::TweenPosition>(inner->gameObject(), Style::ListShow, data.positionDuration,
                                                       data.positionCurve, data.positionStart, Vec3(0)));
}

void GameUILayoutTween::checkTween() {
  Externals::Cancel({this, &GameUILayoutTween::checkTween});
  ShowEnds(tweens_);
}
// These tweens go on until they are switched off. Whoever is moved may run the list anew, and then that run holds.
void GameUILayoutTween::ShowEnds(const std::vector<Ref<UITweener>> tweens) {
  const Ref<GameUILayoutTween> self = this;
  const int run = runs_;
  for (const auto& tween : tweens) {
    if (!tween || !tween->Enabled() || tween->style != Style::ListShow) continue;
    // Switched off before Sample, so that code which comes back here passes over it.
    tween->Enabled(false);
    tween->Sample(1, false);
    if (!self || run != runs_) return;
  }
}
void GameUILayoutTween::DoDispose() {
  Externals::Cancel({this, &GameUILayoutTween::checkTween});
  // Ends the loops of RunTween and ShowEnds that are still on the stack.
  ++runs_;
  items_.clear();
  const std::vector<Ref<UITweener>> tweens = std::exchange(tweens_, {});
  for (const auto& tween : tweens) {
    if (!tween) continue;
    // Cleared before ShowEnds, so that the jump to the end reaches no handler of these two events.
    tween->ClearDelayStartEvent();
    tween->ClearOnFinish();
  }
  ShowEnds(tweens);
}

GameUILayoutItemRemoveTween::GameUILayoutItemRemoveTween(GameUIComponent& rootComponent) : container_(&rootComponent) {}

void GameUILayoutItemRemoveTween::RunTween(GameObject* item, const Func<void>& callBack, bool isReverse) {
  const Ref<GameUILayoutItemRemoveTween> self = this;
  ClearTweens();  // a run before this one is complete first
  if (!self) return;
  callBack_ = callBack;
  auto* config =
      container_ && container_->gameObject ? container_->gameObject->GetComponent<VkGUI::LayoutItemRemoveTweenConfig>() : nullptr;
  // Without settings every tween under the item is played, whatever its style.
  if (!config)
    for (UITweener* own : item->GetComponentsInChildren<UITweener>()) tweens_.emplace_back(own);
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
  const int run = ++runs_;
  for (size_t i = 0; i < tweens_.size(); ++i) {
    if (tweens_[i]) isReverse ? tweens_[i]->ResetAndPlayReverse() : tweens_[i]->ResetAndPlayForward();
    if (!self || run != runs_) return;
  }
  Externals::After(Longest(tweens_), {this, &GameUILayoutItemRemoveTween::ClearTweens});
}

void GameUILayoutItemRemoveTween::StopTweens() {
  ++runs_;
  Externals::Cancel({this, &GameUILayoutItemRemoveTween::ClearTweens});
  callBack_ = nullptr;
  for (const auto& tween : tweens_)
    if (tween) {
      tween->Stop();
      tween->Enabled(false);
    }
}
// The next user of the item's node finds it as it was.
void GameUILayoutItemRemoveTween::ReleaseItem() {
  // Leaves callBack_ and the booked ClearTweens alone: when DisposeChild calls this during a
  // removal, the callback still comes at its time.
  for (const auto& tween : std::exchange(tweens_, {})) {
    if (!tween) continue;
    tween->Enabled(false);
    tween->isSkip = false;
    if (auto* alpha = dynamic_cast<VkGUI::TweenAlpha*>(tween.get())) alpha->value(alpha->from);
    if (auto* scale = dynamic_cast<VkGUI::TweenScale*>(tween.get())) scale->value(Vec3(1));
    if (auto* position = dynamic_cast<VkGUI::TweenPosition*>(tween.get())) position->value(position->to);
  }
}
void GameUILayoutItemRemoveTween::DoDispose() {
  StopTweens();
  ReleaseItem();
}
void GameUILayoutItemRemoveTween::ClearTweens() {
  // Kept in a local, because StopTweens clears callBack_. The call comes last, as RemovalOver
  // destroys this object, and nothing of it may be touched afterwards.
  Func<void> done = callBack_;
  DoDispose();
  if (done) done();
}

}  // namespace VlkGame
