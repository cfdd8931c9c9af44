#pragma once
#include <array>
#include <string>

#include "host/base/Format.h"
#include "host/base/Numbers.h"
#include "puzzle/geometry/Position.h"
#include "puzzle/geometry/int2.h"

namespace Assets::AOTAssembly::Game::Link {

struct Util {
  // Clockwise.
  static constexpr std::array allSides = {SideTop,    SideTopRight,   SideRight, SideBottomRight,
                                          SideBottom, SideBottomLeft, SideLeft,  SideTopLeft};
  static constexpr std::array StraightSides = {SideTop, SideBottom, SideRight, SideLeft};
  // All within two steps, and within three: from the top row down, each from the left.
  static const std::array<Position, 13> BombSmallExplodeRange;
  static const std::array<Position, 25> BombBigExplodeRange;

  static uint32_t SqrtInt(uint32_t val);
  static float Div(int32_t x, int32_t y) { return float(x) / float(y); }
  // Halves go to the even neighbour. What is no 32-bit number throws.
  static int32_t Int(double o);
  static int32_t Int(std::string_view o);
  // Below max. Not reproducible, and so nothing for the board.
  static int32_t GetRandom(int32_t max) { return GetRandom(0, max); }
  static int32_t GetRandom(int32_t min, int32_t max);
  // A quarter turn inside a grid of 3 by 3.
  static Held<PBCellPos> TransPos(const PBCellPos& pos);
  static std::string Size2String(uint32_t size);

  static int2 SideOffset(ESide side);
  static int32_t SideOffsetY(ESide side) { return SideOffset(side).y; }
  static ESide RotateSide(ESide side, int steps);
  static float Repeat(float value, float max);

  template <class List>
  static std::string GetListObjectString(const List* list) {
    std::string text;
    if (!list) return text;
    for (int index = 0; const auto& item : *list) {
      if constexpr (requires { item.ToString(); }) text += Format("{0}:{1}\n", index++, item.ToString());
      else text += Format("{0}:{1}\n", index++, item);
    }
    return text;
  }
};

struct Distance {
  // In the units of a fall.
  static uint32_t Between(Position p0, Position p1);
};

}  // namespace Assets::AOTAssembly::Game::Link
