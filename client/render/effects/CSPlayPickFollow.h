#pragma once
#include "host/base/Action.h"
#include "host/objects/GameObject.h"

// Something that is picked up: flies to where its collector stood, then after him, ever faster.
class CSPlayPickFollow : public host::Component {
  DESCRIBE(CSPlayPickFollow, host::Component)

 public:
  // `speed` is the part of the way a frame, and grows by `coefficient` of itself. `height` changes nothing.
  void PlayAnimation(host::GameObject* followObj, float speed, float coefficient, float height, float scale, Func<void> call);

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;

 private:
  enum class State { Idle, Flying, Homing };

  void Finish();

  Ref<host::GameObject> _followObj;
  Func<void> _finishCall;
  float _speed = 0, _coefficient = 0;
  host::Vec3 _scale{1}, _end{0};
  State _state = State::Idle;
};
