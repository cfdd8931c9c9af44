/*
 * Follows one scaffold through a failed load, a hide during loading, the three stages, a second
 * job on the same site and a move to another site. Loads end only at FinishLoads, which lets the
 * test act while one is under way.
 */
#include "worldmap/objects/home/CastleBuildingEffectControl.h"

#include "host/animation/Animation.h"
#include "worldmap/objects/testing/KindsTest.h"

namespace SlgGame::CastleLegacy {
namespace {

using host::Vec3;

// Clips a, b and c belong to progress up to 0.3, 0.6 and 1.
struct ScaffoldTest : KindsTest {
  ScaffoldTest()
      : KindsTest({{"home/Clip.asset", R"({"AnimationClip": {"wrap": "Loop", "tracks": [
                      {"path": "", "keys": [{"time": 0, "value": [0, 0, 0]}, {"time": 2, "value": [0, 2, 0]}]}]}})"},
                   {"home/Scaffold.prefab", R"({"components": {"Animation": {"clips": [
                      {"name": "a", "clip": "Clip.asset"}, {"name": "b", "clip": "Clip.asset"}, {"name": "c", "clip": "Clip.asset"}]}}})"}},
                  R"({"Common_Params": [{"id": 1, "ParameterName": "BuildingAnimation", "ParameterValue": "0.3#0.6#1"}]})") {}
};

TEST_F(ScaffoldTest, PlaysEachStageOnceAndLoadsAfterAFailure) {
  CastleBuildingEffectControl scaffold;
  host::GameObject* site = host::GameObject::Create("site");
  scaffold.ShowBuildingAnimation(site, "Missing.prefab", 1, 0, 0, Vec3(0), nullptr);
  FinishLoads();
  EXPECT_TRUE(Logged("Building model is not find Missing.prefab"));
  auto show = [&] { scaffold.ShowBuildingAnimation(site, "Scaffold.prefab", 1, 0, 0.5f, Vec3(0), nullptr); };
  show();
  // The second call falls into the first one's load, so the site must end up with one child.
  show();
  scaffold.HideBuildingAnimation();
  FinishLoads();
  ASSERT_EQ(site->transform()->ChildCount(), 1);
  // The search passes over inactive objects, so finding nothing means that the scaffold is there
  // but hidden.
  EXPECT_FALSE(site->GetComponentInChildren<host::Animation>()) << "the work ended while it loaded";
  show();
  auto* clips = site->GetComponentInChildren<host::Animation>();
  // The step back to 0.4 belongs to b, which has already played, so c goes on.
  for (auto [progress, clip] : {std::pair(0.5f, "b"), {0.9f, "c"}, {0.4f, "c"}}) {
    scaffold.ChangeBuildingAnimation(progress);
    EXPECT_TRUE(clips->IsPlaying(clip)) << progress;
  }
  scaffold.HideBuildingAnimation();
  show();
  EXPECT_TRUE(clips->IsPlaying("b")) << "the next work on the same building";
  // The other name forces a new load, and with it fresh played flags.
  host::GameObject* next = host::GameObject::Create("next site");
  scaffold.ShowBuildingAnimation(next, "Scaffold.prefab", 1, 0, 0.5f, Vec3(0), nullptr);
  FinishLoads();
  EXPECT_TRUE(next->GetComponentInChildren<host::Animation>()->IsPlaying("b")) << "though the last one has played it";
  scaffold.HideBuildingAnimation();
  EXPECT_FALSE(next->GetComponentInChildren<host::Animation>());
}

}  // namespace
}  // namespace SlgGame::CastleLegacy
