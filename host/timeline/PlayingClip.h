#pragma once
// A clip as a graph plays it: when it counts, how much, and at which time of its own. Used inside host/timeline alone.
#include "host/animation/Playable.h"
#include "host/timeline/TrackAsset.h"

namespace host {

class PlayingClip {
 public:
  // The input of that index is the clip's playable.
  PlayingClip(const TrackAsset& track, int index, Playable& mixer);

  // At `time`, after `before`.
  void Show(double before, double time) {
    const bool ends = stays_ && before < until_ && until_ <= time && time < next_;
    const bool active = ends || (time >= from_ && time < until_);
    if (active || active_) Change(ends ? std::nextafter(until_, from_) : time, active);
  }

 private:
  void Change(double time, bool active);
  double LocalTime(double time) const;

  double from_, until_;                                    // with the gaps that it fills
  double next_ = std::numeric_limits<double>::infinity();  // when the clip after it starts
  bool active_ = false, stays_;
  int index_;
  double start_, duration_, clipIn_ = 0, timeScale_ = 1, mixIn_ = 0, mixOut_ = 0, round_ = 0;
  TimelineClip::Extrapolation pre_, post_;
  Ref<Playable> mixer_, node_;
};

}  // namespace host
