/*
 * Keeps a set of small numbers as 256 bits in four 64-bit words, and counts the members below a
 * position. The upper two bits of a position choose the word, the lower six the bit in it: 70 is
 * bit 6 of word 1.
 */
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
    SetBit(words_[pos >> 6], pos, set);
  }
  bool GetBit(int pos) const {
    Check(pos, "GetBit");
    return GetBit(words_[pos >> 6], pos);
  }
  int CountBitsBelow(int pos) const {
    Check(pos, "CountBitsBelow");
    // pos itself doesn't count. For 70 this takes bits 0 to 5 of word 1, and the loop adds the
    // whole of word 0.
    int count = CountBitsBelow(words_[pos >> 6], pos);
    for (int i = 0; i < pos >> 6; ++i) count += std::popcount(words_[i]);
    return count;
  }
  // The same within one word, of `pos` modulo 64.
  static void SetBit(uint64_t& word, int pos, bool set) { word = set ? word | Mask(pos) : word & ~Mask(pos); }
  static bool GetBit(uint64_t word, int pos) { return word & Mask(pos); }
  // Mask - 1 has just the bits below pos set; for bit 0 it is 0.
  static int CountBitsBelow(uint64_t word, int pos) { return std::popcount(word & (Mask(pos) - 1)); }

  std::string ToString() const {
    std::string text = "BitField256:{";
    for (int pos = 0; pos < 256; ++pos) text += GetBit(pos) ? "1," : "0,";
    return text + "}";
  }

 private:
  static uint64_t Mask(int pos) { return uint64_t(1) << (pos & 63); }
  static void Check(int pos, const char* operation) {
    // A negative pos becomes a large unsigned number, so one comparison covers both ends.
    if (uint32_t(pos) > 255) throw std::out_of_range(host::Format("BitField256.{0}.pos={1}", operation, pos));
  }
  uint64_t words_[4] = {};
};

}  // namespace Utils
