#pragma once
// Effects that fly in a bow from one point of their parent's space to another. Their tweens are set up in their templates.
#include "host/animation/TweenComponent.h"
#include "host/base/AnimationCurve.h"
#include "host/objects/Component.h"

namespace host {
class Sprite;
}

namespace Assets::AOTAssembly::Game::Link {

class SpeedComp : public host::Component {
  DESCRIBE(SpeedComp, host::Component)

 public:
  // Between the two distances the curve adds multiples of MinSpeed.
  float getSpeed(float distance) const;

  float MinSpeed = 700, MaxSpeed = 1080, MinDistance = 200, MaxDistance = 1500;
  host::AnimationCurve Curve;
  void Fields(host::FieldList& f) override;
};

class RandomRangeValue : public host::Component {
  DESCRIBE(RandomRangeValue, host::Component)

 public:
  float getValue() const;

  std::string Name;
  float MinValue = 1, MaxValue = 100;
  void Fields(host::FieldList& f) override;
};

// Jumps up, and then flies.
class ChargeChipFlyEffect : public host::Component {
  DESCRIBE(ChargeChipFlyEffect, host::Component)

 public:
  // Finds its four tweens; it can't run without all of them.
  void SetChip(host::Sprite* picture = nullptr);
  void ChargeAnim(const host::Vec3& target, int32_t index, Func<void, ChargeChipFlyEffect*> callback);
  void Jump(const host::Vec3& target, int32_t index);
  void Fly(const host::Vec3& start, const host::Vec3& target);

  Ref<host::TweenComponent> JumpAnimation, JumpScaleAnimation, FlyAnimation, FlyScaleAnimation;
  float JumpHeight = 150, JumpDuration = 1, JumpScale = 1.5f;
  Ref<SpeedComp> FlySpeedComp;
  float FlyScale = 0.99f, FlyRotateZ = 360;
  float FirstCtrAngle = -45, FirstCtrPercent = 0.333f, SecondCtrAngle = -45, SecondCtrPercent = 0.333f;
  host::AnimationCurve JumpCurve;  // how far the bow reaches out, by the distance in steps of 200
  void Fields(host::FieldList& f) override;

 private:
  bool CanRun() const { return JumpAnimation && JumpScaleAnimation && FlyAnimation && FlyScaleAnimation && FlySpeedComp; }
  void LeaveTop();
  void Arrive();

  Func<void, ChargeChipFlyEffect*> _callback;
  host::Vec3 top_{0}, target_{0};
};

// Flies after two frames, in a bow that chance decides.
class ScoreFlyEffect : public host::Component {
  DESCRIBE(ScoreFlyEffect, host::Component)

 public:
  // The callback gets delayDestroyTime.
  void Fly(const host::Vec3& start, const host::Vec3& target, Func<void, float> callback);

  Ref<host::TweenComponent> FlyAnimation;
  Ref<Link::SpeedComp> SpeedComp;
  float SecondCtrAngle = -45, SecondCtrPercent = 0.333f, delayDestroyTime = 0.3f;
  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override;

 private:
  void WaitOn();
  void Leave();
  void Arrive();

  Ref<RandomRangeValue> angleRange, lengthRange;
  Func<void, float> _callback;
  host::Vec3 start_{0}, target_{0};
};

}  // namespace Assets::AOTAssembly::Game::Link
