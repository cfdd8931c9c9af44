/*
 * Unpacks a zlib stream of unknown size by trying again with a larger buffer until the result
 * fits.
 */
#include "util/codecs/Inflate.h"

#include <libdeflate.h>

#include <algorithm>
#include <memory>
#include <new>
#include <stdexcept>

namespace Utils {

std::vector<uint8_t> Inflate(std::span<const uint8_t> packed) {
  // One for each thread, kept between calls, as two threads can't use the same decompressor at
  // once.
  thread_local std::unique_ptr<libdeflate_decompressor, decltype(&libdeflate_free_decompressor)> inflater(
      libdeflate_alloc_decompressor(), &libdeflate_free_decompressor);
  if (!inflater) throw std::bad_alloc();
  // The stream doesn't tell how much it holds. No stream packs tighter than 1 to 1032.
  size_t most = packed.size() * 1032 + 1024;
  // 1000 packed bytes get 5024 bytes of room, then 20096, and at last 1033024, which is most.
  for (size_t room = std::min(most, packed.size() * 4 + 1024);; room = std::min(most, room * 4)) {
    std::vector<uint8_t> out(room);
    size_t size = 0;
    auto result = libdeflate_zlib_decompress(inflater.get(), packed.data(), packed.size(), out.data(), room, &size);
    if (result == LIBDEFLATE_SUCCESS) {
      out.resize(size);
      return out;
    }
    if (result != LIBDEFLATE_INSUFFICIENT_SPACE || room == most) throw std::runtime_error("Inflate: broken data");
  }
}

}  // namespace Utils
