#pragma once
#include <vector>

namespace Velkin::BigSceneFx {

// The cells of a grid, x + y col each, in rings around one of them.
struct TileGridLoadOrder {
  TileGridLoadOrder(int row, int col) : totalCnt(row * col), row(row), col(col), maxX(row - 1), maxY(col - 1) {}

  // A point outside the grid counts as the nearest cell.
  std::vector<int> GetNearOrderListByPoint(int x, int y) const;
  // Appends what the grid has of one ring, clockwise from its upper left.
  std::vector<int>& GetList(int x, int y, int distance, std::vector<int>& list) const;

  int totalCnt, row, col, maxX, maxY;
};

}  // namespace Velkin::BigSceneFx
