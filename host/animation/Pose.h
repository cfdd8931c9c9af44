#pragma once
// The one sampler and blender under all players. A frame: Add each clip that has weight, then Apply (or Discard), then
// TellEvents.
#include <vector>

#include "host/animation/AnimationClip.h"

namespace host {

class Component;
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
  void Apply(Transform& root, Blend blend);
  void Discard() { samples_.clear(); }
  // To the receivers on the player's object.
  void TellEvents(Component& player);
  // Objects are looked up by their paths once. After the tree has changed, this has them looked up anew.
  void Rebind() { bindings_.clear(); }

 private:
  // One value of one object.
  struct Slot {
    Vec4 sum{0}, rest{0};
    float weight = 0;
    AnimationTrack::Kind kind = AnimationTrack::Kind::Position;
    enum class Holder : uint8_t { Transform, Group, Graphic, Sprite } holder = Holder::Transform;
    bool moved = false;  // in the last frame
    Ref<Component> target;

    Vec4 Read() const;
    void Write(const Vec4& value) const;
  };
  // One track of a clip on its slot.
  struct Channel {
    const AnimationTrack::Key* keys;
    uint32_t last, slot;
    float keysPerSecond;
    bool turns;
  };
  struct Binding {
    Ref<AnimationClip> clip;
    size_t tracks = 0;
    std::vector<Channel> channels;
  };
  struct Sample {
    Ref<AnimationClip> clip;
    float time, weight;
  };
  struct Event {
    Ref<AnimationClip> clip;
    size_t index;
  };

  const Binding& Bind(AnimationClip& clip, Transform& root);
  int SlotOf(const AnimationTrack& track, Transform& root);
  void KeepEvents(AnimationClip& clip, double from, double to);

  std::vector<Slot> slots_;
  std::vector<Binding> bindings_;
  std::vector<Sample> samples_;
  std::vector<Event> events_;
};

}  // namespace host
