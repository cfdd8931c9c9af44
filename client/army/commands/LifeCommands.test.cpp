/*
 * Issues the commands that change an army's make-up and compares its unit list, its components and
 * those of its units with what is expected. `Built` tells whether new units were asked for, which
 * separates a command that took effect from one that was refused. Later steps of a test depend on
 * what earlier ones left, such as a body that a revival has to clear away.
 */
#include "army/testing/CommandTest.h"
#include "ecs/rendering/CMeshRenderer.h"
#include "render/quality/CSWorldObjClickInfo.h"

namespace ECS::Zarn {
namespace {

struct LifeTest : CommandTest {
  // Three slots, with a soldier in each.
  Entity BattleArmy() {
    Entity army = Army(1, {5, 0, 5}, [](auto& cmd) {
      cmd.IsBattleArmy = true;
      cmd.unitInfos = {{Kind(1), 3}};
    });
    // A battle army lists a row for each unit, so a count of 3 gives slots 0 to 2; the soldiers
    // are numbered to match, since a death finds them by UnitLayoutInddex.
    for (int slot = 0; slot < 3; ++slot) entities.Write<CArmyUnit>(soldiers[slot] = Unit(army)).UnitLayoutInddex = slot;
    return army;
  }
  auto Active(Entity army) { return Column(army, &ArmyUnitInfo::IsActive); }
  auto Ids(Entity army) { return Column(army, &ArmyUnitInfo::UnitId); }
  auto Counts(Entity army) { return Column(army, &ArmyUnitInfo::Count); }
  Entity soldiers[3];
};

TEST_F(LifeTest, EachTypeOfArmyListsItsUnits) {
  // All cases send the same units, and the type picks among them: a single unit takes unitInfo; a
  // march takes unitInfo, then the mechas, then the listed kinds; a monster takes the listed kinds
  // alone. The battle army splits its two of kind 4 into two rows. The null kind never gets a row.
  struct {
    EArmy type;
    bool battle;
    std::vector<int64_t> ids;
    std::vector<EFormationPosition> positions;
  } cases[] = {{EArmy::SingleUnit, false, {1}, {MainHero}},
               {EArmy::March, false, {1, 2, 3, 4}, {Mecha_First, Mecha_First, Mecha_Second, Far1}},
               {EArmy::Monster, false, {4}, {Far1}},
               {EArmy::Army, true, {4, 4}, {None, None}}};
  for (int64_t id = 0; const auto& one : cases) {
    Do<CmdArmyCreate>(++id, [&](auto& cmd) {
      cmd.mArmyType = one.type;
      cmd.IsBattleArmy = one.battle;
      cmd.unitInfo = Kind(1);
      cmd.MechaUnitsInfos = {Kind(2), Kind(3)};
      cmd.unitInfos = {{Kind(4), 2, 1, Far1}, {nullptr, 2}};
    });
    EXPECT_TRUE(Built(Registered(id)));
    EXPECT_EQ(Ids(Registered(id)), one.ids);
    EXPECT_EQ(Column(Registered(id), &ArmyUnitInfo::FormationPosition), one.positions);
  }
  EXPECT_THAT(Column(Registered(4), &ArmyUnitInfo::UnitLayoutIndex), ElementsAre(0, 1));
  // A single unit is made from unitInfo, so a listed kind does not help and no units are asked
  // for.
  Do<CmdArmyCreate>(9, [](auto& cmd) {
    cmd.mArmyType = EArmy::SingleUnit;
    cmd.unitInfos = {{Kind(4), 2}};
  });
  EXPECT_FALSE(Built(Registered(9)));
}

TEST_F(LifeTest, AnArmyIsMadeOnceAndStartsAnewOnlyInAnotherCity) {
  auto* object = host::GameObject::Create("march");
  // This dataType turns up as the army's PickPriority of 6 below; the LogicFlags of 8 come from
  // the second mecha's IsBigModel.
  object->AddComponent<SlgGame::World::CSWorldObjClickInfo>()->dataType = 6;
  Entity army = Army(1, {1, 2, 3}, [&](auto& cmd) {
    cmd.color = {0.2f, 0.4f, 0.6f, 0};
    cmd.IconResName = "icon.asset";
    cmd.transform = object->transform();
    cmd.MechaUnitsInfos = {Kind(1), Kind(2)};
    cmd.MechaUnitsInfos[1]->IsBigModel = true;
  });
  Entity icon = ArmyOf(army).Icon, unit = Unit(army);
  EXPECT_EQ(entities.Read<CColor>(army).Value, host::Color(1, 1, 1, 1));
  EXPECT_EQ(std::tuple(ArmyOf(army).LogicFlags, ArmyOf(army).PickPriority, Asked(icon)), std::tuple(8, 6, "icon.asset"));

  // Same id and same city: the existing army is returned and the new position ignored. The
  // differing CityId further down makes it start anew, keeping its entity but losing its units and
  // icon.
  EXPECT_EQ(Army(1, {9, 9, 9}), army);
  EXPECT_THAT(Position(army), At(1, 2, 3));
  EXPECT_TRUE(entities.IsAlive(unit));

  entities.AddComponent<CArmyMove>(army);
  entities.AddComponent<CDead>(army);
  EXPECT_EQ(Army(1, {9, 9, 9}, [](auto& cmd) { cmd.CityId = 4; }), army);
  EXPECT_THAT(Position(army), At(9, 9, 9));
  EXPECT_FALSE(entities.IsAlive(unit) || entities.IsAlive(icon));
  EXPECT_FALSE(Has<CArmyMove>(army) || Has<CDead>(army)) << "it would walk on, or be cleared away";
}

TEST_F(LifeTest, AHiddenArmyLosesItsObjectAndItsClickUntilItIsShownInPlace) {
  host::Transform* object = host::GameObject::Create("march")->transform();
  Entity army = Army(1, Vec3(0), [&](auto& cmd) { cmd.transform = object; }), unit = Unit(army);
  Do<CmdArmyShow>(1);
  EXPECT_FALSE(IsVisible(army) || Has<CArmyClick>(army) || entities.GetComponentObject<host::Transform>(army));

  entities.AddComponentData(unit, CMoveTo::Create(Vec3(0), Vec3(0), 2, ELerpFunction::Linear));  // from a skill before
  Do<CmdArmyShow>(1, [&](auto& cmd) {
    cmd.isShow = true;
    // Facing east, the centre {10, 0, 0} gives the origin {11, 0, 0}. The unit's slot lies {1, 0,
    // 0} from the origin, which the same turn makes {0, 0, -1}, hence {11, 0, -1}.
    cmd.position = {10, 0, 0};
    cmd.rotation = kEast;
    cmd.transform = object;
  });
  EXPECT_TRUE(IsVisible(army) && Has<CArmyClick>(army) && entities.GetComponentObject<host::Transform>(army) == object);
  EXPECT_THAT(Position(army), At(11, 0, 0));
  EXPECT_THAT(Position(unit), At(11, 0, -1));
  EXPECT_FALSE(Has<CMoveTo>(unit)) << "it stays there";

  // Coming out of a building, the army keeps its place, and the unit starts from `position`, zero
  // here, plus its unturned slot {1, 0, 0}.
  Do<CmdArmyShow>(1, [](auto& cmd) {
    cmd.isShow = true;
    cmd.armyMoveState = EArmyInOutBuildingState::OutBuilding;
  });
  EXPECT_THAT(Position(army), At(11, 0, 0));
  EXPECT_THAT(Position(unit), At(1, 0, 0));
}

TEST_F(LifeTest, ChangesRewriteTheListAndAskForUnits) {
  Entity army = Army(1), unit = Unit(army);
  Do<CmdArmyChange>(1, [](auto& cmd) {
    cmd.mArmyType = EArmy::Other;
    cmd.unitInfos = {{Kind(1), 4}};
  });
  EXPECT_TRUE(Built(army) && !entities.IsAlive(unit) && ArmyOf(army).ArmyType == EArmy::Other);

  Do<CmdArmyUnitNumChange>(1, [](auto& cmd) {
    // -2 becomes 0 and the row of kind 1 stays; kind 2 is missing, so its info adds a row with 6.
    cmd.AddUnit(1, -2, nullptr);
    cmd.AddUnit(2, 6, Kind(2));
    cmd.EnableDeadAction = true;
  });
  EXPECT_TRUE(entities.Read<CCreateArmyUnits>(army).EnableDeadAction && Built(army));
  EXPECT_THAT(Counts(army), ElementsAre(0, 6));

  Entity corpse = Unit(army, Near1, CDead{});
  // Leaving unitInfos unset is not the same as an empty list: nothing is changed or requested.
  Do<CmdArmyUnitChange>(1);
  EXPECT_FALSE(Built(army));
  Do<CmdArmyUnitChange>(1, [](auto& cmd) { cmd.unitInfos = {{Kind(3), -1}, {Kind(4), 2}}; });
  EXPECT_TRUE(Built(army) && !entities.IsAlive(corpse));
  EXPECT_THAT(Counts(army), ElementsAre(0, 2));
}

TEST_F(LifeTest, WithoutAUnitNothingChanges) {
  Entity army = BattleArmy();
  Do<CmdArmyChange>(1);
  // subUnitsInfos would do for other types, but a single unit and a revival need unitInfo all the
  // same. All three refusals must leave the three rows alone and ask for nothing.
  Do<CmdArmyChange>(1, [](auto& cmd) {
    cmd.mArmyType = EArmy::SingleUnit;
    cmd.subUnitsInfos.emplace();
  });
  Do<CmdArmyRelive>(1, [](auto& cmd) { cmd.subUnitsInfos.emplace(); });
  EXPECT_THAT(log.Take(),
              testing::ContainsRegex("Null UnitInfo Army.*\n.*Null UnitInfo SingleUnit.*\n.*CmdArmyRelive: Null UnitInfo"));
  EXPECT_EQ(Ids(army).size(), 3u);
  EXPECT_FALSE(Built(army));
}

TEST_F(LifeTest, AnArmyDiesButForItsHeroAndComesBackAsOne) {
  Entity army = BattleArmy(), hero = Unit(army, MainHero);
  // One slot of three dies, so the army keeps its state and gets no CDead. As the body is not
  // dropped, it remains a child of the army, which the check of the children below relies on.
  Do<CmdArmyDeath>(1, [](auto& cmd) {
    cmd.UnitLayoutIndex = 2;
    cmd.DropAndDestroy = false;
  });
  EXPECT_THAT(Active(army), ElementsAre(true, true, false));
  EXPECT_THAT(AllWith<CDead>(), ElementsAre(soldiers[2]));
  EXPECT_TRUE(ArmyOf(army).DeathStay && ArmyOf(army).State == EArmyState::Normal);

  // Without a slot the whole army dies. The two remaining soldiers are dropped and leave the
  // children, while the hero is spared because HeroPlayDie is off.
  Do<CmdArmyDeath>(1, [](auto& cmd) { cmd.position = {3, 0, 3}; });
  EXPECT_TRUE(Has<CDead>(army) && ArmyOf(army).State == EArmyState::Death);
  EXPECT_THAT(Position(army), At(3, 0, 4));
  EXPECT_THAT(Column(army, &ChildEntity::Value), ElementsAre(soldiers[2], hero));
  EXPECT_TRUE(Has<CDead>(soldiers[0]) && !Has<CDead>(hero));

  Do<CmdArmyRelive>(1, [](auto& cmd) { cmd.unitInfo = Kind(8); });
  EXPECT_TRUE(Built(army) && !Has<CDead>(army) && ArmyOf(army).State == EArmyState::Normal);
  EXPECT_FALSE(entities.IsAlive(hero) || entities.IsAlive(soldiers[2]));
  EXPECT_THAT(Ids(army), ElementsAre(8));
  EXPECT_EQ(Asked(AllWith<CEffect>().at(0)), "halo.prefab");
}

TEST_F(LifeTest, ABuildingDoesNotDie) {
  Building(50);
  Do<CmdArmyDeath>(50);
  Do<CmdArmyUnitDeath>(50);
  EXPECT_THAT(AllWith<CDead>(), IsEmpty());
}

TEST_F(LifeTest, SlotsDieWhereTheArmyStandsAndAreFilledAgain) {
  Entity army = BattleArmy();
  entities.Write<CArmyUnit>(soldiers[2]).FormationPosition = BattleMecha;
  entities.AddSharedComponentData(soldiers[0], CMeshRenderer{.Layer = 14});
  Do<CmdArmyUnitDeath>(1, [](auto& cmd) { cmd.UnitLayoutIndex = {0, 2}; });
  // This list belongs to no single test, so the units dropped here are taken out by hand before
  // they reach the next one.
  EntityHelper::InReplaceDeadEntity.clear();
  EXPECT_THAT(Position(army), At(5, 0, 5));
  EXPECT_THAT(Active(army), ElementsAre(false, true, false));
  EXPECT_FALSE(Has<CDead>(army)) << "or it would go when the dead are cleared";
  EXPECT_THAT(Column(army, &ChildEntity::Value), ElementsAre(soldiers[1]));
  EXPECT_TRUE(!entities.Read<CDead>(soldiers[0]).DealyRemoveChild && entities.Read<CDead>(soldiers[2]).DealyRemoveChild);
  EXPECT_EQ(entities.GetSharedComponentData<CMeshRenderer>(soldiers[0]).Layer, 0);

  // Only three slots exist, so 7 matches none and nothing is asked for; 2 does match, and slot 0
  // stays empty.
  Do<CmdArmyAddUnit>(1, [](auto& cmd) { cmd.AddUnit(7, nullptr); });
  EXPECT_FALSE(Built(army));
  Do<CmdArmyAddUnit>(1, [](auto& cmd) { cmd.AddUnit(2, nullptr); });
  EXPECT_TRUE(Built(army));
  EXPECT_THAT(Active(army), ElementsAre(false, true, true));
}

TEST_F(LifeTest, SoldiersJoinAndHeroesStay) {
  Entity army = Army(1, Vec3(0), [](auto& cmd) { cmd.unitInfos = {{Kind(5), 10, 1, Near1}, {Kind(6), 1, 1, Far1}}; });
  Entity other = Army(2, Vec3(0), [](auto& cmd) { cmd.unitInfos = {{Kind(5), 4, 1, Near1}, {Kind(7), 1, 1, MainHero}}; });
  Entity soldier = Unit(other), hero = Unit(other, MainHero);
  // Id 1 is the army itself and 3 is nobody; both must be ignored.
  for (int64_t nobody : {1, 3}) Do<CmdArmyJoin>(1, [&](auto& cmd) { cmd.JoinedId = nobody; });
  EXPECT_FALSE(Built(army));

  Do<CmdArmyJoin>(1, [](auto& cmd) { cmd.JoinedId = 2; });
  EXPECT_TRUE(Built(army));
  EXPECT_THAT(Counts(army), ElementsAre(1, 14));
  EXPECT_THAT(Ids(other), ElementsAre(7));
  EXPECT_THAT(ArmyHelper::GetArmyUnits(army), ElementsAre(soldier));
  EXPECT_THAT(ArmyHelper::GetArmyUnits(other), ElementsAre(hero));
  EXPECT_TRUE(entities.Read<CParentEntity>(soldier).Value == army && entities.Read<CArmyUnit>(soldier).Army == army);
  EXPECT_EQ(Asked(soldier), "city_character_disappear.asset");
}

TEST_F(LifeTest, UnitsWalkOnlyIntoACityThatIsNear) {
  Building(50);
  // The squared distance is held against the radius of 4: 1.9 gives 3.61 and enters, 2.1 gives
  // 4.41 and does not. The height of 30 plays no part.
  for (auto [id, distance, enters] : {std::tuple(1, 1.9f, true), {2, 2.1f, false}}) {
    Entity army = Army(id, {distance, 30, 0}, [](auto& cmd) { cmd.radius = 4; }), unit = Unit(army);
    Do<CmdArmyEnterCity>(id, [](auto& cmd) { cmd.CityId = 50; });
    EXPECT_EQ(Has<CEnterCity>(unit), enters);
    // Units that walk in leave the army at once, so it counts none; the request and the CityId
    // come in both cases.
    EXPECT_EQ(armies.GetArmyTotalMembers(id), enters ? 0 : 1);
    EXPECT_TRUE(Built(army) && ArmyOf(army).CityId == 50);
  }
}

}  // namespace
}  // namespace ECS::Zarn
