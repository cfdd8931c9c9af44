/*
 * Looks up a resource's weight in three steps: the object's type chooses a config table, the row's
 * resource text becomes a kind number, and the kind chooses a parameter by name. Each step that
 * leads nowhere gives 1, so callers can multiply without a check.
 */
#include "config/ZarnGameConfigExtend.h"

#include "config/CommonParam.h"
#include "config/IntToStrUtil.h"
#include "config/tables/TableAlliance_Build.h"
#include "config/tables/TableMap_Resource.h"
#include "game/MapObjRule.h"

namespace SlgGame {

float ZarnGameConfigExtend::GetResWeightConst(int32_t mineResId, int64_t targetObjId) {
  if (mineResId == 0) return 1;
  // Without a target object, that is for an id of 0 or less, mineResId is taken as the id of a
  // mine.
  eMapObjType target = targetObjId > 0 ? MapObjRule::ToClientObjType(targetObjId) : eMapObjType::ResMine;
  std::string_view resource;
  const char* weights[3];
  if (target == eMapObjType::AllianceBuilding) {
    auto* building = TableMain::TableAlliance_Build::Get(mineResId);
    if (!building) return 1;
    resource = building->Para4;
    // Alliance buildings count their resources in another order than mines.
    weights[0] = "ResOreWeight";
    weights[1] = "ResFoodWeight";
    weights[2] = "ResWoodWeight";
  } else if (target == eMapObjType::ResMine) {
    auto* mine = TableMain::TableMap_Resource::Get(mineResId);
    if (!mine) return 1;
    resource = mine->ResourceType;
    weights[0] = "ResFoodWeight";
    weights[1] = "ResWoodWeight";
    weights[2] = "ResOreWeight";
  } else {
    return 1;
  }
  int32_t kind = IntToStrUtil::ConvertToMapResourceType(resource);
  // The range check keeps the index inside the array. Kind 2 reads ResFoodWeight for a building
  // but ResWoodWeight for a mine.
  if (kind >= 1 && kind <= 3) return CommonParam<float>::GetValue(weights[kind - 1], 1);
  if (kind == 4) return CommonParam<float>::GetValue("ResCrystalWeight", 1);
  if (kind == 11) return CommonParam<float>::GetValue("ResDimondWeight", 1);
  return 1;
}

}  // namespace SlgGame
