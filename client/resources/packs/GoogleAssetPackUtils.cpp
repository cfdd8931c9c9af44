/*
 * Brings the asset packs to the device through Play Asset Delivery and reads files out of them.
 * BeginLoad starts a routine that removes old packs if the package version has changed, then takes
 * the packs one by one: first the size, then the download. Requests are kept in reqList_, and
 * reading depends on them: Find gives a place only for a pack whose request is there and
 * available. Failures are tried again after a growing pause, except where the store refuses the
 * player, which ends the load without finishCall.
 */
#include "resources/packs/GoogleAssetPackUtils.h"

#include <fstream>
#include <ranges>

#include "engine/core/D.h"
#include "facade/Game.h"
#include "host/base/Format.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "platform/LogEventKey.h"
#include "resources/GameConfig.h"
#include "util/D2.h"
#include "util/EnumValues.h"

using host::AssetPackError, host::AssetPacks, host::AssetPackStatus, host::LogType;
using SlgGame::GameConfig, Utils::EnumName, VlkGame::D;

namespace Velkin::Resources::Standard {
namespace {

template <class... Args>
void Log(LogType type, std::string_view format, const Args&... args) {
  SlgGame::D2::LogImportant("[PlayAssetDelivery] " + Format(format, args...), type);
}

void Trace(Analytics::LogEventKey key) { SlgGame::Facade::Game::TraceEventLog(key); }

// What a callback will answer.
template <class T>
struct Answer {
  // Shared between the routine and the callback. The callback holds its own pointer, so it can
  // still write when the routine was stopped in the meantime.
  std::shared_ptr<std::optional<T>> value = std::make_shared<std::optional<T>>();
  host::RoutineWait Wait() const {
    return host::Until([value = value] { return value->has_value(); });
  }
  // Only after Wait has finished: before that there is no value to read.
  const T& operator*() const { return **value; }
};

// The time before another attempt grows.
float Longer(float seconds) { return std::min(seconds * 2, 60.0f); }

}  // namespace

// The object survives scene changes, as the routines run on it. Should it be destroyed all the
// same, the reference is empty and the next call makes a new one.
GoogleAssetPackUtils& GoogleAssetPackUtils::Inst() {
  static Ref<GoogleAssetPackUtils> inst;
  if (!inst) {
    auto* object = host::GameObject::Create("GoogleAssetPackUtils");
    host::Scene::DontDestroyOnLoad(object);
    inst = object->AddComponent<GoogleAssetPackUtils>();
  }
  return *inst;
}

void GoogleAssetPackUtils::BeginLoad(Func<void> finishCall) {
  // First of all, so that an earlier load can't write into the lists after they are cleared or
  // call its own finishCall.
  StopAllRoutines();
  reqList_.clear();
  sizeList_.clear();
  refused_ = false;
  StartRoutine(Load(std::move(finishCall)));
}

host::Routine GoogleAssetPackUtils::Load(Func<void> finishCall) {
  OnProgress(0);
  // Only logged: with no packs the loop does nothing and finishCall still runs.
  if (GameConfig::SlicesList.empty()) Log(LogType::Error, "BeginLoad SlicesList is null");
  if (GameConfig::SavedPkgBaseVVer() != GameConfig::PackageBaseVVer()) co_await host::Inner(CleanOldPack());
  // A copy, because the loop waits over many frames and the configuration's list could change
  // under it.
  for (auto& pack : std::vector(GameConfig::SlicesList)) {
    co_await host::Inner(LoadAssetPack(pack.asset_pack_name));
    // LoadAssetPack has told the listeners of OnNoAccount already. The remaining packs aren't
    // asked for.
    if (refused_) co_return;
  }
  OnProgress(0);
  if (finishCall) finishCall();
}

// The last ones first. Where one can't be removed, the next start tries again.
host::Routine GoogleAssetPackUtils::CleanOldPack() {
  bool all = true;
  for (auto& pack : std::vector(GameConfig::SlicesList) | std::views::reverse) {
    // These come with the application itself and aren't removed separately.
    if (pack.asset_pack_type == "install-time") continue;
    Log(LogType::Log, "CleanOldPack start : {0}", pack.asset_pack_name);
    Answer<AssetPackError> answer;
    AssetPacks::Current().Remove(pack.asset_pack_name, [value = answer.value](AssetPackError error) { *value = error; });
    co_await answer.Wait();
    all &= *answer == AssetPackError::None;
    if (*answer == AssetPackError::None) Log(LogType::Log, "CleanOldPack success : {0}", pack.asset_pack_name);
    else Log(LogType::Error, "Error RemoveAssetPack {0} : {1}", pack.asset_pack_name, EnumName(*answer));
  }
  // The saved version is what Load compares, so it may only move on when each removal has
  // succeeded.
  if (all) GameConfig::SavedPkgBaseVVer(GameConfig::PackageBaseVVer());
}

// Works in two loops that each go on until they succeed: one for the size, one for the download.
// Only a refusal by the store, in the first loop, leaves early.
host::Routine GoogleAssetPackUtils::LoadAssetPack(std::string packName) {
  using enum Analytics::LogEventKey;
  // The pauses are 1, 2, 4, 8, 16 and 32 seconds, and then 60 each time.
  for (float wait = 1;; wait = Longer(wait)) {
    Trace(assetPackCheckStart);
    Log(LogType::Log, "StartAssetPackSizeQuery packName : {0}", packName);
    Answer<std::pair<AssetPackError, int64_t>> answer;
    AssetPacks::Current().Size(packName,
                               [value = answer.value](AssetPackError error, int64_t size) { *value = std::pair(error, size); });
    co_await answer.Wait();
    auto [error, size] = *answer;
    if (error == AssetPackError::None) {
      sizeList_[packName] = size;
      Trace(assetPackCheckComplete);
      Log(LogType::Log, "StartAssetPackSizeQuery packSize : {0}", size);
      break;
    }
    Log(LogType::Error, "Error getting download size of {0} : {1}", packName, EnumName(error));
    // Trying again wouldn't help here. The flag is set before the listeners run, since one that
    // calls BeginLoad clears it for the new load.
    if (error == AssetPackError::StoreNotFound || error == AssetPackError::NotOwned) {
      refused_ = true;
      OnNoAccount();
      co_return;
    }
    co_await host::RealSeconds(wait);
  }

  Trace(assetPackDownloadStart);
  // Outside the loop, so that a download that starts over doesn't report the same mark twice.
  std::vector<std::pair<float, Analytics::LogEventKey>> marks{
      {0.25f, assetPackDownload25Percent}, {0.5f, assetPackDownload50Percent}, {0.75f, assetPackDownload75Percent}};
  for (float wait = 1;; wait = Longer(wait)) {
    // Each attempt makes a new request and replaces the old one in the list, so GetPackRequest
    // gives the current one. The local pointer keeps it alive here.
    auto pack = reqList_[packName] = AssetPacks::Current().Retrieve(packName);
    Log(LogType::Log, "LoadAssetPack packName : {0}, status : {1}, isDone : {2}", packName, EnumName(pack->status), pack->IsDone());
    // Failed serves as a start value that a running request doesn't have, so the first status
    // counts as a change.
    for (auto lastStatus = AssetPackStatus::Failed; !pack->IsDone();) {
      // At the start, or when the player leaves his wifi in the middle.
      bool asks = pack->status == AssetPackStatus::WaitingForWifi && lastStatus != pack->status;
      // Overwrites lastStatus, so asks has to be worked out before it.
      Watch(packName, *pack, lastStatus);
      if (asks) {
        Answer<bool> answer;
        AssetPacks::Current().ConfirmMobileData([value = answer.value](bool accepted) { *value = accepted; });
        // The routine stands still until the player has answered. After a no it goes on watching,
        // and asks again only if the status leaves WaitingForWifi and comes back to it.
        co_await answer.Wait();
        if (!*answer) Log(LogType::Error, "LoadAssetPack user did not accept the confirmation");
      }
      // Several marks may be passed in one frame: a jump from 0.2 to 0.6 reports 25 and then 50
      // percent.
      while (!marks.empty() && pack->progress >= marks[0].first) {
        Trace(marks[0].second);
        marks.erase(marks.begin());
      }
      co_await host::NextFrame();
    }
    // Being done isn't enough: a request can end with an error or as Failed, and then another one
    // is made after the pause.
    if (pack->error == AssetPackError::None && pack->status != AssetPackStatus::Failed) break;
    Log(LogType::Error,
        pack->status == AssetPackStatus::Failed ? "LoadAssetPack failed : {0}" : "LoadAssetPack done for error : {0}",
        EnumName(pack->error));
    co_await host::RealSeconds(wait);
  }
  Trace(assetPackDownloadComplete);
  Log(LogType::Log, "LoadAssetPack done : {0}", packName);
}

// Once a frame while the pack comes.
void GoogleAssetPackUtils::Watch(const std::string& packName, const host::AssetPack& pack, AssetPackStatus& lastStatus) {
  // The exchange stores the new status and gives back the old one, so what follows happens once
  // per change. Listeners hear 0 for Pending, 1 for Loading, and the pack's name when Retrieving
  // begins; from then on the progress comes with each call.
  if (std::exchange(lastStatus, pack.status) != pack.status) {
    Log(LogType::Log, "Update packName : {0}, status : {1}", packName, EnumName(pack.status));
    if (pack.status == AssetPackStatus::Pending) OnProgress(0);
    else if (pack.status == AssetPackStatus::Loading) OnProgress(1);
    else if (pack.status == AssetPackStatus::Retrieving) OnRetrieving(packName);
  }
  if (pack.status != AssetPackStatus::Retrieving) return;
  Log(LogType::Log, "LoadAssetPack Retrieving : {0}", pack.progress);
  OnProgress(pack.progress);
}

std::shared_ptr<host::AssetPack> GoogleAssetPackUtils::GetPackRequest(const std::string& packName) const {
  auto found = reqList_.find(packName);
  return found == reqList_.end() ? nullptr : found->second;
}
// 0 also stands for a pack whose size hasn't been answered yet.
int64_t GoogleAssetPackUtils::GetPackSize(const std::string& packName) const {
  auto found = sizeList_.find(packName);
  return found == sizeList_.end() ? 0 : found->second;
}

// The first pack that lists the file wins. The names must match exactly.
std::string GoogleAssetPackUtils::GetPackNameByFile(const std::string& fileName) {
  for (auto& pack : GameConfig::SlicesList)
    if (std::ranges::find(pack.asset_pack_file_detail, fileName) != pack.asset_pack_file_detail.end()) return pack.asset_pack_name;
  return "";
}

// A pack counts only if it was requested since the last BeginLoad, even if it already lies on the
// device.
std::optional<AssetPacks::Place> GoogleAssetPackUtils::Find(const std::string& packName, const std::string& fileName) const {
  auto pack = GetPackRequest(packName);
  if (!pack || pack->status != AssetPackStatus::Available) return {};
  return AssetPacks::Current().Find(packName, fileName);
}

// The place is a stretch of a larger file: with offset 4096 and size 100, bytes 4096 to 4195 are
// read. A missing file gives none, but one that ends too early throws.
std::optional<std::string> GoogleAssetPackUtils::GetTextFromAPR(const std::string& packName, const std::string& fileName) const {
  auto place = Find(packName, fileName);
  if (!place) return {};
  std::ifstream file(place->path, std::ios::binary);
  std::string bytes(place->size, 0);
  file.seekg(std::streamoff(place->offset));
  file.read(bytes.data(), std::streamsize(bytes.size()));
  if (!file) throw std::runtime_error("Cannot read " + fileName + " from the pack " + packName);
  return bytes;
}

// The name is taken by value, because the task may run on after the caller's string is gone. A
// file that is empty and one that is missing both give "", and only the log tells them apart.
STTask<std::string> GoogleAssetPackUtils::GetBytesFromAAB(std::string fileName) const {
  std::string packName = GetPackNameByFile(fileName);
  if (GameConfig::FORCE_OPEN_DEBUG) {
    D::Error("GetBytesFromAAB fileName: " + fileName + " ");
    D::Error("GetBytesFromAAB packName: " + packName + " ");
    if (auto place = Find(packName, fileName))
      D::Error("GetBytesFromAAB fileInfo   size: {0} offset :{1}  path : {2}", place->size, place->offset, place->path);
  }
  auto bytes = GetTextFromAPR(packName, fileName);
  if (!bytes) D::Error(fileName + "  " + packName + " is NULL!!!!");
  co_return std::move(bytes).value_or("");
}

}  // namespace Velkin::Resources::Standard
