#include "resources/ResProfiler.h"

#include <tsl/ordered_map.h>

#include <filesystem>
#include <fstream>

#include "host/base/Clock.h"
#include "host/device/Preferences.h"
#include "resources/ResLogger.h"

namespace Velkin::Resources::Standard {

bool ResProfiler::mEnableSample = false;

namespace {

constexpr std::string_view kEnableSample = "ResProfiler.EnableSample";

struct SampleEvent {
  double StartTime = 0;
  int Times = 0;
  double Duration = 0;  // milliseconds
  bool IsEvent = false;
};
struct EventGroup {
  std::string Name;
  std::vector<std::pair<std::string, double>> Events;
  double TotalTime = 0;
};

tsl::ordered_map<std::string, SampleEvent>& Samples() {
  static tsl::ordered_map<std::string, SampleEvent> samples;
  return samples;
}

void FormatEvent(std::string& text, int number, const std::string& name, const SampleEvent& event) {
  if (event.Times > 1)
    text += Format("[{0}]{1}: {2:F2}ms/{3:F2}ms, Times: {4}\n", number, name, event.Duration / event.Times, event.Duration,
                   event.Times);
  else text += Format("[{0}]{1}: {2:F2}ms\n", number, name, event.Duration);
}

// The longest first.
std::vector<EventGroup> Groups() {
  tsl::ordered_map<std::string, EventGroup> groups;
  for (auto& [name, event] : Samples()) {
    if (event.IsEvent) continue;
    std::string word = name.substr(0, name.find(' '));
    EventGroup& group = groups[word];
    group.Name = word;
    group.Events.emplace_back(name, event.Duration);
    group.TotalTime += event.Duration;
  }
  std::vector<EventGroup> sorted;
  for (auto& [name, group] : groups) sorted.push_back(group);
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
  SampleEvent& sample = Samples().try_emplace(name, SampleEvent{.IsEvent = isEvent}).first.value();
  ++sample.Times;
  sample.StartTime = host::Clock::RealTimeNowDouble();
}

void ResProfiler::End(const std::string& name) {
  auto sample = Samples().find(name);
  if (sample == Samples().end()) return ResLogger::Error("Has not BeginSample Event " + name);
  sample.value().Duration += (host::Clock::RealTimeNowDouble() - sample->second.StartTime) * 1000;
}

void ResProfiler::DumpSimple(std::string& text) {
  if (Samples().empty()) return;
  text += "Events:\n";
  int number = 0;
  for (auto& [name, event] : Samples())
    if (event.IsEvent) FormatEvent(text, ++number, name, event);
  auto groups = Groups();
  text += Format("EventGroups: {0}\n", groups.size());
  number = 0;
  for (auto& group : groups)
    text += Format("[{0}]{1}:{2:F2}s, Events: {3}\n", ++number, group.Name, group.TotalTime / 1000, group.Events.size());
}

void ResProfiler::Dump(std::string& text) {
  if (Samples().empty()) return;
  DumpSimple(text);
  text += Format("Events: {0}\n", Samples().size());
  int number = 0;
  for (auto& [name, event] : Samples()) FormatEvent(text, ++number, name, event);
  auto groups = Groups();
  text += Format("EventGroups: {0}\n", groups.size());
  number = 0;
  for (auto& group : groups) {
    text +=
        Format("[{0}]{1}, Events: {2}, TotalTime: {3:F2}s\n", ++number, group.Name, group.Events.size(), group.TotalTime / 1000);
    int place = 0;
    for (auto& [name, duration] : group.Events) text += Format("\t[{0}] {1}: {2:F2}ms\n", ++place, name, duration);
  }
}

void ResProfiler::DumpLog() {
  if (Samples().empty()) return;
  std::string text;
  Dump(text);
  std::filesystem::create_directories(ResLogger::GetLogPath("ResLog"));
  std::ofstream(ResLogger::GetLogPath("ResLog") + "/res_profiler_" + ResLogger::GetTimeStamp() + ".log", std::ios::app) << text;
}

}  // namespace Velkin::Resources::Standard
