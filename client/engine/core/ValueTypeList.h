#pragma once
#include <algorithm>
#include <vector>

namespace Velkin::Common {

// A vector under the names that the engine's records are kept with. Places out of range throw std::out_of_range.
template <class T>
class ValueTypeList : public std::vector<T> {
  using Base = std::vector<T>;

 public:
  ValueTypeList() = default;
  explicit ValueTypeList(int capacity) { EnsureCapacity(capacity); }

  int Count() const { return int(this->size()); }
  int Capacity() const { return int(this->capacity()); }
  void EnsureCapacity(int min) { this->reserve(size_t(std::max(min, 0))); }
  // Good until the list grows.
  T& GetRef(int index) { return this->at(size_t(index)); }
  const T& GetRef(int index) const { return this->at(size_t(index)); }

  void Add(T item) { this->push_back(std::move(item)); }
  template <class Items>
  void AddRange(const Items& items) {
    InsertRange(Count(), items);
  }
  void Insert(int index, T item) { this->insert(At(index), std::move(item)); }
  template <class Items>
  void InsertRange(int index, const Items& items) {
    std::vector<T> own(items.begin(), items.end());  // it may be this very list
    this->insert(At(index), std::make_move_iterator(own.begin()), std::make_move_iterator(own.end()));
  }
  bool Remove(const T& item) {
    int index = IndexOf(item);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
  }
  void RemoveAt(int index) { RemoveRange(index, 1); }
  void RemoveRange(int index, int count) {
    if (count > 0) this->erase(At(index), At(index + count));
  }
  void Clear() { this->clear(); }

  int IndexOf(const T& item) const {
    auto found = std::ranges::find(*this, item);
    return found == this->end() ? -1 : int(found - this->begin());
  }
  bool Contains(const T& item) const { return IndexOf(item) >= 0; }
  // Where the item is, or the complement of where it belongs.
  template <class Less = std::less<>>
  int BinarySearch(const T& item, Less less = {}) const {
    auto found = std::ranges::lower_bound(*this, item, less);
    int index = int(found - this->begin());
    return found != this->end() && !less(item, *found) ? index : ~index;
  }
  void Reverse() { std::ranges::reverse(*this); }
  void Sort() { std::ranges::sort(*this); }
  // The function answers as a difference does: below 0 when the first comes first. Equal items keep no order.
  template <class Comparison>
  void Sort(Comparison comparison) {
    std::ranges::sort(*this, [&](const T& a, const T& b) { return comparison(a, b) < 0; });
  }

 private:
  typename Base::iterator At(int index) {
    if (index < 0 || index > Count()) throw std::out_of_range("ValueTypeList");
    return this->begin() + index;
  }
};

}  // namespace Velkin::Common
