#include "ui/widgets/input/EventTriggerListener.h"

#include "engine/core/CountDownMod.h"
#include "engine/core/TimerMod.h"
#include "host/base/Clock.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/Selectable.h"
#include "ui/widgets/input/DragEventTriggerListener.h"

using host::Clock;
using VlkGame::CountDownMod;
using VlkGame::TimerMod;

namespace VkGUI {

REGISTER(EventTriggerListener);

EventTriggerListener::VoidDelegate EventTriggerListener::GlobalClickCallback;
float EventTriggerListener::LongPressEndTime = 1;
float EventTriggerListener::LongPressDelay = 1;
float EventTriggerListener::LongPressSpeedInit = 0.1f;
bool EventTriggerListener::LongPressSpeed = true;

EventTriggerListener* EventTriggerListener::Get(host::GameObject* go) { return go->GetOrAddComponent<EventTriggerListener>(); }
EventTriggerListener* EventTriggerListener::Get(host::Transform* transform) { return Get(transform->gameObject()); }

host::PointerEventData* EventTriggerListener::PointerEventData() const {
  auto* events = host::EventSystem::Current();
  return touched_ && events ? events->Pointer(pointerId_) : nullptr;
}

void EventTriggerListener::OnPointerDown(host::PointerEventData& data) {
  Note(data);
  if (dragEventListener_ && !isClicking_) {
    isClicking_ = true;
    TimerMod::SetTimeout({this, &EventTriggerListener::PickUp}, longTimeToDrag, false, false);
    return;
  }
  onDown(gameObject());
  if (onLongPress) OnLongPress(true);
  longPressEnable_ = true;
  if (onLongPressTime) OnLongPressTimeFuc(true, true);
}

void EventTriggerListener::OnPointerUp(host::PointerEventData& data) {
  Note(data);
  if (CancelPickUp()) return;
  onUp(gameObject());
  if (onLongPress) OnLongPress(false);
  longPressEnable_ = false;
  if (onLongPressTime) OnLongPressTimeFuc(false, true);
}

void EventTriggerListener::OnPointerClick(host::PointerEventData& data) {
  Note(data);
  GlobalClickCallback(gameObject());
  if (dragEventListener_ && dragEventListener_->isDragingToDrop_) return dragEventListener_->Drop(data);
  onClick(gameObject());
  onClickPointer(gameObject(), data);
  longPressEnable_ = false;
}

void EventTriggerListener::OnPointerEnter(host::PointerEventData& data) {
  Note(data);
  std::any& carried = DragEventTriggerListener::PointDragObject;
  if (carried.has_value() && onDropEnter) return onDropEnter(carried);
  onEnter(gameObject());
}
void EventTriggerListener::OnPointerExit(host::PointerEventData& data) {
  Note(data);
  std::any& carried = DragEventTriggerListener::PointDragObject;
  if (carried.has_value() && onDropExit) return onDropExit(carried);
  onExit(gameObject());
  OnLongPressTimeFuc(false, false);
}

void EventTriggerListener::OnSelect() {
  touched_ = false;
  onSelect(gameObject());
}
void EventTriggerListener::OnUpdateSelected() {
  touched_ = false;
  onUpdateSelect(gameObject());
}

bool EventTriggerListener::CheckLongPressButtonEnable() const {
  auto* button = GetComponent<host::Button>();
  return !button || button->Interactable();
}

void EventTriggerListener::OnLongPress(bool start) {
  if (!start || !CheckLongPressButtonEnable()) {
    CountDownMod::Inst().RemoveTimeaction({this, &EventTriggerListener::Repeat});
    return;
  }
  pressTime_ = Clock::RealTimeDouble();
  repeatTime_ = LongPressDelay;
  CountDownMod::Inst().SetCountdown({this, &EventTriggerListener::Repeat}, LongPressTime, repeatTime_);
  CallBackAction();
}

void EventTriggerListener::Repeat(TimeSpan, bool) {
  if (!longPressEnable_) return OnLongPress(false);
  double elapsed = Clock::RealTimeDouble() - pressTime_;
  float wanted = elapsed >= 3 ? LongPressSpeedInit / 3 : elapsed >= 1 ? LongPressSpeedInit / 2 : LongPressDelay;
  if (LongPressSpeed && wanted != repeatTime_) {
    repeatTime_ = wanted;
    CountDownMod::Inst().SetCountdown({this, &EventTriggerListener::Repeat}, LongPressTime - float(elapsed), repeatTime_);
  }
  CallBackAction();
}

void EventTriggerListener::OnLongPressTimeFuc(bool start, bool cancel) {
  if (start && CheckLongPressButtonEnable()) {
    CountDownMod::Inst().SetCountdown({this, &EventTriggerListener::HoldOver}, LongPressEndTime, LongPressEndTime);
    return;
  }
  CountDownMod::Inst().RemoveTimeaction({this, &EventTriggerListener::HoldOver});
  if (cancel) onLongPressTime(gameObject(), false);
}
void EventTriggerListener::HoldOver(TimeSpan, bool finished) {
  if (finished) onLongPressTime(gameObject(), true);
}

void EventTriggerListener::PickUp() {
  if (!std::exchange(isClicking_, false) || !dragEventListener_) return;
  if (host::PointerEventData* data = PointerEventData()) dragEventListener_->PickUp(*data);
}
bool EventTriggerListener::CancelPickUp() {
  if (!std::exchange(isClicking_, false)) return false;
  TimerMod::RemoveTimeaction({this, &EventTriggerListener::PickUp});
  return true;
}

// Nobody tells a hidden object of the release.
void EventTriggerListener::OnDisable() {
  CancelPickUp();
  longPressEnable_ = false;
  OnLongPress(false);
  OnLongPressTimeFuc(false, false);
}

}  // namespace VkGUI
