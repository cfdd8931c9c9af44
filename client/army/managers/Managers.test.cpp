/*
 * Checks how the managers of army matrices, entity groups and placed game entities, and the battle
 * system, act on direct calls and on posted commands. A shared fixture holds references to the
 * singletons, and the tests read the components of the resulting entities. Rebuilds are seen
 * through Built: asked again with no change in between, it is expected to say no, so tests look
 * between steps to tell one request from the next. The settings are global, so the fixture puts
 * back the simple mode and the frame rate detection when a test ends.
 */
#include "army/data/ArmyMatrixParams.h"
#include "army/managers/ArmyMatrixManager.h"
#include "army/managers/BattleSystem.h"
#include "army/managers/EntityGroupManager.h"
#include "army/managers/GameEntityManager.h"
#include "army/testing/CommandTest.h"
#include "battle/skills/Casting.h"
#include "battle/skills/SkillHelper.h"
#include "ecs/ambient/Fish.h"
#include "ecs/animation/Requests.h"
#include "ecs/world/BattleSettings.h"
#include "ecs/world/EntitySettings.h"
#include "ecs/world/WorldSystem.h"

namespace ECS::Zarn {
namespace {

struct ManagersTest : CommandTest {
  // Runs also when an expectation has failed, so a changed setting does not reach the next test.
  ~ManagersTest() override {
    BattleSettings::SimpleMode(false);
    EntitySettings::FrameRateDetection = usualDetection;
  }
  // Scale 2 matters to the raycast test, where it doubles the radius of the bounds. A model
  // without a shadow is expected to get one child entity, one with a shadow none.
  Entity Model(int64_t group, const Vec3& at = Vec3(0), bool castsShadow = true) {
    return groups.CreateEntity(group, "man.asset", at, kNoRotation, 2, kRed, 16, castsShadow);
  }
  // Posts and carries out the command at once, so a test can look at the result on the next line.
  // The id is set before `fill` runs, so `fill` could still replace it.
  template <class Cmd>
  void DoPlain(int64_t id, Fill<Cmd> fill = [](Cmd&) {}) {
    Cmd* cmd = CommandCenter::GetCommand<Cmd>();
    cmd->Id = id;
    fill(*cmd);
    center.Post(cmd);
    center.Update();
  }

  ArmyMatrixManager& matrices = ArmyMatrixManager::Inst();
  EntityGroupManager& groups = EntityGroupManager::Inst();
  GameEntityManager& things = GameEntityManager::Inst();
  BattleSystem& system = *BattleSystem::Inst();
  // Read while the fixture is built, before the test body can change the setting.
  FrameRateDetectionData usualDetection = EntitySettings::FrameRateDetection;
};

TEST_F(ManagersTest, AMatrixKeepsOneCountForEachKind) {
  CreateArmyMatrixParams params;
  params.Id = 1;
  // Adds to `params` as well as returning the info, so the same helper serves whole armies and
  // single AddUnit calls.
  auto kind = [&](int32_t id, int32_t count) -> auto& {
    ArmyMatrixUnitCreateInfo& info = *params.AddUnit();
    info.UnitId = info.FormationPositionId = id;
    info.Count = count;
    return info;
  };
  kind(1, 10);
  kind(2, 20);
  matrices.RefreshArmy(params);
  Entity army = matrices.FindArmy(1);
  // An empty list stands for no rebuild asked for, not for an army without units.
  auto asked = [&] { return Built(army) ? Column(army, &ArmyMatrixUnitInfo::Count) : std::vector<int32_t>(); };
  EXPECT_THAT(asked(), ElementsAre(10, 20));

  params.ClearUnits();
  // Creating an army that exists returns it unchanged. Refreshing merges by unit: kind 1 is not
  // named and keeps 10, kind 2 has its -3 raised to 0, and kind 3 is appended with 5.
  kind(2, -3);
  kind(3, 5);
  EXPECT_EQ(matrices.CreateArmy(params), army);
  EXPECT_THAT(asked(), IsEmpty());
  matrices.RefreshArmy(params);
  EXPECT_THAT(asked(), ElementsAre(10, 0, 5));
  // Kind 3 goes from 5 to 7, kind 1 stops at 0 although 99 are taken from 10, and TestAdd, which
  // takes an index, brings the second kind from 0 to 10.
  matrices.AddUnit(1, kind(3, 2));
  matrices.RemoveUnit(1, 1, 99);
  matrices.TestAdd(1);
  EXPECT_THAT(asked(), ElementsAre(0, 10, 7));

  // Requests for a missing unit, army or index must be logged in this order and ask for no
  // rebuild.
  matrices.RemoveUnit(1, 9, 1);
  matrices.SetArmyPosition(2, Vec3(0));
  matrices.TestRemove(3);
  EXPECT_THAT(log.Take(), testing::ContainsRegex("Army 1 unit 9 not exist.*\n.*Army 2 not exist.*\n.*Invalid unitIndex 3"));
  EXPECT_THAT(asked(), IsEmpty());
}

TEST_F(ManagersTest, AMatrixIsReachedThroughItsBlocks) {
  matrices.TestCreate();
  Entity army = matrices.FindArmy(1);
  EXPECT_THAT(Column(army, &ArmyMatrixUnitInfo::UnitId), testing::IsSupersetOf({1010801, 1010101}));
  EXPECT_FALSE(matrices.RandomSubMatrix(1));
  // The hierarchy is built by hand as army, block, unit. With a single block the random pick has
  // one possible outcome.
  Entity block = entities.CreateEntity(matrices.SubMatrixArchetype()), unit = entities.CreateEntity(matrices.UnitArchetype());
  EntityHelper::AddChildEntity(army, block);
  EntityHelper::AddChildEntity(block, unit);

  matrices.SetArmyColor(1, kRed);
  matrices.PlaySubMatrixUnitAnimation(matrices.RandomSubMatrix(1), "attack");
  EXPECT_EQ(entities.Read<CColor>(unit).Value, kRed);
  // The clip that follows the attack must be idle, or the unit would not return to rest.
  EXPECT_EQ(entities.Read<CPlayAnimation>(unit).NexClipName.View(), "idle");
  EXPECT_EQ(matrices.TotalUnits(), 1);
  matrices.TestDestroy();
  EXPECT_FALSE(entities.IsAlive(army) || matrices.FindArmy(1));
}

TEST_F(ManagersTest, AGroupActsAsOneAndEndsWithItsLastEntity) {
  Entity lit = Model(5), blobbed = Model(5, Vec3(0), false), stranger = Model(6);
  EXPECT_EQ(std::pair(Column(lit, &ChildEntity::Value).size(), Column(blobbed, &ChildEntity::Value).size()), std::pair(0uL, 1uL));
  groups.FindGroup(5)->SetVisible(false);
  EXPECT_TRUE(!IsVisible(lit) && !IsVisible(blobbed) && IsVisible(stranger));

  groups.DestroyEntity(5, lit);
  EXPECT_EQ(groups.FindGroup(5)->EntityCount(), 1);
  // Taken while the group still exists, as it can't be found after its last entity goes.
  // ReleaseGroup below is then a second release of the same group, and groups 8 and 9 would share
  // one object if it went back twice.
  EntityGroup* ended = groups.FindGroup(5);
  groups.DestroyEntity(5, blobbed);
  groups.ReleaseGroup(ended);
  Model(8);
  Model(9);
  EXPECT_NE(groups.FindGroup(8), groups.FindGroup(9)) << "an ended group must not be lent twice";
  groups.DestroyGroup(8);
  groups.DestroyGroup(6);
  // There has been no group 7, so this must do nothing.
  groups.DestroyGroup(7);
  EXPECT_FALSE(groups.FindGroup(5) || groups.FindGroup(6) || entities.IsAlive(stranger));

  // The second call is reached because the first returns no entity; the two log lines show that
  // both ran. Neither may leave an empty group 8 behind.
  EXPECT_FALSE(groups.CreateEntity(8, "", camera->transform(), kRed, 0, true) ||
               groups.CreateEntity(8, "man.asset", nullptr, kRed, 0, true));
  EXPECT_THAT(log.Take(), testing::ContainsRegex("Null resName.*\n.*Null transform"));
  EXPECT_FALSE(groups.FindGroup(8));
}

TEST_F(ManagersTest, ARayPicksTheNearestModelByItsScaledBounds) {
  // Radius 2 at scale 2 reaches 4. The ray passes 3 from `far` and `near`, which it would miss
  // unscaled, and 5 from `beside`, which it misses. `far` is made first, so order of creation
  // can't give the right answer.
  Entity far = Model(1, {3, 0, 20}), near = Model(1, {3, 0, 10}), beside = Model(1, {5, 0, 5});
  for (Entity model : {far, near, beside}) entities.Write<CBounds>(model).Radius = 2;
  EXPECT_EQ(groups.Raycast(Vec3(0), Math::Forward()), near);
  EXPECT_FALSE(groups.Raycast(Vec3(0), Math::Back()));
}

TEST_F(ManagersTest, GameEntitiesGoByTheirFirstId) {
  DoPlain<CmdGameEntityCreate>(1, [](auto& cmd) { cmd.ResName = "fish.asset"; });
  DoPlain<CmdGameEntityCreate>(1, [](auto& cmd) { cmd.ResName = "late.asset"; });
  DoPlain<CmdGameEntityCreate>(2, [](auto& cmd) {
    cmd.ResName = "fire.prefab";
    cmd.ResType = EAssetType::Effect;
    cmd.IsEffect = true;
  });
  Entity school = things.Find(1);
  EXPECT_EQ(Asked(school), "fish.asset");
  EXPECT_TRUE(Has<CEffect>(things.Find(2)) && Has<CGameEntity>(things.Find(2)));

  DoPlain<CmdGameEntitySetCount>(1, [](auto& cmd) { cmd.CountRatio = 0.5f; });
  EXPECT_EQ(entities.Read<CCreateSchoolInstance>(school).CountRatio, 0.5f);
  // Gives the ray a sphere of radius 1 to meet. No update runs after SetPosition, so the raycast
  // must see the new place at once; the ray at the origin passes about 12.7 away.
  entities.AddComponentData(school, CBounds{.Radius = 1});
  EXPECT_TRUE(things.SetPosition(1, {9, 0, 9}));
  EXPECT_EQ(things.Raycast({9, 5, 9}, Math::Down()), 1);
  EXPECT_EQ(things.Raycast({0, 5, 0}, Math::Down()), 0);

  DoPlain<CmdGameEntityDestroy>(1);
  // Destroyed without telling the manager, which must then treat id 2 as gone.
  entities.DestroyEntity(things.Find(2));
  EXPECT_FALSE(entities.IsAlive(school) || things.Find(1) || things.SetCountRatio(2, 1) || things.SetPosition(2, Vec3(0)));
}

TEST_F(ManagersTest, ChangedSettingsRebuildTheArmiesThatTheyConcern) {
  // Army ids are the type plus one, so "1245" below means types 0, 1, 3 and 4. Army 7 has the flag
  // that keeps it out of a change of map detail.
  for (int64_t type = 0; type < 6; ++type) Army(type + 1, Vec3(0), [&](auto& cmd) { cmd.mArmyType = EArmy(type); });
  Army(7, Vec3(0), [](auto& cmd) { cmd.LogicFlags = FlagMask(EArmyLogicFlags::IgnoreLodChg); });
  auto rebuilt = [&] {
    system.Update();
    std::string ids;
    for (int64_t id = 1; id <= 7; ++id) ids += Built(Registered(id)) ? ToText(id) : "";
    return ids;
  };
  // Uses up the builds asked for by the creation, which would otherwise show in the first
  // comparison.
  rebuilt();
  BattleSettings::SimpleMode(true);
  EXPECT_EQ(rebuilt(), "1");
  BattleSettings::MapLodChanged = true;
  EXPECT_EQ(rebuilt(), "1245");
  EXPECT_EQ(rebuilt(), "");
}

TEST_F(ManagersTest, ALowFrameRateIsBlamedOnArmiesOnlyWhereThereAreEnough) {
  // Static because the handlers are plain function pointers and can't capture a local.
  static std::string heard;
  system.OnEnterLowFPSEvent += +[] { heard += "low "; };
  system.OnLeaveLowFPSEvent += +[] { heard += "well "; };
  data->SimpleModeMinArmyCount = 2;
  EntitySettings::FrameRateDetection = {.SampleInterval = 0, .LowFPS = 20, .LowFPSCheckTime = 0.2f};
  for (auto [id, expected] : {std::pair(1, "well "), {2, "low well "}}) {
    Army(id);
    // Five frames at 8 a second last 0.625 s and twelve at 40 a second last 0.3 s, both beyond the
    // check time of 0.2 s. The first pass has one army, below the minimum of 2, so no "low" is
    // heard; the second adds another.
    Run(5, 0.125f);
    Run(12, 0.025f);
    EXPECT_EQ(std::exchange(heard, ""), expected);
  }
}

TEST_F(ManagersTest, EffectsThinOutAsMarchesGrowInNumber) {
  data->EffectCountCut.ArmyCount = {0, 4};
  data->EffectCountCut.EffectProb = {20, 100};
  BattleData::SetData(data);
  for (int64_t id : {1, 2}) Army(id, Vec3(0), [](auto& cmd) { cmd.mArmyType = EArmy::March; });
  Run(2);
  // Two marches lie halfway between 0 and 4, so the value is halfway between 20 and 100: 20 + 80 *
  // 2 / 4 = 60.
  EXPECT_EQ(BattleSettings::PlayEffectProb, 60);
  BattleData::SetData(nullptr);
  Run();
  EXPECT_EQ(BattleSettings::PlayEffectProb, 0);
}

TEST_F(ManagersTest, AReleaseLeavesNoEntityAndNoCommand) {
  matrices.TestCreate();
  DoPlain<CmdGameEntityCreate>(1);
  Entity arrow = entities.CreateEntity(WorldSystem::Inst()->EffectArchetype());
  // The id 1 is used in four managers at once, each with its own numbering.
  Entity all[] = {Army(1), Building(50), Model(1), things.Find(1), matrices.FindArmy(1), arrow};
  // Army 2 and the caster for the next frame are still waiting when Release is called. The update
  // and run after it would create them if they had been kept.
  Post<CmdArmyCreate>(2);
  SkillHelper::SubstitutePlaySkill(all[0], Vec3(0), kNoRotation, all[0], "a.asset");
  const auto nextFrame = NextFrameCommands().Writer();
  StandInCaster(entities, all[0], all[0]).Create(nextFrame, Vec3(0), kNoRotation, "b.asset", 0);
  system.Release();
  center.Update();
  Run();
  EXPECT_THAT(AllWith<CSkillCaster>(), IsEmpty());
  for (Entity entity : all) EXPECT_FALSE(entities.IsAlive(entity));
  EXPECT_FALSE(Registered(1) || Registered(2) || groups.FindGroup(1) || things.Find(1) || matrices.FindArmy(1));
}

}  // namespace
}  // namespace ECS::Zarn
