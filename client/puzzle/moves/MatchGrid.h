#pragma once
#include <cstdlib>
#include <utility>

#include "puzzle/geometry/Position.h"

namespace Assets::AOTAssembly::Game::Link {

// A chip as Reshuffle sees it. The three flags belong to its position, and stay there when it leaves.
struct MatchGrid {
  MatchGrid(int32_t x, int32_t y, int32_t type, bool isFreeCell, bool matchable, bool reshuffleble)
      : m_x(x),
        m_y(y),
        m_type(type),
        m_isFreeCell(isFreeCell),
        m_matchable(matchable),
        reshuffleble(reshuffleble),
        initX(x),
        initY(y) {}

  Position Pos() const { return {m_x, m_y}; }
  bool isDirty() const { return m_x != initX || m_y != initY; }
  bool IsNeighbor(const MatchGrid& other) const { return Pos().IsDirectNeighbors(other.Pos()); }
  void Exchange(MatchGrid& other) {
    std::swap(m_x, other.m_x);
    std::swap(m_y, other.m_y);
    std::swap(m_isFreeCell, other.m_isFreeCell);
    std::swap(m_matchable, other.m_matchable);
    std::swap(reshuffleble, other.reshuffleble);
  }
  std::string ToString() const { return Format("MatchGrid:({0},{1},{2},{3},{4})", m_x, m_y, m_type, m_isFreeCell, m_matchable); }

  int32_t m_x, m_y, m_type;  // type 0 is no chip
  bool m_isFreeCell;         // it may be swapped
  bool m_matchable;          // it may be part of a line
  bool reshuffleble;         // it may be moved
  int32_t initX, initY;
};

}  // namespace Assets::AOTAssembly::Game::Link
