#include "resources/update/Unzip.h"

#include <libdeflate.h>
#include <zip.h>

#include <memory>
#include <stdexcept>

namespace SlgGame {
namespace {

template <auto End>
struct Ends {
  void operator()(auto* thing) const { End(thing); }
};
using Archive = std::unique_ptr<zip_t, Ends<zip_discard>>;
using Inflater = std::unique_ptr<libdeflate_decompressor, Ends<libdeflate_free_decompressor>>;

[[noreturn]] void Refuse(zip_t* archive) { throw std::runtime_error(std::string("The archive is broken: ") + zip_strerror(archive)); }

std::string ReadPacked(zip_t* archive, zip_uint64_t index, size_t size) {
  std::unique_ptr<zip_file_t, Ends<zip_fclose>> file(zip_fopen_index(archive, index, ZIP_FL_COMPRESSED));
  std::string bytes(size, 0);
  if (!file || zip_fread(file.get(), bytes.data(), size) != zip_int64_t(size)) Refuse(archive);
  return bytes;
}

}  // namespace

void Unzip(std::string_view bytes, const std::function<void(std::string_view, std::string_view)>& each) {
  zip_error_t error;
  zip_error_init(&error);
  zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error);
  Archive archive(source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr);
  if (!archive) {
    std::string text = zip_error_strerror(&error);
    if (source) zip_source_free(source);
    zip_error_fini(&error);
    throw std::runtime_error("No archive: " + text);
  }
  Inflater inflater(libdeflate_alloc_decompressor());
  for (zip_uint64_t i = 0, count = zip_uint64_t(zip_get_num_entries(archive.get(), 0)); i < count; ++i) {
    zip_stat_t entry;
    constexpr zip_uint64_t kNeeded = ZIP_STAT_NAME | ZIP_STAT_SIZE | ZIP_STAT_COMP_SIZE | ZIP_STAT_COMP_METHOD | ZIP_STAT_CRC;
    if (zip_stat_index(archive.get(), i, ZIP_FL_ENC_RAW, &entry) || (entry.valid & kNeeded) != kNeeded) Refuse(archive.get());
    std::string_view name = entry.name;
    if (name.ends_with('/')) continue;
    // The archive library would inflate too, but libdeflate does it several times as fast.
    bool deflated = entry.comp_method == ZIP_CM_DEFLATE;
    // Nothing is packed tighter than 1 to 1032: a size beyond that is a lie.
    bool right = entry.comp_size <= bytes.size() && (deflated ? entry.size / 1032 <= entry.comp_size : entry.comp_method == ZIP_CM_STORE && entry.size == entry.comp_size);
    std::string content;
    if (right) content = ReadPacked(archive.get(), i, entry.comp_size);
    if (right && deflated) {
      std::string packed = std::exchange(content, std::string(entry.size, 0));
      right = libdeflate_deflate_decompress(inflater.get(), packed.data(), packed.size(), content.data(), content.size(), nullptr) == LIBDEFLATE_SUCCESS;
    }
    if (!right || libdeflate_crc32(0, content.data(), content.size()) != entry.crc) throw std::runtime_error("Cannot unpack " + std::string(name));
    each(name, content);
  }
}

}  // namespace SlgGame
