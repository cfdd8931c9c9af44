#pragma once
// Arithmetic as the game expects it where plain C++ has no defined result.
#include <cmath>
#include <cstdint>
#include <limits>
#include <type_traits>

namespace host {

// Whole numbers wrap around.
template <class T>
constexpr T WrapAdd(T a, T b) {
  return T(std::make_unsigned_t<T>(a) + std::make_unsigned_t<T>(b));
}
template <class T>
constexpr T WrapSub(T a, T b) {
  return T(std::make_unsigned_t<T>(a) - std::make_unsigned_t<T>(b));
}
template <class T>
constexpr T WrapMul(T a, T b) {
  return T(uint64_t(a) * uint64_t(b));
}
// Shifts use the low bits of the count, as the hardware does.
template <class T>
constexpr T ShiftLeft(T a, int count) {
  return T(std::make_unsigned_t<T>(a) << (count & (sizeof(T) * 8 - 1)));
}

// Drops the fraction; out of range gives the nearest end, not-a-number gives 0.
template <class T = int32_t>
T Truncate(double value) {
  if (std::isnan(value)) return 0;
  if (value <= double(std::numeric_limits<T>::min())) return std::numeric_limits<T>::min();
  if (value >= double(std::numeric_limits<T>::max())) return std::numeric_limits<T>::max();
  return T(value);
}

// Halves go to the even neighbour.
template <class T = int32_t>
T RoundToInt(double value) {
  return Truncate<T>(std::nearbyint(value));
}

}  // namespace host
