#include "config/IntToStrUtil.h"

#include "config/tables/TableResource_Icon.h"
#include "host/base/Text.h"

namespace SlgGame {

int32_t IntToStrUtil::ConvertToMapResourceType(std::string_view resourceType) {
  if (!resourceType.data()) return 0;
  if (auto* icon = TableMain::TableResource_Icon::Get(resourceType, false)) return icon->ClientSearch;
  return host::ParseNumber<int32_t>(resourceType).value_or(0);
}

}  // namespace SlgGame
