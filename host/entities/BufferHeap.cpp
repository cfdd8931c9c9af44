/*
 * Recycles memory blocks through one locked list for each power of two, so threads contend only
 * over the same size. Larger blocks go straight to operator new and delete.
 */
#include "host/entities/BufferHeap.h"

#include <sanitizer/asan_interface.h>

#include <bit>
#include <mutex>
#include <span>
#include <vector>

namespace host::entities {
namespace {

constexpr size_t kLargestKept = 64 << 10, kKeptOfEachSize = 4 << 20;  // bytes

struct alignas(64) Spare {
  std::mutex lock;
  std::vector<void*> blocks;
};

std::span<Spare> AllSpare() {
  // Never deleted, so it outlasts other statics at exit. The width of 65536 is 17, giving lists 0
  // to 16.
  static auto* all = new Spare[std::bit_width(kLargestKept)];
  return {all, std::bit_width(kLargestKept)};
}
Spare& SpareOf(size_t size) { return AllSpare()[std::countr_zero(size)]; }

}  // namespace

void* BufferHeap::Take(size_t bytes) {
  if (bytes > kLargestKept) return operator new(bytes);
  // 100 bytes round up to 128, list 7; Give must get the same count to find that list.
  const size_t size = std::bit_ceil(bytes);
  Spare& spare = SpareOf(size);
  std::lock_guard hold(spare.lock);
  if (spare.blocks.empty()) return operator new(size);
  void* block = spare.blocks.back();
  spare.blocks.pop_back();
  // Only the bytes asked for are opened, so the sanitizer reports use of the rounding.
  ASAN_UNPOISON_MEMORY_REGION(block, bytes);
  return block;
}

void BufferHeap::Give(void* block, size_t bytes) {
  if (bytes > kLargestKept) return operator delete(block);
  const size_t size = std::bit_ceil(bytes);
  Spare& spare = SpareOf(size);
  std::lock_guard hold(spare.lock);
  if (spare.blocks.size() * size >= kKeptOfEachSize) return operator delete(block);
  ASAN_POISON_MEMORY_REGION(block, size);
  spare.blocks.push_back(block);
}

void BufferHeap::FreeSpare() {
  for (Spare& spare : AllSpare()) {
    std::lock_guard hold(spare.lock);
    for (void* block : std::exchange(spare.blocks, {})) operator delete(block);
  }
}

}  // namespace host::entities
