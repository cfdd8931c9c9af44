#include "host/animation/AnimationClip.h"

#include <algorithm>

#include "host/objects/Transform.h"

namespace host {

REGISTER(AnimationClip);

void AnimationClip::Key::Fields(FieldList& f) {
  f("time", time);
  f("value", value);
}

void AnimationClip::Track::Fields(FieldList& f) {
  f("path", path);
  f("kind", kind);
  f("keys", keys);
}

void AnimationClip::Fields(FieldList& f) {
  f("loop", loop);
  f("tracks", tracks);
}

float AnimationClip::Length() const {
  float length = 0;
  for (const Track& track : tracks)
    if (!track.keys.empty()) length = std::max(length, track.keys.back().time);
  return length;
}

void AnimationClip::Track::Apply(Transform& target, float time, float weight) const {
  if (keys.empty()) return;
  auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
  const Key &to = next == keys.end() ? keys.back() : *next, &from = next == keys.begin() ? to : *std::prev(next);
  float factor = to.time > from.time ? (time - from.time) / (to.time - from.time) : 0;
  Vec3 value = glm::mix(from.value, to.value, factor);
  if (kind == Kind::Position) target.LocalPosition(glm::mix(target.LocalPosition(), value, weight));
  else if (kind == Kind::Scale) target.LocalScale(glm::mix(target.LocalScale(), value, weight));
  else
    target.LocalRotation(
        glm::slerp(target.LocalRotation(), glm::slerp(FromEuler(from.value), FromEuler(to.value), factor), weight));
}

}  // namespace host
