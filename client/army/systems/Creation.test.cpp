/*
 * Checks how units come into being, stay and go, both in ordinary armies and in matrix armies, by
 * running the world for some frames and looking at the entities that result. The fixture adds to
 * UnitsTest a way to ask for another count, a small matrix layout and a text form of its blocks.
 * Tests mostly raise an army, change its count, state, scale or view level, and then compare
 * entities as well as numbers, since a unit that stays must be the same entity and not a new one
 * in its place.
 */
#include "army/data/ArmyMatrixData.h"
#include "army/data/ArmyMatrixParams.h"
#include "army/managers/ArmyMatrixManager.h"
#include "army/systems/SBattleStats.h"
#include "army/testing/UnitsTest.h"
#include "battle/combat/CDead.h"
#include "ecs/motion/Moves.h"
#include "engine/core/AtRestart.h"
#include "facade/BigScene.h"

using namespace ECS;
using namespace ECS::Zarn;
using enum EFormationPosition;
using testing::HasSubstr;

namespace {

struct Creation : UnitsTest {
  // Both are static and outlive the test, so a layout or view distance installed by one test would
  // otherwise reach the next.
  ~Creation() override {
    ArmyMatrixData::Ref = nullptr;
    Velkin::BigSceneFx::Facade::Common::GetViewDist = {};
  }

  // Changes the first ArmyUnitInfo in place and leaves the others alone, so it suits an army
  // raised with a single Kind.
  void Recount(Entity army, int32_t count, bool deadAction = false) {
    entities.GetBuffer<ArmyUnitInfo>(army)[0].Count = count;
    RequestUnits(army, CCreateArmyUnits::Create(true, deadAction, false));
    Run(2);
  }
  // Three places for blocks, 10 apart; a block of two models stands for 100.
  static void MatrixData() {
    ArmyMatrixData::Ref = std::make_shared<BlobArmyMatrix>(
        100, 0.01f, std::vector(size_t(Num), BlobArmySubMatrix{.Points = {{Vec3(0)}, {Vec3(1, 0, 0)}}}),
        std::vector<BlobArmyMatrixPoint>{{Vec3(0)}, {Vec3(0, 0, 10)}, {Vec3(0, 0, 20)}});
  }
  // The id is 1 on each call, so a second call refreshes the same army. That is what lets a test
  // compare models from before and after.
  Entity Matrix(int32_t spearmen, int32_t archers) {
    CreateArmyMatrixParams params;
    params.Id = 1;
    for (auto [id, count, position] : {std::tuple(1, spearmen, Near1), {2, archers, Far1}}) {
      ArmyMatrixUnitCreateInfo& info = *params.AddUnit();
      info.UnitId = id;
      info.Count = count;
      info.FormationPositionId = int32_t(position);
      info.Scale = 3;
      info.UnitOffsetY = 0.5f;
    }
    ArmyMatrixManager::Inst().RefreshArmy(params);
    Run(2);
    return ArmyMatrixManager::Inst().FindArmy(1);
  }
  // Goes block by block in the order of the children, so back() is the last model of the last
  // block.
  std::vector<Entity> Models(Entity matrix) {
    std::vector<Entity> models;
    for (Entity block : BattleHelper::GetChildrenWithComponent<CArmySubMatrix>(matrix))
      for (Entity model : BattleHelper::GetChildrenWithComponent<CArmyMatrixUnit>(block)) models.push_back(model);
    return models;
  }
  // The unit ids of each block.
  std::string Blocks(Entity matrix) {
    // A model at x 0 opens a block and gets a space before it; the block's second model stands at
    // x 1. So " 11 1 2" is a full block of id 1, a half-filled one, and a block with one model of
    // id 2. This holds only while the matrix itself stays at x 0 and is not turned.
    std::string text;
    for (Entity model : Models(matrix))
      text += (Position(model).x == 0 ? " " : "") + std::to_string(entities.Read<CArmyMatrixUnit>(model).UnitId);
    return text;
  }
};

}  // namespace

TEST_F(Creation, ARowFormationKeepsThoseWhoStayAndLosesItsLast) {
  Entity army = Raise(EArmy::Other, {Kind(1, 3)});
  const std::vector<Entity> first = Units(army);
  ASSERT_EQ(first.size(), 3u);
  // Asking for the count that is already there must start no clip and send nobody walking.
  Recount(army, 3);
  EXPECT_EQ(CountOf<CPlayAnimation>() + CountOf<CMoveToFormationPoint>(), 0);

  Recount(army, 9);
  std::vector<Entity> grown = Units(army);
  ASSERT_EQ(grown.size(), 9u);
  EXPECT_TRUE(std::ranges::equal(first, std::span(grown).first(3)));
  // Three and not nine: those who were there walk to their new places, while the six newcomers are
  // made in theirs.
  EXPECT_EQ(CountOf<CMoveToFormationPoint>(), 3);

  Recount(army, 5, true);
  EXPECT_TRUE(entities.HasComponent<CDead>(grown[5]));
  // This time without the dead action, so grown[4] is destroyed outright, whereas grown[5] above
  // was still there with a CDead. Both are gone from the list by now.
  Recount(army, 3);
  EXPECT_EQ(Units(army), first);
  EXPECT_FALSE(entities.IsAlive(grown[4]));
}

TEST_F(Creation, AFormationIsCentredOnTheArmysPlaceOnce) {
  Entity army = Raise(EArmy::Other, {Kind(1, 9)});
  const Vec3 origin = Position(army);
  EXPECT_GT(origin.z, 0);
  EXPECT_THAT(ArmyHelper::GetArmyCenter(army), On(0, 0));
  // The army's place was shifted when it was raised. A second shift for the larger formation would
  // move the whole army each time its count changes.
  Recount(army, 16);
  EXPECT_EQ(Position(army), origin);
}

TEST_F(Creation, ABattleArmyRefillsOnlyActiveSlotsThatAreEmpty) {
  Entity army = Raise(EArmy::Army, {Kind(1, 4)}, [](auto& cmd) {
    cmd.IsBattleArmy = true;
    cmd.EmptySlots = {3};
  });
  const std::vector<Entity> first = Units(army);
  ASSERT_EQ(first.size(), 3u);
  // Two of the three units go, and the inactive info keeps one of their places empty, so one
  // newcomer joins the survivor. The survivor comes first because newcomers are listed after those
  // who stayed.
  entities.DestroyEntity(std::array{first[0], first[2]});
  entities.GetBuffer<ArmyUnitInfo>(army)[0].IsActive = false;
  RequestUnits(army, {});
  Run(2);
  ASSERT_EQ(Units(army).size(), 2u);
  EXPECT_EQ(Units(army)[0], first[1]);
  EXPECT_THAT(Position(Units(army)[1]), On(0.5f, 0));
}

TEST_F(Creation, FromFarAnIconStandsForTheUnitsAndAtHomeNoneAreMade) {
  Entity army = Raise(EArmy::March, {Kind(1, 4)}, [](auto& cmd) {
    cmd.IconResName = "Icon.asset";
    cmd.EnableFakeShadow = true;
  });
  // The icon exists from the start and is only disabled while the units are shown.
  const Entity icon = entities.Read<CArmy>(army).Icon;
  EXPECT_TRUE(entities.HasComponent<Disabled>(icon));
  const SBattleStats& stats = *SBattleStats::Inst();
  EXPECT_EQ(std::pair(stats.CBattleUnitCount(), stats.MarchCBattleUnitCount()), std::pair(5, 1));

  BattleSettings::ViewLod(3);
  Run(3);
  EXPECT_EQ(CountOf<CArmyUnit>() + CountOf<CFollowOnGround>(), 0);
  EXPECT_THAT(Position(icon), On(0, 0));
  // The icon has turned by 3 * kFrame radians in the three frames, starting from z.
  EXPECT_THAT(Facing(icon), At(std::sin(3 * kFrame), 0, std::cos(3 * kFrame)));

  // Coming near would bring the units back, as level 2 does once the player is out; being at home
  // has to win over it.
  SlgGame::GameState::HomeState(SlgGame::EHomeState::InHome);
  BattleSettings::ViewLod(2);
  Run(3);
  EXPECT_EQ(CountOf<CArmyUnit>(), 0);
  SlgGame::GameState::HomeState(SlgGame::EHomeState::OutHome);
  Run(2);
  EXPECT_EQ(CountOf<CArmyUnit>(), 4);
}

TEST_F(Creation, AnArmyThatLooksTheSameFromAnywhereHasItsUnitsThoughItWasMadeAfar) {
  BattleSettings::ViewLod(3);
  // The level is already 3 when the army is raised, so without the flag it would begin with no
  // units, as the march above ended up at that level.
  Entity army = Raise(EArmy::Monster, {Kind(1, 1)}, [](auto& cmd) { cmd.LogicFlags = FlagMask(EArmyLogicFlags::IgnoreLodChg); });
  EXPECT_EQ(Units(army).size(), 1u);
}

TEST_F(Creation, UnitsBeginInTheirArmysState) {
  // Each call raises a new army of one unit. at(0) throws if no unit was made, so the test stops
  // there and does not read a missing entity.
  auto born = [&](EArmyState state, EFormationPosition position) {
    return BattleHelper::GetChildrenWithComponent<CArmyUnit>(
               Raise(EArmy::March, {Kind(1, 1, position)}, [&](auto& cmd) { cmd.State = state; }))
        .at(0);
  };
  EXPECT_EQ(Clip(born(EArmyState::Move, Near1)), "run");
  EXPECT_TRUE(entities.HasComponent<CDead>(born(EArmyState::Death, Near1)));
  EXPECT_FALSE(IsVisible(born(EArmyState::Normal, Cannon)));

  // Without legs, too, it has its planes.
  Entity mecha = born(EArmyState::Move, Mecha_First);
  // The setting for high flight is off here: the low clip goes with the right plane's -0.38, where
  // high flight would give 0.
  EXPECT_EQ(Clip(mecha), "nfly");
  EXPECT_EQ(entities.FindBuffer<CSkinEntityReference>(mecha).Length(), 2);
  EXPECT_THAT(entities.Read<CAttachment>(entities.Read<CArmyUnit>(mecha).PlaneEntity_Right).LocalPosition, At(-0.24f, -0.38f, 0));
}

TEST_F(Creation, ATrailBeginsAtItsUnit) {
  // A copy of the current data, so that nothing but the trails differs from what other tests use.
  auto tuning = std::make_shared<BlobBattleData>(BattleData::Value());
  tuning->TrailArray = std::make_shared<BlobResDescArray>(
      BlobResDescArray{.BlobResDescBindingrray = {""}, .BlobResDescDataArray = {{EAssetType::Effect, "dust.prefab"}}});
  BattleData::Ref = tuning;
  // With attachments running, the trail would be moved to its unit anyway, and the test could not
  // tell whether AddTrail had placed it.
  world->GetOrCreateSystem("SAttachment").Enabled(false);  // the dust flies before it runs
  UnitInfoEx cart = Kind(1, 1);
  cart.unitInfo->trailResIndex = 0;
  Entity unit = Units(Raise(EArmy::March, {cart})).at(0);
  EXPECT_EQ(Position(entities.FindBuffer<ChildEntity>(unit)[0].Value), Position(unit));
}

TEST_F(Creation, UnitsSeenAnewDoWhatTheirArmyDoes) {
  Entity foe = Raise(EArmy::March, {Kind(1, 1)}), fighting = Raise(EArmy::March, {Kind(1, 1)}),
         resting = Raise(EArmy::Monster, {Kind(1, 1)});
  CArmy& a = entities.Write<CArmy>(fighting);
  a.InFighting = true;
  a.TargetArmy = foe;  // as its last skill has left it
  entities.Write<CArmy>(resting).IdleAnim = "rest";
  // Level 3 takes the units away and level 2 makes them anew, so what is checked below comes from
  // CreateUnit and not from the first raising.
  for (int lod : {3, 2}) {
    BattleSettings::ViewLod(lod);
    Run(3);
  }
  EXPECT_EQ(entities.Read<CBattleUnit>(Units(fighting).at(0)).TargetUnit, Units(foe).at(0));
  EXPECT_EQ(Clip(Units(resting).at(0)), "rest");
}

TEST_F(Creation, EqualMechasMarchSideBySide) {
  // Both entries share one info and so one unit id. They must still get two slots, 2 apart and
  // centred on the army, and not end up in the same one.
  auto mecha = Kind(1, 1).unitInfo;
  const auto pair = Units(Raise(EArmy::March, {}, [&](auto& cmd) { cmd.MechaUnitsInfos = {mecha, mecha}; }));
  ASSERT_EQ(pair.size(), 2u);
  EXPECT_THAT(Position(pair[0]), On(-1, 0));
  EXPECT_THAT(Position(pair[1]), On(1, 0));
}

TEST_F(Creation, TheFallenGetNoSecondBodyWhenTheCameraMovesAway) {
  auto isDead = [](auto& cmd) {
    cmd.State = EArmyState::Death;
    cmd.DropAndDestroy = false;
  };
  // Three ways to be dead: a single unit and a row formation raised in that state, and a monster
  // killed after its units were made. The first two clear DropAndDestroy.
  Raise(EArmy::SingleUnit, {}, [&](auto& cmd) {
    isDead(cmd);
    cmd.unitInfo = Kind(1, 1).unitInfo;
  });
  Raise(EArmy::Other, {Kind(1, 1)}, isDead);
  Raise(EArmy::Monster, {Kind(1, 1)});
  CmdArmyDeath death;
  death.HeroPlayDie = true;
  Entity monster = ArmyManager::Inst().FindEntity(lastId);
  death.Execute(monster, Units(monster));
  EXPECT_EQ(CountOf<CArmyUnit>(), 3);
  BattleSettings::ViewLod(1);
  Run(3);
  // Still three, so the change of level has neither added a body nor taken one away.
  EXPECT_EQ(CountOf<CArmyUnit>(), 3);
}

TEST_F(Creation, UnitsTakeTheGlobalScaleAndGrowWithTheViewDistance) {
  UnitInfoEx growing = Kind(2, 1);
  growing.unitInfo->dynamicScaleRatio = 2;
  growing.unitInfo->baseDistance = 20;
  growing.unitInfo->maxDistance = 60;
  Entity plain = Units(Raise(EArmy::March, {Kind(1, 1)}, [](auto& cmd) { cmd.scale = 2; }))[0];
  Entity exempt = Units(Raise(EArmy::March, {Kind(1, 1)}, [](auto& cmd) { cmd.DisableUnitGlobalScale = true; }))[0];
  Entity grower = Units(Raise(EArmy::March, {growing}))[0];
  // 40 lies halfway between 20 and 60, so the grower is at 1.5 of its possible 2 times, and 0.25 *
  // 1.5 gives the 0.375 below.
  Velkin::BigSceneFx::Facade::Common::GetViewDist = [] { return 40.0f; };
  entities.AddComponentData(plain, CScaleByCurve::Create(nullptr, 9, 2));  // in the midst of a skill
  Entity weapon = Body({}, CAttachment{.Target = plain, .LocalScale = 2, .ApplyRotation = true});
  EntityHelper::AddChildEntity(plain, weapon);
  BattleSettings::ArmyUnitGlobalScale(0.25f);
  Entity late = Units(Raise(EArmy::March, {Kind(1, 1)}))[0];
  // The plain unit has 2 * 0.25 although a curve is scaling it, the exempt one stays at 1, and the
  // late one shows that units made after the change take the factor too.
  for (auto [unit, scale] : {std::pair(plain, 0.5f), {weapon, 0.5f}, {exempt, 1}, {grower, 0.375f}, {late, 0.25f}})
    EXPECT_EQ(entities.Read<Scale>(unit).Value, scale);
  EXPECT_EQ(entities.Read<CBattleUnit>(plain).EffectScale, 0.5f);
  // The step through 0 is the hard one: a size worked out from the previous size could not come
  // back from it.
  for (float factor : {0.1f, 0.0f, 0.25f}) {
    BattleSettings::ArmyUnitGlobalScale(factor);
    Run();
  }
  EXPECT_NEAR(entities.Read<Scale>(weapon).Value, 0.5f, 0.001f) << "after the castle's full view";
  VlkGame::AtRestart::RenewAll();
  EXPECT_EQ(BattleSettings::ArmyUnitGlobalScale(), 1);
}

TEST_F(Creation, AMatrixSharesOutItsBlocksAndKeepsItsModels) {
  MatrixData();
  Entity matrix = Matrix(150, 10);
  // A block of two models stands for 100, so a model stands for 50: 150 spearmen need three
  // models, and 10 archers still get one.
  EXPECT_EQ(Blocks(matrix), " 11 1 2");
  const Entity archer = Models(matrix).back();
  EXPECT_THAT(Position(archer), At(0, 0.5f, 20));
  EXPECT_EQ(entities.Read<Scale>(archer).Value, 3);

  // 9000 spearmen would fill 90 blocks, but there are three places and the archers keep one of
  // them.
  EXPECT_EQ(Blocks(Matrix(9000, 10)), " 11 11 2");
  EXPECT_EQ(Blocks(Matrix(50, 10)), " 1 2");
  EXPECT_EQ(Models(matrix).back(), archer);
  ArmyMatrixManager::Inst().SetArmyPosition(1, {0, 0, 5});
  Run(2);
  // With a single block of spearmen the archers have moved up from the third place to the second,
  // at 10, and the army's own 5 is added.
  EXPECT_THAT(Position(archer), At(0, 0.5f, 15));

  // Counts of zero must clear the blocks and meshes as well as the models.
  Matrix(0, 0);
  Run();
  EXPECT_EQ(CountOf<CArmyMatrixUnit>() + CountOf<CArmySubMatrix>() + CountOf<CCreateMesh>(), 0);
}

// The formation data has layouts with nothing in them, and MatrixData is not called, so the matrix
// has no data at all. The last two calls repeat both cases with other counts for the matrix.
TEST_F(Creation, MissingDataIsLoggedOnceAndShowsNobody) {
  ArmyFormationData::Ref = std::make_shared<BlobArmyFormation>(BlobArmyFormation{.Layouts = {{}, {}}});
  EXPECT_TRUE(Units(Raise(EArmy::Other, {Kind(1, 3)})).empty());
  EXPECT_THAT(log.Take(), HasSubstr("army_formation.asset"));
  EXPECT_EQ(Blocks(Matrix(100, 100)), "");
  EXPECT_THAT(log.Take(), HasSubstr("army_matrix.asset"));
  Raise(EArmy::Other, {Kind(1, 3)});
  Matrix(200, 200);
}
