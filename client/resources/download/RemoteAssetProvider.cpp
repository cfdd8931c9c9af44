/*
 * Brings bundles and raw files from the content server into the download folder and opens the
 * bundles from there. LoadAssetbundle awaits FetchBundle until the file is there or is given up,
 * and then begins the load; the synchronous load takes only what is there already. Download queues
 * the transfers in `webResLoader_`, which Update drives. The provider may be gone when a wait
 * ends, so the coroutines hold a Ref to it and look at that first.
 */
#include "resources/download/RemoteAssetProvider.h"

#include "resources/ResLogger.h"
#include "resources/download/FileCheck.h"
#include "resources/manager/StandardResourceManager.h"

namespace Velkin::Resources::Standard {

RemoteAssetProvider::RemoteAssetProvider(RemoteAssetProviderConfig config, StandardResourceManager& manager)
    : BaseAssetProvider(config.DownloadPath, config.Priority),
      config_(std::move(config)),
      manager_(manager),
      accessPreUrl_(config_.RemoteURL),
      accessHost_(config_.RemoteHost) {
  webResLoader_.UpdateDownLoadProgress = [this](uint64_t bytes) {
    if (handler_) handler_->UpdateDownloadProgress(int64_t(bytes));
  };
}

void RemoteAssetProvider::Update() { webResLoader_.Update(!isPaused_ && !isHeldBack_); }

// Going on also ends the hold that an open question has put on the downloads; pausing leaves that
// hold as it is.
void RemoteAssetProvider::Pause(bool pause) {
  isPaused_ = pause;
  if (!pause) isHeldBack_ = false;
}

std::string RemoteAssetProvider::PathOf(const VlkBundleInfo& info) const {
  return info.IsRaw ? info.FinalName : Folder() + "/" + info.FinalName;
}

// A file that was taken away since is downloaded again.
bool RemoteAssetProvider::IsThere(VlkBundleInfo& info) const {
  // Only a file that counted as complete is looked at again, and only by its length. An incomplete
  // one stays so until a download sets the flag.
  if (info.IsFileComplete) info.IsFileComplete = HasLength(PathOf(info), info.Size);
  return info.IsFileComplete;
}

int32_t RemoteAssetProvider::GetBundleDownloadedBytes(const std::string& bundleName) const {
  Info info = GetBundleInfoByName(bundleName);
  if (!info || info->IsFileComplete) return info ? info->Size : 0;
  const WebLoader* loader = webResLoader_.Find(PathOf(*info));
  // Capped at the size in the map: 120 bytes on disk for a file of 100 count as 100.
  return loader ? int32_t(std::min<uint64_t>(loader->DownloadedBytes(), uint64_t(info->Size))) : 0;
}

bool RemoteAssetProvider::IsAssetbundleInDowning(const std::string& bundleName) const {
  return bundleMap_.contains(bundleName) && Bundle(bundleName).IsDowning;
}

bool RemoteAssetProvider::IsAssetbundleInLoadQueue(const std::string& bundleName) const {
  Info info = GetBundleInfoByName(bundleName);
  return info && webResLoader_.Find(PathOf(*info));
}

void RemoteAssetProvider::Download(const Info& info, WebLoader::Done done, bool prioritize, bool byMd5) {
  // For `d/sub/a.bin` this is `a.bin`. With `byMd5` the server is asked for the MD5 as a name, but
  // the local path stays the same.
  std::string path = PathOf(*info), file = path.substr(path.rfind('/') + 1);
  webResLoader_.AddWebResourceLoader(
      {info->Name, accessPreUrl_ + "/" + (byMd5 ? info->MD5 : file), accessHost_, path, info->Size, info->MD5}, std::move(done),
      prioritize);
}

STTask<std::shared_ptr<IAssetBundle>> RemoteAssetProvider::LoadAssetbundle(const std::string& bundleName, LoadPriority) {
  auto bundle = Bundle(bundleName).shared_from_this();
  Info info = bundle->BundleInfo();
  if (!IsThere(*info)) {
    Ref<RemoteAssetProvider> self = this;
    // The newest wish for a bundle wins. If wish 1 still waits when wish 2 comes, the entry holds
    // 2, and the first caller is cancelled when its wait ends. An entry that SetAssetBundleInvalid
    // has erased cancels the caller too.
    int64_t wish = wanted_[info->Name] = ++lastWish_;
    bundle->IsDowning = true;
    bool there = co_await FetchBundle(info);
    auto wanted = self ? wanted_.find(info->Name) : wanted_.end();
    if (!self || wanted == wanted_.end() || wanted->second != wish) throw Tasks::OperationCanceled();
    wanted_.erase(wanted);
    bundle->IsDowning = false;
    if (!there) throw std::runtime_error("Cannot download the bundle " + info->Name);
  }
  co_return co_await bundle->BeginLoad();
}

STTask<bool> RemoteAssetProvider::FetchBundle(Info info) {
  Ref<RemoteAssetProvider> self = this;
  // Until it is there, whoever has brought it.
  while (!IsThere(*info)) {
    auto ended = std::make_shared<STTaskCompletionSource<std::string>>();
    auto download = ended->Task();
    Download(
        info, [ended = std::move(ended)](const std::string& error) { ended->TrySetResult(error); }, true,
        config_.ForceUseMD5NameOnRemote && IsMd5(info->MD5));
    std::string error = co_await download;
    if (!self) co_return false;
    if (error.empty()) {
      info->IsFileComplete = true;
      // A newer map may have another file for it, which is still missing.
      if (Info now = GetBundleInfoByName(info->Name); now && now->FinalName == info->FinalName) {
        // The map now in use may have its own record for the same file, so both are marked.
        now->IsFileComplete = true;
        updating_.erase(info->Name);
      }
      // This may have been the last file that the synchronization was missing.
      EndRound();
      co_return true;
    }
    ResLogger::Error("[RemoteAssetProvider] {0} can't be downloaded: {1}", info->Name, error);
    if (!handler_) co_return false;
    // Whoever drops the callback unasked gives the bundle up.
    std::shared_ptr<STTaskCompletionSource<bool>> retry(new STTaskCompletionSource<bool>, [](auto* source) {
      // Runs when the last copy of the callback goes. After a retry the result is true already,
      // and this false comes too late.
      source->TrySetResult(false);
      delete source;
    });
    auto decision = retry->Task();
    // Counts the open questions. With two bundles undecided, giving up the first leaves 1 and the
    // hold stays; giving up the second ends it.
    ++undecided_;
    isHeldBack_ = true;
    handler_->OnNetworkError(NetErrorType::DownBundleInfo, info->Name, error,
                             [retry = std::move(retry)] { retry->TrySetResult(true); });
    bool again = co_await decision;
    if (!self) co_return false;
    --undecided_;
    if (!again) {
      // This is no reason to go on with downloads that the player holds back.
      if (undecided_ == 0) isHeldBack_ = false;
      co_return false;
    }
    Pause(false);
  }
  co_return true;
}

std::shared_ptr<IAssetBundle> RemoteAssetProvider::LoadAssetBundleSync(const std::string& bundleName) {
  EngineAssetBundle& bundle = Bundle(bundleName);
  // There is no waiting here, so a missing file is an error and starts no download.
  if (!IsThere(*bundle.BundleInfo())) throw std::logic_error("无法加载未下载完的bundle:" + bundleName);
  return bundle.BeginLoadSync();
}

void RemoteAssetProvider::SetAssetBundleInvalid(const std::string& bundleName) {
  // Without its entry, a LoadAssetbundle that still waits ends as cancelled instead of opening the
  // bundle.
  wanted_.erase(bundleName);  // the download goes on: the file will be of use
  if (IsAssetbundleInDowning(bundleName)) Bundle(bundleName).IsDowning = false;
  BaseAssetProvider::SetAssetBundleInvalid(bundleName);
}

void RemoteAssetProvider::AddBundleInfoToMap(const VlkBundleMapItem& bundleItem) {
  Info info = Register(bundleItem);
  // The item brings the whole path of a raw file, so it replaces the name that Register gave.
  if (info->IsRaw) info->FinalName = bundleItem.FinalName;
  // A file that was made on the device has none in any map; it counts for the cache like others.
  if (info->Size < 0) info->Size = int32_t(LengthOf(PathOf(*info)));
}

const std::vector<std::string>* RemoteAssetProvider::NeedsOfPackaged(const std::string& bundleName) const {
  auto found = needsOfPackaged_.find(bundleName);
  return found == needsOfPackaged_.end() ? nullptr : &found->second;
}

std::vector<IAssetProvider::Info> RemoteAssetProvider::GetPatchBundleInfoList() const {
  std::vector<Info> patches;
  auto add = [&](const Info& info) {
    if (int(info->BundleType) & int(EBundleType::PatchBundle)) patches.push_back(info);
  };
  for (auto& [name, bundle] : bundleMap_) add(bundle->BundleInfo());
  for (auto& [name, file] : rawFileMapping_) add(file);
  // False sorts before true: bundles come first, then raw files, both by name.
  std::ranges::sort(patches, {}, [](auto& info) { return std::pair(info->IsRaw, info->Name); });
  return patches;
}

}  // namespace Velkin::Resources::Standard
