#pragma once
// One figure of a SkeletonData: its skin and colour, and numbered tracks that play animations, the higher over the lower.
// Without data, or for an animation that is none, everything does nothing.
//
//   player.SetAnimation(0, data->FindAnimation("open"), false)->Complete += {this, &Chest::Opened};
#include <memory>
#include <vector>

#include "host/base/Action.h"
#include "host/skeleton/SkeletonData.h"

namespace host {

// One playing of an animation. Its handlers run after the figure was posed, and may start another or destroy the object.
class SkeletonEntry {
 public:
  const SkeletonAnimation& Animation() const { return *animation_; }
  bool Loop() const { return loop_; }
  // In seconds of the animation.
  float AnimationStart() const { return 0; }
  float AnimationEnd() const { return duration_; }
  float AnimationTime() const;

  float TimeScale = 1;
  float MixDuration = 0;  // it fades in for so long, where it follows another
  // At its end, or at that of each loop; not once it was replaced.
  Action<SkeletonEntry*> Complete;
  Action<SkeletonEntry*, const std::string&> Event;

 private:
  friend class SkeletonPlayer;
  bool Loops() const { return loop_ && duration_ > 0; }

  const SkeletonAnimation* animation_ = nullptr;
  float duration_ = 0, delay_ = 0, mixed_ = 0;
  double time_ = 0;
  bool loop_ = false, begun_ = false, replaced_ = false;
};

class SkeletonPlayer {
 public:
  using Entry = std::shared_ptr<SkeletonEntry>;
  // From the lower left, clockwise.
  struct Quad {
    Vec2 corners[4], uvMin, uvMax;
    Color32 color;
  };

  // Starts anew: setup pose, the default skin, nothing playing.
  void Reset(SkeletonData* data);
  SkeletonData* Data() const { return data_; }

  // In place of all that plays and waits on the track.
  Entry SetAnimation(int track, const SkeletonAnimation* animation, bool loop);
  // `delay` seconds after the one before it has ended, or has ended its first loop.
  Entry AddAnimation(int track, const SkeletonAnimation* animation, bool loop, float delay);
  Entry Current(int track) const;
  // The figure stays as it is.
  void ClearTrack(int track);
  void ClearTracks();
  void SetToSetupPose();

  // False, and no change, where there is no such skin.
  bool Skin(std::string_view name);
  std::string_view Skin() const { return data_ ? std::string_view(skin_->name) : ""; }
  const host::Color& Color() const { return color_; }
  void Color(const host::Color& color);
  float TimeScale = 1;

  // Moves on, poses the figure, and calls the handlers.
  void Advance(float seconds);
  // Nothing would move.
  bool Rests() const;
  const SkeletonPose& Pose() const { return pose_; }
  // What shows, from back to front. It lasts until the next call, on whichever player.
  const std::vector<Quad>& Quads(const host::Color& tint = {}) const;

  // For its owner: it looks different, or has something new to play.
  Func<void> Changed;

 private:
  struct Track {
    Entry current, previous;  // that one fades out
    std::vector<Entry> queued;
  };
  struct Call {
    Entry entry;
    const SkeletonAnimation::Event* event;  // none: complete
  };

  Entry NewEntry(int track, const SkeletonAnimation* animation, bool loop);
  void Start(Track& track, Entry entry);
  void Advance(Track& track, float seconds);
  void NoteCalls(const Entry& entry, double from);
  void Repose();
  void Tell() const {
    if (Changed) Changed();
  }

  Ref<SkeletonData> data_;
  const SkeletonData::Skin* skin_ = nullptr;
  host::Color color_;
  SkeletonPose pose_, fading_;
  std::vector<Track> tracks_;
  std::vector<Call> calls_;
};

}  // namespace host
