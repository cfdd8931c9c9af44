#pragma once
#include <cstdint>

namespace host {

// What the program takes, in bytes. Asking is too slow for every frame. Main thread.
struct MemoryUse {
  int64_t resident = 0, reserved = 0;  // all that lies in memory; the addresses for its data
  int64_t heapUsed = 0, heapSize = 0;
  int64_t graphics = 0;  // textures, without their smaller copies, and buffers

  static MemoryUse Now();
  static void AddGraphics(int64_t bytes);  // by whoever gives them to the device, or takes them back
};

}  // namespace host
