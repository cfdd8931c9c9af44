/*
 * Describes a rectangle of whole cells by one corner and a size, and walks, clamps and compares
 * such rectangles. Only those four numbers are stored; min and max are worked out from them at
 * each call, and the tests and the walk use these, so a negative size works there too.
 */
#pragma once
#include "puzzle/geometry/Vector2Int.h"

namespace Assets::AOTAssembly::Game::Link {

// Width and height may be negative; min and max are always in order. The max row and column lie outside.
struct RectInt {
  // Row by row, from the bottom.
  class PositionEnumerator {
   public:
    PositionEnumerator(Vector2Int min, Vector2Int max) : _min(min), _max(max) { Reset(); }

    // One step left of the first position, so MoveNext has to be called before Current is read.
    void Reset() { _current = _min + Vector2Int::left; }
    Vector2Int Current() const { return _current; }
    // From (0, 0) to (2, 2) it gives (0, 0), (1, 0), (0, 1), (1, 1), then false from then on. With
    // no width the last line stops it before any row is entered.
    bool MoveNext() {
      if (_current.y >= _max.y) return false;
      _current = _current + Vector2Int::right;
      if (_current.x < _max.x) return true;
      _current.x = _min.x;
      return _min.x < _max.x && ++_current.y < _max.y;
    }
    // A copy that carries on from the current position; it doesn't start again.
    PositionEnumerator GetEnumerator() const { return *this; }
    void Dispose() {}

   private:
    Vector2Int _min, _max, _current;
  };

  int32_t x = 0, y = 0, width = 0, height = 0;

  RectInt() = default;
  RectInt(int32_t xMin, int32_t yMin, int32_t width, int32_t height) : x(xMin), y(yMin), width(width), height(height) {}
  RectInt(Vector2Int position, Vector2Int size) : RectInt(position.x, position.y, size.x, size.y) {}

  Vector2Int position() const { return {x, y}; }
  void position(Vector2Int value) {
    x = value.x;
    y = value.y;
  }
  Vector2Int size() const { return {width, height}; }
  void size(Vector2Int value) {
    width = value.x;
    height = value.y;
  }

  int32_t xMin() const { return min().x; }
  int32_t yMin() const { return min().y; }
  int32_t xMax() const { return max().x; }
  int32_t yMax() const { return max().y; }
  // With a negative size the stored corner isn't the min: x = 5 and width = -3 span 2 to 5.
  Vector2Int min() const { return Vector2Int::Min(position(), position() + size()); }
  Vector2Int max() const { return Vector2Int::Max(position(), position() + size()); }

  // Each leaves the opposite side where it is.
  void xMin(int32_t value) {
    // The width comes first, since xMax() is worked out from the old x.
    width = host::WrapSub(xMax(), value);
    x = value;
  }
  void yMin(int32_t value) {
    height = host::WrapSub(yMax(), value);
    y = value;
  }
  void xMax(int32_t value) { width = host::WrapSub(value, x); }
  void yMax(int32_t value) { height = host::WrapSub(value, y); }
  void min(Vector2Int value) {
    xMin(value.x);
    yMin(value.y);
  }
  void max(Vector2Int value) {
    xMax(value.x);
    yMax(value.y);
  }
  void SetMinMax(Vector2Int newMin, Vector2Int newMax) {
    // Min goes first because it moves x and y, from which max then measures the size.
    min(newMin);
    max(newMax);
  }

  void ClampToBounds(const RectInt& bounds) {
    // Moves the corner inside, then cuts the size to the room left from there. In bounds 0 to 10,
    // x = 8 with width 5 keeps a width of 2, but x = -3 with width 5 is shifted to 0 and keeps all
    // 5.
    position(Vector2Int::Max(Vector2Int::Min(bounds.max(), position()), bounds.min()));
    size(Vector2Int::Min(bounds.max() - position(), size()));
  }
  bool Contains(Vector2Int p) const { return xMin() <= p.x && p.x < xMax() && yMin() <= p.y && p.y < yMax(); }
  bool Overlaps(const RectInt& other) const {
    // Strict, so sides that only touch don't overlap: 0 to 2 and 2 to 4 share no cell.
    return other.xMin() < xMax() && other.xMax() > xMin() && other.yMin() < yMax() && other.yMax() > yMin();
  }
  // Compares the stored numbers, so the same area described from opposite corners is not equal.
  bool operator==(const RectInt&) const = default;
  bool Equals(const RectInt& other) const { return *this == other; }

  PositionEnumerator allPositionsWithin() const { return {min(), max()}; }
};

}  // namespace Assets::AOTAssembly::Game::Link
