#pragma once
#include <chrono>
#include <string>
#include <vector>

namespace Velkin::Profiler {

// What the passes of one module cost, in milliseconds.
struct ModuleStatistics {
  std::string moduleName;
  bool isEnable = false;
  std::string updateSampleName, lateUpdateSampleName;
  int udpateCount = 0;
  double currentUpdateCostTime = 0, totalUpdateCostTime = 0, maxUpdateCostTime = 0;
  int lateUpdateCount = 0;
  double currentLateUpdateCostTime = 0, totalLateUpdateCostTime = 0, maxLateUpdateCostTime = 0;

  double averageUpdateCostTime() const { return udpateCount ? totalUpdateCostTime / udpateCount : 0; }
  double averageLateUpdateCostTime() const { return lateUpdateCount ? totalLateUpdateCostTime / lateUpdateCount : 0; }
  double totalCostTime() const { return totalUpdateCostTime + totalLateUpdateCostTime; }
  void AddUpdateTimeCostTime(double costTimeMs);
  void AddLateUpdateCostTime(double costTimeMs);
  void Clear();
};

// The dearer one first: below 0 when that is `a`.
struct CompareByTotalCostTime {
  int Compare(const ModuleStatistics& a, const ModuleStatistics& b) const {
    return (a.totalCostTime() < b.totalCostTime()) - (a.totalCostTime() > b.totalCostTime());
  }
};
struct CompareByTotalCostTimeUseIndex {
  const std::vector<ModuleStatistics>& fixedDataArray;
  int Compare(int aIndex, int bIndex) const {
    return CompareByTotalCostTime().Compare(fixedDataArray.at(size_t(aIndex)), fixedDataArray.at(size_t(bIndex)));
  }
};

// Times the modules of the manager's update list, which it knows by their place there. One stopwatch for all: passes
// are timed one after the other. A place that doesn't exist throws std::out_of_range.
class FixedListModuleProfiler {
 public:
  // Starts all statistics anew.
  void InitModules(const std::vector<const void*>& allModuleInstances, const std::vector<std::string>& moduleNames);
  void SetEnable(int index, bool enable);
  void BeginUpdate(int index);
  void EndUpdate(int index);
  void BeginLateUpdate(int index);
  void EndLateUpdate(int index);

  const std::vector<ModuleStatistics>& GetList() const { return modules_; }
  // The dearest first.
  const std::vector<const ModuleStatistics*>& GetTopList();
  int Count() const { return int(modules_.size()); }

 private:
  double Elapsed() const;

  std::vector<ModuleStatistics> modules_;
  std::vector<const ModuleStatistics*> sorted_;
  std::chrono::steady_clock::time_point watch_;
  int initCounts_ = 0;
};

using IModuleProfiler = FixedListModuleProfiler;

}  // namespace Velkin::Profiler
