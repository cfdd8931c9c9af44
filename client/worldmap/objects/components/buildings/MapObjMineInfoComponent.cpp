/*
 * Turns the id of a gathering place into its config rows. SetResId tries the map resource first
 * and the arsenal point second, and both fill the same ModelMapCfg, so readers need not care which
 * kind it is.
 */
#include "worldmap/objects/components/buildings/MapObjMineInfoComponent.h"

#include "config/TableResMineEx.h"
#include "config/TableResource_IconEx.h"
#include "config/tables/TableMap_Resource.h"

namespace SlgGame {

bool MapObjMineInfoComponent::SetResId(int32_t resId, int32_t confType) {
  // A new resource id settles the call, and confType is then not looked at.
  if (resId != 0 && resId != _mineResId) {
    _mineResId = resId;
    _dirty |= Bit::LevelChanged;
    TableResMineEx rows = TableResMineEx::Get(resId);
    _mapResTb = rows.MapResourceCfg;
    if (!_mapResTb) return false;
    ModelMapCfg = rows.ModelMapCfg;
    if (!ModelMapCfg) return false;
    ResourceIconCfg = TableResource_IconEx::Get(_mapResTb->CurrencyType);
    return ResourceIconCfg;
  }
  // No id, or the one already held, needs no lookup and counts as success.
  if (confType == 0 || confType == _ConfTypeId) return true;
  _ConfTypeId = confType;
  _dirty |= Bit::LevelChanged;
  TableArsenalResMineEx rows = TableArsenalResMineEx::Get(confType);
  _mapConfTb = rows.MapArsenalGatherCfg;
  if (!_mapConfTb) return false;
  ModelMapCfg = rows.ModelMapCfg;
  return ModelMapCfg;
}

void MapObjMineInfoComponent::Clear() {
  ModelMapCfg = nullptr;
  ResourceIconCfg = nullptr;
  _mapResTb = nullptr;
  _mapConfTb = nullptr;
  // Were the old ids kept, the same place loaded again would skip its lookup and be left with the
  // null rows from above.
  _mineResId = -1;
  _ConfTypeId = _mineRemainCount = _currentCollectCount = _syncCurrentServerTime = ExpireTime = 0;
  _marchObjId = OwnerAllianceId = 0;
  GatherSpeed = 0;
  MarchSurplusLoad = 0;
  SimpleMarchInfoList.clear();
  OwnerAllianceNick.clear();
  _dirty = 0;
}

}  // namespace SlgGame
