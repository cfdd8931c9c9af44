/*
 * Plays small acts with effect steps for a hero and a foe, and checks where the effects are, how
 * many there are, and what is left when the act ends. Each test writes its act as JSON, hands it
 * to Cast, starts it with Play and lets time pass with Run. Fields set on the run between Play and
 * the first Run are there when the steps trigger. Messages gather in the log, and a test that
 * expects none takes it at the end and compares it with the empty string.
 */
#include "host/particles/ParticleSystem.h"
#include "scene/acts/ActTest.h"
#include "scene/acts/steps/EntityActActorEffect.h"
#include "scene/acts/steps/EntityActSceneEffect.h"
#include "scene/entities/VlkEntityAttachment.h"

using namespace Velkin::Entities;
using namespace Velkin::Entities::Act;
using testing::HasSubstr;

namespace {

class Effects : public ActTest {
 protected:
  // An act of one step that shows Fire.prefab. There must be at least one more field, as a comma
  // already stands before it.
  static std::string Fire(const char* step, const std::string& more) {
    return Json(std::string("{\"") + step + R"(": {"effectName": "Fire.prefab", )" + more + "}}");
  }
  static float Speed(const EntityPtr& effect) {
    return Object(effect)->GetComponent<host::ParticleSystem>()->Main().simulationSpeed;
  }
};

// The effect is made while hero and foe are on the ground, then both move up by 100. A free effect
// stays behind, one that hangs or keeps its position goes along.
TEST_F(Effects, AnActorEffectIsPutWhereItsFieldsSay) {
  struct Case {
    const char* fields;
    std::vector<Vec3> places;  // after everybody has moved up by 100
  };
  // In the first row the hand is 1 above the hero, localOffset adds 1 in z and worldOffset 5 in x:
  // (5, 1, 1). Rows with two places have the foe first and the hero second, in the order of the
  // target list. A free effect without its bind point isn't made.
  const Case cases[] = {
      {R"("bindPoint": "Hand", "localOffset": [0, 0, 1], "worldOffset": [5, 0, 0])", {{5, 1, 1}}},
      {R"("bindPoint": "Hand", "attachToActor": true, "localOffset": [1, 0, 0])", {{1, 101, 0}}},
      {R"("keepPosition": true)", {{0, 100, 0}}},
      {R"("isTargetActor": true)", {{0, 0, 10}, {0, 0, 0}}},
      {R"("isTargetActor": true, "singleTarget": true)", {{0, 0, 10}}},
      {R"("isTargetActor": true, "attachToActor": true)", {{0, 100, 10}, {0, 100, 0}}},
      {R"("bindPoint": "Tail")", {}},
  };
  Files files;
  for (const Case& one : cases) files.push_back({Format("{0}.asset", files.size()), Fire("EntityActActorEffect", one.fields)});
  Cast(files);
  for (const Case& one : cases) {
    SCOPED_TRACE(one.fields);
    hero->Position(Vec3(0));
    foe->Position({0, 0, 10});
    ActPtr run = Play(Format("{0}.asset", &one - cases));
    // The foe is a target already, so this makes two.
    run->TargetList.push_back(hero);
    // The effects have to exist before anybody moves, or they would be made at the new place.
    Run();
    hero->Position({0, 100, 0});
    foe->Position({0, 100, 10});
    Run();
    auto fires = Named("Fire.prefab");
    ASSERT_EQ(fires.size(), one.places.size());
    for (size_t i = 0; i < fires.size(); ++i) EXPECT_TRUE(Near(fires[i]->Position(), one.places[i]));
    run->Stop();
    // Only hero and foe are left; the effects have gone from the scene, and from the foe's
    // attachments too.
    EXPECT_EQ(All().size(), 2u);
    EXPECT_TRUE(VlkEntityAttachmentExtensions::GetAttachments(foe.get())->empty());
  }
  // Also covers the row with the unknown bind point: a free effect passes over it without a
  // message.
  EXPECT_EQ(log.Take(), "");
}

// The foe's game object is used again for another entity 50 away. The effect must stay at the
// foe's hand, (0, 1, 10), and not follow the object to its new owner.
TEST_F(Effects, AnEffectStaysWhereItsTargetFell) {
  Cast({{"Act.asset", Fire("EntityActActorEffect", R"("isTargetActor": true, "keepPosition": true, "bindPoint": "Hand")")}});
  Play("Act.asset");
  Run(2);
  auto* object = Object(foe);
  Remove(foe);
  // Without this reuse the test would show nothing, so it's asserted and not merely hoped for.
  ASSERT_EQ(Object(Loaded("Legacy.prefab", Archetypes::StandardEntity(), {50, 0, 0})), object);
  Run();
  EXPECT_TRUE(Near(Named("Fire.prefab").at(0)->Position(), {0, 1, 10}));
}

// The foe goes before the step's time at 0.2 comes, so of two targets only the hero gets an
// effect, and without a message.
TEST_F(Effects, ATargetThatFellBeforeIsLeftOut) {
  Cast({{"Act.asset", Fire("EntityActActorEffect", R"("isTargetActor": true, "attachToActor": true, "triggerTime": 0.2)")}});
  Play("Act.asset")->TargetList.push_back(hero);
  Remove(foe);
  Run(3);
  EXPECT_EQ(Named("Fire.prefab").size(), 1u);
  EXPECT_EQ(log.Take(), "");
}

// The effect's tip, its point (0, 0, 1), must land on the target once it's scaled and turned.
TEST_F(Effects, ABeamStretchesAndTurnsToItsTarget) {
  const std::string beam = R"("isScaleWithDistance": true, "isTurnToTarget": true, "scaleWithDistance": [0, 0, 1], "minDistance": 2,
                              "scaleRotationAxis": "X", "scaleRevertAxis": true)";
  Cast({{"Free.asset", Fire("EntityActActorEffect", beam)},
        {"Hung.asset", Fire("EntityActActorEffect", beam + R"(, "attachToActor": true)")},
        {"Steep.asset", Fire("EntityActActorEffect", beam + R"(, "scaleOffset": [0, 0, -3])")}});
  hero->Position({20, 0, 0});
  // The hero's turn of 120 degrees would swing the hung beam aside if its rotation weren't taken
  // out.
  hero->Rotation(host::FromEuler({0, 120, 0}));
  struct Case {
    const char* act;
    Vec3 target, tip;
  };
  // The second target is 1 away, so minDistance carries the tip to 2. The steep one is 5 away and
  // shortened by 3 to a length of 2; its sine of 4 / 2 is clamped, and the beam stands straight up
  // to (20, 2, 0).
  for (Case one : {Case{"Free.asset", {30, 5, 0}, {30, 5, 0}}, Case{"Free.asset", {20, 0, 1}, {20, 0, 2}},
                   Case{"Hung.asset", {30, 5, 0}, {30, 5, 0}}, Case{"Steep.asset", {20, 4, 3}, {20, 2, 0}}}) {
    ActPtr run = Play(one.act);
    // With no target in the list, TargetPosition is what counts.
    run->TargetList.clear();
    run->TargetPosition = one.target;
    Run(2);
    EXPECT_TRUE(Near(Object(Named("Fire.prefab").at(0))->transform()->TransformPoint({0, 0, 1}), one.tip)) << one.act;
    run->Stop();
    Run();
  }
}

// The settings are made after Play, and the effect examined comes from a repeat, so it must have
// taken them from the run.
TEST_F(Effects, EachRepeatTakesTheRunsSpeedLayerAndQuality) {
  const std::string repeats = R"("isRepeat": true, "repeatInterval": 0.3, "maxTime": 0.6)";
  Cast({{"Actor.asset", Fire("EntityActActorEffect", repeats)}, {"Scene.asset", Fire("EntityActSceneEffect", repeats)}});
  for (bool scene : {false, true}) {
    SCOPED_TRACE(scene);
    ActPtr run = Play(scene ? "Scene.asset" : "Actor.asset");
    run->SetParameter(scene ? EntityActSceneEffect::UseLowSpecEffect : EntityActActorEffect::UseLowSpecEffect, true);
    run->PlaySpeed(2);
    run->SetLayer(9);
    Run(8);
    auto fires = Named("l_Fire.prefab");
    // An actor effect takes the place of the one before, while scene effects stand side by side.
    ASSERT_EQ(fires.size(), scene ? 2u : 1u);
    // The prefab's own speed is 2: a run at 2 makes it 4, and back at 1 it's 2 again.
    EXPECT_EQ(Speed(fires.back()), 4);
    EXPECT_EQ(Object(fires.back())->Layer(), 9);
    run->PlaySpeed(1);
    EXPECT_EQ(Speed(fires.back()), 2);
    // The act stops at an unusual speed on purpose. The same asset loaded next must have its own
    // speed of 2 again.
    run->PlaySpeed(3);
    run->Stop();
    EXPECT_EQ(All().size(), 2u);
    EntityPtr spare = Loaded("l_Fire.prefab", Archetypes::StandardEntity());
    EXPECT_EQ(Speed(spare), 2);
    Remove(spare);
  }
}

// Changing the speed during a pause must not set the particles going; their time may move on only
// after Resume.
TEST_F(Effects, APauseHoldsThem) {
  Cast(
      {{"Act.asset",
        Json(
            R"({"EntityActActorEffect": {"effectName": "Fire.prefab"}}, {"EntityActSceneEffect": {"effectName": "Ice.prefab"}})")}});
  ActPtr run = Play("Act.asset");
  Run(2);
  auto times = [&] {
    std::vector<float> all;
    for (const char* name : {"Fire.prefab", "Ice.prefab"})
      all.push_back(Object(Named(name).at(0))->GetComponent<host::ParticleSystem>()->Time());
    return all;
  };
  auto paused = times();
  run->Pause();
  Run(2);
  run->PlaySpeed(2);
  Run(2);
  EXPECT_EQ(times(), paused);
  run->Resume();
  Run();
  EXPECT_TRUE(times()[0] > paused[0] && times()[1] > paused[1]);
}

// Of six steps, four meet something that isn't there: a bind point, an asset or a piece in the
// slot. The other two must still show their effects, and everything must be gone in the end.
TEST_F(Effects, EffectsGoAfterTheirTimeAndBadOnesHarmNobody) {
  Cast({{"Act.asset", Json(R"({"EntityActActorEffect": {"effectName": "Ice.prefab", "attachToActor": true, "bindPoint": "Tail"}},
                              {"EntityActActorEffect": {"effectName": "Nothing.prefab", "maxTime": 0.3}},
                              {"EntityActActorEffect": {"effectName": "Ice.prefab", "isTargetActor": true, "bindPoint": "Tail"}},
                              {"EntityActEquipEffect": {"effectName": "Ice.prefab", "solt": "Leg"}},
                              {"EntityActEquipEffect": {"effectName": "Ice.prefab", "solt": "RHand", "bindPoint": "Hand", "maxTime": 0.3}},
                              {"EntityActSceneEffect": {"effectName": "Fire.prefab", "isTargetPosition": true, "worldOffset": [0, 1, 0], "maxTime": 0.3}})")},
        {"Sword.prefab", R"({"children": [{"name": "Hand", "components": {"Transform": {"position": [0, 2, 0]}}}]})"}});
  // The sword hangs at the hero's hand, 1 up, and its own "Hand" is 2 further, which puts the
  // effect at (0, 3, 0).
  HeroEquipComponentExtensions::ChangeEquip(hero.get(), EquipAttachComponent::EquipSolt::RHand, "Sword.prefab", "Hand");
  ActPtr run = Play("Act.asset");
  run->TargetPosition = {3, 0, 0};
  run->TargetList.push_back(Add("Bodiless", Archetypes::BasicEntity()));
  Run(2);
  EXPECT_THAT(log.Take(), testing::AllOf(HasSubstr("无法找到绑定点:Tail"), HasSubstr("Nothing.prefab")));
  // Only the sword's effect is there; the two at "Tail" and the one for the empty slot were never
  // placed.
  ASSERT_EQ(Named("Ice.prefab").size(), 1u);
  EXPECT_TRUE(Near(Named("Ice.prefab")[0]->Position(), {0, 3, 0}));
  EXPECT_TRUE(Near(Named("Fire.prefab").at(0)->Position(), {3, 1, 0}));
  Run();
  // Hero, foe, the bodiless one and the sword remain once the times of 0.3 are over.
  EXPECT_EQ(All().size(), 4u);
}

}  // namespace
