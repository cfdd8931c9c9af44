/*
 * Turns a skeleton's description, which refers to things by name, into indices and a flat setup
 * pose, so that posing needs no names. Loaded does this in three steps that build on each other:
 * skins give the list of picture names, bones and slots lay out the channels of the pose, and
 * animations point their tracks at those. A Fault thrown in any step ends the work, and Loaded
 * returns its text. SkeletonPose then applies tracks by channel and blends whole poses.
 */
#include "host/skeleton/SkeletonData.h"

#include "host/base/Splines.h"
#include "host/draw/Texture.h"
#include "host/objects/Fields.h"

namespace host {
namespace {

using PoseKey = SkeletonAnimation::Key;
using Kind = SkeletonAnimation::Track::Kind;

struct Fault {
  std::string text;
};

// Points into `all`, so the answer holds only until that vector moves its elements.
template <class Named>
const Named* Find(const std::vector<Named>& all, std::string_view name) {
  auto found = std::ranges::find(all, name, &Named::name);
  return found == all.end() ? nullptr : &*found;
}

template <class Named>
size_t IndexOf(const std::vector<Named>& all, const std::string& name, const char* kind) {
  const Named* found = Find(all, name);
  if (!found) throw Fault{std::string("there is no ") + kind + " \"" + name + "\""};
  return size_t(found - all.data());
}

// The time of the last.
template <class Timed>
float CheckOrder(const std::vector<Timed>& all, const std::string& animation) {
  // Starting from 0 refuses negative times, and the negated comparison also refuses NaN. Equal
  // times pass, and an empty list gives 0.
  float last = 0;
  for (const Timed& one : all) {
    if (!(one.time >= last) || std::isinf(one.time)) throw Fault{"the times of \"" + animation + "\" are out of order"};
    last = one.time;
  }
  return last;
}

// The share of the way to the next key after `part` of the time. Step stays at 0, so the value
// jumps only when the next key is reached.
float Shaped(const PoseKey& key, float part) {
  if (key.way == PoseKey::Way::Linear) return part;
  return key.way == PoseKey::Way::Step ? 0 : Bezier(part, 0.0f, key.curve.x, key.curve.y, 1.0f);
}

}  // namespace

REGISTER(SkeletonData);

void PoseKey::Fields(FieldList& f) {
  f("time", time);
  f("value", value);
  f("picture", picture);
  f("way", way);
  f("curve", curve);
}
void SkeletonAnimation::Track::Fields(FieldList& f) {
  f("target", target);
  f("kind", kind);
  f("keys", keys);
}
void SkeletonAnimation::Event::Fields(FieldList& f) {
  f("time", time);
  f("name", name);
}
void SkeletonAnimation::Fields(FieldList& f) {
  f("name", name);
  f("tracks", tracks);
  f("events", events);
}
void SkeletonData::Bone::Fields(FieldList& f) {
  f("name", name);
  f("parent", parent);
  f("position", position);
  f("turn", turn);
  f("scale", scale);
}
void SkeletonData::Slot::Fields(FieldList& f) {
  f("name", name);
  f("bone", bone);
  f("color", color);
  f("picture", picture);
}
void SkeletonData::Picture::Fields(FieldList& f) {
  f("name", name);
  f("rect", rect);
  f("size", size);
}
void SkeletonData::Skin::Fields(FieldList& f) {
  f("name", name);
  f("pictures", pictures);
}

void SkeletonData::Fields(FieldList& f) {
  f("texture", texture);
  f("mix", mix);
  f("bones", bones);
  f("slots", slots);
  f("skins", skins);
  f("animations", animations);
}

const SkeletonAnimation* SkeletonData::FindAnimation(std::string_view name) const { return Find(animations, name); }
const SkeletonData::Skin* SkeletonData::FindSkin(std::string_view name) const { return Find(skins, name); }

// After a fault the data is only partly joined.
std::string SkeletonData::Loaded() try {
  if (!texture) return "it has no texture";
  JoinSkins();
  JoinBonesAndSlots();
  for (SkeletonAnimation& animation : animations) Join(animation);
  return {};
} catch (const Fault& fault) {
  return fault.text;
}

// -1 stands for no picture. JoinSkins must have filled the names before.
int SkeletonData::PictureIndex(const std::string& name) const {
  if (name.empty()) return -1;
  auto found = std::ranges::find(pictureNames_, name);
  if (found == pictureNames_.end()) throw Fault{"no skin has the picture \"" + name + "\""};
  return int(found - pictureNames_.begin());
}

void SkeletonData::JoinSkins() {
  // Makes sure that the fallback below always finds a default skin. It comes before pointers to
  // pictures are taken, since adding may move the skins.
  if (!FindSkin("default")) skins.push_back({"default"});
  Vec2 whole(texture->Width(), texture->Height());
  pictureNames_.clear();
  for (Skin& skin : skins)
    for (Picture& picture : skin.pictures) {
      const Rect& rect = picture.rect;
      // Written as a negation so that NaN is refused too.
      if (!(rect.x >= 0 && rect.y >= 0 && rect.width > 0 && rect.height > 0 && rect.xMax() <= whole.x && rect.yMax() <= whole.y))
        throw Fault{"the picture \"" + picture.name + "\" lies outside the texture"};
      // The rect [2, 0, 2, 2] in a texture of 4 by 2 runs from (0.5, 0) to (1, 1).
      picture.uvMin = Vec2(rect.x, rect.y) / whole;
      picture.uvMax = Vec2(rect.xMax(), rect.yMax()) / whole;
      if (picture.size == Vec2(0)) picture.size = {rect.width, rect.height};
      if (!std::ranges::count(pictureNames_, picture.name)) pictureNames_.push_back(picture.name);
    }
  // A second round, because the names of all skins must be known first. Each skin gets one entry
  // for each name: its own picture, else the default skin's, else null. The entries point into the
  // skins' pictures, which must not move afterwards.
  for (Skin& skin : skins) {
    skin.byIndex.clear();
    for (const std::string& name : pictureNames_) {
      const Picture* own = Find(skin.pictures, name);
      skin.byIndex.push_back(own ? own : Find(FindSkin("default")->pictures, name));
    }
  }
}

void SkeletonData::JoinBonesAndSlots() {
  // Starts afresh, so that loading again doesn't append to the old channels.
  setup_ = {};
  for (Bone& bone : bones) {
    bone.parentIndex = bone.parent.empty() ? -1 : int(IndexOf(bones, bone.parent, "bone"));
    // Parents must come first in the list, which also rules out a bone that is its own ancestor. A
    // root's -1 always passes.
    if (bone.parentIndex >= &bone - bones.data()) throw Fault{"the bone \"" + bone.name + "\" doesn't follow its parent"};
    // Three channels a bone, with the slots' colours after those of all bones: with 2 bones, 0 to
    // 5 are theirs and the first slot's colour is 6. Pictures have an array of their own.
    setup_.values.insert(setup_.values.end(), {Vec4(bone.position, 0, 0), Vec4(bone.turn, 0, 0, 0), Vec4(bone.scale, 0, 0)});
  }
  for (Slot& slot : slots) {
    slot.boneIndex = IndexOf(bones, slot.bone, "bone");
    setup_.values.push_back(slot.color.Vector());
    setup_.pictures.push_back(PictureIndex(slot.picture));
  }
}

void SkeletonData::Join(SkeletonAnimation& animation) const {
  // Becomes the latest time of any event or key, so an event after the last key lengthens the
  // animation.
  animation.duration = CheckOrder(animation.events, animation.name);
  for (SkeletonAnimation::Track& track : animation.tracks) {
    if (track.keys.empty() || size_t(track.kind) > size_t(Kind::Picture))
      throw Fault{"a track of \"" + animation.name + "\" does nothing"};
    animation.duration = std::max(animation.duration, CheckOrder(track.keys, animation.name));
    // The kinds below Color have to number a bone's three values in the order in which
    // JoinBonesAndSlots stores them.
    if (track.kind < Kind::Color) track.channel = IndexOf(bones, track.target, "bone") * 3 + size_t(track.kind);
    else track.channel = IndexOf(slots, track.target, "slot") + (track.kind == Kind::Color ? bones.size() * 3 : 0);
    for (PoseKey& key : track.keys) key.pictureIndex = PictureIndex(key.picture);
  }
}

void SkeletonPose::Apply(const SkeletonAnimation& animation, float time) {
  for (const SkeletonAnimation::Track& track : animation.tracks) {
    // Looks for the last key that isn't later than `time`. The next one is then strictly later, so
    // the division below can't be by 0, even where keys share a time. Join has made sure that
    // there is a key.
    const PoseKey *key = track.keys.data(), *last = &track.keys.back();
    // Before its first key a track leaves the pose as it was.
    if (time < key->time) continue;
    while (key != last && key[1].time <= time) ++key;
    // Pictures switch at their key, without blending. Other values blend towards the next key and
    // stay at the last: at 1.25 between keys at 1 and 2, `part` is 0.25.
    if (track.kind == Kind::Picture) pictures[track.channel] = key->pictureIndex;
    else if (key == last) values[track.channel] = key->value;
    else values[track.channel] = glm::mix(key->value, key[1].value, Shaped(*key, (time - key->time) / (key[1].time - key->time)));
  }
}

// Weight 0 keeps this pose and 1 gives the other's values, while the pictures stay this pose's
// own. `other` needs at least as many values. Turns blend as plain numbers, so halfway from 0 to
// 270 is 135.
void SkeletonPose::Mix(const SkeletonPose& other, float weight) {
  for (size_t i = 0; i < values.size(); ++i) values[i] = glm::mix(values[i], other.values[i], weight);
}

}  // namespace host
