/*
 * Plays animations on numbered tracks and turns the result into coloured, textured quads. A step
 * moves each track on and notes the events and ends it passed, then poses the figure anew from the
 * setup pose, and only then calls the handlers, so they see the new pose and may start or clear
 * tracks. Quads works from the last pose without moving anything. Entries point into the data's
 * animations, so Reset drops them before it takes other data.
 */
#include "host/skeleton/SkeletonPlayer.h"

#include "host/base/Log.h"

namespace host {
namespace {

constexpr size_t kMostTracks = 64;
// After a long pause only the last loops are told: at 100 loops passed in one step, handlers hear
// of 16 ends, not 100.
constexpr double kMostLoopsTold = 16;  // of one step

// A bone's place in the figure.
struct Frame {
  Vec2 x{1, 0}, y{0, 1}, origin{0};
  Vec2 Turned(Vec2 v) const { return x * v.x + y * v.y; }
};

}  // namespace

// time_ grows past the end and is brought back only here: at a duration of 2, a time of 5 gives 1
// in a loop and 2 otherwise.
float SkeletonEntry::AnimationTime() const {
  return float(Loops() ? std::fmod(time_, duration_) : std::min<double>(time_, duration_));
}

void SkeletonPlayer::Reset(SkeletonData* data) {
  ClearTracks();
  data_ = data;
  skin_ = data ? data->FindSkin("default") : nullptr;
  color_ = {};
  TimeScale = 1;
  SetToSetupPose();
}

SkeletonPlayer::Entry SkeletonPlayer::NewEntry(int track, const SkeletonAnimation* animation, bool loop) {
  if (!data_ || !animation) return nullptr;
  // A negative track becomes a huge number in the cast, so this one test refuses both ends.
  if (size_t(track) >= kMostTracks) throw std::out_of_range("A skeleton has no track " + std::to_string(track));
  if (size_t(track) >= tracks_.size()) tracks_.resize(size_t(track) + 1);
  auto entry = std::make_shared<SkeletonEntry>();
  entry->animation_ = animation;
  entry->duration_ = animation->duration;
  entry->loop_ = loop;
  if (tracks_[size_t(track)].current) entry->MixDuration = data_->mix;
  return entry;
}

void SkeletonPlayer::Start(Track& track, Entry entry) {
  // Calls already noted for the old entry are dropped by this mark.
  if (track.current) track.current->replaced_ = true;
  // One that never showed leaves nothing to fade from.
  if (!track.current || track.current->begun_) track.previous = std::move(track.current);
  track.current = std::move(entry);
}

SkeletonPlayer::Entry SkeletonPlayer::SetAnimation(int track, const SkeletonAnimation* animation, bool loop) {
  Entry entry = NewEntry(track, animation, loop);
  if (!entry) return nullptr;
  tracks_[size_t(track)].queued.clear();
  Start(tracks_[size_t(track)], entry);
  Tell();
  return entry;
}

SkeletonPlayer::Entry SkeletonPlayer::AddAnimation(int track, const SkeletonAnimation* animation, bool loop, float delay) {
  Entry entry = NewEntry(track, animation, loop);
  if (!entry) return nullptr;
  entry->delay_ = delay;
  tracks_[size_t(track)].queued.push_back(entry);
  Tell();
  return entry;
}

SkeletonPlayer::Entry SkeletonPlayer::Current(int track) const {
  return data_ && size_t(track) < tracks_.size() ? tracks_[size_t(track)].current : nullptr;
}

void SkeletonPlayer::ClearTrack(int track) {
  if (size_t(track) >= tracks_.size()) return;
  Track& cleared = tracks_[size_t(track)];
  if (cleared.current) cleared.current->replaced_ = true;
  cleared = {};
}

void SkeletonPlayer::ClearTracks() {
  for (int track = 0; track < std::ssize(tracks_); ++track) ClearTrack(track);
}

void SkeletonPlayer::SetToSetupPose() {
  if (data_) pose_ = data_->SetupPose();
  Tell();
}

bool SkeletonPlayer::Skin(std::string_view name) {
  const SkeletonData::Skin* skin = data_ ? data_->FindSkin(name) : nullptr;
  if (skin) {
    skin_ = skin;
    Tell();
  }
  return skin;
}

void SkeletonPlayer::Color(const host::Color& color) {
  color_ = color;
  Tell();
}

bool SkeletonPlayer::Rests() const {
  return !data_ || std::ranges::all_of(tracks_, [](const Track& track) {
    const SkeletonEntry* entry = track.current.get();
    // begun_ counts too, so that an animation without length is still posed and told once.
    const bool over = !entry || (entry->begun_ && !entry->Loops() && entry->time_ >= entry->duration_);
    return over && track.queued.empty() && !track.previous;
  });
}

void SkeletonPlayer::Advance(float seconds) {
  if (Rests()) return;
  for (Track& track : tracks_) Advance(track, std::max(0.0f, seconds * TimeScale));
  Repose();
  for (size_t i = 0; i < calls_.size(); ++i) {
    // A copy, which keeps the entry alive should a handler's own Advance empty the list.
    auto [entry, event] = calls_[i];
    if (entry->replaced_ || !data_) continue;
    try {
      if (event) entry->Event(entry.get(), event->name);
      else entry->Complete(entry.get());
    } catch (...) {
      Console::WriteException(std::current_exception());
    }
  }
  calls_.clear();
  // A handler may have put the figure into its setup pose to start the next one: that must not show for a frame.
  if (std::ranges::any_of(tracks_, [](const Track& track) { return track.current && !track.current->begun_; })) Repose();
}

void SkeletonPlayer::Advance(Track& track, float seconds) {
  if (!track.queued.empty()) {
    const SkeletonEntry* before = track.current.get();
    // A looping entry's time isn't wrapped, so this also holds from the end of its first loop on;
    // the delay runs down only from then.
    bool through = !before || (before->begun_ && before->time_ >= before->duration_);
    if (through && (track.queued[0]->delay_ -= seconds) < 0) {
      Start(track, track.queued[0]);
      track.queued.erase(track.queued.begin());
    }
  }
  SkeletonEntry* entry = track.current.get();
  if (!entry) return;
  double from = entry->time_;
  entry->time_ += seconds * std::max(0.0f, entry->TimeScale);
  // Before begun_ is set, as NoteCalls lets the first step take in what lies at time 0.
  NoteCalls(track.current, from);
  entry->begun_ = true;
  if (!track.previous) return;
  track.previous->time_ += seconds * std::max(0.0f, track.previous->TimeScale);
  if ((entry->mixed_ += seconds) >= entry->MixDuration) track.previous = nullptr;
}

// Goes through the loops touched between the two times. With a length of 1, from 0.9 to 2.1 and an
// event at 0.2, it notes the end of loop 0, the event at 1.2 and the end of loop 1; 2.2 is still
// to come. Without loops there is one round, and the end is told when the time reaches the length.
void SkeletonPlayer::NoteCalls(const Entry& entry, double from) {
  double length = entry->duration_, to = entry->time_;
  double last = entry->Loops() ? std::floor(to / length) : 0;
  double first = entry->Loops() ? std::max(std::floor(from / length), last - kMostLoopsTold) : 0;
  auto passed = [&](double time) { return (time > from || !entry->begun_) && time <= to; };
  for (int step = 0; step <= last - first; ++step) {
    double start = (first + step) * length;
    for (const auto& event : entry->animation_->events)
      if (passed(start + event.time)) calls_.push_back({entry, &event});
    if (entry->Loops() ? first + step < last : passed(length)) calls_.push_back({entry, nullptr});
  }
}

void SkeletonPlayer::Repose() {
  if (!data_) return;
  pose_ = data_->SetupPose();
  for (const Track& track : tracks_) {
    if (!track.current) continue;
    // Both sides start from the tracks below, so values that neither animation has stay as they
    // were. At 0.025 of a fade of 0.1 the old one still weighs 0.75.
    bool fades = track.previous && track.current->mixed_ < track.current->MixDuration;
    if (fades) {
      fading_ = pose_;
      fading_.Apply(track.previous->Animation(), track.previous->AnimationTime());
    }
    pose_.Apply(track.current->Animation(), track.current->AnimationTime());
    if (fades) pose_.Mix(fading_, 1 - track.current->mixed_ / track.current->MixDuration);
  }
  Tell();
}

const std::vector<SkeletonPlayer::Quad>& SkeletonPlayer::Quads(const host::Color& tint) const {
  static std::vector<Quad> quads;
  static std::vector<Frame> frames;
  quads.clear();
  frames.clear();
  const SkeletonData* data = data_;
  if (!data) return quads;

  const Vec4* value = pose_.values.data();
  for (const SkeletonData::Bone& bone : data->bones) {
    // A parent comes before its children, so its frame is there already. A root turned by 90
    // degrees has its y at (-1, 0), so a child at (0, 20) lands 20 to the left.
    Frame parent = bone.parentIndex < 0 ? Frame() : frames[size_t(bone.parentIndex)];
    float turn = glm::radians(value[1].x);
    Vec2 x = turn == 0 ? Vec2(1, 0) : Vec2(std::cos(turn), std::sin(turn));
    frames.push_back({parent.Turned(x * value[2].x), parent.Turned(Vec2(-x.y, x.x) * value[2].y),
                      parent.origin + parent.Turned(Vec2(value[0]))});
    value += 3;
  }
  Vec4 all = color_.Vector() * tint.Vector();
  for (size_t slot = 0; slot < data->slots.size(); ++slot) {
    int index = pose_.pictures[slot];
    const SkeletonData::Picture* picture = index < 0 ? nullptr : skin_->byIndex[size_t(index)];
    // value has moved past three entries a bone and now stands at the first slot's colour.
    Vec4 color = value[slot] * all;
    if (!picture || color.a <= 0) continue;
    const Frame& frame = frames[data->slots[slot].boneIndex];
    Vec2 right = frame.x * (picture->size.x / 2), up = frame.y * (picture->size.y / 2), at = frame.origin;
    quads.push_back({{at - right - up, at - right + up, at + right + up, at + right - up},
                     picture->uvMin,
                     picture->uvMax,
                     ToColor32({color.r, color.g, color.b, color.a})});
  }
  return quads;
}

}  // namespace host
