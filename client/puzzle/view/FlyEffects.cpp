/*
 * Sends objects along curved paths with two control points, at a speed that depends on the
 * distance, and calls back on arrival. Both effects end in FlyInBow, which places the control
 * points, asks SpeedComp for the speed and starts the tween. The charge effect needs SetChip first
 * to find its tweens; then ChargeAnim jumps, a timer leads to LeaveTop, and Fly ends in Arrive.
 * The score effect finds its random ranges in Awake and lets two frames pass before it leaves.
 * Target and callback wait in fields meanwhile, so a new start overwrites those of the last.
 */
#include "puzzle/view/FlyEffects.h"

#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "engine/core/facade/Common.h"
#include "host/base/Random.h"
#include "host/objects/Fields.h"
#include "host/objects/GameObject.h"

using host::TweenComponent;
using host::Vec3;
using External = VlkGame::Facade::Common::External;

namespace Assets::AOTAssembly::Game::Link {
namespace {

constexpr float kJumpAside = 20, kPauseAtTop = 0.1f, kCurveUnit = 200;

// A control point, seen from its end of the flight.
struct Bend {
  // Reach is a share of the flight's distance: 0.333 over 300 units puts the point about 100 from
  // its own end.
  float degrees, reach;
  host::Vec2 From(const Vec3& here, const Vec3& there) const {
    return here + host::FromEuler({0, 0, degrees}) * (there - here) * reach;
  }
};

host::Tween Run(TweenComponent& tween, const Vec3& endValue, float duration) {
  tween.endValue = endValue;
  tween.duration = duration;
  return tween.Create();
}

host::Tween FlyInBow(TweenComponent& tween, const SpeedComp& speed, const Vec3& start, const Vec3& target, Bend first,
                     Bend second) {
  tween.firstControl = first.From(start, target);
  // Target and start trade places, as this bend is measured from the far end.
  tween.secondControl = second.From(target, start);
  float distance = glm::distance(start, target), perSecond = speed.getSpeed(distance);
  // Timed by the straight distance, not the bow's length: 200 at speed 700 takes about 0.29. A
  // speed of zero or less gives duration 0 instead of a bad division.
  return Run(tween, target, perSecond > 0 ? distance / perSecond : 0);
}

}  // namespace

REGISTER(SpeedComp);
REGISTER(RandomRangeValue);
REGISTER(ChargeChipFlyEffect);
REGISTER(ScoreFlyEffect);

float SpeedComp::getSpeed(float distance) const {
  if (distance <= MinDistance) return MinSpeed;
  if (distance >= MaxDistance) return MaxSpeed;
  // The curve is read from 0 to 1: with the default distances, 850 gives 650 / 1300 = 0.5, and a
  // curve value of 0.5 there makes 700 + 350 = 1050. The returns above also keep the divisor from
  // being zero.
  return MinSpeed + std::abs(MinSpeed) * Curve.Evaluate((distance - MinDistance) / (MaxDistance - MinDistance));
}

void SpeedComp::Fields(host::FieldList& f) {
  f("MinSpeed", MinSpeed);
  f("MaxSpeed", MaxSpeed);
  f("MinDistance", MinDistance);
  f("MaxDistance", MaxDistance);
  f("Curve", Curve);
}

float RandomRangeValue::getValue() const { return host::Random::Range(MinValue, MaxValue); }

void RandomRangeValue::Fields(host::FieldList& f) {
  f("Name", Name);
  f("MinValue", MinValue);
  f("MaxValue", MaxValue);
}

void ChargeChipFlyEffect::SetChip(host::Sprite*) {
  auto find = [&](const char* id) {
    TweenComponent* tween = TweenComponent::Find(*gameObject(), id);
    // A missing tween stays null, and CanRun then holds back each later step.
    if (!tween) VlkGame::D::Error("ChargeChipFlyEffect : {0} tween 丢失", id);
    return tween;
  };
  JumpAnimation = find("jump");
  JumpScaleAnimation = find("jump_scale");
  FlyAnimation = find("fly");
  FlyScaleAnimation = find("fly_scale");
}

void ChargeChipFlyEffect::ChargeAnim(const Vec3& target, int32_t index, Func<void, ChargeChipFlyEffect*> callback) {
  _callback = std::move(callback);
  Jump(target, index);
}

void ChargeChipFlyEffect::Jump(const Vec3& target, int32_t) {
  if (!CanRun()) return;
  top_ = JumpAnimation->transform()->LocalPosition() + Vec3(kJumpAside, JumpHeight, 0);
  target_ = target;
  FlyAnimation->Stop();
  FlyScaleAnimation->Stop();  // of its last use
  Run(*JumpScaleAnimation, Vec3(JumpScale), JumpDuration);
  Run(*JumpAnimation, top_, JumpDuration);
  // A second jump during the first would otherwise be cut short by the first one's timer.
  VlkGame::TimerMod::RemoveTimeaction({this, &ChargeChipFlyEffect::LeaveTop});
  VlkGame::TimerMod::SetTimeout({this, &ChargeChipFlyEffect::LeaveTop}, JumpDuration + kPauseAtTop);
}

void ChargeChipFlyEffect::LeaveTop() {
  if (!CanRun()) return;
  Fly(top_, target_);
  JumpAnimation->Stop();
  JumpScaleAnimation->Stop();
}

void ChargeChipFlyEffect::Fly(const Vec3& start, const Vec3& target) {
  if (!CanRun()) return;
  // The first bend's reach depends on the distance: 600 units read the curve at 3.
  Bend first{FirstCtrAngle, JumpCurve.Evaluate(glm::distance(start, target) / kCurveUnit)};
  FlyInBow(*FlyAnimation, *FlySpeedComp, start, target, first, {SecondCtrAngle, SecondCtrPercent})
      .OnComplete({this, &ChargeChipFlyEffect::Arrive});
  // Must follow FlyInBow, which has just set this duration, so that scale and flight end together.
  Run(*FlyScaleAnimation, Vec3(FlyScale), FlyAnimation->duration);
}

void ChargeChipFlyEffect::Arrive() {
  if (FlyScaleAnimation) FlyScaleAnimation->Stop();
  // Emptied before the call, so that a callback which starts the next flight doesn't lose the one
  // it sets.
  if (auto callback = std::exchange(_callback, nullptr)) callback(this);
}

void ChargeChipFlyEffect::Fields(host::FieldList& f) {
  f("JumpHeight", JumpHeight);
  f("JumpDuration", JumpDuration);
  f("JumpScale", JumpScale);
  f("JumpCurve", JumpCurve);
  f("FlySpeedComp", FlySpeedComp);
  f("FlyScale", FlyScale);
  f("FlyRotateZ", FlyRotateZ);
  f("FirstCtrAngle", FirstCtrAngle);
  f("FirstCtrPercent", FirstCtrPercent);
  f("SecondCtrAngle", SecondCtrAngle);
  f("SecondCtrPercent", SecondCtrPercent);
}

void ScoreFlyEffect::Awake() {
  for (RandomRangeValue* range : gameObject()->GetComponents<RandomRangeValue>()) {
    // The first range of each name wins, and the names must match exactly.
    if (!angleRange && range->Name == "First Ctr Angle") angleRange = range;
    if (!lengthRange && range->Name == "First Ctr Length") lengthRange = range;
  }
}

void ScoreFlyEffect::Fly(const Vec3& start, const Vec3& target, Func<void, float> callback) {
  _callback = std::move(callback);
  start_ = start;
  target_ = target;
  if (FlyAnimation) FlyAnimation->Stop();
  External::NextFrameOnce({this, &ScoreFlyEffect::WaitOn});  // a routine would end with a screen that is covered
}

void ScoreFlyEffect::WaitOn() { External::NextFrameOnce({this, &ScoreFlyEffect::Leave}); }

void ScoreFlyEffect::Leave() {
  if (!FlyAnimation || !SpeedComp || !angleRange || !lengthRange) {
    VlkGame::D::Error("ScoreFlyEffect : {0} lacks its tween, its speed or one of its ranges", Name());
    return;
  }
  Bend first{angleRange->getValue(), lengthRange->getValue()};
  FlyInBow(*FlyAnimation, *SpeedComp, start_, target_, first, {SecondCtrAngle, SecondCtrPercent})
      .OnComplete({this, &ScoreFlyEffect::Arrive});
}

void ScoreFlyEffect::Arrive() {
  if (auto callback = std::exchange(_callback, nullptr)) callback(delayDestroyTime);
}

void ScoreFlyEffect::Fields(host::FieldList& f) {
  f("FlyAnimation", FlyAnimation);
  f("SpeedComp", SpeedComp);
  f("SecondCtrAngle", SecondCtrAngle);
  f("SecondCtrPercent", SecondCtrPercent);
  f("delayDestroyTime", delayDestroyTime);
}

}  // namespace Assets::AOTAssembly::Game::Link
