#pragma once
#include <algorithm>
#include <vector>

#include "engine/core/D.h"
#include "host/base/Type.h"
#include "worldmap/scene/Const.h"

namespace Velkin::BigSceneFx {

// What an item of a grid knows of itself.
template <class T>
class IUniformCellStorageable {
 public:
  virtual bool Inside(const host::Rect& rect) const = 0;
  // Takes itself out of its cell's list; false where it isn't in it.
  virtual bool FastRemove(std::vector<T*>& list) = 0;
  virtual Vec2 GetPosition() const = 0;  // x and z

 protected:
  ~IUniformCellStorageable() = default;
};

struct RectInt {
  int x = 0, y = 0, width = 0, height = 0;
};

// A square grid over the ground whose cells list the items in them. It doesn't own these, nor notice when they move. Only a
// cell's flat index is checked: a column beyond the edge is one of the neighbouring row. One thread at a time.
template <class T>
class UniformCell {
 public:
  using List = std::vector<T*>;
  using Comparison = std::function<bool(const T*, const T*)>;  // whether the first comes first

  UniformCell() = default;
  UniformCell(const RectInt& range, int cellWidth, int initCapacity) { Create(range, cellWidth, initCapacity); }
  // As many rows as the width has whole cells.
  void Create(const RectInt& range, int cellWidth, int initCapacity) {
    if (cellWidth < 1) throw std::invalid_argument("[UniformCell.Create] cells need a width");
    _range = range;
    _cellWidthInv = 1 / float(cellWidth);
    _widthCellCount = std::max(range.width / cellWidth, 0);
    _totalDataCount = 0;
    _cells.assign(size_t(_widthCellCount * _widthCellCount), {});
    for (List& cell : _cells) cell.reserve(size_t(std::max(initCapacity, 0)));
  }

  int Count() const { return _totalDataCount; }
  void Clear() {
    for (List& cell : _cells) cell.clear();
    _totalDataCount = 0;
  }

  // These four log a place that has no cell. Add answers the cell's index, or -1.
  int Add(float xPos, float zPos, T* item) {
    List* cell = CellAt(xPos, zPos, "Add");
    if (!cell) return -1;
    cell->push_back(item);
    ++_totalDataCount;
    return int(cell - _cells.data());
  }
  bool Remove(float xPos, float zPos, T* item) { return RemoveFrom(CellAt(xPos, zPos, "Remove"), item); }
  bool Remove(int cellIndex, T* item) {
    if (!IsCell(cellIndex))
      return VlkGame::D::Error("[UniformCell<{0}>.Remove] invalid cellIndex={1}", host::FullName(typeid(T)), cellIndex), false;
    return RemoveFrom(&_cells[size_t(cellIndex)], item);
  }
  List* GetAtPosition(float xPos, float zPos) { return CellAt(xPos, zPos, "GetAtPosition"); }

  // Both append the items that say they are inside: of the cells that the rectangle covers, or of one.
  void Search(const host::Rect& rect, List& result) const {
    if (_cells.empty()) return;
    int64_t firstColumn = Column(rect.x), lastColumn = Column(rect.xMax()), cells = std::ssize(_cells), next = 0;
    if (lastColumn < firstColumn) return;
    // Rows that end before the first cell are passed over, and so is what the row before has wrapped into.
    for (int64_t row = std::max(Row(rect.y), -lastColumn / _widthCellCount), lastRow = Row(rect.yMax());
         row <= lastRow && next < cells; ++row)
      for (next = std::max(next, firstColumn + _widthCellCount * row); next < cells && next <= lastColumn + _widthCellCount * row;
           ++next)
        Collect(next, rect, result);
  }
  void Search(const host::Rect& rect, int cellX, int cellY, List& result) const {
    Collect(cellX + _widthCellCount * cellY, rect, result);
  }

  // The nearest of the first that a search outwards from the position's cell meets, in eight directions only.
  T* SearchMin(const host::Rect& rect, Vec2 pos) const {
    int64_t width = std::max(Row(rect.yMax()) - Row(rect.y), Column(rect.xMax()) - Column(rect.x));
    List found;
    auto nearer = [&](const T* a, const T* b) {
      return glm::distance(a->GetPosition(), pos) < glm::distance(b->GetPosition(), pos);
    };
    return SearchDirection(rect, Column(pos.x), Row(pos.y), 1, width, found, nearer) ? found[0] : nullptr;
  }
  // The cell itself and the eight that are `dir` cells away; while these have nothing, further out, up to `width`.
  bool SearchDirection(const host::Rect& rect, int64_t cellX, int64_t cellY, int64_t dir, int64_t width, List& list,
                       const Comparison& comparison) const {
    constexpr Int2 direction[] = {{0, 0}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, -1}};
    int64_t center = cellX + _widthCellCount * cellY;
    width = std::min(width, std::abs(center) + std::ssize(_cells));
    list.clear();
    do {
      for (Int2 way : direction) Collect(center + dir * (way.x + _widthCellCount * way.y), rect, list);
    } while (list.empty() && ++dir <= width);
    std::ranges::sort(list, comparison);
    return !list.empty();
  }

 private:
  // Towards zero; what no int holds is the least one.
  int64_t Cells(float distance) const {
    float cells = distance * _cellWidthInv;
    return std::abs(cells) < 2147483648.0f ? int32_t(cells) : std::numeric_limits<int32_t>::min();
  }
  int64_t Column(float x) const { return Cells(x - float(_range.x)); }
  int64_t Row(float z) const { return Cells(z - float(_range.y)); }
  bool IsCell(int64_t index) const { return uint64_t(index) < _cells.size(); }

  List* CellAt(float xPos, float zPos, const char* operation) {
    int64_t index = Column(xPos) + _widthCellCount * Row(zPos);
    if (IsCell(index)) return &_cells[size_t(index)];
    VlkGame::D::Error("[UniformCell<{0}>.{1}] invalid cellIndex={2}, xPos={3}, zPos={4}", host::FullName(typeid(T)), operation,
                      index, xPos, zPos);
    return nullptr;
  }
  bool RemoveFrom(List* cell, T* item) {
    if (!cell || !item->FastRemove(*cell)) return false;
    --_totalDataCount;
    return true;
  }
  void Collect(int64_t index, const host::Rect& rect, List& result) const {
    if (!IsCell(index)) return;
    for (T* item : _cells[size_t(index)])
      if (item->Inside(rect)) result.push_back(item);
  }

  RectInt _range;
  std::vector<List> _cells;  // row by row
  int64_t _widthCellCount = 0;
  float _cellWidthInv = 0;
  int _totalDataCount = 0;
};

}  // namespace Velkin::BigSceneFx
