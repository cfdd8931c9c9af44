#include "config/TableResMineEx.h"

#include "config/tables/TableArsenal_Gather.h"
#include "config/tables/TableMap_Resource.h"
#include "config/tables/TableModel_Map.h"

using namespace SlgGame::TableMain;

namespace SlgGame {

TableResMineEx TableResMineEx::Get(int32_t resId) {
  auto* mine = TableMap_Resource::Get(resId);
  return {mine, mine ? TableModel_Map::Get(mine->ResourceModelId) : nullptr};
}
int32_t TableResMineEx::ResId() const { return MapResourceCfg ? MapResourceCfg->id : 0; }

TableArsenalResMineEx TableArsenalResMineEx::Get(int32_t resId) {
  auto* point = TableArsenal_Gather::Get(resId);
  return {point, point ? TableModel_Map::Get(point->model) : nullptr};
}
int32_t TableArsenalResMineEx::ResId() const { return MapArsenalGatherCfg ? MapArsenalGatherCfg->id : 0; }

}  // namespace SlgGame
