#pragma once
#include "host/timeline/PlayableDirector.h"

namespace VlkGame {

// What all who hold a director do with it. Without one they do nothing, and answer 0, false or none.
class TimelineWrapper {
 public:
  host::PlayableDirector* Director() const { return director_; }
  double Duration() const { return director_ ? director_->Duration() : 0; }
  double Time() const { return director_ ? director_->Time() : 0; }
  bool IsFinish() const { return Time() >= Duration(); }
  bool IsPaused() const { return Root() && Root()->Speed() == 0; }  // by its speed
  bool Enabled() const { return director_ && director_->Enabled(); }
  void Enabled(bool enabled);
  bool PlayOnAwake() const { return director_ && director_->playOnAwake; }
  void PlayOnAwake(bool play);

  void Stop();
  void Reset();
  void Pause();
  void PauseSpeed();
  // Neither of them once it has finished.
  void Resume();
  void ResumeSpeed();
  void SetTime(double seconds);

 protected:
  bool TakeDirectorOf(host::GameObject* node);  // logs where there is none
  void PlayFromStart();

  // In the order of time, counted from 1.
  static host::TimelineClip* NthClip(host::TrackAsset& track, int index);
  static host::Marker* NthMarker(std::span<const Ref<host::TrackAsset>> tracks, int index);
  static double TimeOf(const host::TimelineClip* clip) { return clip ? clip->start : 0; }
  static double TimeOf(const host::Marker* marker) { return marker ? marker->time : 0; }

  Ref<host::PlayableDirector> director_;

 private:
  host::Playable* Root() const { return director_ ? director_->Root() : nullptr; }
  bool CanPause() const;
};

}  // namespace VlkGame
