#pragma once
#include "config/tables/TableResource_Icon.h"

namespace SlgGame {

struct TableResource_IconEx {
  // The row of that id or, for a number, the first with that search number. None without a line in the log.
  static const TableMain::TableResource_Icon* Get(std::string_view id);
};

}  // namespace SlgGame
