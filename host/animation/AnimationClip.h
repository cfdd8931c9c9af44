#pragma once
#include <span>
#include <string>
#include <vector>

#include "host/base/Math.h"
#include "host/objects/DataAsset.h"

namespace host {

// What a clip does behind its end. Default is Once.
enum class WrapMode { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 };

// A moment of a clip, of which the components beside the player are told.
struct AnimationEvent {
  float time = 0;
  std::string function;
  int intParameter = 0;
  float floatParameter = 0;
  std::string stringParameter;
  void Fields(FieldList& f);
};

class IAnimationEventReceiver {
 public:
  // Called for every event: look at its `function`.
  virtual void OnAnimationEvent(const AnimationEvent& event) = 0;

 protected:
  ~IAnimationEventReceiver() = default;
};

// One value of one object over time, straight from key to key.
struct AnimationTrack {
  // Rotation is in degrees, Quaternion the same as x, y, z, w. Alpha is that of a canvas group; Alpha and Color also
  // those of a graphic or a sprite.
  enum class Kind { Position, Rotation, Scale, Quaternion, Alpha, Color, AnchoredPosition };
  struct Key {
    float time = 0;
    Vec4 value{0};
    Key() = default;
    Key(float time, const Vec4& value) : time(time), value(value) {}
    Key(float time, const Vec3& value) : time(time), value(value, 0) {}
    void Fields(FieldList& f);
  };

  std::string path;  // of the object; none for the one that is animated
  Kind kind = Kind::Position;
  std::vector<Key> keys;  // by time
  bool inStep = false;    // found by its clip: its keys have the times of the track before it
  void Fields(FieldList& f);
};

// The motions that a model file holds, by their names.
class ModelTakes : public Object {
  DESCRIBE(ModelTakes, Object)

 public:
  struct Take {
    std::string name;
    std::vector<AnimationTrack> tracks;
  };
  std::vector<Take> takes;
};

// How an object and those below it move. Its file holds the tracks, or names a motion of a model:
//
//   { "AnimationClip": { "wrap": "Loop", "tracks": [
//       { "path": "Body/Arm", "kind": "Rotation", "keys": [ { "time": 0, "value": [0, 0, 0] }, { "time": 0.5, "value": [0, 90, 0] } ] } ] } }
//   { "AnimationClip": { "model": "Soldier.glb", "take": "walk", "events": [ { "time": 0.4, "function": "Play", "int": 7 } ] } }
class AnimationClip : public DataAsset {
  DESCRIBE(AnimationClip, DataAsset)

 public:
  using Track = AnimationTrack;

  WrapMode wrap = WrapMode::Default;
  bool legacy = false;                 // made for the Animation component: the game's animators refuse it
  std::vector<AnimationEvent> events;  // by time

  // Throws where the track is broken.
  void AddTrack(Track track);
  // Turns are quaternions here, whichever way they were given.
  const std::vector<Track>& Tracks() const { return tracks_; }
  float Length() const { return length_; }  // seconds
  bool IsLooping() const { return wrap == WrapMode::Loop || wrap == WrapMode::PingPong; }
  // Where in the clip a player is that has played for so long.
  float Wrapped(double time) const;

  void Fields(FieldList& f) override;
  std::string Loaded() override;
  bool Strict() const override { return true; }

 private:
  std::vector<Track> tracks_;
  float length_ = 0;
  Ref<ModelTakes> model_;
  std::string take_;
};

}  // namespace host
