#pragma once
// Everything that is loaded by name: assets, instances of templates, scenes and raw files, from whatever the game was
// shipped with or has downloaded.
//
//   auto* resources = ResourceManagerExtensions::GetResourceManager(Vlk::Root());
//   Ref<Sprite> icon = co_await resources->GetAsset<Sprite>("icon.png");    or <Texture>: pictures are both
//   resources->Instantiate<GameObject>("House.prefab", {this, &Town::OnHouse}, LoadPriority::Prior);
//
// Every asset and instance that somebody got counts one reference: give it back with ReleaseAsset(name) or
// ReleaseInstance(name, instance). A load that fails gives none, and no reference; so does a callback whose object is gone
// by then. A name that no bundle has fails the task; with a callback it is logged, and nobody is called. Main thread only.
#include <array>
#include <memory>
#include <string>
#include <vector>

#include "resources/AssetLoadTaskCompletionSource.h"

namespace Velkin::Resources {

class ProgressInfo;
struct DebugReport;
namespace Standard {
class VlkBundleInfo;
struct VlkBundleMapItem;

// Flags.
enum class EProviderType : int32_t { None = 0, Local = 1, Remote = 2, Additional = 4 };
}  // namespace Standard

// Higher ones are served first. From MostPrior on, 32 may load at a time, whatever the limits say.
enum class LoadPriority : int32_t { PostLoad = -10, Low = -5, Default = 0, Prior = 10, HighPrior = 15, MostPrior = 20 };

class IResourceManager {
  DESCRIBE_AS("Velkin.Resources.IResourceManager", IResourceManager)

 public:
  template <class T>
  using Callback = Func<void, const std::string&, T*>;

  virtual ~IResourceManager() = default;

  virtual bool HasAsset(const std::string& name) const = 0;

  template <class T = host::Object>
  STTask<Ref<T>> GetAsset(const std::string& name, LoadPriority priority = LoadPriority::Default) {
    return Ask<T>(name, priority, false);
  }
  template <class T = host::Object>
  void GetAsset(const std::string& name, Callback<T> callback, LoadPriority priority = LoadPriority::Default) {
    Ask<T>(name, std::move(callback), priority, false);
  }
  // The same: who asks has a reference, and keeps the asset loaded with it.
  template <class T = host::Object>
  STTask<Ref<T>> PreloadAsset(const std::string& name, LoadPriority priority = LoadPriority::Default) {
    return GetAsset<T>(name, priority);
  }
  // A spare instance or a new one; both stand where the template does, and are as active.
  template <class T = host::Object>
  STTask<Ref<T>> Instantiate(const std::string& name, LoadPriority priority = LoadPriority::Default) {
    return Ask<T>(name, priority, true);
  }
  template <class T = host::Object>
  void Instantiate(const std::string& name, Callback<T> callback, LoadPriority priority = LoadPriority::Default) {
    Ask<T>(name, std::move(callback), priority, true);
  }

  // For who must hear in every case: none also for a name that no bundle has, and for an object of another type.
  void GetOrNone(const std::string& name, const Type& type, bool instance, Callback<host::Object> callback, LoadPriority priority);

  // At once. Throw std::out_of_range for names that no bundle has; none where the load fails or the type is another.
  template <class T = host::Object>
  T* GetAssetSync(const std::string& name) {
    return static_cast<T*>(GetAssetSync(name, TypeOf<T>()));
  }
  virtual host::Object* GetAssetSync(const std::string& name, const Type& type) = 0;
  virtual host::Object* InstantiateSync(const std::string& name) = 0;

  virtual void ReleaseAsset(const std::string& name) = 0;
  // Keeps it as a spare one.
  virtual void ReleaseInstance(const std::string& name, host::Object* instance) = 0;
  virtual void ReleaseAndDestroyInstance(const std::string& name, host::Object* instance) = 0;
  // 0 to 1; 0 also for what nobody asked for.
  virtual float GetAssetLoadingProgress(const std::string& name) const = 0;

  // Fails where the scene can't be loaded. One that isn't additive starts when nothing else is loading.
  virtual STTask<> LoadScene(std::string name, bool additive) = 0;
  virtual float GetSceneLoadProgress() const = 0;  // -1 before the first
  // Before another scene: await the first, then call the second, which answers everybody who still waits with none.
  virtual STTask<> TryDoLeaveScene() = 0;
  virtual void DoLeaveScene() = 0;

  // Where a file of a provider lies. Empty for unknown ones.
  virtual std::string GetRawFilePath(const std::string& fileName) const = 0;
  virtual std::string GetBundleFinalName(const std::string& bundleName, Standard::EProviderType type) const = 0;
  // The patches among what the content servers gave. Only for Remote.
  virtual std::vector<std::shared_ptr<Standard::VlkBundleInfo>> GetPatchBundleList(Standard::EProviderType type) const = 0;
  // A file that is complete in the download folder; it goes before the packaged one of the same name.
  virtual void AddBundleInfoToRemoteAssetProvider(const Standard::VlkBundleMapItem& item) = 0;
  virtual void SetAssetBundlePersistent(const std::string& bundleName) = 0;
  virtual bool BundleIsInDownLoad(const std::string& bundleName) const = 0;

  virtual void UpdateAssetDownloadProgress(ProgressInfo& info) = 0;
  virtual void UpdateBundleDownloadProgress(ProgressInfo& info) = 0;

  // Loading takes more of the machine and of each frame, for times when nobody plays.
  virtual void SetAsyncHighPriorityLoading(bool enabled) = 0;
  // How many may load at a time; 0 is no limit. The custom one, if any, takes the place of the other three.
  virtual int CustomMaxLoadCount() const = 0;
  virtual void CustomMaxLoadCount(int count) = 0;
  virtual int MaxLoadBundleCount() const = 0;
  virtual void MaxLoadBundleCount(int count) = 0;
  virtual int MaxLoadAssetCount() const = 0;
  virtual void MaxLoadAssetCount(int count) = 0;
  virtual int MaxInstantiateCount() const = 0;
  virtual void MaxInstantiateCount(int count) = 0;
  virtual bool EnableAsyncInstantiate() const = 0;
  virtual void EnableAsyncInstantiate(bool enable) = 0;
  virtual int MaxLoadTimePerFrame() const = 0;  // milliseconds; 0 is no limit
  virtual void MaxLoadTimePerFrame(int milliseconds) = 0;
  // Bundles, assets and instances that are still to come.
  virtual std::array<int, 3> LoaderBusyInfo() const = 0;

  // Bytes of the open bundles. From the preferred size on, what nobody holds is released.
  virtual int64_t CachedSize() const = 0;
  virtual int CachedBundleCount() const = 0;
  virtual int64_t PreferedCacheSize() const = 0;
  virtual void PreferedCacheSize(int64_t bytes) = 0;
  virtual float MinimalGCInterval() const = 0;  // seconds between two looks
  virtual void MinimalGCInterval(float seconds) = 0;
  virtual void ForceGC() = 0;  // releases all that nobody holds
  // Everything back to the start, without any content. For a restart within the process.
  virtual void ClearAll() = 0;

  virtual std::string DumpSimpleInfo() const = 0;
  virtual std::string DumpCacheInfo() const = 0;
  virtual DebugReport GetDebugReport() const = 0;

 protected:
  using Waiter = std::unique_ptr<Standard::AssetLoadTaskCompletionSource<>>;
  virtual void Request(const std::string& name, Waiter waiter, LoadPriority priority, bool instance) = 0;

 private:
  template <class T>
  STTask<Ref<T>> Ask(const std::string& name, LoadPriority priority, bool instance) {
    auto waiter = std::make_unique<Standard::AssetLoadTaskCompletionSource<T>>();
    auto task = waiter->Task();
    Request(name, std::move(waiter), priority, instance);
    return task;
  }
  template <class T>
  void Ask(const std::string& name, Callback<T> callback, LoadPriority priority, bool instance) {
    struct Called final : Standard::AssetLoadCallback {
      Called(const char* kind, const std::string& name, Callback<T> callback)
          : AssetLoadCallback(TypeOf<T>(), kind, name), callback(std::move(callback)) {}
      bool Alive() const override { return bool(callback); }
      void Call(const std::string& name, host::Object* object) override { callback(name, static_cast<T*>(object)); }
      Callback<T> callback;
    };
    Request(name, std::make_unique<Called>(instance ? "Instantiate" : "GetAsset", name, std::move(callback)), priority, instance);
  }
};

}  // namespace Velkin::Resources
