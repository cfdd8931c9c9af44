#include "engine/core/AtRestart.h"
#include "engine/core/facade/Common.h"
#include "resources/ProgressInfo.h"
#include "resources/TheResources.h"

namespace VlkGame::Facade {

static const AtRestart renew([] { Common::External::downloadOkCacheDict.clear(); });

bool Common::External::AssetExist(const std::string& resName) {
  if (downloadOkCacheDict.contains(resName)) return true;
  auto* resources = Velkin::Resources::TheResources();
  if (!resources) return false;
  Velkin::Resources::ProgressInfo progress({resName});
  resources->UpdateAssetDownloadProgress(progress);
  if (progress.CurrentBytesAll < progress.TotalBytesAll) return false;
  // What nobody knows yet may be optional content, whose list is still to come.
  if (resources->HasAsset(resName)) downloadOkCacheDict.insert(resName);
  return true;
}

}  // namespace VlkGame::Facade
