/*
 * Issues fight, skill, stop and buff commands to small armies and reads the resulting components
 * back. A lambda fills in each command, `Do` runs it, and the test judges what it left on the
 * army, its units, or the separate skill casters and sound entities. Steps within a test build on
 * each other, so whatever an earlier step leaves behind counts in later checks unless the test
 * removes it. Id 99 names no army in these tests and shows how unknown targets are handled.
 */
#include "army/data/CityConfig.h"
#include "army/testing/CommandTest.h"
#include "battle/combat/CFighting.h"
#include "battle/skills/CSkill.h"
#include "ecs/ambient/Sounds.h"
#include "ecs/motion/PathPoint.h"
#include "host/base/Random.h"

namespace ECS::Zarn {
namespace {

// Army 1 gets most of the commands; army 2 lies along x and army 3 along z, so a unit's facing
// tells which of them it aimed at. Members initialise in the order declared, so each army must
// stand before the units made for it.
struct FightTest : CommandTest {
  // `more` runs after the defaults, so a test may replace the skill name or target army 2.
  static void Cast(Fill<CmdArmySkill> more) {
    Do<CmdArmySkill>(1, [&](auto& cmd) {
      cmd.skillId = "blast.asset";
      cmd.TargetArmyId = 2;
      more(cmd);
    });
  }
  const CSkill& SkillOf(Entity caster) { return entities.Read<CSkill>(caster); }

  Entity army = Army(1), first = Unit(army), second = Unit(army, Far1);
  Entity foe = Army(2, {10, 0, 0}), foeUnit = Unit(foe), other = Army(3, {0, 0, 10}), otherUnit = Unit(other);
};

TEST_F(FightTest, TheFirstUnitCastsAtOnceAndAloud) {
  host::Random::Seed(1);
  Cast([](auto& cmd) {
    cmd.RandomTimeRange = 2000;
    cmd.SkillWarningRatio = 3;
    cmd.CustomId = 7;
    cmd.IsCannon = true;
  });
  const CSkill &lead = SkillOf(first), &rest = SkillOf(second);
  EXPECT_TRUE(lead.DelayTime == 0 && !lead.DisablePlaySound && rest.DelayTime > 0 && rest.DisablePlaySound);
  EXPECT_TRUE(lead.SkillWarningRatio == 3 && lead.CustomId == 7 && !lead.EnableEffectCut && lead.ChangeAnim);
  EXPECT_EQ(Asked(second), "blast.asset");
  EXPECT_EQ(entities.Read<CBattleUnit>(second).TargetUnit, foeUnit);
}

TEST_F(FightTest, UnitsFaceWhatTheSkillAimsAt) {
  Do<CmdArmyNormal>(1, [](auto& cmd) {
    cmd.ForceStay = true;
    cmd.position = {0, 0, -1};
  });
  Cast([](auto&) {});
  EXPECT_FALSE(Has<CRotateTo>(first)) << "who has just halted would turn back";
  // Type 0 looks at the target army and ignores the list. Type 4 looks between the listed armies
  // that exist: {10, 0, 0} and {0, 0, 10} give (1, 0, 1) normalised, and 99 adds nothing; with
  // only 99 listed it falls back to army 2. Aiming at itself, at an unknown id or at 0 leaves the
  // unit as it stood.
  struct {
    int32_t type;
    int64_t target;
    std::vector<int64_t> all;
    Vec3 facing;
  } cases[] = {{0, 2, {2, 3}, {1, 0, 0}}, {4, 2, {2, 3, 99}, glm::normalize(Vec3(1, 0, 1))},
               {4, 2, {99}, {1, 0, 0}},   {0, 1, {}, {0, 0, -1}},
               {0, 99, {}, {0, 0, -1}},   {0, 0, {}, {0, 0, -1}}};
  for (const auto& one : cases) {
    // Two quarter turns face the unit along -z, where no target lies, so an untouched rotation
    // shows as {0, 0, -1}.
    entities.SetComponentData(first, Rotation{kEast * kEast});
    Cast([&](auto& cmd) {
      cmd.SkillEffectType = one.type;
      cmd.TargetArmyId = one.target;
      cmd.TargetArmysId = one.all;
    });
    EXPECT_THAT(Facing(first), Near(one.facing)) << one.type << " at " << one.target;
  }
}

TEST_F(FightTest, SkillsReachSeveralTargets) {
  Cast([](auto& cmd) {
    cmd.SkillEffectType = 2;
    cmd.TargetArmysId = {2, 3, 99};
  });
  EXPECT_TRUE(ArmyOf(army).IsArmyBounce);
  // Of 2, 3 and 99 one bounce target remains: army 2 is the direct target already, and 99 is
  // nobody.
  EXPECT_THAT(Column(army, &ArmyBounceEffect::BounceEffectTarget), ElementsAre(other));

  Cast([](auto& cmd) {
    cmd.SkillEffectType = 1;
    cmd.TargetArmysId = {2, 3};
    cmd.MultipleTrajectory = true;
    cmd.MultiTargetRes = "hit.asset";
  });
  EXPECT_THAT(Column(second, &CBattleUnitTarget::TargetUnit), ElementsAre(foeUnit, otherUnit));
  ASSERT_EQ(AllWith<CSkillCaster>().size(), 2u);
  EXPECT_EQ(Asked(AllWith<CSkillCaster>()[1]), "hit.asset");

  // Without interrupting, the new cast leaves the targets of the running skill alone. The skill
  // asset played next replaces that skill, and the old list has to go with it.
  Cast([](auto& cmd) { cmd.InterruptCurSkill = false; });
  EXPECT_THAT(Column(second, &CBattleUnitTarget::TargetUnit), ElementsAre(foeUnit, otherUnit)) << "until it has played";
  Do<CmdPlaySkillAsset>(1, [](auto& cmd) { cmd.SkillAsset = "shot.asset"; });
  EXPECT_THAT(Column(second, &CBattleUnitTarget::TargetUnit), IsEmpty());
}

TEST_F(FightTest, PassiveAndSubSkillsLeaveTheUnitsFree) {
  // Two targets give four casters, two for each, while SkipSkillPlay leaves one for its single
  // target. An id without an army gives none.
  struct {
    std::vector<int64_t> targets;
    bool skip;
    size_t casters;
  } cases[] = {{{99}, false, 0}, {{2}, true, 1}, {{2, 3}, false, 4}};
  for (const auto& one : cases) {
    Do<CmdArmyPassiveSkill>(1, [&](auto& cmd) {
      cmd.skillAsset = "a.asset";
      cmd.targetEffectAsset = "b.asset";
      cmd.TargetArmysId = one.targets;
      cmd.SkipSkillPlay = one.skip;
    });
    EXPECT_EQ(AllWith<CSkillCaster>().size(), one.casters);
    // The count covers the whole world, so the casters of this case must go before the next is
    // counted.
    entities.DestroyEntity(AllWith<CSkillCaster>());
  }
  Do<CmdArmySubSkill>(1, [](auto& cmd) { cmd.skillId = "c.asset"; });
  EXPECT_EQ(entities.Read<CBattleUnit>(AllWith<CSkillCaster>().at(0)).TargetUnit, army);
  EXPECT_FALSE(Has<CSkill>(first));
}

TEST_F(FightTest, NothingIsCastFromAfarOrByABuildingOrWithoutAName) {
  Unit(Building(50));
  SlgGame::MapModMain::Inst().ViewDist = 1e6f;
  Cast([](auto& cmd) { cmd.CareLod = true; });
  for (int64_t id : {1, 50}) {
    // Army 1 is refused because of the view distance, building 50 although the distance is
    // ignored, so each id tests one reason alone.
    bool careLod = id == 1;
    Do<CmdArmySubSkill>(id, [&](auto& cmd) {
      cmd.CareLod = careLod;
      cmd.skillId = "a.asset";
    });
    Do<CmdArmyPassiveSkill>(id, [&](auto& cmd) {
      cmd.CareLod = careLod;
      cmd.skillAsset = "a.asset";
      cmd.TargetArmysId = {2};
    });
    Do<CmdPlaySkillAsset>(id, [&](auto& cmd) {
      cmd.CareLod = careLod;
      cmd.SkillAsset = "a.asset";
    });
  }
  Do<CmdArmyMarchSkill>(50, [](auto& cmd) { cmd.TargetArmyId = 2; });
  EXPECT_EQ(log.Take(), "");
  Do<CmdArmySkill>(1);
  EXPECT_THAT(log.Take(), HasSubstr("Null SkillName: unitId: 0"));
  EXPECT_THAT(AllWith<CSkill>(), IsEmpty());
}

TEST_F(FightTest, AStopEndsSkillsAndTheEffectsOnUnits) {
  Entity glow = Body(Vec3(0), CAttachment{.IsEffect = true}), sword = Body(Vec3(0), CAttachment{});
  EntityHelper::AddChildEntity(first, glow);
  EntityHelper::AddChildEntity(first, sword);
  Do<CmdArmyNormal>(1, [](auto& cmd) {
    cmd.ForceStay = true;
    cmd.position = {0, 0, -1};
  });
  Do<CmdPlaySkillAsset>(1, [](auto& cmd) {
    cmd.SkillAsset = "dig.asset";
    cmd.TargetArmyId = 2;
  });
  EXPECT_THAT(Facing(first), At(1, 0, 0));
  EXPECT_FALSE(Has<CRotateTo>(first)) << "he would look away";
  EXPECT_TRUE(Has<CSkill>(first));
  // BezierControlPoint marks a unit that is out on a sprint; when the skill stops, only such a
  // unit is sent back to its slot.
  entities.AddComponent<BezierControlPoint>(second);
  Do<CmdStopSkill>(1);
  EXPECT_FALSE(Has<CSkill>(first));
  EXPECT_THAT(AllWith<CMoveToFormationPoint>(), ElementsAre(second)) << "from behind the enemy";
  EXPECT_THAT(AllWith<CDelayDestroy>(), ElementsAre(glow));
}

TEST_F(FightTest, WhoCastsOnHisWayStillGetsToHisPlace) {
  for (bool isPaused : {false, true}) {
    entities.AddComponentData(army, CArmyMove{.Pause = isPaused});
    entities.Write<CArmy>(army).State = EArmyState::Move;
    Cast([](auto&) {});
    EXPECT_EQ(ArmyOf(army).State, isPaused ? EArmyState::Normal : EArmyState::Move);
  }
  entities.AddComponent<BezierControlPoint>(first);  // out on a sprint
  // Both units are moving, but only the sprinting one may finish: the skill takes CMoveTo from
  // `second` and must leave it on `first`.
  for (Entity unit : {first, second}) entities.AddComponent<CMoveTo>(unit);
  Do<CmdPlaySkillAsset>(1, [](auto& cmd) { cmd.SkillAsset = "dig.asset"; });
  EXPECT_THAT(AllWith<CMoveTo>(), ElementsAre(first));
}

TEST_F(FightTest, TwoArmiesShareOneSoundAndSubUnitsShowOnlyInTheFight) {
  Entity sub = Unit(army, Near2, CSubUnit{1, false}), deadSub = Unit(army, Near2, CSubUnit{2, true});
  // 3 - id pairs 1 with 2 and 2 with 1. The third command repeats the first and must add neither a
  // second sound nor another fighter.
  for (int64_t id : {1, 2, 1}) Do<CmdArmyFight>(id, [&](auto& cmd) { cmd.targetId = 3 - id; });
  EXPECT_THAT(AllWith<CFighting>(), UnorderedElementsAre(army, foe));
  EXPECT_THAT(AllWith<CPlaySound>(), ElementsAre(entities.Read<CArmyFightingEffect>(army).SoundEntity));
  EXPECT_TRUE(ArmyOf(army).TargetArmy == foe && Has<CMoveToFormationPoint>(first));
  EXPECT_TRUE(IsVisible(first) && IsVisible(sub) && !IsVisible(deadSub));
  EXPECT_THAT(entities.Read<CSubUnitMovePoint>(sub).DstPosOffset, At(-0.65f, 0, 0));

  // The army still holds the entity of a sound that is gone, so the next fight must start a new
  // one instead of relying on the old handle.
  entities.DestroyEntity(AllWith<CPlaySound>());  // it has ended
  entities.Write<CArmy>(army).IsTooFarInFighting = true;
  Do<CmdArmyFight>(1, [](auto& cmd) { cmd.targetId = 2; });
  EXPECT_EQ(AllWith<CPlaySound>().size(), 1u) << "the next fight is heard as well";
  EXPECT_FALSE(ArmyOf(army).IsTooFarInFighting) << "and shows its clashes";

  Do<CmdArmyLeaveFight>(1);
  EXPECT_FALSE(ArmyOf(army).InFighting || ArmyOf(army).TargetArmy || IsVisible(sub));
  EXPECT_TRUE(IsVisible(first));
}

TEST_F(FightTest, AnArmyForgetsItsLastFoe) {
  const Blob<BlobCityConfig> walls = BlobCityConfig::Create(1, std::array<Vec3, 3>{{{0, 0, 0}, {0, 0, 2}, {2, 0, 2}}});
  for (int64_t id : {2, 9}) Do<CmdArmyFight>(1, [&](auto& cmd) { cmd.targetId = id; });
  EXPECT_FALSE(ArmyOf(army).TargetArmy) << "while it waits for the next";
  // Marching off must also end the wait for army 9; otherwise creating it on the next line would
  // make it the target.
  Do<CmdArmyMove>(1, [](auto& cmd) { cmd.routePosList.resize(2); });
  Army(9);
  EXPECT_FALSE(ArmyOf(army).TargetArmy) << "once it has marched off";

  for (bool fightsOn : {false, true}) {
    entities.Write<CArmy>(army).TargetCityConfig = walls;
    if (fightsOn) Do<CmdArmyFight>(1, [](auto& cmd) { cmd.targetId = 2; });
    else Do<CmdArmyNormal>(1);
    EXPECT_FALSE(ArmyOf(army).TargetCityConfig) << "nor does it keep standing round that one's walls";
  }
  entities.Write<CBuild>(Building(50)).Config = entities.Write<CArmy>(army).TargetCityConfig = walls;
  // The building's own id and the id of its army lead to the same city, so for either the walls
  // stay.
  for (int64_t besieged : {int64_t(50), ArmyHelper::GetCityArmyId(50)}) {
    Do<CmdArmyFight>(1, [&](auto& cmd) { cmd.targetId = besieged; });
    EXPECT_TRUE(ArmyOf(army).TargetCityConfig) << "unless it goes on against " << besieged;
  }
}

TEST_F(FightTest, ABuildingFightsThroughItsArmyAndItsGarrisonTakesTurnsWithThePatrol) {
  // Creating the building also registers an army under its city army id; the command names the
  // building, but this army carries CFighting and the target.
  Entity city = Building(50), defenders = Registered(ArmyHelper::GetCityArmyId(50));
  Entity patrol = Unit(city, Near1, CGarrison{.IsPatrol = true}), guard = Unit(city, Near1, CGarrison{}), guest = Unit(city);
  Do<CmdArmyFight>(50, [](auto& cmd) { cmd.targetId = 1; });
  EXPECT_TRUE(Has<CFighting>(defenders) && ArmyOf(defenders).TargetArmy == army);
  EXPECT_TRUE(!IsVisible(patrol) && IsVisible(guard) && !Has<CMoveToFormationPoint>(guard));
  EXPECT_EQ(Asked(guard), "city_character_appear.asset");

  Do<CmdArmyLeaveFight>(50);
  EXPECT_TRUE(IsVisible(patrol) && !IsVisible(guard) && !entities.IsAlive(guest) && !ArmyOf(defenders).InFighting);
}

TEST_F(FightTest, BuffsPlayOnTheirWearerUntilTheirLastLayerGoes) {
  using enum ECmdBuffStatus;
  entities.AppendToBuffer(army, ArmyUnitInfo{.UnitId = int64_t(Far1)});
  // Being in a city sets army 3 apart from army 2: a buff cast by it shows nowhere, while one cast
  // by army 2 plays on that army.
  entities.Write<CArmy>(other).CityId = 5;
  // The steps run on one world, each starting from what the last left. An Update to two layers
  // keeps the buff, and one to a single layer ends it; the unknown casters 99 and 55 play nothing;
  // the Remove for sub unit 7 takes back the Add before it.
  struct {
    ECmdBuffStatus status;
    int64_t layers, casterArmy, casterUnit, subUnit;
    std::vector<Entity> playing;
  } steps[] = {{Add, 0, 0, 0, 0, {army}},   {Update, 2, 0, 0, 0, {army}}, {Update, 1, 0, 0, 0, {}},
               {Add, 0, 3, 0, 0, {}},       {Add, 0, 99, 0, 0, {}},       {Add, 0, 0, 55, 0, {}},
               {Add, 0, 0, 0, 7, {second}}, {Remove, 0, 0, 0, 7, {}},     {Add, 3, 2, 0, 0, {foe}}};
  for (const auto& step : steps) {
    Do<CmdArmyBuff>(1, [&](auto& cmd) {
      cmd.Value = 4;
      cmd.SkillName = "glow.asset";
      cmd.Status = step.status;
      cmd.BuffLayerIndex = step.layers;
      cmd.CasterArmyId = step.casterArmy;
      cmd.CasterUnitId = step.casterUnit;
      cmd.SubUnitId = step.subUnit;
    });
    EXPECT_EQ(AllWith<CSkill>(), step.playing) << &step - steps;
  }
  EXPECT_TRUE(SkillOf(foe).LoopTimes == 1 && entities.Read<CBattleUnit>(foe).BuffLayerIndex == 3);
}

}  // namespace
}  // namespace ECS::Zarn
