/*
 * Holds a pair of whole numbers for steps and places on the board, with sums and products that go
 * through the host::Wrap functions.
 */
#pragma once
#include <cstdint>

#include "host/base/Numbers.h"
#include "puzzle/basics/Vocabulary.h"

namespace Assets::AOTAssembly::Game::Link {

struct int2 {
  int32_t x = 0, y = 0;

  static const int2 center, right, up, left, down, leftDown, rightDown, rightUp, leftUp, Null;

  int2 operator+(int2 other) const { return {host::WrapAdd(x, other.x), host::WrapAdd(y, other.y)}; }
  int2 operator-(int2 other) const { return {host::WrapSub(x, other.x), host::WrapSub(y, other.y)}; }
  // One step to that side, and away from it.
  int2 operator+(ESide side) const;
  int2 operator-(ESide side) const;
  int2 operator*(int32_t factor) const { return {host::WrapMul(x, factor), host::WrapMul(y, factor)}; }
  friend int2 operator*(int32_t factor, int2 value) { return value * factor; }
  bool operator==(const int2&) const = default;

  // Both ends count.
  bool IsItHit(int32_t minX, int32_t minY, int32_t maxX, int32_t maxY) const {
    // A range from 2 to 2 still holds one value; if a min is above its max, nothing hits.
    return minX <= x && x <= maxX && minY <= y && y <= maxY;
  }
  // (1, 2) and (2, 1) both give 3, so equal numbers don't mean equal pairs.
  int32_t GetHashCode() const { return host::WrapAdd(x, y); }
  int2 GetClone() const { return *this; }
};

// Null uses INT32_MIN because 0, 0 is already a real value, center.
inline constexpr int2 int2::center{0, 0}, int2::right{1, 0}, int2::up{0, 1}, int2::left{-1, 0}, int2::down{0, -1},
    int2::leftDown{-1, -1}, int2::rightDown{1, -1}, int2::rightUp{1, 1}, int2::leftUp{-1, 1}, int2::Null{INT32_MIN, INT32_MIN};

}  // namespace Assets::AOTAssembly::Game::Link
