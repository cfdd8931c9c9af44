/*
 * Turns requests for cues into handles, and keeps the sheets and handles behind them. A request
 * finds or makes its sheet by name, has it prepared, and gets a handle that joins the active list
 * and, if it is to play, the sheet's pending list. LateUpdate then drives everything: sheets start
 * what is pending, surplus sheets are freed, sources are updated, and handles that are no longer
 * valid are released. OnInitialize must come first for the source pool, and Initialize before
 * requests are accepted.
 */
#include "audio/manager/CriwareAudioManager.h"

#include "audio/manager/VlkCriWarePlaybackHandle.h"
#include "engine/core/VlkRoot.h"
#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/sound/Mixer.h"

using host::SoundProject;

namespace Velkin::Criware {
namespace {

constexpr host::Mixer::StretchPool kStretchPool{.id = 2104, .voices = 16, .channels = 2, .maxRate = 77'175};

// Set from OnInitialize until OnDestroy; outside that span Instance() gives null.
CriwareAudioManager* s_instance = nullptr;

// Null for an empty handle and for one of another class, so callers test the result before they
// use it.
VlkCriWarePlaybackHandle* Own(const AudioHandle& handle) { return dynamic_cast<VlkCriWarePlaybackHandle*>(handle.get()); }

void CheckSheetName(const PlayAudioRequest& request) {
  if (request.GroupName.empty()) throw std::invalid_argument("Criware的播放必须提供 GroupName/CueSheet 名称");
}

// The sheet holds plain pointers to its handles, so the handle must leave the sheet's lists before
// the last shared reference to it may go.
void Release(VlkCriWarePlaybackHandle& handle) {
  handle.runtimeCueSheet->UnregistPlayingHandle(&handle);
  handle.DoDispose();
}

// Sets something on the handle's player, and hands it to the playback.
template <class Set>
void Change(const AudioHandle& handle, Set set) {
  host::SoundPlayer* player = Own(handle) ? Own(handle)->AtomPlayer() : nullptr;
  // Without a player the setting is dropped, not kept for later.
  if (!player) return;
  set(*player);
  player->Update(Own(handle)->ExPlayback());
}

}  // namespace

const CriwareAudioSettings CriwareAudioSettings::Default{16, 12, 32, 4};

CriwareAudioManager* CriwareAudioManager::Instance() { return s_instance; }

// The slash at the end of the folder keeps a sibling such as "assets2/a.acb" from passing for a
// file in "assets".
std::string CriwareAudioManager::StripStreamingAssetPath(const std::string& path) {
  std::string folder = host::Folders::PackagedAssets() + "/";
  return path.starts_with(folder) ? path.substr(folder.size()) : path;
}

void CriwareAudioManager::OnInitialize() {
  initialized = true;
  s_instance = this;
  using Callback = SourcePool::Callback;
  // The two callbacks enter a source in the active list and take it out again; LateUpdate walks
  // that list.
  m_AudioVirtualSourcePool = std::make_unique<SourcePool>(
      nullptr, Callback(this, [this](VlkCriwareAudioVirtualSource* source) { m_activeAudioVirtualSourceSet.push_back(source); }),
      Callback(this, [this](VlkCriwareAudioVirtualSource* source) { std::erase(m_activeAudioVirtualSourceSet, source); }));
}

void CriwareAudioManager::Initialize(host::GameObject*, const std::string& acfName, const std::string&,
                                     const CriwareAudioSettings& settings, const std::string& dspbusSetting) {
  if (std::string path = RuntimeCueSheet::PathOf(acfName); !path.empty()) SoundProject::Register(path);
  // A second call registers the project and drops idle sheets, but settings and the bus setting
  // stay those of the first call.
  if (std::exchange(initializeCalled, true)) return DropUnusedSheets();  // which played on until now
  this->settings = settings;
  SoundProject::AttachBusSetting(dspbusSetting);
}

// Forgets which files were found, so they are asked about anew. The initializeCalled flag stays
// set, which makes the next Initialize take its short path.
void CriwareAudioManager::Dispose() {
  CompletedFileSet.clear();
  CheckFileTimes.clear();
  for (const Handle& handle : m_activePlayhandleSet)
    if (handle->GetAudioStatus() == eAudioStatus::Prep || handle->IsPaused()) handle->Stop();  // nobody will start it any more
  DropUnusedSheets();
}

void CriwareAudioManager::DropUnusedSheets() {
  // Ended handles go first, so that they are off their sheets' lists before CanFree is asked.
  ReleaseEndedHandles();
  std::erase_if(m_runtimeCueSheets, [](const auto& sheet) {
    if (sheet->CanFree()) sheet->FreeContent();
    return sheet->CanFree();
  });
}

void CriwareAudioManager::OnDestroy() {
  initializeCalled = false;
  // The exchange empties the member before the first release, while the temporary list keeps the
  // handles alive until the loop is done.
  for (const Handle& handle : std::exchange(m_activePlayhandleSet, {})) Release(*handle);
  m_AudioVirtualSourcePool.reset();
  s_instance = nullptr;
}

bool CriwareAudioManager::CheckInitialized() const {
  if (!initializeCalled) Vlk::Root()->LogError("CriwareAudioManager未初始化");
  return initializeCalled;
}

// A new name gets an entry at once, before it is known whether its files exist. The entries are
// held by pointer, so the reference stays good when the vector grows, until DropUnusedSheets
// erases the entry.
RuntimeCueSheet& CriwareAudioManager::Sheet(const std::string& name) {
  auto found = std::ranges::find(m_runtimeCueSheets, name, &RuntimeCueSheet::Name);
  return found != m_runtimeCueSheets.end() ? **found : *m_runtimeCueSheets.emplace_back(std::make_unique<RuntimeCueSheet>(name));
}

// A file that is missing is asked about once a second at most; one that was there, never again.
bool CriwareAudioManager::IsDownloaded(const RuntimeCueSheet& sheet) {
  // A sheet without an AWB file passes here too once it has been found, because its empty name is
  // stored along with the other one.
  if (CompletedFileSet.contains(sheet.ACBFileName) && CompletedFileSet.contains(sheet.AWBFileName)) return true;
  double now = host::Clock::RealTime();
  std::unordered_set<std::string> names;
  for (const std::string& name : {sheet.ACBFileName, sheet.AWBFileName}) {
    if (name.empty()) continue;
    auto [checked, first] = CheckFileTimes.try_emplace(name, host::Clock::Coarse(now));
    // With a file first asked about at second 10, a call at 10.5 leaves it out and one at 11.5
    // asks again.
    if (first || now - checked->second > 1) {
      checked->second = host::Clock::Coarse(now);
      names.insert(name);
    }
  }
  // When no name is due, the answer is no without asking. Without a checker, files that are due
  // count as present.
  if (names.empty() || (resDownloadChecker && !resDownloadChecker(names))) return false;
  CompletedFileSet.insert({sheet.ACBFileName, sheet.AWBFileName});
  return true;
}

// A handle that keeps the sheet, which is on its way from now on.
CriwareAudioManager::Handle CriwareAudioManager::Load(const PlayAudioRequest& request, RuntimeCueSheet& sheet) {
  if (!sheet.TryPrepareCueSheet()) {
    Vlk::Root()->LogError("cueSheet.TryPrepareCueSheet 失败 未找到相关资源！");
    return nullptr;
  }
  // The manager shares the handle with the caller, so a caller that drops it doesn't end the
  // sound. It is registered here but not pending: only AddAudio makes it start.
  Handle handle = m_activePlayhandleSet.emplace_back(VlkCriWarePlaybackHandle::Create(*this, request, sheet));
  sheet.RegistPlayingHandle(handle.get());
  return handle;
}

AudioHandle CriwareAudioManager::AddAudio(const PlayAudioRequest& request) {
  if (!CheckInitialized()) return nullptr;
  CheckSheetName(request);
  if (request.Name.empty()) throw std::invalid_argument("Criware的播放必须提供Name/CueName 名称");
  RuntimeCueSheet& sheet = Sheet(request.GroupName);
  // A sheet that is ready skips the question about its files. A refused request isn't queued, so
  // the caller has to ask again.
  if (OpenDownloadResource && !sheet.IsCriCueSheetReady() && !IsDownloaded(sheet)) return nullptr;
  Handle handle = Load(request, sheet);
  if (handle) sheet.AddPendingPlayHandle(handle.get());
  return handle;
}

bool CriwareAudioManager::PreLoadAcbAwbAudioFile(const PlayAudioRequest& request) {
  if (!CheckInitialized()) return false;
  CheckSheetName(request);
  RuntimeCueSheet& sheet = Sheet(request.GroupName);
  // True only if this call set the loading off; a sheet that is already loading or loaded gives
  // false.
  return !sheet.CriAtomCueSheet() && Load(request, sheet);
}

void CriwareAudioManager::LateUpdate() {
  int loaded = 0;
  for (auto& sheet : m_runtimeCueSheets) {
    sheet->Update();
    loaded += sheet->IsCriCueSheetReady();
  }
  // Low memory frees every sheet that can be freed, and the flag is used up. Otherwise, with the
  // default settings, 17 loaded sheets are more than 16, so up to 17 - 12 = 5 are freed.
  if (std::exchange(isLowMemory, false)) TryFreeRuntimeCueSheets(std::numeric_limits<int>::max());
  else if (loaded > settings.GC_THRESHOLD) TryFreeRuntimeCueSheets(loaded - settings.GC_TARGET_COUNT);

  for (VlkCriwareAudioVirtualSource* source : m_activeAudioVirtualSourceSet) source->InternalLateUpdate();
  ReleaseEndedHandles();
}

void CriwareAudioManager::ReleaseEndedHandles() {
  std::erase_if(m_activePlayhandleSet, [](const Handle& handle) {
    if (handle->IsValid()) return false;
    Release(*handle);
    return true;
  });
}

// Goes through the sheets in the order of their first request and skips those still loading or in
// use. Freed sheets keep their entry, so a later request can load them again. The count must be at
// least 1, since it is compared with 0 only after the step.
void CriwareAudioManager::TryFreeRuntimeCueSheets(int count) {
  for (auto& sheet : m_runtimeCueSheets) {
    if (sheet->IsCriCueSheetReady() && sheet->CanFree()) {
      sheet->FreeContent();
      --count;
    }
    if (count == 0) return;
  }
}

void CriwareAudioManager::DoCollectCueInfo(const RuntimeCueSheet& cueSheet) {
  // Both names are reported, the AWB one even when it is empty, so listeners must cope with that.
  OnPlayCriSoundFile(cueSheet.ACBFileName, 1);
  OnPlayCriSoundFile(cueSheet.AWBFileName, 1);
}

void CriwareAudioManager::StopAudio(const AudioHandle& handle) {
  if (Own(handle)) handle->Stop();
}

void CriwareAudioManager::PauseAudio(const AudioHandle& handle, bool pause) {
  if (Own(handle)) handle->Pause(pause);
}

void CriwareAudioManager::PreloadAudio(const std::string&) { throw std::logic_error("Single cues can't be preloaded"); }

// As a coroutine it hands the exception to the task's promise, and onCompleted is never called.
STTask<> CriwareAudioManager::PreloadAudio(std::string name, Func<void>) {
  PreloadAudio(name);
  co_return;
}

void CriwareAudioManager::SetVolume(const std::string& category, float volume) {
  SoundProject::Current().CategoryVolume(category, volume);
}
float CriwareAudioManager::GetVolume(const std::string& category) { return SoundProject::Current().CategoryVolume(category); }

void CriwareAudioManager::ApplyDSPBusSnapshot(const std::string& snapshot, int milliseconds) {
  if (CheckInitialized()) SoundProject::Current().ApplySnapshot(snapshot, milliseconds);
}

void CriwareAudioManager::SetCategoryAisac(const std::string& category, const std::string& controlName, float value) {
  SoundProject::Current().CategoryControl(category, controlName, value);
}

void CriwareAudioManager::SetDspTimeStretchRatio(const AudioHandle& handle, float ratio) {
  VlkCriWarePlaybackHandle* own = Own(handle);
  if (!own || !own->AtomPlayer()) return;
  // The pool is added before the player is pointed at its id.
  host::Mixer::AddStretchPool(kStretchPool);
  own->AtomPlayer()->voicePool = kStretchPool.id;
  own->SetDspTimeStretchRatio(ratio);
}

void CriwareAudioManager::PrintCategoryInfo() const {
  // The printed id is only the position in the list, from 0.
  for (int id = 0; auto& category : SoundProject::Current().categories)
    host::Console::Write(host::LogType::Error,
                         Format("CategoryInfo name:[{0}]   id:[{1}]  volume:[{2}]", category.name, id++, category.volume));
}

void CriwareAudioManager::PrintBusInfo() const {
  for (auto& bus : SoundProject::Current().buses)
    host::Console::Write(host::LogType::Error, Format("AcfDspBusInfo name:[{0}]  volume:[{1}]", bus.name, bus.now.volume));
}

void CriwareAudioManagerExtensions::SetSelectorLabel(Manager, const AudioHandle& handle, Name selector, Name label) {
  Change(handle, [&](host::SoundPlayer& player) { player.selectorLabels[selector] = label; });
}

void CriwareAudioManagerExtensions::SetAisac(Manager, const AudioHandle& handle, uint32_t controlId, float value) {
  Change(handle, [&](host::SoundPlayer& player) { player.SetControl(controlId, value); });
}

void CriwareAudioManagerExtensions::CollectCueInfo(Manager manager) {
  auto& sheets = Of(manager).RuntimeCueSheets();
  // Goes by index because a listener may request a sound and so append a sheet, which could
  // invalidate iterators.
  for (size_t i = 0; i < sheets.size(); ++i)
    if (sheets[i]->IsCriCueSheetReady()) Of(manager).DoCollectCueInfo(*sheets[i]);
}

}  // namespace Velkin::Criware
