#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "util/SysUtil.h"

namespace Utils {

// Messages that may come compressed.
class ProtocolBuffersUtils {
 public:
  // By the header of a zlib stream.
  static bool IsCompressZip(std::span<const uint8_t> bytes) {
    return SysUtil::IsCompressZip(bytes) && (bytes[0] * 256 + bytes[1]) % 31 == 0;
  }
  static bool UncompressZip(std::span<const uint8_t> bytes, std::vector<uint8_t>& result) {
    return SysUtil::UncompressZip(bytes, result);
  }

  // A Held<T>; throws where the bytes are no such message.
  template <class T>
  static auto Deserialize(std::span<const uint8_t> bytes) {
    std::vector<uint8_t> inflated;
    if (IsCompressZip(bytes) && UncompressZip(bytes, inflated)) bytes = inflated;
    auto message = T::New();
    message->MergeFrom(bytes);
    return message;
  }
};

}  // namespace Utils
