/*
 * Samples animation clips, blends them by weight and in layers, and writes the result to
 * transforms, canvas groups, graphics and sprites. Add collects samples and passed events; Apply
 * binds the tracks of each clip to slots, sums up one value per slot and writes these. Clips that
 * move the same value of the same component share a slot, which is where they blend. The slots,
 * their rest values and the sums run side by side by index, so a slot, once made, stays at its
 * place. Events outlast Apply and wait for TellEvents.
 */
#include "host/animation/Pose.h"

#include <algorithm>

#include "host/base/Lanes.h"
#include "host/base/Log.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/Graphic.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/SpriteRenderer.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"

namespace host {

using Kind = AnimationTrack::Kind;

namespace {

// A time among the keys of a track: so much of the way from one key to the next.
struct Between {
  size_t from = 0, to = 0;
  float part = 0;
};

// There must be at least one key. Before the first key and from the last one on, that key's value
// holds. Keys at 0, 1 and 3 and a time of 2 give a first guess of 1, and so half of the way from
// key 1 to key 2.
Between Locate(const std::vector<AnimationTrack::Key>& keys, float time) {
  size_t last = keys.size() - 1;
  if (time < keys[0].time) return {};
  if (time >= keys[last].time) return {last, last};
  // Keys mostly lie evenly: the guess is the right one.
  auto key = size_t(time / keys[last].time * float(last));
  while (keys[key].time > time) --key;
  while (keys[key + 1].time <= time) ++key;
  // Here the time is at or after one key and before the next, so the divisor is above zero.
  return {key, key + 1, (time - keys[key].time) / (keys[key + 1].time - keys[key].time)};
}

// Adding the swapped halves leaves x + z and y + w in the first two lanes.
float Dot(Lanes a, Lanes b) {
  Lanes product = a * b;
  product += product.zwxy;
  return product.x + product.y;
}

}  // namespace

// The value is already multiplied by its weights. Add leaves `weight` alone; callers raise it
// afterwards, since Add tells the first turn from later ones by it.
struct Pose::Sum {
  Lanes value = 0;
  float weight = 0;

  // A turn and its negative are the same turn, but only on one side do they add up the short way.
  void Add(Lanes more, float part, Kind kind) {
    value += more * (kind == Kind::Quaternion && weight > 0 && Dot(more, value) < 0 ? -part : part);
  }
};

// The target must still exist. A lone alpha fills all four numbers, of which Write takes x.
Vec4 Pose::Slot::Read() const {
  if (holder == Holder::Group) return Vec4(static_cast<CanvasGroup&>(*target).Alpha());
  if (holder != Holder::Transform) {
    Color color =
        holder == Holder::Graphic ? static_cast<Graphic&>(*target).Color() : static_cast<SpriteRenderer&>(*target).Color();
    return kind == Kind::Alpha ? Vec4(color.a) : color.Vector();
  }
  auto& place = static_cast<Transform&>(*target);
  const Quat& turn = place.LocalRotation();
  if (kind == Kind::Quaternion) return {turn.x, turn.y, turn.z, turn.w};
  if (kind == Kind::AnchoredPosition) return {place.rectTransform()->AnchoredPosition(), 0, 0};
  return {kind == Kind::Position ? place.LocalPosition() : place.LocalScale(), 0};
}

// A target that has been destroyed since it was bound is passed over.
[[gnu::always_inline]] inline void Pose::Slot::Write(const Vec4& value) const {
  Component* to = target.get();
  if (!to) return;
  // The colour is read anew at each write, so that an alpha track leaves red, green and blue as
  // others have set them.
  auto paint = [&](auto* thing) {
    Color color = thing->Color();
    thing->Color(kind == Kind::Alpha ? Color{color.r, color.g, color.b, value.x} : Color{value.x, value.y, value.z, value.w});
  };
  if (kind == Kind::Quaternion) {
    static_cast<Transform*>(to)->LocalRotation({value.w, value.x, value.y, value.z});
  } else if (kind == Kind::Position) {
    static_cast<Transform*>(to)->LocalPosition(value);
  } else if (kind == Kind::Scale) {
    static_cast<Transform*>(to)->LocalScale(value);
  } else if (kind == Kind::AnchoredPosition) {
    static_cast<RectTransform*>(to)->AnchoredPosition(value);
  } else if (holder == Holder::Group) {
    static_cast<CanvasGroup*>(to)->Alpha(value.x);
  } else if (holder == Holder::Graphic) {
    paint(static_cast<Graphic*>(to));
  } else {
    paint(static_cast<SpriteRenderer*>(to));
  }
}

// Writes the rest values to what `copies` gives for the targets. The slots here are left as they
// are, so this pose plays on undisturbed.
void Pose::PutToRest(const Copies& copies) const {
  for (size_t i = 0; i < slots_.size(); ++i) {
    if (!slots_[i].moved) continue;
    Slot copy = slots_[i];
    copy.target = copies.Of(copy.target.get());
    copy.Write(restValues_[i]);
  }
}

// -1 where the object or its component is missing: that track is left out.
int Pose::SlotOf(const AnimationTrack& track, Transform& root) {
  Transform* place = root.Find(track.path);
  if (!place || (track.kind == Kind::AnchoredPosition && !place->rectTransform())) return -1;
  Slot slot{.kind = track.kind, .target = place};
  // An alpha track prefers a group, then a graphic, then a sprite. A colour track never takes a
  // group, which has only an alpha.
  if (track.kind == Kind::Alpha || track.kind == Kind::Color) {
    if (auto* group = track.kind == Kind::Alpha ? place->GetComponent<CanvasGroup>() : nullptr) {
      slot.target = group;
      slot.holder = Slot::Holder::Group;
    } else if (auto* graphic = place->GetComponent<Graphic>()) {
      slot.target = graphic;
      slot.holder = Slot::Holder::Graphic;
    } else if (auto* sprite = place->GetComponent<SpriteRenderer>()) {
      slot.target = sprite;
      slot.holder = Slot::Holder::Sprite;
    } else {
      return -1;
    }
  }
  // Slots survive Rebind, so a value that is bound again is found here and keeps its first rest
  // value instead of taking an animated one for it.
  auto known = std::ranges::find_if(slots_, [&](const Slot& one) { return one.kind == slot.kind && one.target.Same(slot.target); });
  if (known != slots_.end()) return int(known - slots_.begin());
  restValues_.push_back(slot.Read());
  slots_.push_back(slot);
  return int(slots_.size()) - 1;
}

// A binding holds while its clip has the same number of tracks. The reference is good until the
// next call, which may move the bindings.
const Pose::Binding& Pose::Bind(AnimationClip& clip, Transform& root) {
  for (const Binding& known : bindings_)
    if (known.clip.get() == &clip && known.slots.size() == clip.Tracks().size()) return known;
  std::erase_if(bindings_, [&](const Binding& old) { return !old.clip || old.clip.get() == &clip; });
  Binding& binding = bindings_.emplace_back(Binding{&clip});
  // Tracks that are left out get their -1 too, since AddSample walks tracks and slots in step.
  for (const AnimationTrack& track : clip.Tracks()) binding.slots.push_back(SlotOf(track, root));
  return binding;
}

void Pose::Add(AnimationClip& clip, double from, double to, float weight) {
  // Written this way round, the test also turns away a weight that is no number.
  if (!(weight > 0)) return;
  // The sample needs only the wrapped end time, while KeepEvents counts rounds from the unwrapped
  // times.
  samples_.push_back({&clip, clip.Wrapped(to), weight});
  if (!clip.events.empty() && from != to) KeepEvents(clip, from, to);
}

// Another author always begins a layer. The same one does so only once the current layer's weights
// come to about 1: after 0.5 it goes on in that layer, after 1 it begins the next. The limit lies
// a little lower because weights of a cross-fade may round to just below 1.
void Pose::AddOver(const void* author) {
  float weight = 0;
  for (size_t i = layers_.empty() ? 0 : layers_.back(); i < samples_.size(); ++i) weight += samples_[i].weight;
  if (std::exchange(author_, author) != author || weight > 0.999f) layers_.push_back(samples_.size());
}

// An event is passed when play leaves its moment; one at the very end when play reaches it.
void Pose::KeepEvents(AnimationClip& clip, double from, double to) {
  constexpr int kMostRounds = 4;  // after a stall
  double length = clip.Length(), way = to > from ? 1 : -1;
  bool rounds = clip.IsLooping() && length > 0;
  double round = rounds ? std::floor(from / length) : 0, lastRound = rounds ? std::floor(to / length) : 0;
  // With a length of 2, play from 1.5 to 4.5 touches rounds 0, 1 and 2. An event at 1 then lies at
  // 1, 3 and 5, of which only 3 is passed.
  for (int done = 0; done < kMostRounds && (lastRound - round) * way >= 0; ++done, round += way) {
    // Odd rounds run backwards. For rounds below zero the remainder is -1, which counts as odd as
    // well.
    bool mirrored = clip.wrap == WrapMode::PingPong && std::fmod(round, 2) != 0;
    for (size_t i = 0; i < clip.events.size(); ++i) {
      // Goes through the events in the order in which play meets them, given that the clip lists
      // them by time.
      size_t index = (way > 0) != mirrored ? i : clip.events.size() - 1 - i;
      double within = mirrored ? length - clip.events[index].time : clip.events[index].time;
      // Both are measured along the direction of play, so the same comparisons serve forwards and
      // backwards.
      double ahead = (round * length + within - from) * way, gone = (to - from) * way;
      bool atEnd = length > 0 && (way > 0 ? within >= length : within <= 0);
      if (atEnd && clip.wrap == WrapMode::PingPong) continue;  // the way back begins with it
      // An event exactly at `to` is left for the next frame, which starts there, so it is told
      // once. At the clip's end it is the other way round, since play that stops there never
      // leaves it.
      if (atEnd ? ahead > 0 && ahead <= gone : ahead >= 0 && ahead < gone) events_.push_back({&clip, index});
    }
  }
}

void Pose::AddSample(const Sample& sample, Transform& root, std::vector<Sum>& sums) {
  const int* slots = Bind(*sample.clip, root).slots.data();
  // Bind may have added slots, so the sums grow only after it.
  sums.resize(slots_.size());
  Between at;
  for (const AnimationTrack& track : sample.clip->Tracks()) {
    // A track in step reuses the keys found for an earlier one. This must therefore come before
    // tracks without a slot are skipped.
    if (!track.inStep) at = Locate(track.keys, sample.time);
    const int slot = *slots++;
    if (slot < 0) continue;
    // Turns are mixed number by number too; Write brings them back to length 1.
    const Lanes from = Load(&track.keys[at.from].value), value = from + (Load(&track.keys[at.to].value) - from) * at.part;
    Sum& sum = sums[size_t(slot)];
    sum.Add(value, sample.weight, track.kind);
    sum.weight += sample.weight;
  }
}

// What a layer leaves of a value's weight goes to those below it.
void Pose::LayOver(const std::vector<Sum>& below, std::vector<Sum>& sums) const {
  for (size_t i = 0; i < below.size(); ++i) {
    // A layer that gives 20 at weight 0.25 holds 5. Over a whole value of 10 it leaves 0.75 for
    // that, which makes 12.5 at weight 1. Weights above 1 leave nothing.
    const float left = std::max(1 - sums[i].weight, 0.0f);
    sums[i].Add(below[i].value, left, slots_[i].kind);
    sums[i].weight += below[i].weight * left;
  }
}

void Pose::SumUp(Transform& root, std::vector<Sum>& sums) {
  static std::vector<Sum> below;
  below.clear();
  sums.assign(slots_.size(), {});
  for (size_t i = 0; i < samples_.size(); ++i) {
    // Nothing lies below the first sample, so a layer that begins there needs no laying over.
    if (i > 0 && std::ranges::find(layers_, i) != layers_.end()) {
      LayOver(below, sums);
      below = sums;
      std::ranges::fill(sums, Sum{});
    }
    // The clip may have been destroyed since it was added.
    if (samples_[i].clip) AddSample(samples_[i], root, sums);
  }
  // The topmost layer has no successor in the loop to lay it over the others.
  LayOver(below, sums);
}

[[gnu::always_inline]] inline void Pose::Write(size_t slot, const Sum& given, Blend blend) {
  Slot& to = slots_[slot];
  // A slot that was moved last frame and has no weight now is written once more, with its rest
  // value alone. When normalised, it stays where it was left.
  const bool moved = std::exchange(to.moved, given.weight > 0), comesToRest = moved && !to.moved && blend == Blend::OverRest;
  if (!to.moved && !comesToRest) return;
  Sum sum = given;
  // The weight is above zero here, since only a blend over rest lets a slot without weight come
  // this far.
  if (blend == Blend::Normalised) sum.value /= sum.weight;
  else if (sum.weight < 1) sum.Add(Load(&restValues_[slot]), 1 - sum.weight, to.kind);
  if (to.kind == Kind::Quaternion) {
    const float square = Dot(sum.value, sum.value);
    // Turns that cancel each other out leave no direction to scale up, so the object keeps the
    // turn it has.
    if (!(square > 1e-20f)) return;
    sum.value /= std::sqrt(square);
  }
  to.Write({sum.value.x, sum.value.y, sum.value.z, sum.value.w});
}

void Pose::Apply(Transform& root, Blend blend) {
  // A wish to rest is used up only by a pose without samples; until then it waits. All sums are
  // then empty, which sends each slot still marked as moved back to rest.
  if (samples_.empty() && !std::exchange(rests_, false)) return Discard();
  // Borrowed, since a rectangle that is written may have another player write its pose.
  static std::vector<Sum> spare;
  // A pose applied from within this one finds `spare` empty and makes its own list.
  std::vector<Sum> sums = std::move(spare);
  SumUp(root, sums);
  Discard();
  // Bones from the last: children mostly follow their parent, which then need not walk down the tree to mark them as moved.
  for (size_t i = sums.size(); i-- > 0;)
    if (slots_[i].kind <= Kind::Quaternion) Write(i, sums[i], blend);
  // Relies on the order of Kind, where those up to Quaternion belong to transforms.
  for (size_t i = 0; i < sums.size(); ++i)
    if (slots_[i].kind > Kind::Quaternion) Write(i, sums[i], blend);
  spare = std::move(sums);
}

void Pose::TellEvents(Component& player) {
  // A receiver may play something else, or destroy the player.
  while (!events_.empty()) {
    Event event = events_.front();
    // Taken out before anyone hears of it, so that receivers may change the list of events.
    events_.erase(events_.begin());
    // Everything is asked anew for each component, since the last receiver may have changed it.
    for (size_t i = 0; player.Alive() && event.clip && i < player.gameObject()->Components().size(); ++i) {
      // An exception, also the one for an index that the clip no longer has, is logged, and the
      // other receivers still get their turn.
      try {
        if (auto* receiver = dynamic_cast<IAnimationEventReceiver*>(player.gameObject()->Components()[i]))
          receiver->OnAnimationEvent(event.clip->events.at(event.index));
      } catch (...) {
        Console::WriteException(std::current_exception());
      }
    }
  }
}

}  // namespace host
