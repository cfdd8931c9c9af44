#pragma once
#include <any>
#include <chrono>

#include "host/base/Action.h"
#include "host/canvas/PointerEvents.h"
#include "host/objects/Component.h"

namespace host {
enum class Key : uint8_t;
}

namespace VkGUI {

class DragEventTriggerListener;

// Turns what the pointer does to an object into handlers that can be added. Get adds it where it is missing.
class EventTriggerListener : public host::Component,
                             public host::IPointerClickHandler,
                             public host::IPointerDownHandler,
                             public host::IPointerEnterHandler,
                             public host::IPointerExitHandler,
                             public host::IPointerUpHandler {
  DESCRIBE(EventTriggerListener, host::Component)

 public:
  using VoidDelegate = Action<host::GameObject*>;
  using BoolDelegate = Action<host::GameObject*, bool>;
  using PointerEventDelegate = Action<host::GameObject*, host::PointerEventData&>;
  using FloatDelegate = Action<host::GameObject*, float>;
  using ObjectDelegate = Action<host::GameObject*, const std::any&>;
  using KeyCodeDelegate = Action<host::GameObject*, host::Key>;
  using ObjectVoidDelegate = Action<const std::any&>;
  using ObjectGameObjectDelegate = Action<const std::any&, host::GameObject*>;
  using ObjectGameObjectBoolDelegate = Action<const std::any&, host::GameObject*, bool>;

  static EventTriggerListener* Get(host::GameObject* go);
  static EventTriggerListener* Get(host::Transform* transform);

  // Every click on any listener, before its own handlers.
  static VoidDelegate GlobalClickCallback;
  static float LongPressEndTime;    // a hold is told of after so many seconds
  static float LongPressDelay;      // before a long press repeats
  static float LongPressSpeedInit;  // between its repeats, at first
  static bool LongPressSpeed;       // whether they get faster

  VoidDelegate onClick, onDown, onEnter, onExit, onUp, onSelect, onUpdateSelect;
  PointerEventDelegate onClickPointer;
  VoidDelegate onLongPress;      // at the press, and again and again while it lasts
  BoolDelegate onLongPressTime;  // held for a while, and let go
  // Of the parameter of what is dragged over the object (see DragEventTriggerListener).
  ObjectVoidDelegate onDropEnter, onDropExit, onDrop;

  std::any parameter;  // for the owner
  float LongPressTime = 9'999'999;
  float longTimeToDrag = 1.5f;  // held so long, what can be dragged to a drop is picked up

  bool LongPressEnable = false;                     // from the press to the release or click
  bool isClicking = false;                          // a pick-up is waited for
  Ref<DragEventTriggerListener> dragEventListener;  // while the object can be dragged to a drop

  // The pointer that was here last; none once it is gone.
  host::PointerEventData* PointerEventData() const;

  // Begin and end the repeats, and the wait for a hold. `cancel` tells that a hold has ended.
  void OnLongPress(bool start);
  void OnLongPressTimeFuc(bool start, bool cancel);
  // False for a button that doesn't react.
  bool CheckLongPressButtonEnable() const;
  void CallBackAction() { onLongPress(gameObject()); }

  // For owners: nothing here calls them.
  void OnSelect();
  void OnUpdateSelected();

  void OnPointerClick(host::PointerEventData& data) override;
  void OnPointerDown(host::PointerEventData& data) override;
  void OnPointerEnter(host::PointerEventData& data) override;
  void OnPointerExit(host::PointerEventData& data) override;
  void OnPointerUp(host::PointerEventData& data) override;

 protected:
  void OnDisable() override;

 private:
  friend class DragEventTriggerListener;
  using TimeSpan = std::chrono::milliseconds;
  void Note(const host::PointerEventData& data) {
    pointerId_ = data.pointerId;
    touched_ = true;
  }
  void Repeat(TimeSpan left, bool finished);
  void HoldOver(TimeSpan left, bool finished);
  using Tick = void (EventTriggerListener::*)(TimeSpan, bool);
  void StartCount(Tick tick, float seconds, float interval);
  void EndCount(Tick tick);
  void Released();
  void PickUp();
  bool CancelPickUp();  // whether one was waited for

  int64_t pressTime_ = 0;  // by the clock of the countdowns, in milliseconds
  float repeatTime_ = 0;
  int pointerId_ = 0;
  bool touched_ = false;        // a pointer was here
  std::optional<int> presser_;  // the finger that holds it: of several the last one to come
};

}  // namespace VkGUI
