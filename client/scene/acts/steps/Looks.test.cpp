/*
 * Plays small acts written as JSON on the fixture's hero and foe and checks what can be seen of
 * them: layers, poses, visibility, a material's number and the place of the camera. Cast supplies
 * the files, Play starts an act and Run moves it on by frames of an eighth of a second, on which
 * the expected numbers rest. The last two tests also cover skill cameras that are preloaded, used
 * again or overtaken by the end of their scene.
 */
#include "engine/core/AtRestart.h"
#include "host/animation/Animator.h"
#include "host/draw/Camera.h"
#include "host/draw/MeshRenderer.h"
#include "host/rig/VirtualCamera.h"
#include "render/passes/CardBattleBlackRenderFeature.h"
#include "scene/acts/ActTest.h"
#include "scene/acts/EntityActDataExtensions.h"

using namespace Velkin::Entities;
using namespace Velkin::Entities::Act;
using namespace Velkin::Scenes;
using SlgGame::CardBattleBlackRenderFeature;

namespace {

using Looks = ActTest;

TEST_F(Looks, TheSceneStaysDarkUntilTheLastSkillHasEnded) {
  Cast({{"Gray.asset", Json(R"({"EntityActCardBattleSceneSkillGray": {}}, {"EntityActActorEffect": {"effectName": "Fire.prefab"}},
                               {"EntityActCardBattleTargetAnimation": {"hitName": "hit", "crossfadeTime": 0}},
                               {"EntityActCardHideEntity": {"triggerTime": 0.4}})")}});
  // Stopped before any frame has triggered it. If its end lowered the count all the same, the two
  // runs below would only bring it from -1 to 1, and the first stop would already light the scene.
  Play("Gray.asset")->Stop();
  ActPtr first = Play("Gray.asset"), second = Play("Gray.asset");
  // Two frames are 0.25 seconds, short of the 0.4 at which the foe is hidden; the two after the
  // checks make 0.5 and pass it.
  Run(2);
  EXPECT_TRUE(hero->Layer() == 17 && foe->Layer() == 17 && Object(Named("Fire.prefab").at(0))->Layer() == 17);
  EXPECT_EQ(Pose(foe), kHit);
  Run(2);
  EXPECT_FALSE(foe->Visible());
  first->Stop();
  EXPECT_TRUE(CardBattleBlackRenderFeature::isEnabled);
  // Removing the hero ends the second run with him. Its DestroyAct must bring the count to 0 and
  // also give the foe back his layer and visibility.
  Remove(hero);
  EXPECT_FALSE(CardBattleBlackRenderFeature::isEnabled);
  EXPECT_TRUE(foe->Visible() && foe->Layer() == 0);
}

TEST_F(Looks, AWeaponThatIsTakenInTheDarkIsLitNoLongerThanItsOwner) {
  using enum EquipAttachComponent::EquipSolt;
  Cast({{"Gray.asset", Json(R"({"EntityActCardBattleSceneSkillGray": {}})")}});
  ActPtr run = Play("Gray.asset");
  Run();
  auto* equipment = hero->GetComponent<EquipAttachComponent>();
  // The weapon comes after the trigger, so the step has never set its layer; it takes 17 from its
  // owner. At the stop it is reached through the owner's attachments, not as a target.
  equipment->ChangeEquip(RHand, "Ice.prefab", "Hand");
  Settle();
  EXPECT_EQ(equipment->GetEquip(RHand)->GetGameObject()->Layer(), 17);
  run->Stop();
  EXPECT_EQ(equipment->GetEquip(RHand)->GetGameObject()->Layer(), 0);
}

TEST_F(Looks, AMaterialsNumberFollowsItsCurveAndGoesBack) {
  // Two keys of four numbers: value 0 at time 0 and 8 at time 1, with tangents of 8 between them,
  // which make a straight line. Over 0.5 seconds each frame is a quarter of the way, so 2, 4 and 6
  // are expected.
  const std::string step = R"({"EntityActCardBattleMaterialEffect": {"Property": "_Glow", "DurationTime": 0.5,
                                "CurveData": [0, 0, 0, 8, 1, 8, 8, 0], "TransformPath": )";
  // The second step looks for a node that isn't there. It has to leave the blade alone and write
  // nothing to the log.
  Cast({{"Glow.asset", Json(step + R"("Blade"}},)" + step + R"("Nothing"}})")},
        {"Steel.mat", R"({"values": {"_Glow": 0.5}})"},
        {"Sword.prefab", R"({"children": [{"name": "Blade", "components": {"MeshRenderer": {"materials": ["Steel.mat"]}}}]})"}});
  hero = Loaded("Sword.prefab", Archetypes::StandardActorEntityNoAnimation());
  auto* blade = Object(hero)->GetComponentInChildren<host::MeshRenderer>();
  Play("Glow.asset");
  for (float glow : {2.0f, 4.0f, 6.0f}) {
    Run();
    EXPECT_FLOAT_EQ(blade->GetPropertyBlock()->GetFloat("_Glow"), glow);
  }
  // The fourth frame reaches the end of the curve. The step finishes within it, so the block is
  // gone before an 8 could be read.
  Run();
  EXPECT_FALSE(blade->GetPropertyBlock()) << "what is done to the material shows again";
  EXPECT_EQ(log.Take(), "");
}

TEST_F(Looks, ASkillCameraTakesTheViewAndPlaysEachAnimationOnce) {
  auto camera = [](const std::string& name) {
    return Json(R"({"EntityActCardBattleSkillCamera": {"cameraPrefabName": ")" + name + R"("}})");
  };
  // The virtual camera at height 9 gives the resting view, to which the eye must return after
  // every act below.
  Cast({{"Stage.prefab", R"({"children": [{"components": {"Camera": {}, "RigBrain": {}}},
                                          {"components": {"VirtualCamera": {"fieldOfView": 30}, "Transform": {"position": [0, 9, 0]}}}]})"},
        {"Flight.prefab",
         R"({"children": [{"name": "Bone", "children": [{}]}], "components": {"Animator": {}, "VlkAnimator": {"states": [
           {"name": "Default"}, {"name": "a", "clip": "Stand.asset"}, {"name": "b", "clip": "Run.asset"}]}}})"},
        {"Still.prefab", R"({"components": {"Camera": {}}})"},
        {"Flight.asset", camera("Flight.prefab")},
        {"Still.asset", camera("Still.prefab")},
        {"Lost.asset", camera("Lost.prefab")},
        {"Shake.asset", Json(R"({"EntityActCardBattleCameraShake": {"durationTime": 9, "amplitude": 1000, "frameRate": 9}})")},
        {"Jolt.asset", Json(R"({"EntityActCardBattleCameraShake": {"durationTime": 0.3, "amplitude": 1000, "frameRate": 0.3}})")}});
  manager.LoadScene("Stage.prefab");
  Settle();
  host::Camera* eye = manager.Camera()->Camera();
  // The act is named twice, yet one hidden camera is expected: preloading must not make a second
  // for the same prefab.
  STTask<> preload = EntityActDataExtensions::PreloadAct(&**resources, std::vector<std::string>{"Flight.asset", "Flight.asset"});
  ASSERT_TRUE(resources->Run([&] {
    Frames();
    return preload.IsCompleted();
  }));
  ASSERT_EQ(Named("Flight.prefab").size(), 1u);
  EXPECT_FALSE(Named("Flight.prefab")[0]->Visible());

  // Plays an act for three frames, notes where the eye stands, stops the act and checks that the
  // stage's view is back and only two entities are left. Returns the noted place.
  auto seenFrom = [&](const char* act) {
    ActPtr run = Play(act);
    Run(3);
    Vec3 place = eye->transform()->Position();
    // FieldOfView is the vertical angle, so the horizontal one is worked out as twice the
    // arctangent of tan(half the angle) times the aspect. The check ties both facts together: an
    // eye that has left the stage's height must have the skill camera's width, and one that stays
    // up there must not.
    float across = 2 * glm::degrees(std::atan(std::tan(glm::radians(eye->FieldOfView() / 2)) * eye->Aspect()));
    EXPECT_EQ(std::fabs(across - 49.13f) < 0.01f, place.y < 5) << act;
    run->Stop();
    Run();
    EXPECT_TRUE(Near(eye->transform()->Position(), {0, 9, 0}) && All().size() == 2) << act;
    return place;
  };
  // Two plays in a row must show both animations, one each. Adding the two places leaves open
  // which comes first; three rounds show that it holds when the camera is used again.
  for (int round = 0; round < 3; ++round) EXPECT_EQ(seenFrom("Flight.asset").x + seenFrom("Flight.asset").x, kStand + kRun);
  EXPECT_TRUE(Near(seenFrom("Still.asset"), Vec3(0)));
  // Loads as a plain entity the prefab that a skill camera has just used, so anything the step did
  // to its Camera would show here.
  EntityPtr next = Loaded("Still.prefab", Archetypes::StandardEntity());
  EXPECT_TRUE(Object(next)->GetComponent<host::Camera>()->Enabled()) << "it serves somebody else";
  Remove(next);
  Run();
  ActPtr fast = Play("Flight.asset");
  Run(2);
  fast->PlaySpeed(3);
  auto* flight = Object(Named("Flight.prefab").at(0))->GetComponent<host::Animator>();
  EXPECT_EQ(flight->Speed(), 3);
  fast->Stop();
  EXPECT_EQ(flight->Speed(), 1) << "it may serve somebody else";
  EXPECT_GT(glm::distance(seenFrom("Shake.asset"), Vec3(0, 9, 0)), 0.05f);
  ActPtr jolt = Play("Jolt.asset");
  // Five frames are 0.625 seconds, well past the 0.3 that the shake lasts. The pause and resume
  // that follow must not start it again.
  Run(5);
  jolt->Pause();
  jolt->Resume();
  Run();
  EXPECT_TRUE(Near(eye->transform()->Position(), {0, 9, 0})) << "it was over before the pause";
  jolt->Stop();
  Run();
  // Empties the log, so that what is read after the next act can only come from the prefab that is
  // missing.
  EXPECT_EQ(log.Take(), "");
  EXPECT_TRUE(Near(seenFrom("Lost.asset"), {0, 9, 0}));
  EXPECT_THAT(log.Take(), testing::HasSubstr("Lost.prefab"));
}

TEST_F(Looks, ACameraThatIsReadyOnlyAfterItsSceneGoesAtARestart) {
  Cast({{"Stage.prefab", R"({"components": {"Camera": {}}})"},
        {"Late.prefab", "{}"},
        {"Cut.prefab", "{}"},
        {"Late.asset", Json(R"({"EntityActCardBattleSkillCamera": {"cameraPrefabName": "Late.prefab"}})")},
        {"Cut.asset", Json(R"({"EntityActCardBattleSkillCamera": {"cameraPrefabName": "Cut.prefab"}})")}});
  manager.LoadScene("Stage.prefab");
  Settle();
  STTask<> preload = EntityActDataExtensions::PreloadAct(&**resources, std::vector<std::string>{"Late.asset"});
  // The scene goes while the camera is still loading. The camera arrives all the same, as the
  // count of 1 shows, and then belongs to no scene that could clear it away; RenewAll has to.
  manager.UnloadScene();
  ASSERT_TRUE(resources->Run([&] {
    Frames();
    return preload.IsCompleted();
  }));
  ASSERT_EQ(Named("Late.prefab").size(), 1u);
  VlkGame::AtRestart::RenewAll();
  EXPECT_TRUE(All().empty());

  preload = EntityActDataExtensions::PreloadAct(&**resources, std::vector<std::string>{"Cut.asset"});
  // Runs no frames while it waits and stops as soon as the entity exists, because the case needs
  // one that is there but not yet loaded when the scene is emptied.
  ASSERT_TRUE(resources->Run([&] { return All().size() == 1; }));
  EXPECT_FALSE(All()[0]->IsLoaded());
  manager.Scene()->Empty();
  EXPECT_TRUE(resources->Run([&] {
    Frames();
    return preload.IsCompleted();
  })) << "it doesn't wait for what has gone";
}

}  // namespace
