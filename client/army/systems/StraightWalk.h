#pragma once
// A timed walk in a straight line, for any component with SrcPos, MoveDuration and ElapsedTime.
#include "ecs/world/Math.h"

namespace ECS::Zarn {

// None where the way is too short to bother, or it can't move.
inline float WalkDuration(const Vec3& from, const Vec3& to, float speed, float longest = 1) {
  float square = Math::SqrDistanceXZ(from, to);
  return square > 0.01f && speed > Math::Epsilon ? std::fmin(std::sqrt(square) / speed, longest) : 0;
}

template <class Walk>
bool IsUnstarted(const Walk& walk) {
  return walk.ElapsedTime < Math::Epsilon;
}

template <class Walk>
void StartWalk(Walk& walk, const Vec3& from, float duration) {
  walk.SrcPos = from;
  walk.MoveDuration = duration;
  if constexpr (requires { walk.InvMoveDuration; }) walk.InvMoveDuration = duration > 0 ? 1 / duration : 1;
}

// True in the step that passes the duration, which ends on the target.
template <class Walk>
bool StepWalk(Walk& walk, float duration, float delta, const Vec3& target, Vec3& position) {
  walk.ElapsedTime += delta;
  const bool arrived = walk.ElapsedTime > duration;
  position = arrived ? target : walk.SrcPos + (target - walk.SrcPos) * Math::Saturate(walk.ElapsedTime / duration);
  return arrived;
}
template <class Walk>
bool StepWalk(Walk& walk, float delta, const Vec3& target, Vec3& position) {
  return StepWalk(walk, walk.MoveDuration, delta, target, position);
}

}  // namespace ECS::Zarn
