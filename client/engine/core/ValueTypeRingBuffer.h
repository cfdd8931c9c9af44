#pragma once
#include <algorithm>
#include <span>
#include <stdexcept>
#include <vector>

namespace Velkin::Common {

// Keeps the newest `capacity` elements; a further one takes the place of the oldest. Element 0 is the oldest.
template <class T>
class ValueTypeRingBuffer {
 public:
  explicit ValueTypeRingBuffer(int capacity = 32) : arr_(size_t(capacity)) {
    if (capacity < 1) throw std::out_of_range("ValueTypeRingBuffer needs room");
  }

  // Tells, before its slot is written again, that the element may be gone.
  class ElementReference {
   public:
    ElementReference() = default;
    bool IsValid() const { return buffer_ && buffer_->version_ < maxValidVersion_; }
    T& Value() const {
      if (!IsValid()) throw std::logic_error("Reference Invalid");
      return buffer_->arr_[slot_];
    }

   private:
    friend class ValueTypeRingBuffer;
    ValueTypeRingBuffer* buffer_ = nullptr;
    size_t slot_ = 0;
    int64_t maxValidVersion_ = 0;
  };

  int Count() const { return int(count_); }
  void Add(T item) {
    ++version_;
    arr_[Slot(count_)] = std::move(item);
    if (count_ < arr_.size()) ++count_;
    else head_ = Slot(1);
  }
  void AddByRef(const T& item) { Add(item); }
  T& GetRef(int index) { return arr_[Checked(index)]; }
  const T& GetRef(int index) const { return arr_[Checked(index)]; }
  ElementReference GetElementReference(int index) {
    ElementReference reference;
    reference.buffer_ = this;
    reference.slot_ = Checked(index);
    // Additions until the slot's turn comes; the last of them already ends the reference.
    size_t left = (reference.slot_ + arr_.size() - Slot(count_)) % arr_.size();
    reference.maxValidVersion_ = version_ + int64_t(std::max<size_t>(left, 1));
    return reference;
  }
  void RemoveHead(int count) {
    size_t removed = std::min(count_, size_t(std::max(count, 0)));
    head_ = Slot(removed);
    count_ -= removed;
  }
  void Clear() { RemoveHead(Count()); }  // slots keep their turn: references count on that
  bool Contains(const T& item) const { return std::find(begin(), end(), item) != end(); }
  void CopyTo(std::span<T> array, int arrayIndex) const {
    if (arrayIndex < 0 || size_t(arrayIndex) + count_ > array.size()) throw std::out_of_range("ValueTypeRingBuffer");
    std::copy(begin(), end(), array.begin() + arrayIndex);
  }
  bool IsReadOnly() const { return false; }

  // From the oldest on. An addition meanwhile makes the next step throw.
  class Enumerator {
   public:
    using value_type = T;
    using difference_type = std::ptrdiff_t;
    using pointer = const T*;
    using reference = const T&;
    using iterator_category = std::input_iterator_tag;

    const T& operator*() const { return buffer_->GetRef(index_); }
    Enumerator& operator++() {
      if (version_ != buffer_->version_) throw std::logic_error("Collection already modified");
      ++index_;
      return *this;
    }
    bool operator==(const Enumerator& other) const { return index_ == other.index_; }

   private:
    friend class ValueTypeRingBuffer;
    Enumerator(const ValueTypeRingBuffer* buffer, int index) : buffer_(buffer), version_(buffer->version_), index_(index) {}
    const ValueTypeRingBuffer* buffer_;
    int64_t version_;
    int index_;
  };
  Enumerator begin() const { return {this, 0}; }
  Enumerator end() const { return {this, Count()}; }

 private:
  size_t Slot(size_t index) const { return (head_ + index) % arr_.size(); }
  size_t Checked(int index) const {
    if (index < 0 || index >= Count()) throw std::out_of_range("ValueTypeRingBuffer");
    return Slot(size_t(index));
  }

  std::vector<T> arr_;
  size_t head_ = 0, count_ = 0;
  int64_t version_ = 0;  // counts the additions
};

}  // namespace Velkin::Common
