#pragma once
#include <cstdint>

namespace sample {

// How often the calling thread has asked for heap memory, through `new` or `malloc`, in whatever library.
int64_t HeapAllocations();

}  // namespace sample
