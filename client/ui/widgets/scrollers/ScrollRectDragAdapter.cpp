/*
 * Hands a drag on a scroll area either to that area or to the one around it. OnBeginDrag compares
 * the two directions of the first movement and chooses; Owner() then names the receiver for OnDrag
 * and OnEndDrag, which listen only to the finger in pointer_. While the outer area has the drag
 * the inner one is switched off, and holdsChild_ remembers that it has to be switched on again.
 */
#include "ui/widgets/scrollers/ScrollRectDragAdapter.h"

#include "host/canvas/EventSystem.h"
#include "host/canvas/RectTransform.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"

REGISTER(ScrollRectDragAdapter);

void ScrollRectDragAdapter::Awake() { childScrollRect = GetComponent<host::ScrollRect>(); }
void ScrollRectDragAdapter::Start() {
  // Checked once: the two must differ in both directions, or Owner() stays null and drags are left
  // alone.
  isValid = parentScrollRect && childScrollRect && parentScrollRect->Vertical() != childScrollRect->Vertical() &&
            parentScrollRect->Horizontal() != childScrollRect->Horizontal();
}

host::ScrollRect* ScrollRectDragAdapter::Owner() const {
  if (!isValid) return nullptr;
  return isTranferDrag ? parentScrollRect : childScrollRect;
}

void ScrollRectDragAdapter::OnBeginDrag(host::PointerEventData& data) {
  if (!isValid || !childScrollRect) return;
  if (holdsChild_) {  // another finger's drag ends here
    host::PointerEventData end;
    end.pointerId = pointer_;
    OnEndDrag(end);
  }
  pointer_ = data.pointerId;
  host::Vec2 way = glm::abs(data.delta);
  // A tie stays with the inner area: on a horizontal one a delta of (40, 80) goes to the outer,
  // (40, 40) doesn't.
  if (childScrollRect->Horizontal()) isTranferDrag = way.y > way.x;
  else if (childScrollRect->Vertical()) isTranferDrag = way.x > way.y;
  if (Owner()) Owner()->OnBeginDrag(data);
  if (isTranferDrag) {
    holdsChild_ = true;
    childScrollRect->Enabled(false);
  }
}
void ScrollRectDragAdapter::OnDrag(host::PointerEventData& data) {
  if (Owner() && data.pointerId == pointer_) Owner()->OnDrag(data);
}
void ScrollRectDragAdapter::OnEndDrag(host::PointerEventData& data) {
  if (data.pointerId != pointer_) return;
  if (Owner()) Owner()->OnEndDrag(data);
  if (holdsChild_ && childScrollRect) childScrollRect->Enabled(true);
  holdsChild_ = false;
}

// What is hidden during a drag hears no more of it. The area around goes on by itself: a list may have taken this one out of sight.
void ScrollRectDragAdapter::OnDisable() {
  if (!std::exchange(holdsChild_, false)) return;
  if (childScrollRect) childScrollRect->Enabled(true);
  auto* events = host::EventSystem::Current();
  host::PointerEventData* data = events ? events->Pointer(pointer_) : nullptr;
  if (data && parentScrollRect) data->pointerDrag = parentScrollRect->gameObject();
}
// Nobody drags the copy.
void ScrollRectDragAdapter::OnCopied(const host::Copies& copies) {
  // holdsChild_ isn't among the Fields, so the copy has nothing to tell it that its area must be
  // switched on again.
  if (host::ScrollRect* copy = holdsChild_ ? copies.Of(childScrollRect.get()) : nullptr) copy->Enabled(true);
}
