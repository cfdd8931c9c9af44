#pragma once
// For those who map values of their own to cells.
#include <concepts>
#include <cstddef>

namespace Tessaly::Sqlite::Utils {

// SQL's NULL. It binds as nullptr does.
using Null = std::nullptr_t;

struct Numeric {
  template <class T>
  static constexpr bool IsIntegral(const T&) {
    return std::integral<T> && !std::same_as<T, bool>;
  }
  template <class T>
  static constexpr bool IsFloatPoint(const T&) {
    return std::floating_point<T>;
  }
  template <class T>
  static constexpr bool IsNumeric(const T& value) {
    return IsIntegral(value) || IsFloatPoint(value);
  }
};

}  // namespace Tessaly::Sqlite::Utils
