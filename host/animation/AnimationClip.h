#pragma once
#include <string>
#include <vector>

#include "host/base/Math.h"
#include "host/objects/DataAsset.h"

namespace host {

class Transform;

// How an object and those below it move. Its file:
//
//   { "AnimationClip": { "loop": true, "tracks": [
//       { "path": "Body/Arm", "kind": 1, "keys": [ { "time": 0, "value": [0, 0, 0] }, { "time": 0.5, "value": [0, 90, 0] } ] } ] } }
class AnimationClip : public DataAsset {
  DESCRIBE(AnimationClip, DataAsset)

 public:
  struct Key {
    float time = 0;
    Vec3 value{0};
    void Fields(FieldList& f);
  };
  struct Track {
    enum class Kind { Position, Rotation /* in degrees */, Scale };
    std::string path;  // of the object; none for the one that is animated
    Kind kind = Kind::Position;
    std::vector<Key> keys;  // by time
    void Fields(FieldList& f);
    // Moves the target so far from where it is to where the track has it.
    void Apply(Transform& target, float time, float weight) const;
  };

  bool loop = false;
  std::vector<Track> tracks;
  float Length() const;  // seconds
  void Fields(FieldList& f) override;
};

}  // namespace host
