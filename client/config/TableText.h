#pragma once
#include <tsl/ordered_map.h>

#include <string>
#include <string_view>
#include <vector>

namespace SlgGame::TableMain {

// A text of a config row. Reads as a std::string_view; absent (NULL in the database) and empty are told apart.
// What it shows lives as long as the game, so copies are free.
class TableText : public std::string_view {
 public:
  constexpr TableText() = default;  // absent
  template <size_t N>
  constexpr TableText(const char (&literal)[N]) : std::string_view(literal, N - 1) {}
  // Keeps a copy of any other text.
  static TableText Keep(std::string_view text);

  constexpr bool Absent() const { return !data(); }
  operator std::string() const { return std::string(std::string_view(*this)); }

 private:
  constexpr explicit TableText(std::string_view kept) : std::string_view(kept) {}
};

// The maps of config rows, in the order in which the database holds them. Their texts live as long as the game, too. Most are
// empty, and take no memory.
template <class Key, class Value>
using TableMap = tsl::ordered_map<Key, Value, std::hash<Key>, std::equal_to<Key>, std::allocator<std::pair<Key, Value>>,
                                  std::vector<std::pair<Key, Value>>>;

}  // namespace SlgGame::TableMain
