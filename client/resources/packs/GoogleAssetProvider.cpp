#include "resources/packs/GoogleAssetProvider.h"

#include <filesystem>

#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/device/Preferences.h"
#include "resources/GameConfig.h"
#include "resources/ResLogger.h"
#include "resources/packs/GoogleAssetPackUtils.h"

namespace Velkin::Resources::Standard {
namespace {

// Raw files are read by their path, so they must lie by themselves. One that is there stays until an update of the
// application brings another.
void CopyRawFile(const VlkBundleMapItem& item, const std::string& path) {
  std::string copied = "CopyRawFiles." + item.Name, digest = item.MD5 + ":" + std::to_string(item.Size);
  if (std::filesystem::exists(path) && host::Preferences::GetString(copied) == digest) return;
  auto bytes = GoogleAssetPackUtils::Inst().GetTextFromAPR(item.FinalName);
  if (!bytes) return ResLogger::Error("CopyRawFiles readbuffer failed from installTime fileName : " + item.FinalName);
  host::WriteFile(path, *bytes);
  host::Preferences::SetString(copied, digest);
}

}  // namespace

EngineAssetBundle::Place GoogleAssetBundle::Find() const {
  const std::string& file = BundleInfo()->FinalName;
  std::string pack = GoogleAssetPackUtils::GetPackNameByFile(file);
  if (!GoogleAssetPackUtils::Inst().GetPackRequest(pack)) throw std::runtime_error("AssetPack is null : " + pack);
  auto place = GoogleAssetPackUtils::Inst().Find(pack, file);
  if (!place) throw std::runtime_error("AssetLocation is null");
  return {place->path, place->offset};
}

GoogleAssetProvider::GoogleAssetProvider(std::string bundlemapFileName, int32_t priority)
    : BaseAssetProvider(SlgGame::GameConfig::DOWNLOAD_PATH(), priority), bundlemapFileName_(std::move(bundlemapFileName)) {
  std::filesystem::create_directories(Folder());
}

STTask<std::shared_ptr<IAssetProvider>> GoogleAssetProvider::Initialize() {
  return ReadBundleMap(host::Folders::PackagedAssets() + "/" + bundlemapFileName_);
}

float GoogleAssetProvider::GetProgress(const std::string& bundleName) const {
  auto found = bundleMap_.find(bundleName);
  return found == bundleMap_.end() ? 0 : found->second->Progress();
}

void GoogleAssetProvider::Dispose() {
  for (auto& [name, bundle] : bundleMap_) bundle->SetInvalidBundle();
}

IAssetProvider::Info GoogleAssetProvider::Register(const VlkBundleMapItem& item) {
  Info info = BaseAssetProvider::Register(item);
  if (info->IsRaw) ResLogger::Guard([&] { CopyRawFile(item, info->FinalName); });
  return info;
}

std::shared_ptr<EngineAssetBundle> GoogleAssetProvider::MakeBundle(Info info) const {
  return std::make_shared<GoogleAssetBundle>(std::move(info), Folder());
}

}  // namespace Velkin::Resources::Standard
