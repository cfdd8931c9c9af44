#pragma once
#include <cstdint>
#include <string_view>

namespace SlgGame {

namespace TableMain {
struct TableItem_Main;
}

struct IntToStrUtil {
  // What the server calls a resource: the search number of its icon row, or the text itself where it is a number; else 0.
  static int32_t ConvertToMapResourceType(std::string_view resourceType);
  static int64_t GetItemRedDotListenID(const TableMain::TableItem_Main& row);
  // A number below 1000, or a name that begins with "Res".
  static bool IsCurrencyByID(std::string_view id);
  static int32_t ConvertToUnitID(std::string_view id);  // a hash
  // Both throw std::invalid_argument for what is no whole number.
  static int32_t ConvertToIntByBuilding_param1(std::string_view building_param1);
  static int32_t ConvertToEMechaEquipType(std::string_view building_param1) {
    return ConvertToIntByBuilding_param1(building_param1);
  }
};

}  // namespace SlgGame
