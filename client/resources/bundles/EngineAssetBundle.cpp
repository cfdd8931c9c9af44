/*
 * Opens, reads and closes a bundle through the host's AssetBundle. The answer to an asynchronous
 * open goes to Opened, which takes it only if its request is still the one in opening_. That
 * comparison lets BeginLoadSync and Unload overtake a running request. Loading an asset throws
 * while the bundle is closed; unloading one then does nothing.
 */
#include "resources/bundles/EngineAssetBundle.h"

#include "host/assets/AssetBundle.h"
#include "resources/bundles/VlkBundleInfo.h"

using host::AssetBundle;

namespace Velkin::Resources::Standard {

EngineAssetBundle::EngineAssetBundle(std::shared_ptr<VlkBundleInfo> info, const std::string& folder)
    : Folder(folder), info_(std::move(info)), finalPath_(folder + "/" + info_->FinalName) {}

// An open bundle gives a finished task. A second call during opening gives a failed task and
// doesn't throw.
STTask<std::shared_ptr<IAssetBundle>> EngineAssetBundle::BeginLoad() {
  using Task = STTask<std::shared_ptr<IAssetBundle>>;
  if (ab_) return Task(shared_from_this());
  if (opening_)
    return STTask<>::FromException<std::shared_ptr<IAssetBundle>>(
        std::make_exception_ptr(std::logic_error("无法重复加载Bundle" + info_->Name)));
  Place place = Find();
  opening_ = AssetBundle::OpenAsync(place.path, place.offset);
  // The task is taken before Then, because Opened empties waiting_ and would leave nothing to take
  // it from.
  waiting_.emplace();
  Task task = waiting_->Task();
  opening_->Then({shared_from_this(), [this, request = opening_.get()] { Opened(request); }});
  return task;
}

float EngineAssetBundle::Progress() const { return ab_ ? 1 : opening_ ? opening_->Progress() : 0; }

void EngineAssetBundle::Opened(host::BundleRequest* request) {
  if (request != opening_.get()) return;  // somebody couldn't wait for it, or nobody wants it any more
  AssetBundle* opened = request->Bundle();
  opening_.reset();
  ab_ = opened;
  // Emptied before the result is set, so that whoever it wakes finds no trace of this load and can
  // begin another.
  auto waiting = std::exchange(waiting_, {});
  if (opened) waiting->SetResult(shared_from_this());
  else waiting->SetException(std::make_exception_ptr(std::runtime_error("Cannot open the bundle " + info_->Name)));
}

std::shared_ptr<IAssetBundle> EngineAssetBundle::BeginLoadSync() {
  if (ab_) return shared_from_this();  // for somebody who will hear of it in a moment
  if (opening_) {
    // The copy keeps the request alive while Opened resets opening_. Those who wait for the
    // asynchronous load get their result here too.
    Opened(std::shared_ptr(opening_).get());
  } else {
    Place place = Find();
    ab_ = AssetBundle::Open(place.path, place.offset);
  }
  if (!ab_) throw std::runtime_error("Cannot open the bundle " + info_->Name);
  return shared_from_this();
}

AssetBundle& EngineAssetBundle::Open(const std::string& name) const {
  if (!ab_) throw std::logic_error(info_->Name + " 还没有加载，无法加载Asset:" + name);
  return *ab_;
}

std::shared_ptr<host::AssetRequest> EngineAssetBundle::LoadAsset(const std::string& name, const Type& type, int priority) {
  return Open(name).LoadAsync(name, type, priority);
}
host::Object* EngineAssetBundle::LoadAssetSync(const std::string& name, const Type& type) { return Open(name).Load(name, type); }
void EngineAssetBundle::UnloadAsset(const std::string& name) {
  if (ab_) ab_->UnloadUnused(name);
}

void EngineAssetBundle::Unload(bool withAssets) {
  if (opening_) {
    // The file may still be opened after nobody wants it, and is then closed at once. Opened
    // ignores this request, as opening_ no longer points to it.
    opening_->Then([request = opening_.get()] {
      if (AssetBundle* late = request->Bundle()) late->Unload(true);
    });
    opening_.reset();
  }
  waiting_.reset();
  if (ab_) ab_->Unload(withAssets);
}

}  // namespace Velkin::Resources::Standard
