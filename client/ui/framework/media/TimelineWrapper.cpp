/*
 * Puts null checks around a timeline director for derived classes: TakeDirectorOf fetches it from
 * a node, and the playback calls then pass through to it. Pausing works on two levels, the
 * director itself or the speed of its root playable, and each has its own way to resume. Clips and
 * markers are found by their place in time.
 */
#include "ui/framework/media/TimelineWrapper.h"

#include <algorithm>

#include "host/base/Log.h"
#include "host/objects/GameObject.h"

namespace VlkGame {
namespace {

// Sorts the collected pointers, not the track, by the member that time points to. Index 1 is the
// earliest; 0, negatives and numbers past the end give null. Entries with equal times keep the
// order they were collected in.
template <class T>
T* Nth(std::vector<T*>& all, double T::* time, int index) {
  if (index < 1 || size_t(index) > all.size()) return nullptr;
  std::ranges::stable_sort(all, {}, time);
  return all[size_t(index) - 1];
}

}  // namespace

bool TimelineWrapper::TakeDirectorOf(host::GameObject* node) {
  director_ = node ? node->GetComponent<host::PlayableDirector>() : nullptr;
  if (!director_) host::Console::Write(host::LogType::Error, "[SimpleGameTimeline.Init] director is null");
  return bool(director_);
}

void TimelineWrapper::Enabled(bool enabled) {
  if (director_) director_->Enabled(enabled);
}

void TimelineWrapper::PlayOnAwake(bool play) {
  if (director_) director_->playOnAwake = play;
}

void TimelineWrapper::PlayFromStart() {
  // Rewinds first, so a timeline stopped or paused midway starts over.
  Reset();
  if (director_) director_->Play();
}

void TimelineWrapper::Stop() {
  if (director_) director_->Stop();
}

void TimelineWrapper::Reset() {
  Stop();
  SetTime(0);
}

bool TimelineWrapper::CanPause() const {
  if (!director_) host::Console::Write(host::LogType::Error, "[GameTimeline.Pause] director is null");
  return bool(director_);
}

void TimelineWrapper::Pause() {
  if (CanPause()) director_->Pause();
}

void TimelineWrapper::PauseSpeed() {
  if (CanPause() && Root()) Root()->Speed(0);
}

void TimelineWrapper::Resume() {
  if (director_ && !IsFinish()) director_->Resume();
}

// With no director, time and duration are both 0, which counts as finished.
void TimelineWrapper::ResumeSpeed() {
  if (!IsFinish() && Root()) Root()->Speed(1);
}

void TimelineWrapper::SetTime(double seconds) {
  if (director_) director_->Time(seconds);
}

host::TimelineClip* TimelineWrapper::NthClip(host::TrackAsset& track, int index) {
  std::vector<host::TimelineClip*> all;
  for (host::TimelineClip& clip : track.clips) all.push_back(&clip);
  return Nth(all, &host::TimelineClip::start, index);
}

host::Marker* TimelineWrapper::NthMarker(std::span<const Ref<host::TrackAsset>> tracks, int index) {
  std::vector<host::Marker*> all;
  // Markers of all tracks go into one list, so the index counts across tracks.
  for (host::TrackAsset* track : tracks)
    if (track)
      for (host::Marker& marker : track->markers) all.push_back(&marker);
  return Nth(all, &host::Marker::time, index);
}

}  // namespace VlkGame
