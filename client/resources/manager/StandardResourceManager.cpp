/*
 * Turns names into assets, instances and open bundles, and takes them back. Request asks the
 * providers which bundle has the asset, then either goes to Load, where that bundle is open, or
 * leaves the request with the bundle loader, whose result arrives in OnAssetBundleLoaded. What
 * must still be read goes through the asset loader to OnAssetLoaded, and Give hands out one
 * reference for each request that is satisfied. The Sync methods take the same steps within one
 * call and share the bundle cache with the queues, so either may find what the other opened.
 * Update has to run every frame, or nothing that was queued moves.
 */
#include "resources/manager/StandardResourceManager.h"

#include "host/assets/AssetBundle.h"
#include "host/assets/LoadRequest.h"
#include "host/base/Clock.h"
#include "host/device/Device.h"
#include "resources/ResLogger.h"
#include "resources/ResProfiler.h"
#include "resources/download/RemoteAssetProvider.h"

namespace Velkin::Resources::Standard {
namespace {

// Makes the exception without throwing it, so that it can travel in a waiter or a task.
std::exception_ptr Unknown(const std::string& what) { return std::make_exception_ptr(std::out_of_range(what)); }

}  // namespace

// In the body of the destructor all members still exist, which ClearAll needs; destroying them
// comes after it.
StandardResourceManager::~StandardResourceManager() { ClearAll(); }

void StandardResourceManager::OnInitialize() {
  initialized = true;
  ResLogger::InitDebugSettings();
  ResProfiler::InitDebugSettings();
  constexpr int64_t MB = 1 << 20;
  int64_t memory = host::Device::Current().systemMemory;
  // Below 1 the size counts as unknown and gives 256 MB. Otherwise it is a 64th, kept between 32
  // and 512: 1024 gives 32 MB, 4096 gives 64 MB, 65536 would give 1024 and is cut to 512 MB.
  bundleCache.PreferedCacheSize = memory < 1 ? 256 * MB : memory < 2048 ? 32 * MB : std::min<int64_t>(memory / 64, 512) * MB;
}

void StandardResourceManager::RegisterAssetProvider(Provider provider) {
  provider->SetResMgr(this);
  // The list runs from high to low, hence std::greater, and upper_bound goes behind equals: a new
  // 1 among 2, 1, 0 is put between the 1 and the 0. Lookups take the first match, so this order
  // decides which provider wins.
  auto place =
      std::ranges::upper_bound(assetProviders, provider->Priority(), std::greater(), [](auto& one) { return one->Priority(); });
  assetProviders.insert(place, std::move(provider));
}

void StandardResourceManager::UnregisterAssetProvider(const IAssetProvider* provider) {
  // Compared by address, not by priority or content; one that isn't registered is ignored.
  auto gone = std::ranges::find(assetProviders, provider, &Provider::get);
  if (gone != assetProviders.end()) assetProviders.erase(gone);
}

void StandardResourceManager::Update() {
  // A point in time in seconds, from a limit in milliseconds: 5 gives now + 0.005. Without a limit
  // the loaders get 0.
  double deadline = mMaxLoadTimePerFrame > 0 ? host::Clock::RealTimeNow() + mMaxLoadTimePerFrame / 1000.0 : 0;
  // All three get the same deadline, in the order in which a request passes through them, so time
  // spent on bundles is gone for assets and instances.
  bundleLoader.Update(deadline);
  assetLoader.Update(deadline);
  instantiateMgr.Update(deadline);
  bundleLoader.EndUpdate();
  assetLoader.EndUpdate();
  instantiateMgr.EndUpdate();
  // One that fails doesn't hold up the others; one that is taken out meanwhile stays until its turn is over.
  for (size_t i = 0; i < assetProviders.size(); ++i) ResLogger::Guard([provider = assetProviders[i]] { provider->Update(); });
  mFreeAssetsManager.Update();
  if (loading && !IsBusy()) {
    // Taken out before it is answered, since whoever continues there may begin to wait anew, and
    // that must not be wiped out afterwards.
    auto waiting = std::exchange(loading, {});
    ResLogger::Guard([&] { waiting->SetResult(); });
  }
}

// Looks twice: first for a provider that knows the asset, then for the bundle of that name which
// counts for it. If the packaged town has the asset and an update brings a newer town, the newer
// one is returned, even if the asset isn't in it; HasAsset tells the two cases apart.
StandardResourceManager::Info StandardResourceManager::GetBundleInfo(const std::string& assetName) const {
  // An update replaces a bundle as a whole: where it has taken an asset out, the old one isn't opened for that.
  for (auto& provider : assetProviders)
    if (Info found = provider->GetBundleInfo(assetName)) return GetBundleInfoFor(*found, found->Name);
  return nullptr;
}
StandardResourceManager::Info StandardResourceManager::GetBundleInfoByName(const std::string& bundleName) const {
  for (auto& provider : assetProviders)
    if (Info found = provider->GetBundleInfoByName(bundleName)) return found;
  return nullptr;
}
StandardResourceManager::Info StandardResourceManager::GetBundleInfoFor(const VlkBundleInfo& user,
                                                                        const std::string& bundleName) const {
  // Asks only providers of the user's own kind, optional or not, in their order of priority.
  for (auto& provider : assetProviders)
    if (Info found = provider->IsOptional() == user.IsOptional() ? provider->GetBundleInfoByName(bundleName) : nullptr)
      return found;
  // Nobody of its own kind has it, so a bundle of the other kind will do.
  return GetBundleInfoByName(bundleName);
}
// The result refers to a list that belongs to the remote provider or to the bundle's info. Use it
// at once and keep the info alive meanwhile.
const std::vector<std::string>& StandardResourceManager::Needs(const VlkBundleInfo& bundle) const {
  const RemoteAssetProvider* remote = bundle.IsOptional() ? nullptr : RemoteProvider();
  const auto* moved = remote ? remote->NeedsOfPackaged(bundle.Name) : nullptr;
  return moved ? *moved : bundle.DependsOn;
}
bool StandardResourceManager::HasAsset(const std::string& name) const {
  Info info = GetBundleInfo(name);
  // The bundle found may be a newer one of the same name that has lost the asset. Only if its own
  // provider leads from the asset to the same info is the asset really there.
  return info && info->Provider->GetBundleInfo(name) == info;
}
// Looks only at what is open and loads nothing; none means that no open bundle has a record of the
// asset.
std::shared_ptr<VlkAsset> StandardResourceManager::FindAsset(const std::string& assetName) const {
  auto bundle = bundleCache.HomeOf(assetName);
  return bundle ? (*bundle)[assetName] : nullptr;
}

std::shared_ptr<VlkBundleResource> StandardResourceManager::OpenBundleOf(const std::string& assetName, const Info& info) const {
  auto asset = FindAsset(assetName);
  // A record that nobody holds doesn't count, so after an update the next request goes to the new
  // bundle, while held assets go on being served from the old one.
  return asset && asset->HasReference() ? bundleCache.HomeOf(assetName) : bundleCache[*info];
}

void StandardResourceManager::Request(const std::string& name, Waiter waiter, LoadPriority priority, bool instance) {
  Info info = GetBundleInfo(name);
  // An unknown name is told to the waiter and not thrown at the caller.
  if (!info) return waiter->SetException(Unknown("无法找到Asset:" + name));
  PendingAsset asset{name, priority, instance, std::move(waiter)};
  // An open bundle skips the first queue. Otherwise the request waits with the bundle, and
  // OnAssetBundleLoaded passes it on to Load.
  if (auto bundle = OpenBundleOf(name, info)) Load(bundle, std::move(asset));
  else bundleLoader.AddBundleLoadInfo(info, std::move(asset));
}

void StandardResourceManager::Load(const std::shared_ptr<VlkBundleResource>& bundle, PendingAsset request) {
  auto asset = (*bundle)[request.Name];
  // A record can outlive its object, for instance if somebody destroyed that; then it is loaded
  // again.
  if (asset && asset->AssetValid()) Give(asset, std::move(request));
  else assetLoader.AddAssetLoad(bundle, std::move(request));
}

void StandardResourceManager::Give(const std::shared_ptr<VlkAsset>& asset, PendingAsset request) {
  // Taken before the answer, because the answer can run the caller's own code, which may release
  // the asset at once.
  asset->RetainReference();
  // The reference goes along with the request and belongs to the instance from here on.
  if (request.Instance) return instantiateMgr.TryInstantiate(asset, std::move(request));
  host::Object* object = asset->Object(request.Waiter->type);
  const bool taken = request.Waiter->Answer(object);
  // Whoever is gone or got none will never release anything, so his reference is given back here.
  if (!taken || !object) asset->ReleaseReference();
}

STTask<BundleHold> StandardResourceManager::LoadAssetBundle(const std::string& bundleName, LoadPriority priority) {
  // An open bundle answers before any provider is asked, so it is found even if none knows the
  // name any more.
  if (auto bundle = bundleCache[bundleName]) return STTask<BundleHold>(BundleHold(bundle));
  // A raw file isn't a bundle that can be opened, so it is treated like an unknown name.
  if (Info info = GetBundleInfoByName(bundleName); info && !info->IsRaw) return LoadAssetBundle(info, priority);
  return STTask<>::FromException<BundleHold>(Unknown("无法找到AssetBundle:" + bundleName));
}
STTask<BundleHold> StandardResourceManager::LoadAssetBundle(const Info& info, LoadPriority priority) {
  if (auto bundle = bundleCache[*info]) return STTask<BundleHold>(BundleHold(bundle));
  return bundleLoader.AddBundleLoadInfo(info, priority);
}

std::shared_ptr<VlkBundleResource> StandardResourceManager::Open(const Info& info, std::shared_ptr<IAssetBundle> opened) {
  // A synchronous load may have opened the same bundle while the queue was still at it. The record
  // in the cache stays, and a second opened bundle beside it is unloaded.
  if (auto bundle = bundleCache[*info]) {
    if (bundle->AssetBundle == opened) return bundle;
    ResLogger::Error("OnAssetBundleLoaded {0} incorrect AssetBundle", info->Name);
    opened->Unload(true);
    return bundle;
  }
  auto bundle = std::make_shared<VlkBundleResource>(bundleCache, info, std::move(opened));
  bundleCache.CacheAssetBundle(bundle);
  return bundle;
}

void StandardResourceManager::OnAssetBundleLoaded(BundleLoadInfo& entry) {
  std::shared_ptr<IAssetBundle> opened;
  std::exception_ptr fault;
  try {
    // Throws here if opening failed. The exception is kept, so that each one who waits for the
    // bundle can be given it.
    opened = entry.Task.GetResult();
  } catch (...) {
    fault = std::current_exception();
    ResLogger::Error(host::ExceptionText());
  }
  if (!opened) {
    for (auto& waiter : entry.Waiters) ResLogger::Guard([&] { waiter.SetException(fault); });
    // Those who wait for an asset get none instead of the exception.
    for (PendingAsset& asset : entry.Assets) asset.Waiter->Answer(nullptr);
    return;
  }
  // Held to the end of the method, so the bundle doesn't close between two answers when one waiter
  // drops his hold at once.
  BundleHold bundle(Open(entry.Info, std::move(opened)));
  // A missing dependency is only logged; the bundle is handed out all the same.
  for (auto& needed : entry.Dependencies)
    if (!needed.Info || !bundleCache[*needed.Info])
      ResLogger::Error("Cannot find dependency bundle {0} for bundle {1}.", needed.BundleName, entry.Info->Name);
  for (auto& waiter : entry.Waiters) ResLogger::Guard([&] { waiter.SetResult(bundle); });
  for (PendingAsset& asset : entry.Assets) Load(bundle.Bundle(), std::move(asset));
}

void StandardResourceManager::OnAssetLoaded(AssetLoadInfo& entry) {
  host::Object* object = entry.Request ? entry.Request->Asset() : nullptr;
  if (!object || !entry.Bundle) {
    ResLogger::Error("LoadFailed {0}", entry.AssetName);
    for (PendingAsset& asset : entry.Waiters) {
      // It may have failed only because somebody else asked for the wrong type.
      const bool wantsOtherType = &VlkAsset::LoadedAs(asset.Waiter->type) != entry.AssetType;
      // Only requests for the type that failed get none. The others are queued again under their
      // own type, as long as the bundle is there.
      if (wantsOtherType && entry.Bundle) assetLoader.AddAssetLoad(entry.Bundle.Bundle(), std::move(asset));
      else asset.Waiter->Answer(nullptr);
    }
    return;
  }
  // If an update moved the asset while somebody holds it, his record comes first, and all go on
  // sharing one object. Only an unheld one gives way to the record in the bundle just read.
  auto asset = FindAsset(entry.AssetName);
  if (!asset || !asset->HasReference()) asset = (*entry.Bundle.Bundle())[entry.AssetName];
  // A record that is still valid keeps its object, for instance where a synchronous load was
  // faster.
  if (!asset) asset = entry.Bundle->AddAsset(entry.AssetName, object, mFreeAssetsManager);
  else if (!asset->AssetValid()) asset->SetAsset(object);
  // Held until everybody has his own reference.
  asset->RetainReference();
  // With two takers the count goes from 1 to 3 and ends at 2. Without the extra reference, a first
  // taker who releases at once would leave the asset unheld before the second is served.
  for (PendingAsset& request : entry.Waiters) Give(asset, std::move(request));
  asset->ReleaseReference();
}

BundleHold StandardResourceManager::LoadAssetBundleSync(const std::string& bundleName) {
  if (auto bundle = bundleCache[bundleName]) return BundleHold(bundle);
  Info info = GetBundleInfoByName(bundleName);
  if (!info || info->IsRaw) throw std::out_of_range("无法找到Bundle :" + bundleName);
  return LoadAssetBundleSync(info);
}

BundleHold StandardResourceManager::LoadAssetBundleSync(const Info& info) {
  if (auto bundle = bundleCache[*info]) return BundleHold(bundle);
  // Open also puts the bundle into the cache, and the search below relies on that to know what it
  // has already seen.
  auto open = [this](const Info& one) { return BundleHold(Open(one, one->Provider->LoadAssetBundleSync(one->Name))); };
  std::vector<BundleHold> opened{open(info)};  // then what it needs, however far down
  // Counted by index, because the list grows inside the loop.
  for (size_t i = 0; i < opened.size(); ++i) {
    // A copy, since push_back may move the holds while this info and its list of needs are still
    // in use.
    const Info user = opened[i]->BundleInfo;
    // What is already open is passed over, and so circles end: town opens stones, stones opens
    // ground, and ground finds town open. One that can't be opened doesn't stop the rest.
    for (const std::string& name : Needs(*user)) {
      const Info needed = GetBundleInfoFor(*user, name);
      if (!needed) ResLogger::Error("Cannot find dependency bundle {0} for bundle {1}.", name, user->Name);
      else if (!bundleCache[*needed]) ResLogger::Guard([&] { opened.push_back(open(needed)); });
    }
  }
  // Linked only when all are open, because in a circle the first needs one that comes later. Until
  // then the holds in the list keep them open.
  for (const BundleHold& one : opened) bundleCache.Link(*one.Bundle(), Needs(*one->BundleInfo));
  return opened.front();
}

// On success the caller owns one reference and has to give it back. An unknown name throws, while
// an error in loading stays inside the guard.
std::shared_ptr<VlkAsset> StandardResourceManager::LoadAssetSync(const std::string& name, const Type& type) {
  Info info = GetBundleInfo(name);
  if (!info) {
    host::Console::Write(host::LogType::Error, "无法找到Asset:" + name + "  资源找不到！！！！！");
    throw std::out_of_range("无法找到Asset:" + name);
  }
  std::shared_ptr<VlkAsset> asset;
  ResLogger::Guard([&] {
    auto open = OpenBundleOf(name, info);
    // Keeps the bundle open until the asset has its reference, which is why that is taken inside
    // the guard too.
    BundleHold bundle = open ? BundleHold(open) : LoadAssetBundleSync(info);
    asset = (*bundle.Bundle())[name];
    if (!asset || !asset->AssetValid()) {
      host::Object* object = bundle->AssetBundle->LoadAssetSync(name, VlkAsset::LoadedAs(type));
      if (!object) throw std::runtime_error("LoadFailed " + name);
      if (!asset) asset = bundle->AddAsset(name, object, mFreeAssetsManager);
      else asset->SetAsset(object);
    }
    asset->RetainReference();
  });
  return asset;
}

host::Object* StandardResourceManager::GetAssetSync(const std::string& name, const Type& type) {
  auto asset = LoadAssetSync(name, type);
  if (!asset) return nullptr;
  host::Object* object = asset->Object(type);
  // The record may hold an object of another type than the one asked for; then the caller gets
  // none, and the reference goes back.
  if (object && object->GetType().Is(type)) return object;
  ResLogger::Error("[GetAsset Error] res={0} Specified cast is not valid!, {1}", name, type.Name());
  asset->ReleaseReference();
  return nullptr;
}

host::Object* StandardResourceManager::InstantiateSync(const std::string& name) {
  auto asset = LoadAssetSync(name, TypeOf<host::Object>());
  if (!asset) return nullptr;
  // The reference from LoadAssetSync becomes that of the instance, and TakeBack returns it later.
  host::Object* instance = instantiateMgr.TryInstantiateSync(name, asset.get());
  if (!instance) asset->ReleaseReference();
  return instance;
}

// A name that is known but not loaded is passed over silently, an unknown one is logged. Unlike
// TakeBack, this doesn't throw.
void StandardResourceManager::ReleaseAsset(const std::string& name) {
  // A newer list of optional content may have taken away what somebody still holds.
  if (auto asset = FindAsset(name)) asset->ReleaseByName();
  else if (!HasAsset(name)) host::Console::Write(host::LogType::Error, "!!!!!! 无法找到Asset:" + name);
}

void StandardResourceManager::TakeBack(const std::string& name, host::Object* instance, bool cache) {
  auto asset = FindAsset(name);
  if (!asset && !HasAsset(name)) throw std::out_of_range("无法找到Asset:" + name);
  const bool isFromBeforeRestart = instance && instance->InstanceId() < firstId;
  // An instance from before the restart was never counted by the present record, so it is
  // destroyed and the count left alone.
  if (!asset || isFromBeforeRestart) return host::DestroyNow(instance);
  // Whoever lost his instance in a restart holds nothing of this asset.
  if (!instance && !asset->ForgetLostInstance()) return;
  // Twice in the pool, it would go to two users.
  if (asset->IsInPool(instance)) return ResLogger::Error("[{0}] {1}: instance released twice", "VlkAsset", name);
  // One instance, one reference, whether it then goes to the pool or is destroyed.
  asset->ReleaseReference();
  asset->ReleaseAssetInstance(instance, cache);
}

float StandardResourceManager::GetAssetLoadingProgress(const std::string& name) const {
  auto asset = FindAsset(name);
  return asset && asset->AssetValid() ? 1 : assetLoader.GetProgress(name);
}

// In the order bundles, assets, instances; {1, 0, 0} means that one bundle is still to be opened.
std::array<int, 3> StandardResourceManager::LoaderBusyInfo() const {
  return {bundleLoader.PendingBundles(), assetLoader.PendingAssets(), instantiateMgr.PendingAssets()};
}
bool StandardResourceManager::IsBusy() const { return LoaderBusyInfo() != std::array<int, 3>{}; }

void StandardResourceManager::CustomMaxLoadCount(int count) {
  mCustomMaxLoadCount = count;
  ApplyMaxLoadCount();
}

void StandardResourceManager::ApplyMaxLoadCount() {
  // A count of 0 or less brings back the default: 32 with high priority, otherwise 4.
  int most = mCustomMaxLoadCount > 0 ? mCustomMaxLoadCount : highPriorityAsync ? DefaultMaxLoadCount : DefaultMinLoadCount;
  // Overwrites what was set for one of the three alone.
  bundleLoader.MaxLoadingCount = assetLoader.MaxLoadingCount = instantiateMgr.MaxInstantiateCount = most;
}

void StandardResourceManager::SetAsyncHighPriorityLoading(bool enabled) {
  // Set first, since ApplyMaxLoadCount reads it. A custom count still wins over it.
  highPriorityAsync = enabled;
  host::LoadRequest::HighPriority(enabled);
  host::LoadRequest::FrameTime(enabled ? 16 : 2);
  ApplyMaxLoadCount();
  EnableAsyncInstantiate(!enabled);
  // 0 lifts the limit per frame; otherwise the queues get 5 milliseconds together.
  MaxLoadTimePerFrame(enabled ? 0 : 5);
}

}  // namespace Velkin::Resources::Standard
