/*
 * Drives the node's slider with an optional front picture and number label, and can run the value
 * to a target over time. Slider changes arrive in Changed, which tells the listeners and then
 * updates the handle. TweenValueWithTime stores the run's data, and Tick writes each value through
 * Value, so listeners hear of a tween as of any other change. They may start a new tween from
 * there, which Tick allows for.
 */
#include "ui/framework/controls/GameProgressBar.h"

#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "host/base/Clock.h"
#include "host/base/Numbers.h"

namespace VlkGame {

void GameProgressBar::OnInit() {
  GameUIComponent::OnInit();
  pb = GetComponent<host::Slider>();
  frontBar = TryMake<GameImage>("Foreground");
  lbNum = TryMake<GameLabel>("num");
  if (!pb) return D::Error("[GameProgressBar] {0} has no slider", gameObject->Name());
  pb->OnValueChanged -= {this, &GameProgressBar::Changed};  // a control may be bound once more
  pb->OnValueChanged += {this, &GameProgressBar::Changed};
}

void GameProgressBar::Value(float value) {
  // NaN becomes 0 here, while the two limits ignore it and keep what they had.
  if (pb) pb->Value(std::isnan(value) ? 0 : value);
}
void GameProgressBar::MaxValue(float value) {
  if (pb && !std::isnan(value)) pb->MaxValue(value);
  ShowHandle();
}
void GameProgressBar::MinValue(float value) {
  if (pb && !std::isnan(value)) pb->MinValue(value);
  ShowHandle();
}
void GameProgressBar::SetValueWithoutNotify(float input) {
  if (pb) pb->SetValueWithoutNotify(input);
  // No change is reported in this case, so Changed won't update the handle.
  ShowHandle();
}
void GameProgressBar::SetDirection(host::BarDirection direction) {
  if (pb) pb->Direction(direction);
}
void GameProgressBar::SetWholeNumbers(bool wholeNumbers) {
  if (pb) pb->WholeNumbers(wholeNumbers);
}
void GameProgressBar::Enable(bool enable) {
  if (pb) pb->Interactable(enable);
}
void GameProgressBar::Maskable(bool maskable) {
  if (frontBar) frontBar->Maskable(maskable);
  if (lbNum) lbNum->Maskable(maskable);
}
void GameProgressBar::ValueStr(std::string_view text) {
  if (lbNum) lbNum->Text(text);
}
void GameProgressBar::StyleName(std::string_view sprite) {
  if (frontBar) frontBar->Sprite(sprite);
}

void GameProgressBar::Changed(float value) {
  OnValueChanged(value);
  ShowHandle();
}
void GameProgressBar::SetFullHideHandle(bool flag) {
  fullHideHandle = flag;
  ShowHandle();
}
void GameProgressBar::ShowHandle() {
  if (!fullHideHandle) return;
  // With a range of 0 to 100 the handle disappears above 98.
  currHandleState = Value() <= 0.98f * (MaxValue() - MinValue());
  if (pb && pb->HandleRect()) pb->HandleRect()->gameObject()->SetActive(currHandleState);
}

void GameProgressBar::TweenValueWithTime(float endValue, float duration, const Ptr<GameLabel>& txtpro, int total,
                                         const Func<void>& callback) {
  // Drops the former run's callback without calling it, so it has to come before the new one is
  // stored.
  StopTween();
  callback_ = callback;
  startValue_ = Value();
  endValue_ = endValue;
  // Without a label the one from an earlier run stays, with its total.
  if (txtpro) {
    txtPro_ = txtpro;
    total_ = total;
  }
  duration_ = duration;
  startTime_ = host::Clock::RealTime();
  // With no time or no distance, a single Tick sets the end value and calls back before this
  // returns.
  if (duration > 0 && startValue_ != endValue) TimerMod::SetTimeInterval({this, &GameProgressBar::Tick}, 0.03f);
  else Tick();
}
void GameProgressBar::StopTween() {
  callback_ = nullptr;
  TimerMod::RemoveTimeaction({this, &GameProgressBar::Tick});
}

void GameProgressBar::Tick() {
  // Measured by the clock and not by counting ticks, so late ticks don't lengthen the run: from 0
  // to 50 in 1 second, the value is 25 after half a second.
  auto passed = float(host::Clock::RealTime() - startTime_);
  bool over = duration_ <= 0 || passed >= duration_ || startValue_ == endValue_;
  // Removed before Value is set, so that a timer found below can only belong to a run begun by a
  // listener.
  if (over) TimerMod::RemoveTimeaction({this, &GameProgressBar::Tick});
  Value(over ? endValue_ : startValue_ + (endValue_ - startValue_) * passed / duration_);
  if (lbNum) lbNum->Text(host::ToText(Value()));
  // A value of 0.5 with a total of 300 reads "150/300".
  if (txtPro_) txtPro_->Text(host::Format("{0:N0}/{1:N0}", host::Truncate(Value() * float(total_)), total_));
  if (!over || TimerMod::HasAction({this, &GameProgressBar::Tick})) return;  // who heard of the value has begun the next run
  // Taken out before the call, so the callback can start another tween without its new callback
  // being cleared afterwards.
  if (auto done = std::exchange(callback_, nullptr)) done();
}

void GameProgressBar::OnHide() {
  GameUIComponent::OnHide();
  // Hiding ends the run where it is: the end value isn't set and the callback isn't called.
  StopTween();
}

}  // namespace VlkGame
