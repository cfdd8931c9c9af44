#pragma once
#include <vector>

#include "puzzle/geometry/Position.h"

namespace Assets::AOTAssembly::Game::Link {

// A value for each position of a board.
template <class T>
class Grid {
 public:
  Grid() = default;
  Grid(int32_t width, int32_t height) { Reset(width, height); }
  void Reset(int32_t width, int32_t height) {
    width_ = width;
    height_ = height;
    values_.assign(size_t(width) * size_t(height), T{});
  }

  int32_t Width() const { return width_; }
  int32_t Height() const { return height_; }
  bool Inside(Position p) const { return uint32_t(p.X()) < uint32_t(width_) && uint32_t(p.Y()) < uint32_t(height_); }

  // The position must be inside.
  T& operator[](Position p) { return values_[size_t(p.X() * height_ + p.Y())]; }
  const T& operator[](Position p) const { return values_[size_t(p.X() * height_ + p.Y())]; }
  // Outside there is nothing: 0, or none.
  T Get(Position p) const { return Inside(p) ? (*this)[p] : T{}; }

  // Column by column, each from the bottom.
  auto begin() const { return values_.begin(); }
  auto end() const { return values_.end(); }
  bool operator==(const Grid&) const = default;

 private:
  int32_t width_ = 0, height_ = 0;
  std::vector<T> values_;
};

}  // namespace Assets::AOTAssembly::Game::Link
