#include "worldmap/objects/heads/HeadTable.h"

namespace SlgGame {

const HeadRow* HeadRowOf(EHeadUIType type) {
  static const std::vector<HeadRow> rows;
  auto found = std::ranges::find(rows, type, &HeadRow::type);
  return found == rows.end() ? nullptr : &*found;
}

}  // namespace SlgGame
