#pragma once
#include <cstdint>
#include <stdexcept>
#include <vector>

namespace Velkin::Common {

// A mask of any size, with room for the bits 0 to `bitCount`. Sets of different sizes work together on the words that
// both have.
class LongBitSet {
 public:
  explicit LongBitSet(int bitCount) : bits_(size_t(bitCount) / 32 + 1), bitCount_(bitCount) {}

  void SetBit(int bit, bool val) {
    Check(bit);
    if (val) bits_[size_t(bit) / 32] |= 1u << (bit % 32);
    else bits_[size_t(bit) / 32] &= ~(1u << (bit % 32));
  }
  bool IsBitSet(int bit) const {
    Check(bit);
    return bits_[size_t(bit) / 32] >> (bit % 32) & 1;
  }
  void And(const LongBitSet& other) {
    for (size_t i = 0; i < Shared(other); ++i) bits_[i] &= other.bits_[i];
  }
  void Or(const LongBitSet& other) {
    for (size_t i = 0; i < Shared(other); ++i) bits_[i] |= other.bits_[i];
  }
  // Clears every bit that the other one has.
  void Clear(const LongBitSet& other) {
    for (size_t i = 0; i < Shared(other); ++i) bits_[i] &= ~other.bits_[i];
  }
  bool Equals(const LongBitSet& other) const { return *this == other; }
  bool operator==(const LongBitSet&) const = default;

 private:
  void Check(int bit) const {
    if (bit < 0 || bit > bitCount_) throw std::out_of_range("LongBitSet");
  }
  size_t Shared(const LongBitSet& other) const { return std::min(bits_.size(), other.bits_.size()); }

  std::vector<uint32_t> bits_;
  int bitCount_;
};

}  // namespace Velkin::Common
