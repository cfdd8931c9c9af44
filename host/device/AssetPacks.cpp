/*
 * Stands in for a store with folders among the packaged files: a pack counts as delivered when its
 * folder exists. Each answer comes before the call returns, so callers must be ready for their
 * callback to run at once. Current gives the object set by Use, or this packaged one while none is
 * set.
 */
#include "host/device/AssetPacks.h"

#include <filesystem>

#include "host/base/Folders.h"

namespace host {
namespace {

AssetPacks*& Used() {
  static AssetPacks* used = nullptr;
  return used;
}

std::string FolderOf(const std::string& pack) { return Folders::FilePath(Folders::PackagedAssets() + "/packs/" + pack); }
bool Exists(const std::string& pack) { return std::filesystem::is_directory(FolderOf(pack)); }

}  // namespace

AssetPacks& AssetPacks::Current() {
  static AssetPacks packaged;
  return Used() ? *Used() : packaged;
}
void AssetPacks::Use(AssetPacks* packs) { Used() = packs; }

void AssetPacks::Size(const std::string& pack, Func<void, AssetPackError, int64_t> answer) {
  // Nothing has to be downloaded, so the size is 0 even for a pack that exists.
  answer(Exists(pack) ? AssetPackError::None : AssetPackError::StoreNotFound, 0);
}

// The delivery is already done when returned, Available or Failed.
std::shared_ptr<AssetPack> AssetPacks::Retrieve(const std::string& pack) {
  auto delivery = std::make_shared<AssetPack>();
  if (Exists(pack)) {
    delivery->status = AssetPackStatus::Available;
    delivery->progress = 1;
  } else {
    delivery->status = AssetPackStatus::Failed;
    delivery->error = AssetPackError::StoreNotFound;
  }
  return delivery;
}

// Reports success but leaves the folder in place.
void AssetPacks::Remove(const std::string&, Func<void, AssetPackError> answer) { answer(AssetPackError::None); }
void AssetPacks::ConfirmMobileData(Func<void, bool> answer) { answer(true); }

std::optional<AssetPacks::Place> AssetPacks::Find(const std::string& pack, const std::string& file) const {
  std::string path = FolderOf(pack) + "/" + file;
  std::error_code none;
  // With an error code, a missing file gives an empty result instead of an exception.
  uint64_t size = std::filesystem::file_size(path, none);
  if (none) return {};
  return Place{path, 0, size};
}

}  // namespace host
