#pragma once
#include <algorithm>
#include <cstdint>
#include <span>
#include <vector>

namespace SlgGame {

// Flags that come as words.
class DataBitArray {
 public:
  static constexpr int INT_SIZE = 32;

  // The first flag of a word is its highest bit.
  void Init(const std::vector<int32_t>& list);
  // The first flag of a word is its lowest bit.
  void InitFromArray(std::span<const int32_t> array);

  bool Get(int index, bool none) const { return size_t(index) < bits_.size() ? bits_[size_t(index)] : none; }
  bool Set(int index, bool value);  // false where there is no such flag
  void Clear() { bits_.clear(); }
  void AddLength(int count) { bits_.resize(size_t(std::max(Length() + count, 0))); }
  int Length() const { return int(bits_.size()); }
  // The sum of the words, lowest bit first; a part of a word at the end doesn't count.
  int64_t GetCRC() const;

 private:
  std::vector<bool> bits_;
};

}  // namespace SlgGame
