/*
 * Moves a scroll area to a point or an item, tells where components lie in it, and reacts to drags
 * near its ends. Scrolling is put off to the next frame, where ScrollNow works out an item's place
 * afresh. Drags run through DragBegan and Dragged, which share the state of three ends: low_,
 * high_ and side_. Positions are normalized, with 1 at the top and 0 at the bottom. Without a
 * scroll area the setters do nothing and the queries return fixed answers.
 */
#include "ui/framework/lists/GameScrollView.h"

#include "engine/core/D.h"
#include "engine/core/facade/Common.h"
#include "ui/framework/GameObjectUtil.h"

using host::RectTransform;
using host::Vec2;
using host::Vec3;

namespace VlkGame {
namespace {

// The part of a rectangle's height, measured from its bottom, that is to be lined up.
float HeightOf(GameScrollView::ScrollType type) {
  switch (type) {
    case GameScrollView::ScrollType::Center: return 0.5f;
    case GameScrollView::ScrollType::Top: return 1;
    default: return 0;
  }
}
RectTransform* ViewOf(const host::ScrollRect& scroll) { return scroll.Viewport() ? scroll.Viewport() : scroll.rectTransform(); }

}  // namespace

void GameScrollView::OnInit() {
  GameUIComponent::OnInit();
  scrollView_ = GetComponent<host::ScrollRect>();
  if (!scrollView_) D::Error("[GameScrollView] {0} has no scroll area", UIUtil::GameObjectUtil::GetFullNameForDebug(gameObject));
}

void GameScrollView::Enable(bool enable) {
  if (scrollView_) scrollView_->Enabled(enable);
}
void GameScrollView::VerticalValue(float value) {
  if (scrollView_) scrollView_->VerticalNormalizedPosition(value);
}
void GameScrollView::HorizontalValue(float value) {
  if (scrollView_) scrollView_->HorizontalNormalizedPosition(value);
}
void GameScrollView::Vertival(bool scrolls) {
  if (scrollView_) scrollView_->Vertical(scrolls);
}
void GameScrollView::Horizontal(bool scrolls) {
  if (scrollView_) scrollView_->Horizontal(scrolls);
}
host::ScrollRect::MovementKind GameScrollView::MovementType() const {
  return scrollView_ ? scrollView_->MovementType() : host::ScrollRect::MovementKind::Elastic;
}
void GameScrollView::MovementType(host::ScrollRect::MovementKind movement) {
  if (scrollView_) scrollView_->MovementType(movement);
}
// True when the content is at least as tall as the view, and also when there is nothing to
// measure.
bool GameScrollView::IsVerticalFullScreen() const {
  return !scrollView_ || !scrollView_->Content() || ViewOf(*scrollView_)->Size().y <= scrollView_->Content()->Size().y;
}

void GameScrollView::ScrollTo(float x, float y) {
  if (!scrollView_) return;
  to_ = {x, y};
  // Drops the item of an earlier request, or ScrollNow would go there instead of to this point.
  toItem_ = nullptr;
  Facade::Common::External::NextFrameOnce({this, &GameScrollView::ScrollNow});
}
void GameScrollView::ScrollTo(RectTransform* target, ScrollType type) {
  const Vec2 value = GetScrollToPoint(target, type);
  ScrollTo(value.x, value.y);
  // Set after the call above, which clears it.
  toItem_ = target;
  toPart_ = type;
}
void GameScrollView::ScrollNow() {
  if (toItem_) to_ = GetScrollToPoint(toItem_, toPart_);  // it may have unfolded
  VerticalValue(to_.y);
  HorizontalValue(to_.x);
}

Vec2 GameScrollView::GetScrollToPoint(RectTransform* target, ScrollType type) const {
  // Without a target the answer is the present position, so scrolling there moves nothing.
  if (!scrollView_ || !scrollView_->Content() || !target) return {HorizontalValue(), VerticalValue()};
  const RectTransform* view = ViewOf(*scrollView_);
  // Not by way of the world: a screen that grows from nothing has no way back from there.
  auto point = [&](const RectTransform* node) {
    const host::Rect rect = node->RectIn(*scrollView_->rectTransform());
    return Vec2(rect.Center().x, rect.y + rect.height * HeightOf(type));
  };
  // The distance between the two points is divided by what the view hides. A view of 200 over
  // content of 1000 hides 800; from the top, a target 400 too low gives 1 - 400 / 800 = 0.5. An
  // axis that hides nothing keeps its value.
  Vec2 away = point(target) - point(view), hidden = scrollView_->Content()->Size() - view->Size(),
       value = scrollView_->NormalizedPosition();
  for (int axis : {0, 1})
    if (hidden[axis] > 0) value[axis] = std::clamp(value[axis] + away[axis] / hidden[axis], 0.0f, 1.0f);
  return value;
}
// The world position of the chosen edge or middle, wherever the pivot lies; x is the middle for
// each type.
Vec3 GameScrollView::Clear_Pivot_Offset(const RectTransform* rec, ScrollType type) {
  const host::Rect& rect = rec->Rect();
  return rec->TransformPoint({rect.Center().x, rect.y + rect.height * HeightOf(type), 0});
}

void GameScrollView::ScrollViewValueChange(const Func<void, Vec2>& call) {
  if (scrollView_) scrollView_->OnValueChanged += call;
}

void GameScrollView::Request(End& end, const Func<void>& action) {
  end.action = action;
  if (!scrollView_) return;
  // Taken off before being put on, so several requests still lead to one call per drag step. When
  // the last action is cleared, both handlers stay off.
  scrollView_->Dragged -= {this, &GameScrollView::Dragged};
  scrollView_->DragBegan -= {this, &GameScrollView::DragBegan};
  if (!low_.action && !high_.action && !side_.action) return;
  scrollView_->Dragged += {this, &GameScrollView::Dragged};
  scrollView_->DragBegan += {this, &GameScrollView::DragBegan};
}
// An end fires once per drag, after the content has moved its distance since entering the range.
// With a distance of 50, entering at 800 fires at 850. Leaving the range before that starts the
// measure anew.
void GameScrollView::Dragged() {
  if (!scrollView_ || !scrollView_->Content()) return;
  Vec2 value = scrollView_->NormalizedPosition(), at = scrollView_->Content()->AnchoredPosition();
  for (End* end : {&low_, &high_, &side_}) {
    if (!end->action) continue;
    bool inside = end->below ? value[end->axis] <= end->from : value[end->axis] >= end->from;
    if (inside && !end->inside) end->start = at[end->axis];
    end->inside = inside;
    if (!inside || end->fired || std::abs(at[end->axis] - end->start) < end->distance) continue;
    end->fired = true;
    // Runs a copy, because the action may itself request another one and so replace the stored
    // function during the call.
    Func<void>(end->action)();
  }
}
void GameScrollView::DragBegan() {
  for (End* end : {&low_, &high_, &side_}) end->inside = end->fired = false;
}

// May be called again with other marks, as the handler is removed before it is added. The marks
// are first set at the next change of value.
void GameScrollView::AddVerticalAutoHide(const Ptr<GameUIComponent>& up, const Ptr<GameUIComponent>& bottom, bool isOverthrow) {
  up_ = up;
  bottom_ = bottom;
  overthrow_ = isOverthrow;
  IsOpenAutoHide = true;
  if (!scrollView_) return;
  scrollView_->OnValueChanged -= {this, &GameScrollView::ShowMarks};
  scrollView_->OnValueChanged += {this, &GameScrollView::ShowMarks};
}
void GameScrollView::ShowMarks(Vec2) {
  if (!IsOpenAutoHide) return;
  bool full = IsVerticalFullScreen();
  float value = VerticalValue();
  // For tall content, normally: at 1 only the bottom mark shows, at 0.5 both, at 0 only the upper
  // one. With overthrow_ the ends swap: at 1 only the upper one shows.
  if (up_) up_->Visible(full && (overthrow_ ? value > 0.1f : value < 0.98f));
  if (bottom_) bottom_->Visible(!full || (overthrow_ ? value < 0.9f : value > 0.05f));
}

bool GameScrollView::CheckInView(const GameUIComponent& component) const {
  if (!scrollView_ || !component.Widget()) return false;
  host::Rect bounds = component.Widget()->BoundsIn(*scrollView_->rectTransform());
  const host::Rect& view = scrollView_->rectTransform()->Rect();
  // Any overlap counts, but touching edges don't: in a view from -100 to 100, a component from 90
  // to 140 is in view and one from 100 to 150 isn't.
  return bounds.x < view.xMax() && bounds.xMax() > view.x && bounds.y < view.yMax() && bounds.yMax() > view.y;
}
Vec2 GameScrollView::GetPosInRect(const GameUIComponent& component) const {
  if (!scrollView_ || !component.Widget()) return Vec2(0);
  host::Rect bounds = component.Widget()->BoundsIn(*scrollView_->rectTransform());
  const host::Rect& view = scrollView_->rectTransform()->Rect();
  // The lower left corner as a fraction of the area: x at -50 in a view that starts at -100 and is
  // 200 wide gives 0.25. Outside the area it falls below 0 or exceeds 1.
  return {(bounds.x - view.x) / view.width, (bounds.y - view.y) / view.height};
}

}  // namespace VlkGame
