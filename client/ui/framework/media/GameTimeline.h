/*
 * Gives a UI control the whole interface of a timeline wrapper, so that screens needn't know the
 * director component. OnInit binds the wrapper to the control's node and Dispose releases it; the
 * calls in between go straight through. The control keeps no state besides the wrapper.
 */
#pragma once
#include "ui/framework/GameUIComponent.h"
#include "ui/framework/media/SimpleGameTimeline.h"

namespace VlkGame {

// A control that hands everything on to the wrapper of its node's director.
template <class Wrapper>
class TimelineControl : public GameUIComponent {
 public:
  using TrackName = std::string_view;

  // The result of Init is dropped, so a node without a director still makes a control. With
  // SimpleGameTimeline its track lookups then find nothing.
  void OnInit() override {
    GameUIComponent::OnInit();
    timeline_.Init(gameObject);
  }
  using GameUIComponent::Dispose;
  // Overriding one Dispose would hide the base's other overloads, hence the using line above.
  void Dispose() override {
    GameUIComponent::Dispose();
    timeline_.Dispose();
  }

  host::PlayableDirector* Director() const { return timeline_.Director(); }
  double Duration() const { return timeline_.Duration(); }
  double Time() const { return timeline_.Time(); }
  bool IsFinish() const { return timeline_.IsFinish(); }
  bool IsPaused() const { return timeline_.IsPaused(); }
  bool Enabled() const { return timeline_.Enabled(); }
  void Enabled(bool enabled) { timeline_.Enabled(enabled); }
  bool PlayOnAwake() const { return timeline_.PlayOnAwake(); }
  void PlayOnAwake(bool play) { timeline_.PlayOnAwake(play); }

  void Play() { timeline_.Play(); }
  void Stop() { timeline_.Stop(); }
  void Reset() { timeline_.Reset(); }
  void Pause() { timeline_.Pause(); }
  void Resume() { timeline_.Resume(); }
  void PauseSpeed() { timeline_.PauseSpeed(); }
  void ResumeSpeed() { timeline_.ResumeSpeed(); }
  void SetTime(double seconds) { timeline_.SetTime(seconds); }

  host::TrackAsset* GetTrack(TrackName track) const { return timeline_.GetTrack(track); }
  host::Marker* GetMarker(TrackName track, int index) const { return timeline_.GetMarker(track, index); }
  host::TimelineClip* GetClip(TrackName track, int index) const { return timeline_.GetClip(track, index); }
  double GetTimeByMarker(TrackName track, int index) const { return timeline_.GetTimeByMarker(track, index); }
  double GetTimeByClip(TrackName track, int index) const { return timeline_.GetTimeByClip(track, index); }
  // A marker or clip that isn't there has time 0, so a wrong name or index asks for time 0 instead
  // of leaving the time as it is.
  void SetTimeToMarker(TrackName track, int index) { timeline_.SetTimeToMarker(track, index); }
  void SetTimeToClip(TrackName track, int index) { timeline_.SetTimeToClip(track, index); }
  void SetTrackBinding(TrackName track, host::Object* object) { timeline_.SetTrackBinding(track, object); }
  host::GameObject* GetTrackBinding(TrackName track) const { return timeline_.GetTrackBinding(track); }

 protected:
  // The plain forwarders are instantiated when called, so another wrapper needs Init and Dispose,
  // but the rest only as far as it is used.
  Wrapper timeline_;
};

class GameTimeline : public TimelineControl<SimpleGameTimeline> {};

}  // namespace VlkGame
