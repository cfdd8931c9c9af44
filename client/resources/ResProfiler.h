#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "resources/ResLogger.h"

namespace Velkin::Resources::Standard {

// Times and memory of named steps, for the reports of the resource manager. Samples are only taken while sampling is on, and listed
// together by the first word of their name; events always, and listed one by one. Main thread only.
class ResProfiler {
 public:
  // All runs of one name.
  struct SampleEvent {
    std::string Name;
    bool IsEvent = false;
    int Times = 0;
    float Duration = 0, AvgDuration = 0;                    // milliseconds
    int64_t GfxUsed = 0, MonoHeapUsed = 0, MemoryUsed = 0;  // bytes by which each grew
    // When the last one began.
    double StartTime = 0;
    int64_t StartGfx = 0, StartMonoHeap = 0, StartMemory = 0;
  };
  struct EventGroup {
    std::string Name;
    std::vector<SampleEvent> Events;
    float TotalTime = 0;
  };
  static int CompareSampleEvent(const SampleEvent& a, const SampleEvent& b) { return int(b.Duration - a.Duration); }

  static void InitDebugSettings();  // as the last run left it
  static bool EnableSample() { return mEnableSample; }
  static void EnableSample(bool enable);

  template <class... Args>
  static void BeginSample(std::string_view name, const Args&... args) {
    if (mEnableSample) Begin(ResLogger::Text(name, args...), false);
  }
  template <class... Args>
  static void EndSample(std::string_view name, const Args&... args) {
    if (mEnableSample) End(ResLogger::Text(name, args...));
  }
  template <class... Args>
  static void BeginEvent(std::string_view name, const Args&... args) {
    Begin(ResLogger::Text(name, args...), true);
  }
  template <class... Args>
  static void EndEvent(std::string_view name, const Args&... args) {
    End(ResLogger::Text(name, args...));
  }

  static void DumpSimple(std::string& text);
  static void Dump(std::string& text);
  static void DumpLog();  // into a file of its own

 private:
  static void Begin(const std::string& name, bool isEvent);
  static void End(const std::string& name);
  static bool mEnableSample;
};

}  // namespace Velkin::Resources::Standard
