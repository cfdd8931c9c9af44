/*
 * Answers requests for a unit's info through FightShared, then resets the fields that a unit
 * described by its model alone must not carry. The shared module object is made on first use and
 * isn't destroyed.
 */
#include "army/BattleMod.h"

#include "army/data/UnitInfo.h"
#include "battle/FightShared.h"

namespace SlgGame {

using ECS::Zarn::UnitInfo;

BattleMod& BattleMod::Inst() {
  static auto& inst = *new BattleMod;
  return inst;
}

std::shared_ptr<UnitInfo> BattleMod::AddOrGetUnitInfo(int64_t id, int32_t modelId, const std::string& name, float scale,
                                                      float dynamicScaleRatio, float baseDis, float maxDis) {
  if (id < 1) return nullptr;
  auto unit = FightShared::AddOrGetUnitInfo(id, modelId, name, scale, dynamicScaleRatio, baseDis, maxDis);
  // Without a result from FightShared the caller still gets a unit, with the id, scales and
  // distances it passed in; the name and model id are dropped.
  if (!unit)
    return std::make_shared<UnitInfo>(UnitInfo{
        .unitId = id, .scale = scale, .dynamicScaleRatio = dynamicScaleRatio, .baseDistance = baseDis, .maxDistance = maxDis});
  unit->AspectRatio = 0;
  unit->IsBigModel = false;  // only the units of marches and battles take these from the row
  return unit;
}

std::string BattleMod::GetPrefabName(const TableMain::TableModel_Base* modelBaseCfg) {
  return FightShared::GetPrefabName(modelBaseCfg);
}

}  // namespace SlgGame
