/*
 * Follows one finger's drag of an object and shares it among the object's handlers, a scroll area
 * and a listener further up. OnBeginDrag settles who takes part, OnDrag passes the moves on, and
 * OnEndDrag tells them of the end. For drag-to-drop, the EventTriggerListener on the same object
 * times the hold and calls PickUp; from then on moves go to Place and the end goes to Drop.
 * Handlers may hide the object in the middle of a call, so the state is checked again after they
 * run.
 */
#include "ui/widgets/input/DragEventTriggerListener.h"

#include "host/canvas/EventSystem.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/ScrollRect.h"
#include "host/objects/GameObject.h"

namespace VkGUI {

REGISTER(DragEventTriggerListener);

std::any DragEventTriggerListener::PointDragObject;

DragEventTriggerListener* DragEventTriggerListener::Get(host::GameObject* go) {
  return go->GetOrAddComponent<DragEventTriggerListener>();
}
DragEventTriggerListener* DragEventTriggerListener::Get(host::GameObject* go, float offset) {
  auto* listener = Get(go);
  listener->DragingDoOffset = offset;
  return listener;
}
DragEventTriggerListener* DragEventTriggerListener::Get(host::Transform* transform) { return Get(transform->gameObject()); }
DragEventTriggerListener* DragEventTriggerListener::Get(host::Transform* transform, float offset) {
  return Get(transform->gameObject(), offset);
}

DragEventTriggerListener* DragEventTriggerListener::GetDragToDrop(host::GameObject* source, host::GameObject* targetMoveObj,
                                                                  bool haveCoverParentScrollRect, bool haveCoverDragEventListener) {
  // A second call for the same source finds the same listener and leaves isDragingToDrop alone, so
  // a carry under way goes on.
  auto* listener = Get(source);
  listener->targetMoveObj = targetMoveObj;
  listener->isHaveCoverParentScrollRect = haveCoverParentScrollRect;
  listener->isHaveCoverDragEventListener = haveCoverDragEventListener;
  listener->isDragToDrop = true;
  listener->eventTriggerListener_ = EventTriggerListener::Get(source);
  listener->eventTriggerListener_->dragEventListener = listener;
  return listener;
}

void DragEventTriggerListener::HandleRemoveDragToDrop() {
  if (!isDragToDrop || onDragToDropStart || onDragToDropEnd) return;
  if (std::exchange(isDragingToDrop, false)) {
    Forget();
    PointDragObject.reset();
  }
  isDragToDrop = isHaveCoverParentScrollRect = isHaveCoverDragEventListener = false;
  if (!eventTriggerListener_) return;
  // Must come before the link is cut: a pick-up still waited for would otherwise keep its timer.
  eventTriggerListener_->CancelPickUp();
  eventTriggerListener_->dragEventListener = nullptr;
}

void DragEventTriggerListener::OnDisable() {
  // Comes before the drag-to-drop check, as plain drags have to be handed on too.
  LeaveDrag();
  if (!isDragToDrop) return;
  if (eventTriggerListener_) eventTriggerListener_->CancelPickUp();
  if (std::exchange(isDragingToDrop, false)) PointDragObject.reset();
}

host::PointerEventData* DragEventTriggerListener::Held() const {
  auto* events = host::EventSystem::Current();
  return pointer_ && events ? events->Pointer(*pointer_) : nullptr;
}

// A hidden item hears no more of its drag. Those around go on by themselves: a list may have taken it out of sight.
void DragEventTriggerListener::LeaveDrag() {
  host::PointerEventData* data = Held();
  // An item that took the drag over ends the scrolling with it. Otherwise the pointer is given to
  // the scroll area, which then gets the later moves directly.
  if (data && scroll_ && isDragingChild) scroll_->OnEndDrag(*data);
  else if (data && scroll_) data->pointerDrag = scroll_->gameObject();
  // A pointer has one pointerDrag. If the scroll area got it, the listener around hears the end
  // now; if not, it becomes the target itself and needs pointer_, since OnDrag and OnEndDrag
  // ignore other fingers.
  if (data && around_ && scroll_) {
    around_->onDragEnd(gameObject(), *data);
  } else if (data && around_) {
    data->pointerDrag = around_->gameObject();
    around_->pointer_ = pointer_;
  }
  Forget();
}
void DragEventTriggerListener::Forget() {
  scroll_ = nullptr;
  around_ = nullptr;
  pointer_.reset();
  isDragingChild = waits_ = false;
}

// Called by EventTriggerListener once the hold has lasted long enough, without a drag having
// begun.
void DragEventTriggerListener::PickUp(host::PointerEventData& data) {
  isDragingToDrop = true;
  pointer_ = data.pointerId;
  data.dragging = true;             // it ends in a drop wherever the finger lifts, though it may not move any more
  data.pointerDrag = gameObject();  // a tutorial's mask has passed on the press alone
  SetAsLastSibling();
  onDragToDropStart(parameter, targetMoveObj);
  if (!isDragingToDrop) return;  // a handler has ended it
  Place(data);
  // Set after the check above, so that a carry ended by a handler leaves nothing behind here.
  PointDragObject = parameter;
}
void DragEventTriggerListener::SetAsLastSibling() {
  if (targetMoveObj) targetMoveObj->transform()->SetAsLastSibling();
}
void DragEventTriggerListener::Place(const host::PointerEventData& data) {
  host::Transform* target = targetMoveObj ? targetMoveObj->transform() : nullptr;
  // The pointer is turned into the parent's coordinates, so a widget without a parent stays where
  // it is.
  host::RectTransform* parent = target && target->Parent() ? target->Parent()->rectTransform() : nullptr;
  host::Vec2 point;
  if (parent && target->rectTransform() && parent->ScreenToLocal(data.position, data.pressCamera, point))
    target->rectTransform()->AnchoredPosition(point);
}
void DragEventTriggerListener::Drop(const host::PointerEventData& data) {
  host::GameObject* under = data.currentRaycast.gameObject;
  // The source itself doesn't count as a taker, so letting go over it ends with taken = false.
  auto* taker = under && under != gameObject() ? under->GetComponent<EventTriggerListener>() : nullptr;
  bool taken = taker && taker->onDrop;
  if (taken) taker->onDrop(parameter);
  // The carry is cleared before onDragToDropEnd, so a handler that hides the object finds nothing
  // left to end.
  isDragingToDrop = false;
  PointDragObject.reset();
  Forget();
  onDragToDropEnd(parameter, targetMoveObj, taken);
}

void DragEventTriggerListener::OnBeginDrag(host::PointerEventData& data) {
  if (isDragingToDrop) return;  // another finger carries it
  // A second finger takes over: the first one's drag ends properly before the new one begins.
  if (host::PointerEventData* before = Held()) OnEndDrag(*before);
  // The end handlers just called may have hidden the object.
  if (!ActiveAndEnabled()) return;
  if (eventTriggerListener_) eventTriggerListener_->CancelPickUp();
  pointer_ = data.pointerId;
  start_ = data.position;
  scroll_ = gameObject()->GetComponentInParent<host::ScrollRect>();
  waits_ = scroll_ && DragingDoOffset > 0;
  // The scroll area takes part for two reasons: the item waits for a move across, or the cover
  // flag asks for it. Otherwise it is forgotten and gets no drag.
  if (!waits_ && !(isDragToDrop && isHaveCoverParentScrollRect)) scroll_ = nullptr;
  host::Transform* parent = isDragToDrop && isHaveCoverDragEventListener ? transform()->Parent() : nullptr;
  around_ = parent ? parent->gameObject()->GetComponentInParent<DragEventTriggerListener>() : nullptr;

  if (scroll_) {
    // Whoever scrolls a list neither clicks nor holds anything in it.
    data.eligibleForClick = false;
    if (auto* press = GetComponent<EventTriggerListener>()) {
      press->OnLongPress(false);
      // The second false ends the wait for a hold without telling onLongPressTime.
      press->OnLongPressTimeFuc(false, false);
    }
    scroll_->OnBeginDrag(data);
  }
  if (around_) around_->onDragStart(gameObject(), data);
  if (pointer_ && !waits_) onDragStart(gameObject(), data);  // unless one of these has hidden it
}

void DragEventTriggerListener::OnDrag(host::PointerEventData& data) {
  // An empty pointer_ equals no id, so moves after the drag was left are ignored as well.
  if (data.pointerId != pointer_) return;
  if (isDragingToDrop) return Place(data);
  if (scroll_ && !isDragingChild) scroll_->OnDrag(data);
  if (around_) around_->onDrag(gameObject(), data);
  // Empty once the scroll area or the listener around has hidden the item.
  if (!pointer_) return;
  if (!waits_ || !scroll_) return onDrag(gameObject(), data);
  const host::Vec2 moved = glm::abs(data.position - start_);
  // In a vertical list with an offset of 20, a move of (0, 80) goes on scrolling, while (30, 80)
  // gives the drag to the item because 30 > 20. That event brings onDragStart, and onDrag follows
  // from the next move.
  isDragingChild = (scroll_->Vertical() && moved.x > DragingDoOffset) || (scroll_->Horizontal() && moved.y > DragingDoOffset);
  if (!isDragingChild) return;
  waits_ = false;
  onDragStart(gameObject(), data);
}

void DragEventTriggerListener::OnEndDrag(host::PointerEventData& data) {
  if (data.pointerId != pointer_) return;
  if (isDragingToDrop) return Drop(data);
  pointer_.reset();  // whoever hears of the end may hide the item, which would end the drag once more
  // Hiding the item meanwhile runs Forget, which clears around_ and waits_, so both are kept in
  // locals.
  const Ref around = around_;
  const bool isKnown = !waits_;
  if (scroll_) scroll_->OnEndDrag(data);
  if (around) around->onDragEnd(gameObject(), data);
  if (isKnown) onDragEnd(gameObject(), data);
  Forget();
}

}  // namespace VkGUI
