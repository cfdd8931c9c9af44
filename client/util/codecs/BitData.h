#pragma once
#include "util/codecs/Bit.h"

namespace SlgGame {

// Fields as Utils::Bit has them, also in single bytes. `max` is the word with all its `size` bits set.
class BitData {
 public:
  static int32_t getBit(int32_t value, int index, int length) { return Utils::Bit::getBit(value, index, length); }
  static int32_t setBit(int32_t value, int index, int length, int32_t fieldValue) {
    return Utils::Bit::setBit(value, index, length, fieldValue);
  }
  static int32_t getBit(int32_t value, int size, int32_t max, int index, int length) {
    return Utils::Bit::getBit(value, size, index, length);
  }
  static int32_t setBit(int32_t value, int size, int32_t max, int index, int length, int32_t fieldValue) {
    return Utils::Bit::setBit(value, size, index, length, fieldValue);
  }
  static uint8_t getBit(uint8_t value, int index, int length) { return uint8_t(Utils::Bit::getBit(value, 8, index, length)); }
  static uint8_t setBit(uint8_t value, int index, int length, uint8_t fieldValue) {
    return uint8_t(Utils::Bit::setBit(value, 8, index, length, fieldValue));
  }
};

}  // namespace SlgGame
