/*
 * Measures time and memory between Begin and End, summed up by name, and writes the sums as text.
 * All samples sit in one map that keeps the order of first use. The dumps list events singly and
 * gather the other samples into groups by the first word of their names. Begin must come before
 * End for a name, and runs of the same name must not overlap.
 */
#include "resources/ResProfiler.h"

#include <tsl/ordered_map.h>

#include <filesystem>

#include "host/base/Clock.h"
#include "host/device/MemoryUse.h"
#include "host/device/Preferences.h"
#include "resources/ResLogger.h"
#include "resources/manager/AssetBundleCache.h"

namespace Velkin::Resources::Standard {

bool ResProfiler::mEnableSample = false;

namespace {

constexpr std::string_view kEnableSample = "ResProfiler.EnableSample";

using SampleEvent = ResProfiler::SampleEvent;
using EventGroup = ResProfiler::EventGroup;

tsl::ordered_map<std::string, SampleEvent>& Samples() {
  // Made on first use, so it is ready even for a sample taken while other statics are still being
  // set up.
  static tsl::ordered_map<std::string, SampleEvent> samples;
  return samples;
}

void FormatEvent(std::string& text, int number, const SampleEvent& event) {
  auto size = AssetBundleCache::FormatSize;
  std::string memory = "GMM: " + size(event.GfxUsed) + "/" + size(event.MonoHeapUsed) + "/" + size(event.MemoryUsed);
  // With a single run the average equals the sum, so only one time is printed.
  if (event.Times > 1)
    text += Format("[{0}]{1}: {2:F2}ms/{3:F2}ms, Times: {4}, {5}\n", number, event.Name, event.AvgDuration, event.Duration,
                   event.Times, memory);
  else text += Format("[{0}]{1}: {2:F2}ms, {3}\n", number, event.Name, event.Duration, memory);
}

// The longest first.
std::vector<EventGroup> Groups() {
  tsl::ordered_map<std::string, EventGroup> groups;
  for (auto& [name, event] : Samples()) {
    if (event.IsEvent) continue;
    // "Load icon.png" falls into the group "Load"; a name without a space is its own group, since
    // find then gives npos and substr takes everything.
    std::string word = name.substr(0, name.find(' '));
    EventGroup& group = groups[word];
    group.Name = word;
    group.Events.push_back(event);
    group.TotalTime += event.Duration;
  }
  std::vector<EventGroup> sorted;
  for (auto& [name, group] : groups) sorted.push_back(group);
  // Stable, so groups with equal times stay in the order in which they first came up.
  std::ranges::stable_sort(sorted, std::greater(), &EventGroup::TotalTime);
  return sorted;
}

}  // namespace

void ResProfiler::InitDebugSettings() { mEnableSample = host::Preferences::GetInt(kEnableSample) != 0; }
void ResProfiler::EnableSample(bool enable) {
  mEnableSample = enable;
  host::Preferences::SetInt(kEnableSample, enable);
}

void ResProfiler::Begin(const std::string& name, bool isEvent) {
  // An existing sample is kept with its sums, and isEvent only counts the first time a name is
  // used. The map's iterators give constant access, hence value().
  SampleEvent& sample = Samples().try_emplace(name, SampleEvent{.Name = name, .IsEvent = isEvent}).first.value();
  ++sample.Times;
  host::MemoryUse memory = host::MemoryUse::Now();
  sample.StartGfx = memory.graphics;
  sample.StartMonoHeap = memory.heapUsed;
  sample.StartMemory = memory.resident;
  // The clock is read last here and first in End, so looking up the memory isn't part of the
  // measured time.
  sample.StartTime = host::Clock::RealTimeNow();
}

void ResProfiler::End(const std::string& name) {
  // Stays quiet while there are no samples at all; an unknown name is only an error once there are
  // some.
  if (Samples().empty()) return;
  auto found = Samples().find(name);
  if (found == Samples().end()) return ResLogger::Error("Has not BeginSample Event " + name);
  SampleEvent& sample = found.value();
  sample.Duration += float((host::Clock::RealTimeNow() - sample.StartTime) * 1000);
  // Duration is the sum over all runs: 10 ms and 30 ms give 40, and 20 on average. Times was
  // already raised by Begin, so it is at least 1 here.
  sample.AvgDuration = sample.Duration / float(sample.Times);
  host::MemoryUse memory = host::MemoryUse::Now();
  // Adds the change over this run, which is negative where memory was freed in between.
  sample.GfxUsed += memory.graphics - sample.StartGfx;
  sample.MonoHeapUsed += memory.heapUsed - sample.StartMonoHeap;
  sample.MemoryUsed += memory.resident - sample.StartMemory;
}

void ResProfiler::DumpSimple(std::string& text) {
  if (Samples().empty()) return;
  text += "Events:\n";
  int number = 0;
  for (auto& [name, event] : Samples())
    if (event.IsEvent) FormatEvent(text, ++number, event);
  auto groups = Groups();
  text += Format("EventGroups: {0}\n", groups.size());
  number = 0;
  // Durations are kept in milliseconds, group totals are shown in seconds.
  for (auto& group : groups)
    text += Format("[{0}]{1}:{2:F2}s, Events: {3}\n", ++number, group.Name, group.TotalTime / 1000, group.Events.size());
}

void ResProfiler::Dump(std::string& text) {
  if (Samples().empty()) return;
  // Starts with the short form, so the groups appear twice: first as a summary, then below with
  // their samples.
  DumpSimple(text);
  text += Format("Events: {0}\n", Samples().size());
  int number = 0;
  for (auto& [name, event] : Samples()) FormatEvent(text, ++number, event);
  auto groups = Groups();
  text += Format("EventGroups: {0}\n", groups.size());
  number = 0;
  for (auto& group : groups) {
    text +=
        Format("[{0}]{1}, Events: {2}, TotalTime: {3:F2}s\n", ++number, group.Name, group.Events.size(), group.TotalTime / 1000);
    int place = 0;
    for (auto& event : group.Events) text += Format("\t[{0}]{1}: {2:F2}ms\n", ++place, event.Name, event.Duration);
  }
}

void ResProfiler::DumpLog() {
  if (Samples().empty()) return;
  std::string text;
  Dump(text);
  // Append opens the file but doesn't create its folder.
  std::filesystem::create_directories(ResLogger::GetLogPath("ResLog"));
  // A second dump within the same second has the same name and is added to that file.
  ResLogger::Append(ResLogger::GetLogPath("ResLog") + "/res_profiler_" + ResLogger::GetTimeStamp() + ".log", text);
}

}  // namespace Velkin::Resources::Standard
