#pragma once
#include <algorithm>
#include <utility>
#include <vector>

#include "host/objects/Object.h"

namespace host {

// What has become of each object and component of a tree that was copied.
class Copies {
 public:
  // None where it isn't part of the tree, or where its copy is gone already.
  template <class T>
  T* Of(const T* original) const {
    auto found = std::lower_bound(pairs_.begin(), pairs_.end(), original,
                                  [](const auto& pair, const Object* thing) { return pair.first < thing; });
    bool known = found != pairs_.end() && found->first == original && found->second->Alive();
    return known ? static_cast<T*>(found->second) : nullptr;
  }

 private:
  friend class GameObject;

  void Add(const Object* original, Object* copy) { pairs_.emplace_back(original, copy); }
  void Sort() { std::sort(pairs_.begin(), pairs_.end()); }  // once, when all are there

  std::vector<std::pair<const Object*, Object*>> pairs_;
};

}  // namespace host
