#pragma once
// What the developers' tools show of the resources. They read these records as JSON, under these names.
#include <cstdint>
#include <string>
#include <vector>

namespace Velkin::Resources {

struct DebugBundleInfo {
  std::string BundleName;
  int32_t RefCount = 0;
  std::string Status;  // "true" while it is open
  bool operator<(const DebugBundleInfo& other) const { return BundleName < other.BundleName; }
};
struct DebugProviderInfo {
  std::string AssetPath, SpawnScene, SpawnTime;
  int64_t LoadingTime = 0;
  int32_t RefCount = 0;
  std::string Status;
  std::vector<DebugBundleInfo> DependBundleInfos;
  bool operator<(const DebugProviderInfo& other) const { return AssetPath < other.AssetPath; }
};
struct DebugPackageData {
  std::string PackageName;
  std::vector<DebugProviderInfo> ProviderInfos;
};
struct DebugReport {
  int32_t FrameCount = 0;
  std::vector<DebugPackageData> PackageDatas;
};

}  // namespace Velkin::Resources
