#pragma once
// Changes something over game time, from where it is when the tween first steps (between Update and LateUpdate).
//
//   Tween::Move(transform, to, 0.5f).Ease(EaseType::linear).OnComplete({this, &Cart::Arrived});
//   Tween::Sequence().Append(Tween::LocalMove(chip, middle, 0.2f)).Append(Tween::LocalMove(chip, place, 0.2f));
//
// A Tween is a handle: the motion runs on without it, and frees itself at its end. One whose target is destroyed ends
// without completing. On an empty handle, and after the end, everything does nothing.
#include <memory>
#include <string_view>

#include "host/animation/Ease.h"
#include "host/base/Action.h"
#include "host/base/Math.h"

namespace host {

class Object;
class Transform;

class Tween {
 public:
  Tween() = default;

  static Tween Move(Transform* target, const Vec3& to, float seconds);
  static Tween LocalMove(Transform* target, const Vec3& to, float seconds);
  // To angles in degrees, the shortest way.
  static Tween Rotate(Transform* target, const Vec3& degrees, float seconds);
  static Tween LocalRotate(Transform* target, const Vec3& degrees, float seconds);
  static Tween Scale(Transform* target, const Vec3& to, float seconds);
  // In the world, in hops of that height.
  static Tween Jump(Transform* target, const Vec3& to, float height, int hops, float seconds);
  // Along the cubic curve with these two control points in the x-y plane; z changes evenly.
  static Tween Bezier(Transform* target, const Vec2& first, const Vec2& second, const Vec3& to, float seconds);
  static Tween LocalBezier(Transform* target, const Vec2& first, const Vec2& second, const Vec3& to, float seconds);
  // Anything else: `apply` gets the eased part of the way, from 0 to 1.
  static Tween Value(Object* target, float seconds, Func<void, float> apply);
  // Plays what is appended to it one after the other.
  static Tween Sequence();

  Tween Append(const Tween& next) const;
  Tween Ease(EaseType ease) const;  // easeOutQuad unless set; for a jump linear
  Tween Id(std::string_view id) const;
  Tween OnComplete(Func<void> complete) const;

  bool IsActive() const;
  // Ends it where it is; or with `complete` at its end, as if its time were over.
  void Kill(bool complete = false) const;
  // From now on it changes nothing, yet completes at its time.
  void LetGoOfTarget() const;
  static void KillAll(const Object* target, bool complete = false);
  static void KillAll(std::string_view id, bool complete = false);

  // For the frame.
  static void StepAll(float seconds);

 private:
  struct Motion;
  explicit Tween(std::shared_ptr<Motion> motion) : motion_(std::move(motion)) {}
  static std::vector<std::shared_ptr<Motion>>& Running();
  static Tween Start(Object* target, float seconds, std::function<void(float)> apply);
  template <class Get, class Set>
  static Tween From(Transform* target, float seconds, Get get, Set set);

  std::shared_ptr<Motion> motion_;
};

}  // namespace host
