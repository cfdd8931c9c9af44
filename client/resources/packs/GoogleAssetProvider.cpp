#include "resources/packs/GoogleAssetProvider.h"

#include <filesystem>

#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/device/Preferences.h"
#include "resources/GameConfig.h"
#include "resources/ReadFile.h"
#include "resources/ResLogger.h"
#include "resources/packs/GoogleAssetPackUtils.h"

namespace Velkin::Resources::Standard {
namespace {

class GoogleAssetBundle : public EngineAssetBundle {
 public:
  using EngineAssetBundle::EngineAssetBundle;

 protected:
  Place Find() const override {
    const std::string& file = BundleInfo()->FinalName;
    std::string pack = GoogleAssetPackUtils::GetPackNameByFile(file);
    auto place = GoogleAssetPackUtils::Inst().Find(pack, file);
    if (!place) throw std::runtime_error("AssetPack is null : " + pack);
    return {place->path, place->offset};
  }
};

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

GoogleAssetProvider::GoogleAssetProvider(std::string bundlemapFileName, int32_t priority)
    : BaseAssetProvider(SlgGame::GameConfig::DOWNLOAD_PATH(), priority), bundlemapFileName_(std::move(bundlemapFileName)) {
  std::filesystem::create_directories(Folder());
}

STTask<std::shared_ptr<IAssetProvider>> GoogleAssetProvider::Initialize() {
  auto self = shared_from_this();
  BundleMap map;
  map.ReadFrom(co_await ReadText(host::Folders::PackagedAssets() + "/" + bundlemapFileName_));
  RegiestBundleMap(map.Bundles());
  co_return self;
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
