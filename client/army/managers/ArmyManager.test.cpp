/*
 * Drives ArmyManager through commands and direct calls, and checks what the registry, the armies
 * and the lookups hold afterwards. The first tests follow armies whose target is missing, goes or
 * returns, and see whom each aims at in the end. The others cover id changes, the sweep of the
 * dead, places, counts, bones and ray picks.
 */
#include "army/data/BattleConst.h"
#include "army/testing/CommandTest.h"
#include "battle/combat/CFighting.h"
#include "render/effects/CSPlayFly.h"

namespace ECS::Zarn {
namespace {

using ArmyManagerTest = CommandTest;

TEST_F(ArmyManagerTest, AnArmyThatWaitsForABuildingGetsItsDefenders) {
  Entity patient = Army(1), gone = Army(2), excused = Army(3), turned = Army(4), glued = Army(5), left = Army(6), halted = Army(7);
  // Seven armies wait for building 50, and six then lose their claim, each in its own way: turned
  // to another foe, glued, out of the fight, halted, destroyed or struck off. So the building
  // gives its defenders to `patient` alone.
  for (Entity army : {gone, patient, excused, turned, glued, left, halted}) EXPECT_FALSE(AimAt(army, 50));
  EXPECT_TRUE(AimAt(turned, 1));
  Do<CmdArmyGluing>(5, [](auto& cmd) { cmd.targetId = 1; });
  Do<CmdArmyLeaveFight>(6);
  Do<CmdArmyNormal>(7);
  armies.DestroyArmy(2);
  armies.RemoveNullTarget(excused);
  Building(50, {4, 0, 4});
  EXPECT_EQ(ArmyOf(patient).TargetArmy, Registered(ArmyHelper::GetCityArmyId(50)));
  EXPECT_THAT(ArmyOf(patient).TargetPosition, At(4, 105, 4));
  for (Entity army : {excused, left, halted}) EXPECT_FALSE(ArmyOf(army).TargetArmy);
  for (Entity army : {turned, glued}) EXPECT_EQ(ArmyOf(army).TargetArmy, patient);
}

TEST_F(ArmyManagerTest, WhoFightsTakesUpAFoeThatComesBackIntoView) {
  Entity fighter = Army(1), besieger = Army(2);
  Army(3);
  Building(50);
  Do<CmdArmyFight>(1, [](auto& cmd) { cmd.targetId = 3; });
  Do<CmdArmyFight>(2, [](auto& cmd) { cmd.targetId = 50; });
  armies.DestroyArmy(3);
  // The besieger fights the city's army but must wait under 50, the building's id, to find the new
  // defenders.
  armies.DestroyBuild(50);
  Entity back = Army(3);
  Building(50);
  EXPECT_EQ(ArmyOf(fighter).TargetArmy, back);
  EXPECT_EQ(ArmyOf(besieger).TargetArmy, Registered(ArmyHelper::GetCityArmyId(50)));
  Do<CmdArmyFight>(3, [](auto& cmd) { cmd.targetId = 1; });
  EXPECT_EQ(AllWith<CFightingEffect>().size(), 2u) << "one sound a fight";

  // Army 1 fights the absent 4, so its target is empty. A mine without a collector has no army
  // entity either. If DestroyBuild() took the two for equal, army 1 would wait for mine 60 and
  // then aim at collector 5.
  auto mine = [](int64_t collector) { Do<CmdBuildCreate>(60, [=](auto& cmd) { cmd.ArmyId = collector; }); };
  Do<CmdArmyFight>(1, [](auto& cmd) { cmd.targetId = 4; });
  mine(-1);
  armies.DestroyBuild(60);
  mine(5);
  EXPECT_FALSE(ArmyOf(fighter).TargetArmy) << "nobody else's collector";
}

TEST_F(ArmyManagerTest, OnlyArmiesChangeTheirIdsAndOnlyToFreeOnes) {
  Entity first = Army(1), second = Army(2);
  Building(50);
  // Refused in turn: an id that is taken, a building, an unknown id, and a swap with a building.
  EXPECT_FALSE(armies.SetArmyId(1, 2) || armies.SetArmyId(50, 3) || armies.SetArmyId(9, 3) || armies.SwapArmyId(1, 50));
  // The first army goes from 1 to 3, then trades with the second and ends as 2, which leaves 1
  // free.
  EXPECT_TRUE(armies.SetArmyId(1, 3) && armies.SwapArmyId(2, 3));
  EXPECT_EQ(std::tuple(Registered(1), Registered(2), Registered(3)), std::tuple(Entity{}, first, second));
  EXPECT_EQ(std::pair(ArmyOf(first).Id, ArmyOf(second).Id), std::pair(2L, 3L));

  EXPECT_FALSE(AimAt(first, 77));
  EXPECT_TRUE(armies.SetArmyId(3, 77));
  EXPECT_EQ(ArmyOf(first).TargetArmy, second) << "it has waited for who takes this id";
}

TEST_F(ArmyManagerTest, ArmiesThatAreClearedWithTheDeadAreForgotten) {
  Entity whole = Army(1), hurt = Army(2), corpse = Unit(whole, Near1, CDead{});
  // This army has no units left, so the command marks the army itself as dead. Army 1 has a corpse
  // but stays.
  Do<CmdArmyUnitDeath>(2);
  armies.ClearDeadUnits();
  EXPECT_FALSE(entities.IsAlive(hurt) || entities.IsAlive(corpse) || armies.ContainsArmy(2));
  EXPECT_TRUE(armies.ContainsArmy(1));
}

TEST_F(ArmyManagerTest, PlacesAreToldOfArmiesAndBuildings) {
  Entity army = Army(1, {5, 0, 5});
  entities.Write<CBuild>(Building(50, {1, 0, 0})).BloodPosOffset = {0, 2, 0};
  Vec3 at;
  Quat turn;
  float radius;
  EXPECT_TRUE(armies.GetArmyPos(1, at) && at == Vec3(5, 0, 5));
  EXPECT_TRUE(armies.GetBloodPos(1, at) && at == Vec3(5, 0, 4));
  EXPECT_TRUE(armies.GetBloodPos(50, at) && at == Vec3(1, 2, 0));
  EXPECT_TRUE(armies.GetArmyPos(50, at, turn) && turn == kNoRotation);
  // An army has no Scale of its own; with 1.5 added, its radius of 2 is given as 3.
  entities.AddComponentData(army, Scale{1.5f});
  EXPECT_TRUE(armies.GetArmyRadius(1, radius) && radius == 3);

  SetVisible(army, false);
  EXPECT_TRUE(armies.GetArmyCenter(1, at, turn) && at == Vec3(5, 0, 4));
  EXPECT_FALSE(armies.GetArmyCenter(1, at) || armies.GetArmyPos(2, at) || armies.GetBloodPos(2, at) ||
               armies.GetArmyRadius(50, radius));
}

TEST_F(ArmyManagerTest, CountsLeaveOutTheDeadHeroesAndGarrisons) {
  Entity army = Army(2, Vec3(0), [](auto& cmd) { cmd.unitInfos = {{Kind(1), 30, 1, Near1}, {Kind(2), 1, 1, MainHero}}; });
  // This army's id equals the number of a unit kind, so GetUnits() finds it by id and `soldier` by
  // kind. In army 2 `soldier` and `dyingSub` count, while the plain dead unit and the disabled one
  // don't: 2, and 3 with the unit of `keyed`.
  Entity keyed = Army(int64_t(Near1)), soldier = Unit(army), dyingSub = Unit(army, Near2, CDead{}, CSubUnit{});
  Unit(army, Near1, CDead{});
  Unit(army, Near1, Disabled{});
  Unit(keyed);
  Building(50);
  Army(3, Vec3(0), [](auto& cmd) { cmd.mArmyType = EArmy::March; });
  entities.Write<CArmy>(army).InFighting = true;

  int32_t fighting;
  EXPECT_EQ(armies.GetArmyCount(fighting), 2);
  EXPECT_EQ(std::tuple(fighting, armies.GetArmyUnitCount(2), armies.GetArmyTotalMembers(2), armies.TotalUnits()),
            std::tuple(1, 30, 2, 3));
  std::vector<Entity> found;
  armies.GetUnits(int64_t(Near1), found);
  // `found` isn't cleared between the calls, so this also shows that the lists are filled anew.
  EXPECT_THAT(found, ElementsAre(keyed, soldier));
  armies.GetChildUnits(2, found);
  EXPECT_THAT(found, ElementsAre(soldier, dyingSub));
  EXPECT_EQ(armies.GetSubUnit(2, int64_t(Near2)), dyingSub);
}

TEST_F(ArmyManagerTest, OnlyBonesThatAreThereAreFoundAndHungOn) {
  Entity hero = Unit(Army(1), MainHero);
  entities.AddBuffer<BoneTransformElement>(hero).Add({"hand", {.Position = {1, 2, 3}}});
  host::Transform* flag = host::GameObject::Create("flag")->transform();
  Vec3 at;
  // An unknown army and a missing bone both fail, and the failed try must leave no attachment: the
  // last check finds just the one for "hand".
  EXPECT_FALSE(armies.GetMainHeroBonePos(2, "hand", at) || armies.AttachTargetBone(1, int64_t(MainHero), "tail", flag));
  EXPECT_TRUE(CSPlayFly::GetMainHeroBonePos(1, "hand", at) && at == Vec3(1, 2, 3));
  EXPECT_TRUE(armies.AttachTargetBone(1, int64_t(MainHero), "hand", flag));
  EXPECT_EQ(Column(hero, &ChildEntity::Value), AllWith<CAttachment>());
}

TEST_F(ArmyManagerTest, APickGoesByPriorityAndThenByNearness) {
  host::Transform* object = host::GameObject::Create("march")->transform();
  Entity near = Army(1, {0.1f, 0, 1}), off = Army(2, {0.5f, 0, 1}, [&](auto& cmd) { cmd.transform = object; });
  Army(3, {1.5f, 0, 1});
  Vec3 eye{0, 10, 0}, down{0, -1, 0}, ground{0};
  EXPECT_EQ(armies.RaycastArmy(eye, down, ground), 1);
  // The other army stays at 0, and the lower number wins although it is farther off.
  entities.Write<CArmy>(near).PickPriority = 2;
  EXPECT_EQ(armies.RaycastArmy(eye, down, ground), 2);

  std::vector<int64_t> ids{77};
  armies.RaycastArmys(eye, down, ground, ids, 1);
  // Army 3, 1.5 to the side, is reached only with the radius expanded by 1. The 77 stays, since
  // ids are appended.
  EXPECT_THAT(ids, UnorderedElementsAre(77, 1, 2, 3));
  std::vector<host::Transform*> objects;
  armies.RaycastArmyTransforms(eye, down, ground, ids = {}, objects);
  EXPECT_THAT(objects, ElementsAre(object));

  Remove<CArmyClick>(off);
  Remove<CArmyClick>(near);
  // Armies 1 and 2 can't be clicked any more, and army 3 is out of reach.
  EXPECT_EQ(armies.RaycastArmy(eye, down, ground), 0);
  // Twenty armies on one spot, of which the list takes no more than OverlapMaxNum.
  for (int64_t id = 10; id < 30; ++id) Army(id, {0, 0, 1});
  armies.RaycastArmys(eye, down, ground, ids = {}, 0);
  EXPECT_EQ(std::ssize(ids), BattleConst::OverlapMaxNum);
}

}  // namespace
}  // namespace ECS::Zarn
