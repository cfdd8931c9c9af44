/*
 * Adds the device's turning to a transform, frame by frame. OnEnable asks GyroManager for the
 * sensor and OnDisable hands that request back and undoes the turn. Update keeps two records in
 * step: _TotalAngle, which the limits apply to, and turned_, the product of the steps, which
 * ResetRotation and OnCopied take off again.
 */
#include "render/camera/CameraGyroRotation.h"

#include "host/base/Clock.h"
#include "host/device/Gyroscope.h"
#include "host/objects/Copies.h"
#include "render/camera/GyroManager.h"

using host::Clock;
using host::Vec3;

namespace SlgGame {

REGISTER(CameraGyroRotation);

void CameraGyroRotation::OnEnable() { _GyroEnableIdx = GyroManager::Instance().SetEnable(true); }

void CameraGyroRotation::OnDisable() {
  GyroManager::Instance().ResetEnable(_GyroEnableIdx);
  ResetRotation();
}

float CameraGyroRotation::FrameTime() {
  // Runs on each call, whichever time is chosen. A fifth of the difference is taken over: 0.02
  // followed by a frame of 0.07 gives 0.03.
  smoothTime_ = smoothTime_ > 0 ? std::lerp(smoothTime_, Clock::DeltaTime(), 0.2f) : Clock::DeltaTime();
  return DeltaTimeType == DeltaTime::Unscaled ? Clock::RealDeltaTime()
         : DeltaTimeType == DeltaTime::Smooth ? smoothTime_
                                              : Clock::DeltaTime();
}

void CameraGyroRotation::Update() {
  host::Gyroscope& gyro = host::Gyroscope::Current();
  if (!gyro.present || !gyro.enabled) return;
  // Stands after the test for an enabled sensor, so a changed interval waits until there is one to
  // take it.
  if (std::exchange(_UpdateIntervalDirty, false)) gyro.updateInterval = _UpdateInterval;
  if (!RotateTransform) return;
  Vec3 rate = UseUnbiasedRotationRate ? gyro.RotationRateUnbiased() : gyro.RotationRate();
  // Called before the test for stillness, so the smoothed time also follows the frames in which
  // the device rests.
  float seconds = FrameTime();
  if (glm::length(rate) < 1e-5f) return;
  Vec3 angle =
      glm::clamp(_TotalAngle + glm::degrees(rate) * Vec3(-1, -1, 1) * RotateRateScale * seconds, MinRotateAngle, MaxRotateAngle);
  if (glm::distance(angle, _TotalAngle) < 1e-5f) return;
  // Only what the limits let through becomes a step: at 89 degrees with a limit of 90, a turn of 3
  // adds 1.
  host::Quat step = host::FromEuler(angle - std::exchange(_TotalAngle, Vec3(angle)));
  turned_ = glm::normalize(turned_ * step);
  RotateTransform->LocalRotation(glm::normalize(RotateTransform->LocalRotation() * step));
}

// Not by the sums of the angles: steps about several axes don't add up.
void CameraGyroRotation::ResetRotation() {
  // Takes off just this component's share, so what others did to the rotation before the first
  // step stays.
  if (RotateTransform) RotateTransform->LocalRotation(RotateTransform->LocalRotation() * glm::inverse(turned_));
  _TotalAngle = Vec3(0);
  turned_ = {1, 0, 0, 0};
}

void CameraGyroRotation::OnCopied(const host::Copies& copies) {
  // The copy was made from a turned transform, and turned_ is not among the Fields, so the turn is
  // taken off the copy here.
  if (host::Transform* copy = copies.Of(RotateTransform.get())) copy->LocalRotation(copy->LocalRotation() * glm::inverse(turned_));
}

void CameraGyroRotation::Fields(host::FieldList& f) {
  f("RotateTransform", RotateTransform);
  f("DeltaTimeType", DeltaTimeType);
  f("_UpdateInterval", _UpdateInterval);
  f("UseUnbiasedRotationRate", UseUnbiasedRotationRate);
  f("RotateRateScale", RotateRateScale);
  f("MinRotateAngle", MinRotateAngle);
  f("MaxRotateAngle", MaxRotateAngle);
}

}  // namespace SlgGame
