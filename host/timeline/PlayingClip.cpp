/*
 * Works out for one clip how much it weighs in its track's mixer and at which time its playable
 * stands. The constructor compares the clip with the others of the track once and keeps the
 * results, so later changes to the clip's times don't reach it. Show then calls Change only while
 * the clip is active or has just ceased to be. The clip's playable must already be an input of the
 * mixer.
 */
#include "host/timeline/PlayingClip.h"

#include <algorithm>
#include <cmath>

namespace host {
namespace {

using Extrapolation = TimelineClip::Extrapolation;

// One that rises and one that falls over the same span come to 1.
double Rise(double passed, double span) {
  // Without a span the weight is 1 at once. A quarter of the way gives 0.15625 and three quarters
  // 0.84375.
  double part = span > 0 ? std::clamp(passed / span, 0.0, 1.0) : 1;
  return part * part * (3 - 2 * part);
}

// Rounding down makes times before 0 come out in range too: -1 in a length of 3 is 2.
double Repeat(double time, double length) { return length > 0 ? time - std::floor(time / length) * length : 0; }

}  // namespace

PlayingClip::PlayingClip(const TrackAsset& track, int index, Playable& mixer)
    : index_(index), mixer_(&mixer), node_(mixer.Input(index)) {
  const TimelineClip& clip = track.clips[size_t(index)];
  unsigned caps = clip.asset->Caps();
  from_ = start_ = clip.start;
  until_ = clip.End();
  duration_ = clip.duration;
  pre_ = clip.pre;
  post_ = clip.post;
  stays_ = clip.asset->Stays();
  if (caps & kClipIn) clipIn_ = clip.clipIn;
  if (caps & kSpeedMultiplier) timeScale_ = clip.timeScale;
  if (caps & kLooping && std::isfinite(clip.asset->Duration())) round_ = clip.asset->Duration();

  const TimelineClip* before = nullptr;
  double blendIn = 0, blendOut = 0;
  // Every clip is looked at, since the track needn't be sorted. One that lies wholly inside
  // another, or starts with it, makes no blend.
  for (const TimelineClip& other : track.clips) {
    if (other.start < clip.start) {
      if (!before || other.End() > before->End()) before = &other;
      if (other.End() <= clip.End()) blendIn = std::max(blendIn, other.End() - clip.start);
    } else if (other.start > clip.start && other.End() >= clip.End()) {
      next_ = std::min(next_, other.start);
      blendOut = std::max(blendOut, clip.End() - other.start);
    }
  }
  if (caps & kBlending) {
    mixIn_ = blendIn > 0 ? blendIn : clip.easeIn;
    mixOut_ = blendOut > 0 ? blendOut : clip.easeOut;
  }
  if (caps & kExtrapolation) {
    // A gap belongs to the clip before it, where that wants it.
    if (post_ != Extrapolation::None) until_ = std::max(until_, next_);
    // With no clip before it the gap begins at 0.
    if (pre_ != Extrapolation::None && (!before || before->post == Extrapolation::None))
      from_ = std::min(from_, before ? before->End() : 0);
  }
  if (node_) node_->Pause();
}

double PlayingClip::LocalTime(double time) const {
  double local = time - start_;
  if (local < 0 || local >= duration_) {
    switch (local < 0 ? pre_ : post_) {
      case Extrapolation::Loop: local = Repeat(local, duration_); break;
      // 4 in a length of 3 gives 3 - |4 - 3| = 2.
      case Extrapolation::PingPong: local = duration_ - std::abs(Repeat(local, 2 * duration_) - duration_); break;
      case Extrapolation::Continue: break;
      default: local = std::clamp(local, 0.0, duration_);
    }
  }
  local = clipIn_ + local * timeScale_;
  // Exactly at its length the content shows its end, not its start again: of 2, 2 stays and 2.5
  // becomes 0.5.
  return round_ > 0 && local > round_ ? Repeat(local, round_) : local;
}

void PlayingClip::Change(double time, bool active) {
  bool entered = !std::exchange(active_, active);
  if (!mixer_ || !node_) return;
  mixer_->InputWeight(index_, active ? float(Rise(time - start_, mixIn_) * Rise(start_ + duration_ - time, mixOut_)) : 0);
  if (!active) return node_->Pause();
  node_->Play();
  // What lies between its start and this frame has happened, unless a jump has led into its middle.
  constexpr double kLongestFrame = 0.25;
  double local = LocalTime(time);
  // A clip from 0.3 entered at 0.5 is driven from clipIn; one entered 0.5 after its start begins
  // and ends at the same time, so nothing in between is passed over.
  node_->Drive(!entered ? node_->Time() : time - start_ <= kLongestFrame ? std::min(clipIn_, local) : local, local);
}

}  // namespace host
