/*
 * Checks tracks and brings them into the form that players read, and maps played time to a place
 * in the clip. Tracks from a file, from a model's take or from code all pass through AddTrack,
 * which also keeps length_ and inStep up to date. Fields only fills in the raw values, so Loaded
 * has to follow it before the clip is played.
 */
#include "host/animation/AnimationClip.h"

#include <algorithm>
#include <stdexcept>

namespace host {

REGISTER(AnimationClip);
REGISTER(ModelTakes);

namespace {

using Key = AnimationTrack::Key;

// With keys in between, so that a whole turn from one key to the next stays one.
std::vector<Key> AsQuaternions(const std::vector<Key>& degrees) {
  constexpr float kWidestStep = 15, kMostSteps = 500;
  std::vector<Key> keys;
  for (size_t i = 0; i < degrees.size(); ++i) {
    const Key &from = degrees[i ? i - 1 : 0], &to = degrees[i];
    // A turn of 360 degrees gets 24 steps of 15. The first key has no way behind it and gets one;
    // beyond 7500 degrees the steps grow wider.
    float steps = std::clamp(std::ceil(glm::length(Vec3(to.value - from.value)) / kWidestStep), 1.0f, kMostSteps);
    for (float step = 1; step <= steps; ++step) {
      Quat turn = FromEuler(glm::mix(from.value, to.value, step / steps));
      // Held at to.time, so rounding cannot put the keys out of order, which is not checked again.
      keys.emplace_back(step == steps ? to.time : std::min(from.time + (to.time - from.time) * step / steps, to.time),
                        Vec4(turn.x, turn.y, turn.z, turn.w));
    }
  }
  return keys;
}

}  // namespace

void AnimationEvent::Fields(FieldList& f) {
  f("time", time);
  f("function", function);
  f("int", intParameter);
  f("float", floatParameter);
  f("string", stringParameter);
}

void AnimationTrack::Key::Fields(FieldList& f) {
  f("time", time);
  f("value", value);
}
void AnimationTrack::Fields(FieldList& f) {
  f("path", path);
  f("kind", kind);
  f("keys", keys);
}

void AnimationClip::Fields(FieldList& f) {
  f("wrap", wrap);
  f("legacy", legacy);
  f("events", events);
  f("tracks", tracks_);
  f("model", model_);
  f("take", take_);
}

// Everything is checked before the clip changes, so a refused track leaves it as it was.
void AnimationClip::AddTrack(Track track) {
  auto refuse = [&](const char* problem) { throw std::invalid_argument("the track of \"" + track.path + "\" " + problem); };
  if (track.kind < Track::Kind::Position || track.kind > Track::Kind::AnchoredPosition) refuse("is of no known kind");
  if (track.keys.empty()) refuse("has no keys");
  // One sum finds an infinity or NaN in the time or the value; values whose squares overflow a
  // float are refused too.
  for (const Key& key : track.keys)
    if (!std::isfinite(key.time + glm::dot(key.value, key.value))) refuse("holds something that is no number");
  if (track.keys[0].time < 0 || !std::ranges::is_sorted(track.keys, {}, &Key::time)) refuse("has keys out of order");
  if (track.kind == Track::Kind::Rotation) {
    track.keys = AsQuaternions(track.keys);
    track.kind = Track::Kind::Quaternion;
  }
  if (track.kind == Track::Kind::Quaternion) {
    // Each on the side of the one before, so that the straight way between them is the short one.
    Vec4 before(0);
    for (Key& key : track.keys) {
      if (glm::length(key.value) < 1e-6f) refuse("has a turn of no length");
      before = key.value = glm::normalize(glm::dot(key.value, before) < 0 ? -key.value : key.value);
    }
  }
  // Compared after the conversion, so a rotation counts with its added keys.
  track.inStep = !tracks_.empty() && std::ranges::equal(track.keys, tracks_.back().keys, {}, &Key::time, &Key::time);
  length_ = std::max(length_, track.keys.back().time);
  tracks_.push_back(std::move(track));
}

std::string AnimationClip::Loaded() {
  // Taken out first, because AddTrack appends to tracks_ and compares with its last.
  std::vector<Track> read = std::exchange(tracks_, {});
  if (model_ || !take_.empty()) {
    if (!model_) return "it names no model";
    auto take = std::ranges::find(model_->takes, take_, &ModelTakes::Take::name);
    if (take == model_->takes.end()) return "its model has no take \"" + take_ + "\"";
    read.insert(read.end(), take->tracks.begin(), take->tracks.end());
  }
  try {
    for (Track& track : read) AddTrack(std::move(track));
  } catch (const std::invalid_argument& e) {
    return e.what();
  }
  if (!std::ranges::is_sorted(events, {}, &AnimationEvent::time)) return "its events are out of order";
  // An event behind the last key makes the clip longer.
  if (!events.empty()) length_ = std::max(length_, events.back().time);
  return {};
}

float AnimationClip::Wrapped(double time) const {
  if (!(length_ > 0) || !std::isfinite(time)) return 0;
  if (!IsLooping()) return float(std::clamp(time, 0.0, double(length_)));
  // With a length of 1, -0.25 loops to 0.75, and 1.25 of PingPong lies in round 1, which is odd,
  // so it gives 0.75.
  double round = std::floor(time / length_), within = time - round * length_;
  return float(wrap == WrapMode::PingPong && std::fmod(round, 2) != 0 ? length_ - within : within);
}

}  // namespace host
