#include <libdeflate.h>

#include <cstdlib>

// stb's own way takes four times as long, and a player waits for his photo.
static unsigned char* Deflate(unsigned char* bytes, int count, int* size, int) {
  libdeflate_compressor* deflater = libdeflate_alloc_compressor(3);
  const size_t room = libdeflate_zlib_compress_bound(deflater, size_t(count));
  auto* packed = static_cast<unsigned char*>(std::malloc(room));  // stb frees it
  *size = int(libdeflate_zlib_compress(deflater, bytes, size_t(count), packed, room));
  libdeflate_free_compressor(deflater);
  return packed;
}

#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STBIW_ZLIB_COMPRESS Deflate
#include "host/libraries/Stb.h"
#define STB_IMAGE_RESIZE_IMPLEMENTATION
#include <stb_image_resize.h>
