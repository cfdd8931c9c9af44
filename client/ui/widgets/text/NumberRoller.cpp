/*
 * Rolls a shown number towards a target by a routine that calls updateValue for each step and
 * Arrive for the end. Prepare ends the old count and notes the new one; Run then starts the
 * routine, or arrives at once. Handlers are called in the middle of a step and may start another
 * count there, so count_ tells a running routine and Run whether they are still current.
 */
#include "ui/widgets/text/NumberRoller.h"

#include "engine/core/D.h"
#include "engine/core/facade/Common.h"
#include "host/base/Clock.h"
#include "host/base/Numbers.h"
#include "host/base/Raised.h"
#include "host/canvas/TextMesh.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"

using host::GameObject;
using NextFrame = VlkGame::Facade::Common::External;

REGISTER(NumberRoller);
REGISTER(NumberRollerTextMesh);

namespace {
// The way between two 64-bit numbers may not fit into 64 bits.
__int128 Distance(int64_t from, int64_t to) { return __int128(to) - from; }
}  // namespace

bool NumberRollerBase::Prepare(GameObject* object, int64_t fromVal, int64_t toVal, CallBack callBack) {
  // Without a text nothing is touched, and a count that runs goes on.
  host::TextGraphic* text = object ? TextOf(*object) : nullptr;
  if (!text) return false;
  StopRoutine(roll_);
  // An end that still waits for the next frame would otherwise jump to the new target.
  NextFrame::Withdraw({this, &NumberRollerBase::Arrive});
  rolls_ = false;
  ++count_;
  txt_ = text;
  fromVal_ = fromVal;
  toVal_ = toVal;
  callBack_ = std::move(callBack);
  return true;
}

void NumberRollerBase::Run(host::Routine roll) {
  if (fromVal_ == toVal_ || !gameObject()->ActiveInHierarchy()) return Arrive();
  int count = count_;
  rolls_ = true;
  host::RoutineHandle started = StartRoutine(std::move(roll));
  // If a handler began another count during StartRoutine, roll_ may already hold the newer handle,
  // which must stay.
  if (count == count_) roll_ = started;
}

// A handler may start the next count at the end of each. From inside it, the end comes in the next frame: many counts that
// are over at once would never return.
void NumberRollerBase::Arrive() {
  // Cleared before the handler hears of the end, so that hiding the object from there doesn't
  // arrive a second time.
  rolls_ = false;
  if (tells_) NextFrame::NextFrameOnce({this, &NumberRollerBase::Arrive});
  else updateValue(toVal_);
}

// A hidden object ends its routines.
void NumberRollerBase::OnDisable() {
  if (rolls_ && !gameObject()->ActiveInHierarchy()) Arrive();
}

// The copy doesn't count on.
void NumberRollerBase::OnCopied(const host::Copies& copies) {
  host::TextGraphic* copy = rolls_ && txt_ ? copies.Of(txt_.get()) : nullptr;
  if (copy) copy->text(ToText(toVal_));
}

void NumberRollerBase::updateValue(int64_t value) {
  // Set before the handler is called, so that a count which continues from there starts at this
  // number.
  fromVal_ = value;
  if (txt_) txt_->text(ToText(value));
  const host::Raised telling(tells_);
  // Calls a copy, because the handler may start a count that replaces callBack_ while it is still
  // running.
  if (CallBack tell = callBack_) tell(value);
}

void NumberRollerBase::RollingNumber(GameObject* object, int64_t fromVal, int64_t toVal, float interval, int64_t addVal,
                                     CallBack callBack) {
  if (interval == 0 || std::isnan(interval)) return VlkGame::D::Error("[NumberRoller] {0}: the interval is {1}", Name(), interval);
  if (Prepare(object, fromVal, toVal, std::move(callBack))) Run(RollInSteps(interval, addVal));
}

host::Routine NumberRollerBase::RollInSteps(float interval, int64_t addVal) {
  for (int count = count_; count == count_;) {
    auto left = Distance(*fromVal_, toVal_);
    // Checked before adding, so a step neither passes the target nor overflows: 0 to 10 by 4 shows
    // 4, 8 and 10. A step of 0 or one that leads away from the target arrives at once.
    if (addVal == 0 || (addVal > 0 ? left <= addVal : left >= addVal)) co_return Arrive();
    updateValue(*fromVal_ + addVal);
    co_await host::Seconds(interval);
  }
}

host::TextGraphic* NumberRoller::TextOf(GameObject& object) const { return object.GetComponent<host::Text>(); }

void NumberRoller::RollingNumberInTime(GameObject* object, int64_t fromVal, int64_t toVal, float allTime, bool bContinue,
                                       CallBack callBack) {
  if (bContinue) fromVal = fromVal_.value_or(fromVal);
  if (!Prepare(object, fromVal, toVal, std::move(callBack))) return;
  // From 0 to 1000 in 2 seconds, 0.002 is raised to the least interval of 0.04, which makes 50
  // steps of 20. The length is at least 1, so equal numbers don't divide by zero, and a time of 0
  // gives one step for the whole way.
  double way = double(Distance(fromVal, toVal)), length = std::max(std::abs(way), 1.0);
  double interval = std::max(double(LIMIT_MIN_INTERVAL), allTime / length), steps = std::max(1.0, std::round(allTime / interval));
  Run(RollInSteps(float(interval), host::Truncate<int64_t>(std::copysign(std::ceil(length / steps), way))));
}

host::TextGraphic* NumberRollerTextMesh::TextOf(GameObject& object) const { return object.GetComponent<host::TextMesh>(); }

void NumberRollerTextMesh::RollingNumberInTime(GameObject* object, int64_t fromVal, int64_t toVal, float allTime, bool,
                                               CallBack callBack) {
  if (Prepare(object, fromVal, toVal, std::move(callBack))) Run(RollByTime(allTime));
}

host::Routine NumberRollerTextMesh::RollByTime(float totalTime) {
  const double startTime = host::Clock::RealTime();
  for (int count = count_; count == count_;) {
    auto elapsed = float(host::Clock::RealTime() - startTime);
    // Written this way round, the test also catches a time that is not a number.
    if (!(totalTime > 0) || elapsed > totalTime) co_return Arrive();
    // Takes the elapsed share of what is left, not of the whole way: at half the time, 40 on the
    // way to 100 becomes 40 + 0.5 * 60 = 70.
    updateValue(host::Truncate<int64_t>(double(*fromVal_) + double(elapsed / totalTime) * double(Distance(*fromVal_, toVal_))));
    co_await host::Seconds(LIMIT_MIN_INTERVAL);
  }
}
