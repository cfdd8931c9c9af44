/*
 * Provides the whole-number vector that RectInt is built on, with arithmetic, min and max done
 * separately for x and y. Sums and products go through the host::Wrap functions, and most other
 * operators are put together from those few.
 */
#pragma once
#include <stdexcept>

#include "puzzle/geometry/Position.h"

namespace Assets::AOTAssembly::Game::Link {

struct Vector2Int {
  int32_t x = 0, y = 0;

  static const Vector2Int zero, one, up, down, left, right;

  void Set(int32_t newX, int32_t newY) {
    x = newX;
    y = newY;
  }
  int32_t& operator[](int index) {
    if (index != 0 && index != 1) throw std::out_of_range(Format("Invalid Vector2Int index addressed: {0}!", index));
    return index ? y : x;
  }
  // Goes through a copy that isn't const, to reach the checked version above; indexing *this here
  // would call itself.
  int32_t operator[](int index) const { return Vector2Int(*this)[index]; }

  int32_t sqrMagnitude() const { return host::WrapAdd(host::WrapMul(x, x), host::WrapMul(y, y)); }
  float magnitude() const { return float(std::sqrt(double(sqrMagnitude()))); }
  static float Distance(Vector2Int a, Vector2Int b) { return Position::Distance({a.x, a.y}, {b.x, b.y}); }

  static Vector2Int Min(Vector2Int a, Vector2Int b) { return {std::min(a.x, b.x), std::min(a.y, b.y)}; }
  static Vector2Int Max(Vector2Int a, Vector2Int b) { return {std::max(a.x, b.x), std::max(a.y, b.y)}; }
  static Vector2Int Scale(Vector2Int a, Vector2Int b) { return a * b; }
  void Scale(Vector2Int scale) { *this = *this * scale; }
  // The upper limit is applied last, so it wins if the limits are crossed: 5 with min 8 and max 3
  // gives 3.
  void Clamp(Vector2Int min, Vector2Int max) { *this = Min(max, Max(min, *this)); }

  Vector2Int operator-() const { return Vector2Int() - *this; }
  Vector2Int operator+(Vector2Int other) const { return {host::WrapAdd(x, other.x), host::WrapAdd(y, other.y)}; }
  Vector2Int operator-(Vector2Int other) const { return {host::WrapSub(x, other.x), host::WrapSub(y, other.y)}; }
  Vector2Int operator*(Vector2Int other) const { return {host::WrapMul(x, other.x), host::WrapMul(y, other.y)}; }
  Vector2Int operator*(int32_t factor) const { return *this * Vector2Int{factor, factor}; }
  friend Vector2Int operator*(int32_t factor, Vector2Int value) { return value * factor; }
  // By 0 gives 0.
  Vector2Int operator/(int32_t divisor) const {
    // Widened to 64 bits because INT32_MIN / -1 doesn't fit in 32. Rounds toward zero: -7 / 2 is
    // -3.
    return divisor ? Vector2Int{int32_t(int64_t(x) / divisor), int32_t(int64_t(y) / divisor)} : Vector2Int();
  }

  bool operator==(const Vector2Int&) const = default;
  bool Equals(Vector2Int other) const { return *this == other; }
  // Different vectors may share a number, such as (5, 0) and (1, 1), where 1 ^ 4 = 5.
  int32_t GetHashCode() const { return x ^ host::ShiftLeft(y, 2); }
};

inline constexpr Vector2Int Vector2Int::zero{0, 0}, Vector2Int::one{1, 1}, Vector2Int::up{0, 1}, Vector2Int::down{0, -1},
    Vector2Int::left{-1, 0}, Vector2Int::right{1, 0};

}  // namespace Assets::AOTAssembly::Game::Link
