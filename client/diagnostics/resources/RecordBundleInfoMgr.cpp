/*
 * Keeps a list of the bundles, sounds and movies loaded since recording began and writes it out as
 * text. StartRecord empties the list, reads the bundle sizes from the bundle map and hooks the
 * sound and video callbacks. AddLoadBundle and OnPlayCriSoundFileAction then add an entry for a
 * name not seen before, with RecordKeySet as their shared filter. All state is static. PrintRecord
 * writes the list in load order, PrintLoadBundleInfo the bundle names grouped by provider.
 */
#include "diagnostics/resources/RecordBundleInfoMgr.h"

#include "audio/manager/CriwareAudioManager.h"
#include "diagnostics/DatedLogFile.h"
#include "engine/core/VlkRoot.h"
#include "host/base/Clock.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "resources/bundles/BundleMap.h"
#include "ui/framework/media/GameCriVideo.h"
#include "util/CommonUtil.h"

namespace SlgGame {
namespace {

std::string bundleResPath;

void Error(std::string_view text) { host::Console::Write(host::LogType::Error, text); }

}  // namespace

std::vector<RecordInfo> RecordBundleInfoMgr::RecordInfoList;
std::set<std::string> RecordBundleInfoMgr::RecordKeySet;
std::map<std::string, std::set<std::string>> RecordBundleInfoMgr::RecordProviderDic;
std::map<std::string, float> RecordBundleInfoMgr::BundleSizeDic;
std::map<std::string, std::string> RecordBundleInfoMgr::BundleNameDic;
float RecordBundleInfoMgr::TotalSize = 0;

const std::string& RecordBundleInfoMgr::BundleResPath() { return bundleResPath; }
void RecordBundleInfoMgr::BundleResPath(std::string path) { bundleResPath = std::move(path); }

void RecordBundleInfoMgr::StartRecord() {
  using namespace Velkin::Criware;
  ClearInfo();
  // BundleResPath has to be set before this call; without it the record runs with sizes of 0 and
  // empty file names.
  if (!bundleResPath.empty()) InitBundleInfo(bundleResPath + "/bundlemap.map.txt");
  if (IAudioManager* audio = AudioManagerExtensions::GetAudioManager(Velkin::Vlk::Root()))
    CriwareAudioManagerExtensions::SetOnPlayCriSoundFileAction(audio, &OnPlayCriSoundFileAction);
  VlkGame::GameCriVideo::OnPlayCriSoundFile = &OnPlayCriSoundFileAction;
}

// The sizes, the final names and the provider lists stay, so a second StartRecord does not read
// the map again.
void RecordBundleInfoMgr::ClearInfo() {
  RecordInfoList.clear();
  RecordKeySet.clear();
  TotalSize = 0;
}

void RecordBundleInfoMgr::InitBundleInfo(const std::string& filePath) {
  // The map is read once. A later change of BundleResPath has no effect while sizes are held.
  if (!BundleSizeDic.empty()) return;
  if (filePath.empty()) return Error("InitBundleInfo Input FilePath is Nil!");
  std::ifstream file(filePath);
  if (!file) return Error("InitBundleInfo Input FilePath don't Exist!");
  ReadFrom(file);
}

void RecordBundleInfoMgr::ReadFrom(std::istream& reader) {
  // Reads up to the first line that starts with the prefix. A line that can't be parsed is
  // reported and skipped, and the rest is still read.
  for (std::string line; std::getline(reader, line) && !line.starts_with(BUNDLE_INFO_PREFIX);) {
    Velkin::Resources::Standard::VlkBundleMapItem item;
    try {
      item.ReadMeta(line);
    } catch (const std::runtime_error& bad) {
      Error(std::string("[RecordBundleInfoMgr] ") + bad.what());
      continue;
    }
    // Dividing twice by 1024 turns bytes into MB: 1572864 becomes 1.5.
    BundleSizeDic[item.Name] = float(item.Size) / 1024 / 1024;
    BundleNameDic[item.Name] = item.FinalName;
  }
}

void RecordBundleInfoMgr::AddLoadBundle(const std::string& bundleName, const std::string& assetProviderName) {
  // Only the first load of a bundle counts until ClearInfo. If a second provider loads it
  // meanwhile, neither the list nor that provider's set changes.
  if (!RecordKeySet.insert(bundleName).second) return;
  RecordProviderDic[assetProviderName].insert(bundleName);
  RecordInfo info{
      .LoadTime = host::Clock::Coarse(host::Clock::RealTimeNow()), .BundleName = bundleName, .ProviderName = assetProviderName};
  // A bundle that the map doesn't know is still recorded, with size 0, and adds nothing to
  // TotalSize.
  if (auto size = BundleSizeDic.find(bundleName); size != BundleSizeDic.end()) info.Size = size->second;
  if (auto name = BundleNameDic.find(bundleName); name != BundleNameDic.end()) info.FileName = name->second;
  TotalSize += info.Size;
  RecordInfoList.push_back(std::move(info));
}

void RecordBundleInfoMgr::OnPlayCriSoundFileAction(const std::string& criFileName, int) {
  // The file name serves as both BundleName and FileName. Size stays 0 and ProviderName empty, so
  // these entries leave TotalSize alone.
  if (RecordKeySet.insert(criFileName).second)
    RecordInfoList.push_back({host::Clock::Coarse(host::Clock::RealTimeNow()), criFileName, criFileName});
}

void RecordBundleInfoMgr::PrintRecord() {
  std::string text, time = DateAndTimeText(), folder = CommonUtil::GetLocalStoragePath() + "/DumpSimpleInfo";
  for (const RecordInfo& info : RecordInfoList)
    text += Format("{0},{1},{2}, {3}, {4}\n", info.BundleName, info.FileName, info.Size, info.LoadTime, info.ProviderName);
  // The time becomes part of a file name, where a slash would be read as a folder.
  std::ranges::replace_if(time, [](char c) { return c == ' ' || c == ':' || c == '/'; }, '_');
  std::filesystem::create_directories(folder);
  host::WriteFile(folder + "/RecordInfo_" + time + ".csv", text);
}

void RecordBundleInfoMgr::PrintLoadBundleInfo(const std::string& path) {
  std::string folder = path.empty() ? host::Folders::FilePath(host::Folders::PackagedAssets()) : path;
  // The bundles come from sets, so each file lists a name once and in sorted order.
  for (const auto& [provider, bundles] : RecordProviderDic) {
    std::string text;
    for (const std::string& bundle : bundles) text += bundle + "\n";
    host::WriteFile(folder + "/" + provider + ".txt", text);
  }
}

}  // namespace SlgGame
