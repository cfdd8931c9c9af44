/*
 * Checks the steps that turn, freeze, hide and shake, and those that raise hooks, chiefly for what
 * they leave behind. Acts are paused, sped up, stopped early or robbed of a rider or of camera
 * parts, and afterwards nobody may stay frozen, hidden or displaced. As elsewhere in these tests a
 * frame is an eighth of a second, and trigger times lie between frames so that it is clear which
 * frame sets them off.
 */
#include "facade/CardBattle.h"
#include "host/draw/Camera.h"
#include "scene/acts/ActTest.h"
#include "scene/animation/IAnimationInterface.h"
#include "scene/cameras/BasicCameraFollowTarget.h"
#include "scene/cameras/CameraZoomComponent.h"
#include "scene/entities/VlkEntityAttachment.h"
#include "scene/moving/VlkEntityMoveToDirect.h"

using namespace Velkin::Camera;
using namespace Velkin::Entities;
using namespace Velkin::Entities::Act;
using namespace Velkin::Scenes;
using SlgGame::Facade::CardBattle;

namespace {

using Steps = ActTest;

TEST_F(Steps, TheActorTurnsAttacksFreezesAndVanishes) {
  Cast({{"Act.asset", Json(R"({"EntityActTurnToTarget": {}}, {"EntityActTurnDegree": {"degree": 90, "triggerTime": 0.2}},
                              {"EntityActAnimation": {"animationName": "attack", "crossfadeTime": 0}},
                              {"EntityActPauseAnimation": {"triggerTime": 0.3, "lifeTime": 1, "pauseMove": true}},
                              {"EntityActActorVisible": {"triggerTime": 0.3, "destoryRevert": true}})")},
        {"Turn.asset", Json(R"({"EntityActTurnDegree": {"degree": 90}})")},
        {"Watch.asset", Json(R"({"EntityActTurnToTarget": {"continuous": true}})")},
        {"Hold.asset", Json(R"({"EntityActPauseAnimation": {"forcePause": true, "pauseMove": true}})")}});
  auto* anim = hero->GetComponent<Animation::IAnimationInterface>();
  // The foe also stands 9 higher, but the expected direction is level: turning to a target leaves
  // out the height.
  foe->Position({-5, 9, 0});
  ActPtr run = Play("Act.asset");
  Run();
  EXPECT_TRUE(Near(hero->Orientation(), {-1, 0, 0}));
  EXPECT_EQ(Pose(hero), kAttack);
  run->Pause();
  // Three frames would carry the act past 0.3 seconds, but paused ones don't count. The two after
  // the resume bring it from 0.125 to 0.375, past both the turn at 0.2 and the freeze at 0.3.
  Run(3);
  run->Resume();
  Run(2);
  EXPECT_TRUE(Near(hero->Orientation(), {0, 0, 1}));
  // The whole way is due within one frame, so any frame in which the freeze failed would show in
  // the position.
  hero->GetComponent<VlkEntityMoveToDirect>()->MoveTo({0, 0, 1}, kFrame);
  // Now 1.25 seconds of the act have passed, just short of the 1.3 at which the freeze ends. The
  // attack still stands where two frames had brought it.
  Run(7);
  EXPECT_FLOAT_EQ(anim->GetAnimationNormalizedTime("attack"), 2 * kFrame);
  EXPECT_TRUE(Near(hero->Position(), Vec3(0)) && !hero->RendererProvider()->RenderVisible());
  // Five frames at speed 4 add 2.5 seconds, so the freeze runs out, and the held-up move and the
  // attack can finish before the stop.
  run->PlaySpeed(4);
  Run(5);
  run->Stop();
  EXPECT_EQ(Pose(hero), kStand);
  EXPECT_TRUE(Near(hero->Position(), {0, 0, 1}) && hero->RendererProvider()->RenderVisible());

  Play("Watch.asset");
  Run(2);
  // The hero is at {0, 0, 1} by now, so the foe lies straight along x. The step must turn him
  // again after its trigger, as continuous asks.
  foe->Position({7, 0, 1});
  Run();
  EXPECT_TRUE(Near(hero->Orientation(), {1, 0, 0}));

  EntityPtr shade = Loaded("Shade", Archetypes::DummyActorEntity());
  VlkEntityActExtensions::PlayAct(shade.get(), "Turn.asset");
  Settle();
  Run(2);
  EXPECT_TRUE(Near(shade->Orientation(), {1, 0, 0}));
  // Eight units in one second are one unit a frame. The shade covers a single frame's worth before
  // Hold takes effect, and the frames after that add nothing.
  shade->GetComponent<VlkEntityMoveToDirect>()->MoveTo({0, 0, 8}, 1);
  VlkEntityActExtensions::PlayAct(shade.get(), "Hold.asset");
  Settle();
  Run(3);
  EXPECT_TRUE(Near(shade->Position(), {0, 0, 1})) << "without any animation";

  run = Play("Act.asset");
  Run();
  run->Pause();
  run->Stop();
  EXPECT_FALSE(anim->IsPaused()) << "nobody would ever resume it";
  // Here the pause is older than the act, whose end must therefore not lift it.
  anim->Pause();
  Play("Act.asset")->Stop();
  EXPECT_TRUE(anim->IsPaused()) << "by somebody else";
}

TEST_F(Steps, AFrozenActorAndHisRiderStayFrozenOverAPause) {
  // With a lifeTime of 0 the freeze doesn't run out; it lasts until the act is stopped.
  Cast({{"Act.asset", Json(R"({"EntityActPauseAnimation": {"lifeTime": 0, "pauseMove": true}})")}});
  VlkEntityAttachmentExtensions::AddAttach(hero.get(), foe.get(), "Hand");
  hero->GetComponent<VlkEntityMoveToDirect>()->MoveTo({0, 0, 5}, 10);
  ActPtr run = Play("Act.asset");
  Run();
  const float z = hero->Position().z;
  auto isFrozen = [](const EntityPtr& one) { return one->GetComponent<Animation::IAnimationInterface>()->IsPaused(); };
  // Pausing the whole scene also pauses the animations, and its resume would wake them. The step's
  // own freeze has to outlast that, for the rider as well as for the hero.
  Velkin::Scenes::VlkSceneEntityExtensions::Pause(&manager);
  Run();
  Velkin::Scenes::VlkSceneEntityExtensions::Resume(&manager);
  Run(3);
  EXPECT_TRUE(isFrozen(hero) && isFrozen(foe));
  EXPECT_EQ(hero->Position().z, z);
  run->Stop();
  EXPECT_FALSE(isFrozen(hero) || isFrozen(foe));
}

TEST_F(Steps, WhoLeavesAFrozenAndHiddenActorGoesOnWithIt) {
  Cast({{"Act.asset", Json(R"({"EntityActPauseAnimation": {}}, {"EntityActActorVisible": {"destoryRevert": true}})")},
        {"Strike.asset", Json(R"({"EntityActAnimation": {"animationName": "attack"}})")}});
  VlkEntityAttachmentExtensions::AddAttach(hero.get(), foe.get(), "Hand");
  ActPtr run = Play("Act.asset");
  Run();
  auto* anim = foe->GetComponent<Animation::IAnimationInterface>();
  EXPECT_TRUE(anim->IsPaused() && !foe->RendererProvider()->RenderVisible());
  // The foe leaves while the hero is frozen and hidden, so the act's end no longer finds him among
  // the attachments. He must be moving and visible all the same.
  VlkEntityAttachmentExtensions::Detach(foe.get());
  run->Stop();
  EXPECT_TRUE(!anim->IsPaused() && foe->RendererProvider()->RenderVisible());

  // The same once more, but with the act itself paused instead of a step that freezes: the rider
  // is paused with his carrier and leaves before the resume.
  VlkEntityAttachmentExtensions::AddAttach(hero.get(), foe.get(), "Hand");
  run = Play("Strike.asset");
  Run();
  run->Pause();
  EXPECT_TRUE(anim->IsPaused());
  VlkEntityAttachmentExtensions::Detach(foe.get());
  run->Resume();
  EXPECT_FALSE(anim->IsPaused());
}

TEST_F(Steps, ShakeAndZoomEndWithTheirAct) {
  Cast({{"Act.asset", Json(R"({"EntityActCameraShake": {"lifeTime": 9}},
                              {"EntityActCameraZoom": {"inTime": 0, "outTime": 0, "zoomTarget": 3, "maxTime": 1, "noAutoDestory": true}})")}});
  auto* camera = manager.Camera();
  camera->SwitchCamera(host::GameObject::Create("Eye")->AddComponent<host::Camera>(),
                       Of<BasicFollow::BasicCameraFollowTarget, CameraShakeComponent, CameraZoomComponent>());
  camera->Start();
  // Moves the act and then the camera on, frame by frame, and returns the offset that shake and
  // zoom add up to.
  auto offset = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      Run();
      camera->Update();
    }
    return camera->CameraController()->CameraOffset();
  };
  ActPtr run = Play("Act.asset");
  Vec3 shaken = offset(1);
  run->Pause();
  // With an inTime of 0 the zoom stands at 3 from the first frame, and the shake shows in y. While
  // the act is paused both must hold still.
  EXPECT_TRUE(shaken.y > 0.1f && shaken.z == 3 && Near(offset(3), shaken));
  run->Stop();
  // The shake stops with the act, but noAutoDestory leaves the zoom to its maxTime of 1. Paused
  // frames aside, seven have passed here, or 0.875 seconds; three more make 1.25, and the offset
  // is gone.
  EXPECT_TRUE(Near(offset(6), {0, 0, 3}));
  EXPECT_TRUE(Near(offset(3), Vec3(0)));

  run = Play("Act.asset");
  Run(2);
  // Takes the shake and zoom parts from the camera while an act uses them. The stop must get by
  // without them, and the act played afterwards may log one line only, about the shake.
  camera->ChangeArchetype(nullptr);
  camera->ChangeArchetype(nullptr);
  run->Stop();
  Play("Act.asset");
  Run(2);
  EXPECT_EQ(log.Take(), "摄像机上无法找到CameraShakeComponent组件\n");
}

TEST_F(Steps, HooksAreRaisedAtTheTriggerAtTheEndAndWithTheSpeed) {
  struct Case {
    const char *step, *heard;  // at the start, "/", at speed 2 and the stop
  };
  // Before "/" stands what the first frame raises, after it what the new speed and the stop raise.
  // The screen effect's 0.1 seconds are over within that first frame, hence its early False and
  // another at the stop. The board's trigger at 5 seconds is never reached, yet its False is still
  // heard.
  const Case cases[] = {
      {R"("EntityActCardBattleEventPoint": {"eventId": 7, "eventParam": "x"})", "point 7 x;/"},
      {R"("EntityActCardBattleSkillEffect": {"showType": "Kill", "showParam": "y"})", "tips 3 y;/"},
      {R"("EntityActCardBattleShowName": {"durationTime": 2, "showName": "n", "icon": "i", "uipos": [4, 5]})", "name 2 n i 5;/"},
      {R"("EntityActCardBattleAttacheAnimator": {"attacheName": "w", "animatorName": "flap"})",
       "pace w 1;play w flap;/pace w 2;play w stand;"},
      {R"("EntityActCardBattleCameraFull": {})", "full True;/full False;"},
      {R"("EntityActCardBattleSceneCamera": {"cameraAnimation": "c"})", "speed 1;camera c;/speed 2;"},
      {R"("EntityActCardBattleScreenEffect": {"eventId": 1, "maxTime": 0.1})", "screen 1 True;screen 1 False;/screen 1 False;"},
      {R"("EntityActCardBattleUIPlayAnimation": {"triggerTime": 5})", "/board False;"},
      {R"("EntityActVirtualPosition": {})", "place True;/place False;"},
      {R"("EntityActVirtualPosition": {"isSetToSkillPoint": false})", "/"},
  };
  Files files;
  for (const Case& one : cases) files.push_back({Format("{0}.asset", files.size()), Json("{" + std::string(one.step) + "}")});
  Cast(files);
  auto heard = std::make_shared<std::string>();
  // Adds one call to the text, closed by a semicolon, so that the order of the calls is compared
  // along with their values.
  auto say = [&](const char* format, auto... values) { *heard += Format(format, values...) + ";"; };
  using Text = const std::string&;
  // The lambdas reach hero and say by reference, so they are good only while this test runs. This
  // one also checks who is named: anyone but the hero gives "?" and fails the case.
  CardBattle::SkillPointEvent = {
      heard, [&](IEntity* who, int id, Text text) { say(who == hero.get() ? "point {0} {1}" : "?", id, text); }};
  CardBattle::SkillShowTipsPointEvent = {heard, [&](IEntity*, int kind, Text text) { say("tips {0} {1}", kind, text); }};
  // Of the position only y is written, so [4, 5] shows as 5.
  CardBattle::ShowNameEvent = {heard, [&](IEntity*, float time, Text name, Text icon, const host::Vec2& at) {
                                 say("name {0} {1} {2} {3}", time, name, icon, at.y);
                               }};
  CardBattle::PlayAttacheAnimation = {heard, [&](IEntity*, Text what, Text clip) { say("play {0} {1}", what, clip); }};
  CardBattle::AttacheAnimationSpeed = {heard, [&](IEntity*, Text what, float speed) { say("pace {0} {1}", what, speed); }};
  CardBattle::SetCameraToFull = {heard, [&](bool on) { say("full {0}", on); }};
  CardBattle::PlaySceneCameraAnimation = {heard, [&](Text clip) { say("camera {0}", clip); }};
  CardBattle::SetSceneCameraAnimationSpeed = {heard, [&](float speed) { say("speed {0}", speed); }};
  CardBattle::SetScreenEffect = {heard, [&](TimelineExt::EBattleEvent kind, bool on) { say("screen {0} {1}", kind, on); }};
  CardBattle::SetUILinkPlayAnimation = {heard, [&](bool on) { say("board {0}", on); }};
  CardBattle::SetUnitToSkillPos = {heard, [&](bool on) { say("place {0}", on); }};
  for (const Case& one : cases) {
    // The place of the case in the array is the name of its file, as given when the files were
    // made.
    ActPtr run = Play(Format("{0}.asset", &one - cases));
    Run();
    *heard += "/";
    run->PlaySpeed(2);
    run->Stop();
    // Takes the text and leaves an empty one, so the next case starts afresh.
    EXPECT_EQ(std::exchange(*heard, ""), one.heard);
  }
}

}  // namespace
