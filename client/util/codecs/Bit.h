#pragma once
#include <cstdint>

namespace Utils {

// Flags and short fields in a word. Single bits count from the lowest; a field counts from the highest bit, so that
// fields follow each other as in a text.
class Bit {
 public:
  static bool getBit(int32_t value, int index) { return uint32_t(index) <= 31 && (uint32_t(value) >> index & 1); }
  static bool GetBit(int32_t value, int index) { return getBit(value, index); }
  static bool isFlag(int32_t value, int bit) { return getBit(value, bit); }
  // Unchanged where there is no such bit.
  static int32_t setBit(int32_t value, int index, bool set) {
    if (uint32_t(index) > 31) return value;
    uint32_t mask = 1u << index;
    return int32_t(set ? uint32_t(value) | mask : uint32_t(value) & ~mask);
  }

  // Fields of the whole word, or of its lowest `size` bits. 0 where the field doesn't fit; the whole word for a field as
  // long as that.
  static int32_t getBit(int32_t value, int index, int length) { return getBit(value, 32, index, length); }
  static int32_t getBit(int32_t value, int size, int index, int length) {
    if (length >= size) return value;
    int shift = size - index - length;
    return shift < 0 || shift > 31 ? 0 : int32_t(uint32_t(value >> shift) & Mask(length));
  }
  static int32_t setBit(int32_t value, int index, int length, int32_t fieldValue) {
    return setBit(value, 32, index, length, fieldValue);
  }
  static int32_t setBit(int32_t value, int size, int index, int length, int32_t fieldValue) {
    if (length >= size) return fieldValue;
    int shift = size - index - length;
    if (shift < 0) return 0;
    if (length <= 0 || shift > 31) return value;
    uint32_t mask = Mask(length);
    return int32_t((uint32_t(fieldValue) & mask) << shift | (uint32_t(value) & ~(mask << shift)));
  }

 private:
  static uint32_t Mask(int length) { return length <= 0 ? 0 : length >= 32 ? ~0u : (1u << length) - 1; }
};

}  // namespace Utils
