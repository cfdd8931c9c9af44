#pragma once
// A flat figure made of pictures on bones, and how it moves. All who show it share it. Its file:
//
//   { "SkeletonData": { "texture": "gem.png", "mix": 0.1,
//       "bones": [ { "name": "root" }, { "name": "lid", "parent": "root", "position": [0, 20], "turn": 0, "scale": [1, 1] } ],
//       "slots": [ { "name": "lid", "bone": "lid", "color": "#ffffff", "picture": "closed" } ],
//       "skins": [ { "name": "default", "pictures": [ { "name": "closed", "rect": [0, 0, 64, 64], "size": [100, 100] } ] } ],
//       "animations": [ { "name": "open", "events": [ { "time": 0.2, "name": "click" } ], "tracks": [
//           { "target": "lid", "kind": "Turn", "keys": [ { "time": 0, "value": [0] }, { "time": 0.3, "value": [90] } ] } ] } ] } }
//
// Parents come before their children, and slots in the order of drawing. Rectangles are pixels from the lower left.
#include <string>
#include <vector>

#include "host/base/Math.h"
#include "host/objects/DataAsset.h"

namespace host {

class Texture;

struct SkeletonAnimation {
  struct Key {
    // How it goes on to the next key.
    enum class Way { Linear, Step, Curve };
    float time = 0;
    Vec4 value{0};
    std::string picture;  // empty hides the slot
    Way way = Way::Linear;
    Vec2 curve{0, 1};  // the heights of a Bézier curve's inner points; these ease in and out
    int pictureIndex = -1;
    void Fields(FieldList& f);
  };
  struct Track {
    // Of a bone, and of a slot.
    enum class Kind { Position, Turn, Scale, Color, Picture };
    std::string target;
    Kind kind = Kind::Position;
    std::vector<Key> keys;
    size_t channel = 0;  // in a pose
    void Fields(FieldList& f);
  };
  struct Event {
    float time = 0;
    std::string name;
    void Fields(FieldList& f);
  };

  std::string name;
  std::vector<Track> tracks;
  std::vector<Event> events;
  float duration = 0;  // up to its last key or event
  void Fields(FieldList& f);
};

// What animations change: three values a bone (position, turn, scale) and then a colour a slot; a picture a slot.
struct SkeletonPose {
  std::vector<Vec4> values;
  std::vector<int> pictures;

  void Apply(const SkeletonAnimation& animation, float time);
  // So much of `other`; pictures don't fade.
  void Mix(const SkeletonPose& other, float weight);
};

class SkeletonData : public DataAsset {
  DESCRIBE(SkeletonData, DataAsset)

 public:
  struct Bone {
    std::string name, parent;
    Vec2 position{0}, scale{1};
    float turn = 0;
    int parentIndex = -1;
    void Fields(FieldList& f);
  };
  struct Slot {
    std::string name, bone, picture;
    Color color;
    size_t boneIndex = 0;
    void Fields(FieldList& f);
  };
  // Centred on its bone.
  struct Picture {
    std::string name;
    Rect rect;
    Vec2 size{0};  // the rectangle's own, unless given
    Vec2 uvMin{0}, uvMax{0};
    void Fields(FieldList& f);
  };
  // What it lacks comes from the skin "default".
  struct Skin {
    std::string name;
    std::vector<Picture> pictures;
    std::vector<const Picture*> byIndex;
    void Fields(FieldList& f);
  };

  Ref<Texture> texture;
  float mix = 0;  // seconds in which an animation fades in over the one before
  std::vector<Bone> bones;
  std::vector<Slot> slots;
  std::vector<Skin> skins;
  std::vector<SkeletonAnimation> animations;

  // None where there is none of that name.
  const SkeletonAnimation* FindAnimation(std::string_view name) const;
  const Skin* FindSkin(std::string_view name) const;
  const SkeletonPose& SetupPose() const { return setup_; }

  void Fields(FieldList& f) override;
  // Checks it and joins its names; one that is made in code calls this itself.
  std::string Loaded() override;
  bool Strict() const override { return true; }

 private:
  void JoinSkins();
  void JoinBonesAndSlots();
  void Join(SkeletonAnimation& animation) const;
  int PictureIndex(const std::string& name) const;

  std::vector<std::string> pictureNames_;
  SkeletonPose setup_;
};

}  // namespace host
