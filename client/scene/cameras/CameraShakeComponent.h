#pragma once
#include "engine/core/ValueTypeRingBuffer.h"
#include "host/base/AnimationCurve.h"
#include "scene/base/DisplayNameAttribute.h"
#include "scene/cameras/IVlkCamera.h"

namespace Velkin::Camera {

// Shakes the camera on damped springs, up to eight at a time.
class CameraShakeComponent : public ICameraOffsetModifier {
  DESCRIBE(CameraShakeComponent, ICameraOffsetModifier)

 public:
  enum class CameraShakeType : int32_t { VerticalShake, HorizontalShake, SpinShake, ZoomShake };
  static Utils::DisplayNameAttribute DisplayName(CameraShakeType type);

  // Adds so much of a shake to the camera's offset.
  using ShakeUpdateDelegate = Func<void, Vec3&, float>;

  class CameraShakeInfo {
   public:
    float Force = 0, Spring = 0, Attenuation = 0, ExistTime = 0;
    bool NeedPositionOffset = false, IsTargetOffsetOnly = false, Pause = false;
    int GroupID = 0;
    ShakeUpdateDelegate ShakeUpdateOnce;

    void Start() { acceleration = Force; }
    void Stop() { time = ExistTime; }
    bool LifeOver() const { return time >= ExistTime; }
    float Offset() const { return pull; }
    void CalculateOffset(float deltaTime);

   private:
    float pull = 0, velocity = 0, acceleration = 0, time = 0, accumulatedTime = 0;
  };

  // Good for as long as the component is there, and it says so.
  using ShakeReference = Common::ValueTypeRingBuffer<CameraShakeInfo>::ElementReference;

  // Ends the shakes of the same group.
  ShakeReference StartShake(CameraShakeType type, float force, float spring, float attenuation, float time, bool isTargetOnly,
                            int groupId);
  void InitializeShakeInfo(CameraShakeInfo& info, CameraShakeType type, float force, float spring, float attenuation, float time);

  void Update() override;
  void UpdateCameraOffset(Vec3& offset) override;

 private:
  Common::ValueTypeRingBuffer<CameraShakeInfo> shakeInfos{8};
};

// Sways the camera along a curve. Set it up, then enable it: it starts anew each time.
class CameraSlowShakeComponent : public ICameraOffsetModifier {
  DESCRIBE(CameraSlowShakeComponent, ICameraOffsetModifier)

 public:
  enum class CameraShakeType : int32_t { None, SlowShake_Vertical, SlowShake_Horizontal, SlowShake_Zoom };
  static Utils::DisplayNameAttribute DisplayName(CameraShakeType type);
  using ShakeUpdateDelegate = Func<void, Vec3&>;

  CameraShakeType Type = CameraShakeType::None;
  bool IsLoop = true;
  host::AnimationCurve AnimationCurve = host::AnimationCurve::Line();  // from 0 to 1
  float ExistTime = 1;                                                 // seconds of one run

  // One sixtieth of a second.
  void CalculateOffset();
  void Update() override;
  void UpdateCameraOffset(Vec3& sum) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override { lastRemainingTime = time = offset = 0; }

 private:
  float lastRemainingTime = 0, time = 0, offset = 0;
  ShakeUpdateDelegate actionShakeUpdateOnce;
};

}  // namespace Velkin::Camera
