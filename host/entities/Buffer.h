#pragma once
// A handle to the growing array that an entity holds of one element type; `Buffer<const T>` only reads. Any structural
// change of the world ends the handle: fetch it again. Checked builds throw where that was forgotten.
#include <span>

#include "host/entities/ComponentType.h"

namespace host::entities {

// As it lies in the chunk, followed by the room for the inline elements. Zeros are an empty buffer.
struct BufferCell {
  void* heap;
  int32_t length, heapCapacity;

  void* Data() { return heap ? heap : this + 1; }
  void Reserve(const ComponentType& type, int count);
  void Resize(const ComponentType& type, int count);
  void Append(const ComponentType& type, const void* elements, int count);
  void RemoveRange(const ComponentType& type, int first, int count);

  static constexpr uint32_t SizeFor(uint32_t inlineBytes) { return (sizeof(BufferCell) + inlineBytes + 7) & ~7u; }
  [[noreturn]] static void ThrowStale();
  [[noreturn]] static void ThrowOutOfRange(int index, int length);
};

template <class T>
class Buffer {
 public:
  using Element = std::remove_const_t<T>;

  // Of an entity that has no such buffer: false, and empty.
  Buffer() = default;
  Buffer(void* cell, const uint32_t* structure) : cell_(static_cast<BufferCell*>(cell)), structure_(structure), made_(*structure) {}
  operator Buffer<const T>() const { return cell_ ? Buffer<const T>(&Cell(), structure_) : Buffer<const T>(); }
  explicit operator bool() const { return cell_; }

  int Length() const { return cell_ ? Cell().length : 0; }
  bool IsEmpty() const { return Length() == 0; }
  T* data() const { return cell_ ? static_cast<T*>(Cell().Data()) : nullptr; }
  size_t size() const { return size_t(Length()); }
  T* begin() const { return data(); }
  T* end() const { return data() + Length(); }
  T& operator[](int index) const {
    if (unsigned(index) >= unsigned(Length())) BufferCell::ThrowOutOfRange(index, Length());
    return data()[index];
  }

  void Add(Element element) const {
    BufferCell& cell = Writable();
    if (cell.length == (cell.heap ? cell.heapCapacity : Element::kInlineCapacity)) cell.Reserve(Type(), cell.length + 1);
    new (static_cast<Element*>(cell.Data()) + cell.length++) Element(std::move(element));
  }
  // `elements` are not this buffer's own.
  void AddRange(std::span<const Element> elements) const { Writable().Append(Type(), elements.data(), int(elements.size())); }
  // The rest keeps its order.
  void RemoveAt(int index) const { RemoveRange(index, 1); }
  void RemoveRange(int first, int count) const { Writable().RemoveRange(Type(), first, count); }
  void RemoveAtSwapBack(int index) const {
    std::swap((*this)[index], (*this)[Length() - 1]);
    Resize(Length() - 1);
  }
  void Resize(int length) const { Writable().Resize(Type(), length); }
  void Reserve(int capacity) const { Writable().Reserve(Type(), capacity); }
  // Keeps its memory.
  void Clear() const { Resize(0); }

 private:
  static const ComponentType& Type() { return ComponentType::Of(IdOf<Element>()); }
  BufferCell& Cell() const {
#ifndef NDEBUG
    if (!cell_ || *structure_ != made_) BufferCell::ThrowStale();
#endif
    return *cell_;
  }
  BufferCell& Writable() const {
    static_assert(!std::is_const_v<T>);
    return Cell();
  }

  BufferCell* cell_ = nullptr;
  const uint32_t* structure_ = nullptr;
  uint32_t made_ = 0;
};

}  // namespace host::entities
