/*
 * Plays effect components through simulated time and compares what they leave: positions, scales,
 * alphas, colours, widths and which objects show. A test builds a small scene, starts a component,
 * lets frames go by with Pass, which takes the seconds in all and the number of frames they are
 * split into, and reads the result. Callbacks append words to a string or raise a counter, so one
 * comparison covers their order and their number. Some state outlives a test's objects, such as
 * the view distance watcher and the timers; the tests that use it clear it or shut it down
 * themselves.
 */
#include "engine/core/TimerMod.h"
#include "engine/core/facade/Common.h"
#include "facade/BigScene.h"
#include "facade/Quality.h"
#include "game/Profiles.h"
#include "host/animation/SkinnedMeshRenderer.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/Font.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/MeshRenderer.h"
#include "host/particles/LineRenderer.h"
#include "host/testing/Media.h"
#include "render/effects/BurnEffectController.h"
#include "render/effects/CSMapObjectScale.h"
#include "render/effects/CSMatColorIndensity.h"
#include "render/effects/CSPlayFly.h"
#include "render/effects/CSPlayPickFollow.h"
#include "render/effects/CSPlayResourceCollect.h"
#include "render/effects/CSStandardFade.h"
#include "render/effects/CSViewLod.h"
#include "render/effects/DecalSkinnedAssetData.h"
#include "render/effects/EffectDelay.h"
#include "render/effects/FxUIControllers.h"
#include "render/effects/LayoutMaxSize.h"
#include "render/effects/MaterialProps.h"
#include "render/effects/PrefabQualityAdaptive.h"
#include "render/effects/RenderRequests.h"
#include "render/testing/RenderTest.h"
#include "worldmap/scene/systems/ViewDistWatcher.h"

using namespace host;
using namespace SlgGame;
using Map = Velkin::BigSceneFx::Facade::Common;
using testing::HasSubstr;

namespace {

struct Components : RenderTest {
  template <class T = MeshRenderer>
  T* Surface(Transform* parent = nullptr) {
    auto* renderer = New(parent)->AddComponent<T>();
    // A new material for each call, so that a queue or a number set on one renderer's shared
    // material doesn't show on another's.
    renderer->SharedMaterial(Make<Material>());
    return renderer;
  }
  static GameObject* Widget(Vec3 position) {
    GameObject* widget = GameObject::CreateWith<RectTransform>("widget");
    widget->transform()->Position(position);
    return widget;
  }
};

TEST_F(Components, IconsArriveInEveryStyleAlsoInLargeSteps) {
  using Style = CSPlayFly::FlyStyle;
  // Beside each style stands the place after 0.1 s, half of the way. On the curve the control
  // point (0, 800) then weighs 1/2 and the target (1000, 0) 1/4, which gives (250, 400). The
  // parabola has its full height of 70 there.
  for (auto [style, halfway] : {std::pair(Style::LinnerAcceler, Vec3(500, 0, 0)),
                                {Style::Bezier2Curve, {250, 400, 0}},
                                {Style::ParabolaForward, {500, 70, 0}}}) {
    auto* fly = New()->AddComponent<CSPlayFly>();
    Transform* icon = New(fly->transform())->transform();
    std::string calls;
    fly->PlayAnimation({.target = Widget({1000, 0, 0}),
                        .changeEffect = [&] { calls += "flies "; },
                        .finish = [&] { calls += "lands"; },
                        .speedBase = 0.2f,
                        .acceler = 0.3f,
                        .direct = true,
                        .flyStyle = style,
                        .bezierControl1 = {0, 800, 0},
                        .parabolaHeight = 70});
    Pass(0.1f);
    EXPECT_THAT(icon->Position(), Near(halfway));
    // One frame of 0.1 s covered half of the way, so these steps are coarse; the icon must still
    // stop at the target and report its landing once.
    Pass(1, 10);
    EXPECT_THAT(icon->Position(), Near(Vec3(1000, 0, 0)));
    EXPECT_EQ(calls, "flies lands");
  }
}

TEST_F(Components, AnIconHopsAndStaysBeforeItFlies) {
  auto* fly = New()->AddComponent<CSPlayFly>();
  fly->PlayAnimation({});
  EXPECT_THAT(log.Take(), HasSubstr("Please Give the Fly GameObject a Child!"));
  Transform* icon = New(fly->transform())->transform();
  std::string calls;
  GameObject* mine = New();
  // Waiting 0.5 s, growing 0.2 s and staying 1 s make 1.7 s before the flight. The check after 1.2
  // s falls into the stay, the one after 1.9 s behind it.
  fly->PlayAnimationWithStay(
      {.target = Widget({1000, 0, 0}), .followTarget = mine, .changeEffect = [&] { calls += "flies"; }, .tweenStay = 0.5f},
      {.tweenEndPos = {0, 60, 0},
       .airStayAct = [&] { calls += "grown "; },
       .airStayScaleTo = 2,
       .airStay = 1,
       .airScaleDuration = 0.2f});
  // The followed object dies before the first frame. That is reported once, not again in the 24
  // frames after it, and the hop goes on.
  DestroyNow(mine);
  Pass(0);
  EXPECT_THAT(log.Take(), HasSubstr("follows is gone"));
  Pass(1.2f, 24);
  EXPECT_THAT(log.Take(), testing::Not(HasSubstr("follows is gone")));
  EXPECT_EQ(std::tuple(calls, icon->Position(), icon->LocalScale()), std::tuple("grown ", Vec3(0, 60, 0), Vec3(2)));
  Pass(0.7f, 14);
  EXPECT_EQ(calls, "grown flies");
}

TEST_F(Components, AnIconFromAPoolFliesAsTheFirstTime) {
  auto* fly = New()->AddComponent<CSPlayFly>();
  Transform* icon = New(fly->transform())->transform();
  icon->LocalPosition({0, 5, 0});
  icon->LocalScale(Vec3(3));
  auto* group = icon->gameObject()->AddComponent<CanvasGroup>();
  // Each round leaves the icon near the target with alpha 0, then switches the object off and on
  // as a pool would. The second round must find the pose set above before a frame has passed.
  for (int i = 0; i < 2; ++i) {
    fly->PlayAnimationWithGuide({.target = Widget({1000, 0, 0}), .scaleTo = 0.1f, .speedBase = 0.5f, .tweenStay = 0.5f});
    EXPECT_EQ(std::tuple(icon->LocalPosition(), icon->LocalScale(), group->Alpha()), std::tuple(Vec3(0, 5, 0), Vec3(3), 1.0f)) << i;
    Pass(2, 40);
    EXPECT_GT(icon->Position().x, 900);
    group->Alpha(0);
    Transform* copy = GameObject::Instantiate(fly->gameObject())->transform()->Child(0);
    EXPECT_TRUE(copy->LocalPosition() == Vec3(0, 5, 0) && copy->GetComponent<CanvasGroup>()->Alpha() == 1) << "it doesn't fly";
    fly->gameObject()->SetActive(false);
    fly->gameObject()->SetActive(true);
  }
  std::string calls;
  fly->PlayAnimationWithStay({.target = Widget({1000, 0, 0}), .changeEffect = [&] { calls += "flies "; }, .tweenStay = 0.5f},
                             {.tweenEndPos = {0, 60, 0},
                              .airStayAct = [&] { calls += "grown"; },
                              .airStayScaleTo = 2,
                              .airStay = 2,
                              .airScaleDuration = 1});
  // After 1 s the wait of 0.5 s is over but the growth of 1 s isn't, so the icon is switched off
  // between two sizes with airStayAct still due.
  Pass(1, 20);
  fly->gameObject()->SetActive(false);
  fly->gameObject()->SetActive(true);
  // This wait of 5 s outlasts the 2 s played, so a changed scale or a word in calls could come
  // only from the flight before.
  fly->PlayAnimationWithGuide({.target = Widget({1000, 0, 0}), .tweenStay = 5});
  Pass(2, 20);
  EXPECT_EQ(std::tuple(calls, icon->LocalScale()), std::tuple("", Vec3(3))) << "that flight is over with its user";
  fly->PlayAnimation({.target = Widget({1000, 0, 0}), .finish = [&] { calls += "lands"; }, .direct = true});
  Pass(0.1f);
  fly->gameObject()->SetActive(false);
  fly->gameObject()->SetActive(true);
  Pass(2, 60);
  EXPECT_EQ(calls, "") << "so is one that had begun";
}

// A callback may start the next flight from inside the present one. What remains of the old flight
// must not disturb the new one.
TEST_F(Components, WhoeverHearsOfAnIconMaySendItAnew) {
  auto* fly = New()->AddComponent<CSPlayFly>();
  New(fly->transform());
  GameObject* counter = Widget({1000, 0, 0});
  int landed = 0;
  auto sendAnew = [&] {
    fly->PlayAnimationWithGuide({.target = counter, .finish = [&] { ++landed; }, .speedBase = 1, .tweenStay = 1});
  };
  for (bool rests : {false, true}) {
    landed = 0;
    if (rests) fly->PlayAnimationWithStay({.target = counter}, {.airStayAct = sendAnew});
    else fly->PlayAnimation({.target = counter, .changeEffect = sendAnew, .direct = true});
    // The new flight waits 1 s, so nothing can have landed after 0.8 s; after 1.8 s it has,
    // exactly once.
    Pass(0.8f, 8);
    EXPECT_EQ(landed, 0) << rests;
    Pass(1, 10);
    EXPECT_EQ(landed, 1) << rests;
  }
}

TEST_F(Components, AnIconThatIsSentAgainWhileItWaitsFliesOnce) {
  auto* fly = New()->AddComponent<CSPlayFly>();
  New(fly->transform());
  int flights = 0;
  // The sends come at 0 and 0.3 s. At 0.6 s the first wait of 0.5 s would be over, yet nothing has
  // left, because the second send replaced it and waits until 0.8 s.
  for (int i = 0; i < 2; ++i) {
    fly->PlayAnimationWithGuide({.target = Widget({1000, 0, 0}), .changeEffect = [&] { ++flights; }, .tweenStay = 0.5f});
    Pass(0.3f, 3);
  }
  EXPECT_EQ(flights, 0);
  Pass(2, 20);
  EXPECT_EQ(flights, 1);
}

TEST_F(Components, AnIconWhoseScreenClosedWhileItWaitedFliesWhenThatOpensAgain) {
  GameObject* screen = New();
  auto* fly = New(screen->transform())->AddComponent<CSPlayFly>();
  New(fly->transform());
  int landed = 0;
  fly->PlayAnimationWithGuide({.target = Widget({1000, 0, 0}), .finish = [&] { ++landed; }, .tweenStay = 0.5f});
  Pass(0.1f);
  // Here an object above is switched off, not the component's own as in the pool test, and the
  // flight must outlive that. It stays closed for longer than the whole wait.
  screen->SetActive(false);
  Pass(1);
  screen->SetActive(true);
  Pass(2, 60);
  EXPECT_EQ(landed, 1);
}

TEST_F(Components, APickupFollowsItsCollectorAndFinishesOnce) {
  auto* pickup = New()->AddComponent<CSPlayPickFollow>();
  GameObject* collector = New();
  collector->transform()->Position({5, 0, 5});
  int finished = 0;
  pickup->PlayAnimation(collector, 0.1f, 0.1f, 0, 0.5f, [&] { ++finished; });
  // The collector moves about 10.8 units after the start, so a pickup that only remembered the
  // first place would miss the 0.2 allowed below.
  collector->transform()->Position({-5, 0, 9});
  Pass(2, 60);
  EXPECT_LE(glm::distance(pickup->transform()->Position(), Vec3(-5, 0, 9)), 0.2f);
  EXPECT_EQ(finished, 1);
}

TEST_F(Components, CollectedParticlesReportTheFirstAndTheLast) {
  ResourceCollectProfile::Default = Make<ResourceCollectProfile>();
  ResourceCollectContinuousProfile::Default = Make<ResourceCollectContinuousProfile>();
  // Set up to do nothing by itself: it neither starts nor loops, and its particles get no speed,
  // so the motion has to come from the collecting component.
  auto emitter = [] {
    return Add<ParticleSystem>([](ParticleSystem& particles) {
      particles.Main().loop = particles.Main().playOnAwake = false;
      particles.Main().startSpeed = 0;
      particles.Emission() = {.rateOverTime = 0, .bursts = {{0, 1}}};
    });
  };
  for (bool stream : {false, true}) {
    // Without a counter to fly to, no first arrival is reported, but the last call still comes, so
    // a caller that waits for the end gets it.
    for (GameObject* counter : {Widget({300, 0, 0}), (GameObject*)nullptr}) {
      std::string calls;
      Func<void> first = [&] { calls += "first "; }, last = [&] { calls += "last"; };
      ParticleSystem* coins = emitter();
      if (stream)
        coins->gameObject()->AddComponent<CSPlayResourceCollectContinuous>()->PlayAnimation(counter, nullptr, first, last, 6, 1, 0,
                                                                                            0);
      else coins->gameObject()->AddComponent<CSPlayResourceCollect>()->PlayAnimation(counter, nullptr, first, last, 6, 0, 0);
      Pass(0.2f, 6);
      EXPECT_EQ(calls, "");
      Pass(4.5f, 270);
      EXPECT_EQ(calls, counter ? "first last" : "last");
      EXPECT_EQ(coins->ParticleCount(), 0);
    }
  }
}

TEST_F(Components, TheViewLevelSwitchesObjectsAndRenderers) {
  GameObject *wide = New(), *afterGap = New(), *near = New();
  Renderer* glow = Surface();
  Add<CSViewLod>([&](auto& lod) {
    lod.ViewLod1 = lod.ViewLod3 = {wide};
    lod.ViewLod2 = {nullptr, afterGap};
    lod.ViewLod4 = {afterGap};
  });
  Add<CSMapEffectCtrl>([&](auto& lod) { lod.ItemList = {{glow, 2, 3}}; });
  Add<CSViewLodSimple>([&](auto& lod) {
    lod.Near = {near};
    lod.SwitchViewDist = 0;
  });
  Pass(0);
  // The digits stand for wide, afterGap, near and glow. At level 2 afterGap stays hidden although
  // it is listed there, behind a null entry, and wide still shows. The range 2 to 3 of glow
  // includes both ends.
  for (auto [level, shown] : {std::pair(1, "1010"), {2, "1011"}, {3, "1001"}, {4, "0100"}}) {
    Map::OnViewLodChanged(level);
    EXPECT_EQ(Format("{0}{1}{2}{3}", +wide->ActiveSelf(), +afterGap->ActiveSelf(), +near->ActiveSelf(), +glow->Enabled()), shown);
  }
}

TEST_F(Components, PooledModelsSwitchByDistanceOnTheNextMapToo) {
  auto& watcher = Velkin::BigSceneFx::ViewDistWatcher::Inst();
  watcher.Clear();
  GameObject *near = New(), *far = New();
  auto* model = Add<CSViewLodSimple>([&](auto& lod) {
                  lod.Near = {near};
                  lod.Far = {far};
                })->gameObject();
  Pass(0);
  for (bool nextMap : {false, true}) {
    model->SetActive(false);
    // A new map clears the watcher while the model is switched off, so switching it on has to
    // register it again. Without the clear it must not be registered twice.
    if (nextMap) watcher.Clear();
    model->SetActive(true);
    // Both are set the wrong way round, so the check passes only if the watcher's update really
    // switches them.
    near->SetActive(false);
    far->SetActive(true);
    watcher.Update();
    EXPECT_TRUE(near->ActiveSelf() && !far->ActiveSelf()) << nextMap;
    EXPECT_EQ(watcher.TotalHandlerCount(), 1);
  }
}

TEST_F(Components, ModelsAndLinesGrowWithTheDistance) {
  float distance = 72.5f;
  auto* line = Surface<LineRenderer>();
  Map::GetViewDist = {line, [&] { return distance; }};
  line->gameObject()->AddComponent<CSMarchlineScale>();
  // Off and on is what a pooled line goes through. Its width must then follow the distance again,
  // although the distance itself hasn't changed.
  line->gameObject()->SetActive(false);
  line->EndWidth(5);  // for another route
  line->gameObject()->SetActive(true);
  EXPECT_FLOAT_EQ(line->EndWidth(), 0.55f);
  auto* model = Add<CSMapObjectScale>([](auto& scale) {
    scale.UseMapLodProfilesViewDistances = false;
    scale.endViewDistance = 145;
    scale.endLocalScale = Vec3(3);
  });
  // The distance 72.5 is half of 145, so the scale lies midway between 1 and 3.
  EXPECT_EQ(model->transform()->LocalScale(), Vec3(2));
  model->transform()->LocalScale(Vec3(1));
  Pass(0.1f);
  EXPECT_EQ(model->transform()->LocalScale(), Vec3(2));
  // 77 is only 4.5 away from 72.5 and leaves the width as it was; 500 and 0 give the widest and
  // the narrowest line. The texture scale is the inverse of the width, 10 at 0.1.
  for (auto [to, width] : {std::pair(77.0f, 0.55f), {500, 1}, {0, 0.1f}}) {
    Map::OnViewDistChanged(to);
    EXPECT_FLOAT_EQ(line->EndWidth(), width);
    EXPECT_FLOAT_EQ(line->SharedMaterial()->GetTextureScale("_BaseMap").x, 1 / width);
  }
  EXPECT_FALSE(New()->AddComponent<CSMapObjectScale>()->Enabled());
}

TEST_F(Components, GroundBurnsStaysFadesAndStartsAnew) {
  GameObject* place = New();
  Renderer* ground = Surface(place->transform());
  ground->SharedMaterial()->SetFloat("Opacity", 0.8f);
  auto* fire = New(place->transform())->AddComponent<ParticleSystem>();
  auto* burn = Add<BurnEffectController>(
      [&](auto& burn) {
        burn.burnedGroundRender = ground;
        burn.fireParticle = fire;
        burn.transform()->LocalScale({3, 1, 2});
      },
      place);
  // Lets time pass and packs three readings into one vector: the radius of the fire and two
  // numbers of the ground's material.
  auto after = [&](float seconds) {
    Pass(seconds);
    return Vec3(fire->Shape().radius, ground->Material()->GetFloat("Vector1_203A856F"), ground->Material()->GetFloat("Opacity"));
  };
  // The readings fall at 3, 12, 17 and 18.25 s since the start: the fire has half its radius, then
  // all of it, nothing changes, and at last half of the opacity is gone.
  EXPECT_THAT(after(3), Near(Vec3(0.5f, 0.488f, 0.8f)));
  GameObject* early = GameObject::Instantiate(place);
  EXPECT_THAT(after(9), Near(Vec3(1, 0.4f, 0.8f)));
  EXPECT_THAT(after(5), Near(Vec3(1, 0.4f, 0.8f)));
  EXPECT_THAT(after(1.25f), Near(Vec3(1, 0.4f, 0.4f)));
  EXPECT_EQ(early->GetComponentInChildren<ParticleSystem>()->Shape().radius, 1);
  // Taken in mid-fade, this copy must begin with the full 0.8 and not with the 0.4 that its source
  // shows.
  EXPECT_EQ(GameObject::Instantiate(place)->GetComponentInChildren<Renderer>()->Material()->GetFloat("Opacity"), 0.8f);
  burn->Enabled(false);
  burn->Enabled(true);
  EXPECT_THAT(after(0), Near(Vec3(0, 0.7f, 0.8f)));
}

TEST_F(Components, AFadeEndsOpaqueAndStopsItsOpposite) {
  Renderer* wall = Surface();
  auto* fade = wall->gameObject()->AddComponent<CSStandardFade>();
  std::string calls;
  fade->StartFadeOut(1, [&] { calls += "out"; });
  // Called before a frame has passed, this must win: after 0.5 s of 2 s alpha is 0.25, where the
  // fade out would give 0.5. The callback of the stopped fade is dropped.
  fade->StartFadeIn(2, [&] { calls += "in"; });
  auto look = [&] { return std::pair(wall->Material()->GetColor("_Color").a, wall->Material()->RenderQueue()); };
  Pass(0.5f);
  EXPECT_EQ(look(), std::pair(0.25f, 3000));
  Pass(2, 4);
  EXPECT_EQ(look(), std::pair(1.0f, 2000));
  EXPECT_EQ(calls, "in");
  fade->StartFadeOut(1, {});
  Pass(0.5f);
  // A copy made during a fade must not inherit the fade's queue, 3000, but have the 2000 of a
  // whole wall.
  EXPECT_EQ(GameObject::Instantiate(wall->gameObject())->GetComponent<Renderer>()->Material()->RenderQueue(), 2000);
  wall->gameObject()->SetActive(false);
  wall->gameObject()->SetActive(true);
  EXPECT_EQ(look().second, 2000) << "hidden half-way, it shows whole again";
}

TEST_F(Components, APartShowsLaterAndGoesAgain) {
  VlkGame::TimerMod& timers = VlkGame::TimerMod::Inst();
  timers.Start();
  Ref<GameObject> part = New();
  Add<EffectDelay>([&](auto& delay) {
    delay.DelayShowObj = part;
    delay.DelayTime = 0.5f;
    delay.TotalTime = 1;
    delay.DestroyObj = true;
  });
  auto after = [&](float seconds) {
    Pass(seconds);
    timers.Update();
    // Takes the queue out before running it, so that whatever these calls put off again lands in a
    // fresh one.
    std::exchange(VlkGame::Facade::Common::External::NextFrameExecute, {})();
    Pass(0);
    return !part ? "gone" : part->ActiveSelf() ? "shown" : "hidden";
  };
  // Read at 0.4, 0.6 and 1.1 s. TotalTime counts from the start; counted from the showing, the
  // part would last until 1.5 s.
  EXPECT_STREQ(after(0.4f), "hidden");
  EXPECT_STREQ(after(0.2f), "shown");
  EXPECT_STREQ(after(0.5f), "gone");
  timers.Dispose();
}

TEST_F(Components, APartThatWouldHideItsOwnDelayShowsAtOnce) {
  GameObject* above = New();
  // The delay sits below the object it should hide. Hiding that would switch off the delay too, so
  // the object stays on and a message is logged.
  Add<EffectDelay>([&](auto& delay) { delay.DelayShowObj = above; }, New(above->transform()));
  EXPECT_TRUE(above->ActiveSelf());
  EXPECT_THAT(log.Take(), HasSubstr("[EffectDelay]"));
}

TEST_F(Components, EffectsOnScreensTakeTheFaintestGroup) {
  auto *outer = Widget(Vec3(0))->AddComponent<CanvasGroup>(), *inner = Widget(Vec3(0))->AddComponent<CanvasGroup>();
  inner->transform()->Parent(outer->transform());
  outer->Alpha(0.5f);
  inner->Alpha(0.8f);
  Renderer* glow = Surface(inner->transform());
  glow->SharedMaterial()->SetFloat("_Alpha", 1);
  Add<FxUIColorController>(
      [](auto& fx) {
        fx.PropertyName = "_Tint";
        fx.UseHDRColor = true;
        fx.hdrColor = {2, 0, 0, 1};
      },
      glow->gameObject());
  // It wakes after the colour controller and clears the block which that one has just written. The
  // tint is expected all the same, as the colour is written again in the next frame.
  Add<FxUIAlphaController>([](auto& fx) { fx.PropertyName = "_Alpha"; }, glow->gameObject());
  // It has no graphic to colour and only counts frames: after 100 it is still on, and the next one
  // switches it off.
  auto* lost = New()->AddComponent<FxUIColorControllerUI>();
  Pass(1, 100);
  EXPECT_EQ(glow->GetPropertyBlock()->GetFloat("_Alpha"), 0.5f);
  EXPECT_EQ(glow->GetPropertyBlock()->GetColor("_Tint").r, 2);
  EXPECT_TRUE(lost->Enabled());
  auto* copy = GameObject::Instantiate(glow->gameObject())->GetComponent<FxUIAlphaController>();
  Pass(0);
  EXPECT_EQ(copy->Alpha(), 1) << "outside the groups";
  outer->Enabled(false);
  Pass(0);
  EXPECT_EQ(glow->GetPropertyBlock()->GetFloat("_Alpha"), 0.8f);
  EXPECT_FALSE(lost->Enabled());
  // Leaving the screen makes the controller gather its groups anew. It finds none, so its own
  // alpha of 1 comes back.
  glow->transform()->Parent(nullptr);
  Pass(0);
  EXPECT_EQ(glow->GetPropertyBlock()->GetFloat("_Alpha"), 1) << "on a screen without a group";
}

TEST_F(Components, ALongTextIsCutToItsLines) {
  Font* font = Font::Load(host::kLatinFont);
  auto* text = Widget(Vec3(0))->AddComponent<Text>();
  text->Font(font);
  text->RichText(false);
  text->rectTransform()->SizeDelta({100, 500});
  text->gameObject()->AddComponent<LayoutMaxSize>();
  text->text("The king is dead");
  Pass(0);
  EXPECT_EQ(text->text(), "The king is dead");
  text->text("The king is dead, long live the king and all his heirs");
  Pass(0);
  // The cut may fall inside a word, so its exact place is left open.
  EXPECT_THAT(text->text(), testing::MatchesRegex("The king is dead, long.*[.][.][.]"));
  EXPECT_EQ(text->Generator().Lines().size(), 2);
  DestroyNow(font);
}

TEST_F(Components, QueuesHoldOnlyOnceSomebodyEnablesThem) {
  Renderer* wall = Surface();
  auto* queues = Add<CSRenderQueueCtrl>([](auto& ctrl) { ctrl.CustomQueues = {3100}; }, wall->gameObject());
  // Adding the controller changes nothing yet. The material takes 3100 when it is switched on and
  // gets its 2000 back when it is switched off.
  EXPECT_EQ(wall->SharedMaterial()->RenderQueue(), 2000);
  for (auto [enabled, queue] : {std::pair(true, 3100), {false, 2000}}) {
    queues->Enabled(enabled);
    EXPECT_EQ(wall->SharedMaterial()->RenderQueue(), queue);
  }
}

TEST_F(Components, DecalsShareOneWishForTheDepth) {
  std::string wishes;
  GameObject* owner = New();
  // Each request is noted and answered with 7, the number that the release must bring back. Two
  // decals make one request, and only the last one to go releases it.
  Facade::Quality::SetCopyTransDepth = {owner, [&](bool) {
                                          wishes += "set ";
                                          return 7;
                                        }};
  Facade::Quality::ResetCopyTransDepth = {owner, [&](int index) { wishes += ToText(index); }};
  auto *first = New()->AddComponent<Zarn::Effect::CSSSDecal>(), *second = New()->AddComponent<Zarn::Effect::CSSSDecal>();
  first->Enabled(false);
  EXPECT_EQ(wishes, "set ");
  second->Enabled(false);
  EXPECT_EQ(wishes, "set 7");
}

TEST_F(Components, ADecalMovesToAnotherFigureByItsBonesNames) {
  auto figure = [] { return GameObject::Create("arm", GameObject::Create("hip", New()->transform())->transform())->transform(); };
  Transform *arm = figure(), *otherArm = figure();
  auto* skin = Surface<SkinnedMeshRenderer>();
  skin->RootBone(arm->Parent());
  // The second bone belongs to neither figure. It isn't carried over, so one bone remains.
  skin->Bones({arm, New()->transform()});
  auto* decal = skin->gameObject()->AddComponent<DecalSkinnedAssetData>();
  decal->SaveDecalAssetData();
  decal->ApplyDecalAssetData(otherArm->Root());
  ASSERT_EQ(skin->Bones().size(), 1);
  EXPECT_EQ(std::pair(skin->RootBone(), skin->Bones()[0].get()), std::pair(otherArm->Parent(), otherArm));
}

TEST_F(Components, PartsOfAModelHideUpToTheirTier) {
  GameObject* flags = New();
  auto* model = Add<PrefabQualityAdaptive>([&](auto& model) { model.QualityLevels = {{1, {flags}}}; });
  // The order makes the state flip at each step: hidden, shown, hidden, shown. An entry for 1
  // hides its parts at levels 1 and 2.
  for (int level : {1, 3, 2, 4}) {
    model->Refresh(level);
    EXPECT_EQ(flags->ActiveSelf(), level > 2);
  }
  Facade::Quality::OnQualitySettingChanged();  // the player chooses a tier while it shows
  EXPECT_FALSE(flags->ActiveSelf());
}

}  // namespace
