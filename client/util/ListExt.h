#pragma once
#include <algorithm>
#include <concepts>
#include <vector>

#include "util/pools/ArrayPool.h"

// Quick removal: the last element takes the place of the removed one.
struct ListExt {
  template <class T>
  static void RemoveBySwap(std::vector<T>& list, int index) {
    T& gone = list.at(size_t(index));
    if (&gone != &list.back()) gone = std::move(list.back());
    list.pop_back();
  }
  // The first that equals `item`, or that satisfies it. An int is always an index.
  template <class T, class Item>
    requires(!std::same_as<Item, int>)
  static bool RemoveBySwap(std::vector<T>& list, const Item& item) {
    auto found = list.end();
    if constexpr (std::predicate<const Item&, const T&>) found = std::find_if(list.begin(), list.end(), item);
    else found = std::find(list.begin(), list.end(), item);
    if (found == list.end()) return false;
    RemoveBySwap(list, int(found - list.begin()));
    return true;
  }
  template <class T>
  static int SafeCount(const std::vector<T>* list) {
    return list ? int(list->size()) : 0;
  }
  // Throws for an empty list.
  template <class T>
  static T& LastItem(std::vector<T>& list) {
    return list.at(list.size() - 1);
  }
};

namespace Utils {

struct ListExtensions {
  // The capacity stays.
  template <class T>
  static void ClearFast(std::vector<T>& list) {
    list.clear();
  }
  template <class T>
  static void FastRemoveAt(std::vector<T>& list, int index) {
    ListExt::RemoveBySwap(list, index);
  }
  // As long as the list; give it back with ArrayPool<T>::Release(array, true).
  template <class T>
  static std::vector<T> ToArrayFromPool(const std::vector<T>& list) {
    std::vector<T> array = ArrayPool<T>::ClaimWithExactLength(int(list.size()));
    std::copy(list.begin(), list.end(), array.begin());
    return array;
  }
};

}  // namespace Utils
