#pragma once
// Tracks that steer the timeline which they are part of.
#include "audio/timeline/TimelineEventMgr.h"
#include "audio/timeline/tracks/CustomTrack.h"

namespace TimelineExt {

enum class TimeMachineAction : int32_t { Pause, Resume, Marker, JumpToTime, JumpToMarker, ChangeSpeed };

// Jumps act once, whether their condition is met or not, unless they loop. The others act in each frame of their clip.
class TimeMachineBehaviour : public FirstSightBehaviour {
 public:
  TimeMachineAction actionType = TimeMachineAction::Marker;
  TimelineCondition condition = TimelineCondition::Always;
  std::string markerLabel, targetMarker;
  float targetTime = 0;
  double targetSpeed = 0;
  int32_t conditionParam = 0;
  bool isExecuted = false, isLoop = false;

  bool ConditionMet() const;
  void Fields(FieldList& f);
};

class TimeMachineClip : public CustomClip<TimeMachineBehaviour, host::kAllCaps> {
  DESCRIBE(TimeMachineClip, host::PlayableAsset)

 public:
  // Of the graph that was built last, or of that director's; none where that has ended.
  TimeMachineBehaviour* Playable() const { return live_.empty() ? nullptr : live_.back().get(); }
  TimeMachineBehaviour* Playable(const PlayableDirector& director) const;
  host::Playable* CreatePlayable(host::PlayableGraph& graph, PlayableDirector& director) override;

 private:
  std::vector<Ref<TimeMachineBehaviour>> live_;
};

class TimeMachineMixerBehaviour : public TrackMixer<TimeMachineBehaviour> {
 public:
  using Markers = std::map<std::string, double, std::less<>>;
  std::shared_ptr<Markers> markerClips = std::make_shared<Markers>();

 private:
  void ProcessFrame(const FrameData&, host::Object*) override;
  void Act(TimeMachineBehaviour& clip);
};

class TimeMachineTrack : public CustomTrack<TimeMachineClip, TimeMachineMixerBehaviour> {
  DESCRIBE(TimeMachineTrack, host::TrackAsset)

 public:
  Ref<TimeMachineMixerBehaviour> b;  // that was built last

  // The first of a label counts.
  static void AddMarker(const std::string& label, TimeMachineMixerBehaviour* mixer, double time);
  double GetMarkerTime(std::string_view label) const;  // in the last play; -1 where there is none

 private:
  void Begin(TimeMachineMixerBehaviour& mixer) override {
    b = &mixer;
    markers_ = mixer.markerClips;
  }
  void Prepare(TimelineClip& clip, TimeMachineClip& asset, TimeMachineMixerBehaviour& mixer) override;

  std::shared_ptr<TimeMachineMixerBehaviour::Markers> markers_;
};

struct TimeMachineUtil {
  // For the rest of this play the clip lets the timeline go on. Name the director where several may play the same asset.
  static void ResumeTimeMachine(const TimelineClip* clip, const PlayableDirector* director = nullptr);
};

class LoopControlBehaviour : public FirstSightBehaviour {
 public:
  double startTime = 0, endTime = 0;  // the clip's
  void Fields(FieldList& f) { f("isInit", isInit); }
};

class LoopControlClip : public CustomClip<LoopControlBehaviour, host::kAllCaps> {
  DESCRIBE(LoopControlClip, host::PlayableAsset)
};

// Once a clip was entered, nothing gets past its end until the timeline stops.
class LoopControlMixerBehaviour : public TrackMixer<LoopControlBehaviour> {
  void OnGraphStart() override { _isLooping = false; }
  void ProcessFrame(const FrameData&, host::Object*) override;
  void OnGraphStop() override { _isLooping = false; }

  double _startTime = 0, _endTime = 0;
  bool _isLooping = false;
};

class LoopControlTrack : public CustomTrack<LoopControlClip, LoopControlMixerBehaviour> {
  DESCRIBE(LoopControlTrack, host::TrackAsset)
  void Prepare(TimelineClip& clip, LoopControlClip& asset, LoopControlMixerBehaviour&) override;
};

class MotionControlBehaviour : public FirstSightBehaviour {
 public:
  float speed = 0;
  double endTime = 0;  // the clip's
  void Fields(FieldList& f) {
    f("speed", speed);
    f("isInit", isInit);
  }
};

class MotionControlClip : public CustomClip<MotionControlBehaviour, host::kAllCaps> {
  DESCRIBE(MotionControlClip, host::PlayableAsset)
};

// Slow motion, of the whole game. Where several overlap, the last to end gives the game its own speed back.
class MotionControlMixerBehaviour : public TrackMixer<MotionControlBehaviour> {
  void ProcessFrame(const FrameData&, host::Object*) override;
  void OnGraphStop() override;

  static inline int running_ = 0;
  static inline float _formerTimeScale = 1;
  bool _isRunning = false;
};

class MotionControlTrack : public CustomTrack<MotionControlClip, MotionControlMixerBehaviour> {
  DESCRIBE(MotionControlTrack, host::TrackAsset)
  void Prepare(TimelineClip& clip, MotionControlClip& asset, MotionControlMixerBehaviour&) override;
};

}  // namespace TimelineExt
