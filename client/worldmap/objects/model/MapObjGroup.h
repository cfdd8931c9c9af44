#pragma once
#include <stdexcept>
#include <vector>

#include "worldmap/scene/pools/IdMap.h"
#include "worldmap/scene/pools/IndexedList.h"

namespace SlgGame {

// Objects by id, and in slots that stay theirs: a walk from 0 to IndexedListCount bears additions and removals.
template <class T>
class MapObjGroup {
 public:
  explicit MapObjGroup(int initCapacity = 0) : _list(initCapacity) { _indexMap.reserve(size_t(initCapacity)); }

  T* operator[](int slot) const { return _list[slot]; }  // none for a free one
  int IndexedListCount() const { return _list.Count(); }
  int Count() const { return int(_indexMap.size()); }
  bool Exist(int64_t id) const { return _indexMap.contains(id); }
  T* Find(int64_t id) const {
    auto found = _indexMap.find(id);
    return found == _indexMap.end() ? nullptr : found->second.obj;
  }

  // Throws std::invalid_argument where the id is taken.
  void Add(int64_t id, T* obj) {
    auto [entry, isNew] = _indexMap.try_emplace(id);
    if (!isNew) throw std::invalid_argument("The group has an object " + std::to_string(id) + " already");
    entry.value() = {obj, _list.Add(obj)};
  }
  T* Remove(int64_t id) {
    auto found = _indexMap.find(id);
    if (found == _indexMap.end()) return nullptr;
    const int slot = found->second.slot;
    _indexMap.erase(found);
    return _list.Remove(slot);
  }
  void Clear() {
    _list.Clear();
    _indexMap.clear();
    _cloneList.clear();
  }

  // The same list each time, filled anew.
  std::vector<T*>& ToList() {
    _cloneList.clear();
    for (int slot = 0; slot < _list.Count(); ++slot)
      if (T* obj = _list[slot]) _cloneList.push_back(obj);
    return _cloneList;
  }

 private:
  struct Entry {
    T* obj = nullptr;
    int slot = 0;
  };
  Velkin::BigSceneFx::IndexedList<T*> _list;
  Velkin::BigSceneFx::IdMap<Entry> _indexMap;
  std::vector<T*> _cloneList;
};

}  // namespace SlgGame
