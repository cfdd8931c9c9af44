#pragma once
#include <algorithm>
#include <vector>

namespace Utils {

// A list that keeps its objects when it gets shorter, and hands them out again when it grows. What Add returns is good
// until the list grows.
template <class T>
class CacheList {
 public:
  // Without `isCacheIndex`, what is taken out is gone.
  explicit CacheList(int capacity = 0, bool isCacheIndex = true) : keep_(isCacheIndex) { Capacity(capacity); }
  void Capacity(int capacity) { list_.reserve(size_t(capacity)); }

  // As its last user left it, or new.
  T& Add() {
    if (count_ == list_.size()) list_.emplace_back();
    return list_[count_++];
  }
  void Add(T item) { Add() = std::move(item); }
  void AddRange(const std::vector<T>& items) {
    list_.reserve(count_ + items.size());
    for (const T& item : items) Add(item);
  }

  // A list that keeps its objects only gets shorter, at its end.
  void RemoveAt(int index) {
    if (size_t(index) >= count_) return;
    --count_;
    if (!keep_) list_.erase(list_.begin() + index);
  }
  void Remove(const T& item) {
    auto found = keep_ ? list_.begin() : std::find(list_.begin(), End(), item);
    if (found != End()) RemoveAt(int(found - list_.begin()));
  }
  void Clear() {
    count_ = 0;
    if (!keep_) list_.clear();
  }

  bool Contains(const T& item) const {
    return std::find(list_.begin(), list_.begin() + std::ptrdiff_t(count_), item) != list_.begin() + std::ptrdiff_t(count_);
  }
  int Count() const { return int(count_); }
  T& operator[](int index) { return list_.at(size_t(index)); }
  const T& operator[](int index) const { return list_.at(size_t(index)); }
  template <class Compare>
  void Sort(Compare compare) {
    std::stable_sort(list_.begin(), End(), [&](const T& a, const T& b) { return compare(a, b) < 0; });
  }

 private:
  auto End() { return list_.begin() + std::ptrdiff_t(count_); }
  std::vector<T> list_;
  size_t count_ = 0;
  bool keep_;
};

}  // namespace Utils
