/*
 * Provides the bundles that come inside asset packs. Bundles are opened in place, at an offset
 * within the pack's file, while raw files are copied out into a folder of their own when they are
 * registered. Initialize reads the bundle map and then clears that folder of files the map doesn't
 * know. The packs must have been loaded by GoogleAssetPackUtils before, or neither way finds
 * anything.
 */
#include "resources/packs/GoogleAssetProvider.h"

#include <filesystem>

#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/device/Preferences.h"
#include "resources/ResLogger.h"
#include "resources/packs/GoogleAssetPackUtils.h"
#include "util/CommonUtil.h"

namespace Velkin::Resources::Standard {
namespace {

// Raw files are read by their path, so they must lie by themselves. One that is there stays until an update of the
// application brings another.
void CopyRawFile(const VlkBundleMapItem& item, const std::string& path) {
  // The digest joins checksum and size, for example "ab12:300", and is kept under the item's name.
  std::string copied = "CopyRawFiles." + item.Name, digest = item.MD5 + ":" + std::to_string(item.Size);
  // Both are needed: the file may have been deleted while the digest remained, or be there from an
  // older version.
  if (std::filesystem::exists(path) && host::Preferences::GetString(copied) == digest) return;
  auto bytes = GoogleAssetPackUtils::Inst().GetTextFromAPR(item.FinalName);
  if (!bytes) return ResLogger::Error("CopyRawFiles readbuffer failed from installTime fileName : " + item.FinalName);
  host::WriteFile(path, *bytes);
  // Written last, so a copy that was broken off isn't taken for a finished one, and the next
  // registration repeats it.
  host::Preferences::SetString(copied, digest);
}

}  // namespace

// A file that no pack lists gives an empty pack name, for which there is no request, so it throws
// as well. The second exception is for a pack that isn't available yet or doesn't have the file.
EngineAssetBundle::Place GoogleAssetBundle::Find() const {
  const std::string& file = BundleInfo()->FinalName;
  std::string pack = GoogleAssetPackUtils::GetPackNameByFile(file);
  if (!GoogleAssetPackUtils::Inst().GetPackRequest(pack)) throw std::runtime_error("AssetPack is null : " + pack);
  auto place = GoogleAssetPackUtils::Inst().Find(pack, file);
  if (!place) throw std::runtime_error("AssetLocation is null");
  return {place->path, place->offset};
}

GoogleAssetProvider::GoogleAssetProvider(std::string bundlemapFileName, int32_t priority)
    // Not among the downloads: an update may have files of the same names.
    : BaseAssetProvider(SlgGame::CommonUtil::GetLocalStoragePath() + "/PackedFiles", priority),
      bundlemapFileName_(std::move(bundlemapFileName)) {
  // Initialize goes through this folder, and the directory iterator throws where there is none.
  std::filesystem::create_directories(Folder());
}

STTask<std::shared_ptr<IAssetProvider>> GoogleAssetProvider::Initialize() {
  auto self = co_await ReadBundleMap(host::Folders::PackagedAssets() + "/" + bundlemapFileName_);
  std::unordered_set<std::string> known;
  // Must come after the map is read, since a file not in this set is deleted below.
  ListFiles(known);
  std::error_code none;
  // Copies left by an earlier package would otherwise pile up. With the error code, a file that
  // can't be removed is simply left there.
  for (auto& file : std::filesystem::directory_iterator(Folder()))
    if (!known.contains(file.path())) std::filesystem::remove(file, none);
  co_return self;
}

// A name that isn't in the map gives 0, like a bundle that hasn't begun.
float GoogleAssetProvider::GetProgress(const std::string& bundleName) const {
  auto found = bundleMap_.find(bundleName);
  return found == bundleMap_.end() ? 0 : found->second->Progress();
}

void GoogleAssetProvider::Dispose() {
  for (auto& [name, bundle] : bundleMap_) bundle->SetInvalidBundle();
}

IAssetProvider::Info GoogleAssetProvider::Register(const VlkBundleMapItem& item) {
  Info info = BaseAssetProvider::Register(item);
  // After the base class, whose info holds the path to copy to. The item's own FinalName is the
  // name within the pack.
  if (info->IsRaw) ResLogger::Guard([&] { CopyRawFile(item, info->FinalName); });
  return info;
}

// Makes the kind of bundle whose Find looks in the packs instead of the folder.
std::shared_ptr<EngineAssetBundle> GoogleAssetProvider::MakeBundle(Info info) const {
  return std::make_shared<GoogleAssetBundle>(std::move(info), Folder());
}

}  // namespace Velkin::Resources::Standard
