/*
 * Joins the row of a map point with the row of its model when the object is built, and keeps just
 * the two pointers.
 */
#include "config/TableResMineEx.h"

#include "config/tables/TableArsenal_Gather.h"
#include "config/tables/TableMap_Resource.h"
#include "config/tables/TableModel_Map.h"

using namespace SlgGame::TableMain;

namespace SlgGame {

TableResMineEx::TableResMineEx(int32_t resId) : MapResourceCfg(TableMap_Resource::Get(resId)) {
  // The model's id stands in the first row, so without that row there is nothing to look up.
  // ModelMapCfg can be none while MapResourceCfg is set.
  if (MapResourceCfg) ModelMapCfg = TableModel_Map::Get(MapResourceCfg->ResourceModelId);
}
int32_t TableResMineEx::ResId() const { return MapResourceCfg ? MapResourceCfg->id : 0; }

TableArsenalResMineEx::TableArsenalResMineEx(int32_t resId) : MapArsenalGatherCfg(TableArsenal_Gather::Get(resId)) {
  if (MapArsenalGatherCfg) ModelMapCfg = TableModel_Map::Get(MapArsenalGatherCfg->model);
}
int32_t TableArsenalResMineEx::ResId() const { return MapArsenalGatherCfg ? MapArsenalGatherCfg->id : 0; }

}  // namespace SlgGame
