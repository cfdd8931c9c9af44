/*
 * Tests the animation widgets against simulated time: a test sets up a component, runs the clock
 * in steps, and compares positions, meshes or the words its callbacks left. The fixture supplies a
 * moving clip, an animator with two states, and helpers to record and read those words. Step
 * lengths are chosen to fall clearly before or after the moment something should happen, so small
 * differences in frame timing don't matter.
 */
#include "game/TimeMod.h"
#include "host/animation/Animation.h"
#include "host/sound/SoundSource.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/testing/ResourcesTest.h"
#include "ui/framework/UIState.h"
#include "ui/widgets/WidgetTest.h"
#include "ui/widgets/anim/AnimatorHelpers.h"
#include "ui/widgets/anim/AnimatorPlayCall.h"
#include "ui/widgets/anim/BezierFly.h"
#include "ui/widgets/anim/GameMapDollyCart.h"
#include "ui/widgets/anim/GameSmoothProgressBar.h"
#include "ui/widgets/anim/MapTranscript.h"
#include "ui/widgets/anim/UIAnimationControlRunTime.h"
#include "ui/widgets/tween/TweenValue.h"

using namespace host;
using namespace VlkGame;
using VkGUI::AnimatorExtension;

namespace {

class Anim : public VkGUI::WidgetTest {
 protected:
  // Moves its object from 0 to 1 on each axis over the given time, so a changed position shows
  // that it has played.
  AnimationClip* Clip(const std::string& name, float seconds) {
    auto* clip = Asset<AnimationClip>();
    clip->Name(name);
    clip->AddTrack({.keys = {{0, Vec3(0)}, {seconds, Vec3(1)}}});
    return clip;
  }
  // Rests, and jumps for a second at the trigger "jump".
  Animator* Jumper() {
    // Jump has no transition back: once it has played, the animator stays in it until told
    // otherwise.
    auto* controller = Asset<AnimatorController>();
    controller->parameters = {{"jump", AnimatorController::Parameter::Kind::Trigger}};
    controller->states = {{.name = "Rest", .transitions = {{.to = "Jump", .duration = 0.2f, .conditions = {{"jump"}}}}},
                          {.name = "Jump", .clip = Clip("Jump", 1)}};
    // An empty string means the controller was accepted.
    EXPECT_EQ(controller->Loaded(), "");
    auto* animator = GameObject::Create("jumper")->AddComponent<Animator>();
    animator->Controller(controller);
    return animator;
  }
  Func<void> Says(std::string word) {
    return [this, word] { heard += word; };
  }
  // Returns only what was said during this run, as long as earlier words were read before.
  std::string After(float seconds) {
    Run(seconds);
    return Heard();
  }
};

TEST_F(Anim, AWatchCallsBackWhenItsStateIsOver) {
  Animator* animator = Jumper();
  // This watch never speaks, because the trigger's watch on the same animator takes its place.
  AnimatorExtension::PlayCallBack(animator, "Rest", Says("replaced"));
  AnimatorExtension::SetTrigger(animator, "jump", [&] {
    heard += "landed";
    // Set from inside a callback, to show that the old watch is gone by then and doesn't take the
    // new one with it.
    AnimatorExtension::PlayCallBack(animator, Says("again"));
  });
  // Jump lasts 1 second: nothing at 0.9, landed by 1.2. The replay takes another second, so it is
  // silent at 1.9 and done by 2.4.
  EXPECT_EQ(After(0.9f), "");
  EXPECT_EQ(After(0.3f), "landed");
  EXPECT_EQ(After(0.7f), "");
  EXPECT_EQ(After(0.5f), "again");
  AnimatorExtension::PlayCallBack(animator, Says("removed"));
  AnimatorExtension::RemovePlayCallBack(animator);
  EXPECT_EQ(After(2), "");

  AnimatorExtension::ResetToBeginning(animator);
  AnimatorExtension::OnOver(animator, true, [] { throw std::runtime_error("left early"); });
  // This update lets the watch note that it follows Jump. Without it, the watch would first look
  // after the switch and follow Rest instead.
  Run(0);
  animator->Play("Rest");
  Run(0);
  // The watch ends because its state was left, and the exception from its action is logged rather
  // than thrown out of the update.
  EXPECT_THAT(log.Take(), testing::HasSubstr("left early"));
  AnimatorExtension::OnOver(animator, true, Says("gone"));
  // A watch whose animator has been destroyed is dropped without calling its action.
  DestroyNow(animator->gameObject());
  EXPECT_EQ(After(2), "");
}

TEST_F(Anim, PlayForwardKeepsAFadingStateWhereItIs) {
  Animator* animator = Jumper();
  animator->Play("Jump", 0.5f);
  animator->CrossFade("Rest", 1);
  AnimatorExtension::PlayForward(animator);
  // The time stays at 0.5 and no next state remains, so the fade to Rest was cut off without
  // restarting Jump.
  EXPECT_FLOAT_EQ(animator->CurrentState().normalizedTime, 0.5f);
  EXPECT_EQ(animator->NextState().shortNameHash, 0);
}

TEST_F(Anim, AnIdlerPlaysNowAndThen) {
  // With an empty default state nothing is played afterwards, so Jump stays current, but its time
  // of 1 or more counts as rest.
  for (const char* back : {"Rest", ""}) {
    Animator* animator = Jumper();
    auto* idler = animator->gameObject()->AddComponent<RandomAnimationTrigger>();
    idler->defaultState = back;
    idler->animationStateName = "Jump";
    // Equal bounds turn the random wait into a fixed 2 seconds.
    idler->minTime = idler->maxTime = 2;
    // Off and on again, so that OnEnable looks up the clip's length and starts the loop with the
    // fields just set.
    idler->Enabled(false);
    idler->Enabled(true);
    Run(0.25f);
    for (int second = 0; second < 7; ++second, Run(1)) {
      AnimatorStateInfo state = animator->CurrentState();
      heard += state.IsName("Jump") && state.normalizedTime < 1 ? "J" : ".";
    }
    // Each round is 2 seconds of waiting and 1 of Jump. Samples fall at 0.25, 1.25 and so on;
    // those at 2.25 and 5.25 hit Jump.
    EXPECT_EQ(Heard(), "..J..J.");
  }
}

TEST_F(Anim, AScreenWaitsForItsLongestClip) {
  auto* control = screen->AddComponent<UIAnimationControlRunTime>();
  for (float seconds : {1.2f, 0.5f}) {
    auto* animation = Add<Animation>(screen, "Part");
    animation->AddClip(Clip("In", seconds), "In");
    control->ShowPlayList.push_back({animation, "In", seconds});
  }
  // The hide list is empty, so there is nothing to wait for; showing takes the longer of 1.2 and
  // 0.5.
  EXPECT_EQ(control->OnEnterStyle(VkGUI::UITweener::Style::OnHide), 0);
  EXPECT_EQ(control->OnEnterStyle(VkGUI::UITweener::Style::OnShow), 1.2f);
  Animation* last = control->ShowPlayList[1].AnimationCom;
  EXPECT_TRUE(last->IsPlaying("In"));

  last->Clip(last->GetClip("In"));
  // Stopped on purpose, so that the check below proves the speed was set back to 1.
  last->FindState("In")->speed = 0;
  UIState::GameStateAnim entry;
  entry.gameObject = last->gameObject();
  entry.Set(nullptr);
  EXPECT_EQ(last->FindState("In")->speed, 1) << "a state plays its clip at the usual speed";
}

TEST_F(Anim, WhatLeftWithItsScreenComesBackWithIt) {
  auto* control = screen->AddComponent<UIAnimationControlRunTime>();
  auto* animation = Add<Animation>(screen, "Part");
  animation->AddClip(Clip("Out", 0.5f), "Out");
  control->HidePlayList = {{animation, "Out", 0.5f}};
  const Vec3 place = animation->transform()->LocalPosition();
  for (float seconds : {0.2f, 1.0f}) {  // still on its way out, and gone
    control->OnEnterStyle(VkGUI::UITweener::Style::OnHide);
    Run(seconds);
    EXPECT_NE(animation->transform()->LocalPosition(), place);
    control->OnEnterStyle(VkGUI::UITweener::Style::OnShow);
    Run(0.1f);
    // Showing has no clip of its own here, so the place must come back from what was kept when
    // hiding began.
    EXPECT_EQ(animation->transform()->LocalPosition(), place);
  }
}

TEST_F(Anim, AFlightSwingsOutAndArrives) {
  auto* fly = GameObject::Create("chip")->AddComponent<BezierFly>();
  fly->Fly({100, 0, 0}, {});
  // With no tween called "fly" the flight only logs an error, and its callback isn't called.
  EXPECT_EQ(log.Take(), "ChargeChipFlyEffect : fly tween 丢失\n");
  auto* tween = fly->gameObject()->AddComponent<TweenComponent>();
  tween->id = "fly";
  tween->kind = TweenComponent::Kind::Bezier;
  tween->ease = EaseType::linear;
  fly->JumpCurve = AnimationCurve::Line();
  fly->Fly({100, 0, 0}, [&](BezierFly* arrived) { heard += Format("at {0}", arrived->transform()->Position().x); });
  // The way is 100 long and the curve gives 100 / 200 = 0.5, so the first control lies 50 out at
  // -45 degrees: 35.355 on each axis. The second lies 33.3 back from the target, which is 23.547
  // on each axis.
  EXPECT_LT(glm::distance(tween->firstControl, Vec2(35.355f, -35.355f)), 0.01f);
  EXPECT_LT(glm::distance(tween->secondControl, Vec2(76.453f, 23.547f)), 0.01f);
  // 100 units at a speed of 50 take 2 seconds.
  EXPECT_EQ(After(1.9f), "");
  EXPECT_EQ(After(0.2f), "at 100");
}

TEST_F(Anim, ACartKeepsToItsPathAndTheGround) {
  auto* cart = GameObject::Create("cart")->AddComponent<GameMapDollyCart>();
  cart->m_Path = GameObject::Create("path")->AddComponent<SmoothPath>();
  cart->m_Path->Waypoints({{0, 9, 0}, {4, 9, 0}, {10, 9, 0}});
  auto* ground = GameObject::Create("ground")->AddComponent<BoxCollider>();
  // Centred on the origin, the box reaches from -4 to 4 with its top at 1. So the cart stands at
  // height 1 at x = 3, and keeps the path's height of 9 beyond the box.
  ground->Size({8, 2, 8});
  cart->meshCollider = ground;
  cart->m_Speed = 3;
  // At 3 units a second the fourth step would reach 12, but the open path ends at 10.
  for (Vec3 place : {Vec3(3, 1, 0), Vec3(6, 9, 0), Vec3(9, 9, 0), Vec3(10, 9, 0)}) {
    Run(1);
    EXPECT_LT(glm::distance(cart->transform()->Position(), place), 0.02f) << place.x;
    EXPECT_NEAR(cart->transform()->Forward().x, 1, 0.001f);
  }
  cart->m_Path->Looped(true);
  cart->m_PositionUnits = SmoothPath::PositionUnits::PathUnits;
  // On a loop of 3 waypoints, -1 wraps round to number 2, the last one.
  cart->SetCartPosition(-1);
  EXPECT_EQ(cart->transform()->Position(), Vec3(10, 9, 0));
}

TEST_F(Anim, RoutesComeFromTheirAssetAndChangeTheirLooks) {
  std::string line = R"({"vertList": [[0, 0], [0, 1], [1, 0]], "triangleList": [0, 1, 2, 0, 1, 2, 0, 1, 2]})";
  Velkin::Resources::ResourcesTest resources(
      {{"ui/MapTranscript.asset", R"({"MapTranscriptData": {"properties": [)" + line + "," + line + "]}}"}});
  auto* map = Add<MapTranscript>(screen, "Map");
  Add<VkGUI::PolygonUI>(map->gameObject(), "TemplateViewport");
  Node(map->gameObject(), "TemplateEffect")->SetActive(false);
  map->Zarn_UI_Map_Line1 = Asset<Material>("ui");
  map->OnComplete = Says("loaded");
  EXPECT_EQ(After(0), "loaded");
  auto* second = map->transform()->Find("TemplateViewport_1")->GetComponent<VkGUI::PolygonUI>();
  EXPECT_EQ(second->Mesh().triangles.size(), 9u);

  // Lines count from 0 and there are two, so 2 does nothing and its callback stays silent.
  map->PlayCoverAnimation(2, true, 1, Says("no such line"));
  map->SetColor(1, {1, 0, 0, 1});
  map->PlayCoverAnimation(1, true, 1, Says("covered"));
  EXPECT_EQ(After(0.6f), "");
  Transform* cover = map->transform()->Find("TemplateViewport_Play_1");
  // At 0.6 of the second, 2 of the 3 triangles have moved to the cover: 6 indices there and 3 left
  // here.
  EXPECT_EQ(second->Mesh().triangles.size(), 3u);
  EXPECT_EQ(cover->GetComponent<VkGUI::PolygonUI>()->Mesh().triangles.size(), 6u);
  EXPECT_EQ(cover->GetComponent<VkGUI::PolygonUI>()->Color(), second->Color());
  EXPECT_TRUE(cover->Child(0)->gameObject()->ActiveSelf());
  EXPECT_EQ(After(0.6f), "covered");
  // When it is over, the line wears the new material and the cover is gone.
  EXPECT_TRUE(second->Material() == map->Zarn_UI_Map_Line1 && !map->transform()->Find("TemplateViewport_Play_1"));
  DestroyNow(map->gameObject());
  resources->ForceGC();
  // Destroying the map gave up its hold on the asset, so the collection could unload it.
  EXPECT_NE(resources->GetAssetLoadingProgress("MapTranscript.asset"), 1);
}

TEST_F(Anim, RoutesThatOutlastARestartLeaveTheirAssetToOthers) {
  Velkin::Resources::ResourcesTest resources({{"ui/MapTranscript.asset", R"({"MapTranscriptData": {}})"}});
  auto* map = Add<MapTranscript>(screen, "Map");
  After(0);
  resources.BeginAnew();
  resources->GetAssetSync("MapTranscript.asset");
  map->ClearData();
  // The one reference belongs to the load after the restart. The map's own hold was on the earlier
  // manager, and clearing it must not take this one away.
  EXPECT_EQ(resources->FindAsset("MapTranscript.asset")->Reference(), 1);
}

TEST_F(Anim, ABarFillsByTheServersClock) {
  auto bar = GameUIComponent::Make<SlgGame::GameSmoothProgressBar>(Add<Slider>(screen, "Bar")->gameObject(), nullptr, nullptr);
  bar->IsOnShow = true;
  // The clock is set in milliseconds, to second 1000. The last argument of StartPlay tells whether
  // its times are in seconds.
  SlgGame::TimeMod::Inst().OnSyncServerTime(1'000'000, 0, 0, false);
  bar->StartPlay(999, 10, Says("past"), true);
  // An end that has already passed fills the bar at once, without the callback.
  EXPECT_EQ(bar->Value(), 1);
  bar->StartPlay(1'002'000, 4000, [&] {
    heard += "full";
    bar->StartPlay(1004, 2, Says("next"), true);
  });
  // 2 of the 4 seconds are left, so the bar starts half full; a second later it is at three
  // quarters.
  EXPECT_EQ(bar->Value(), 0.5f);
  EXPECT_EQ(After(1), "");
  EXPECT_NEAR(bar->Value(), 0.75f, 0.03f);
  EXPECT_EQ(After(1.2f), "full");
  EXPECT_EQ(After(2), "next");
  // With no follow-up started, a finished bar goes back to 0.
  EXPECT_EQ(bar->Value(), 0);
  bar->StartPlay(1005, 2, [&] { bar->StartPlay(1000, 2, {}, true); }, true);
  Run(2);
  // The callback's own StartPlay filled the bar, and the reset after a finished run must not
  // overwrite that.
  EXPECT_EQ(bar->Value(), 1) << "the next one was over by then";
  bar->StartPlay(1008, 2, Says("hidden"), true);
  bar->SetVisible(false);
  // A hidden bar doesn't call back, even though its end passes meanwhile.
  EXPECT_EQ(After(2), "");
}

TEST_F(Anim, ASoundThatFadesOutIsSwitchedOff) {
  auto* source = screen->AddComponent<AudioSource>();
  VkGUI::TweenVolume::Begin(screen, 1, 0);
  Run(0.5f);
  EXPECT_TRUE(std::abs(source->Volume() - 0.5f) < 0.1f && source->Enabled());
  Run(0.6f);
  EXPECT_FALSE(source->Enabled());
  auto* lost = VkGUI::TweenVolume::Begin(Node(screen, "Mute"), 1, 1);
  Run(0.2f);
  // Without a sound source on its node the tween switches itself off and logs why.
  EXPECT_FALSE(lost->Enabled());
  EXPECT_THAT(log.Take(), testing::HasSubstr("needs a sound source"));
}

}  // namespace
