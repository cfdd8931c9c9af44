/*
 * Ties the battle managers to the life of the world and drives them each frame. CreateImpl and
 * DestroyImpl are the pair that starting, ending and logging in again go through. DestroyImpl also
 * drops the battle data, so PreLoad has to run again after it. OnCreate doesn't load that data,
 * which is why OnUpdate has fallbacks for when there is none.
 */
#include "army/managers/BattleSystem.h"

#include "army/commands/CommandCenter.h"
#include "army/data/ArmyFormationData.h"
#include "army/data/ArmyMatrixData.h"
#include "army/data/BattleData.h"
#include "army/managers/ArmyManager.h"
#include "army/managers/ArmyMatrixManager.h"
#include "army/managers/EntityGroupManager.h"
#include "army/managers/GameEntityManager.h"
#include "army/systems/SBattleStats.h"
#include "ecs/assets/SAssetManage.h"
#include "ecs/world/BattleSettings.h"
#include "ecs/world/SFrameRateDetection.h"
#include "ecs/world/WorldSystem.h"

namespace ECS::Zarn {

// The managers reach their entities through WorldSystem, so it has to come first.
REGISTER_SYSTEM(BattleSystem, .group = "BeginInitSystemGroup", .after = {"WorldSystem"});

static BattleSystem* inst = nullptr;

template <class... Types>
static constexpr int32_t MaskOf(Types... types) {
  // Each value is a bit number: types with the values 0 and 2 give 1 | 4 = 5.
  return ((1 << int32_t(types)) | ...);
}

BattleSystem* BattleSystem::Inst() { return inst; }

// The managers outlast worlds, and must never hold the archetypes of an earlier one.
void BattleSystem::OnCreate() {
  // Set before the managers start and reset after they end, so Inst() works throughout both.
  inst = this;
  CreateImpl();
}
void BattleSystem::OnDestroy() {
  DestroyImpl();
  inst = nullptr;
}

void BattleSystem::Release() {
  WorldSystem::Inst()->PlayBackCommands();  // what skills have just asked for ends as well
  DestroyImpl();
  // Skills, arrows and the fallen would go on for seconds, without their assets.
  Entities().DestroyEntity(Entities().CreateEntityQuery(QueryDesc().All<AssetRequest>()));
  // Assets go last, once the entities that asked for them are destroyed.
  SAssetManage::Inst()->Release();
}

void BattleSystem::PreLoad() {
  BattleData::Init(BattleData::ResName);
  ArmyFormationData::Init(ArmyFormationData::ResName);
  ArmyMatrixData::Init(ArmyMatrixData::ResName);
}

void BattleSystem::CreateImpl() {
  ArmyManager::Inst().Init();
  ArmyMatrixManager::Inst().Init();
  EntityGroupManager::Inst().Init();
  GameEntityManager::Inst().Init();
}

void BattleSystem::DestroyImpl() {
  // Commands are dropped first, so none is left waiting for armies that are about to go.
  CommandCenter::Inst().Clear();
  ArmyManager::Inst().Destroy();
  ArmyMatrixManager::Inst().Destroy();
  EntityGroupManager::Inst().Destroy();
  GameEntityManager::Inst().Destroy();
  BattleData::Destroy();
  ArmyFormationData::Destroy();
  ArmyMatrixData::Destroy();
}

void BattleSystem::OnUpdate() {
  using enum EArmy;
  const SBattleStats& stats = *SBattleStats::Inst();
  if (const SFrameRateDetection& rate = *SFrameRateDetection::Inst(); rate.InLowFPSChanged()) {
    // Leaving is announced whatever the number of units, entering only from the threshold on, so
    // listeners may get a leave without an enter. The number is looked at only when the low state
    // changes: with the fallback of 10, a change at 9 units raises nothing.
    if (!rate.InLowFPS()) OnLeaveLowFPSEvent();
    else if (stats.BattleCBattleUnitCount() >= (BattleData::Data ? BattleData::Data->SimpleModeMinArmyCount : 10))
      OnEnterLowFPSEvent();
  }
  // The exchange reads and clears the flag in one step, so each change refreshes the armies once.
  if (std::exchange(BattleSettings::SimpleModeChanged, false)) ArmyManager::Inst().RefreshArmies(MaskOf(Army));
  if (std::exchange(BattleSettings::MapLodChanged, false))
    ArmyManager::Inst().RefreshArmies(MaskOf(Army, Monster, SingleUnit, March));
  // Set before the commands run, so effects they start use this frame's probability. Without
  // battle data it is 0.
  BattleSettings::PlayEffectProb =
      BattleData::Data ? BattleData::Data->EffectCountCut.CalcEffectProb(stats.MarchCBattleUnitCount()) : 0;
  CommandCenter::Inst().Update();
}

}  // namespace ECS::Zarn
