/*
 * Prepares battle tuning, formation data and game state so that ArmyManager can create armies in a
 * test. Raise fills a CmdArmyCreate, hands it to the manager and lets frames run; Units, Clip and
 * CountOf then look at the outcome. The data sits in static references that outlive a test, so the
 * destructor clears them and resets the view and home state.
 */
#pragma once
// For tests: armies out on the map, whose models are asked for but never loaded.
#include "army/commands/LifeCommands.h"
#include "army/data/ArmyFormationData.h"
#include "army/data/BattleData.h"
#include "army/data/UnitConfig.h"
#include "army/managers/ArmyManager.h"
#include "army/queries/ArmyEntities.h"
#include "army/queries/ArmyHelper.h"
#include "army/queries/BattleHelper.h"
#include "ecs/EcsTest.h"
#include "ecs/animation/Requests.h"
#include "ecs/assets/SAssetManage.h"
#include "ecs/world/BattleSettings.h"
#include "game/GameState.h"

namespace ECS::Zarn {

class UnitsTest : public EcsTest {
 protected:
  UnitsTest() {
    SAssetManage::Inst()->Enabled(false);
    SlgGame::GameState::HomeState(SlgGame::EHomeState::OutHome);
    auto tuning = std::make_shared<BlobBattleData>();
    tuning->FollowArmySpeed = tuning->FollowArmyRotationSpeed = 4;
    // The cosine of about 26 degrees; a smaller angle has a greater cosine.
    tuning->ArmyTurnMinAngleCos = 0.9f;
    tuning->ArmyTurnSmallAngleDist = 1;
    tuning->MechaMarchPlaneResName = "Plane.asset";
    tuning->FakeShadowMaterialResName = "Shadow.mat";
    BattleData::Ref = tuning;
    // As many entries as Num says, so that a position's number can serve as an index.
    BlobArmyFormationLayout layout{
        std::vector(size_t(EFormationPosition::Num), BlobArmyFormationPosition{.ModelSize = Vec2(1), .ShowCountRatio = 1})};
    ArmyFormationData::Ref = std::make_shared<BlobArmyFormation>(
        BlobArmyFormation{.CountCutRatio = 100, .MaxModelCount = 100, .Layouts = {layout, layout}});
  }
  ~UnitsTest() override {
    BattleData::Ref = nullptr;
    ArmyFormationData::Ref = nullptr;
    UnitConfigCache::Clear();
    BattleSettings::ViewLod(2);
    // Cleared after ViewLod, so the next test starts without a pending change, whatever that call
    // left in the flag.
    BattleSettings::MapLodChanged = false;
    SlgGame::GameState::HomeState(SlgGame::EHomeState::None);
  }

  // They stand 1 apart, and walk at a speed of 1.
  static UnitInfoEx Kind(int64_t id, int32_t count, EFormationPosition position = EFormationPosition::Near1) {
    UnitInfo info{.unitId = id,
                  .prefabName = "Unit.asset",
                  .scale = 1,
                  .moveSpeed = 1,
                  .marchScale = 1,
                  .unitLayout = EUnitLayout::Horizontal,
                  .unitBattleWidth = 1,
                  .unitMarchLayoutWidth = 1,
                  .unitMarchLayoutHeight = 1};
    // Each call makes its own UnitInfo, so a test can change one kind without touching another.
    return {std::make_shared<UnitInfo>(info), count, 1, position};
  }
  // On the ground at the origin, facing z, with its units made.
  Entity Raise(EArmy type, std::vector<UnitInfoEx> kinds, const std::function<void(CmdArmyCreate&)>& more = {}) {
    CmdArmyCreate cmd;
    // Counts from 1 in each test, as each gets a new fixture object.
    cmd.ObjectID = ++lastId;
    cmd.mArmyType = type;
    cmd.unitInfos = std::move(kinds);
    cmd.position = cmd.birthPos = Ground(0, 0);
    cmd.radius = 4;
    // Comes last, so that it can override what is set above.
    if (more) more(cmd);
    Entity army = ArmyManager::Inst().CreateArmy(cmd);
    Run(2);
    return army;
  }
  static Vec3 Ground(float x, float z) { return {x, 105, z}; }
  // Must use the same height as Ground, or the places of armies raised here wouldn't match.
  static auto On(float x, float z) { return At(x, 105, z); }
  static std::vector<Entity> Units(Entity army) { return ArmyHelper::GetArmyUnits(army); }
  // The one last asked for.
  std::string Clip(Entity unit) const {
    const CPlayAnimation* request = entities.Find<CPlayAnimation>(unit);
    return request ? request->ClipName.ToString() : "";
  }
  template <class... T>
  int CountOf() {
    return entities.CreateEntityQuery(QueryDesc().All<T...>()).Count();
  }

  int64_t lastId = 0;
};

}  // namespace ECS::Zarn
