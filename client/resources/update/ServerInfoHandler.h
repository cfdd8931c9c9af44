#pragma once
// Asks the version service what belongs to this version of the application: the bundle map of its content, the list of its
// optional content, where the announcements are, and settings. The answer is a text:
//
//   # optional content:bundle map:version
//   0f3a:77c1:1_4_2
//   1:notice.example/a;notice.example/b:NoticeUrl           1: https
//   GameConfig:StoreUrl:store.example/castle
//
// Main thread only.
#include <optional>
#include <string>

#include "engine/core/STTask.h"

namespace Velkin::Resources::Standard {
struct RemoteAssetProviderConfig;
}

namespace SlgGame {

class ServerInfoHandler {
  using RemoteAssetProviderConfig = Velkin::Resources::Standard::RemoteAssetProviderConfig;

 public:
  enum class VMSVersionCode : int32_t {
    ERRORLOGIC = -2,  // an answer that can't be used
    ERRORNET = -1,
    NOT_NEED_UPDATE,
    NEED_UPDATE,
    FORCED_UPDATE,
    MAINTENANCE,
    REVERT_VERSION,
    VERSION_NOT_FOUND,
  };

  static ServerInfoHandler& Inst();

  // Asks, and lets the launch update go on with the answer.
  STTask<> Visit();
  STTask<VMSVersionCode> CheckUpdate(bool isStartUpCheck);
  // Reads the answer and completes the task: with `code` where the answer is empty. The address and attempt are for the log.
  void DealVMSResult(bool isStartUpCheck, STTaskCompletionSource<VMSVersionCode>& task, std::string_view verJson,
                     const std::string& realUrl, int32_t retryIdx, VMSVersionCode code);
  VMSVersionCode VMSCode = VMSVersionCode::NOT_NEED_UPDATE;  // of the last visit

  // "1_4_2"
  static std::string GetApplicationVersion();
  // Names of this version's bundle map, and of the list of its optional content with ".txt". Empty for none.
  static std::string ResUpdateMD5, AdditionalMD5;
  // The preference that holds the name of the stored bundle map.
  static constexpr const char* LastServerBundleMapMd5Key = "LastServerBundleMapMd5Key";
  // What marks lines of the answer.
  static constexpr const char *NoticeInfoKey = "Notice", *GameConfigInfoKey = "GameConfig";

  // Each replaces what is known only where it isn't empty.
  void SetLocalBundleInfo(const std::string& localBundlePath, const std::string& localBundleMapName);
  // How the content of this version is downloaded; `localRemoteBundleMapContent` is the stored bundle map, if any.
  RemoteAssetProviderConfig PrepareRemoteAssetProviderConfig(const std::string& localRemoteBundleMapContent) const;
  std::optional<RemoteAssetProviderConfig> PrepareAdditionalAssetProviderConfig(
      const std::string& bundleMapFileName) const;  // none without a name
  // What both providers ask and tell.
  static void TrackEventAction(const std::string& eventName, const std::string& info);
  static void TrackEventAction_Additional(const std::string& eventName, const std::string& info);
  static std::string GetRealIp(const std::string& url);
  static bool CheckServerMapError();  // true as often as a tester asked for

  static std::string GetUpdateUrl();
  STTask<> ShowForceUpdate();

  // For a service that answers in JSON. This one's answer is plain text, so they log that there is nothing to read.
  int32_t GetVersion(const std::string& key) const;
  void SaveVersion() {}
  void DealGameStatic();

 private:
  RemoteAssetProviderConfig PrepareConfig(const std::string& folder) const;

  std::string _localBundlePath, _localBundleMapName;
};

}  // namespace SlgGame
