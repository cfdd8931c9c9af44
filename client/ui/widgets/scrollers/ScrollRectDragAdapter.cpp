#include "ui/widgets/scrollers/ScrollRectDragAdapter.h"

#include "host/canvas/RectTransform.h"
#include "host/objects/GameObject.h"

REGISTER(ScrollRectDragAdapter);

void ScrollRectDragAdapter::Awake() { childScrollRect = GetComponent<host::ScrollRect>(); }
void ScrollRectDragAdapter::Start() {
  isValid = parentScrollRect && childScrollRect && parentScrollRect->Vertical() != childScrollRect->Vertical() &&
            parentScrollRect->Horizontal() != childScrollRect->Horizontal();
}

host::ScrollRect* ScrollRectDragAdapter::Owner() const {
  return !isValid ? nullptr : isTranferDrag ? parentScrollRect.get() : childScrollRect.get();
}

void ScrollRectDragAdapter::OnBeginDrag(host::PointerEventData& data) {
  if (!isValid || !childScrollRect) return;
  OnDisable();  // another finger's drag ends here
  pointer_ = data.pointerId;
  host::Vec2 way = glm::abs(data.delta);
  if (childScrollRect->Horizontal()) isTranferDrag = way.y > way.x;
  else if (childScrollRect->Vertical()) isTranferDrag = way.x > way.y;
  if (Owner()) Owner()->OnBeginDrag(data);
  if (isTranferDrag) holdsChild_ = true, childScrollRect->Enabled(false);
}
void ScrollRectDragAdapter::OnDrag(host::PointerEventData& data) {
  if (Owner() && data.pointerId == pointer_) Owner()->OnDrag(data);
}
void ScrollRectDragAdapter::OnEndDrag(host::PointerEventData& data) {
  if (data.pointerId != pointer_) return;
  if (Owner()) Owner()->OnEndDrag(data);
  if (std::exchange(holdsChild_, false) && childScrollRect) childScrollRect->Enabled(true);
}

// What is hidden during a drag never hears of its end.
void ScrollRectDragAdapter::OnDisable() {
  host::PointerEventData end;
  end.pointerId = pointer_;
  if (holdsChild_) OnEndDrag(end);
}
