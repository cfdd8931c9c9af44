/*
 * Runs a tween's clock: Step waits out the delay, advances factor_ and passes it to Sample, which
 * shapes it by easing and curve and hands it to the kind's OnUpdate. The sign of amountPerDelta_
 * is the direction, its size the share of the run per second. What happens past an end depends on
 * the style: wrap, turn round or finish. Finishing runs the onFinished callbacks, one tween's at a
 * time, guarded by the shared `current`.
 */
#include "ui/widgets/tween/UITweener.h"

#include "engine/core/facade/Common.h"
#include "host/base/Clock.h"
#include "host/objects/Copies.h"

using host::Clock;
using VlkGame::Facade::Common;

namespace VkGUI {

// So that templates can play one tween after another.
OFFER_METHOD(UITweener, PlayForward);
OFFER_METHOD(UITweener, PlayReverse);

UITweener* UITweener::current = nullptr;

float UITweener::amountPerDelta() {
  if (knownDuration_ != duration) {
    knownDuration_ = duration;
    // A duration of 2 gives 0.5 a second; without one, 1000 crosses the whole way in a
    // millisecond. The direction is kept.
    amountPerDelta_ = std::copysign(duration > 0 ? 1 / duration : 1000, amountPerDelta_);
  }
  return amountPerDelta_;
}

void UITweener::Play(bool forward) {
  amountPerDelta_ = std::copysign(amountPerDelta(), forward ? 1.0f : -1.0f);
  Enabled(true);
  // Takes a step at once, whereas Toggle just sets the direction and enables.
  Step();
}
void UITweener::Toggle() {
  amountPerDelta_ = factor_ > 0 ? -amountPerDelta() : std::abs(amountPerDelta());
  Enabled(true);
}
void UITweener::ResetToBeginning() {
  isSkip = started_ = false;
  // The beginning depends on the direction: backwards it is 1, so the two ResetAndPlay methods set
  // the sign first.
  factor_ = amountPerDelta() < 0 ? 1 : 0;
  Sample(factor_, false);
}
void UITweener::ResetToEnding() {
  isSkip = started_ = false;
  amountPerDelta_ = -std::abs(amountPerDelta_);
  factor_ = 1;
  Sample(factor_, false);
}
void UITweener::ResetAndPlayForward() {
  amountPerDelta_ = std::abs(amountPerDelta());
  ResetToBeginning();
  Play(true);
}
void UITweener::ResetAndPlayReverse() {
  amountPerDelta_ = -std::abs(amountPerDelta());
  ResetToBeginning();
  Play(false);
}
void UITweener::ResetToEnd() {
  Stop();
  Sample(1, false);
}
void UITweener::SetDelayTimeAdd() {
  double now = ignoreTimeScale ? Clock::RealTime() : Clock::Time();
  // Still waiting, it waits the full delay again from now; once moving, it starts over forwards.
  if (now < startTime_) {
    startTime_ = now + delayTotal();
  } else {
    ResetAndPlayForward();
  }
}

void UITweener::Restart(float newDuration) {
  duration = newDuration;
  started_ = false;
  factor_ = 0;
  amountPerDelta_ = std::abs(amountPerDelta());
  style = Style::Once;
  animationCurve = host::AnimationCurve::Line();
  Enabled(true);
  EndWithoutDuration();
}
void UITweener::EndWithoutDuration() {
  if (duration > 0) return;
  // Shows the end state without running onFinished.
  Sample(1, true);
  Enabled(false);
}

void UITweener::Sample(float factor, bool isFinished) {
  float shaped = Ease(easeType, std::clamp(factor, 0.0f, 1.0f));
  // The curve gets the eased number and may leave the range from 0 to 1, as the clamp comes before
  // it and not after.
  if (!animationCurve.keys.empty()) shaped = animationCurve.Evaluate(shaped);
  OnUpdate(shaped, isFinished);
}

void UITweener::Step() {
  if (isSkip) return;
  double now = ignoreTimeScale ? Clock::RealTime() : Clock::Time();
  if (!started_) {
    started_ = true;
    delayOver_ = false;
    startTime_ = now + delayTotal();
  }
  if (now < startTime_) return;
  if (!delayOver_) {
    delayOver_ = true;
    onDelayStart_();
    if (isSkip || !started_) return;  // that has stopped it
  }
  factor_ += (ignoreTimeScale ? Clock::RealDeltaTime() : Clock::DeltaTime()) * AddSpeed * amountPerDelta();

  switch (style) {
    case Style::Loop:
      if (factor_ > 1) factor_ -= std::floor(factor_);
      break;
    case Style::PingPong:
      if (factor_ > 1) {
        // 1.2 becomes 0.8 on the way back; below 0, -0.2 becomes 0.2 on the way forward.
        factor_ = 1 - (factor_ - std::floor(factor_));
        amountPerDelta_ = -amountPerDelta_;
      } else if (factor_ < 0) {
        factor_ = -factor_ - std::floor(-factor_);
        amountPerDelta_ = -amountPerDelta_;
      }
      break;
    case Style::ListShow:
    case Style::ListHide: break;
    default:
      if (duration == 0 || factor_ > 1 || factor_ < 0) return Finish();
  }
  Sample(factor_, false);
}

void UITweener::Finish() {
  tweenFactor(factor_);
  Sample(factor_, true);
  const float end = amountPerDelta_ > 0 ? 1 : 0;  // whoever it moved may have turned it round
  // A tween turned round at 1 now has 0 as its end, so with a duration it stays enabled for the
  // way back.
  if (duration == 0 || factor_ == end) Enabled(false);
  RunFinished();
}

void UITweener::RunFinished() {
  // Inside another one's callback it has its turn in the next frame.
  if (current) return Common::External::NextFrameOnce({this, &UITweener::RunFinished});
  if (onFinished.empty()) return;
  current = this;
  // Callbacks may change onFinished while they run, so the list is moved out first; what remains
  // of it is merged back afterwards, behind newly added ones.
  running_ = std::exchange(onFinished, {});
  EventDelegate::Execute(running_);
  std::erase_if(running_, &EventDelegate::oneShot);  // those that were replaced meanwhile
  current = nullptr;
  if (onFinished.empty()) {
    onFinished.swap(running_);
  } else {
    for (EventDelegate& kept : running_) EventDelegate::Add(onFinished, std::move(kept));
    running_.clear();
  }
}

void UITweener::SetOnFinished(EventDelegate callback) {
  // Marked this way, callbacks that are running now are not put back when the round ends.
  for (EventDelegate& replaced : running_) replaced.oneShot = true;
  EventDelegate::Set(onFinished, std::move(callback));
}
void UITweener::AddOnFinished(EventDelegate callback) { EventDelegate::Add(onFinished, std::move(callback)); }
void UITweener::RemoveOnFinished(const EventDelegate& callback) {
  EventDelegate::Remove(onFinished, callback);
  // While callbacks run, the entries to remove are here and no longer in onFinished.
  EventDelegate::Remove(running_, callback);
}
void UITweener::ClearOnFinish() {
  onFinished.clear();
  running_.clear();
}

// What is copied on its way out stays: nobody hides the copy.
void UITweener::OnCopied(const host::Copies& copies) {
  if (!ActiveAndEnabled() || style != Style::OnHide) return;
  UITweener& copy = *copies.Of(this);
  copy.Enabled(false);
  // The original runs on; the copy alone is shown at factor 0.
  copy.Sample(0, false);
}

void UITweener::Fields(host::FieldList& f) {
  f("easeType", easeType);
  f("style", style);
  f("addSpeed", AddSpeed);
  f("animationCurve", animationCurve.keys);
  f("ignoreTimeScale", ignoreTimeScale);
  f("delay", delay);
  f("staticDelay", staticDelay);
  f("duration", duration);
  f("steeperCurves", steeperCurves);
  f("tweenGroup", tweenGroup);
  f("onFinished", onFinished);
}

}  // namespace VkGUI
