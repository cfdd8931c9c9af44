/*
 * Gives a vector index-based editing with checked places, searching and sorting by a three-way
 * comparison, and a walk that notices changes. An edit first goes through Change, which counts the
 * version up and makes room, and only then turns places into iterators through At or Range. That
 * order matters: making room can move the items, and an iterator taken earlier would dangle. An
 * Enumerator compares the version it began with to the list's, so edits made through the vector's
 * own functions go unnoticed by it.
 */
#pragma once
#include <algorithm>
#include <cstdint>
#include <ranges>
#include <span>
#include <stdexcept>
#include <vector>

namespace Velkin::Common {

// A vector under the names that the engine's records are kept with. Places out of range throw std::out_of_range.
// A comparison answers as a difference does: below 0 when the first comes first.
template <class T>
class ValueTypeList : public std::vector<T> {
  using Base = std::vector<T>;
  // Needs only operator<: 2 against 5 gives 0 - 1 = -1, and items of which neither is less give 0.
  struct Ascending {
    int operator()(const T& a, const T& b) const { return (b < a) - (a < b); }
  };

 public:
  ValueTypeList() = default;
  // Makes room only: the list starts empty, unlike a vector made from a number. A negative
  // capacity counts as 0.
  explicit ValueTypeList(int capacity) { this->reserve(size_t(std::max(capacity, 0))); }

  int Count() const { return int(this->size()); }
  int Capacity() const { return int(this->capacity()); }
  void Capacity(int value) {
    if (std::max(value, 0) < Count()) throw std::out_of_range("ValueTypeList");
    if (value == Capacity()) return;
    // A fresh vector is filled and swapped in because reserve never shrinks. References into the
    // old storage end here.
    Base items;
    items.reserve(size_t(std::max(value, 0)));
    std::ranges::move(*this, std::back_inserter(items));
    this->swap(items);
  }
  void EnsureCapacity(int min) {
    // Doubling keeps repeated single additions from moving all items each time: a capacity of 4
    // asked for 5 becomes 8, asked for 20 it becomes 20.
    if (Capacity() < min) this->reserve(std::max(size_t(min), this->capacity() ? 2 * this->capacity() : 4));
  }
  // Good until the list grows.
  T& GetRef(int index) { return this->at(size_t(index)); }
  // A negative index turns into a huge size_t, so at() throws for it as well.
  const T& GetRef(int index) const { return this->at(size_t(index)); }

  // The item comes by value, so one taken from this very list is already copied when Change moves
  // the storage.
  void Add(T item) {
    Change(1);
    this->push_back(std::move(item));
  }
  template <class Items>
  void AddRange(const Items& items) {
    InsertRange(Count(), items);
  }
  template <class Items>
  void AddEnumerable(const Items& items) {
    AddRange(items);
  }
  void Insert(int index, T item) {
    Change(1);
    this->insert(At(*this, index), std::move(item));
  }
  template <class Items>
  void InsertRange(int index, const Items& items) {
    Base own(std::begin(items), std::end(items));  // it may be this very list
    Change(int(own.size()));
    this->insert(At(*this, index), std::make_move_iterator(own.begin()), std::make_move_iterator(own.end()));
  }
  bool Remove(const T& item) {
    // Only the first equal item goes; later duplicates stay.
    int index = IndexOf(item);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
  }
  void RemoveAt(int index) { RemoveRange(index, 1); }
  void RemoveRange(int index, int count) {
    // Returns before the index is looked at, so an empty removal neither throws nor ends a walk.
    if (count < 1) return;
    Change();
    // The end is summed in 64 bits, so a huge count is found out of range instead of overflowing
    // int.
    this->erase(At(*this, index), At(*this, int64_t(index) + count));
  }
  void Clear() {
    Change();
    this->clear();
  }

  int IndexOf(const T& item, int start = 0) const { return IndexOf(item, start, Count() - start); }
  int IndexOf(const T& item, int start, int count) const {
    auto range = Range(*this, start, count);
    auto found = std::find(range.begin(), range.end(), item);
    // Counted from the start of the list, not from `start`.
    return found == range.end() ? -1 : int(found - this->begin());
  }
  bool Contains(const T& item) const { return IndexOf(item) >= 0; }
  // Where the item is, or the complement of where it belongs.
  template <class Comparison = Ascending>
  int BinarySearch(const T& item, Comparison comparer = {}) const {
    return BinarySearch(0, Count(), item, comparer);
  }
  template <class Comparison = Ascending>
  int BinarySearch(int index, int count, const T& item, Comparison comparer = {}) const {
    // A negative index answers -1 instead of throwing, the same value as the complement of place
    // 0.
    if (index < 0) return -1;
    auto range = Range(*this, index, count);
    // The range must already be sorted by this comparer. In 10, 20, 30 the item 20 gives 1, and 25
    // gives ~2 = -3: inserting at 2 keeps the order. Among equal items the first is found.
    auto found = std::ranges::partition_point(range, [&](const T& own) { return comparer(own, item) < 0; });
    int place = int(found - this->begin());
    return found != range.end() && comparer(*found, item) == 0 ? place : ~place;
  }
  void CopyTo(std::span<T> array, int arrayIndex = 0) const { CopyTo(0, array, arrayIndex, Count()); }
  void CopyTo(int index, std::span<T> array, int arrayIndex, int count) const {
    // Both ranges are checked before the first item is copied, so a target that is too short stays
    // untouched.
    std::ranges::copy(Range(*this, index, count), Range(array, arrayIndex, count).begin());
  }

  void Reverse() { Reverse(0, Count()); }
  void Reverse(int index, int count) {
    Change();
    std::ranges::reverse(Range(*this, index, count));
  }
  // Equal items keep no order.
  template <class Comparison = Ascending>
  void Sort(Comparison comparison = {}) {
    Sort(0, Count(), comparison);
  }
  template <class Comparison = Ascending>
  void Sort(int index, int count, Comparison comparison = {}) {
    Change();
    std::ranges::sort(Range(*this, index, count), [&](const T& a, const T& b) { return comparison(a, b) < 0; });
  }

  // For walks during which the list may change: that ends them early. The vector's own iterators don't bear it.
  class Enumerator {
   public:
    explicit Enumerator(const ValueTypeList& list) : list_(list), version_(list.version_) {}
    bool MoveNext() {
      bool more = version_ == list_.version_ && index_ < list_.Count();
      // Current holds a copy, so it outlasts a change of the list; after the end it is a default
      // item.
      current_ = more ? list_.GetRef(index_++) : T();
      return more;
    }
    const T& Current() const { return current_; }
    // The version stays the one from the beginning: after a change of the list, a reset walk still
    // ends at once.
    void Reset() {
      index_ = 0;
      current_ = T();
    }

   private:
    const ValueTypeList& list_;
    unsigned version_;
    int index_ = 0;
    T current_{};
  };
  Enumerator GetEnumerator() const { return Enumerator(*this); }

 private:
  void Change(int added = 0) {
    ++version_;
    EnsureCapacity(Count() + added);
  }
  static auto At(auto& items, int64_t index) {
    // An index equal to the size passes, since it is where appending happens and where ranges end.
    if (index < 0 || index > std::ssize(items)) throw std::out_of_range("ValueTypeList");
    return items.begin() + index;
  }
  static auto Range(auto& items, int index, int count) {
    // A negative count makes an empty range, but the start is still checked.
    return std::ranges::subrange(At(items, index), At(items, int64_t(index) + std::max(count, 0)));
  }

  unsigned version_ = 0;
};

}  // namespace Velkin::Common
