#pragma once
// Time stamps for tools that record loads one by one. The game itself never switches them on.
#include <cstdint>
#include <string>

#include "engine/core/ValueTypeRingBuffer.h"

namespace Velkin::Resources::Profiler {

enum class EventSampleTypes : int32_t { BundleLoad, BundleLoadSync, AssetLoad, AssetLoadSync, Instantiate, SceneLoad, GC, Custom };

struct EventSample {
  int64_t StartTime = 0, EndTime = 0;
  EventSampleTypes Type = EventSampleTypes::BundleLoad;
  std::string Name;
};

class ResourceProfiler {
 public:
  static ResourceProfiler& Instance();
  bool enabled = false;
  int64_t GetTimeStamp() const;  // hundredths of a millisecond since the start; 0 while it is off
};

struct EventSampleHandle {
  Common::ValueTypeRingBuffer<EventSample>::ElementReference reference;

  // Once, and only while the ring still holds the sample.
  void End();
  void Dispose() { End(); }
};

}  // namespace Velkin::Resources::Profiler
