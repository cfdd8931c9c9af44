/*
 * Grows, shrinks and shifts an entity's buffer without knowing its element type, leaving the work
 * on elements to ComponentType. Elements lie inline in the cell until they outgrow it, then in a
 * block from BufferHeap.
 */
#include "host/entities/Buffer.h"

#include <algorithm>
#include <stdexcept>

#include "host/base/Format.h"
#include "host/entities/BufferHeap.h"

namespace host::entities {
namespace {

char* At(BufferCell& cell, const ComponentType& type, int index) {
  return static_cast<char*>(cell.Data()) + size_t(index) * type.size;
}

}  // namespace

void BufferCell::Reserve(const ComponentType& type, int count) {
  int capacity = heap ? heapCapacity : int(type.inlineCapacity);
  if (count <= capacity) return;
  // Doubling keeps repeated adding cheap: a full buffer of 8 asked for 9 gets 16.
  heapCapacity = std::max({count, capacity * 2, 4});
  void* larger = BufferHeap::Take(size_t(heapCapacity) * type.size);
  // Data() must still see the old place here, so heap is exchanged only afterwards.
  type.Relocate(larger, Data(), length);
  if (void* outgrown = std::exchange(heap, larger)) BufferHeap::Give(outgrown, size_t(capacity) * type.size);
}

void BufferCell::Resize(const ComponentType& type, int count) {
  if (count < 0) ThrowOutOfRange(count, length);
  Reserve(type, count);
  if (count > length) type.Construct(At(*this, type, length), count - length);
  else type.Destroy(At(*this, type, count), length - count);
  length = count;
}

void BufferCell::Append(const ComponentType& type, const void* elements, int count) {
  Reserve(type, length + count);
  type.Copy(At(*this, type, length), elements, count);
  length += count;
}

void BufferCell::RemoveRange(const ComponentType& type, int first, int count) {
  // Comparing with length - first avoids the overflow that first + count could have.
  if (first < 0 || count < 0 || count > length - first) ThrowOutOfRange(first, length);
  if (count == 0) return;
  type.Destroy(At(*this, type, first), count);
  // The ranges overlap when the tail is longer than the gap, so Relocate must cope with moving
  // down.
  type.Relocate(At(*this, type, first), At(*this, type, first + count), length - first - count);
  length -= count;
}

void BufferCell::ThrowStale() { throw std::logic_error("The buffer is absent, or was fetched before a structural change"); }

void BufferCell::ThrowOutOfRange(int index, int length) {
  throw std::out_of_range(Format("Index {0} is outside a buffer of {1}", index, length));
}

}  // namespace host::entities
