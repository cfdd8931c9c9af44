/*
 * Declares a component that follows the gyroscope. Settings come in through Fields or the public
 * members, and the private members hold the turn made so far, which has to be taken off again when
 * the component is disabled.
 */
#pragma once
#include "host/objects/Transform.h"

namespace SlgGame {

// Turns something as the device is turned, within limits, and back again when it is disabled.
class CameraGyroRotation : public host::Component {
  DESCRIBE(CameraGyroRotation, host::Component)

 public:
  enum class DeltaTime { Normal, Unscaled, Smooth };

  Ref<host::Transform> RotateTransform;
  DeltaTime DeltaTimeType = DeltaTime::Normal;
  bool UseUnbiasedRotationRate = false;
  // In degrees. The limits hold for the turn added since the last reset, not for the transform's
  // own angles. The scale of 0 leaves z out unless it is set.
  host::Vec3 MinRotateAngle{-90, -180, -180}, MaxRotateAngle{90, 180, 180}, RotateRateScale{1, 1, 0};

  // Seconds between two readings.
  float UpdateInterval() const { return _UpdateInterval; }
  // With |=, setting the same value again before the next Update doesn't lose a change that still
  // waits.
  void UpdateInterval(float seconds) { _UpdateIntervalDirty |= std::exchange(_UpdateInterval, seconds) != seconds; }
  void ResetRotation();

  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void OnEnable() override;
  void OnDisable() override;
  void OnCopied(const host::Copies& copies) override;
  void Update() override;

 private:
  float FrameTime();

  float _UpdateInterval = 0.03f, smoothTime_ = 0;
  bool _UpdateIntervalDirty = false;
  host::Vec3 _TotalAngle{0};
  host::Quat turned_{1, 0, 0, 0};
  int _GyroEnableIdx = -1;
};

}  // namespace SlgGame
