// What the manager tells: where files lie, how far downloads are, and what is loaded.
#include <unordered_set>

#include "host/base/Clock.h"
#include "host/device/Device.h"
#include "host/device/MemoryUse.h"
#include "resources/DebugReport.h"
#include "resources/ProgressInfo.h"
#include "resources/ResLogger.h"
#include "resources/ResProfiler.h"
#include "resources/bundles/LocalAssetProvider.h"
#include "resources/download/RemoteAssetProvider.h"
#include "resources/manager/StandardResourceManager.h"
#include "util/EnumValues.h"

namespace Velkin::Resources::Standard {

// Providers are asked in list order and the first non-empty path wins, so an earlier provider
// hides the same file in a later one. The error is logged only when all of them came back empty.
std::string StandardResourceManager::GetRawFilePath(const std::string& fileName) const {
  for (auto& provider : assetProviders)
    if (std::string path = provider->GetRawFilePath(fileName); !path.empty()) return path;
  ResLogger::Error("无法找到Asset:{0}", fileName);
  return "";
}

// The Remote bit goes first: a type that carries both bits searches remote providers only. With
// just the Local bit, only a LocalAssetProvider counts, and with neither bit every provider is
// skipped and the result is empty.
std::string StandardResourceManager::GetBundleFinalName(const std::string& bundleName, EProviderType type) const {
  bool remote = int(type) & int(EProviderType::Remote), local = int(type) & int(EProviderType::Local);
  for (auto& provider : assetProviders) {
    if (remote ? !provider->IsRemoteProvider() : !local || !dynamic_cast<LocalAssetProvider*>(provider.get())) continue;
    if (Info info = provider->GetBundleInfoByName(bundleName))
      return info->IsRaw ? info->FinalName : provider->Folder() + "/" + info->FinalName;
  }
  return "";
}

// The pointer is borrowed from assetProviders, which owns the provider. Don't keep it beyond a
// change of that list; ClearAll, for one, empties it.
RemoteAssetProvider* StandardResourceManager::RemoteProvider() const {
  for (auto& provider : assetProviders)
    if (auto* remote = dynamic_cast<RemoteAssetProvider*>(provider.get())) return remote;
  return nullptr;
}

std::vector<StandardResourceManager::Info> StandardResourceManager::GetPatchBundleList(EProviderType type) const {
  // This check comes before the one on the type, so without providers even an unsupported type
  // gives an empty list instead of the exception.
  if (assetProviders.empty()) return {};
  if (type != EProviderType::Remote) throw std::logic_error(Format("GetPatchBundleList {0} NotImplemented", Utils::EnumName(type)));
  RemoteAssetProvider* remote = RemoteProvider();
  return remote ? remote->GetPatchBundleInfoList() : std::vector<Info>();
}

void StandardResourceManager::AddBundleInfoToRemoteAssetProvider(const VlkBundleMapItem& item) {
  if (RemoteAssetProvider* remote = RemoteProvider()) remote->AddBundleInfoToMap(item);
}

void StandardResourceManager::SetAssetBundlePersistent(const std::string& bundleName) {
  // The flag goes on the bundle's info, and only if the cache gives a bundle for that name.
  // Otherwise the call has no effect and says nothing.
  if (auto bundle = bundleCache[bundleName]) bundle->BundleInfo->BundlePersistent = true;
}

bool StandardResourceManager::BundleIsInDownLoad(const std::string& bundleName) const {
  Info info = GetBundleInfoByName(bundleName);
  return info && info->Provider && info->Provider->IsAssetbundleInLoadQueue(bundleName);
}

// A bundle whose provider is gone counts as 0 bytes present, so with a size above 0 it looks
// wholly missing.
static int32_t DownloadedBytes(const VlkBundleInfo& bundle) {
  return bundle.Provider ? bundle.Provider->GetBundleDownloadedBytes(bundle.Name) : 0;
}

// The bundles that are asked for, then what they need, and how much of them is still missing.
void StandardResourceManager::BeginProgress(ProgressInfo& info, bool assets) const {
  // This is result and work queue in one: the loop below walks it while add() appends what each
  // bundle needs. Since `seen` lets a bundle in only once, shared or circular dependencies are
  // counted once and the walk ends.
  std::vector<Info> found;
  std::unordered_set<const VlkBundleInfo*> seen;
  auto add = [&](Info bundle) {
    if (bundle && seen.insert(bundle.get()).second) found.push_back(std::move(bundle));
  };
  for (const std::string& name : info.requestedAssets) add(assets ? GetBundleInfo(name) : GetBundleInfoByName(name));
  for (const std::string& name : info.RequestedBundles) add(GetBundleInfoByName(name));
  // Entries below this index were asked for, later ones are only needed by others. A bundle that
  // is both went in first as asked for, and so counts as that.
  const size_t asked = found.size();
  for (size_t i = 0; i < found.size(); ++i) {
    // A copy, not a reference: add() may grow the vector during this pass and move its elements.
    const Info bundle = found[i];
    // Say A (100 bytes, all there) is asked for and needs B (50 bytes, none there), both remote.
    // TotalBytes becomes 50 and IgnoreDependsOnTotalBytes 0. With RemoveAlreadyDownload off,
    // TotalBytesAll is 150 and IgnoreDependsOnTotalBytesAll 100.
    const int32_t size = bundle->Size, sizeIfAsked = i < asked ? size : 0, there = DownloadedBytes(*bundle);
    const bool missing = there < size;
    if (missing) {
      // A partly downloaded bundle adds its full size; the part already there shows up in
      // CurrentBytes instead.
      info.TotalBytes += size;
      info.IgnoreDependsOnTotalBytes += sizeIfAsked;
    }
    if (bundle->Provider && bundle->Provider->IsRemoteProvider()) {
      if (missing || !info.RemoveAlreadyDownload) {
        info.TotalBytesAll += size;
        info.IgnoreDependsOnTotalBytesAll += sizeIfAsked;
      }
      info.includedBundles.push_back({bundle, there, size, missing});
    }
    for (const std::string& name : Needs(*bundle)) add(GetBundleInfoFor(*bundle, name));
  }
}

void StandardResourceManager::UpdateProgress(ProgressInfo& info, bool assets) {
  // The bundles and totals are fixed on the first call. Names added to the request later are not
  // picked up while Initialized stays true.
  if (!info.Initialized) BeginProgress(info, assets);
  info.Initialized = true;
  // The sums are rebuilt from zero on each call, so polling doesn't count the same bytes twice.
  info.CurrentBytes = info.CurrentBytesAll = 0;
  for (BundleProgressInfo& bundle : info.includedBundles) {
    // A bundle that has reached its size is not asked about again and keeps its last value.
    if (bundle.CurrentBytes < bundle.TotalBytes) bundle.CurrentBytes = DownloadedBytes(*bundle.BundleInfo);
    // NeedDownload still tells how things stood at the start. It stays true for a finished bundle,
    // so that its bytes go on counting towards TotalBytes.
    if (bundle.NeedDownload) info.CurrentBytes += bundle.CurrentBytes;
    if (bundle.NeedDownload || !info.RemoveAlreadyDownload) info.CurrentBytesAll += bundle.CurrentBytes;
    else if (info.AlreadyDownloadSet) info.AlreadyDownloadSet->insert(bundle.BundleInfo->Name);
  }
}

std::string StandardResourceManager::DumpSimpleInfo() const {
  auto [bundles, assets, instances] = LoaderBusyInfo();
  auto size = AssetBundleCache::FormatSize;
  host::MemoryUse memory = host::MemoryUse::Now();
  // The value is widened to 64 bits before the shift: 4096 becomes 4294967296 bytes, which 32 bits
  // couldn't hold.
  std::string text = Format("SystemMemory: {0}\nTotalUsed: {1} / {2}\n", size(int64_t(host::Device::Current().systemMemory) << 20),
                            size(memory.resident), size(memory.reserved));
  text += Format("MonoHeapUsed: {0} / {1}\nGfx: {2}\n", size(memory.heapUsed), size(memory.heapSize), size(memory.graphics));
  text += Format("MinimalGCInterval: {0}\nReleaseAssetDelay: {1}\nMaxReleaseAssetPerFrame: {2}\n", MinimalGCInterval(),
                 ReleaseAssetDelay(), MaxReleaseAssetPerFrame());
  text += Format("CustomMaxLoadCount: {0}\nDefaultMaxLoadCount: {1}\nDefaultMinLoadCount: {2}\n", mCustomMaxLoadCount,
                 DefaultMaxLoadCount, DefaultMinLoadCount);
  text += Format("MaxLoadBundleCount: {0}\nMaxLoadAssetCount: {1}\nMaxInstantiateCount: {2}\n", MaxLoadBundleCount(),
                 MaxLoadAssetCount(), MaxInstantiateCount());
  text += Format("EnableAsyncInstantiate: {0}\nMaxLoadTimePerFrame: {1}\n", EnableAsyncInstantiate(), mMaxLoadTimePerFrame);
  text += Format("PendingBundles: {0}\nPendingAssets: {1}\nPendingInstantiateAssets: {2}\n", bundles, assets, instances);
  mFreeAssetsManager.DumpSimpleInfo(text);
  bundleCache.DumpSimpleInfo(text);
  ResProfiler::DumpSimple(text);
  return text;
}

std::string StandardResourceManager::DumpCacheInfo() const {
  std::string text = DumpSimpleInfo() + "\n";
  mFreeAssetsManager.DumpCacheInfo(text);
  bundleCache.DumpCacheInfo(text);
  ResProfiler::Dump(text);
  return text;
}

DebugReport StandardResourceManager::GetDebugReport() const {
  return {host::Clock::FrameCount(), {{"DebugReport", bundleCache.GetDebugReportInfos()}}};
}

}  // namespace Velkin::Resources::Standard
