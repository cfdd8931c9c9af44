#pragma once
#include <algorithm>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "host/base/Format.h"

namespace Utils {

class Tools {
 public:
  template <class T>
  static void Swap(T& a, T& b) {
    std::swap(a, b);
  }

  // In a list sorted by `compare(element, item)`: the index of an equal element, else where `item` would go.
  template <class T, class Compare>
  static int BinarySearchStopIndex(const std::vector<T>& list, const T& item, Compare compare) {
    auto stop = std::lower_bound(list.begin(), list.end(), item,
                                 [&](const T& element, const T& wanted) { return compare(element, wanted) < 0; });
    return int(stop - list.begin());
  }
  template <class Items>
  static auto StatisticRepetition(const Items& items) {
    std::unordered_map<typename Items::value_type, int> counts;
    for (const auto& item : items) ++counts[item];
    return counts;
  }
  // By content, in the case of maps in any order.
  template <class Map>
  static bool EqualDictionary(const Map& a, const Map& b) {
    return a == b;
  }
  template <class List>
  static bool EqualList(const List& a, const List& b) {
    return a == b;
  }

  // Shorter lists first; lists of one length by their first texts that differ, as people sort them.
  static int StringArrayCompare(const std::vector<std::string>& a, const std::vector<std::string>& b);
  template <class T>
  static std::string GetArrayStr(const std::vector<T>& array) {
    std::string text;
    for (size_t i = 0; i < array.size(); ++i) text += (i ? "     " : "") + host::ToText(array[i]);
    return text;
  }
};

}  // namespace Utils
