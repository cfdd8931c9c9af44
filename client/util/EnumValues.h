#pragma once
// The values and names of an enumeration, for values from 0 to 127.
#include <array>
#include <string_view>
#include <type_traits>
#include <utility>

namespace Utils {
namespace detail {

// The compiler writes a declared value by its name and any other as "(Type)5".
template <auto Value>
constexpr std::string_view ValueName() {
  std::string_view text = __PRETTY_FUNCTION__;
  text = text.substr(text.rfind("Value = ") + 8);
  text.remove_suffix(1);
  if (size_t cast = text.rfind(')'); cast != text.npos && text[cast + 1] != ':') return {};
  size_t colon = text.rfind(':');
  return colon == text.npos ? text : text.substr(colon + 1);
}

template <class E, size_t... I>
constexpr auto NamesOf(std::index_sequence<I...>) {
  return std::array<std::string_view, sizeof...(I)>{ValueName<static_cast<E>(I)>()...};
}
template <class E>
inline constexpr auto kNames = NamesOf<E>(std::make_index_sequence<128>());

template <class E>
constexpr size_t CountOf() {
  size_t count = 0;
  for (std::string_view name : kNames<E>) count += !name.empty();
  return count;
}

}  // namespace detail

// Empty for a value that E doesn't declare.
template <class E>
constexpr std::string_view EnumName(E value) {
  auto number = size_t(value);
  return number < detail::kNames<E>.size() ? detail::kNames<E>[number] : std::string_view();
}

// In ascending order.
template <class E>
constexpr auto EnumValues() {
  std::array<E, detail::CountOf<E>()> values{};
  size_t at = 0;
  for (size_t i = 0; i < detail::kNames<E>.size(); ++i)
    if (!detail::kNames<E>[i].empty()) values[at++] = static_cast<E>(i);
  return values;
}

}  // namespace Utils
