/*
 * Plays timelines from a few assets written out as text, and checks their handles, calls back,
 * layers and facade slots. The module is one shared instance, so the fixture starts it and empties
 * it again around each test, which lets a test count on 2 as its first handle. Finished handles
 * pile up as text in `ended`, which shows who called back and in what order. Settle and Frames
 * stand between a step and its check, since loading and playing take later frames.
 */
#include "worldmap/objects/timelines/TimelineAnimationMod.h"

#include "audio/timeline/StoryMod.h"
#include "engine/core/ClearMode.h"
#include "facade/BigScene.h"
#include "facade/Story.h"
#include "facade/Touch.h"
#include "scene/SceneTest.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

using namespace SlgGame;
using host::GameObject;
using testing::HasSubstr;

namespace {

class MapTimelines : public Velkin::Scenes::SceneTest {
 protected:
  MapTimelines() {
    VlkGame::D::InitLogCallback(false, true, true, true);
    // The one clip jumps back and loops, so Rescue never ends by itself. Bare has no director and
    // Empty has one without an asset: two ways to fail after loading.
    Have(
        {{"Rescue.asset", R"({"TimelineAsset": {"tracks": [{"TimeMachineTrack": {"name": "IntelligenceRescueTimeMachine", "clips": [
             {"start": 0.25, "asset": {"TimeMachineClip": {"template": {"actionType": "JumpToTime", "isLoop": true}}}}]}}]}})"},
         {"Rescue.prefab", R"({"components": {"PlayableDirector": {"asset": "Rescue.asset"}}, "children": [{"name": "Cage"}]})"},
         {"Bare.prefab", "{}"},
         {"Empty.prefab", R"({"components": {"PlayableDirector": {}}})"}});
    mod.Start();
  }
  ~MapTimelines() override {
    // The callbacks hold `this`, so the module has to drop them before `ended` goes.
    mod.Clear(ClearMode::ForLogin);
    mod.Dispose();
  }

  int Play(const std::string& name = "Rescue.prefab") {
    return mod.Play(name, [this](int32_t handle) { ended += ToText(handle); }, {5, 0, 7}, {1, 0, 0, 0});
  }

  TimelineAnimationMod& mod = TimelineAnimationMod::Inst();
  std::string ended;
};

TEST_F(MapTimelines, EachLoopsUntilItIsResumedAndCallsBackOnce) {
  int first = Play(), second = Play(), third = Play(), stopped = Play();
  EXPECT_EQ(first, 2);
  // Nothing has loaded yet, so the module has to remember this until the clip is there.
  mod.ResumeIntelligenceRescue(third);
  mod.Stop(stopped);
  EXPECT_EQ(stopped, 0);
  Settle();
  Frames(20);
  // Only 4, the third, was let go. 2 and 3 still loop after twenty frames, and the stopped one
  // stays silent.
  EXPECT_EQ(ended, "4");
  mod.ResumeIntelligenceRescue(first);
  Frames(20);
  EXPECT_EQ(ended, "42");
  mod.Stop(second);
  // The finished 2 and 4 keep their handles until they are stopped, but 3 has just become free.
  EXPECT_EQ(Play(), 3);
  EXPECT_EQ(ended, "42");
  EXPECT_EQ(log.Take(), "");
}

TEST_F(MapTimelines, OneThatCannotPlayStillCallsBackAndMayBeStoppedThere) {
  const std::pair<std::string, std::string> cases[] = {{"Missing.prefab", " load failure !"},
                                                       {"", " load failure !"},
                                                       {"Bare.prefab", " init error !"},
                                                       {"Empty.prefab", " init error !"}};
  for (auto& [name, reason] : cases) {
    ended.clear();
    mod.Play(name,
             [&](int32_t handle) {
               ended += ToText(handle);
               mod.Stop(handle);
             },
             {}, {1, 0, 0, 0});
    Settle();
    Frames(2);
    // A single 2 means one call back, and also that the Stop inside the callback freed the handle
    // for the next case.
    EXPECT_EQ(ended, "2") << name;
    EXPECT_THAT(log.Take(), HasSubstr("[TimelineAnimation] asset:" + name + reason));
  }
}

TEST_F(MapTimelines, TheyHideFromFarAndOutlastOnlyAReconnect) {
  Play();
  Settle();
  Ref<GameObject> cage = GameObject::Find("Cage");
  EXPECT_TRUE(Near(cage->transform()->Position(), {5, 0, 7}));
  for (auto [lod, layer] : {std::pair{3, 11}, {2, 0}}) {
    MapModMain::Inst().Event_OnLodChanged(lod);
    EXPECT_EQ(cage->Layer(), layer);
  }
  mod.Clear(ClearMode::ForReconnect);
  // The first timeline outlived the reconnect and still holds 2. This one is still loading at the
  // next Clear, and must not turn up after it.
  EXPECT_EQ(Play(), 3);
  mod.Clear(ClearMode::CrossServer);
  Settle();
  Frames(2);
  EXPECT_FALSE(GameObject::Find("Cage"));
  EXPECT_EQ(ended, "");
  EXPECT_EQ(Play(), 2);
  Settle();
  mod.Dispose();
  mod.Start();
  Frames(2);
  EXPECT_FALSE(GameObject::Find("Cage")) << "after a restart";
}

TEST_F(MapTimelines, EachBeginsOnACleanStage) {
  int first = Play();
  Settle();
  GameObject::Find("Cage")->SetActive(false);
  mod.Stop(first);
  Play();
  Settle();
  EXPECT_TRUE(GameObject::Find("Cage"));
}

TEST_F(MapTimelines, TheModulesHoldTheirSlotsOnlyWhileTheyRun) {
  PlayerBaseDataMain::Inst().RaceType = eRaceType::Orc;
  EXPECT_EQ(Facade::Story::GetPlayerRace(), 3);
  EXPECT_EQ(Velkin::BigSceneFx::Facade::Common::GetPlayerColor().Vector(), host::Vec4(1));
  mod.Dispose();
  EXPECT_FALSE(Facade::Story::GetPlayerRace || MapModMain::Inst().Event_OnLodChanged);

  // Played twice without a Stop between, it still holds the touch slot once, so a single Stop
  // empties it.
  StoryMod::Inst().Play(true);
  StoryMod::Inst().Play(false);
  EXPECT_EQ(Facade::Touch::OnSingleTouchEndIgnoreUI.Count(), 1u);
  StoryMod::Inst().Stop();
  EXPECT_FALSE(Facade::Touch::OnSingleTouchEndIgnoreUI);
}

}  // namespace
