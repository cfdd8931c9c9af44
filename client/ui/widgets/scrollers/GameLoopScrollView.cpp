/*
 * Turns a finished swipe into a slide of the content by a cell's width, and keeps the index of the
 * round. Init must come first, since it finds the tween and the count that PlayMove needs.
 * OnEndDrag hands direction and distance to PlayMove, and OnSlid tells the owner the new index.
 * Until then isPlayTween refuses other moves.
 */
#include "ui/widgets/scrollers/GameLoopScrollView.h"

#include "engine/core/D.h"
#include "host/canvas/Layout.h"
#include "ui/widgets/tween/TweenPlace.h"

namespace SlgGame {

REGISTER(GameLoopScrollView);

float GameLoopScrollView::GetWidth() const {
  host::RectTransform* cell = Template ? Template->transform()->rectTransform() : nullptr;
  return cell ? cell->Size().x : 0;
}

void GameLoopScrollView::Init(Func<void, int> onEndDragAction, int cnt) {
  tween_ = content ? content->GetComponent<VkGUI::TweenPosition>() : nullptr;
  if (!tween_) return VlkGame::D::Error("[GameLoopScrollView] {0} has no content with a TweenPosition", Name());
  tween_->Enabled(false);
  velocity_ = GetWidth() * velocityRate;
  content->SetSize(0, 3 * GetWidth());
  count_ = cnt;
  index_ = 0;
  isPlayTween = false;
  OnEndDragAction = std::move(onEndDragAction);
}

void GameLoopScrollView::OnBeginDrag(host::PointerEventData& data) {
  pointer_ = data.pointerId;
  beginX_ = isPlayTween ? std::nullopt : std::optional(data.position.x);
}
void GameLoopScrollView::OnEndDrag(host::PointerEventData& data) {
  using enum Direction_LoopScroll;
  if (!beginX_ || data.pointerId != pointer_) return;
  float offset = data.position.x - *beginX_;
  PlayMove(offset > 0 ? Right : offset < 0 ? Left : None, offset);
}

void GameLoopScrollView::PlayMove(Direction_LoopScroll dir, float offSetX) {
  if (isPlayTween || !tween_ || count_ < 1) return;
  int step = 0;
  if (dir == Direction_LoopScroll::Left) step = 1;
  if (dir == Direction_LoopScroll::Right) step = -1;
  // Adding count_ keeps the sum from going negative: with a count of 5, a step of -1 from 0 gives
  // 4.
  index_ = (index_ + step + count_) % count_;
  tween_->from = content->LocalPosition();
  // The target is absolute: without ResetPos, a second slide the same way would start where it has
  // to end.
  tween_->to = {float(-step) * GetWidth(), tween_->from.y, 0};
  // Only the rest of the way takes time: a width of 200 at 400 units a second, after a swipe of
  // 50, takes 0.375 seconds.
  tween_->duration = velocity_ > 0 ? std::max(GetWidth() - std::abs(offSetX), 0.0f) / velocity_ : 0;
  tween_->Enabled(true);
  tween_->ResetToBeginning();
  tween_->SetOnFinished(VkGUI::EventDelegate::Callback{this, &GameLoopScrollView::OnSlid});
  isPlayTween = true;
  tween_->PlayForward();
}

void GameLoopScrollView::OnSlid() {
  tween_->Enabled(false);
  // Cleared before the call, so that the owner may start the next slide from within it.
  isPlayTween = false;
  if (OnEndDragAction) OnEndDragAction(index_);
}

void GameLoopScrollView::ResetPos() {
  if (!content) return;
  host::Layout::RebuildNow(content);
  content->LocalPosition(host::Vec3(0));
}

void GameLoopScrollView::Fields(host::FieldList& f) {
  f("content", content);
  f("template", Template);
  f("velocityRate", velocityRate);
}

}  // namespace SlgGame
