#pragma once
// Packs of files that the store delivers with the application or after it. Main thread only.
//
// Where there is no such store, the packs lie among the packaged files, in packs/NAME. Tests put a store of their own in
// its place.
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "host/base/Action.h"

namespace host {

enum class AssetPackStatus { Pending, Retrieving, Available, Loading, Loaded, Failed, WaitingForWifi, RequiresUserConfirmation };
enum class AssetPackError { None = 0, NetworkError = 6, StoreNotFound = 11, NotOwned = 13 };

// One delivery, as it goes on.
struct AssetPack {
  AssetPackStatus status = AssetPackStatus::Pending;
  AssetPackError error = AssetPackError::None;
  float progress = 0;  // 0 to 1
  bool IsDone() const { return status == AssetPackStatus::Available || status == AssetPackStatus::Failed; }
};

class AssetPacks {
 public:
  struct Place {
    std::string path;
    uint64_t offset = 0, size = 0;
  };

  virtual ~AssetPacks() = default;
  // How much must be downloaded for it.
  virtual void Size(const std::string& pack, Func<void, AssetPackError, int64_t> answer);
  virtual std::shared_ptr<AssetPack> Retrieve(const std::string& pack);
  virtual void Remove(const std::string& pack, Func<void, AssetPackError> answer);
  // Asks the player whether it may come over mobile data.
  virtual void ConfirmMobileData(Func<void, bool> answer);
  // Where a file of a delivered pack lies; none where it has no such file.
  virtual std::optional<Place> Find(const std::string& pack, const std::string& file) const;

  static AssetPacks& Current();
  static void Use(AssetPacks* packs);  // none: those among the packaged files
};

}  // namespace host
