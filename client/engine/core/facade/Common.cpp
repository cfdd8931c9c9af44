#include "engine/core/facade/Common.h"

#include "engine/core/facade/Audio.h"
#include "resources/ProgressInfo.h"
#include "resources/ResourceManagerExtensions.h"

namespace VlkGame::Facade {

Action<> Common::External::NextFrameExecute;
std::unordered_set<std::string> Common::External::downloadOkCacheDict;
Func<Velkin::Criware::PlayAudioRequest, int> Audio::Externals::FunGetAudioConfig;

void Common::External::NextFrameOnce(const Func<void>& action) {
  NextFrameExecute -= action;
  NextFrameExecute += action;
}

bool Common::External::AssetExist(const std::string& resName) {
  if (downloadOkCacheDict.contains(resName)) return true;
  auto* resources = Velkin::Resources::ResourceManagerExtensions::GetResourceManager(Velkin::Vlk::Root());
  if (!resources) return false;
  Velkin::Resources::ProgressInfo progress({resName});
  resources->UpdateAssetDownloadProgress(progress);
  if (progress.CurrentBytesAll < progress.TotalBytesAll) return false;
  downloadOkCacheDict.insert(resName);
  return true;
}

}  // namespace VlkGame::Facade
