#pragma once
#include "host/objects/Component.h"

namespace SlgGame {

class ShakeSettings : public host::Component {
  DESCRIBE(ShakeSettings, host::Component)

 public:
  float durationTime = 0.3f;
  float distanceX = 2, distanceY = 2, distanceZ = 0;
  float frameRate = 0.05f;  // seconds of one swing
  float amplitude = 20;     // thousandths of the distances

  void Fields(host::FieldList& f) override;
};

// Swings its object to one side, lets it jump back, and swings it to the other. In the end it stands where it stood, or where
// somebody has put it meanwhile.
class Shake : public ShakeSettings {
  DESCRIBE(Shake, ShakeSettings)

 public:
  void EffectShowShake(float duration, float x, float y, float z, float swing, float strength);
  virtual void ShowShake() = 0;

 protected:
  void Begin();
  // False once it is over. What is left of a swing's time goes to the next, or is dropped.
  bool Step(float seconds, bool keepsRest, float factor);
  void End();
  void OnCopied(const host::Copies& copies) override;

 private:
  void Place(const host::Vec3& offset);
  void FollowOthers();

  host::Vec3 sourcePos{0}, changePos{0};  // at rest, and as it was last placed; below its parent, which may move on
  float tempTime = 0, frameTime = 0, num = -1;
  bool isPlaying = false;
};

// On a camera. Of those that are there the one that woke last answers Facade::Game::ShakeCamera. The main camera shakes the more
// the farther it is.
class CameraShake : public Shake {
  DESCRIBE(CameraShake, Shake)

 public:
  void ShowShake() override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Awake() override;
  void Update() override;
  void OnDestroy() override;

 private:
  float camDis = 1;
};

// Shakes in fixed steps from when it is enabled, and disables itself.
class TransformShake : public Shake {
  DESCRIBE(TransformShake, Shake)

 public:
  void ShowShake() override;

 protected:
  unsigned Passes() const override { return host::kFixedUpdate; }
  void OnEnable() override { Begin(); }
  void FixedUpdate() override;
  void OnDisable() override { End(); }
};

// On an effect: asks for a shake of the camera some time after it is enabled.
class EffectShakeCamera : public ShakeSettings {
  DESCRIBE(EffectShakeCamera, ShakeSettings)

 public:
  float DelayTime = 0;

  void ShakeCamera();
  void Fields(host::FieldList& f) override {
    ShakeSettings::Fields(f);
    f("DelayTime", DelayTime);
  }

 protected:
  void OnEnable() override;
};

}  // namespace SlgGame
