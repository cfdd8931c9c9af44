/*
 * Each frame moves the object a growing share of the way to a point and turns its local scale
 * toward the wanted one by the same share. It heads first for the place the followed object had
 * when the flight began and, once near that, for the place it has now. The second arrival, or the
 * loss of the followed object, ends the flight and runs the callback.
 */
#include "render/effects/CSPlayPickFollow.h"

#include "engine/core/D.h"

using host::Vec3;

REGISTER(CSPlayPickFollow);

// Turns about the origin, and changes the length evenly.
static Vec3 Slerp(const Vec3& from, const Vec3& to, float t) {
  t = std::clamp(t, 0.0f, 1.0f);
  float fromLength = glm::length(from), toLength = glm::length(to), across = glm::length(glm::cross(from, to));
  // Parallel, opposite or zero vectors give no usable angle, so they blend in a straight line; the
  // divisions below would otherwise be by zero.
  if (across <= 1e-3f * fromLength * toLength) return glm::mix(from, to, t);
  float angle = std::atan2(across, glm::dot(from, to));
  Vec3 direction = (from / fromLength * std::sin((1 - t) * angle) + to / toLength * std::sin(t * angle)) / std::sin(angle);
  return direction * std::lerp(fromLength, toLength, t);
}

void CSPlayPickFollow::PlayAnimation(host::GameObject* followObj, float speed, float coefficient, float, float scale,
                                     Func<void> call) {
  _followObj = followObj;
  _finishCall = std::move(call);
  _speed = speed;
  _coefficient = coefficient;
  _scale = Vec3(scale);
  _end = (followObj ? followObj->transform() : transform())->Position();
  _state = State::Flying;
}

void CSPlayPickFollow::Update() {
  constexpr float kArrived = 0.2f;
  if (_state == State::Idle) return;
  if (!_followObj) {
    VlkGame::D::Error("[CSPlayPickFollow] {0} has nobody to follow", Name());
    return Finish();
  }
  Vec3 place = transform()->Position(), collector = _followObj->transform()->Position();
  if (_state == State::Homing) _end = collector;
  if (glm::distance(place, _end) <= kArrived) {
    if (_state == State::Homing) return Finish();
    _state = State::Homing;
    _end = collector;
  }
  _speed = std::min(_speed + _speed * _coefficient, 1.0f);
  transform()->Position(Slerp(place, _end, _speed));
  transform()->LocalScale(Slerp(transform()->LocalScale(), _scale, _speed));
}

void CSPlayPickFollow::Finish() {
  _state = State::Idle;
  // Emptied before the call, so that a callback which starts another flight doesn't lose the new
  // one's callback.
  if (Func<void> finish = std::exchange(_finishCall, {})) finish();
}
