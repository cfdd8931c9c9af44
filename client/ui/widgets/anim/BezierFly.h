#pragma once
#include "host/animation/TweenComponent.h"

namespace VlkGame {

// Flies to a point of the world in a curve, by its object's Bezier tween with the id "fly".
class BezierFly : public host::Component {
  DESCRIBE(BezierFly, host::Component)

 public:
  Ref<host::TweenComponent> FlyAnimation;
  float FlySpeed = 50;  // units a second, as the crow flies
  // In degrees off the straight way, and in parts of it: how it leaves, and how it arrives.
  float FirstCtrAngle = -45, SecondCtrAngle = -45, SecondCtrPercent = 0.333f;
  float FirstCtrPercent = 0.333f;  // for the owner: the curve below says how far it swings out
  host::AnimationCurve JumpCurve;

  void Fly(const host::Vec3& targetPos, Func<void, BezierFly*> callback);  // in place of a running flight
  float GetXOffset(float distance) const { return JumpCurve.Evaluate(distance / 200); }
  void Fields(host::FieldList& f) override;

 private:
  void OnArrived();
  Func<void, BezierFly*> _callback;
};

}  // namespace VlkGame
