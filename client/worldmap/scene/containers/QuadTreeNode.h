/*
 * Sorts records into a tree of rectangles, so that a search by rectangle or circle can leave out
 * whole areas. Insert sends a record down from a node, or up when its point lies outside, until
 * Add puts it in one node's list and writes that node and the place into the record, where Remove
 * looks them up. A full leaf of a dynamic tree splits in four and hands its records on. The lists
 * hold bare pointers, so a record must stay at its address while it is in one.
 */
#pragma once
#include <algorithm>
#include <forward_list>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "util/math/EngineExtends.h"
#include "worldmap/scene/geometry/Ranges.h"

namespace Velkin::BigSceneFx {

struct QuadTreeConfig {
  static const QuadTreeConfig Default;

  bool IsDynamic = true;
  int MaxObjectsPerNode = 32;
  float MinmumQuad = 4;  // a node of less area than this isn't split
  int InitObjectsCount = 128;
  float MaxDataRadius = std::numeric_limits<float>::max();
  float CircleRadiusExtend = 0;  // how far data may reach beyond their node, for searches by circle
  // The root counts as 0. With 2, a dynamic tree passes a record through the root and its
  // children, splitting them on the way, and keeps it at a grandchild; a node too small to split
  // keeps it earlier.
  int MinmumAddDataDepthToRoot = 0;
};
// The type is still incomplete between its own braces, so the constant is only declared there and
// gets its value here.
inline constexpr QuadTreeConfig QuadTreeConfig::Default;

template <class T>
class QuadTreeNode;

template <class T>
struct QuadTreeData {
  T Data{};
  Vec2 Point{0}, Radius{0};  // half its width and height
  QuadTreeNode<T>* Owner = nullptr;
  // As a size_t, -1 is the largest value, so Remove turns such a record away.
  int Index = -1;  // in its owner's list
  int Flag = 0;    // the user's

  // Searches by circle treat the record as a circle of this radius: half sizes of 3 and 1 count as
  // 3.
  float MaxRadius() const { return std::max(Radius.x, Radius.y); }
  host::Rect AsRect() const { return {Point.x - Radius.x, Point.y - Radius.y, 2 * Radius.x, 2 * Radius.y}; }
  void OnFree() {
    Index = -1;
    Flag = 0;
  }
};

// Has four children or none; "bottom" is the lower y. Its settings outlive it.
template <class T>
class QuadTreeNode {
 public:
  using Data = QuadTreeData<T>;
  using List = std::vector<Data*>;

  QuadTreeNode(const host::Rect& rect, QuadTreeNode* parent, const QuadTreeConfig& config)
      : _rect(rect), _parent(parent), _treeCfg(config) {
    // A static tree is split by its constructors, each child doing the same in turn. With a
    // MinmumQuad of 4, a root of 16 by 16 goes through areas of 256, 64, 16 and 4 to leaves of 1.
    if (!config.IsDynamic) Subdivide(true);
  }
  QuadTreeNode(float x, float y, float width, float height, QuadTreeNode* parent, const QuadTreeConfig& config)
      : QuadTreeNode({x, y, width, height}, parent, config) {}
  QuadTreeNode(const QuadTreeNode&) = delete;

  const host::Rect& QuadRect() const { return _rect; }
  const std::optional<List>& DataList() const { return _objects; }
  // Doesn't touch Owner or Index of the records, so these must already match the new list.
  void DataList(std::optional<List> list) { _objects = std::move(list); }
  QuadTreeNode* Parent() const { return _parent; }
  void Parent(QuadTreeNode* parent) { _parent = parent; }
  QuadTreeNode* ChildTl() const { return children_[0].get(); }
  QuadTreeNode* ChildTr() const { return children_[1].get(); }
  QuadTreeNode* ChildBl() const { return children_[2].get(); }
  QuadTreeNode* ChildBr() const { return children_[3].get(); }
  // In the order above.
  std::span<const std::unique_ptr<QuadTreeNode>> GetChildren() const { return std::span(children_).first(IsLeaf() ? 0 : 4); }

  // All three with what lies below it.
  int ObjectCount() const {
    int count = int(Own().size());
    for (auto& child : GetChildren()) count += child->ObjectCount();
    return count;
  }
  int NodeCount() const {  // not itself
    int count = 0;
    for (auto& child : GetChildren()) count += 1 + child->NodeCount();
    return count;
  }
  int Depth() const {
    int depth = 0;
    for (auto& child : GetChildren()) depth = std::max(depth, 1 + child->Depth());
    return depth;
  }
  int OffsetToRoot() const { return _parent ? _parent->OffsetToRoot() + 1 : 0; }
  // A node that has split is never empty by this test, even when nothing lies below it.
  bool IsEmpty() const { return IsLeaf() && Own().empty(); }
  bool ContainObject(const Data* record) const { return _rect.Contains(record->Point); }

  void InitObjSize(int reserveSize) { (_objects ? *_objects : _objects.emplace()).reserve(size_t(std::max(reserveSize, 0))); }
  // Into its own list, wherever they lie. Records that it makes itself last as long as it does.
  void Add(Data* record) {
    if (!_objects) InitObjSize(_treeCfg.MaxObjectsPerNode);
    record->Index = int(_objects->size());
    record->Owner = this;
    _objects->push_back(record);
  }
  void Add(const T& data, Vec2 point) { Add(&made_.emplace_front(Data{data, point})); }
  void Add(std::span<const T> data, std::span<const Vec2> points) {
    for (size_t i = 0; i < std::min(data.size(), points.size()); ++i) Add(data[i], points[i]);
  }
  // The last one takes its place.
  bool Remove(Data* record) {
    // Taking b out of [a, b, c, d] gives [a, d, c], with d's Index now 1, so the order isn't kept.
    // The removed record keeps its old Owner and Index, but a second call finds another record or
    // the list's end there and answers false.
    if (size_t(record->Index) >= Own().size() || Own()[size_t(record->Index)] != record) return false;
    ((*_objects)[size_t(record->Index)] = _objects->back())->Index = record->Index;
    _objects->pop_back();
    return true;
  }

  // A record outside this node climbs until an ancestor contains it; past the root it is dropped
  // and its Owner stays as it was.
  void Insert(Data* record, bool canSubdivided) {
    if (!ContainObject(record)) return _parent ? _parent->Insert(record, canSubdivided) : void();
    if (_treeCfg.IsDynamic) {
      // A split node has no list at first and so has room for one record. With a limit of 32, the
      // 33rd record splits the root, the 34th stays in the root, and the 35th goes down because
      // the root now has a list.
      bool hasRoom = !_objects || (IsLeaf() && int(_objects->size()) < _treeCfg.MaxObjectsPerNode);
      if (hasRoom && (_treeCfg.MinmumAddDataDepthToRoot <= 0 || OffsetToRoot() >= _treeCfg.MinmumAddDataDepthToRoot))
        return Add(record);
      if (IsLeaf() && canSubdivided) Subdivide(true);
    }
    // Where no split was possible there are no children, and the record lands in this node after
    // all, beyond the limit if need be. That ends the descent for many records at one point.
    PassDown(record, canSubdivided);
  }
  QuadTreeNode* GetDestinationTreeNode(const Data* record) {
    for (auto& child : GetChildren())
      if (child->ContainObject(record)) return child.get();
    return this;
  }
  void Subdivide(bool recursive) {
    float area = _rect.width * _rect.height;
    // The last two tests stop endless splitting when MinmumQuad is zero or less, or when the area
    // is infinite. NaN fails the first.
    if (area >= _treeCfg.MinmumQuad && area > 0 && std::isfinite(area)) Subdived(_rect.Center(), recursive);
  }
  // At any point. Only for a leaf.
  void Subdived(Vec2 p, bool recursive) {
    if (!IsLeaf()) return;
    const host::Rect& r = _rect;
    // Top left, top right, bottom left, bottom right. Splitting (0, 0, 8, 8) at (4, 4) gives (0,
    // 4, 4, 4), (4, 4, 4, 4), (0, 0, 4, 4) and (4, 0, 4, 4).
    const host::Rect parts[] = {{r.x, p.y, p.x - r.x, r.yMax() - p.y},
                                {p.x, p.y, r.xMax() - p.x, r.yMax() - p.y},
                                {r.x, r.y, p.x - r.x, p.y - r.y},
                                {p.x, r.y, r.xMax() - p.x, p.y - r.y}};
    for (size_t i = 0; i < 4; ++i) children_[i] = std::make_unique<QuadTreeNode>(parts[i], this, _treeCfg);
    // The list is moved out before the loop, since PassDown may start a new one in this same node
    // for a record that no child contains.
    if (std::optional<List> held = std::exchange(_objects, std::nullopt))
      for (Data* record : *held) PassDown(record, recursive);
  }
  void ClearChildren() { children_ = {}; }
  // Records made elsewhere keep an Owner that may be gone now, so their holder has to reset it, as
  // QuadTree does before it calls this.
  void Clear() {
    ClearChildren();
    _objects.reset();
    made_.clear();
  }

  QuadTreeNode* GetLeafNodeAtPosition(Vec2 point) {
    if (!_rect.Contains(point)) return nullptr;
    if (IsLeaf()) return this;
    for (QuadTreeNode* child : {ChildBl(), ChildBr(), ChildTl(), ChildTr()})
      if (QuadTreeNode* leaf = child->GetLeafNodeAtPosition(point)) return leaf;
    return nullptr;
  }
  // These three append.
  void GetAllObjects(List& result) const {
    result.insert(result.end(), Own().begin(), Own().end());
    for (auto& child : GetChildren()) child->GetAllObjects(result);
  }
  void GetObjects(const host::Rect& range, List& result) const {
    // A node wholly within the range gives all its records untested; otherwise each is tested by
    // its own extent.
    if (EngineExtends::Contains(range, _rect)) return GetAllObjects(result);
    if (!Overlap(range, _rect)) return;
    for (Data* record : Own())
      if (Overlap(range, record->AsRect())) result.push_back(record);
    for (auto& child : GetChildren()) child->GetObjects(range, result);
  }
  void GetObjects(const CircleRange& range, List& result) const {
    CircleRange bounds = CircleRange::FromRect(_rect);
    // The wider circle counts for both tests below: a node is passed over later, but also taken
    // whole less often.
    bounds.radius += _treeCfg.CircleRadiusExtend;
    if (range.Contains(bounds)) return GetAllObjects(result);
    if (!range.Overlaps(bounds)) return;
    for (Data* record : Own())
      if (range.Overlaps(record->Point, record->MaxRadius())) result.push_back(record);
    for (auto& child : GetChildren()) child->GetObjects(range, result);
  }
  // Itself, then its children.
  void Visit(const std::function<void(QuadTreeNode&)>& visitFunc) {
    // The children are read after this call, so the function may split or clear the node it is
    // given, but must not destroy it or an ancestor's children.
    visitFunc(*this);
    for (auto& child : GetChildren()) child->Visit(visitFunc);
  }

 private:
  static bool Overlap(const host::Rect& a, const host::Rect& b) {
    // Rectangles that merely touch don't overlap: for 0 to 4 and 4 to 8, 4 > 4 is false.
    return a.xMax() > b.x && b.xMax() > a.x && a.yMax() > b.y && b.yMax() > a.y;
  }
  bool IsLeaf() const { return !children_[0]; }
  std::span<Data* const> Own() const { return _objects ? std::span<Data* const>(*_objects) : std::span<Data* const>(); }
  void PassDown(Data* record, bool canSubdivided) {
    QuadTreeNode* below = GetDestinationTreeNode(record);
    if (below == this) Add(record);
    else below->Insert(record, canSubdivided);
  }

  host::Rect _rect;
  std::optional<List> _objects;  // a node that has split takes one more record while it has no list
  QuadTreeNode* _parent;
  std::array<std::unique_ptr<QuadTreeNode>, 4> children_;
  const QuadTreeConfig& _treeCfg;
  // A forward_list never moves its elements, so pointers to earlier records hold while more are
  // made.
  std::forward_list<Data> made_;
};

}  // namespace Velkin::BigSceneFx
