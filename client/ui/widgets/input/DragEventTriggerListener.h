#pragma once
#include "ui/widgets/input/EventTriggerListener.h"

namespace host {
class RectTransform;
class ScrollRect;
}  // namespace host

namespace VkGUI {

// Turns drags of an object into handlers. Two ways go further:
//   Get(go, offset)    inside a scroll area: a drag scrolls it, until the finger has moved `offset` pixels across
//   GetDragToDrop      held for a while, the object picks up a widget that follows the finger to whatever takes its
//                      drop (EventTriggerListener::onDrop)
class DragEventTriggerListener : public host::Component,
                                 public host::IBeginDragHandler,
                                 public host::IDragHandler,
                                 public host::IEndDragHandler {
  DESCRIBE(DragEventTriggerListener, host::Component)

 public:
  static DragEventTriggerListener* Get(host::GameObject* go);
  static DragEventTriggerListener* Get(host::GameObject* go, float offset);
  static DragEventTriggerListener* Get(host::Transform* transform);
  static DragEventTriggerListener* Get(host::Transform* transform, float offset);
  // The cover flags: drags before the pick-up also go to the scroll area, and to the drag listener, around the object.
  static DragEventTriggerListener* GetDragToDrop(host::GameObject* source, host::GameObject* targetMoveObj,
                                                 bool haveCoverParentScrollRect, bool haveCoverDragEventListener);
  // Ends that, once neither drag-to-drop event has a handler any more.
  void HandleRemoveDragToDrop();

  // The parameter of what is being carried; empty when nothing is.
  static std::any PointDragObject;

  EventTriggerListener::PointerEventDelegate onDrag, onDragStart, onDragEnd;
  EventTriggerListener::ObjectGameObjectDelegate onDragToDropStart;    // (parameter, carried widget)
  EventTriggerListener::ObjectGameObjectBoolDelegate onDragToDropEnd;  // and whether something took it

  std::any parameter;  // for the owner; goes to those who take the drop
  float DragingDoOffset = 0;
  bool isDragingChild = false;  // the item took the drag over from its scroll area

  // Set by GetDragToDrop.
  Ref<host::GameObject> targetMoveObj;
  bool isDragToDrop = false, isHaveCoverParentScrollRect = false, isHaveCoverDragEventListener = false;
  bool isDragingToDrop = false;  // it is being carried

  void SetAsLastSibling();  // the carried widget

  void OnBeginDrag(host::PointerEventData& data) override;
  void OnDrag(host::PointerEventData& data) override;
  void OnEndDrag(host::PointerEventData& data) override;

 protected:
  void OnDisable() override;

 private:
  friend class EventTriggerListener;
  host::ScrollRect* ParentScrollRect();
  DragEventTriggerListener* ParentListener();
  void PickUp(host::PointerEventData& data);
  void Place(const host::PointerEventData& data);
  void Drop(const host::PointerEventData& data);
  // Whether the item itself hears of the drag, not only the scroll area around it.
  bool IsOwn() const;
  void BeginScroll(host::PointerEventData& data);
  void LeaveDrag();

  Ref<host::ScrollRect> parentScrollRect_;
  Ref<DragEventTriggerListener> parentDragEventListener_;
  Ref<EventTriggerListener> eventTriggerListener_;
  host::Vec2 offsetStart_{0};
  bool offsetArmed_ = false;
  std::optional<int> shared_;  // the pointer whose drag those around follow too
  bool scrolls_ = false;       // the scroll area is one of them
};

}  // namespace VkGUI
