/*
 * Spreads words into single flags, starting from the highest or the lowest bit, and packs them
 * again to sum them up.
 */
#include "util/codecs/DataBitArray.h"

#include "util/codecs/Bit.h"

namespace SlgGame {

void DataBitArray::Init(const std::vector<int32_t>& list) {
  bits_.clear();
  for (int32_t word : list)
    for (int bit = INT_SIZE - 1; bit >= 0; --bit) bits_.push_back(Utils::Bit::getBit(word, bit));
}

void DataBitArray::InitFromArray(std::span<const int32_t> array) {
  bits_.clear();
  for (int32_t word : array)
    for (int bit = 0; bit < INT_SIZE; ++bit) bits_.push_back(Utils::Bit::getBit(word, bit));
}

bool DataBitArray::Set(int index, bool value) {
  // Holds for a negative index too, which becomes a huge size_t.
  if (size_t(index) >= bits_.size()) return false;
  bits_[size_t(index)] = value;
  return true;
}

int64_t DataBitArray::GetCRC() const {
  int64_t sum = 0;
  // Of 70 flags, only the words at 0 and 32 count; the last 6 are left out.
  for (size_t at = 0; at + INT_SIZE <= bits_.size(); at += INT_SIZE) {
    int32_t word = 0;
    for (int bit = 0; bit < INT_SIZE; ++bit) word = Utils::Bit::setBit(word, bit, bits_[at + size_t(bit)]);
    sum += word;
  }
  return sum;
}

}  // namespace SlgGame
