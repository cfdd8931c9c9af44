/*
 * Checks the timeline wrappers against one small timeline: how clips and markers are counted, how
 * playing, pausing and the end behave, and how events are kept. The fixture builds the tracks and
 * catches the log, which several tests compare word for word.
 */
#include "engine/core/D.h"
#include "host/base/LogLines.h"
#include "host/testing/TimelineTest.h"
#include "ui/widgets/timeline/GameTimelineEx.h"

using namespace host;
using VlkGame::GameUIComponent;

namespace {

class Wrappers : public TimelineTest {
 protected:
  void SetUp() override {
    TimelineTest::SetUp();
    VlkGame::D::InitLogCallback(false, true, true, true);
    timeline->AddTrack<ActivationTrack>("Empty");
    auto& track = timeline->AddTrack<GroupTrack>("Props").AddTrack<ActivationTrack>("Lamp");
    // The later clip and the later marker are given first, so that counting by time differs from
    // counting by insertion.
    track.AddClip<ActivationPlayableAsset>(5, 1);
    track.AddClip<ActivationPlayableAsset>(2, 1);
    track.markers = {{"late", 4}, {"early", 1}};
  }
  LogLines log;
};

TEST_F(Wrappers, ClipsAndMarkersAreCountedFromOneInTheOrderOfTime) {
  auto control = GameUIComponent::Make<VlkGame::GameTimeline>(stage, nullptr, nullptr);
  // Index, start of the clip, time of the marker. Counting starts at 1, so 0 and 3 lie outside the
  // two that exist and put the time to 0.
  const std::tuple<int, double, double> cases[] = {{0, 0, 0}, {1, 2, 1}, {2, 5, 4}, {3, 0, 0}};
  for (auto [index, clip, marker] : cases) {
    control->SetTimeToClip("Lamp", index);
    EXPECT_EQ(control->Time(), clip);
    control->SetTimeToMarker("Lamp", index);
    EXPECT_EQ(control->Time(), marker);
  }
  EXPECT_FALSE(control->GetMarker("None", 1) || control->GetClip("None", 1) || control->GetClip("Empty", 1));
  std::string lines = log.Take();
  EXPECT_TRUE(lines.find("Get Track return null! None") < lines.find("Track Empty has none clips")) << lines;
  EXPECT_EQ(std::ranges::count(lines, '\n'), 2);
}

TEST_F(Wrappers, PlaysOnWhatIsBoundPausesByItsSpeedAndStaysAtTheEnd) {
  VlkGame::SimpleGameTimeline wrapper;
  ASSERT_TRUE(wrapper.Init(stage));
  GameObject* lamp = GameObject::Create("Lamp");
  wrapper.SetTrackBinding("Lamp", lamp);
  EXPECT_EQ(wrapper.GetTrackBinding("Lamp"), lamp);
  wrapper.SetTime(2);
  wrapper.Play();
  // The time is 0.25 and not 2.25, so Play starts from 0 in spite of SetTime(2). The first clip
  // begins at 2, which is why the lamp is still off.
  EXPECT_EQ(Run(1), 0.25);
  EXPECT_FALSE(lamp->ActiveSelf());
  wrapper.PauseSpeed();
  EXPECT_TRUE(wrapper.IsPaused());
  EXPECT_EQ(Run(3), 0.25);
  wrapper.ResumeSpeed();
  Run(30);
  wrapper.ResumeSpeed();
  wrapper.Resume();
  // The last clip starts at 5 and lasts 1, so the end is 6; resuming there must not start the
  // timeline again.
  EXPECT_EQ(Run(1), 6);
  EXPECT_TRUE(wrapper.IsFinish());
}

TEST_F(Wrappers, OnlyTheKitsWrapperLooksBelowItsNodeAndHasEvents) {
  GameObject* screen = GameObject::Create("Screen");
  stage->transform()->Parent(screen->transform(), false);
  VlkGame::SimpleGameTimeline plain;
  EXPECT_FALSE(plain.Init(screen));
  plain.Play();
  plain.Pause();
  EXPECT_TRUE(plain.IsFinish());
  EXPECT_EQ(log.Take(), "[SimpleGameTimeline.Init] director is null\n[GameTimeline.Pause] director is null\n");

  auto control = GameUIComponent::Make<SlgGame::GameTimelineEx>(screen, nullptr, nullptr);
  int calls = 0;
  control->AddEvent("Gong", [&] { calls += 10; });
  // Replaces the first action, so 10 is never added. The first round adds 1 and stores a new
  // action from inside the running one; the second round adds 5, which makes 6.
  control->AddEvent("Gong", [&] {
    ++calls;
    control->AddEvent("Gong", [&] { calls += 5; });
  });
  for (int expected : {1, 6}) {
    EXPECT_TRUE(stage->GetComponent<TimelineExt::TimelineEventTriggerListener>()->InovkeEvent("Gong", true));
    EXPECT_EQ(calls, expected);
  }
  // Both rounds took their action out, so nothing is left under the key.
  EXPECT_FALSE(control->RemoveEvent("Gong"));
  control->Dispose();
  EXPECT_FALSE(control->Director() || control->GetTrack("Lamp"));
}

}  // namespace
