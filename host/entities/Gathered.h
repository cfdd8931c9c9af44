#pragma once
#include <algorithm>
#include <vector>

#include "host/entities/Jobs.h"

namespace host::entities {

// What a parallel walk hands to the main thread. It keeps its memory.
template <class T>
class Gathered {
 public:
  void Add(int chunkIndex, T item) { lanes_[Jobs::ThreadIndex()].items.emplace_back(chunkIndex, std::move(item)); }

  // In the order of the walk, and leaves it empty.
  template <class F>
  void Drain(F take) {
    // Each thread met its chunks in rising order, and had each to itself.
    while (true) {
      Lane* first = nullptr;
      for (Lane& lane : lanes_)
        if (lane.next < lane.items.size() && (!first || lane.Key() < first->Key())) first = &lane;
      if (!first) break;
      for (int key = first->Key(); first->next < first->items.size() && first->Key() == key;)
        take(first->items[first->next++].second);
    }
    for (Lane& lane : lanes_) {
      lane.items.clear();
      lane.next = 0;
    }
  }

 private:
  struct alignas(64) Lane {
    std::vector<std::pair<int, T>> items;
    size_t next = 0;
    int Key() const { return items[next].first; }
  } lanes_[Jobs::kMaxThreads];
};

}  // namespace host::entities
