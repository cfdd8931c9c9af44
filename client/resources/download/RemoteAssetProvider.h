#pragma once
#include <optional>
#include <unordered_set>

#include "resources/bundles/BaseAssetProvider.h"
#include "resources/download/IRemoteSynchronizationHandler.h"
#include "resources/download/WebResourceLoader.h"

namespace host {
class WebRequest;
}

namespace Velkin::Resources::Standard {

class StandardResourceManager;

struct RemoteAssetProviderConfig {
  int32_t TimeOut = 30;  // seconds for the bundle map
  int32_t Priority = 1;
  EProviderType ProviderType = EProviderType::None;
  // The packaged bundle map: what is the same there isn't downloaded.
  std::string LocalPath, LocalBundlemapFileName;
  bool NoLocal = false;
  std::string DownloadPath;  // all files lie there, under the names that the map gives them
  std::string RemoteURL, RemoteBackURL, RemoteHost;
  std::string RemoteBundlemapName;
  std::string LastRemoteBundleMap;       // the map's text, where it is known already
  bool ForceUseMD5NameOnRemote = false;  // for what is downloaded when it is wanted
  bool FileTransferResume = false;       // goes on with files that an earlier run left half done

  Func<void, const std::string& /* event */, const std::string& /* info */> TrackEventAction;
  Func<std::string, const std::string&> GetRealIp;  // the same address with the host as a number
  Func<bool> CheckServerMapError;                   // tests make requests for the map fail with it
};

// Content of the content servers. At launch it compares their bundle map with the packaged one and downloads what changed;
// while the game runs, a bundle that isn't there yet is downloaded when it is wanted. A file counts as there when it is what
// the map says, byte for byte.
class RemoteAssetProvider : public BaseAssetProvider {
 public:
  RemoteAssetProvider(RemoteAssetProviderConfig config, StandardResourceManager& manager);

  // `force` begins again where an earlier synchronization failed.
  void SynchronizeResource(IRemoteSynchronizationHandler* handler, bool force);
  // The map that the next synchronization goes by.
  void RemoteBundlemapName(std::string name) { config_.RemoteBundlemapName = std::move(name); }
  void GoGetWebResFromServer(const std::vector<std::string>* bundleNames, bool isPrioritize);
  void Pause(bool pause);
  void DoStop();

  // A file that is complete; the whole path of a raw one.
  void AddBundleInfoToMap(const VlkBundleMapItem& bundleItem);
  std::vector<Info> GetPatchBundleInfoList() const;
  // What a packaged bundle needs by the server's map; none where that is what the packaged map says.
  const std::vector<std::string>* NeedsOfPackaged(const std::string& bundleName) const;

  bool IsRemoteProvider() const override { return true; }
  bool IsOptional() const override { return config_.ProviderType == EProviderType::Additional; }
  int32_t GetBundleDownloadedBytes(const std::string& bundleName) const override;
  STTask<std::shared_ptr<IAssetBundle>> LoadAssetbundle(const std::string& bundleName, LoadPriority priority) override;
  std::shared_ptr<IAssetBundle> LoadAssetBundleSync(const std::string& bundleName) override;
  void SetAssetBundleInvalid(const std::string& bundleName) override;
  bool IsAssetbundleInDowning(const std::string& bundleName) const override;
  bool IsAssetbundleInLoadQueue(const std::string& bundleName) const override;
  void Update() override;
  void TryLeaveScene() override { webResLoader_.TryLeaveScene(); }

 private:
  // Each ends silently once the provider is gone or another synchronization has begun.
  STTask<> Synchronize(int round);
  STTask<std::string> LoadServerMapText(int round);
  STTask<std::shared_ptr<host::WebRequest>> Fetch(std::string url, std::string host) const;
  void Begin(const std::vector<VlkBundleMapItem>& changed, const std::vector<bool>& there, const std::string& serverMap);
  STTask<bool> FetchBundle(Info info);
  void Download(const Info& info, WebLoader::Done done, bool prioritize, bool byMd5 = false);
  void DownloadMissing(const std::vector<std::string>* bundleNames, bool isPrioritize);
  void OnGetWebRes(const std::string& name, const std::string& error);
  void EndRound();
  bool IsThere(VlkBundleInfo& info) const;
  std::string PathOf(const VlkBundleInfo& info) const;
  void Track(const char* event, const std::string& info = {}) const;

  RemoteAssetProviderConfig config_;
  StandardResourceManager& manager_;
  WebResourceLoader webResLoader_;
  std::string accessPreUrl_, accessHost_;  // the server that gave the map gives the files, too
  bool isPaused_ = false;
  // While somebody is asked about bundles that can't be had, the rest waits, too.
  int undecided_ = 0;
  bool isHeldBack_ = false;

  // The synchronization that is going on.
  bool started_ = false;
  int round_ = 0;
  Ref<IRemoteSynchronizationHandler> handler_;
  std::unordered_map<std::string, std::vector<std::string>> needsOfPackaged_;
  std::vector<Info> missing_;                         // in the order of the map
  std::unordered_set<std::string> updating_, asked_;  // names: not there yet; of those, being downloaded
  std::vector<std::string> failed_;                   // of those that were asked for

  std::unordered_map<std::string, int64_t> wanted_;  // bundles that somebody waits for, and his number
  int64_t lastWish_ = 0;
};

}  // namespace Velkin::Resources::Standard
