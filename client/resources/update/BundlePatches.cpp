/*
 * Turns downloaded patches into whole files. For each remote patch it finds the packaged file of
 * the same name, makes the new one in the download folder unless a sound one lies there already,
 * and registers the result with the remote provider under the plain name. The patches run one
 * after another, and one that fails is logged without stopping the others. Reading digests and
 * patching happen in the background.
 */
#include "resources/update/BundlePatches.h"

#include <fstream>

#include "engine/core/VlkRoot.h"
#include "host/base/Clock.h"
#include "host/base/Files.h"
#include "host/base/Md5.h"
#include "host/base/Strings.h"
#include "resources/GameConfig.h"
#include "resources/InBackground.h"
#include "resources/ReadFile.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/packs/GoogleAssetPackUtils.h"
#include "resources/packs/GoogleAssetProvider.h"
#include "resources/update/BsPatch.h"
#include "util/D2.h"

using namespace Velkin::Resources::Standard;

namespace SlgGame {
namespace {

// The MD5 of a made file lies beside it: the map only knows that of the patch.
std::string DigestOf(const std::string& made) { return made + ".md5"; }

// A file that was cut short or damaged no longer fits its digest and is made again, as is one
// without a digest.
bool IsMade(const std::string& made) {
  std::ifstream file(made, std::ios::binary), digest(DigestOf(made));
  std::string known;
  return file && digest >> known && host::Md5Text(file) == known;
}

// Tells a failed write from a broken patch, because only the former makes ApplyBundlePatches
// return false.
struct NoRoom : std::runtime_error {
  using runtime_error::runtime_error;
};

void Make(std::string_view old, const std::string& patch, const std::string& made) {
  // Stays outside the try, or a broken patch would be reported as a full device.
  std::string content = BsPatch(old, host::ReadFile(patch));
  try {
    host::WriteFile(made, content);
    // The digest comes last: if the process ends between the two writes, IsMade finds no digest
    // that fits and the file is made anew.
    host::WriteFile(DigestOf(made), host::Md5Text(content));
  } catch (const std::runtime_error& e) {
    throw NoRoom(e.what());
  }
}

// The packaged file, from wherever the application keeps it.
STTask<std::string> ReadPackaged(std::shared_ptr<VlkBundleInfo> file) {
  if (file->IsRaw) return Velkin::Resources::ReadBytes(file->FinalName);
  if (dynamic_cast<GoogleAssetProvider*>(file->Provider.get()))
    return GoogleAssetPackUtils::Inst().GetBytesFromAAB(file->FinalName);
  return Velkin::Resources::ReadBytes(file->Provider->Folder() + "/" + file->FinalName);
}

STTask<> Apply(StandardResourceManager& resources, std::shared_ptr<VlkBundleInfo> patch) {
  const std::string name = host::ReplaceAll(patch->Name, "_patch", "");
  auto packaged = resources.AssetProviders().back()->GetBundleInfoByName(name);
  if (!packaged) throw std::runtime_error("The application has no " + name);
  // The same patch may be for several files, and for that of another version of the application.
  std::string file = patch->MD5 + packaged->MD5;
  // Keeps what follows the last dot: a patch named intro.mp4_patch gives a file that ends in
  // .mp4_patch.
  if (size_t dot = patch->Name.rfind('.'); dot != std::string::npos) file += patch->Name.substr(dot);
  if (!IsPlainFileName(file)) throw std::runtime_error("The patch has a bad name");
  std::string from = resources.GetBundleFinalName(patch->Name, EProviderType::Remote),
              made = GameConfig::DOWNLOAD_PATH() + "/" + file;
  // A patch that we publish bears the MD5 of the packaged file that it is for. Of any other it would make garbage.
  const std::string isFor = "/" + patch->Name + "_for_";
  // A path without the _for_ part passes unchecked. With it, the MD5 of this very package must
  // follow: for town_patch the path has to contain /town_patch_for_ and then packaged->MD5.
  if (from.find(isFor) != from.npos && from.find(isFor + packaged->MD5) == from.npos)
    throw std::runtime_error("The update was made for another package than this one");

  double start = host::Clock::RealTimeNow();
  auto there = std::make_shared<bool>();
  co_await Velkin::Resources::InBackground([there, made] { *there = IsMade(made); });
  if (!*there) {
    std::string old = co_await ReadPackaged(packaged);
    co_await Velkin::Resources::InBackground([old = std::move(old), from, made] { Make(old, from, made); });
    D2::LogImportant(Format("BSDIFF : {0} time {1}", patch->Name, int((host::Clock::RealTimeNow() - start) * 1000)),
                     host::LogType::Log);
  }

  // A raw file is registered with its full path, a bundle with its bare file name.
  VlkBundleMapItem item{
      .Name = name, .FinalName = patch->IsRaw ? made : file, .Size = -1, .MD5 = patch->MD5, .IsRaw = patch->IsRaw};
  // Without this bit the made file counts as a bundle of the ordinary kind.
  item.BundleType = EBundleType(int(patch->BundleType) & ~int(EBundleType::PatchBundle));
  if (!patch->IsRaw) {
    item.Assets = patch->Files;
    item.Dependencies = patch->DependsOn;
  }
  resources.AddBundleInfoToRemoteAssetProvider(item);
}

}  // namespace

STTask<bool> ApplyBundlePatches() {
  bool room = true;
  auto& resources = *Velkin::Vlk::Root()->GetComponent<StandardResourceManager>();
  for (auto& patch : resources.GetPatchBundleList(EProviderType::Remote)) {
    try {
      co_await Apply(resources, patch);
    } catch (const std::exception& e) {
      // Once false it stays false, though the remaining patches are still tried.
      room &= !dynamic_cast<const NoRoom*>(&e);
      D2::LogImportant("Patch " + patch->Name + ": " + e.what(), host::LogType::Error);
    }
  }
  co_return room;
}

}  // namespace SlgGame
