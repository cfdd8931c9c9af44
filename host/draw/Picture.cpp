#include "host/draw/Picture.h"

#include <cstring>

#include "host/base/Files.h"
#include "host/libraries/Stb.h"

namespace host {

std::optional<Picture> Picture::Decode(std::span<const uint8_t> data, std::string* error) {
  int width = 0, height = 0, channels = 0;
  stbi_uc* decoded = data.size() > size_t(INT32_MAX)
                         ? nullptr
                         : stbi_load_from_memory(data.data(), int(data.size()), &width, &height, &channels, 4);
  if (!decoded) {
    const char* reason = data.empty() ? "no data" : stbi_failure_reason();
    if (error) *error = reason && *reason ? reason : "damaged";  // the decoder doesn't always say
    return std::nullopt;
  }
  Picture picture(width, height);
  size_t row = size_t(width) * 4;
  for (int y = 0; y < height; ++y) std::memcpy(&picture.At(0, height - 1 - y), decoded + size_t(y) * row, row);
  stbi_image_free(decoded);
  return picture;
}

std::vector<uint8_t> Picture::Png() const {
  std::vector<uint8_t> file;
  auto append = [](void* to, void* data, int size) {
    auto* bytes = static_cast<uint8_t*>(data);
    static_cast<std::vector<uint8_t>*>(to)->insert(static_cast<std::vector<uint8_t>*>(to)->end(), bytes, bytes + size);
  };
  if (pixels.empty()) return file;
  // A negative stride writes the rows from the last to the first.
  stbi_write_png_to_func(append, &file, width, height, 4, &pixels[size_t(height - 1) * size_t(width)], -width * 4);
  return file;
}

bool Picture::SavePng(const std::string& path) const {
  std::vector<uint8_t> data = Png();
  if (data.empty()) return false;
  try {
    WriteFile(path, {reinterpret_cast<const char*>(data.data()), data.size()});
    return true;
  } catch (const std::exception&) {
    return false;
  }
}

}  // namespace host
