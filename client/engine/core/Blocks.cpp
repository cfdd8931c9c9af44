/*
 * Rounds each request up to steps of 64 bytes and keeps a free list for each step, linked through
 * the returned blocks themselves.
 */
#include "engine/core/Blocks.h"

#include <new>

namespace Velkin::Tasks {
namespace {

constexpr size_t kStep = 64, kSizes = 32;  // up to 2 kB; bigger ones are rare

struct Free {
  Free* next;
};
Free* lists[kSizes];

#if __has_feature(address_sanitizer)
constexpr bool kKeep = false;
#else
constexpr bool kKeep = true;
#endif

}  // namespace

void* TakeBlock(size_t bytes) {
  size_t size = (bytes + kStep - 1) / kStep;
  // 100 bytes use list 2 and get 128 bytes; from 1985 bytes on, size is 32 and the heap serves
  // directly.
  if (size >= kSizes || !kKeep) return ::operator new(bytes);
  Free* block = lists[size];
  if (!block) return ::operator new(size * kStep);
  lists[size] = block->next;
  return block;
}

void GiveBlock(void* block, size_t bytes) {
  // The bytes must be those given to TakeBlock, else the block lands in a list of another size.
  size_t size = (bytes + kStep - 1) / kStep;
  if (size >= kSizes || !kKeep) return ::operator delete(block);
  lists[size] = new (block) Free{lists[size]};
}

}  // namespace Velkin::Tasks
