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
  auto* listener = Get(source);
  listener->targetMoveObj = targetMoveObj;
  listener->isHaveCoverParentScrollRect = haveCoverParentScrollRect;
  listener->isHaveCoverDragEventListener = haveCoverDragEventListener;
  listener->isDragingToDrop = false;
  listener->isDragToDrop = true;
  listener->eventTriggerListener_ = EventTriggerListener::Get(source);
  listener->eventTriggerListener_->dragEventListener = listener;
  return listener;
}

void DragEventTriggerListener::HandleRemoveDragToDrop() {
  if (!isDragToDrop || onDragToDropStart || onDragToDropEnd) return;
  isDragingToDrop = isDragToDrop = isHaveCoverParentScrollRect = isHaveCoverDragEventListener = false;
  PointDragObject.reset();
  if (!eventTriggerListener_) return;
  eventTriggerListener_->CancelPickUp();
  eventTriggerListener_->dragEventListener = nullptr;
}

void DragEventTriggerListener::OnDisable() {
  LeaveDrag();
  if (!isDragToDrop) return;
  if (eventTriggerListener_) eventTriggerListener_->CancelPickUp();
  if (std::exchange(isDragingToDrop, false)) PointDragObject.reset();
}

host::ScrollRect* DragEventTriggerListener::ParentScrollRect() {
  if (!parentScrollRect_) parentScrollRect_ = gameObject()->GetComponentInParent<host::ScrollRect>();
  return parentScrollRect_;
}
DragEventTriggerListener* DragEventTriggerListener::ParentListener() {
  if (!parentDragEventListener_ && transform()->Parent())
    parentDragEventListener_ = transform()->Parent()->gameObject()->GetComponentInParent<DragEventTriggerListener>();
  return parentDragEventListener_;
}
bool DragEventTriggerListener::IsOwn() const { return !parentScrollRect_ || DragingDoOffset == 0 || isDragingChild; }

void DragEventTriggerListener::BeginScroll(host::PointerEventData& data) {
  parentScrollRect_->OnBeginDrag(data);
  shared_ = data.pointerId, scrolls_ = true;
}
// A hidden item hears no more of its drag. Those around go on by themselves: a list may have taken it out of sight.
void DragEventTriggerListener::LeaveDrag() {
  auto* events = host::EventSystem::Current();
  host::PointerEventData* data = shared_ && events ? events->Pointer(*shared_) : nullptr;
  host::ScrollRect* scroll = std::exchange(scrolls_, false) ? parentScrollRect_.get() : nullptr;
  shared_.reset();
  if (data && scroll && isDragingChild) scroll->OnEndDrag(*data);
  else if (data && scroll) data->pointerDrag = scroll->gameObject();
  if (data && isDragToDrop && isHaveCoverDragEventListener && parentDragEventListener_) {
    if (scroll) parentDragEventListener_->onDragEnd(gameObject(), *data);
    else data->pointerDrag = parentDragEventListener_->gameObject();
  }
  isDragingChild = offsetArmed_ = false;
}

void DragEventTriggerListener::PickUp(host::PointerEventData& data) {
  isDragingToDrop = true;
  SetAsLastSibling();
  onDragToDropStart(parameter, targetMoveObj);
  if (!isDragingToDrop) return;  // a handler has ended it
  Place(data);
  PointDragObject = parameter;
}
void DragEventTriggerListener::SetAsLastSibling() {
  if (targetMoveObj) targetMoveObj->transform()->SetAsLastSibling();
}
void DragEventTriggerListener::Place(const host::PointerEventData& data) {
  host::Transform* target = targetMoveObj ? targetMoveObj->transform() : nullptr;
  host::RectTransform* parent = target && target->Parent() ? target->Parent()->rectTransform() : nullptr;
  host::Vec2 point;
  if (parent && target->rectTransform() && parent->ScreenToLocal(data.position, data.pressCamera, point))
    target->rectTransform()->AnchoredPosition(point);
}
void DragEventTriggerListener::Drop(const host::PointerEventData& data) {
  host::GameObject* under = data.currentRaycast.gameObject;
  auto* taker = under && under != gameObject() ? under->GetComponent<EventTriggerListener>() : nullptr;
  bool taken = taker && taker->onDrop;
  if (taken) taker->onDrop(parameter);
  isDragingToDrop = false;
  PointDragObject.reset();
  onDragToDropEnd(parameter, targetMoveObj, taken);
}

void DragEventTriggerListener::OnBeginDrag(host::PointerEventData& data) {
  if (isDragingToDrop) return Place(data);
  host::ScrollRect* scroll = ParentScrollRect();
  if (isDragToDrop) {
    if (eventTriggerListener_) eventTriggerListener_->CancelPickUp();
    if (isHaveCoverParentScrollRect && scroll) BeginScroll(data);
    if (isHaveCoverDragEventListener && ParentListener()) {
      shared_ = data.pointerId;
      ParentListener()->onDragStart(gameObject(), data);
    }
  }
  if (IsOwn()) onDragStart(gameObject(), data);
  if (scroll && DragingDoOffset > 0) {
    BeginScroll(data);
    offsetStart_ = data.position;
    offsetArmed_ = true;
  }
}

void DragEventTriggerListener::OnDrag(host::PointerEventData& data) {
  if (isDragingToDrop) return Place(data);
  if (isDragToDrop) {
    if (isHaveCoverParentScrollRect && parentScrollRect_) parentScrollRect_->OnDrag(data);
    if (isHaveCoverDragEventListener && ParentListener()) ParentListener()->onDrag(gameObject(), data);
  }
  if (IsOwn()) return onDrag(gameObject(), data);
  parentScrollRect_->OnDrag(data);
  host::Vec2 moved = glm::abs(data.position - offsetStart_);
  if (!offsetArmed_ || !((parentScrollRect_->Vertical() && moved.x > DragingDoOffset) ||
                         (parentScrollRect_->Horizontal() && moved.y > DragingDoOffset)))
    return;
  isDragingChild = true;
  offsetArmed_ = false;
  onDragStart(gameObject(), data);
}

void DragEventTriggerListener::OnEndDrag(host::PointerEventData& data) {
  if (isDragingToDrop) return Drop(data);
  if (isDragToDrop) {
    if (isHaveCoverParentScrollRect && parentScrollRect_) parentScrollRect_->OnEndDrag(data);
    if (isHaveCoverDragEventListener && ParentListener()) ParentListener()->onDragEnd(gameObject(), data);
  }
  if (IsOwn()) onDragEnd(gameObject(), data);
  if (parentScrollRect_ && DragingDoOffset > 0) parentScrollRect_->OnEndDrag(data);
  isDragingChild = offsetArmed_ = scrolls_ = false;
  shared_.reset();
}

}  // namespace VkGUI
