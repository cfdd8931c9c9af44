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
  VMSVersionCode VMSCode = VMSVersionCode::NOT_NEED_UPDATE;  // of the last visit

  // "1_4_2"
  static std::string GetApplicationVersion();
  // Names of this version's bundle map, and of the list of its optional content with ".txt". Empty for none.
  static std::string ResUpdateMD5, AdditionalMD5;
  // The preference that holds the name of the stored bundle map.
  static constexpr const char* LastServerBundleMapMd5Key = "LastServerBundleMapMd5Key";

  // Each replaces what is known only where it isn't empty.
  void SetLocalBundleInfo(const std::string& localBundlePath, const std::string& localBundleMapName);
  // How the content of this version is downloaded; `localRemoteBundleMapContent` is the stored bundle map, if any.
  RemoteAssetProviderConfig PrepareRemoteAssetProviderConfig(const std::string& localRemoteBundleMapContent) const;
  RemoteAssetProviderConfig PrepareAdditionalAssetProviderConfig(const std::string& bundleMapFileName) const;

  STTask<> ShowForceUpdate();

 private:
  // `none` is the result of an empty answer.
  VMSVersionCode DealVMSResult(bool isStartUpCheck, std::string_view text, VMSVersionCode none, int32_t index);
  RemoteAssetProviderConfig PrepareConfig(const std::string& folder) const;

  std::string _localBundlePath, _localBundleMapName;
};

}  // namespace SlgGame
