#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "host/base/Type.h"

namespace Velkin::Resources {

// How much of what some assets need is on the device; the resource manager fills it in.
struct ProgressInfo {
  explicit ProgressInfo(std::vector<std::string> requestedAssets) : requestedAssets(std::move(requestedAssets)) {}
  std::vector<std::string> requestedAssets;
  int64_t CurrentBytesAll = 0, TotalBytesAll = 0;
};

class IResourceManager {
  DESCRIBE_AS("Velkin.Resources.IResourceManager", IResourceManager)

 public:
  virtual ~IResourceManager() = default;
  virtual void UpdateAssetDownloadProgress(ProgressInfo& info) = 0;
};

}  // namespace Velkin::Resources
