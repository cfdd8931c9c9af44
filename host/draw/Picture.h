#pragma once
// Pixels in memory. Needs no graphics processor, so any thread may decode one and the main thread makes the texture.
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "host/base/Math.h"

namespace host {

struct Picture {
  int width = 0, height = 0;
  std::vector<Color32> pixels;  // row by row, the lowest row first

  Picture() = default;
  Picture(int width, int height, Color32 fill = {0, 0, 0, 0})
      : width(width), height(height), pixels(size_t(width) * size_t(height), fill) {}
  Color32& At(int x, int y) { return pixels[size_t(y) * size_t(width) + size_t(x)]; }
  Color32 At(int x, int y) const { return pixels[size_t(y) * size_t(width) + size_t(x)]; }

  // PNG or JPG, the largest photos at half their size. None where the data is broken or too large, with the reason in `error`.
  static std::optional<Picture> Decode(std::span<const uint8_t> data, std::string* error = nullptr);
  std::vector<uint8_t> Png() const;
  // Written aside first: a file that was there stays whole until the new one is. False where it can't be written.
  bool SavePng(const std::string& path) const;
};

}  // namespace host
