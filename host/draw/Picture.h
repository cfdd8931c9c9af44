#pragma once
// Pixels in memory. Needs no graphics processor, so any thread may decode one and the main thread makes the texture.
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "host/base/Math.h"

namespace host {

struct Picture {
  int width = 0, height = 0;
  std::vector<Color32> pixels;  // row by row, the lowest row first
  // Whoever lends out memory for pictures gets it back when nobody holds this: a texture that is made of the picture does, too.
  std::shared_ptr<void> loan;

  Picture() = default;
  Picture(int width, int height, Color32 fill = {0, 0, 0, 0})
      : width(width), height(height), pixels(size_t(width) * size_t(height), fill) {}
  Color32& At(int x, int y) { return pixels[size_t(y) * size_t(width) + size_t(x)]; }
  Color32 At(int x, int y) const { return pixels[size_t(y) * size_t(width) + size_t(x)]; }

  // PNG or JPG. One of more pixels than `most` becomes smaller by a whole number while it is read, but for PNG files that are
  // interlaced. None where the data is broken or too large, with the reason in `error`.
  static std::optional<Picture> Decode(std::span<const uint8_t> data, std::string* error = nullptr, int64_t most = kMostPixels);
  static constexpr int64_t kMostPixels = 1 << 26;
  std::vector<uint8_t> Png() const;
  // Written aside first: a file that was there stays whole until the new one is. False where it can't be written.
  bool SavePng(const std::string& path) const;
};

}  // namespace host
