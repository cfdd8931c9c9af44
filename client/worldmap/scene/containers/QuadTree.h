#pragma once
// Finds what lies in a rectangle or a circle of the ground. A static tree is built whole at first; a dynamic one splits a node
// when it is full. Neither ever merges nodes. Rectangles hold their lower edges and not their upper ones. One thread at a time.
#include <functional>
#include <stdexcept>
#include <unordered_map>

#include "worldmap/scene/containers/QuadTreeNode.h"

namespace Velkin::BigSceneFx {

template <class T>
class QuadTree {
 public:
  using Data = QuadTreeData<T>;
  using Node = QuadTreeNode<T>;
  using List = std::vector<Data*>;

  explicit QuadTree(const host::Rect& range, const QuadTreeConfig& config = QuadTreeConfig::Default)
      : _treeCfg(config), _root(range, nullptr, _treeCfg) {
    _objectMap.reserve(size_t(std::max(config.InitObjectsCount, 0)));
  }

  int ObjectCount() const { return int(_objectMap.size()); }
  int NodeCount() const { return _root.NodeCount(); }
  int Depth() const { return _root.Depth(); }

  // Throws std::invalid_argument for what is there already. What lies outside the range is counted but never found.
  void Add(const T& data, Vec2 point, Vec2 radius = Vec2(0)) { _root.Insert(RegisterDataMap(data, {data, point, radius}), true); }
  // Keeps the record without placing it.
  Data* RegisterDataMap(const T& data, Data record) {
    auto [entry, added] = _objectMap.try_emplace(data, std::move(record));
    if (!added) throw std::invalid_argument("[QuadTree.Add] it is in the tree already");
    return &entry->second;
  }
  bool Remove(const T& data) {
    auto entry = _objectMap.find(data);
    if (entry == _objectMap.end()) return false;
    if (Node* owner = entry->second.Owner) owner->Remove(&entry->second);
    _objectMap.erase(entry);
    return true;
  }
  // It gets a new record, with its old radius.
  bool TryUpdateObjectPosition(T data, Vec2 pos) {
    const Data* record = GetObject(data);
    if (!record) return false;
    if (Vec2 way = pos - record->Point; glm::dot(way, way) < 9.9999994e-11f) return true;
    Vec2 radius = record->Radius;
    Remove(data);
    Add(data, pos, radius);
    return true;
  }
  // The tree is one leaf afterwards, also a static one. `disposeFunc` may take the thing out itself.
  void Clear(const std::function<void(const T&)>& disposeFunc = nullptr) {
    std::vector<T> things;
    for (auto& [data, record] : _objectMap) {
      record.Owner = nullptr;
      if (disposeFunc) things.push_back(data);
    }
    _root.Clear();
    for (const T& data : things)
      if (Contains(data)) disposeFunc(data);
    _root.Clear();
    _objectMap.clear();
  }

  bool Contains(const T& data) const { return _objectMap.contains(data); }
  Data* GetObject(const T& data) {
    auto entry = _objectMap.find(data);
    return entry == _objectMap.end() ? nullptr : &entry->second;
  }
  Node* GetLeafNodeAtPosition(Vec2 point) { return _root.GetLeafNodeAtPosition(point); }
  // The next search overwrites the list.
  const List& GetObjects(const host::Rect& range) { return Search(range); }
  const List& GetObjects(const CircleRange& range) { return Search(range); }
  void Visit(const std::function<void(Node&)>& visitFunc) { _root.Visit(visitFunc); }

 private:
  template <class Range>
  const List& Search(const Range& range) {
    _resultList.clear();
    _root.GetObjects(range, _resultList);
    return _resultList;
  }

  QuadTreeConfig _treeCfg;
  Node _root;
  std::unordered_map<T, Data> _objectMap;
  List _resultList;
};

}  // namespace Velkin::BigSceneFx
