/*
 * Keeps time statistics for a list of modules that are known by index. A Begin call sets watch_,
 * and the End call for the same index adds the milliseconds since then to that module's numbers.
 * InitModules has to come first, and again when the list changes, because an index means nothing
 * without it.
 */
#include "engine/core/FixedListModuleProfiler.h"

#include <algorithm>

#include "host/base/Format.h"
#include "host/base/Log.h"

namespace Velkin::Profiler {
namespace {

// Costs of 2 and then 6 give count 2, current 6, total 8 and max 6.
void Add(double cost, int& count, double& current, double& total, double& max) {
  ++count;
  current = cost;
  total += cost;
  max = std::max(max, cost);
}

}  // namespace

void ModuleStatistics::AddUpdateTimeCostTime(double costTimeMs) {
  Add(costTimeMs, udpateCount, currentUpdateCostTime, totalUpdateCostTime, maxUpdateCostTime);
}
void ModuleStatistics::AddLateUpdateCostTime(double costTimeMs) {
  Add(costTimeMs, lateUpdateCount, currentLateUpdateCostTime, totalLateUpdateCostTime, maxLateUpdateCostTime);
}
// The names and the switch are carried over; every field left out of the braces falls back to its
// default of 0.
void ModuleStatistics::Clear() { *this = {moduleName, isEnable, updateSampleName, lateUpdateSampleName}; }

void FixedListModuleProfiler::InitModules(const std::vector<const void*>& allModuleInstances,
                                          const std::vector<std::string>& moduleNames) {
  modules_.clear();
  sorted_.clear();
  for (size_t i = 0; i < allModuleInstances.size(); ++i) {
    const std::string& name = moduleNames.at(i);
    modules_.push_back({name, false, name + " Update", name + " LateUpdate"});
  }
  // A loop of its own, because push_back may move the elements and leave earlier pointers
  // dangling.
  for (const ModuleStatistics& module : modules_) sorted_.push_back(&module);
  // Counts over the profiler's whole life. From the eleventh call on it logs, but the statistics
  // are renewed all the same.
  if (++initCounts_ > 10)
    host::Console::Write(host::LogType::Error, Format("====================ModuleProfiler init too much times: {0}", initCounts_));
}

void FixedListModuleProfiler::SetEnable(int index, bool enable) {
  ModuleStatistics& module = modules_.at(size_t(index));
  module.isEnable = enable;
  // Only the current costs go to 0; totals, counts and maxima stay.
  if (!enable) module.currentUpdateCostTime = module.currentLateUpdateCostTime = 0;
}

void FixedListModuleProfiler::BeginUpdate(int index) {
  modules_.at(size_t(index)).currentUpdateCostTime = 0;
  watch_ = std::chrono::steady_clock::now();
}
void FixedListModuleProfiler::EndUpdate(int index) { modules_.at(size_t(index)).AddUpdateTimeCostTime(Elapsed()); }
void FixedListModuleProfiler::BeginLateUpdate(int index) {
  modules_.at(size_t(index)).currentLateUpdateCostTime = 0;
  watch_ = std::chrono::steady_clock::now();
}
void FixedListModuleProfiler::EndLateUpdate(int index) { modules_.at(size_t(index)).AddLateUpdateCostTime(Elapsed()); }

const std::vector<const ModuleStatistics*>& FixedListModuleProfiler::GetTopList() {
  // Sorts in place on each call, so a reference from an earlier call sees the new order too.
  std::ranges::sort(sorted_, [](auto* a, auto* b) { return CompareByTotalCostTime().Compare(*a, *b) < 0; });
  return sorted_;
}

double FixedListModuleProfiler::Elapsed() const {
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - watch_).count();
}

}  // namespace Velkin::Profiler
