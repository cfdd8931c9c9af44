/*
 * Walks a zip archive that lies in memory and hands out each file's unpacked content. libzip reads
 * the directory and the bytes as they are packed; libdeflate inflates them and works out the
 * checksum. Sizes are checked before memory is taken for them, and the checksum before the
 * callback sees anything.
 */
#include "resources/update/Unzip.h"

#include <libdeflate.h>
#include <zip.h>

#include <memory>
#include <span>
#include <stdexcept>

namespace SlgGame {
namespace {

// Makes a deleter type of a C function, so the handles below are released on a throw too.
template <auto End>
struct Ends {
  void operator()(auto* thing) const { End(thing); }
};
using Archive = std::unique_ptr<zip_t, Ends<zip_discard>>;
using Inflater = std::unique_ptr<libdeflate_decompressor, Ends<libdeflate_free_decompressor>>;

// Takes the text from the archive's own last error, so the archive must still be open.
[[noreturn]] void Refuse(zip_t* archive) {
  throw std::runtime_error(std::string("The archive is broken: ") + zip_strerror(archive));
}

// Memory for one file after the other, that nobody clears in between.
class Buffer {
 public:
  // Grows but never shrinks: Take(100) and then Take(40) give the same memory, so a new call ends
  // the use of the span before it.
  std::span<char> Take(size_t size) {
    if (size > room_) bytes_ = std::make_unique_for_overwrite<char[]>(room_ = size);
    return {bytes_.get(), size};
  }

 private:
  std::unique_ptr<char[]> bytes_;
  size_t room_ = 0;
};

// ZIP_FL_COMPRESSED hands over the bytes as packed, which leaves inflating and the checksum to the
// caller.
void ReadPacked(zip_t* archive, zip_uint64_t index, std::span<char> bytes) {
  std::unique_ptr<zip_file_t, Ends<zip_fclose>> file(zip_fopen_index(archive, index, ZIP_FL_COMPRESSED));
  if (!file || zip_fread(file.get(), bytes.data(), bytes.size()) != zip_int64_t(bytes.size())) Refuse(archive);
}

}  // namespace

void Unzip(std::string_view bytes, const std::function<void(std::string_view, std::string_view)>& each) {
  zip_error_t error;
  zip_error_init(&error);
  // The 0 leaves the bytes with the caller: they are read in place and must outlive the archive.
  zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error);
  Archive archive(source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr);
  if (!archive) {
    // Copied first, since zip_error_fini frees the text. A source is still ours only where opening
    // failed.
    std::string text = zip_error_strerror(&error);
    if (source) zip_source_free(source);
    zip_error_fini(&error);
    throw std::runtime_error("No archive: " + text);
  }
  Inflater inflater(libdeflate_alloc_decompressor());
  // Two, because the packed bytes are read while the unpacked ones are written.
  Buffer packedRoom, room;
  for (zip_uint64_t i = 0, count = zip_uint64_t(zip_get_num_entries(archive.get(), 0)); i < count; ++i) {
    zip_stat_t entry;
    constexpr zip_uint64_t kNeeded = ZIP_STAT_NAME | ZIP_STAT_SIZE | ZIP_STAT_COMP_SIZE | ZIP_STAT_COMP_METHOD | ZIP_STAT_CRC;
    if (zip_stat_index(archive.get(), i, ZIP_FL_ENC_RAW, &entry) || (entry.valid & kNeeded) != kNeeded) Refuse(archive.get());
    std::string_view name = entry.name;
    if (name.ends_with('/')) continue;
    // The archive library would inflate too, but libdeflate does it several times as fast.
    bool deflated = entry.comp_method == ZIP_CM_DEFLATE;
    // Dividing can't overflow where multiplying could: 10 packed bytes pass with up to 11351
    // unpacked, as 11351 / 1032 is 10.
    bool right = entry.comp_size <= bytes.size();
    // Nothing is packed tighter than 1 to 1032: a size beyond that is a lie.
    if (deflated) right = right && entry.size / 1032 <= entry.comp_size;
    else right = right && entry.comp_method == ZIP_CM_STORE && entry.size == entry.comp_size;
    std::span<char> content;
    if (right) ReadPacked(archive.get(), i, content = packedRoom.Take(entry.comp_size));
    if (right && deflated) {
      // `packed` keeps the span just read while `content` moves on to the output.
      std::span<char> packed = std::exchange(content, room.Take(entry.size));
      // With nullptr for the actual size, an output that doesn't fill `content` exactly is an
      // error.
      right = libdeflate_deflate_decompress(inflater.get(), packed.data(), packed.size(), content.data(), content.size(),
                                            nullptr) == LIBDEFLATE_SUCCESS;
    }
    if (!right || libdeflate_crc32(0, content.data(), content.size()) != entry.crc)
      throw std::runtime_error("Cannot unpack " + std::string(name));
    // The content lies in a buffer that the next file overwrites, so a callback must copy what it
    // keeps.
    each(name, {content.data(), content.size()});
  }
}

}  // namespace SlgGame
