#include "host/draw/Picture.h"

#include <jpeglib.h>
#include <png.h>

#include <csetjmp>
#include <cstring>

#include "host/base/Files.h"
#include "host/libraries/Stb.h"

namespace host {
namespace {

// Pictures come from other players, too: what a file says of its size is checked before memory is taken for it.
constexpr int64_t kMostSide = 16384;
constexpr char kMissing[] = "it is too short for its size";

const char* WrongSize(int64_t width, int64_t height) {
  if (width < 1 || height < 1) return "it is empty";
  if (width > kMostSide || height > kMostSide || width * height > Picture::kMostPixels) return "it is too large";
  return nullptr;
}

// Takes a picture row by row from the top. Where it has to become smaller, each pixel is the mean of a square of them.
class Rows {
 public:
  void Begin(Picture& picture, int width, int height, int64_t most) {
    while (int64_t(Part(width)) * Part(height) > most) ++square_;
    picture = Picture(Part(width), Part(height));
    picture_ = &picture;
    left_ = height;
    if (square_ == 1) return;
    row_.resize(size_t(width));
    sums_.resize(size_t(picture.width));
  }
  bool Shrinks() const { return square_ > 1; }
  // Where the next row goes, four bytes a pixel.
  uint8_t* Next() { return Shrinks() ? &row_[0].r : &picture_->At(0, left_ - 1).r; }
  void Take() {
    --left_;
    if (!Shrinks()) return;
    for (size_t x = 0; x < row_.size(); ++x) sums_[x / size_t(square_)] += glm::uvec4(row_[x].r, row_[x].g, row_[x].b, row_[x].a);
    if (++summed_ < square_ && left_ > 0) return;
    Color32* to = &picture_->At(0, Part(left_));
    for (size_t x = 0; x < sums_.size(); ++x) {
      const size_t across = std::min(size_t(square_), row_.size() - x * size_t(square_));
      const glm::uvec4 mean = sums_[x] / uint32_t(across * size_t(summed_));
      to[x] = {uint8_t(mean.r), uint8_t(mean.g), uint8_t(mean.b), uint8_t(mean.a)};
      sums_[x] = {};
    }
    summed_ = 0;
  }

 private:
  int Part(int side) const { return (side + square_ - 1) / square_; }

  Picture* picture_ = nullptr;
  int square_ = 1, summed_ = 0, left_ = 0;  // rows
  std::vector<Color32> row_;
  std::vector<glm::uvec4> sums_;
};

// Both readers may end by a jump, which runs no destructor: nothing in their Read may need one.
class PngReader {
 public:
  explicit PngReader(std::span<const uint8_t> file) : left_(file) {
    png_set_read_fn(png_, this, &Take);
    png_set_crc_action(png_, PNG_CRC_QUIET_USE, PNG_CRC_QUIET_USE);
    // Texts, profiles and the like may be packed as tightly as pixels, and nobody wants them.
    png_set_keep_unknown_chunks(png_, PNG_HANDLE_CHUNK_NEVER, nullptr, -1);
  }
  ~PngReader() { png_destroy_read_struct(&png_, &info_, nullptr); }

  bool Read(Picture& picture, int64_t most) {
    if (setjmp(png_jmpbuf(png_))) return false;
    const size_t size = left_.size();
    png_read_info(png_, info_);
    const size_t width = png_get_image_width(png_, info_), height = png_get_image_height(png_, info_);
    if (const char* wrong = WrongSize(int64_t(width), int64_t(height))) png_error(png_, wrong);
    constexpr size_t kTightest = 1032;  // bytes that one byte of a packed file can stand for
    if (png_get_rowbytes(png_, info_) * height / kTightest > size) png_error(png_, kMissing);
    // Whatever the file holds, four bytes a pixel.
    png_set_expand(png_);
    png_set_strip_16(png_);
    png_set_gray_to_rgb(png_);
    png_set_add_alpha(png_, 255, PNG_FILLER_AFTER);
    rows_.Begin(picture, int(width), int(height), most);
    const int passes = png_set_interlace_handling(png_);
    if (passes > 1 && rows_.Shrinks()) png_error(png_, "it is too large");  // each pass needs all of the one before
    for (int pass = 1; pass < passes; ++pass)
      for (int y = picture.height - 1; y >= 0; --y) png_read_row(png_, &picture.At(0, y).r, nullptr);
    for (size_t y = 0; y < height; ++y, rows_.Take()) png_read_row(png_, rows_.Next(), nullptr);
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
  Rows rows_;
  char error_[100] = "";
  png_structp png_ = png_create_read_struct(PNG_LIBPNG_VER_STRING, this, &Fail, [](png_structp, const char*) {});
  png_infop info_ = png_create_info_struct(png_);
};

class JpegReader {
 public:
  explicit JpegReader(std::span<const uint8_t> file) : file_(file) {
    jpeg_.err = jpeg_std_error(&errors_);
    jpeg_.client_data = this;
    errors_.emit_message = [](j_common_ptr, int) {};
    errors_.error_exit = [](j_common_ptr jpeg) {
      char error[JMSG_LENGTH_MAX];
      jpeg->err->format_message(jpeg, error);
      Fail(jpeg, error);
    };
    jpeg_create_decompress(&jpeg_);
    jpeg_.progress = &progress_;
    progress_.progress_monitor = [](j_common_ptr jpeg) {
      if (reinterpret_cast<j_decompress_ptr>(jpeg)->input_scan_number > kMostScans) Fail(jpeg, "it has too many scans");
    };
  }
  ~JpegReader() { jpeg_destroy_decompress(&jpeg_); }

  bool Read(Picture& picture, int64_t most) {
    if (setjmp(failed_)) return false;
    jpeg_mem_src(&jpeg_, file_.data(), file_.size());
    jpeg_read_header(&jpeg_, true);
    // The largest photos that phones take come at half their size.
    const int64_t pixels = int64_t(jpeg_.image_width) * jpeg_.image_height, side = std::max(jpeg_.image_width, jpeg_.image_height);
    for (int64_t part = 1; part < 8 && (pixels / part / part > most || side / part > kMostSide);)
      jpeg_.scale_denom = unsigned(part *= 2);
    jpeg_.mem->max_memory_to_use = kMostMemory;
    jpeg_calc_output_dimensions(&jpeg_);
    const int64_t width = jpeg_.output_width, height = jpeg_.output_height;
    if (const char* wrong = WrongSize(width, height)) Fail(wrong);
    if (jpeg_.arith_code) Fail("it is of a kind that isn't in use");
    constexpr size_t kTightest = 1024;  // pixels that one byte can stand for
    if (size_t(pixels) / kTightest > file_.size()) Fail(kMissing);
    const bool inks = jpeg_.num_components == 4;
    jpeg_.out_color_space = inks ? JCS_CMYK : JCS_EXT_RGBA;
    rows_.Begin(picture, int(width), int(height), most);
    jpeg_start_decompress(&jpeg_);
    for (; jpeg_.output_scanline < jpeg_.output_height; rows_.Take()) {
      JSAMPROW row = rows_.Next();
      jpeg_read_scanlines(&jpeg_, &row, 1);
    }
    if (inks) Mix(picture);
    return true;
  }
  const char* Error() const { return error_; }

 private:
  // Each scan goes over the whole picture, however little it says. Usual files have ten.
  static constexpr int kMostScans = 100;
  static constexpr long kMostMemory = 128 << 20;  // for what is held between scans: 40 million pixels of a usual file

  static void Fail(j_common_ptr jpeg, const char* error) {
    auto* reader = static_cast<JpegReader*>(jpeg->client_data);
    std::snprintf(reader->error_, sizeof reader->error_, "%s", error);
    std::longjmp(reader->failed_, 1);
  }
  void Fail(const char* error) { Fail(reinterpret_cast<j_common_ptr>(&jpeg_), error); }

  // Files for printers say how much light each ink lets through, the black one in the place of alpha.
  static void Mix(Picture& picture) {
    for (Color32& pixel : picture.pixels) {
      const int black = pixel.a;
      pixel = {uint8_t(pixel.r * black / 255), uint8_t(pixel.g * black / 255), uint8_t(pixel.b * black / 255), 255};
    }
  }

  std::span<const uint8_t> file_;
  Rows rows_;
  char error_[JMSG_LENGTH_MAX] = "";
  std::jmp_buf failed_;
  jpeg_error_mgr errors_;
  jpeg_progress_mgr progress_{};
  jpeg_decompress_struct jpeg_{};
};

template <class Reader>
std::optional<Picture> Read(std::span<const uint8_t> file, std::string* error, int64_t most) {
  Reader reader(file);
  Picture picture;
  if (reader.Read(picture, most)) return picture;
  if (error) *error = reader.Error();
  return std::nullopt;
}

}  // namespace

std::optional<Picture> Picture::Decode(std::span<const uint8_t> data, std::string* error, int64_t most) {
  constexpr uint8_t kPng[] = {0x89, 'P', 'N', 'G'}, kJpeg[] = {0xff, 0xd8};
  auto begins = [&](std::span<const uint8_t> with) {
    return data.size() >= with.size() && std::ranges::equal(data.first(with.size()), with);
  };
  if (begins(kPng)) return Read<PngReader>(data, error, most);
  if (begins(kJpeg)) return Read<JpegReader>(data, error, most);
  if (error) *error = data.empty() ? "no data" : "it is no PNG or JPEG file";
  return std::nullopt;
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
