/*
 * Finds the files in the download folder that nothing needs any longer, and deletes them.
 * OldDownloads gathers what is needed into one set, from the stored bundle map, the asset
 * providers and the list of optional content, and reports each other regular file in the folder.
 * RemoveOldDownloads stores a new optional list first, because OldDownloads reads it back from
 * disk.
 */
#include "resources/update/OldDownloads.h"

#include <filesystem>

#include "engine/core/VlkRoot.h"
#include "host/base/Files.h"
#include "host/base/Guarded.h"
#include "resources/GameConfig.h"
#include "resources/bundles/BaseAssetProvider.h"
#include "resources/bundles/BundleMap.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/update/ResSyncLogic.h"
#include "util/D2.h"

namespace SlgGame {

using namespace Velkin::Resources::Standard;

namespace {
std::string OptionalList() { return GameConfig::DOWNLOAD_PATH() + "/lastAdditionalBundlemap.txt"; }
}  // namespace

std::vector<std::string> OldDownloads() {
  // Holds two kinds of entries: full paths, and bare MD5s of patches. Paths are compared as text,
  // so they have to be spelt as the directory iterator below spells them.
  std::unordered_set<std::string> needed{GameConfig::GetLocalRemoteBundleMapPath()};
  auto& resources = *Velkin::Vlk::Root()->GetComponent<StandardResourceManager>();
  for (auto& provider : resources.AssetProviders())
    if (auto* known = dynamic_cast<BaseAssetProvider*>(provider.get())) known->ListFiles(needed);
  if (std::filesystem::exists(OptionalList())) {
    BundleMap optional;
    host::Guarded([&] { optional.ReadFrom(host::ReadFile(OptionalList())); });
    for (const VlkBundleMapItem& item : optional.Bundles()) needed.insert(GameConfig::DOWNLOAD_PATH() + "/" + item.FinalName);
    // The list lies in the folder that is being swept, so it has to name itself as needed.
    needed.insert(OptionalList());
  }

  // The name of what a patch has made, and of its digest, begins with the MD5 of the patch.
  for (auto& patch : resources.GetPatchBundleList(EProviderType::Remote)) needed.insert(patch->MD5);

  std::error_code none;
  std::vector<std::string> old;
  // With the error code a folder that doesn't exist gives an empty loop instead of an exception.
  // Subfolders aren't entered.
  for (auto& file : std::filesystem::directory_iterator(GameConfig::DOWNLOAD_PATH(), none)) {
    // An MD5 has 32 hex digits, so this prefix matches both the patched file and its digest.
    const std::string path = file.path(), madeBy = file.path().filename().string().substr(0, 32);
    if (!needed.contains(path) && !needed.contains(madeBy) && file.is_regular_file(none)) old.push_back(path);
  }
  return old;
}

void RemoveOldDownloads(const std::string& optionalList) {
  // Stored before the check below, so that the list is kept even when nothing may be deleted yet.
  if (!optionalList.empty()) host::Guarded([&] { host::WriteFile(OptionalList(), optionalList); });
  // An update that was withdrawn may come again, and one that was broken off has yet to learn its files.
  if (ResSyncLogic* sync = ResSyncLogic::Inst(); !sync || !sync->IsUpToDate()) return;
  std::error_code none;
  int removed = 0;
  // A file that can't be deleted counts as 0 and doesn't stop the others.
  for (const std::string& file : OldDownloads()) removed += std::filesystem::remove(file, none);
  if (removed) D2::LogImportant(Format("[ResSync] {0} old downloads removed", removed), host::LogType::Log);
}

}  // namespace SlgGame
