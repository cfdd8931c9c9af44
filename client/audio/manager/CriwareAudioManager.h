#pragma once
// The engine's module for sound. It loads a cue sheet when it is first asked for, starts the waiting cues in the late pass after
// that, and frees sheets that nothing uses once there are many. Requests are refused until Initialize.
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "audio/manager/RuntimeCueSheet.h"
#include "audio/manager/VlkCriwareAudioVirtualSource.h"
#include "engine/core/EngineModule.h"
#include "resources/pools/ObjectPool.h"

namespace Velkin::Criware {

struct CriwareAudioSettings {
  int32_t GC_THRESHOLD = 0;     // with more loaded sheets than this, some are freed,
  int32_t GC_TARGET_COUNT = 0;  // down to so many
  int32_t MAXIMAL_PLAYING_CUES = 0, MAXIMAL_LOADING_ACBS = 0;

  static const CriwareAudioSettings Default;
};

class CriwareAudioManager : public EngineModule, public IAudioManager, public host::Tracked {
  DESCRIBE_AS("Velkin.Criware.CriwareAudioManager", CriwareAudioManager, EngineModule, IAudioManager)

 public:
  using DownloadChecker = Func<bool, const std::unordered_set<std::string>&>;
  using SoundFileAction = Func<void, const std::string&, int>;
  using SourcePool = Dorrel::ObjectPool<VlkCriwareAudioVirtualSource>;

  static CriwareAudioManager* Instance();
  // Packaged files are named from their folder on; others stay as they are.
  static std::string StripStreamingAssetPath(const std::string& path);

  bool OpenDownloadResource = true;
  DownloadChecker resDownloadChecker;  // whether these files are on the device
  std::unordered_set<std::string> CompletedFileSet;
  std::unordered_map<std::string, float> CheckFileTimes;
  Action<const std::string&, int> OnPlayCriSoundFile;
  bool Collect = false, isLowMemory = false;

  // Again after a restart, when only the project is read anew.
  void Initialize(host::GameObject* rootObj, const std::string& acfName, const std::string& cueSheetFile,
                  const CriwareAudioSettings& settings, const std::string& dspbusSetting);
  // A restart may bring other files of the same names. What still plays keeps its own.
  void Dispose();

  // In the order in which they were first asked for.
  const std::vector<std::unique_ptr<RuntimeCueSheet>>& RuntimeCueSheets() const { return m_runtimeCueSheets; }
  void TryFreeRuntimeCueSheets(int count);
  void DoCollectCueInfo(const RuntimeCueSheet& cueSheet);
  SourcePool* AudioVirtualSourcePool() const { return m_AudioVirtualSourcePool.get(); }

  using IAudioManager::AddAudio;
  AudioHandle AddAudio(const PlayAudioRequest& request) override;
  void StopAudio(const AudioHandle& handle) override;
  void PauseAudio(const AudioHandle& handle, bool pause) override;
  void PreloadAudio(const std::string& name) override;
  STTask<> PreloadAudio(std::string name, Func<void> onCompleted) override;
  void SetVolume(const std::string& category, float volume) override;
  float GetVolume(const std::string& category) override;
  bool PreLoadAcbAwbAudioFile(const PlayAudioRequest& request) override;

  void ApplyDSPBusSnapshot(const std::string& snapshot, int milliseconds);
  void SetCategoryAisac(const std::string& category, const std::string& controlName, float value);
  // A factor on the length that keeps the pitch; only for a cue that has started.
  void SetDspTimeStretchRatio(const AudioHandle& handle, float ratio);
  void PrintCategoryInfo() const;
  void PrintBusInfo() const;

  void LateUpdate() override;
  void OnDestroy() override;

 protected:
  void OnInitialize() override;

 private:
  using Handle = std::shared_ptr<VlkCriWarePlaybackHandle>;
  bool CheckInitialized() const;
  RuntimeCueSheet& Sheet(const std::string& name);
  bool IsDownloaded(const RuntimeCueSheet& sheet);
  Handle Load(const PlayAudioRequest& request, RuntimeCueSheet& sheet);
  void ReleaseEndedHandles();
  void DropUnusedSheets();

  bool initializeCalled = false;
  CriwareAudioSettings settings;
  std::vector<std::unique_ptr<RuntimeCueSheet>> m_runtimeCueSheets;
  std::unique_ptr<SourcePool> m_AudioVirtualSourcePool;
  std::vector<VlkCriwareAudioVirtualSource*> m_activeAudioVirtualSourceSet;
  std::vector<Handle> m_activePlayhandleSet;
};

// The manager's own operations, for those who hold it by its interface.
struct CriwareAudioManagerExtensions {
  using Manager = IAudioManager*;
  using Name = const std::string&;

  static void InitializeCriware(Manager manager, host::GameObject* rootObj, Name acfName, Name cueSheetFile,
                                const CriwareAudioSettings& settings, Name dspbusSetting) {
    Of(manager).Initialize(rootObj, acfName, cueSheetFile, settings, dspbusSetting);
  }
  static void SetCheckResDownload(Manager manager, CriwareAudioManager::DownloadChecker checker) {
    Of(manager).resDownloadChecker = std::move(checker);
  }
  static void SetIsOpenDownload(Manager manager, bool isOpen) { Of(manager).OpenDownloadResource = isOpen; }
  static void SetCollectCueInfo(Manager manager, bool collect) { Of(manager).Collect = collect; }
  static void SetOnPlayCriSoundFileAction(Manager manager, const CriwareAudioManager::SoundFileAction& action) {
    (Of(manager).OnPlayCriSoundFile -= action) += action;
  }
  static void ReciveLowMemoryWaring(Manager manager) { Of(manager).isLowMemory = true; }
  static void ApplyDSPBusSnapshot(Manager manager, Name snapshot, int milliseconds) {
    Of(manager).ApplyDSPBusSnapshot(snapshot, milliseconds);
  }
  static void SetCategoryAisac(Manager manager, Name category, Name controlName, float value) {
    Of(manager).SetCategoryAisac(category, controlName, value);
  }
  static void SetDspTimeStretchRatio(Manager manager, const AudioHandle& handle, float ratio) {
    Of(manager).SetDspTimeStretchRatio(handle, ratio);
  }
  static void SetSelectorLabel(Manager manager, const AudioHandle& handle, Name selector, Name label);
  static void SetAisac(Manager manager, const AudioHandle& handle, uint32_t controlId, float value);
  // Tells OnPlayCriSoundFile of every loaded sheet.
  static void CollectCueInfo(Manager manager);

 private:
  static CriwareAudioManager& Of(Manager manager) { return dynamic_cast<CriwareAudioManager&>(*manager); }
};

}  // namespace Velkin::Criware
