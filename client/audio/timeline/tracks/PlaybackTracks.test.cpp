/*
 * Plays small timelines in frames of 0.25 s and compares the director's times, the clock's scale
 * or the events heard with values worked out by hand. The clock, the conditions and the event
 * handlers live outside the timeline, so the tests also look at what a stop leaves there. Stop
 * keeps the director's time, and a later Play goes on from it unless Time is set in between.
 */
#include "audio/timeline/tracks/PlaybackTracks.h"

#include "audio/timeline/tracks/EventTracks.h"
#include "audio/timeline/tracks/TracksTest.h"

namespace TimelineExt {
namespace {

using Playback = TracksTest;
using enum TimeMachineAction;
using enum TimelineCondition;

TEST_F(Playback, TimeMachineClipsSteerTheDirector) {
  struct Case {
    TimeMachineAction action;
    TimelineCondition condition;
    bool loop;
    const char *marker, *times;
  };
  // The clip begins at 0.5, so the second frame meets it. Without a loop it jumps once: 0.5
  // becomes 0, and the next pass goes on to 0.75. ChangeSpeed takes effect even under Never: from
  // 0.5 on a frame adds 0.5.
  const Case cases[] = {
      {JumpToTime, Always, false, "", "0.25 0 0 0.25 0.5 0.75"},
      {JumpToTime, Always, true, "", "0.25 0 0 0.25 0 0"},
      {JumpToTime, CurrentEventEnd, false, "", "0.25 0.5 0.75 1 1.25 1.5"},
      {JumpToMarker, Always, true, "Again", "0.25 0.25 0.25 0.25 0.25 0.25"},
      {JumpToMarker, Always, true, "Nowhere", "0.25 0.5 0.75 1 1.25 1.5"},
      {Pause, Always, false, "", "0.25 0.5 0.5 0.5 0.5 0.5"},
      {Pause, Never, false, "", "0.25 0.5 0.75 1 1.25 1.5"},
      {ChangeSpeed, Never, false, "", "0.25 0.5 1 1.5 2 2.5"},
  };
  for (const Case& one : cases) {
    Anew();
    EndAt(9);
    auto& track = Add<TimeMachineTrack>();
    // Both clips carry the same label; the marker's time is that of the first, 0.25.
    for (double start : {0.25, 5.0}) Put<TimeMachineClip>(track, start, 0.1).markerLabel = "Again";
    auto& clip = Put<TimeMachineClip>(track, 0.5, 0.25);
    clip.actionType = one.action;
    clip.condition = one.condition;
    clip.isLoop = one.loop;
    clip.targetMarker = one.marker;
    clip.targetSpeed = 2;
    director->Play();
    EXPECT_EQ(Times(6), one.times) << &one - cases;
    director->Stop();
    EXPECT_EQ(track.GetMarkerTime("Again"), 0.25);
    EXPECT_EQ(track.GetMarkerTime("Nowhere"), -1);
  }
}

TEST_F(Playback, AHeldTimelineGoesOnByItsConditionOrWhenResumedForThisPlay) {
  EndAt(9);
  auto& track = Add<TimeMachineTrack>();
  auto& clip = Put<TimeMachineClip>(track, 0, 2);
  clip.actionType = Pause;
  clip.condition = CurrentEventEnd;
  TimelineConditionMgr::SetCondition(CurrentEventEnd, true);
  director->Play();
  // One frame gets to 0.25 and is held there. After the resume three frames add two steps, up to
  // 0.75. The next play starts from 0.75 and is held again after one frame, at 1.
  EXPECT_EQ(Run(3), 0.25);
  TimeMachineUtil::ResumeTimeMachine(&track.clips[0]);
  EXPECT_EQ(Run(3), 0.75);
  director->Stop();
  director->Play();
  EXPECT_EQ(Run(3), 1);
  TimelineConditionMgr::SetCondition(CurrentEventEnd, false);
  EXPECT_EQ(Run(3), 1.5);
}

TEST_F(Playback, NothingGetsPastALoopEvenAtTheTimelinesEnd) {
  auto& track = Add<LoopControlTrack>();
  track.AddClip<LoopControlClip>(0.25, 7);  // never seen: it gets half a second
  director->Play();
  // The loop's end, 0.75, is also the timeline's, and the frame that would reach it shows 0.25
  // instead.
  EXPECT_EQ(Times(6), "0.25 0.5 0.25 0.25 0.5 0.25");
  EXPECT_EQ(track.clips[0].displayName, "↻ 0.25->0.75");
  director->Time(10);
  EXPECT_EQ(Run(1), 0.25);
  director->Stop();
  // Once seen, the clip keeps the length it is given: 0.25 + 3 = 3.25.
  track.clips[0].duration = 3;
  director->Play();
  EXPECT_EQ(director->Duration(), 3.25);
}

TEST_F(Playback, SlowMotionEndsWithItsClipOrItsTimeline) {
  EndAt(9);
  Put<MotionControlClip>(Add<MotionControlTrack>(), 0.25, 0.25).speed = 0.5f;
  director->Play();
  EXPECT_EQ(Times(4), "0.25 0.375 0.5 0.75");
  Show(0.3);
  EXPECT_EQ(host::Clock::TimeScale(), 0.5f);
  Show(0);
  EXPECT_EQ(host::Clock::TimeScale(), 1) << "before its clip again";
  Show(0.3);
  director->Stop();
  EXPECT_EQ(host::Clock::TimeScale(), 1);

  auto* other = host::GameObject::Create("Other")->AddComponent<host::PlayableDirector>();
  other->Asset(timeline);
  director->Time(0);
  director->Play();
  Run(1);
  other->Time(0.2);
  other->Play();
  Run(2);
  // The first is at 0.5, where its clip ends; the other is at 0.2 + 2 * 0.125 = 0.45, still
  // inside.
  EXPECT_EQ(host::Clock::TimeScale(), 0.5f) << "the first has ended, the other hasn't";
  other->Stop();
  EXPECT_EQ(host::Clock::TimeScale(), 1);
}

TEST_F(Playback, AWildSpeedLeavesTheGamesClockCounting) {
  // Taken as it is, this speed would make a frame 7.5e37 s long, and a clock that far on loses
  // another 0.25 in rounding.
  Put<MotionControlClip>(Add<MotionControlTrack>(), 0, 1).speed = 3e38f;
  director->Play();
  Run(2);
  double before = host::Clock::Time();
  Run(1);
  EXPECT_EQ(host::Clock::Time() - before, 0.25f);
}

TEST_F(Playback, ASlowFrameLosesNoMoment) {
  std::string heard;
  Facade::TimelineEvent = [&](ETimelineEventType, const std::string& key) { heard += key; };
  EndAt(1);
  auto& track = Add<TimelineEventTrack>();
  // "a" and "b" both begin and end between the frames at 0.25 and 0.5. A clip without length is
  // not raised.
  for (auto [start, key, length] : {std::tuple(0.3, "a", 0.05), {0.36, "b", 0.05}, {0.6, "never", 0.0}, {0.95, "c", 0.05}})
    Put<TimelineEventClip>(track, start, length).EventKey = key;
  director->Play();
  Run(8);
  EXPECT_EQ(heard, "abc");
  // The handler refers to the local string, so it must go before that does.
  Facade::TimelineEvent = nullptr;
}

TEST_F(Playback, EventsAreRaisedOnEntryForEverybodyAndThenForTheirDirector) {
  std::string heard;
  auto& named = Add<EventTrack>();
  Put<EventClip>(named, 1, 1).EventKey = "Gong";
  auto& once = Put<EventClip>(named, 1, 1);
  once.EventKey = "Once";
  once.isRepeat = false;
  auto& typed = Put<TimelineEventClip>(Add<TimelineEventTrack>(), 3, 1);
  typed.EventKey = "Gong";
  typed.EventType = ETimelineEventType::UISignal;
  TimelineEventMgr::AddEvent("Gong", [&] { heard += "all "; });
  TimelineEventMgr::AddEvent("Once", [&] { heard += "once "; });
  Facade::TimelineEvent = [&](ETimelineEventType type, const std::string& key) { heard += Format("{0}:{1} ", type, key); };
  director->Play();
  stage->GetComponent<TimelineEventTriggerListener>()->AddEvent("Gong", [&] { heard += "own "; });
  for (double time : {1.5, 1.6, 0.0, 1.5, 3.5}) Show(time);
  EXPECT_EQ(std::exchange(heard, ""), "all own once all own 5:Gong own ");
  Facade::TimelineEvent = nullptr;

  // The stage dies inside the first handler, and nothing may be heard after it.
  TimelineEventMgr::AddEvent("Gong", [&] { host::DestroyNow(stage); });
  director->Stop();
  director->Time(1);
  director->Play();
  Run(2);
  EXPECT_EQ(heard, "");
}

}  // namespace
}  // namespace TimelineExt
