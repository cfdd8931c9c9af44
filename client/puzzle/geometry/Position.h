/*
 * Gives the board its coordinates, with steps to neighbours, tests for them, a distance and a
 * hash. The named steps all go through Transform, and the tests compare with those same steps, so
 * the two can't disagree. Nothing here knows the size of the board: a step may lead off it, and
 * Grid::Inside is what tells.
 */
#pragma once
#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <vector>

#include "host/base/Format.h"
#include "host/base/Numbers.h"
#include "puzzle/basics/Vocabulary.h"

namespace Assets::AOTAssembly::Game::Link {

// Column and row on the board. Row 0 is at the bottom.
struct Position {
  constexpr Position() = default;
  constexpr Position(int32_t x, int32_t y) : m_x(x), m_y(y) {}

  static const std::array<Position, 4> Direction;  // up, right, down, left
  static const Position LeftDirection, RightDirection, UpDirection, DownDirection, DownLeftDirection, Zero, UpRightDirection,
      UpLeftDirection;

  constexpr int32_t X() const { return m_x; }
  constexpr int32_t Y() const { return m_y; }
  void X(int32_t x) { m_x = x; }
  void Y(int32_t y) { m_y = y; }

  // Goes through host::WrapAdd because plain int overflow is undefined in C++.
  constexpr Position Transform(int32_t dx, int32_t dy) const { return {host::WrapAdd(m_x, dx), host::WrapAdd(m_y, dy)}; }
  constexpr Position operator+(Position p) const { return Transform(p.m_x, p.m_y); }
  constexpr Position operator-(Position p) const { return {host::WrapSub(m_x, p.m_x), host::WrapSub(m_y, p.m_y)}; }
  bool operator==(const Position&) const = default;
  bool Equals(Position p) const { return *this == p; }

  Position Left() const { return Transform(-1, 0); }
  Position Right() const { return Transform(1, 0); }
  Position Up() const { return Transform(0, 1); }
  Position Down() const { return Transform(0, -1); }
  Position LeftUp() const { return Transform(-1, 1); }
  Position RightUp() const { return Transform(1, 1); }
  Position LeftDown() const { return Transform(-1, -1); }
  Position RightDown() const { return Transform(1, -1); }

  // In the order of Direction. Searches that stop at the first hit depend on it: in
  // ChipPathBase::FindNext a chip above wins over one to the right.
  std::array<Position, 4> Neighbors() const { return {Up(), Right(), Down(), Left()}; }
  std::array<Position, 8> NeighborsWithSlant() const {
    return {Up(), Right(), Down(), Left(), LeftUp(), RightUp(), LeftDown(), RightDown()};
  }
  // Those two steps away, clockwise from the left.
  std::array<Position, 8> AllGap2() const {
    // Steps are counted along rows and columns, so the slanted neighbours belong here: (1, 1) is
    // one right and one up from (0, 0), while (2, 2) would be four.
    return {Transform(-2, 0), LeftUp(), Transform(0, 2), RightUp(), Transform(2, 0), RightDown(), Transform(0, -2), LeftDown()};
  }

  bool IsNeighbor() const { return false; }
  // The position itself is the one on the left: (2, 5) is the left neighbour of (3, 5). The tests
  // below read the same way.
  bool IsLeftNeighborOf(Position p) const { return *this == p.Left(); }
  bool IsRightNeighborOf(Position p) const { return *this == p.Right(); }
  bool IsUpNeighborOf(Position p) const { return *this == p.Up(); }
  bool IsDownNeighborOf(Position p) const { return *this == p.Down(); }
  bool IsUpLeftNeighborOf(Position p) const { return *this == p.LeftUp(); }
  bool IsUpRightNeighborOf(Position p) const { return *this == p.RightUp(); }
  bool IsDownLeftNeighborOf(Position p) const { return *this == p.LeftDown(); }
  bool IsDownRightNeighborOf(Position p) const { return *this == p.RightDown(); }
  // Slanted neighbours don't count, nor does the position itself.
  bool IsDirectNeighbors(Position p) const { return std::ranges::count(Neighbors(), p) > 0; }

  static float Distance(Position a, Position b) {
    // In a straight line, not in steps: from (0, 0) to (3, 4) it is 5.
    auto dx = float((a - b).m_x), dy = float((a - b).m_y);
    return std::sqrt(dx * dx + dy * dy);
  }

  std::string ToString() const { return Format("[{0},{1}]", m_x, m_y); }

 private:
  int32_t m_x = 0, m_y = 0;
};

// Defined out here because a class can't hold constexpr values of its own type while it is still
// incomplete. Being inline, they may stand in a header that many files include.
inline constexpr std::array<Position, 4> Position::Direction = {{{0, 1}, {1, 0}, {0, -1}, {-1, 0}}};
inline constexpr Position Position::LeftDirection{-1, 0}, Position::RightDirection{1, 0}, Position::UpDirection{0, 1},
    Position::DownDirection{0, -1}, Position::DownLeftDirection{-1, -1}, Position::Zero{0, 0}, Position::UpRightDirection{1, 1},
    Position::UpLeftDirection{-1, 1};

// Looks through the whole list, so the cost grows with its length.
inline bool Holds(const std::vector<Position>& positions, Position pos) {
  return std::ranges::find(positions, pos) != positions.end();
}

}  // namespace Assets::AOTAssembly::Game::Link

template <>
struct std::hash<Assets::AOTAssembly::Game::Link::Position> {
  // Lets Position be a key in the standard unordered containers. The product is taken before the
  // xor: (1, 2) gives 397 ^ 2 = 399. Negative numbers convert to large unsigned ones, which is
  // well defined.
  size_t operator()(Assets::AOTAssembly::Game::Link::Position p) const { return size_t(p.X()) * 397 ^ size_t(p.Y()); }
};
