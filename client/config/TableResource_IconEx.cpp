/*
 * Finds an icon row by its id first and by its search number second.
 */
#include "config/TableResource_IconEx.h"

#include "host/base/Text.h"

namespace SlgGame {

using TableMain::TableResource_Icon;

const TableResource_Icon* TableResource_IconEx::Get(std::string_view id) {
  // Only a view without data stops here; an empty text that has an address is still looked up.
  if (!id.data()) return nullptr;
  if (auto* row = TableResource_Icon::Get(id, false)) return row;
  const auto number = host::ParseNumber<int32_t>(id);
  return number ? TableResource_Icon::Query().Key_ClientSearch(*number).ReadOne() : nullptr;
}

}  // namespace SlgGame
