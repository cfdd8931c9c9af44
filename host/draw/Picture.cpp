#include "host/draw/Picture.h"

#include <png.h>

#include <cstring>

#include "host/base/Files.h"
#include "host/libraries/Stb.h"

namespace host {
namespace {

// stb reads PNG too, yet takes more than twice as long, and a player waits for the pictures of his map.
class PngReader {
 public:
  explicit PngReader(std::span<const uint8_t> file) : left_(file) {
    png_set_read_fn(png_, this, &Take);
    png_set_user_limits(png_, STBI_MAX_DIMENSIONS, STBI_MAX_DIMENSIONS);
    png_set_crc_action(png_, PNG_CRC_QUIET_USE, PNG_CRC_QUIET_USE);
  }
  ~PngReader() { png_destroy_read_struct(&png_, &info_, nullptr); }

  // It may end by a jump, which runs no destructor: nothing in here may need one.
  bool Read(Picture& picture) {
    if (setjmp(png_jmpbuf(png_))) return false;
    png_read_info(png_, info_);
    // Whatever the file holds, four bytes a pixel.
    png_set_expand(png_);
    png_set_strip_16(png_);
    png_set_gray_to_rgb(png_);
    png_set_add_alpha(png_, 255, PNG_FILLER_AFTER);
    picture = Picture(int(png_get_image_width(png_, info_)), int(png_get_image_height(png_, info_)));
    for (int passes = png_set_interlace_handling(png_); passes > 0; --passes)
      for (int y = picture.height - 1; y >= 0; --y) png_read_row(png_, &picture.At(0, y).r, nullptr);
    return true;
  }
  const char* Error() const { return error_; }

 private:
  static void Take(png_structp png, png_bytep to, size_t size) {
    auto& left = static_cast<PngReader*>(png_get_io_ptr(png))->left_;
    if (size > left.size()) png_error(png, "it is cut short");
    std::memcpy(to, left.data(), size);
    left = left.subspan(size);
  }
  static void Fail(png_structp png, const char* error) {
    auto* reader = static_cast<PngReader*>(png_get_error_ptr(png));
    std::snprintf(reader->error_, sizeof reader->error_, "%s", error);
    png_longjmp(png, 1);
  }

  std::span<const uint8_t> left_;
  char error_[100] = "";
  png_structp png_ = png_create_read_struct(PNG_LIBPNG_VER_STRING, this, &Fail, [](png_structp, const char*) {});
  png_infop info_ = png_create_info_struct(png_);
};

}  // namespace

std::optional<Picture> Picture::Decode(std::span<const uint8_t> data, std::string* error) {
  if (data.size() >= 8 && png_sig_cmp(data.data(), 0, 8) == 0) {
    PngReader reader(data);
    Picture picture;
    if (reader.Read(picture)) return picture;
    if (error) *error = reader.Error();
    return std::nullopt;
  }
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
