#pragma once
#include <cstdint>
#include <string>

namespace Utils {

// What debug screens tell about drawing and memory.
class RenderStatsAgent {
 public:
  // Of all active objects, whether a camera sees them or not.
  static void GetMeshStats(int64_t& triangles, int64_t& vertices, int& visibleSkinMeshCount, int& visibleAnimations);
  static void GetDrawStats(int& batches, int& savedByBatching, int& setPassCalls, int& shadowCasters);  // of the last picture
  static void GetScreenStats(int& width, int& height, int& memory);
  static void GetMemStats(int64_t& total, int64_t& managedHeap);  // bytes: in use, and the size of the heap
  static std::string FormatNumber(int64_t n);                     // "1.5K"
  static std::string GetStats();
};

}  // namespace Utils
