/*
 * Checks army queries, a garrison's answer to an attack, ray jobs and grass effects in small
 * worlds, against positions worked out by hand. Entities come from the CommandTest fixture, and
 * Put gives them a matrix that matches their place. The fixture's army has its centre one unit
 * behind its origin, and kEast turns +z to +x; several expected points follow from these two
 * facts.
 */
#include "army/data/CityConfig.h"
#include "army/queries/GrassEffectHelper.h"
#include "army/queries/RaycastJobs.h"
#include "army/testing/CommandTest.h"
#include "battle/skills/BlobSkill.h"
#include "battle/skills/CTimingPlaySkill.h"

namespace ECS::Zarn {
namespace {

struct QueriesTest : CommandTest {
  // The matrix turns first and then moves. Setting it by hand makes queries that read it agree
  // with those that read the translation, without a transform system.
  Entity Put(Entity entity, const Vec3& at, const Quat& turn = kNoRotation) {
    Place(entity, at, turn);
    entities.SetComponentData(entity, LocalToWorld{glm::translate(Mat4(1), at) * glm::mat4_cast(turn)});
    return entity;
  }
};

TEST_F(QueriesTest, CentreAndOriginLeadToEachOther) {
  Entity army = Put(Army(1), {10, 0, 0}, kEast);
  EXPECT_THAT(ArmyHelper::GetArmyCenter(army), At(9, 0, 0));
  EXPECT_THAT(ArmyHelper::GetArmyCenter(army, entities), At(9, 0, 0));
  EXPECT_THAT(ArmyHelper::GetArmyOrigin(army, {9, 0, 0}), At(10, 0, 0));
  entities.Write<CArmy>(army).DisableTransArmyOrigin = true;
  EXPECT_THAT(ArmyHelper::GetArmyOrigin(army, {9, 0, 0}), At(9, 0, 0));
  EXPECT_THAT(ArmyHelper::GetArmyCenter(Building(50, {3, 3, 3})), At(0, 0, 0));
}

TEST_F(QueriesTest, UnitsAreChosenByRowAndByChance) {
  Entity army = Army(1), rows[3];
  std::vector<Entity> found;
  ArmyHelper::GetArmyUnitsRandom(army, found);
  EXPECT_THAT(found, IsEmpty());
  for (int row = 0; row < 3; ++row) entities.Write<CArmyUnit>(rows[row] = Unit(army)).IdleIndex = {0, row};
  entities.Write<CArmy>(army).IdleRowCount = 3;
  ArmyHelper::GetArmyLastRowUnits(army, ArmyOf(army), entities, found);
  EXPECT_THAT(found, ElementsAre(rows[1], rows[2]));

  entities.AddComponent<CDead>(rows[1]);
  entities.AddComponent<CDead>(rows[2]);
  found.clear();
  // Each call adds one unit to `found`, so 20 draws must give the one survivor 20 times.
  for (int i = 0; i < 20; ++i) ArmyHelper::GetArmyUnitsRandom(army, found);
  EXPECT_EQ(found, std::vector(20, rows[0]));
}

TEST_F(QueriesTest, UnitsThatSurroundACityStandOnItsOutline) {
  Vec3 square[] = {{-2, 0, -2}, {-2, 0, 2}, {2, 0, 2}, {2, 0, -2}};
  CArmy army{.TargetCityConfig = BlobCityConfig::Create(1, square)};
  // The slot lies at x = 5 + 1 = 6. A unit that surrounds is drawn back to the square's side at x
  // = 2 and keeps the height 1.
  for (auto [surrounds, x] : {std::pair(true, 2.f), {false, 6.f}})
    EXPECT_THAT(BattleHelper::GetArmyUnitPos(army, {5, 1, 0}, kNoRotation, {.StandOffset = {1, 0, 0}, .EnableSurround = surrounds}),
                At(x, 1, 0));

  // Facing east, 3 behind the gate counts as inside, and 0.3 in front of it still does, but 0.4
  // does not.
  for (auto [x, inside] : {std::pair(-3.f, true), {0.3f, true}, {0.4f, false}})
    EXPECT_EQ(BattleHelper::IsUnitInSrcCity({x, 0, 0}, Vec3(0), kEast), inside) << x;
}

TEST_F(QueriesTest, ModelFilesAreNamedAsEntityAssets) {
  // The name ends at its first dot, and a trailing `ecs` is dropped before the new ending is
  // added.
  for (const char* file : {"unitecs.model", "unit.model", "unit", "unit.a.b"})
    EXPECT_EQ(BattleHelper::ConvertFileNameToString(file), "unit_e.asset");
}

TEST_F(QueriesTest, SkillPositionsFallBackOrFail) {
  using enum ESkillPosition;
  Entity army = Army(1), caster = Put(Unit(army), {1, 0, 0}, kEast), foe = Army(2, {0, 0, 20}), victim = Put(Unit(foe), {3, 0, 20});
  // EffectScale 2 makes the offset (0, 0, 1) two units long. With casterDir the centre is added
  // first: -1 + 2 = 1 along z, turned east to 1 along x, and counted from the foe at z = 20.
  // TargetUnit falls back from the unit to the army's centre, and then to TargetPosition without
  // an offset.
  struct {
    ESkillPosition type;
    Entity targetUnit, targetArmy;
    bool casterDir;
    std::optional<Vec3> at;
    Entity on;
  } cases[] = {{SelfUnit, {}, {}, false, {{3, 0, 0}}, caster},
               {SelfArmy, {}, {}, false, {{0, 0, 1}}, army},
               {SelfMainHero, {}, {}, false, {{0, 0, 2}}},
               {TargetUnit, victim, foe, false, {{3, 0, 22}}, victim},
               {TargetUnit, {}, foe, false, {{0, 0, 21}}, foe},
               {TargetUnit, {}, {}, false, {{7, 7, 7}}},
               {TargetArmy, {}, foe, true, {{1, 0, 20}}, foe},
               {TargetArmy, victim, {}},
               {TargetMainHero, {}, foe, false, {{0, 0, 22}}},
               {TargetMainHero},
               {Passive_TargetUnit, victim, {}, false, {{3, 0, 22}}, victim},
               {Passive_TargetUnit, {}, foe},
               {TargetCenter, victim, foe}};
  for (const auto& one : cases) {
    SCOPED_TRACE(&one - cases);
    CArmy& a = entities.Write<CArmy>(army);
    a.TargetArmy = one.targetArmy;
    a.TargetPosition = {7, 7, 7};
    CBattleUnit unit{.Army = army, .TargetUnit = one.targetUnit, .EffectScale = 2};
    Vec3 at, offset;
    Entity on;
    EXPECT_EQ(BattleHelper::GetSkillPosition(caster, {one.type, "", {0, 0, 1}}, unit, entities, one.casterDir, at, offset, on),
              bool(one.at));
    EXPECT_THAT(at, Near(one.at.value_or(Vec3(0))));
    EXPECT_EQ(on, one.on);
  }

  Vec3 at, offset;
  CBattleUnit unit{.Army = army, .EffectScale = 1};
  EXPECT_TRUE(BattleHelper::GetSkillPosition(caster, {.Offset = {0, 0, 1}}, unit, victim, entities, true, at, offset));
  EXPECT_THAT(at, At(4, 0, 20));
  // The table's last row left `foe` as the army's target, which the TargetArmy check needs. A row
  // added after it must do the same.
  entities.Write<CArmy>(foe).LogicFlags = FlagMask(EArmyLogicFlags::BigModelArmy);
  EXPECT_TRUE(BattleHelper::CanUseBigModelInfo(caster, {TargetArmy}, unit, entities));
  EXPECT_FALSE(BattleHelper::CanUseBigModelInfo(caster, {SelfUnit}, unit, entities) ||
               BattleHelper::CanUseBigModelInfo(caster, {TargetUnit}, unit, entities, victim));
}

TEST_F(QueriesTest, TheGuardsNearbyTurnOnAnAttacker) {
  Entity army = Army(1), soldier = Unit(army), city = Building(50);
  // The attacker stands at the origin, so 1.9 is within the reach of 2 and 2.1 is not. A single
  // soldier makes the random choice certain.
  Entity guard = Put(Unit(city, Near1, CGarrison{}), {1.9f, 0, 0});
  Put(Unit(city, Near1, CGarrison{}), {2.1f, 0, 0});
  Unit(city, Near1, CGarrison{.IsPatrol = true});
  CArmy a = ArmyOf(army);
  EXPECT_TRUE(BattleHelper::SetArmyTarget(army, a, city));
  EXPECT_THAT(AllWith<CTimingPlaySkill>(), ElementsAre(guard));
  EXPECT_EQ(entities.Read<CBattleUnit>(guard).TargetUnit, soldier);

  entities.DestroyEntity(soldier);
  BattleHelper::SetArmyTarget(army, a, city);
  EXPECT_THAT(AllWith<CTimingPlaySkill>(), IsEmpty());
}

TEST_F(QueriesTest, ARayFindsTheNearestBlockByItsTurnedBounds) {
  // The bounds' centre, 5 ahead, is turned east and lands on the ray at (0, 0, 10); unturned it
  // would lie at (-5, 0, 15) and be missed. The body at z = 20 is hit too, but is farther away.
  Entity near = Put(Body(Vec3(0), CArmySubMatrix{{{0, 0, 5}, 1}}), {-5, 0, 10}, kEast);
  Body({0, 0, 20}, CArmySubMatrix{{Vec3(0), 1}});
  Body({-5, 0, 2}, CArmySubMatrix{{Vec3(0), 1}});
  Query blocks = entities.CreateEntityQuery(QueryDesc().All<CArmySubMatrix>());
  EXPECT_EQ(RunRaycast(JobRaycastArmyMatrix{Vec3(0), Math::Forward()}, blocks).HitArmy, near);
}

TEST_F(QueriesTest, GrassBurnsAndBlowsBeyondTheArmy) {
  data->BurnedEffect = {EAssetType::Effect, "burn"};
  data->BlowEffect = {EAssetType::Effect, "blow"};
  BattleData::SetData(data);
  for (auto [kind, radius, name, scale] : {std::tuple(1.f, 3.f, "burn", 4.5f), {2.f, 0.2f, "blow", 6.f}}) {
    GrassEffectHelper::PlayEffect(GrassEffectHelper::CreateBreakingArea(nullptr, {.Radius = radius}, Vec3(0), kind), Vec3(0), kind);
    Entity effect = AllWith<CEffect>().back();
    EXPECT_EQ(std::pair(Asked(effect), entities.Read<Scale>(effect).Value), std::pair(std::string(name), scale));
  }
  data->BurnedEffect = {EAssetType::None, ""};
  BattleData::SetData(data);
  // Kind 1 now has no effect to name and 3 is no kind, so the count stays at the two made above.
  for (float kind : {1, 3}) GrassEffectHelper::PlayEffect(1, Vec3(0), kind);
  EXPECT_EQ(AllWith<CEffect>().size(), 2u) << "there is nothing to show";
}

}  // namespace
}  // namespace ECS::Zarn
