#pragma once
#include <string_view>

namespace VlkGame {

// Named stretches of work for an outside profiler. None is attached, so marking one costs nothing.
struct ProfilingData {
  void Dispose() {}
};
struct ProfilingMarker {
  std::string_view name;
  void Dispose() {}
};
class Profiling {
 public:
  static ProfilingData Sample(std::string_view) { return {}; }
  static ProfilingMarker SampleMarker(std::string_view name) { return {name}; }
};

}  // namespace VlkGame
