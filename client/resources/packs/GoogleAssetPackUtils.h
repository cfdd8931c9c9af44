#pragma once
#include <map>
#include <optional>
#include <string>
#include <unordered_map>

#include "engine/core/STTask.h"
#include "host/device/AssetPacks.h"
#include "host/objects/Component.h"

namespace Velkin::Resources::Standard {

// Before the application starts, brings the asset packs that this package needs to the device, one after the other; and then
// reads from them. The list of packs and their files is the static configuration's.
class GoogleAssetPackUtils : public host::Component {
  DESCRIBE_AS("Velkin.Resources.Standard.GoogleAssetPackUtils", GoogleAssetPackUtils, Component)

 public:
  static GoogleAssetPackUtils& Inst();

  // Calls back when all packs are there. Packs that an earlier package left are removed first.
  void BeginLoad(Func<void> finishCall);

  // For the launch screen: how far the pack is that is being fetched, and which one it is.
  Action<float> OnProgress;
  Action<const std::string&> OnRetrieving;
  // The store doesn't know the player: the launch can't go on.
  Action<> OnNoAccount;

  std::shared_ptr<host::AssetPack> GetPackRequest(const std::string& packName) const;
  int64_t GetPackSize(const std::string& packName) const;
  // Empty for files of no pack.
  static std::string GetPackNameByFile(const std::string& fileName);

  // Where a file of a delivered pack lies, and what is in it. None where the pack or the file isn't there.
  std::optional<host::AssetPacks::Place> Find(const std::string& packName, const std::string& fileName) const;
  std::optional<std::string> GetTextFromAPR(const std::string& packName, const std::string& fileName) const;
  std::optional<std::string> GetTextFromAPR(const std::string& fileName) const { return GetTextFromAPR("installTime", fileName); }
  STTask<std::string> GetBytesFromAAB(std::string fileName) const;  // from the pack that lists it; empty where it can't

 private:
  host::Routine Load(Func<void> finishCall);
  host::Routine CleanOldPack();
  host::Routine LoadAssetPack(std::string packName);
  void Watch(const std::string& packName, const host::AssetPack& pack, host::AssetPackStatus& lastStatus);

  std::unordered_map<std::string, std::shared_ptr<host::AssetPack>> reqList_;
  std::unordered_map<std::string, int64_t> sizeList_;
  bool refused_ = false;
};

}  // namespace Velkin::Resources::Standard
