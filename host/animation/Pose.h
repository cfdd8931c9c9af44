#pragma once
// The one sampler and blender under all players. A frame: Add each clip that has weight, then Apply (or Discard), then
// TellEvents.
#include <vector>

#include "host/animation/AnimationClip.h"

namespace host {

class Component;
class Copies;
class Transform;

class Pose {
 public:
  // What becomes of a value whose weights don't come to 1.
  enum class Blend {
    Normalised,  // they are scaled until they do
    OverRest,    // they stay; what is missing is the value that the object had before it was first animated
  };

  // Moved from `from` to `to` seconds of play since the last frame: the events in between are kept for TellEvents.
  void Add(AnimationClip& clip, double from, double to, float weight);
  // What is added from now on lies over what another author has added, or the same one once that is a whole pose: it takes its
  // weight of each value that it moves.
  void AddOver(const void* author);
  // What was moved goes back to rest with the next pose to which no clip is added.
  void AddRest(bool rests = true) { rests_ = rests; }
  void Apply(Transform& root, Blend blend);
  void PutToRest(const Copies& copies) const;  // those of what it moves
  void Discard() {
    samples_.clear();
    layers_.clear();
    author_ = nullptr;
  }
  // To the receivers on the player's object.
  void TellEvents(Component& player);
  // Objects are looked up by their paths once. After the tree has changed, this has them looked up anew.
  void Rebind() { bindings_.clear(); }

 private:
  // One value of one object.
  struct Slot {
    AnimationTrack::Kind kind = AnimationTrack::Kind::Position;
    enum class Holder : uint8_t { Transform, Group, Graphic, Sprite } holder = Holder::Transform;
    bool moved = false;  // in the last frame
    Ref<Component> target;

    Vec4 Read() const;
    void Write(const Vec4& value) const;
  };
  struct Binding {
    Ref<AnimationClip> clip;
    std::vector<int> slots;  // of its tracks
  };
  struct Sample {
    Ref<AnimationClip> clip;
    float time, weight;
  };
  struct Event {
    Ref<AnimationClip> clip;
    size_t index;
  };

  struct Sum;  // what the clips give one slot

  const Binding& Bind(AnimationClip& clip, Transform& root);
  int SlotOf(const AnimationTrack& track, Transform& root);
  void KeepEvents(AnimationClip& clip, double from, double to);
  void SumUp(Transform& root, std::vector<Sum>& sums);
  void AddSample(const Sample& sample, Transform& root, std::vector<Sum>& sums);
  void LayOver(const std::vector<Sum>& below, std::vector<Sum>& sums) const;
  void Write(size_t slot, const Sum& sum, Blend blend);

  // A crowd is as fast as it is small: a frame reads little here, and all else that it needs is shared.
  std::vector<Slot> slots_;
  std::vector<Vec4> restValues_;  // of the slots
  std::vector<Binding> bindings_;
  std::vector<Sample> samples_;
  std::vector<size_t> layers_;  // where each begins among the samples
  const void* author_ = nullptr;
  std::vector<Event> events_;
  bool rests_ = false;
};

}  // namespace host
