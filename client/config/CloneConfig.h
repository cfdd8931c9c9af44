#pragma once
// Copies of a row's fields, for the hot-update half's tables that clone their rows by hand.
#include <vector>

#include "config/TableText.h"

namespace SlgGame::TableMain {

template <class T>
struct CloneConfigArrayUtil {
  static std::vector<T> CloneArray(const std::vector<T>& input) { return input; }
};

template <class TKey, class TValue>
struct CloneConfigDictionaryUtil {
  static TableMap<TKey, TValue> CloneDictionary(const TableMap<TKey, TValue>& input) { return input; }
};

struct CloneConfigStringUtil {
  // An absent text becomes the empty one.
  static TableText CloneString(TableText input) { return input.Absent() ? TableText("") : input; }
};

}  // namespace SlgGame::TableMain
