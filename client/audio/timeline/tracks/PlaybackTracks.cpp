/*
 * Pauses, jumps, loops and slows playback from within the timeline. While a graph is built, the
 * Prepare methods copy clip times into the templates, collect markers and set the names on
 * display. In each frame the mixers then act on the active clips: through the root's speed, the
 * director's time or the global clock. Markers belong to one mixer, while the count and the saved
 * speed of slow motion are shared by all its mixers.
 */
#include "audio/timeline/tracks/PlaybackTracks.h"

#include "host/base/Clock.h"
#include "host/base/Format.h"

using host::Clock;

namespace TimelineExt {

REGISTER(TimeMachineClip);
REGISTER(TimeMachineTrack);
REGISTER(LoopControlClip);
REGISTER(LoopControlTrack);
REGISTER(MotionControlClip);
REGISTER(MotionControlTrack);

bool TimeMachineBehaviour::ConditionMet() const {
  if (condition == TimelineCondition::Always) return true;
  // Always and Never are settled here; other conditions are asked of the manager with their
  // parameter.
  return condition != TimelineCondition::Never && TimelineConditionMgr::IsMetCondition(condition, conditionParam);
}

void TimeMachineBehaviour::Fields(FieldList& f) {
  f("actionType", actionType);
  f("condition", condition);
  f("markerLabel", markerLabel);
  f("targetMarker", targetMarker);
  f("targetTime", targetTime);
  f("targetSpeed", targetSpeed);
  f("conditionParam", conditionParam);
  f("isExecuted", isExecuted);
  f("isLoop", isLoop);
  f("isInit", isInit);
}

TimeMachineBehaviour* TimeMachineClip::Playable(const PlayableDirector& director) const {
  for (TimeMachineBehaviour* one : live_)
    if (one && one->Graph() == director.Graph()) return one;
  return nullptr;
}

host::Playable* TimeMachineClip::CreatePlayable(host::PlayableGraph& graph, PlayableDirector&) {
  // Drops ended playables first, or the list would grow with each play of the asset.
  std::erase_if(live_, [](const auto& one) { return !one; });
  return live_.emplace_back(graph.Create<TimeMachineBehaviour>(Template));
}

void TimeMachineMixerBehaviour::ProcessFrame(const FrameData&, host::Object*) {
  ForClips([&](int i, TimeMachineBehaviour& clip) {
    if (IsActive(i) && !clip.isExecuted) Act(clip);
  });
}

void TimeMachineMixerBehaviour::Act(TimeMachineBehaviour& clip) {
  bool met = clip.ConditionMet();
  host::Playable& root = *m_Director->Root();
  switch (clip.actionType) {
    // Set both ways in each frame, so a paused timeline goes on by itself once the condition no
    // longer holds.
    case TimeMachineAction::Pause: root.Speed(met ? 0 : 1); break;
    case TimeMachineAction::Resume:
      if (met) root.Speed(1);
      break;
    case TimeMachineAction::JumpToTime:
      if (met) m_Director->Time(clip.targetTime);
      clip.isExecuted = !clip.isLoop;
      break;
    case TimeMachineAction::JumpToMarker:
      // A label that no clip has marked leaves the time as it is.
      if (auto marker = markerClips->find(clip.targetMarker); met && marker != markerClips->end()) m_Director->Time(marker->second);
      clip.isExecuted = !clip.isLoop;
      break;
    case TimeMachineAction::ChangeSpeed: root.Speed(clip.targetSpeed); break;
    default: break;
  }
}

void TimeMachineTrack::AddMarker(const std::string& label, TimeMachineMixerBehaviour* mixer, double time) {
  // Two markers of one label at 2 and 6, added in that order, leave the jump going to 2. An empty
  // label makes no marker.
  if (mixer && !label.empty()) mixer->markerClips->try_emplace(label, time);
}

double TimeMachineTrack::GetMarkerTime(std::string_view label) const {
  // Before the first play there is no map yet, which gives the same -1 as an unknown label.
  if (!markers_) return -1;
  auto found = markers_->find(label);
  return found == markers_->end() ? -1 : found->second;
}

void TimeMachineTrack::Prepare(TimelineClip& clip, TimeMachineClip& asset, TimeMachineMixerBehaviour& mixer) {
  const TimeMachineBehaviour& settings = asset.Template;
  switch (settings.actionType) {
    case TimeMachineAction::Pause: clip.displayName = "||"; break;
    case TimeMachineAction::Resume: clip.displayName = "▶"; break;
    case TimeMachineAction::Marker:
      clip.displayName = Format("● {0}", settings.markerLabel);
      // Done while the graph is built, so a clip can also jump to a marker that lies later in the
      // track.
      AddMarker(settings.markerLabel, &mixer, clip.start);
      break;
    case TimeMachineAction::JumpToTime: clip.displayName = Format("↩︎ {0}", settings.targetTime); break;
    case TimeMachineAction::JumpToMarker: clip.displayName = Format("↩︎ {0}", settings.targetMarker); break;
    default: clip.displayName = "CustomClip";
  }
}

void TimeMachineUtil::ResumeTimeMachine(const TimelineClip* clip, const PlayableDirector* director) {
  auto* asset = clip ? dynamic_cast<TimeMachineClip*>(clip->asset.get()) : nullptr;
  TimeMachineBehaviour* live = !asset ? nullptr : director ? asset->Playable(*director) : asset->Playable();
  if (!live) return;
  // Changes the live playable and not the asset's template, so the next play starts with the old
  // settings. The flag is cleared because the mixer skips clips that are marked as executed.
  live->isExecuted = false;
  live->actionType = TimeMachineAction::Resume;
  live->condition = TimelineCondition::Always;
}

void LoopControlMixerBehaviour::ProcessFrame(const FrameData&, host::Object*) {
  // Tested before the clips are looked at. With a loop from 2 to 5, a frame at 5.1 goes back to
  // exactly 2. If it went on instead, a clip starting at 5 would replace the bounds and the loop
  // would be left.
  if (_isLooping && Now() >= _endTime) return m_Director->Time(_startTime);
  for (int i = 0; i < InputCount(); ++i) {
    if (!IsActive(i)) continue;
    _startTime = BehaviourOf(i).startTime;
    _endTime = BehaviourOf(i).endTime;
    _isLooping = true;
    // Where clips overlap, the first active one in the track sets the bounds.
    return;
  }
}

void LoopControlTrack::Prepare(TimelineClip& clip, LoopControlClip& asset, LoopControlMixerBehaviour&) {
  asset.Template.startTime = clip.start;
  asset.Template.endTime = clip.End();
  clip.displayName = Format("↻ {0:F2}->{1:F2}", clip.start, clip.End());
}

void MotionControlMixerBehaviour::ProcessFrame(const FrameData&, host::Object*) {
  bool runs = false;
  ForClips([&](int i, MotionControlBehaviour& clip) {
    if (!IsActive(i)) return;
    if (!_isRunning) {
      // Saved only by the first mixer to start, and before the clip's speed is set, or a slowed
      // speed would be taken for the game's own. With the game at 1, if one timeline sets 0.5 and
      // a second 0.2, the saved value stays 1 and returns when both have ended.
      if (running_ == 0) _formerTimeScale = Clock::TimeScale();
      ++running_;
      _isRunning = true;
    }
    Clock::TimeScale(clip.speed);
    runs = true;
  });
  if (!runs) OnGraphStop();  // also where a jump has led out of the clip
}

void MotionControlMixerBehaviour::OnGraphStop() {
  // Reached in each frame without an active clip as well as at the stop, so without this test the
  // shared count would fall below zero.
  if (!_isRunning) return;
  _isRunning = false;
  --running_;
  if (running_ == 0) Clock::TimeScale(_formerTimeScale);
}

void MotionControlTrack::Prepare(TimelineClip& clip, MotionControlClip& asset, MotionControlMixerBehaviour&) {
  asset.Template.endTime = clip.End();
  clip.displayName = Format("speed : {0}", asset.Template.speed);
}

}  // namespace TimelineExt
