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
  host::PointerEventData* Held() const;
  void PickUp(host::PointerEventData& data);
  void Place(const host::PointerEventData& data);
  void Drop(const host::PointerEventData& data);
  void LeaveDrag();
  void Forget();

  Ref<EventTriggerListener> eventTriggerListener_;
  // While it is dragged: by which finger (of several the last one to begin), from where, and who around it follows.
  std::optional<int> pointer_;
  host::Vec2 start_{0};
  Ref<host::ScrollRect> scroll_;
  Ref<DragEventTriggerListener> around_;
  bool waits_ = false;  // the item itself doesn't hear of it yet: the finger hasn't moved far enough across
};

}  // namespace VkGUI
