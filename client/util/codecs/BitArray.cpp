/*
 * Stores and fetches bit fields of up to 32 bits in a row of 32-bit words. Both ways turn the bit
 * index into a word and an offset, leave the work within one word to Bit, and split a field that
 * crosses a word border. Writing grows the row first, while reading outside it gives 0.
 */
#include "util/codecs/BitArray.h"

#include <algorithm>
#include <numeric>
#include <stdexcept>

#include "util/codecs/Bit.h"

namespace Utils {
namespace {
void Check(int bitIndex, int length) {
  if (bitIndex < 0 || length < 0 || length > BitArray::SIZE) throw std::out_of_range("BitArray: no such field");
}
}  // namespace

void BitArray::Length(int bits) {
  // Rounds up: 33 bits need (33 + 31) / 32 = 2 words.
  size_t needed = (size_t(std::max(bits, 0)) + SIZE - 1) / SIZE;
  if (array.size() < needed) array.resize(std::max(needed, 2 * array.size()));
}

void BitArray::SetData(int wordIndex, int32_t word) {
  if (size_t(wordIndex) < array.size()) array[size_t(wordIndex)] = word;
}
int32_t BitArray::GetData(int wordIndex) const { return size_t(wordIndex) < array.size() ? array[size_t(wordIndex)] : 0; }
void BitArray::Clear() { std::fill(array.begin(), array.end(), 0); }

int32_t BitArray::Set(int bitIndex, int length, int32_t value) {
  Check(bitIndex, length);
  Length(bitIndex + length);
  if (length == 0) return GetData(GetIndex(bitIndex));
  // Taken only after Length, which may move the words.
  int32_t* word = &array[size_t(GetIndex(bitIndex))];
  // With bit 28 and length 8, offset is 28 and spilled is 4: the upper half of the field ends this
  // word, the lower half starts the next.
  int offset = GetBitIndex(bitIndex), spilled = offset + length - SIZE;
  if (spilled <= 0) return *word = Bit::setBit(*word, offset, length, value);
  *word = Bit::setBit(*word, offset, SIZE - offset, value >> spilled);
  ++word;
  return *word = Bit::setBit(*word, 0, spilled, value);
}

int32_t BitArray::Get(int bitIndex, int length) const {
  Check(bitIndex, length);
  // 64 bits keep the sum from overflowing. A field that lies only partly inside gives 0 too.
  if (int64_t(bitIndex) + length > Length() || length == 0) return 0;
  const int32_t* word = &array[size_t(GetIndex(bitIndex))];
  int offset = GetBitIndex(bitIndex), spilled = offset + length - SIZE;
  if (spilled <= 0) return Bit::getBit(*word, offset, length);
  return int32_t(uint32_t(Bit::getBit(*word, offset, SIZE - offset)) << spilled) | Bit::getBit(word[1], 0, spilled);
}

int64_t BitArray::GetCRC() const { return std::accumulate(array.begin(), array.end(), int64_t(0)); }

}  // namespace Utils
