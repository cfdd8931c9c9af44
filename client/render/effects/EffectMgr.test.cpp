/*
 * Plays small templates through EffectMgr and EffectMod and checks how long they last, where they
 * stand and what a pooled instance carries over to its next play. Time moves just where a test
 * passes it, and loads are run to their end by Loaded, so a test can act before, during or after a
 * load. The manager is shared by the whole process, so the fixture empties it after each test.
 */
#include "render/effects/EffectMgr.h"

#include "config/ConfigTest.h"
#include "host/draw/MeshRenderer.h"
#include "host/particles/ParticleSystem.h"
#include "render/effects/CSPlayFly.h"
#include "render/effects/EffectMod.h"
#include "render/testing/RenderTest.h"
#include "resources/testing/ResourcesTest.h"

using namespace host;
using namespace Zarn::Effect;

namespace {

const Quat kUnturned(1, 0, 0, 0);

struct Effects : RenderTest {
  ~Effects() override { effects.Dispose(); }

  EffectMgr::Handle Play(const std::string& name, float lifeTime, Transform* parent = nullptr, EffectObject::Loaded loaded = {}) {
    return effects.PlayEffectEx(name + ".prefab", parent, loaded, 0, {1, 0, 0}, kUnturned, 3, lifeTime);
  }
  // Runs the resource system until the effect's load is over, which also counts when the load
  // failed, as with the missing template.
  EffectObject* Loaded(const EffectMgr::Handle& handle) {
    auto* effect = handle->Object<EffectObject>();
    EXPECT_TRUE(resources.Run([&] { return effect->IsLoadComplete(); }));
    return effect;
  }
  // Ten at most.
  float SecondsUntilFreed() {
    // A result of 0.25 means that the first Update freed it, and 10 that something was still
    // playing at the end. Quarters are exact in binary, so the tests can compare with EXPECT_EQ.
    float seconds = 0;
    for (; effects.PlayingCount() && seconds < 10; seconds += 0.25f) {
      Pass(0.25f);
      effects.Update();
    }
    return seconds;
  }

  Velkin::Resources::ResourcesTest resources{
      {{"fx/burst.prefab", R"({"components": {"Transform": {"position": [0, 1, 0], "scale": [2, 2, 2]},
          "ParticleSystem": {"main": {"loop": false, "duration": 1, "startDelay": 0.5, "startLifetime": 1.5}}}, "children": [{"name": "child"}]})"},
       {"fx/fire.prefab", R"({"components": {"ParticleSystem": {}}})"},
       {"fx/still.prefab", R"({"components": {"MeshRenderer": {}}})"},
       {"fx/blast.prefab", R"({"components": {"ParticleSystem": {}, "BlowEffectController": {"smokeParticle": ""}}})"}}};
  EffectMgr& effects = EffectMgr::Inst();
};

// The burst lasts 0.5 of delay plus the longer of 1 and 1.5, so 2 seconds. A limit of 5 is cut
// down to that, a limit of 1 holds, and -1 repeats it for as long as a handle is there. The fire
// loops, so even a limit of 3 gives way to its handle. The still one has no emitters, so its limit
// of 3 counts as it is.
TEST_F(Effects, LastAsLongAsTheirLimitTheirEmittersOrTheirHandle) {
  struct {
    const char* name;
    float lifeTime;
    bool held;
    float lasts;
  } plays[] = {{"burst", 0, false, 2},     {"burst", 5, true, 2},     {"burst", 1, true, 1},      {"burst", -1, true, 10},
               {"burst", -1, false, 0.25}, {"fire", 0, true, 10},     {"fire", 0, false, 0.25},   {"fire", 3, true, 10},
               {"still", 3, false, 3},     {"still", 0, false, 0.25}, {"still", -1, false, 0.25}, {"still", 0, true, 10},
               {"missing", 0, true, 0.25}};
  for (auto& play : plays) {
    auto handle = Play(play.name, play.lifeTime);
    Loaded(handle);
    // Gives up the handle without stopping the effect, which then has to end by itself.
    if (!play.held) handle->Dispose();
    EXPECT_EQ(SecondsUntilFreed(), play.lasts) << &play - plays;
    // Ends what still plays after ten seconds, or it would count in the next row.
    effects.StopEffect(handle);
  }
  EXPECT_THAT(log.Take(), testing::HasSubstr("can't load missing.prefab"));
}

// The parent's 10 and the asked 1 give x 11, and the template's own offset adds y 1, unscaled. The
// asked size 3 times the template's 2 gives 6.
TEST_F(Effects, ComeBackFromThePoolPlacedAlikeAndDeafToOldHandles) {
  Transform* parent = New()->transform();
  parent->Position({10, 0, 0});
  auto first = Play("burst", 0, parent);
  EffectObject* effect = Loaded(first);
  GameObject* object = effect->GameObject();
  auto isPlaced = [&] {
    return object->transform()->Position() == Vec3(11, 1, 0) && object->transform()->LocalScale() == Vec3(6) &&
           object->ActiveInHierarchy();
  };
  EXPECT_TRUE(isPlaced());
  effect->layer(8);
  EXPECT_EQ(object->transform()->Child(0)->gameObject()->Layer(), 8);
  // Added after the load and then changed in order and layer, so that there is something for the
  // end of this play to restore.
  auto* renderer = object->AddComponent<MeshRenderer>();
  effect->SetAllRenderOrder(5, true);
  effect->SetAllRenderLayer(5, true);
  effects.PauseHideEffect(first);
  EXPECT_FALSE(object->ActiveInHierarchy());
  effects.StopEffect(first);

  auto unplaced = effects.PlayEffectEx("burst.prefab", 0);
  EXPECT_TRUE(object->ActiveInHierarchy()) << "its last user had hidden it";
  effects.StopEffect(unplaced);

  GameObject* told = nullptr;
  // The pooled instance is loaded already, so the callback runs before PlayEffectEx returns and
  // needs no Loaded here.
  auto second = Play("burst", 0, parent, [&](GameObject* shown) { told = shown; });
  // The old handle points to an effect that is playing again for someone else, and must not stop
  // it.
  effects.StopEffect(first);
  EXPECT_EQ(told, object);
  EXPECT_TRUE(isPlaced() && second->IsValid() && object->GetComponent<ParticleSystem>()->IsEmitting());
  EXPECT_TRUE(object->transform()->Child(0)->gameObject()->Layer() == 0 && renderer->SortingOrder() == 0);
  EXPECT_EQ(object->Layer(), 0);

  // Empties the pool as well, which destroys the effect object while its instance is kept. Had the
  // template's pose not been put back, the size 6 would be taken for the template's and the next
  // play would come out at 18.
  effects.Dispose();
  object = Loaded(Play("burst", 0, parent))->GameObject();
  EXPECT_TRUE(isPlaced()) << "from the resource manager's spare instance";
}

TEST_F(Effects, WhatHidItselfAndWhatWaitedEndWithTheirUser) {
  auto first = Play("burst", 0);
  GameObject* object = Loaded(first)->GameObject();
  int flights = 0;
  // One flight is on the effect's own object and one on a child. Stopping the effect has to end
  // both without calling changeEffect, and leave the object fit to be shown again.
  for (GameObject* icon : {object, New(object->transform())}) {
    New(icon->transform());
    icon->AddComponent<CSPlayFly>()->PlayAnimationWithGuide({.changeEffect = [&] { ++flights; }, .tweenStay = 5});
  }
  effects.StopEffect(first);
  auto second = Play("burst", 0);
  EXPECT_EQ(std::pair(object->ActiveInHierarchy(), flights), std::pair(true, 0));
  // Hidden behind the effect's back, as a component in it might do.
  object->SetActive(false);
  effects.StopEffect(second);
  Play("burst", 0);
  EXPECT_TRUE(object->ActiveInHierarchy());
}

// Reset hides the object, and that calls StopEffect again from within the first call. The handle
// is disposed of by then, so the inner call finds no effect.
TEST_F(Effects, OneThatStopsItselfAsItHidesIsFreedOnce) {
  struct Mark : Component {
    Func<void> hidden;
    void OnDisable() override { hidden(); }
  };
  auto other = Play("burst", -1), handle = Play("burst", -1);
  Loaded(other);
  Loaded(handle)->GameObject()->AddComponent<Mark>()->hidden = [this, handle] { effects.StopEffect(handle); };
  effects.StopEffect(handle);
  EXPECT_EQ(effects.PlayingCount(), 1);
  // Freed twice, the same object would lie in the pool twice, and these two plays would share it.
  auto next = Play("burst", -1), last = Play("burst", -1);
  EXPECT_NE(next->Object<EffectObject>(), last->Object<EffectObject>());
}

TEST_F(Effects, OneThatIsDestroyedAsItIsPlacedIsForgotten) {
  struct Brief : Component {
    bool ends = false;
    void OnDisable() override {
      if (ends) DestroyNow(gameObject());
    }
  };
  auto* brief = Loaded(Play("burst", -1))->GameObject()->AddComponent<Brief>();
  // Disposing hides the object as well, so the flag is set after it: the destruction is meant to
  // strike during the next placing. There the size 6 differs from the template's 2, and the
  // instance is hidden and shown once more.
  effects.Dispose();
  brief->ends = true;  // as the resource manager's spare instance
  Loaded(Play("burst", -1));
  EXPECT_EQ(SecondsUntilFreed(), 0.25f);
}

TEST_F(Effects, OneStoppedWhileLoadingLeavesNothingToItsNextUser) {
  std::string called;
  // Stopped before the load ends, so the callback, the order of 5 and the disabled renderers are
  // all still waiting. None of them may reach the next play of the same template.
  auto first = effects.PlayEffectEx("still.prefab", nullptr, [&](GameObject*) { called += "old"; }, 5, Vec3(0), kUnturned, 1, 0);
  first->Object<EffectObject>()->SetAllRenderEnable(false, true);
  effects.StopEffect(first);
  auto* renderer = Loaded(Play("still", 0, nullptr, [&](GameObject*) { called += "new"; }))->GetComponent<MeshRenderer>();
  EXPECT_EQ(std::tuple(called, renderer->Enabled(), renderer->SortingOrder()), std::tuple("new", true, 0));
}

// Before the load the effect ends because its parent went before it could play, and after it
// because its own object went along. It is held and has no time limit, so nothing else could end
// it.
TEST_F(Effects, ThoseWhoseParentWentAreForgotten) {
  for (bool loaded : {false, true}) {
    GameObject* parent = New();
    auto handle = Play("fire", -1, parent->transform());
    if (loaded) Loaded(handle);
    DestroyNow(parent);
    EXPECT_EQ(SecondsUntilFreed(), 0.25f);
    handle = Play("fire", -1);
    EXPECT_TRUE(Loaded(handle)->GameObject()->ActiveInHierarchy());
    effects.StopEffect(handle);
  }
}

// Losing the parent matters just while the play still waits for its load. After that the burst
// runs its full 2 seconds.
TEST_F(Effects, OneTakenFromItsParentPlaysToItsEnd) {
  Loaded(Play("burst", 0, New()->transform()))->SetParent(nullptr);
  EXPECT_EQ(SecondsUntilFreed(), 2);
}

TEST_F(Effects, ABlastTakesTheSizeOfEachPlay) {
  // The radius must be 12 and then 20. A blast that kept the size of its first play would show 12
  // again.
  for (float size : {3.0f, 5.0f}) {
    auto handle = effects.PlayEffectEx("blast.prefab", nullptr, {}, 0, Vec3(0), kUnturned, size, -1);
    auto* smoke = Loaded(handle)->GetComponent<ParticleSystem>();
    Pass(1 / 3.0f);
    EXPECT_NEAR(smoke->Shape().radius, 4 * size, 0.01f);
    effects.StopEffect(handle);
  }
}

TEST_F(Effects, RowsGiveTemplateTimeAndSize) {
  // ConfigTest is a fixture itself, and GoogleTest leaves TestBody pure virtual, so it needs an
  // empty one to be made as a plain object.
  struct Config : ConfigTest {
    void TestBody() override {}
  } config;
  config.Rows(R"({"Model_Effect": [{"id": 7, "EffectName": "still.prefab", "ExistTime": 1500, "ModelScale": 4}, {"id": 9}]})");
  auto& byRow = SlgGame::EffectMod::Inst();
  // Size 0 takes the row's 4, a size of 2 overrides it, and the call without a size uses 1
  // whatever the row says.
  EXPECT_EQ(Loaded(byRow.PlayEffectHandler(7, Vec3(0), 0))->localScale(), Vec3(4));
  EXPECT_EQ(Loaded(byRow.PlayEffectHandler(7, Vec3(0), 2))->localScale(), Vec3(2));
  EXPECT_EQ(Loaded(byRow.PlayEffectHandler(7, nullptr))->localScale(), Vec3(1));
  EXPECT_EQ(byRow.PlayEffectHandler(8, nullptr), nullptr);
  // The row's 1500 is in milliseconds, and without emitters nothing shortens it.
  EXPECT_EQ(SecondsUntilFreed(), 1.5f);

  EXPECT_EQ(byRow.PlayEffectHandler(9, nullptr), nullptr);
  EXPECT_THAT(log.Take(), testing::HasSubstr("Model_Effect 9 names no effect"));
  // The manager hands out a handle even here, unlike EffectMod, and the effect goes at the first
  // Update.
  auto nameless = effects.PlayEffectEx("", -1);
  EXPECT_EQ(SecondsUntilFreed(), 0.25f);
  EXPECT_THAT(log.Take(), testing::HasSubstr("without a name"));
}

}  // namespace
