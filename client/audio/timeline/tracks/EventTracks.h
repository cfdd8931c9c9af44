/*
 * Both kinds share one mixer template and differ in their behaviour, whose Raise is picked at
 * compile time, as it is not virtual. In each frame the mixer compares a clip's weight with its
 * isExecuted flag and raises the event in the frame where the clip becomes active. The global call
 * comes before the one to the listener on the director's object.
 */
#pragma once
// Tracks that call the game's code by a key: first everybody's, then that of their own director.
#include "audio/timeline/TimelineEventMgr.h"
#include "audio/timeline/tracks/CustomTrack.h"
#include "host/objects/GameObject.h"

namespace TimelineExt {

class EventBehaviour : public EdgeBehaviour {
 public:
  std::string EventKey;
  bool isRepeat = true;  // at each entry; otherwise once a play

  void Raise() const { TimelineEventMgr::InovkeEvent(EventKey, false); }
  void Fields(FieldList& f) {
    f("EventKey", EventKey);
    f("isRepeat", isRepeat);
    EdgeBehaviour::Fields(f);
  }
};

class TimelineEventBehaviour : public EventBehaviour {
 public:
  ETimelineEventType EventType = ETimelineEventType::Interaction;

  void Raise() const { TimelineEventMgr::InovkeTimelineEvent(EventType, EventKey); }
  void Fields(FieldList& f) {
    f("EventType", EventType);
    EventBehaviour::Fields(f);
  }
};

template <class Behaviour>
class KeyedEventMixer : public TrackMixer<Behaviour> {
  void OnGraphStart() override {
    listener_ = this->m_Director->gameObject()->template GetOrAddComponent<TimelineEventTriggerListener>();
  }

  void ProcessFrame(const FrameData&, host::Object*) override {
    // Looks again where there is no listener, whether it was not found yet or has gone since.
    if (!listener_) OnGraphStart();
    this->ForClips([&](int i, Behaviour& clip) {
      // Resets the flag before Enters tests it. For a clip that is off, on, on, off, on, a
      // repeating event is raised twice; otherwise the flag stays set and it is raised once.
      if (clip.isRepeat) clip.Leaves(this->IsActive(i));
      if (!clip.Enters(this->IsActive(i))) return;
      clip.Raise();
      // Tested again, because the code called by Raise may have removed the listener.
      if (listener_) listener_->InovkeEvent(clip.EventKey, false);
    });
  }

  Ref<TimelineEventTriggerListener> listener_;
};

template <class Clip, class Mixer>
class KeyedEventTrack : public CustomTrack<Clip, Mixer> {
  void Prepare(TimelineClip& clip, Clip& asset, Mixer&) override { clip.displayName = asset.Template.EventKey; }
};

class EventMixerBehaviour : public KeyedEventMixer<EventBehaviour> {};
class EventClip : public CustomClip<EventBehaviour, host::kAllCaps> {
  DESCRIBE(EventClip, host::PlayableAsset)
};
class EventTrack : public KeyedEventTrack<EventClip, EventMixerBehaviour> {
  DESCRIBE(EventTrack, host::TrackAsset)
};

class TimelineEventMixerBehaviour : public KeyedEventMixer<TimelineEventBehaviour> {};
class TimelineEventClip : public CustomClip<TimelineEventBehaviour, host::kAllCaps> {
  DESCRIBE(TimelineEventClip, host::PlayableAsset)
};
class TimelineEventTrack : public KeyedEventTrack<TimelineEventClip, TimelineEventMixerBehaviour> {
  DESCRIBE(TimelineEventTrack, host::TrackAsset)
};

}  // namespace TimelineExt
