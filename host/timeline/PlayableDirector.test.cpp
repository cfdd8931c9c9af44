/*
 * Plays small timelines on real objects and compares what the director, the clips and the bound
 * objects show after a number of frames. Run lets frames of 0.25 s pass and returns the director's
 * time, so Run(3) from the start comes to 0.75; Show jumps to a time and evaluates there. Probe
 * clips talk to the tests through two variables of the file, which outlive a test. Animation clips
 * made with new belong to the test, which destroys them at its end.
 */
#include "host/animation/Animator.h"
#include "host/assets/JsonFields.h"
#include "host/base/Format.h"
#include "host/testing/TimelineTest.h"

namespace host {
namespace {

// Shared by the whole file: a Probe adds to it when its clip is left, so a test that compares it
// has to clear it first.
std::string heard;
std::function<void()> meanwhile;  // once, while the mixers run

class Probe : public Playable {
  void ProcessFrame(const FrameData&, Object*) override {
    // Emptied before the call, so that the act runs a single time even where it sets off another
    // evaluation.
    if (auto act = std::exchange(meanwhile, nullptr)) act();
  }
  void OnBehaviourPause(const FrameData& frame) override { heard += frame.playback ? "left " : "scrubbed "; }
};

class ProbeClip : public PlayableAsset {
 public:
  Playable* CreatePlayable(PlayableGraph& graph, PlayableDirector&) override { return graph.Create<Probe>(); }
  // With all caps the ease, clipIn, timeScale and extrapolation of a clip count, so that their
  // effect can be read off the mixer.
  unsigned Caps() const override { return kAllCaps; }
};

// Binds its object to more tracks whenever it is shown.
class Binder : public Component {
  DESCRIBE(Binder, Component)

 public:
  std::function<void(GameObject*)> bind;
  void OnEnable() override {
    if (bind) bind(gameObject());
  }
};

using Director = TimelineTest;
using Extrapolation = TimelineClip::Extrapolation;

// The clips are added out of the order of their starts: the inputs of the mixer go by the index in
// the track.
TEST_F(Director, ClipsGetTheirWeightsAndTimesInTheOrderOfTheTrack) {
  auto& track = timeline->AddTrack<TrackAsset>("Probes");
  track.AddClip<ProbeClip>(4, 3);
  track.AddClip<ProbeClip>(1, 4);
  track.AddClip<ProbeClip>(10, 2);
  track.clips[0].post = Extrapolation::PingPong;
  track.clips[1].easeIn = 2;
  track.clips[1].clipIn = 10;
  track.clips[1].timeScale = 2;
  // Its pre has no effect here, since the clip that ends at 7 has a post and so fills the gap up
  // to 10.
  track.clips[2].pre = track.clips[2].post = Extrapolation::Hold;
  EndAt(20);
  // Clip 1 lasts from 1 to 5 and clip 0 from 4 to 7, so they blend over the second that they
  // share. At 4.5 both are halfway and weigh 0.5, and clip 1 is at 10 + 3.5 * 2 = 17. At 8, clip 0
  // is 4 into a length of 3 and on its way back, at 2.
  const std::pair<double, const char*> cases[] = {
      {0.5, ""}, {2, "1:0.5@12 "}, {3, "1:1@14 "}, {4.5, "0:0.5@0.5 1:0.5@17 "}, {8, "0:1@2 "}, {10.5, "2:1@0.5 "}, {15, "2:1@2 "},
  };
  for (auto [time, expected] : cases) {
    Show(time);
    Playable* mixer = director->Root()->Input(0);
    std::string shown;
    for (int i = 0; i < 3; ++i)
      if (mixer->InputWeight(i) > 0) shown += Format("{0}:{1}@{2} ", i, mixer->InputWeight(i), mixer->Input(i)->Time());
    EXPECT_EQ(shown, expected) << time;
  }
}

TEST_F(Director, OnlyClipsThatWereActiveAreLeft) {
  auto& track = timeline->AddTrack<TrackAsset>("Probes");
  track.AddClip<ProbeClip>(0, 0.5);
  track.AddClip<ProbeClip>(5, 1);
  heard.clear();
  director->Play();
  Run(1);
  director->Pause();
  // A paused director doesn't pause its clips in the sense of OnBehaviourPause: they count as
  // entered still.
  EXPECT_EQ(Run(4), 0.25);
  EXPECT_EQ(heard, "");
  director->Resume();
  // This frame reaches 0.5, where the first clip is over: that is the "left". The jump from 5.5 to
  // 2 leaves the second without playback. At the stop no clip is active, so nothing is added.
  Run(1);
  Show(5.5);
  Show(2);
  director->Stop();
  EXPECT_EQ(heard, "left scrubbed ");
}

TEST_F(Director, TheEndStopsHoldsOrLoops) {
  GameObject* lamp = GameObject::Create("Lamp");
  auto& track = timeline->AddTrack<ActivationTrack>("Lamp");
  track.AddClip<ActivationPlayableAsset>(0.5, 0.5);
  director->SetGenericBinding(&track, lamp);
  int stops = 0;
  director->stopped += [&](PlayableDirector*) { ++stops; };
  // Seven frames make 1.75 on a timeline that is 1 long: None and Hold end at 1, Loop goes on at
  // 0.75. The clip covers 0.5 to 1, so the lamp is lit in all three cases.
  const std::tuple<DirectorWrapMode, double, int> cases[] = {
      {DirectorWrapMode::None, 1, 1}, {DirectorWrapMode::Hold, 1, 0}, {DirectorWrapMode::Loop, 0.75, 0}};
  for (auto [wrap, time, ends] : cases) {
    director->wrap = wrap;
    stops = 0;
    director->Play();
    EXPECT_EQ(Run(7), time);
    EXPECT_TRUE(lamp->ActiveSelf());
    EXPECT_EQ(stops, ends);
    // Ends the play that Hold and Loop leave running. The second call, and both after None, must
    // not report another stop.
    director->Stop();
    director->Stop();
    EXPECT_EQ(stops, 1);
  }
  lamp->SetActive(true);
  // The loop has left the time at 0.75, inside the clip. From 0 the next frame is at 0.25, before
  // the clip, and hides the lamp.
  director->Time(0);
  director->Play();
  Run(1);
  EXPECT_FALSE(lamp->ActiveSelf());
  director->Stop();
  EXPECT_TRUE(lamp->ActiveSelf()) << "cut short, it is as before";
}

TEST_F(Director, WhatIsGivenBackIsLeftInPeace) {
  auto* raise = new AnimationClip;
  raise->AddTrack({"", AnimationTrack::Kind::Position, {{0, Vec3(5)}, {9, Vec3(5)}}});
  auto& flag = timeline->AddTrack<AnimatorTrack>("Flag");
  flag.AddClip<AnimationPlayableAsset>(0, 9).clip = raise;
  auto& lamp = timeline->AddTrack<ActivationTrack>("Lamp");
  lamp.AddClip<ActivationPlayableAsset>(8, 1);
  GameObject *unit = GameObject::Create("Unit"), *lantern = GameObject::Create("Lantern", unit->transform());
  auto& seen = timeline->AddTrack<ActivationTrack>("Seen");
  // The unit is hidden at 0.25 and shown at 0.5, so the second frame is the first in which it is
  // seen. It has to be in its pose by then.
  seen.AddClip<ActivationPlayableAsset>(0.3, 9);
  timeline->AddTrack<TrackAsset>("Probes").AddClip<ProbeClip>(0, 9);
  director->SetGenericBinding(&flag, unit->AddComponent<Animator>());
  director->SetGenericBinding(&lamp, lantern);
  director->SetGenericBinding(&seen, unit);
  director->Play();
  Run(2);
  EXPECT_EQ(std::pair(unit->transform()->Position().y, lantern->ActiveSelf()), std::pair(5.0f, false)) << "in its first frame";
  int shown = 0;
  // Giving the lantern back shows it, which runs this in the midst of LetGoOf: bindings are added
  // while the director lets go. The references to earlier tracks stay valid, because their parent
  // holds each track by unique_ptr.
  lantern->AddComponent<Binder>()->bind = [&](GameObject* own) {
    ++shown;
    for (int i = 0; i < 20; ++i) director->SetGenericBinding(&timeline->AddTrack<ActivationTrack>("More"), own);
  };
  director->SetGenericBinding(&lamp, lantern);
  EXPECT_EQ(shown, 0) << "it was bound already";

  // He leaves with an event of the timeline.
  auto* own = unit->AddComponent<PlayableDirector>();
  own->SetGenericBinding(&lamp, lantern);
  meanwhile = [&] { PlayableDirector::LetGoOf(*unit); };
  // The act falls into the first of these frames; the two after it show that the mixers don't take
  // hold of unit or lantern again.
  for (int frames : {1, 2}) {
    Run(frames);
    EXPECT_EQ(std::pair(unit->transform()->Position().y, lantern->ActiveSelf()), std::pair(0.0f, true));
  }
  EXPECT_EQ(own->GetGenericBinding(&lamp), lantern) << "his own timelines stay his";
  DestroyNow(raise);
}

TEST_F(Director, AFigureGetsToTheEndOfItsMotionBetweenTwoFrames) {
  auto* slide = new AnimationClip;
  slide->AddTrack({"", AnimationTrack::Kind::Position, {{0, Vec3(0)}, {1, Vec3(8, 0, 0)}}});
  auto& track = timeline->AddTrack<AnimatorTrack>("Flag");
  track.AddClip<AnimationPlayableAsset>(0, 0).clip = slide;
  EndAt(2);
  director->SetGenericBinding(&track, stage->AddComponent<Animator>());
  // The first clip ends at 1.1, between the frames at 1 and 1.25; the second ends together with
  // the timeline at 2; the third, from 0.3 to 0.5, is over by the first frame after its start.
  for (auto [start, pace] : {std::pair(0.1, 1.0), {1.0, 1.0}, {0.3, 5.0}}) {
    track.clips[0].start = start;
    // The motion takes one second, so at five times the pace the clip needs 0.2 to show all of it.
    track.clips[0].duration = 1 / pace;
    track.clips[0].timeScale = pace;
    director->Play();
    Run(9);
    EXPECT_NEAR(stage->transform()->Position().x, 8, 1e-4) << start;
  }
  // Where the next motion has begun, that counts alone.
  track.AddClip<AnimationPlayableAsset>(0.6, 1).clip = slide;
  director->Play();
  Run(3);
  // The third frame is at 0.75, which is 0.15 into the clip that starts at 0.6; the motion covers
  // 8 in a second.
  EXPECT_NEAR(stage->transform()->Position().x, 8 * 0.15, 1e-4);
  DestroyNow(slide);
}

TEST_F(Director, NothingLeapsWhereOneTrackTakesOverFromAnother) {
  auto* stand = new AnimationClip;
  stand->AddTrack({"", AnimationTrack::Kind::Position, {{0, Vec3(8)}, {9, Vec3(8)}}});
  auto* animator = stage->AddComponent<Animator>();
  // The first track ends at 0.6, between two frames, and the second starts there. At 0.75 the
  // figure must not fall back to its rest in between.
  for (double start : {0.0, 0.6}) {
    auto& track = timeline->AddTrack<AnimatorTrack>("Flag");
    track.AddClip<AnimationPlayableAsset>(start, 0.6).clip = stand;
    director->SetGenericBinding(&track, animator);
  }
  director->Play();
  while (Run(1) < 1.2) EXPECT_NEAR(stage->transform()->Position().x, 8, 1e-4) << director->Time();
  DestroyNow(stand);
}

TEST_F(Director, WhatTwoHaveAtOnceIsInTheEndAsItWasBeforeBoth) {
  GameObject* lamp = GameObject::Create("Lamp");
  auto& track = timeline->AddTrack<ActivationTrack>("Lamp");
  track.AddClip<ActivationPlayableAsset>(5, 1);
  auto* other = GameObject::Create("Other")->AddComponent<PlayableDirector>();
  other->Asset(timeline);
  PlayableDirector* both[] = {director, other};
  for (PlayableDirector* last : both) {
    for (PlayableDirector* one : both) {
      one->SetGenericBinding(&track, lamp);
      one->Play();
    }
    Run(1);
    // The index picks the director that isn't last: 1 when last is the first of them, 0 when it is
    // other. So each order of stopping is tried.
    both[last != other]->Stop();
    Run(1);
    EXPECT_FALSE(lamp->ActiveSelf());
    last->Stop();
    EXPECT_TRUE(lamp->ActiveSelf());
  }
}

TEST_F(Director, AFigureOfTwoStaysAsTheLaterLeavesIt) {
  auto* raise = new AnimationClip;
  raise->AddTrack({"", AnimationTrack::Kind::Position, {{0, Vec3(5)}, {9, Vec3(5)}}});
  auto& track = timeline->AddTrack<AnimatorTrack>("Flag");
  track.AddClip<AnimationPlayableAsset>(0.5, 1).clip = raise;
  auto* flag = GameObject::Create("Flag")->AddComponent<Animator>();
  auto* other = GameObject::Create("Other")->AddComponent<PlayableDirector>();
  other->Asset(timeline);
  // The second starts three frames after the first. When the first ends at 1.5, the second is at
  // 0.75 and inside the clip, so that stop must not put the figure back.
  for (PlayableDirector* one : {director.get(), other}) {
    one->SetGenericBinding(&track, flag);
    one->Play();
    Run(3);
  }
  director->Stop();
  Run(9);
  EXPECT_EQ(flag->transform()->Position().y, 5);
  DestroyNow(raise);
}

TEST_F(Director, AFigureThatAnEventHidesComesBackAtRest) {
  auto* raise = new AnimationClip;
  raise->AddTrack({"", AnimationTrack::Kind::Position, {{0, Vec3(5)}, {9, Vec3(5)}}});
  auto& track = timeline->AddTrack<AnimatorTrack>("Flag");
  track.AddClip<AnimationPlayableAsset>(0, 9).clip = raise;
  timeline->AddTrack<TrackAsset>("Probes").AddClip<ProbeClip>(0, 9);
  auto* flag = GameObject::Create("Flag")->AddComponent<Animator>();
  director->SetGenericBinding(&track, flag);
  director->Play();
  Run(1);
  // The figure is hidden within the very evaluation that moves it. Once it is at rest and shown
  // again, no pose of that evaluation may still reach it: its height is 0, not 5.
  meanwhile = [&] { flag->gameObject()->SetActive(false); };
  Run(1);
  director->Stop();
  flag->Rest();
  flag->gameObject()->SetActive(true);
  Run(1);
  EXPECT_EQ(flag->transform()->Position().y, 0);
  DestroyNow(raise);
}

TEST_F(Director, BeginsAnewWithItsScreenAndWithItsObject) {
  EndAt(2);
  director->Play();
  // Both members take a bool, so one loop covers hiding by the screen and by the object.
  for (auto show : {&GameObject::TellScreenShown, &GameObject::SetActive}) {
    EXPECT_EQ(Run(2), 0.5);
    (stage->*show)(false);
    // Hidden, it is back at the start and stays there; shown again, it plays by itself because
    // playOnAwake is set.
    EXPECT_EQ(Run(3), 0);
    (stage->*show)(true);
  }
  EXPECT_EQ(Run(1), 0.25);
}

TEST_F(Director, AFigureBeginsEachPlayAsItWasAuthored) {
  auto* raise = new AnimationClip;
  raise->AddTrack({"", AnimationTrack::Kind::Position, {{0, Vec3(5)}, {1, Vec3(5)}}});
  auto& track = timeline->AddTrack<AnimatorTrack>("Flag");
  track.AddClip<AnimationPlayableAsset>(0.5, 0.5).clip = raise;
  director->SetGenericBinding(&track, stage->AddComponent<Animator>());
  auto height = [&](int frames) {
    Run(frames);
    return stage->transform()->Position().y;
  };
  // The first play leaves the figure at 5. The second must show 0 at 0.25 all the same, as no clip
  // counts before 0.5.
  for (int play = 0; play < 2; ++play) {
    director->Play();
    EXPECT_EQ(height(1), 0);
    EXPECT_EQ(height(4), 5) << "and stays so";
  }
  DestroyNow(raise);
}

TEST_F(Director, RunsBackwardsToTheStartAndMayBeDestroyedWhenItStops) {
  EndAt(1);
  director->stopped += [](PlayableDirector* self) { DestroyNow(self->gameObject()); };
  director->Play();
  Run(2);
  director->Root()->Speed(-1);
  // From 0.5 four frames backwards would lead to -0.5. The time is held at 0 and the director
  // doesn't stop there, or the handler would have destroyed the stage.
  EXPECT_EQ(Run(4), 0);
  director->Root()->Speed(2);
  EXPECT_EQ(Run(1), 0.5);
  // At double speed this frame arrives at the end, 1, and the handler destroys the director while
  // it is still reporting its stop.
  Run(1);
  EXPECT_FALSE(stage);
}

TEST_F(Director, ACloneMovesItsOwnFigureAndCanBeGivenAnother) {
  auto* slide = new AnimationClip;
  slide->AddTrack({"", AnimationTrack::Kind::Position, {{0, Vec3(0)}, {2, Vec3(8, 0, 0)}}});
  Json file = Json::parse(R"({"tracks": [{"GroupTrack": {"name": "Cast", "tracks": [{"AnimationTrack": {"name": "Hero",
      "clips": [{"asset": {"AnimationPlayableAsset": {"clip": "slide"}}}]}}]}}]})");
  // The file gives no duration for the clip. Loaded below takes it from the motion, which lasts 2.
  JsonFields(file, "test", [&](auto&, auto&) { return slide; }).Read(*timeline);
  ASSERT_EQ(timeline->Loaded(), "");
  EXPECT_EQ(director->Duration(), 2);
  GameObject* hero = GameObject::Create("Hero", stage->transform());
  hero->AddComponent<Animator>();
  file = Json::parse(R"({"bindings": [{"name": "Cast/Hero", "object": "Hero"}]})");
  JsonFields(file, "test", [&](auto&, auto&) { return hero; }).Read(*director);

  // The copy's binding has to lead to the Hero below the copy. After 0.5 s at 4 a second that one
  // is at 2, the original still at 0.
  GameObject* clone = GameObject::Instantiate(stage);
  Run(2);
  EXPECT_EQ(clone->transform()->Find("Hero")->LocalPosition().x, 2);
  EXPECT_EQ(hero->transform()->LocalPosition().x, 0);
  // The bare name finds the track inside its group. Bound while it plays, the new figure takes on
  // the current time: 3 at 0.75.
  clone->GetComponent<PlayableDirector>()->SetGenericBinding(timeline->FindTrack("Hero"), hero);
  Run(1);
  EXPECT_EQ(hero->transform()->LocalPosition().x, 3);

  // Destroyed while the clone plays it: the director has to notice and stop.
  DestroyNow(timeline);
  DestroyNow(slide);
  Run(2);
  EXPECT_EQ(clone->GetComponent<PlayableDirector>()->GetState(), PlayableDirector::State::Stopped);
}

TEST_F(Director, ABrokenTimelineSaysWhichTrack) {
  auto& track = timeline->AddTrack<ActivationTrack>("Lamp");
  track.AddClip<ActivationPlayableAsset>(-1, 1);
  EXPECT_EQ(timeline->Loaded(), "the track \"Lamp\" holds a clip with times that can't be");
  // Replaces the whole clip, so the start is 0 again and only the kind of the content is wrong.
  track.clips[0] = {.asset = std::make_unique<AnimationPlayableAsset>()};
  EXPECT_EQ(timeline->Loaded(), "the track \"Lamp\" holds a clip that isn't of its kind");
}

}  // namespace
}  // namespace host
