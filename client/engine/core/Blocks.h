#pragma once
// Memory of tasks and routines: blocks of a few sizes that are kept for reuse, so that a steady frame never asks the
// heap. Main thread only. Under the address sanitizer every block comes fresh from the heap, so that it sees all slips.
#include <cstddef>

namespace Velkin::Tasks {

void* TakeBlock(size_t bytes);
void GiveBlock(void* block, size_t bytes);

template <class T>
struct BlockAllocator {
  using value_type = T;
  BlockAllocator() = default;
  template <class U>
  BlockAllocator(const BlockAllocator<U>&) {}
  T* allocate(size_t count) { return static_cast<T*>(TakeBlock(count * sizeof(T))); }
  void deallocate(T* things, size_t count) { GiveBlock(things, count * sizeof(T)); }
  bool operator==(const BlockAllocator&) const { return true; }
};

}  // namespace Velkin::Tasks
