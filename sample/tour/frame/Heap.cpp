/*
 * Counts heap requests per thread: through hooks where a sanitizer owns the heap, and else by
 * standing in for the C library's functions and passing each request on to glibc. Freeing isn't
 * counted.
 */
#include "sample/tour/frame/Heap.h"

#include <cstddef>

namespace {
thread_local int64_t allocations = 0;
}

int64_t sample::HeapAllocations() { return allocations; }

#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)

#include <sanitizer/allocator_interface.h>

static const int hooked =
    __sanitizer_install_malloc_and_free_hooks([](const volatile void*, size_t) { ++allocations; }, [](const volatile void*) {});

#else

extern "C" {
void* __libc_malloc(size_t);
void* __libc_calloc(size_t, size_t);
void* __libc_realloc(void*, size_t);
void* __libc_memalign(size_t, size_t);

void* malloc(size_t size) noexcept {
  ++allocations;
  return __libc_malloc(size);
}
void* calloc(size_t count, size_t size) noexcept {
  ++allocations;
  // Both numbers go on separately, so that glibc can check their product for overflow.
  return __libc_calloc(count, size);
}
void* realloc(void* memory, size_t size) noexcept {
  ++allocations;
  return __libc_realloc(memory, size);
}
void* aligned_alloc(size_t alignment, size_t size) noexcept {
  ++allocations;
  return __libc_memalign(alignment, size);
}
}

#endif
