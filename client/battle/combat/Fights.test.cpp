/*
 * Tests what happens to units that are hit, die or fight, by running frames of a small battle and
 * looking at positions, clips and components. Hits strikes one unit and follows it back to its
 * place, Deaths times the stages of dying, and Fights covers the turning of armies and their clash
 * effects. The fixtures set the random ranges they use to equal ends, so that distances, delays
 * and counts come out fixed. Many expected values are frame counts, so they depend on the
 * durations and speeds set in the fixtures and tests.
 */
#include "army/components/ArmyMoves.h"
#include "battle/BattleTest.h"
#include "battle/combat/CDead.h"
#include "battle/combat/CFighting.h"
#include "battle/combat/HitEffectHelper.h"
#include "battle/combat/Reactions.h"

namespace ECS::Zarn {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

class Hits : public BattleTest {
 protected:
  // Plays the commands back at once, so the hit is on the unit before the next frame runs.
  void Hit(const BlobHittedMotion& motion, int effectId = 1, const Vec3& from = {-1, kGround, 0}) {
    BlobHitEffect hit{motion, {effectId, {}, std::make_shared<BlobFloat4Curve>(), 9}};
    CommandBuffer commands;
    HitEffectHelper::ApplyHitEffect(commands, 0, unit, hit, entities, from, host::FromEuler({0, 90, 0}), Position(unit));
    commands.Playback(entities);
  }

  // For the throw, a flight of 0.5 s under gravity 32 peaks at 32 * 0.5 * 0.5 / 8 = 1, the height
  // expected midway in the first test.
  const BlobHittedMotion back{EHittedMotion::HitBack, {1, 0.5f}}, up{EHittedMotion::HitFly, {}, {2, 0.5f, 32}};
  Entity unit = Animated(Unit(ours, 0, 0));
};

// Follows a unit through the push, the run home and the return to idle. The push ends 3 away and
// the throw 2 away, hence 7 against 5 frames on the way back.
TEST_F(Hits, PushAUnitAwayAndItRunsBack) {
  entities.Write<CArmy>(ours).MoveSpeed = 3.9f;
  const struct {
    BlobHittedMotion motion;
    Vec3 from, midway, end;
    int framesBack;
  } cases[] = {{back, {-1, kGround, 0}, {1.25f, kGround, 0}, {3, kGround, 0}, 7},
               {up, {0, kGround, 0}, {1, kGround + 1, 0}, {2, kGround, 0}, 5}};
  for (const auto& one : cases) {
    Hit(one.motion, 1, one.from);
    Run(2);
    EXPECT_THAT(Position(unit), Near(one.midway));
    EXPECT_THAT(Facing(unit), At(-1, 0, 0));
    // A second hit in the middle of the motion. In the thrown case the unit still lands at 2, and
    // in both cases the first hit's EffectId 1 is the one found at the end.
    Hit(back, 2);
    Run(3);
    EXPECT_THAT(Position(unit), Near(one.end));
    Run(one.framesBack);
    EXPECT_EQ(ClipOf(unit), "run");
    EXPECT_TRUE(Has<CHittedMotion>(unit));
    Run(2);
    EXPECT_THAT(Position(unit), OnGround(0, 0));
    EXPECT_THAT(Facing(unit), At(0, 0, 1));
    EXPECT_EQ(ClipOf(unit), "idle");
    EXPECT_FALSE(Has<CHittedMotion>(unit));
    EXPECT_EQ(entities.Read<CMaterialEffect>(unit).EffectId, 1);
  }
}

// The flash and the motion are independent: EnableHittedMotion switches off the push, while the
// material effect still arrives.
TEST_F(Hits, OnlyFlashOnAUnitThatStandsFirm) {
  entities.Write<CArmyUnit>(unit).EnableHittedMotion = false;
  Hit(back);
  EXPECT_TRUE(Has<CMaterialEffect>(unit) && !Has<CHittedMotion>(unit));
}

TEST_F(Hits, DontStandACorpseUp) {
  Hit(back);
  // Dies in the middle of the push. The corpse isn't destroyed, so it can still be checked after
  // 20 frames; the hit must end without putting idle over the death clip.
  entities.AddComponentData(unit, CDead::Create(EDeadAction::Animation, false, false, false));
  Run(20);
  EXPECT_FALSE(Has<CHittedMotion>(unit));
  EXPECT_EQ(ClipOf(unit), "die");
}

TEST_F(Hits, DontKeepAUnitFromMarchingOn) {
  Hit(back);
  entities.Write<CArmy>(ours).State = EArmyState::Move;
  entities.AddComponentData(unit, CFollowArmy::Create(false));
  // A looping clip set after the hit has to survive its end, which would otherwise show as idle or
  // run.
  EntityHelper::PlayEntityAnimation(unit, "attack", false, ELoopType::Loop, "");
  Run(20);
  EXPECT_FALSE(Has<CHittedMotion>(unit));
  EXPECT_EQ(ClipOf(unit), "attack") << "it keeps its way to move";
}

TEST_F(Hits, LetAUnitRunToItsPlaceIfItsArmyHasHaltedMeanwhile) {
  CArmy& army = entities.Write<CArmy>(ours);
  army.IgnoreRotation = true;
  army.MoveSpeed = 3;
  entities.AddComponentData(unit, CFollowArmy::Create(false));
  Hit(back);
  // The army shifts while its unit is being pushed, so the place to run to is now -1 and no longer
  // 0.
  entities.Write<Translation>(ours).Value.x = -1;
  Run(12);
  // Strictly between the two ends: the unit is on its way and hasn't jumped to its slot.
  EXPECT_TRUE(Position(unit).x > -0.9f && Position(unit).x < 2.9f) << Position(unit).x;
  Run(8);
  EXPECT_THAT(Position(unit), OnGround(-1, 0));
}

class Deaths : public BattleTest {
 protected:
  // Equal ends make the throw exact: 2 units at speed 4 take 0.5 s, and gravity 32 lifts the unit
  // by 1 at the halfway point.
  Deaths() {
    battle->DeadDropDelay = 1;
    battle->DeadDropDuration = 0.5f;
    battle->UnitDeadEffect = {EAssetType::NormalComponent, "dust"};
    battle->UnitDeadEffectTimeLong = 2;
    battle->HitFlyDistRange = {2, 2};
    battle->HitFlySpeedXZRange = {4, 4};
    battle->HitFlyGravity = 32;
  }
  Entity Dying(const CDead& dead) {
    Entity unit = Animated(Unit(ours, 0, 0));
    entities.AddComponentData(unit, dead);
    return unit;
  }
};

TEST_F(Deaths, GoThroughTheirStages) {
  using enum EDeadAction;
  // In the first three rows the unit goes 5 frames after its child. With EffectAndAnimation the
  // child goes at once, unless DealyRemoveChild keeps it until the unit goes in frame 18. The last
  // row has DropAndDestroy off, so nothing goes.
  const struct {
    CDead dead;
    int flyProb, childGoes, unitGoes;  // frames; 0: never
    bool effect;
  } cases[] = {
      {CDead::Create(Animation, true, false, false), 0, 19, 24, false},
      {CDead::Create(Random, true, false, false), 0, 20, 25, false},
      {CDead::Create(Random, true, false, false), 100, 16, 21, false},
      {CDead::Create(EffectAndAnimation, true, false, false), 0, 1, 18, true},
      {CDead::Create(EffectAndAnimation, true, true, true), 0, 18, 18, true},
      {CDead::Create(Animation, false, false, false), 0, 0, 0, false},
  };
  for (const auto& one : cases) {
    // Settles what Random becomes: 0 rules the throw out, 100 makes it certain.
    battle->HitFlyProb = one.flyProb;
    Entity unit = Dying(one.dead), child = Body({});
    EntityHelper::AddChildEntity(unit, child);
    int childGoes = 0, unitGoes = 0;
    // Runs past frame 25, the latest one in the table, so a unit that ought to stay has time to
    // prove it.
    for (int frame = 1; frame < 30; ++frame) {
      Settle();
      // The size is compared with a bool, so it also demands exactly one request where an effect
      // is due. The number printed on failure is the row of the table.
      if (frame == 2) EXPECT_TRUE(ClipOf(unit) == "die" && AskingFor("dust").size() == one.effect) << &one - cases;
      if (!childGoes && !entities.IsAlive(child)) childGoes = frame;
      if (!unitGoes && !entities.IsAlive(unit)) unitGoes = frame;
    }
    EXPECT_EQ(std::pair(childGoes, unitGoes), std::pair(one.childGoes, one.unitGoes)) << &one - cases;
  }
}

TEST_F(Deaths, AThrownUnitFliesBackwardsAndLiesThere) {
  Entity unit = Dying(CDead::Create(EDeadAction::HitFly, false, false, false));
  Run(3);
  // Halfway through the flight: 1 of the 2 units back and at the top of the arc.
  EXPECT_THAT(Position(unit), At(0, kGround + 1, -1));
  Run(30);
  EXPECT_THAT(Position(unit), OnGround(0, -2));
}

TEST_F(Deaths, AllOfAnUpdateLeaveTheReplaysDead) {
  // A hundred deaths of the same kind end in the same frame, so the set has to give up many
  // entries in a single update.
  for (int i = 0; i < 100; ++i)
    EntityHelper::InReplaceDeadEntity.insert(Dying(CDead::Create(EDeadAction::Animation, true, false, false)));
  // Frame 24 is when a unit with these settings goes, as the first row of the stages test shows.
  Settle(24);
  EXPECT_THAT(EntityHelper::InReplaceDeadEntity, IsEmpty());
  EXPECT_THAT(With<CDead>(), IsEmpty());
}

class Fights : public BattleTest {
 protected:
  Fights() {
    battle->FightFollowAngleCos = 0.99f;
    // The start delay of 0 is raised to the minimum of 500 ms, and later waits are 1000 ms. Half
    // as many timers as units run, the yaw is 0, and a city gets 3 timers.
    battle->FightingEffect = {{EAssetType::Effect, "own"}, {EAssetType::Effect, "other"}, {0, 0}, {1000, 1000}, 0.5f, 0, {3, 3}};
    entities.ChangeComponents(ours, host::entities::Types<CFighting, CArmyFightingEffect, FightingEffectInstance>(), {});
    Ours().InFighting = true;
    Ours().Radius = 11;
  }
  CArmy& Ours() { return entities.Write<CArmy>(ours); }
  int Instances() { return entities.FindBuffer<FightingEffectInstance>(ours).Length(); }
};

TEST_F(Fights, AnArmyTurnsAboutItsCentreToAnEnemyInReach) {
  Entity unit = Unit(ours, 0, 0);
  // Puts the centre one behind the origin, so a turn must move the origin too. Facing +x about (0,
  // -1) takes it from (0, 0) to (1, -1).
  Ours().StandBounding.Center = Ours().MoveBounding.Center = {0, 0, -1};
  // In turn: an enemy about 6 degrees off, within the tolerance; one at distance 12, out of reach;
  // one in reach while the army marches; and the same with the army standing, the only case that
  // turns.
  const struct {
    Vec3 enemy;
    EArmyState state;
    bool tooFar, turns;
  } cases[] = {{{1, kGround, 9}, EArmyState::Normal, false, false},
               {{12, kGround, -1}, EArmyState::Normal, true, false},
               {{9, kGround, -1}, EArmyState::Move, false, false},
               {{9, kGround, -1}, EArmyState::Normal, false, true}};
  for (const auto& one : cases) {
    entities.Write<Translation>(theirs).Value = one.enemy;
    Ours().State = one.state;
    Settle();
    EXPECT_EQ(Ours().IsTooFarInFighting, one.tooFar);
    EXPECT_THAT(Facing(ours), one.turns ? At(1, 0, 0) : At(0, 0, 1));
    EXPECT_THAT(Position(ours), one.turns ? OnGround(1, -1) : OnGround(0, 0));
    EXPECT_EQ(Has<CMoveToFormationPoint>(unit), one.turns);
  }

  // A city is never out of reach, and is faced where the army was told.
  entities.Write<CArmy>(theirs).CityId = 1;
  // The centre is still at (0, -1), so the way runs straight along -x. At 50 away, two armies in
  // the field would be too far apart.
  Ours().TargetPosition = {-50, kGround, -1};
  Run();
  EXPECT_THAT(Facing(ours), At(-1, 0, 0));
}

TEST_F(Fights, UnitsClashByTheirTimersUntilTheFightEnds) {
  std::vector<Entity> units;
  for (int i = 0; i < 4; ++i) units.push_back(Unit(ours, 0, 2));
  Entity foe = Unit(theirs, 0, 8);
  // Four units at a ratio of 0.5 make 2 timers. Four frames don't exceed the first 500 ms; the
  // fifth does.
  Settle(4);
  EXPECT_EQ(Instances(), 2);
  EXPECT_THAT(AskingFor("other"), IsEmpty());
  Settle();
  ASSERT_THAT(AskingFor("other"), SizeIs(2));
  // Midway between the launcher at z 2 and the foe at z 8.
  EXPECT_THAT(Position(AskingFor("other")[0]), OnGround(0, 5));
  EXPECT_EQ(entities.Read<CConnect>(AskingFor("other")[0]).DstPoint.Entity, foe);
  Ours().IsLocalArmy = true;
  // The next wait is 1000 ms less the overshoot of the first: seven frames stay silent and the
  // eighth fires.
  Settle(7);
  EXPECT_THAT(AskingFor("own"), IsEmpty());
  Settle();
  EXPECT_THAT(AskingFor("own"), SizeIs(2));

  entities.DestroyEntity(units);
  Settle(2);
  EXPECT_EQ(Instances(), 0);
  EXPECT_THAT(With<CFightingEffect>(), IsEmpty());

  // Without units the city launches from the army itself, with 3 new timers that start again at
  // 500 ms.
  Ours().CityId = 1;
  Settle(5);
  EXPECT_THAT(AskingFor("own"), SizeIs(3));
  Ours().InFighting = false;
  Settle(2);
  EXPECT_FALSE(Has<CArmyFightingEffect>(ours) || Instances());
  EXPECT_THAT(With<CFightingEffect>(), IsEmpty());
}

TEST_F(Fights, ShowNothingUnseenThinnedOutOrFromAfar) {
  Unit(ours, 0, 0);
  // Stands for the fight's sound: it names no unit, so it lasts as long as its army is engaged.
  Entity sound = Body({}, CFightingEffect::Create(ours, {}));
  entities.Write<CCullingState>(ours).Visible = 0;
  Settle(10);
  entities.Write<CCullingState>(ours).Visible = 1;
  BattleSettings::PlayEffectProb = 0;
  Settle(10);
  // Neither hiding the army nor a probability of 0 ends the fight, so the sound is still there,
  // and it is alone.
  EXPECT_THAT(With<CFightingEffect>(), testing::ElementsAre(sound));
  BattleSettings::PlayEffectProb = 100;
  // With the smaller radius the same distance is out of reach, which stops new clashes and ends
  // the sound.
  Ours().Radius = 1;
  for (int frame = 0; frame < 10; ++frame) {
    Settle();
    EXPECT_THAT(AskingFor("other"), IsEmpty());
  }
  EXPECT_FALSE(entities.IsAlive(sound));
}

}  // namespace
}  // namespace ECS::Zarn
