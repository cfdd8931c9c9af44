#pragma once
#include <bit>
#include <cstdint>
#include <stdexcept>
#include <string>

#include "host/base/Format.h"

namespace Utils {

// A set of numbers from 0 to 255. Others throw.
class BitField256 {
 public:
  void SetBit(int pos, bool set) {
    Check(pos, "SetBit");
    uint64_t mask = uint64_t(1) << (pos & 63);
    words_[pos >> 6] = set ? words_[pos >> 6] | mask : words_[pos >> 6] & ~mask;
  }
  bool GetBit(int pos) const {
    Check(pos, "GetBit");
    return words_[pos >> 6] >> (pos & 63) & 1;
  }
  int CountBitsBelow(int pos) const {
    Check(pos, "CountBitsBelow");
    int count = std::popcount(words_[pos >> 6] & ((uint64_t(1) << (pos & 63)) - 1));
    for (int i = 0; i < pos >> 6; ++i) count += std::popcount(words_[i]);
    return count;
  }
  std::string ToString() const {
    std::string text = "BitField256:{";
    for (int pos = 0; pos < 256; ++pos) text += GetBit(pos) ? "1," : "0,";
    return text + "}";
  }

 private:
  static void Check(int pos, const char* operation) {
    if (uint32_t(pos) > 255) throw std::out_of_range(host::Format("BitField256.{0}.pos={1}", operation, pos));
  }
  uint64_t words_[4] = {};
};

}  // namespace Utils
