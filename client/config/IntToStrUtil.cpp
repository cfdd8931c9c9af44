/*
 * Turns texts and columns of config rows into plain numbers and flags, keeping no state of its
 * own.
 */
#include "config/IntToStrUtil.h"

#include "config/tables/TableItem_Main.h"
#include "config/tables/TableResource_Icon.h"
#include "host/base/Text.h"

namespace SlgGame {

int32_t IntToStrUtil::ConvertToMapResourceType(std::string_view resourceType) {
  // The table lookup throws for a text without data, so that case is answered first.
  if (!resourceType.data()) return 0;
  if (auto* icon = TableMain::TableResource_Icon::Get(resourceType, false)) return icon->ClientSearch;
  return host::ParseNumber<int32_t>(resourceType).value_or(0);
}

int64_t IntToStrUtil::GetItemRedDotListenID(const TableMain::TableItem_Main& row) {
  // The shift is unsigned and wraps at 32: Page 1 with Order 23 shifts by 31 and gives
  // -2147483648, with Order 24 by 0 and gives 1.
  return int32_t(uint32_t(row.Page) << (uint32_t(row.Order) + 8) % 32);
}

bool IntToStrUtil::IsCurrencyByID(std::string_view id) {
  const auto number = host::ParseNumber<int32_t>(id);
  return number ? *number < 1000 : id.starts_with("Res");
}

int32_t IntToStrUtil::ConvertToUnitID(std::string_view id) { return int32_t(std::hash<std::string_view>()(id)); }

int32_t IntToStrUtil::ConvertToIntByBuilding_param1(std::string_view building_param1) {
  if (const auto number = host::ParseNumber<int32_t>(building_param1)) return *number;
  throw std::invalid_argument("No whole number: " + std::string(building_param1));
}

}  // namespace SlgGame
