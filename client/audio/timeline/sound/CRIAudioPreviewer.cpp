/*
 * Reads cue sheets from the sound folder and plays them through one player per track. GetAcb scans
 * the folder when no project or sheets are known, then keeps each loaded sheet in acbTable for
 * later requests. Scan registers the first project in path order. The shared instance is made on
 * first use and removed by InstanceDispose, after which the next use starts afresh.
 */
#include "audio/timeline/sound/CRIAudioPreviewer.h"

#include "host/base/Folders.h"
#include "host/base/Log.h"

using host::LogType;

namespace CRIAudio::Zarn {
namespace {

std::string soundFolder;
CRIAudioPreviewer* instance = nullptr;

void Tell(LogType type, const std::string& text) {
  host::Console::Write(type, "[AudioControlTimelinePreviewer] Timeline Previewer: " + text);
}

}  // namespace

std::string CRIAudioConst::ACFFileAssertRoot() {
  return soundFolder.empty() ? host::Folders::PackagedAssets() + "/Res/Audio/Build/PC" : soundFolder;
}
void CRIAudioConst::ACFFileAssertRoot(std::string folder) { soundFolder = std::move(folder); }

CRIAudioPreviewer& CRIAudioPreviewer::Instance() {
  if (!instance) instance = new CRIAudioPreviewer;
  return *instance;
}
bool CRIAudioPreviewer::IsInitialized() { return instance != nullptr; }
// The pointer is cleared before the delete, so IsInitialized() is already false while Dispose
// runs.
void CRIAudioPreviewer::InstanceDispose() { delete std::exchange(instance, nullptr); }

bool CRIAudioPreviewer::Scan() {
  std::string folder = CRIAudioConst::ACFFileAssertRoot();
  CRIAudioFileLoader loader;
  const auto& projects = loader.GetAcfInfoList(true, folder);
  if (projects.empty()) {
    Tell(LogType::Error, "没找到acf文件请检查路径" + folder);
    return false;
  }
  lastAcfFile = projects.front().filePath;
  host::SoundProject::Register(lastAcfFile);
  // The loader is local, so its list has to be copied before it goes.
  acbInfoList = loader.GetAcbBaseInfoList(true, folder);
  if (acbInfoList.empty()) Tell(LogType::Error, "没找到Acb相关的任何文件请检查路径" + folder);
  return !acbInfoList.empty();
}

Acb CRIAudioPreviewer::GetAcb(const std::string& cueSheetName) {
  if (cueSheetName.empty()) {
    Tell(LogType::Warning, "cuesheet name is vacant");
    return nullptr;
  }
  // Either one missing brings a new scan, so a folder that had no sheets before is searched again
  // at the next request.
  if ((lastAcfFile.empty() || acbInfoList.empty()) && !Scan()) return nullptr;
  // Only loads that worked are in the table; a failed one is tried again next time.
  if (auto loaded = acbTable.find(cueSheetName); loaded != acbTable.end()) return loaded->second;
  Acb acb;
  for (const auto& info : acbInfoList) {
    if (info.name != cueSheetName) continue;
    try {
      acb = host::SoundBank::Read(info.acbPath, info.awbPath);
      if (!acbTable.try_emplace(cueSheetName, acb).second) Tell(LogType::Warning, "ACB already existing.");
    } catch (const std::runtime_error& error) {
      acb = nullptr;
      Tell(LogType::Warning, std::string("Failed loading ACB/AWB file. ") + error.what());
    }
  }
  return acb;
}

void CRIAudioPreviewer::SetCue(const TrackId& trackId, Acb acb, const std::string& cueName) {
  if (!acb || cueName.empty()) Tell(LogType::Warning, "insufficient ACB or cue name");
  else GetPlayer(trackId).SetCue(std::move(acb), cueName);
}

void CRIAudioPreviewer::StopAllTracks(bool stopWithoutRelease) {
  for (auto& [track, player] : playerTable) player.Stop(stopWithoutRelease);
}

void CRIAudioPreviewer::Dispose() {
  StopAllTracks(false);
  playerTable.clear();
  acbTable.clear();
  // An empty lastAcfFile makes the next GetAcb scan again, which replaces acbInfoList once a
  // project is found.
  lastAcfFile.clear();
}

}  // namespace CRIAudio::Zarn
