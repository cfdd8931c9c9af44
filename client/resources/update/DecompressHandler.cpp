/*
 * Unpacks the archives that come with the application into the download folder. PatchZipInfo.json
 * names them; they are read whole and unzipped in the background, one after another. Only when all
 * of them succeeded does TakeMap look for a bundle map among the files, to put it in the place of
 * the last downloaded one, and a preference then marks the work as done for later launches.
 * Failures are logged and leave that mark unset.
 */
#include "resources/update/DecompressHandler.h"

#include <filesystem>
#include <nlohmann/json.hpp>

#include "facade/Game.h"
#include "host/base/Clock.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Strings.h"
#include "host/device/Preferences.h"
#include "platform/LogEventKey.h"
#include "resources/GameConfig.h"
#include "resources/InBackground.h"
#include "resources/ReadFile.h"
#include "resources/bundles/BundleMap.h"
#include "resources/packs/GoogleAssetPackUtils.h"
#include "resources/update/ResSyncLogic.h"
#include "resources/update/ServerInfoHandler.h"
#include "resources/update/Unzip.h"
#include "util/D2.h"

using Analytics::LogEventKey;
using host::LogType, host::Preferences;
using namespace Velkin::Resources::Standard;

namespace SlgGame {
namespace {

constexpr char DECOMPRESS_PATCHES_KEY[] = "DECOMPRESS_PATCHES";

template <class... Args>
void DoLog(LogType level, std::string_view format, const Args&... args) {
  D2::LogImportant("[DecompressHandler] " + Format(format, args...), level);
}

std::string Packaged(const std::string& file) { return host::Folders::PackagedAssets() + "/" + file; }

// The names before one that can't be read count.
STTask<std::vector<std::string>> ReadList() {
  std::vector<std::string> names;
  try {
    auto list = nlohmann::json::parse(co_await Velkin::Resources::ReadText(Packaged("PatchZipInfo.json")));
    if (list.contains("value"))
      for (auto& name : list["value"]) names.push_back(name);
  } catch (...) {
    DoLog(LogType::Error, "DecompressPatchZip get zipInfos ERROR : errInfo={0}", host::ExceptionText());
  }
  co_return names;
}

STTask<std::string> ReadArchive(std::string file) {
  if (!GameConfig::IsAAB()) co_return co_await Velkin::Resources::ReadBytes(Packaged(file));
  auto bytes = GoogleAssetPackUtils::Inst().GetTextFromAPR(file);
  // Caught in DoUnZip, which then counts this archive as failed.
  if (!bytes) throw std::runtime_error("file bytes get null");
  co_return std::move(*bytes);
}

STTask<bool> DoUnZip(std::string file) {
  double start = host::Clock::RealTimeNow();
  // Shared with the background work, so that the log can still tell how many files were written
  // when Unzip throws midway.
  auto count = std::make_shared<int>(0);
  bool right = false;
  try {
    std::string archive = co_await ReadArchive(file);
    co_await Velkin::Resources::InBackground([archive = std::move(archive), folder = GameConfig::DOWNLOAD_PATH(), count] {
      Unzip(archive, [&](std::string_view name, std::string_view content) {
        // Folders inside the archive are dropped: a/b/town.bundle becomes town.bundle. A name
        // without a slash stays whole, as npos + 1 is 0.
        std::string plain(name.substr(name.rfind('/') + 1));
        // A file that is left out for its name doesn't make the archive fail.
        if (!IsPlainFileName(plain)) return;
        host::WriteFile(folder + "/" + plain, content);
        ++*count;
      });
    });
    right = true;
  } catch (...) {
    DoLog(LogType::Error, "DoUnZip ERROR : file={0}, errInfo={1}", file, host::ExceptionText());
  }
  DoLog(LogType::Log, "DoUnZip finish : file={0}, unZipCnt={1}, timeCost={2}", file, *count, host::Clock::RealTimeNow() - start);
  co_return right;
}

// The map among the files tells the download which of them are right already.
void TakeMap(const std::string& firstArchive) {
  // The name stands between the last underscore and the ending: patch_1_abc.zip gives abc, and the
  // map is then abc.txt in the download folder.
  std::string name = host::ReplaceAll(firstArchive.substr(firstArchive.rfind('_') + 1), ".zip", "");
  std::string map = GameConfig::DOWNLOAD_PATH() + "/" + name + ".txt";
  if (IsPlainFileName(name) && std::filesystem::exists(map)) {
    std::filesystem::remove(GameConfig::GetLocalRemoteBundleMapPath());  // it belongs to the name, also after a crash
    Preferences::SetString(ServerInfoHandler::LastServerBundleMapMd5Key, name);
    // Saved before the rename: an end between the two leaves a name without a map, rather than a
    // map under the name of another.
    Preferences::Save();
    std::filesystem::rename(map, GameConfig::GetLocalRemoteBundleMapPath());
  }
}

STTask<> Unpack(bool again) {
  if (!again && Preferences::GetInt(DECOMPRESS_PATCHES_KEY) == 1) {
    DoLog(LogType::Log, "DecompressPatchZip have already finished");
    co_return;
  }
  DoLog(LogType::Log, "DecompressPatchZip start");
  auto archives = co_await ReadList();
  // The mark isn't set here, so the next launch reads the list again.
  if (archives.empty()) co_return;
  if (ResSyncLogic* sync = ResSyncLogic::Inst()) sync->ShowTips(ResSyncLogic::ResSyncTips::DECOMPRESSING_PATCH);
  Facade::Game::TraceEventLog(LogEventKey::decompressPatchZipStart);
  std::filesystem::create_directories(GameConfig::DOWNLOAD_PATH());
  size_t finished = 0;
  // A failed archive doesn't keep the others from being unpacked. An empty name isn't tried, but
  // counts as unfinished: with three names of which one is empty, finished gets to 2 at most and
  // the mark stays unset.
  for (const std::string& archive : archives) finished += !archive.empty() && co_await DoUnZip(archive);
  Facade::Game::TraceEventLog(LogEventKey::decompressPatchZipEnd);
  if (finished == archives.size()) {
    DoLog(LogType::Log, "Decompress finish : finishCnt={0}, firstName={1}", finished, archives[0]);
    TakeMap(archives[0]);
    // Comes after everything else, so that a launch that ends earlier unpacks again.
    Preferences::SetInt(DECOMPRESS_PATCHES_KEY, 1);
    Preferences::Save();
  }
}

STTask<> UnpackThen(Func<void> callback) {
  double start = host::Clock::RealTimeNow();
  try {
    co_await Unpack(!callback);
  } catch (...) {
    DoLog(LogType::Error, "{0}", host::ExceptionText());
  }
  DoLog(LogType::Log, "Decompress end, costTime={0}", host::Clock::RealTimeNow() - start);
  if (callback) callback();
}

}  // namespace

// Nobody awaits the task: this may return while the unpacking still goes on, and only the callback
// tells of its end.
void DecompressHandler::DecompressPatchZip(Func<void> callback) { UnpackThen(std::move(callback)); }

// Only the mark goes; the unpacked files and their map stay.
void DecompressHandler::ResetDecompressState() { Preferences::DeleteKey(DECOMPRESS_PATCHES_KEY); }

}  // namespace SlgGame
