/*
 * Gathers the process's memory figures from the kernel and from malloc, beside a running total of
 * graphics bytes that callers report.
 */
#include "host/device/MemoryUse.h"

#include <malloc.h>
#include <unistd.h>

#include <fstream>

namespace host {

namespace {
int64_t graphicsBytes = 0;
}

MemoryUse MemoryUse::Now() {
  int64_t page = sysconf(_SC_PAGESIZE), other = 0, resident = 0, data = 0;
  // The kernel counts in pages here; unneeded fields fall into other.
  std::ifstream("/proc/self/statm") >> other >> resident >> other >> other >> other >> data;
  struct mallinfo2 heap = mallinfo2();
  // Blocks with a mapping of their own are missing from arena and uordblks, hence hblkhd in both.
  return {resident * page, data * page, int64_t(heap.uordblks + heap.hblkhd), int64_t(heap.arena + heap.hblkhd), graphicsBytes};
}

void MemoryUse::AddGraphics(int64_t bytes) { graphicsBytes += bytes; }

}  // namespace host
