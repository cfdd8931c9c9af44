/*
 * Reads bit fields of varying width one after the other from 32-bit words. SetBuffer must succeed
 * first: until then length_ is 0, and the other calls throw on that. A read moves position_ on by
 * the bits it really took.
 */
#include "util/codecs/BitStreamReader.h"

#include <algorithm>
#include <stdexcept>

namespace Utils {

void BitStreamReader::SetBuffer(std::span<const uint32_t> words, int start) {
  // A failed call thus leaves the reader invalid instead of on its old words.
  length_ = 0;
  if (!words.data()) throw std::invalid_argument("BitStreamReader.SetBuffer.buffer");
  if (start < 0 || size_t(start) >= words.size() * 32) throw std::invalid_argument("BitStreamReader.SetBuffer.curBitPos");
  words_ = words;
  length_ = int(words.size() * 32);
  position_ = start;
}

int BitStreamReader::Position() const {
  if (!length_) throw std::logic_error("BitStreamReader.Positon: data invalid");
  return position_;
}

void BitStreamReader::Position(int bit) {
  if (!length_) throw std::logic_error("BitStreamReader.Positon: data invalid");
  if (bit < 0) throw std::out_of_range("BitStreamReader.Positon.value: ArgumentOutOfRange_NegativePosition");
  // The end itself is refused here, though reading can reach it and Position() then returns it.
  if (bit >= length_) throw std::out_of_range("BitStreamReader.Positon.value: ArgumentOutOfRange_InvalidPosition");
  position_ = bit;
}

uint32_t BitStreamReader::ReadValue(int count) {
  uint32_t bits = 0;
  Read(bits, 0, count);
  return bits;
}

int BitStreamReader::Read(uint32_t& bits, int shift, int count) {
  if (!length_) throw std::logic_error("BitStreamReader.ReadValue: data invalid");
  if (count < 0) throw std::out_of_range("BitStreamReader.ReadValue.count: ArgumentOutOfRange_NegativeParameter");
  if (count > 32) throw std::invalid_argument("Argument_InvalidCountOrBitIndex_UInt32");
  if (position_ == length_) throw std::out_of_range("BitStreamReader.Read: at the end");
  count = std::min(count, length_ - position_);
  size_t word = size_t(position_) / 32;
  // Two words side by side hold a field that crosses a border. Behind the last word there are
  // zeros, which the clipped count never reaches.
  uint64_t two = uint64_t(words_[word]) << 32 | (word + 1 < words_.size() ? words_[word + 1] : 0);
  // At position 28 with count 8, the words 0x0000000A and 0xB0000000 give 0xAB. The right shift
  // has two parts because for count 0 a single one would be by 64, which is undefined.
  uint64_t field = two << (position_ % 32) >> 32 >> (32 - count);
  bits = uint32_t(field) << shift;
  position_ += count;
  return count;
}

}  // namespace Utils
