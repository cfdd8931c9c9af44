/*
 * Shapes a tween into a curved flight: Fly computes two control points and the duration from the
 * straight way to the target, starts the tween, and OnArrived hands the object to the caller's
 * callback.
 */
#include "ui/widgets/anim/BezierFly.h"

#include "engine/core/D.h"
#include "host/objects/GameObject.h"

namespace VlkGame {

REGISTER(BezierFly);

void BezierFly::Fly(const host::Vec3& targetPos, Func<void, BezierFly*> callback) {
  if (!FlyAnimation) FlyAnimation = host::TweenComponent::Find(*gameObject(), "fly");
  if (!FlyAnimation) return D::Error("ChargeChipFlyEffect : fly tween 丢失");
  host::Vec3 start = transform()->Position(), way = targetPos - start;
  float distance = glm::length(way);
  // The way is turned by the angle, then scaled by the curve's value for this distance.
  FlyAnimation->firstControl = start + host::FromEuler({0, 0, FirstCtrAngle}) * way * GetXOffset(distance);
  FlyAnimation->secondControl = targetPos - host::FromEuler({0, 0, SecondCtrAngle}) * way * SecondCtrPercent;
  FlyAnimation->endValue = targetPos;
  // A speed of 0 or less gives a duration of 0 instead of a division by zero.
  FlyAnimation->duration = FlySpeed > 0 ? distance / FlySpeed : 0;
  _callback = std::move(callback);
  FlyAnimation->Create().OnComplete({this, &BezierFly::OnArrived});
}

void BezierFly::OnArrived() {
  // Emptied before the call, so the callback can start another flight without losing its new
  // callback.
  if (auto callback = std::exchange(_callback, nullptr)) callback(this);
}

void BezierFly::Fields(host::FieldList& f) {
  f("FlySpeed", FlySpeed);
  f("JumpCurve", JumpCurve);
  f("FirstCtrAngle", FirstCtrAngle);
  f("FirstCtrPercent", FirstCtrPercent);
  f("SecondCtrAngle", SecondCtrAngle);
  f("SecondCtrPercent", SecondCtrPercent);
}

}  // namespace VlkGame
