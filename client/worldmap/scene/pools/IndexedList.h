#pragma once
#include <utility>
#include <vector>

#include "engine/core/D.h"

namespace Velkin::BigSceneFx {

// Gives each object a small number that stays its own until it is removed; the number freed last is the next one given.
// The first is 2: 0 and 1 never name anything. T is what holds an object: a pointer, shared or plain, or a Ref.
template <class T>
class IndexedList {
 public:
  explicit IndexedList(int capacity = 0) {
    list.reserve(size_t(capacity));
    Clear();
  }

  // Of slots, free ones included.
  int Count() const { return int(list.size()); }
  // None for a free slot and beyond the list.
  const T& operator[](int index) const { return list[InRange(index) ? size_t(index) : 0].obj; }
  const T& TryGetValue(int index) const { return (*this)[index]; }

  int Add(T obj) {
    int index = list[0].nextFree;
    if (index == 0) {
      list.push_back({kUsed, std::move(obj)});
      return Count() - 1;
    }
    LinearListNode& node = list[size_t(index)];
    list[0].nextFree = std::exchange(node.nextFree, kUsed);
    node.obj = std::move(obj);
    return index;
  }
  // Both answer what was there.
  T Remove(int index) {
    if (!InRange(index)) return T();
    LinearListNode& node = list[size_t(index)];
    if (node.nextFree != kUsed) {
      VlkGame::D::Error("[IndexedList.Remove] index {0} is not in use", index);
      return T();
    }
    node.nextFree = std::exchange(list[0].nextFree, index);
    return std::exchange(node.obj, T());
  }
  T Replace(int index, T obj) { return InRange(index) ? std::exchange(list[size_t(index)].obj, std::move(obj)) : T(); }
  void Clear() {
    list.clear();
    list.resize(2);
  }

 private:
  static constexpr int kUsed = -1;
  struct LinearListNode {
    int nextFree = 0;  // slot 0 begins the chain, and 0 ends it
    T obj{};
  };
  bool InRange(int index) const { return index > 0 && index < Count(); }

  std::vector<LinearListNode> list;
};

}  // namespace Velkin::BigSceneFx
