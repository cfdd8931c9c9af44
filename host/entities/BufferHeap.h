#pragma once
// The memory of buffers that have outgrown their cells, and of recorded commands. Shots and sparks come and go by the hundred,
// so what one gives back serves the next. Any thread.
#include <cstddef>

namespace host::entities {

struct BufferHeap {
  static void* Take(size_t bytes);
  static void Give(void* block, size_t bytes);  // as many as were asked for
  static void FreeSpare();
};

}  // namespace host::entities
