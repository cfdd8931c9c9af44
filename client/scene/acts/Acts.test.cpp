/*
 * Checks how acts run by comparing traces. The step Note, placed in small act assets, appends a
 * sign to `told` whenever it is called, and Told() adds a bar per frame, so one string shows what
 * happened, in which order and in which frame. The hooks let a test interfere from inside a step.
 * These globals outlast a test, so Running clears them after its figures are loaded.
 */
#include "host/objects/Fields.h"
#include "scene/acts/ActTest.h"
#include "scene/acts/EntityActDataExtensions.h"
#include "scene/moving/VlkEntityMoveTo.h"

using namespace Velkin::Entities::Act;
using Cache = Velkin::Scenes::Act::VlkEntityActCacheExtensions;
using Acts = VlkEntityActExtensions;
using testing::HasSubstr;

namespace {

// Global, since the steps are made from assets and a test can't hand them anything.
std::string told;
Func<void, EntityActInstance&> onTrigger;
Func<void> onEnd;

// Tells of its trigger by its letter, of each update by a dot, and of its end by "~".
struct Note : EntityActComponent {
  DESCRIBE(Note, EntityActComponent)

 public:
  std::string letter;
  float lasts = 0;
  // Kept in the run and not in the step, because several runs share one step object.
  struct Time : ActStepState {
    float seconds = 0;
  };
  void Fields(host::FieldList& f) override {
    EntityActComponent::Fields(f);
    f("letter", letter);
    f("lasts", lasts);
  }
  // A name that the act's own text doesn't hold, so that a test can see whether steps were asked
  // for their assets.
  void GatherAssetName(std::set<std::string>& assets) override { assets.insert("Ice.prefab"); }
  STTask<> PreloadAsset(Run&) override {
    told += "p" + letter;
    return STTask<>();
  }
  void OnTrigger(Run& run) override {
    told += letter;
    // A run is used again, and its state may still hold the seconds of the last time.
    TakeState<Time>(run).seconds = 0;
    // Called through a copy: a hook may replace or clear the variable while it runs.
    if (auto hook = onTrigger) hook(run);
  }
  void UpdateAct(Run& run) override {
    told += ".";
    Age(run, TakeState<Time>(run).seconds, lasts);
  }
  void DestroyAct(Run& run) override {
    // "?" would show that the actor was gone before the step ended; no trace expects it.
    told += (run.Entity() ? "~" : "?") + letter;
    if (auto hook = onEnd) hook();
  }
};
REGISTER(Note);

// As a step of the hot-update half: known only when the scene stands.
struct OtherNote : Note {
  DESCRIBE(OtherNote, Note)
};

class Running : public ActTest {
 protected:
  // The null between the steps of "Two.asset" checks that a gap does no harm, and the index 77
  // that the asset's own number doesn't count. At 0.125 a frame, "a" ends in the second frame, "b"
  // starts in the third (0.375) and the act ends in the fourth (0.5).
  Running() {
    Cast({{"Two.asset", Json(R"({"Note": {"letter": "a", "lasts": 0.2, "index": 77, "ignoreMask": 2}}, null,
                                {"OtherNote": {"letter": "b", "triggerTime": 0.3}})",
                             0.45f)},
          {"Odd.asset", Json(R"({"Nonsense": {}}, {"Note": {"letter": "a"}})")},
          {"Broken.asset", R"({"Nonsense": {}})"}});
    // OtherNote isn't registered; this makes it known before an act that names it is loaded.
    TypeOf<OtherNote>();
    told.clear();
    onTrigger = nullptr;
    onEnd = nullptr;
  }
  // A bar after each frame.
  std::string Told(int frames) {
    for (int i = 0; i < frames; ++i) {
      Frames();
      told += "|";
    }
    return std::exchange(told, "");
  }
};

TEST_F(Running, StepsTriggerAtTheirTimesAndEndWithTheAct) {
  ActPtr run = Play("Two.asset");
  run->OnPlayEnd = [] { told += "!"; };
  // The act's end destroys every step, hence the second "~a" for one that had already ended.
  EXPECT_EQ(Told(5), "a.|.~a|b.|.~a~b!||");
  EXPECT_TRUE(run->LifeOver && !run->Entity() && run->TargetList.empty());

  // The finished run comes back, so what follows must leave nothing on it: speed, pause and
  // callback are checked below.
  EXPECT_EQ(Play("Two.asset"), run);
  run->PlaySpeed(2);
  // At double speed one frame counts 0.25, more than the 0.2 that "a" lasts.
  EXPECT_EQ(Told(1), "a.~a|");
  hero->Pause();
  EXPECT_EQ(Told(2), "||");
  run->OnPlayEnd = [] { told += "stale"; };
  Acts::StopAct(hero.get());
  EXPECT_EQ(Told(1), "~a~b|");
  Play("Two.asset");
  EXPECT_EQ(Told(5), "|a.|.~a|b.|.~a~b|") << "neither paused nor fast, and it calls nobody";
  EXPECT_EQ(log.Take(), "");
}

TEST_F(Running, MasksLeaveStepsOutUntilTheyAreLifted) {
  auto mask = Cache::CreateActComponentTypeMask(&manager, {&TypeOf<OtherNote>()});
  // The type mask leaves out "b"; the 6 has the bit of 2 in common with the ignoreMask of "a".
  Acts::PlayAct(hero.get(), "Two.asset", &mask, 6);
  Settle();
  EXPECT_EQ(Told(3), "|||");
  Acts::UpdateIgnoreMask(hero.get(), nullptr);
  // The fourth frame is at 0.5: "b" is overdue and still triggers, then the act ends. "a" stays
  // out and only tells its end.
  EXPECT_EQ(Told(1), "b.~a~b|");
  EXPECT_THROW(Cache::CreateActComponentTypeMask(&manager, {&TypeOf<EntityActComponent>()}), std::logic_error);
}

TEST_F(Running, AHookMayStopTheRunOrEndTheScene) {
  onTrigger = [](EntityActInstance& run) { run.Stop(); };
  // At speed 9 a frame counts 1.125, so "b" is due in the same frame and would show if the run
  // went on after Stop().
  Play("Two.asset")->PlaySpeed(9);
  EXPECT_EQ(Told(2), "a~a~b||");
  onTrigger = [&](EntityActInstance&) {
    hero = foe = nullptr;
    manager.Scene()->GetComponent<Velkin::Scenes::Entities::VlkSceneEntityContainer>()->OnDestroy();
  };
  Play("Two.asset");
  Play("Two.asset");
  // Both runs are ended from within the first one's trigger, and the second never gets to its own.
  EXPECT_EQ(Told(2), "a~a~b~a~b||");
  EXPECT_EQ(log.Take(), "");
}

TEST_F(Running, AHookAtItsEndMayLeaveTheSceneRemoveTheActorOrPlayTheNext) {
  onEnd = [&] {
    // Cleared first, so that the end of "b" doesn't empty the scene again.
    onEnd = nullptr;
    manager.Scene()->Empty();
  };
  Play("Two.asset")->Stop();
  EXPECT_EQ(std::exchange(told, ""), "~a~b");
  hero = Loaded("Legacy.prefab", Archetypes::StandardActorEntity());
  foe = Loaded("Legacy.prefab", Archetypes::StandardActorEntity());
  onEnd = [&] {
    if (auto gone = std::exchange(hero, nullptr)) Remove(gone);
  };
  Play("Two.asset")->Stop();
  EXPECT_EQ(told, "~a~b");
  int played = 0;
  onEnd = [&] {
    // The limit keeps a broken rule from looping for ever.
    if (++played < 100) Acts::PlayAct(foe.get(), "Two.asset");
  };
  Acts::PlayAct(foe.get(), "Two.asset");
  ActPtr late;
  foe->GetComponent<Velkin::Entities::VlkEntityMoveTo>()->OnUserMoveStop = [&](auto&) {
    late = Acts::PlayAct(foe.get(), "Two.asset");
  };
  Remove(foe);
  // One for the end of "a" and one for "b". A run begun by the hook would end as well and count
  // further.
  EXPECT_EQ(played, 2) << "nobody plays the next on somebody who leaves";
  // Even then PlayAct gives a run and not null, but one that is already over.
  EXPECT_TRUE(late->LifeOver);
}

TEST_F(Running, ABadActIsNamedAndNeverReused) {
  for (const char* name : {"Missing.asset", "Broken.asset"}) {
    ActPtr stoppedEarly = Acts::PlayAct(hero.get(), name);
    Acts::StopAct(hero.get(), name);
    Frames();
    Settle();
    EXPECT_THAT(log.Take(), HasSubstr(name));
    // `stoppedEarly` is still held, so a new run can't happen to get the same address.
    EXPECT_NE(Play(name), stoppedEarly);
    EXPECT_THAT(log.Take(), HasSubstr(name));
  }
  Play("Odd.asset");
  EXPECT_THAT(log.Take(), HasSubstr("Nonsense"));
  // The unknown step is dropped and the other one plays on.
  EXPECT_EQ(Told(2), "a.|.|");
}

TEST_F(Running, TenIdleRunsKeepTheActUntilTheSceneIsLeft) {
  // Twelve at once, two more than are kept.
  for (int i = 0; i < 12; ++i) Play("Two.asset");
  Remove(hero);
  std::vector<ActPtr> idle;
  while (ActPtr run = Cache::AccuireAct(&manager, "Two.asset")) idle.push_back(run);
  EXPECT_EQ(idle.size(), 10u);
  for (const ActPtr& run : idle) Cache::ReleaseAct(&manager, run);
  EXPECT_TRUE(IsHeld("Two.asset"));
  manager.Scene()->GetComponent<Velkin::Scenes::Act::VlkEntityActCache>()->OnLeave();
  // `idle` still points to the runs, so it is the cache that must let go of the asset.
  EXPECT_FALSE(IsHeld("Two.asset") || Cache::HasAct(&manager, "Two.asset"));
}

TEST_F(Running, ParametersAreToldApartByTheirStepClass) {
  using enum EntityActParameterType;
  // 65537 is 65536 + 1 and meets the value of id 1: read as a float, that integer gives 0 and not
  // the default 9. The same id under OtherNote is a value of its own.
  const EntityActParameterKey own(1, Integer, TypeOf<Note>()), same(65537, Float, TypeOf<Note>()),
      other(1, String, TypeOf<OtherNote>());
  EntityActInstance run("Two.asset");
  EXPECT_EQ(run.GetParameterInt(own, 9), 9);
  run.SetParameter(own, 1);
  run.SetParameter(own, 2);
  run.SetParameter(other, "text");
  EXPECT_EQ(run.GetParameterInt(own, 9), 2);
  EXPECT_EQ(run.GetParameterFloat(same, 9), 0);
  EXPECT_EQ(run.GetParameterString(other), "text");
  // A bool isn't taken for an integer.
  EXPECT_THAT([&] { run.SetParameter(own, true); }, testing::ThrowsMessage<std::invalid_argument>("该参数期待(Integer)类型的参数"));
}

TEST_F(Running, APreloadAlwaysEnds) {
  // Passes once the callback has come, and fails where it never does.
  auto preload = [&](auto names) {
    bool ended = false;
    EntityActDataExtensions::PreloadAct(&**resources, [&] { ended = true; }, names);
    return resources->Run([&] {
      Frames();
      return ended;
    });
  };
  EntityActDataExtensions::UseActDataCache = false;
  EXPECT_TRUE(preload(std::string("Two.asset")));
  // Without the cache only what the steps need is held, not the act itself.
  EXPECT_TRUE(IsHeld("Ice.prefab") && !IsHeld("Two.asset"));
  EntityActDataExtensions::UseActDataCache = true;
  EXPECT_TRUE(preload(std::vector<std::string>{"Two.asset", "", "Two.asset", "Broken.asset", "Odd.asset"}));
  // One "papb" for each call: the repeated name is preloaded once, and the step "a" of "Odd.asset"
  // isn't reached.
  EXPECT_EQ(told, "papbpapb");
  EXPECT_THAT(log.Take(), HasSubstr("PreloadActSub Error Message : "));
  // Exactly one idle run was left, though the name was given twice.
  EXPECT_TRUE(Cache::AccuireAct(&manager, "Two.asset") && !Cache::AccuireAct(&manager, "Two.asset"));
  EXPECT_FALSE(Cache::HasAct(&manager, "Odd.asset"));
}

}  // namespace
