#pragma once
#include <cstdint>
#include <span>

namespace Utils {

// Takes fields out of a row of words, one after the other; the highest bit of the first word comes first. The words
// must outlive the reader. Wrong use throws.
class BitStreamReader {
 public:
  void SetBuffer(std::span<const uint32_t> words, int start = 0);

  int Position() const;  // in bits
  void Position(int bit);

  // Up to 32 bits; at the end only those that are left. Behind the end nothing can be read.
  uint32_t ReadValue(int count);
  // The same, moved left by `shift`; gives the number of bits read.
  int Read(uint32_t& bits, int shift, int count);

 private:
  std::span<const uint32_t> words_;
  int position_ = 0, length_ = 0;  // in bits; no length: not valid
};

}  // namespace Utils
