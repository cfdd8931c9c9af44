#pragma once
#include <cstdint>

namespace SlgGame {

namespace TableMain {
struct TableArsenal_Gather;
struct TableMap_Resource;
struct TableModel_Map;
}  // namespace TableMain

// A resource point of the map with its model. Both are none where the id has no row.
// The tables keep the rows, so nothing is kept here that Clear would have to drop.
struct TableResMineEx {
  TableResMineEx() = default;
  explicit TableResMineEx(int32_t resId);
  static TableResMineEx Get(int32_t resId) { return TableResMineEx(resId); }
  static void Clear() {}
  int32_t ResId() const;  // 0 without a row

  TableMain::TableMap_Resource* MapResourceCfg = nullptr;
  TableMain::TableModel_Map* ModelMapCfg = nullptr;
};

// The same for the gather points of the arsenal.
struct TableArsenalResMineEx {
  TableArsenalResMineEx() = default;
  explicit TableArsenalResMineEx(int32_t resId);
  static TableArsenalResMineEx Get(int32_t resId) { return TableArsenalResMineEx(resId); }
  static void Clear() {}
  int32_t ResId() const;

  TableMain::TableArsenal_Gather* MapArsenalGatherCfg = nullptr;
  TableMain::TableModel_Map* ModelMapCfg = nullptr;
};

}  // namespace SlgGame
