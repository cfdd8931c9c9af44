#pragma once
#include <cstdint>

namespace SlgGame {

namespace TableMain {
struct TableArsenal_Gather;
struct TableMap_Resource;
struct TableModel_Map;
}  // namespace TableMain

// A resource point of the map with its model. Both are none where the id has no row.
struct TableResMineEx {
  static TableResMineEx Get(int32_t resId);
  int32_t ResId() const;  // 0 without a row

  TableMain::TableMap_Resource* MapResourceCfg = nullptr;
  TableMain::TableModel_Map* ModelMapCfg = nullptr;
};

// The same for the gather points of the arsenal.
struct TableArsenalResMineEx {
  static TableArsenalResMineEx Get(int32_t resId);
  int32_t ResId() const;

  TableMain::TableArsenal_Gather* MapArsenalGatherCfg = nullptr;
  TableMain::TableModel_Map* ModelMapCfg = nullptr;
};

}  // namespace SlgGame
