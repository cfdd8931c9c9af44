#pragma once
// The memory of buffers that have outgrown their cells. Shots and sparks come and go by the hundred, so what one gives back
// serves the next. Any thread.
#include <cstddef>

namespace host::entities {

struct BufferHeap {
  static void* Take(size_t bytes);
  static void Give(void* block, size_t bytes);  // as many as were asked for
};

}  // namespace host::entities
