#pragma once
#include <string_view>

namespace Utils {

// Marks a stretch of code for a profiler. Nothing is measured in the game as it ships.
class Profiling {
 public:
  struct ProfilingData {
    void Dispose() {}
  };
  static ProfilingData Sample(std::string_view name) { return {}; }
};

}  // namespace Utils
