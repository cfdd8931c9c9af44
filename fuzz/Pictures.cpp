/*
 * Decodes arbitrary bytes as a picture and aborts unless that gives width times height pixels or a
 * non-empty error.
 */
#include "fuzz/Fuzzing.h"
#include "host/draw/Picture.h"

// A photo from another player.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  std::string error;
  const auto picture = host::Picture::Decode({data, size}, &error);
  if (picture ? picture->pixels.size() != size_t(picture->width) * size_t(picture->height) : error.empty()) std::abort();
  return 0;
}
