/*
 * Passes pointer events on to handlers and adds long presses, holds and the wait for a pick-up. A
 * press starts timers through VkGUITools, and the release, the exit, the click or hiding stops
 * them or makes them stop. With a dragEventListener set, a press tells no onDown but waits for the
 * pick-up instead, which then runs in that listener. One finger at a time owns the press, kept in
 * presser_.
 */
#include "ui/widgets/input/EventTriggerListener.h"

#include "host/base/Clock.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/Selectable.h"
#include "ui/widgets/input/DragEventTriggerListener.h"
#include "ui/widgets/tween/VkGUITools.h"

namespace VkGUI {

// As the countdowns count it.
static int64_t Milliseconds() { return int64_t(host::Clock::RealTimeNow() * 1000); }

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
  if (dragEventListener && dragEventListener->isDragingToDrop) return;  // another finger carries it
  // The press of the finger before is released first, so handlers hear down, up, down and never
  // two downs in a row.
  if (presser_) Released();
  // Release handlers may have hidden the object.
  if (!ActiveAndEnabled()) return;
  presser_ = data.pointerId;
  // Whether this becomes a click or a pick-up isn't known yet, so onDown and the long presses are
  // left out.
  if (dragEventListener && !isClicking) {
    isClicking = true;
    if (VkGUITools::SetTimeout) VkGUITools::SetTimeout({this, &EventTriggerListener::PickUp}, longTimeToDrag, false, false);
    return;
  }
  onDown(gameObject());
  if (onLongPress && ActiveAndEnabled()) OnLongPress(true);
  if (!ActiveAndEnabled()) return;  // a handler has hidden it: no release will come
  LongPressEnable = true;
  if (onLongPressTime) OnLongPressTimeFuc(true, true);
}

void EventTriggerListener::OnPointerUp(host::PointerEventData& data) {
  Note(data);
  if (presser_ == data.pointerId) Released();
}
void EventTriggerListener::Released() {
  presser_.reset();
  // If the pick-up was still waited for, onDown was never told, so onUp isn't either.
  if (CancelPickUp()) return;
  onUp(gameObject());
  if (onLongPress) OnLongPress(false);
  LongPressEnable = false;
  if (onLongPressTime) OnLongPressTimeFuc(false, true);
}

void EventTriggerListener::OnPointerClick(host::PointerEventData& data) {
  Note(data);
  GlobalClickCallback(gameObject());
  // Letting go over the source comes as a click; it serves as the drop, and OnEndDrag ignores it
  // if it is another finger's.
  if (dragEventListener && dragEventListener->isDragingToDrop) return dragEventListener->OnEndDrag(data);
  onClick(gameObject());
  onClickPointer(gameObject(), data);
  LongPressEnable = false;
}

void EventTriggerListener::OnPointerEnter(host::PointerEventData& data) {
  Note(data);
  std::any& carried = DragEventTriggerListener::PointDragObject;
  // What is being carried goes to onDropEnter in place of onEnter, if that has a handler.
  if (carried.has_value() && onDropEnter) return onDropEnter(carried);
  onEnter(gameObject());
}
void EventTriggerListener::OnPointerExit(host::PointerEventData& data) {
  Note(data);
  std::any& carried = DragEventTriggerListener::PointDragObject;
  if (carried.has_value() && onDropExit) return onDropExit(carried);
  onExit(gameObject());
  if (presser_ == data.pointerId) OnLongPressTimeFuc(false, false);
}

void EventTriggerListener::OnSelect() {
  // No pointer took part, so PointerEventData returns null to the handlers.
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

void EventTriggerListener::StartCount(Tick tick, float seconds, float interval) {
  if (VkGUITools::GetCountDownAction) VkGUITools::GetCountDownAction({this, tick}, seconds, interval);
}
void EventTriggerListener::EndCount(Tick tick) {
  if (VkGUITools::GetCountDownActionCallBack) VkGUITools::GetCountDownActionCallBack({this, tick}, true);
}

void EventTriggerListener::OnLongPress(bool start) {
  // A button that doesn't react is treated like a release, which also ends repeats still running.
  if (!start || !CheckLongPressButtonEnable()) {
    EndCount(&EventTriggerListener::Repeat);
    return;
  }
  pressTime_ = Milliseconds();
  repeatTime_ = LongPressDelay;
  StartCount(&EventTriggerListener::Repeat, LongPressTime, repeatTime_);
  // The first call comes with the press itself, not after the delay.
  CallBackAction();
}

void EventTriggerListener::Repeat(TimeSpan, bool finished) {
  // A click clears LongPressEnable without ending the countdown; the next tick ends it here.
  if (!LongPressEnable) return OnLongPress(false);
  double elapsed = double(Milliseconds() - pressTime_) / 1000;
  float wanted = LongPressDelay;
  // With the default values the gap is 1 s at first, 0.1 / 2 = 0.05 s from one second on and 0.1 /
  // 3 = 0.033 s from three.
  if (elapsed >= 1) wanted = LongPressSpeedInit / 2;
  if (elapsed >= 3) wanted = LongPressSpeedInit / 3;
  // The last tick must not start another count, and an unchanged gap needs none.
  if (LongPressSpeed && !finished && wanted != repeatTime_) {
    repeatTime_ = wanted;
    // The new count gets the time that is left, so the whole press still ends after LongPressTime.
    StartCount(&EventTriggerListener::Repeat, LongPressTime - float(elapsed), repeatTime_);
  }
  CallBackAction();
}

void EventTriggerListener::OnLongPressTimeFuc(bool start, bool cancel) {
  if (start && CheckLongPressButtonEnable()) {
    StartCount(&EventTriggerListener::HoldOver, LongPressEndTime, LongPressEndTime);
    return;
  }
  // Also reached when a button that doesn't react is pressed: with cancel set, its handlers hear
  // false at once.
  EndCount(&EventTriggerListener::HoldOver);
  if (cancel) onLongPressTime(gameObject(), false);
}
void EventTriggerListener::HoldOver(TimeSpan, bool finished) {
  if (finished) onLongPressTime(gameObject(), true);
}

void EventTriggerListener::PickUp() {
  // Cleared first, so a release from now on no longer counts as one that came before the pick-up.
  const bool waits = std::exchange(isClicking, false);
  auto* events = host::EventSystem::Current();
  if (!waits || !dragEventListener || !presser_ || !events) return;
  if (host::PointerEventData* data = events->Pointer(*presser_)) dragEventListener->PickUp(*data);
}
bool EventTriggerListener::CancelPickUp() {
  if (!std::exchange(isClicking, false)) return false;
  if (VkGUITools::RemoveTimeaction) VkGUITools::RemoveTimeaction({this, &EventTriggerListener::PickUp});
  return true;
}

// Nobody tells a hidden object of the release.
void EventTriggerListener::OnDisable() {
  presser_.reset();
  CancelPickUp();
  LongPressEnable = false;
  // Hiding ends both timers without telling onUp or onLongPressTime.
  OnLongPress(false);
  OnLongPressTimeFuc(false, false);
}

}  // namespace VkGUI
