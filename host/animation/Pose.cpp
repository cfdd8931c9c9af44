#include "host/animation/Pose.h"

#include <algorithm>

#include "host/base/Log.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/Graphic.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/SpriteRenderer.h"
#include "host/objects/GameObject.h"

namespace host {

using Kind = AnimationTrack::Kind;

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

[[gnu::always_inline]] inline void Pose::Slot::Write(const Vec4& value) const {
  Component* to = target.get();
  if (!to) return;
  auto paint = [&](auto* thing) {
    Color color = thing->Color();
    thing->Color(kind == Kind::Alpha ? Color{color.r, color.g, color.b, value.x} : Color{value.x, value.y, value.z, value.w});
  };
  if (kind == Kind::Quaternion) {
    float square = glm::dot(value, value);
    if (!(square > 1e-20f)) return;
    Vec4 unit = value * (1 / std::sqrt(square));
    static_cast<Transform*>(to)->LocalRotation({unit.w, unit.x, unit.y, unit.z});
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

// -1 where the object or its component is missing: that track is left out.
int Pose::SlotOf(const AnimationTrack& track, Transform& root) {
  Transform* place = root.Find(track.path);
  if (!place || (track.kind == Kind::AnchoredPosition && !place->rectTransform())) return -1;
  Slot slot{.kind = track.kind, .target = place};
  if (track.kind == Kind::Alpha || track.kind == Kind::Color) {
    if (auto* group = track.kind == Kind::Alpha ? place->GetComponent<CanvasGroup>() : nullptr)
      slot.target = group, slot.holder = Slot::Holder::Group;
    else if (auto* graphic = place->GetComponent<Graphic>()) slot.target = graphic, slot.holder = Slot::Holder::Graphic;
    else if (auto* sprite = place->GetComponent<SpriteRenderer>()) slot.target = sprite, slot.holder = Slot::Holder::Sprite;
    else return -1;
  }
  auto known = std::ranges::find_if(slots_, [&](const Slot& one) { return one.kind == slot.kind && one.target.Same(slot.target); });
  if (known != slots_.end()) return int(known - slots_.begin());
  slot.rest = slot.Read();
  slots_.push_back(slot);
  return int(slots_.size()) - 1;
}

const Pose::Binding& Pose::Bind(AnimationClip& clip, Transform& root) {
  for (const Binding& known : bindings_)
    if (known.clip.get() == &clip && known.tracks == clip.Tracks().size()) return known;
  std::erase_if(bindings_, [&](const Binding& old) { return !old.clip || old.clip.get() == &clip; });
  Binding& binding = bindings_.emplace_back(Binding{&clip, clip.Tracks().size()});
  for (const AnimationTrack& track : clip.Tracks()) {
    int slot = SlotOf(track, root);
    if (slot < 0) continue;
    auto last = uint32_t(track.keys.size() - 1);
    float end = track.keys.back().time;
    binding.channels.push_back(
        {track.keys.data(), last, uint32_t(slot), end > 1e-6f ? float(last) / end : 0, track.kind == Kind::Quaternion});
  }
  return binding;
}

void Pose::Add(AnimationClip& clip, double from, double to, float weight) {
  if (!(weight > 0)) return;
  samples_.push_back({&clip, clip.Wrapped(to), weight});
  if (!clip.events.empty() && from != to) KeepEvents(clip, from, to);
}

// An event is passed when play leaves its moment; one at the very end when play reaches it.
void Pose::KeepEvents(AnimationClip& clip, double from, double to) {
  constexpr int kMostRounds = 4;  // after a stall
  double length = clip.Length(), way = to > from ? 1 : -1;
  bool rounds = clip.IsLooping() && length > 0;
  double round = rounds ? std::floor(from / length) : 0, lastRound = rounds ? std::floor(to / length) : 0;
  for (int done = 0; done < kMostRounds && (lastRound - round) * way >= 0; ++done, round += way) {
    bool mirrored = clip.wrap == WrapMode::PingPong && std::fmod(round, 2) != 0;
    for (size_t i = 0; i < clip.events.size(); ++i) {
      size_t index = (way > 0) != mirrored ? i : clip.events.size() - 1 - i;
      double within = mirrored ? length - clip.events[index].time : clip.events[index].time;
      double ahead = (round * length + within - from) * way, gone = (to - from) * way;
      bool atEnd = length > 0 && (way > 0 ? within >= length : within <= 0);
      if (atEnd && clip.wrap == WrapMode::PingPong) continue;  // the way back begins with it
      if (atEnd ? ahead > 0 && ahead <= gone : ahead >= 0 && ahead < gone) events_.push_back({&clip, index});
    }
  }
}

void Pose::Apply(Transform& root, Blend blend) {
  if (samples_.empty()) return;
  for (const auto& [clip, time, weight] : samples_) {
    if (!clip) continue;
    for (const Channel& channel : Bind(*clip, root).channels) {
      // Keys mostly lie evenly: the guess is the right one.
      const AnimationTrack::Key *first = channel.keys, *last = first + channel.last;
      const AnimationTrack::Key* key = first + int(std::min(time * channel.keysPerSecond, float(channel.last)));
      while (key != first && key->time > time) --key;
      while (key != last && key[1].time <= time) ++key;
      Vec4 value = key->value;
      if (key != last && time > key->time) value += (key[1].value - value) * ((time - key->time) / (key[1].time - key->time));
      Slot& slot = slots_[channel.slot];
      slot.sum += value * (channel.turns && glm::dot(slot.sum, value) < 0 ? -weight : weight);
      slot.weight += weight;
    }
  }
  samples_.clear();
  for (Slot& slot : slots_) {
    if (slot.weight > 0 || (slot.moved && blend == Blend::OverRest)) {
      Vec4 value = slot.sum;
      if (blend == Blend::Normalised) value /= slot.weight;
      else if (slot.weight < 1)
        value += slot.rest * (slot.kind == Kind::Quaternion && glm::dot(value, slot.rest) < 0 ? slot.weight - 1 : 1 - slot.weight);
      slot.Write(value);
    }
    slot.moved = slot.weight > 0;
    slot.sum = Vec4(0), slot.weight = 0;
  }
}

void Pose::TellEvents(Component& player) {
  // A receiver may play something else, or destroy the player.
  while (!events_.empty()) {
    Event event = events_.front();
    events_.erase(events_.begin());
    for (size_t i = 0; player.Alive() && event.clip && i < player.gameObject()->Components().size(); ++i) {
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
