/*
 * Lists a grid's cells from a starting cell outwards, ring by ring, until it has as many as the
 * grid.
 */
#include "worldmap/scene/tiles/TileGridLoadOrder.h"

#include <algorithm>

namespace Velkin::BigSceneFx {

std::vector<int> TileGridLoadOrder::GetNearOrderListByPoint(int x, int y) const {
  if (maxX < 0 || maxY < 0) return {};
  x = std::clamp(x, 0, maxX);
  y = std::clamp(y, 0, maxY);
  std::vector<int> list{x + y * col};
  for (int distance = 1; int(list.size()) < totalCnt; ++distance) GetList(x, y, distance, list);
  return list;
}

// Each side steps before it appends, so the upper left corner comes last: around 0, 0 in a 3 by 3
// grid, distance 1 yields 3, 4, 1.
std::vector<int>& TileGridLoadOrder::GetList(int x, int y, int distance, std::vector<int>& list) const {
  constexpr int kSides[4][2] = {{1, 0}, {0, -1}, {-1, 0}, {0, 1}};
  x -= distance;
  y += distance;
  for (auto [dx, dy] : kSides) {
    for (int step = 0; step < 2 * distance; ++step) {
      x += dx;
      y += dy;
      if (x >= 0 && x <= maxX && y >= 0 && y <= maxY) list.push_back(x + y * col);
    }
  }
  return list;
}

}  // namespace Velkin::BigSceneFx
