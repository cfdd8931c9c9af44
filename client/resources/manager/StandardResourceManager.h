#pragma once
#include "engine/core/EngineModule.h"
#include "resources/manager/AssetBundleCache.h"
#include "resources/manager/AssetBundleLoader.h"
#include "resources/manager/AssetInstantiationManager.h"
#include "resources/manager/AssetLoader.h"
#include "resources/manager/FreeAssetsManager.h"

namespace Velkin::Resources::Standard {

class RemoteAssetProvider;

// The resource manager. A request goes through up to three queues, which all move once a frame: its bundle is opened, the
// asset is loaded from it, and where an instance was asked for, that is made.
class StandardResourceManager : public EngineModule, public IResourceManager {
  DESCRIBE_AS("Velkin.Resources.Standard.StandardResourceManager", StandardResourceManager, EngineModule, IResourceManager)

 public:
  using EProviderType = Standard::EProviderType;
  using Info = std::shared_ptr<VlkBundleInfo>;
  using Provider = std::shared_ptr<IAssetProvider>;

  // At a time: while loading has the machine to itself, while somebody plays, and at least of what must be downloaded.
  static constexpr int DefaultMaxLoadCount = 32, DefaultMinLoadCount = 4, DefaultNetMaxLoadCount = 2;

  StandardResourceManager() = default;
  ~StandardResourceManager() override;

  // The highest priority first; of the same priority, the one that came first.
  const std::vector<Provider>& AssetProviders() const { return assetProviders; }
  void RegisterAssetProvider(Provider provider);
  void UnregisterAssetProvider(const IAssetProvider* provider);

  void OnInitialize() override;
  void Update() override;

  // What the first provider knows that knows it; none where none does.
  Info GetBundleInfo(const std::string& assetName) const;
  Info GetBundleInfoByName(const std::string& bundleName) const;
  // Which bundle one means by a name: optional content its own, the game the update's before the packaged one.
  Info GetBundleInfoFor(const VlkBundleInfo& user, const std::string& bundleName) const;
  // The bundles that it needs. An update may have moved them, and left it as it was packaged.
  const std::vector<std::string>& Needs(const VlkBundleInfo& bundle) const;
  std::shared_ptr<VlkAsset> FindAsset(const std::string& assetName) const;

  // Opens a bundle for somebody who keeps it open as long as he holds the result.
  STTask<BundleHold> LoadAssetBundle(const std::string& bundleName, LoadPriority priority);
  STTask<BundleHold> LoadAssetBundle(const Info& info, LoadPriority priority);
  BundleHold LoadAssetBundleSync(const std::string& bundleName);
  BundleHold LoadAssetBundleSync(const Info& info);

  bool HasAsset(const std::string& name) const override;
  using IResourceManager::GetAssetSync;
  host::Object* GetAssetSync(const std::string& name, const Type& type) override;
  host::Object* InstantiateSync(const std::string& name) override;
  void ReleaseAsset(const std::string& name) override;
  void ReleaseInstance(const std::string& name, host::Object* instance) override { TakeBack(name, instance, true); }
  void ReleaseAndDestroyInstance(const std::string& name, host::Object* instance) override { TakeBack(name, instance, false); }
  float GetAssetLoadingProgress(const std::string& name) const override;

  STTask<> LoadScene(std::string name, bool additive) override;
  float GetSceneLoadProgress() const override;
  STTask<> TryDoLeaveScene() override;
  void DoLeaveScene() override;

  std::string GetRawFilePath(const std::string& fileName) const override;
  std::string GetBundleFinalName(const std::string& bundleName, EProviderType type) const override;
  std::vector<Info> GetPatchBundleList(EProviderType type) const override;
  void AddBundleInfoToRemoteAssetProvider(const VlkBundleMapItem& item) override;
  void SetAssetBundlePersistent(const std::string& bundleName) override;
  bool BundleIsInDownLoad(const std::string& bundleName) const override;

  void UpdateAssetDownloadProgress(ProgressInfo& info) override { UpdateProgress(info, true); }
  void UpdateBundleDownloadProgress(ProgressInfo& info) override { UpdateProgress(info, false); }

  void SetAsyncHighPriorityLoading(bool enabled) override;
  int CustomMaxLoadCount() const override { return mCustomMaxLoadCount; }
  void CustomMaxLoadCount(int count) override;
  int MaxLoadBundleCount() const override { return bundleLoader.MaxLoadingCount; }
  void MaxLoadBundleCount(int count) override { bundleLoader.MaxLoadingCount = count; }
  int MaxLoadAssetCount() const override { return assetLoader.MaxLoadingCount; }
  void MaxLoadAssetCount(int count) override { assetLoader.MaxLoadingCount = count; }
  int MaxInstantiateCount() const override { return instantiateMgr.MaxInstantiateCount; }
  void MaxInstantiateCount(int count) override { instantiateMgr.MaxInstantiateCount = count; }
  bool EnableAsyncInstantiate() const override { return instantiateMgr.EnableAsyncInstantiate; }
  void EnableAsyncInstantiate(bool enable) override { instantiateMgr.EnableAsyncInstantiate = enable; }
  int MaxLoadTimePerFrame() const override { return mMaxLoadTimePerFrame; }
  void MaxLoadTimePerFrame(int milliseconds) override { mMaxLoadTimePerFrame = milliseconds; }
  std::array<int, 3> LoaderBusyInfo() const override;

  int64_t CachedSize() const override { return bundleCache.CachedSize(); }
  int CachedBundleCount() const override { return bundleCache.CachedBundleCount(); }
  int64_t PreferedCacheSize() const override { return bundleCache.PreferedCacheSize; }
  void PreferedCacheSize(int64_t bytes) override { bundleCache.PreferedCacheSize = bytes; }
  float MinimalGCInterval() const override { return mFreeAssetsManager.MinimalGCInterval; }
  void MinimalGCInterval(float seconds) override { mFreeAssetsManager.MinimalGCInterval = seconds; }
  float ReleaseAssetDelay() const { return mFreeAssetsManager.ReleaseAssetDelay; }
  int MaxReleaseAssetPerFrame() const { return mFreeAssetsManager.MaxReleaseAssetPerFrame; }
  void ForceGC() override { mFreeAssetsManager.DoGC(true); }
  void ClearAll() override;

  std::string DumpSimpleInfo() const override;
  std::string DumpCacheInfo() const override;
  DebugReport GetDebugReport() const override;

 protected:
  void Request(const std::string& name, Waiter waiter, LoadPriority priority, bool instance) override;

 private:
  friend class AssetBundleLoader;
  friend class AssetLoader;
  // The loaders hand over what is complete, or has failed.
  void OnAssetBundleLoaded(BundleLoadInfo& entry);
  void OnAssetLoaded(AssetLoadInfo& entry);

  // None where it is still to be opened. While somebody holds the asset, it is the one that his came from.
  std::shared_ptr<VlkBundleResource> OpenBundleOf(const std::string& assetName, const Info& info) const;
  void Load(const std::shared_ptr<VlkBundleResource>& bundle, PendingAsset asset);
  void Give(const std::shared_ptr<VlkAsset>& asset, PendingAsset request);
  std::shared_ptr<VlkAsset> LoadAssetSync(const std::string& name, const Type& type);
  void TakeBack(const std::string& name, host::Object* instance, bool cache);
  std::shared_ptr<VlkBundleResource> Open(const Info& info, std::shared_ptr<IAssetBundle> bundle);
  STTask<> WaitForLoadCompletion();
  bool IsBusy() const;
  void ApplyMaxLoadCount();
  RemoteAssetProvider* RemoteProvider() const;
  void BeginProgress(ProgressInfo& info, bool assets) const;
  void UpdateProgress(ProgressInfo& info, bool assets);

  std::vector<Provider> assetProviders;
  AssetBundleCache bundleCache;
  FreeAssetsManager mFreeAssetsManager{bundleCache};
  AssetBundleLoader bundleLoader{*this};
  AssetLoader assetLoader{*this};
  AssetInstantiationManager instantiateMgr;
  std::unordered_map<const VlkBundleResource*, BundleHold> sceneBundles;
  host::Ref<IAssetProvider> sceneProvider;
  std::optional<STTaskCompletionSource<>> loading;
  int mCustomMaxLoadCount = 0, mMaxLoadTimePerFrame = 0;
  bool highPriorityAsync = false;
  int firstId = 0;  // instances with a lower one are from before the last restart
};

}  // namespace Velkin::Resources::Standard
