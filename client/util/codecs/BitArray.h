#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace Utils {

// Fields in a row of words that grows as they are written. The highest bit of the first word is bit 0.
class BitArray {
 public:
  static constexpr int SIZE = 32;

  explicit BitArray(std::string name, std::vector<int32_t> words = {}) : name(std::move(name)), array(std::move(words)) {}

  int Length() const { return int(array.size()) * SIZE; }
  void Length(int bits);  // never shrinks
  void SetData(std::vector<int32_t> words) { array = std::move(words); }
  // Outside: nothing, and 0.
  void SetData(int wordIndex, int32_t word);
  int32_t GetData(int wordIndex) const;
  void Clear();

  // Up to 32 bits. Set gives the last word that it changed.
  int32_t Set(int bitIndex, int length, int32_t value);
  int32_t Get(int bitIndex, int length) const;
  static int GetIndex(int bitIndex) { return bitIndex / SIZE; }
  static int GetBitIndex(int bitIndex) { return bitIndex % SIZE; }

  // The sum of all words: tells whether two arrays may be the same.
  int64_t GetCRC() const;

  std::string name;
  std::vector<int32_t> array;
};

}  // namespace Utils
