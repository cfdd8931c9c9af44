/*
 * Opens bundles for those who ask, and hands each over when its file and the bundles it needs are
 * there. A request finds or makes the entry of its bundle, in the queue for complete files or in
 * the one for the others. Update passes over both queues, where Look begins an entry or checks on
 * it, and what is over is linked and goes to the manager. New entries join the queues in
 * EndUpdate, so without that call they would never start.
 */
#include "resources/manager/AssetBundleLoader.h"

#include "resources/ResLogger.h"
#include "resources/manager/StandardResourceManager.h"

namespace Velkin::Resources::Standard {

// False after a success whose bundle was closed again, so that Look begins the load anew. A
// failure counts as ready, or its waiters would never be answered.
bool BundleLoadInfo::IsFileReady() const {
  if (!IsLoading || !Task.IsCompleted()) return false;
  // Somebody who couldn't wait may have used it and closed it again.
  return Task.Status() != Tasks::AwaiterStatus::Succeeded || Task.GetResult()->IsOpen();
}

bool BundleLoadInfo::IsDependencyReady() const {
  return std::ranges::all_of(Dependencies, [](auto& needed) { return needed.Task.IsCompleted(); });
}

bool BundleLoadInfo::BundleIsInDowning() const {
  return IsLoading && Info->Provider && Info->Provider->IsAssetbundleInDowning(Info->Name);
}

BundleLoadInfo& AssetBundleLoader::Find(const std::shared_ptr<VlkBundleInfo>& info, LoadPriority priority) {
  BundleLoadInfo*& entry = byBundle_[info.get()];
  auto put = [&](auto& list) {
    if (entry) list.Raise(*entry, priority);
    else entry = &list.Add(std::make_unique<BundleLoadInfo>(BundleLoadInfo{.Info = info, .Priority = priority}));
  };
  info->IsFileComplete ? put(pendingBundles_) : put(pendingNetBundles_);
  return *entry;
}

void AssetBundleLoader::AddBundleLoadInfo(const std::shared_ptr<VlkBundleInfo>& info, PendingAsset asset) {
  Find(info, asset.Priority).Assets.push_back(std::move(asset));
}

STTask<BundleHold> AssetBundleLoader::AddBundleLoadInfo(const std::shared_ptr<VlkBundleInfo>& info, LoadPriority priority) {
  return Find(info, priority).Waiters.emplace_back().Task();
}

// The bundle, and those that it needs, however far down, as far as they are still being opened. They may need each other.
std::vector<const BundleLoadInfo*> AssetBundleLoader::WithNeeds(const BundleLoadInfo& entry) const {
  std::vector<const BundleLoadInfo*> all{&entry};
  // The list grows while it is walked, hence the index. The check for entries already listed ends
  // circles: A needs B needs A gives A, B.
  for (size_t i = 0; i < all.size(); ++i) {
    for (auto& needed : all[i]->Dependencies) {
      const auto found = byBundle_.find(needed.Info.get());
      if (found != byBundle_.end() && std::ranges::find(all, found->second) == all.end()) all.push_back(found->second);
    }
  }
  return all;
}

void AssetBundleLoader::BeginLoad(BundleLoadInfo& entry) {
  entry.Dependencies.clear();
  for (const std::string& name : manager_.Needs(*entry.Info)) {
    const auto needed = manager_.GetBundleInfoFor(*entry.Info, name);
    entry.Dependencies.push_back({name, needed, needed ? manager_.LoadAssetBundle(needed, entry.Priority) : STTask<BundleHold>()});
  }
  // Needs the Dependencies filled in above. If A and B need each other and A begins first, B has
  // no dependencies yet, so A stays false. When B begins, it finds itself among the needs of A and
  // becomes true. B then waits only for both files, and A for B to be handed over.
  entry.ClosesCircle = std::ranges::any_of(WithNeeds(entry), [&](const BundleLoadInfo* one) {
    return std::ranges::count(one->Dependencies, entry.Info, &BundleLoadInfo::BundleLoadEntry::Info) > 0;
  });
  entry.IsLoading = true;
  try {
    if (!entry.Info->Provider) throw std::runtime_error("The provider of " + entry.Info->Name + " is gone");
    entry.Task = entry.Info->Provider->LoadAssetbundle(entry.Info->Name, entry.Priority);
  } catch (...) {
    // A load that can't begin becomes a failed task, so the entry ends the same way as any other.
    entry.Task = STTask<>::FromException<std::shared_ptr<IAssetBundle>>(std::current_exception());
  }
}

// An entry whose file is ready takes no place while it waits for its needs. With a limit of 1 it
// would otherwise keep the bundle it waits for from ever starting.
LoadStep AssetBundleLoader::Look(BundleLoadInfo& entry) {
  if (entry.IsFileReady())
    return {.done = entry.IsDependencyReady() ||
                    (entry.ClosesCircle && std::ranges::all_of(WithNeeds(entry), &BundleLoadInfo::IsFileReady))};
  // Where the provider is gone, beginning anew ends it.
  const bool pending = entry.IsLoading && !entry.Task.IsCompleted();
  if (!pending || !entry.Info->Provider) BeginLoad(entry);
  return {.counts = true};
}

void AssetBundleLoader::Update(double deadline) {
  if (waitLeaveScene_) {
    if (!InFlight()) waitLeaveScene_->TrySetResult();
    return;
  }
  auto look = [this](BundleLoadInfo& entry) { return Look(entry); };
  auto finish = [this](Entry entry) {
    // Whoever gets it finds open what it needs.
    std::vector<BundleHold> open;
    for (const BundleLoadInfo* one : WithNeeds(*entry))
      if (one->Task.Status() == Tasks::AwaiterStatus::Succeeded) open.emplace_back(manager_.Open(one->Info, one->Task.GetResult()));
    // Link looks among the open bundles, so all of them are opened first; the holds keep them open
    // meanwhile.
    for (const BundleHold& one : open) manager_.bundleCache.Link(*one.Bundle(), manager_.Needs(*one->BundleInfo));
    // Must come before the manager is told: a request made from there needs a new entry, not this
    // one, which is about to be destroyed.
    byBundle_.erase(entry->Info.get());
    manager_.OnAssetBundleLoaded(*entry);
  };
  int active = pendingBundles_.Pass(MaxLoadingCount, deadline, look, finish);
  // The downloads get the places left over, but at least their own minimum: with a limit of 10 and
  // 7 taken, the larger of 3 and DefaultNetMaxLoadCount.
  pendingNetBundles_.Pass(std::max(MaxLoadingCount - active, StandardResourceManager::DefaultNetMaxLoadCount), deadline, look,
                          [&](Entry entry) {
                            if (entry->Task.Status() == Tasks::AwaiterStatus::Succeeded) entry->Info->IsFileComplete = true;
                            finish(std::move(entry));
                          });
}

void AssetBundleLoader::EndUpdate() {
  pendingBundles_.Join();
  pendingNetBundles_.Join();
}

// Running downloads don't hold up leaving the scene. Entries that have not joined yet can be
// ignored, as only a pass begins a load.
bool AssetBundleLoader::InFlight() const {
  bool any = false;
  auto look = [&](const BundleLoadInfo& entry) {
    any |= entry.IsLoading && !entry.Task.IsCompleted() && entry.Info->Provider && !entry.BundleIsInDowning();
  };
  pendingBundles_.ForEachActive(look);
  pendingNetBundles_.ForEachActive(look);
  return any;
}

STTask<> AssetBundleLoader::TryOnLeaveScene() {
  if (!InFlight()) return {};
  if (!waitLeaveScene_) waitLeaveScene_.emplace();
  return waitLeaveScene_->Task();
}

void AssetBundleLoader::ClearOnLeaveScene() {
  waitLeaveScene_.reset();
  byBundle_.clear();
  // Both lists and the map are empty before anybody is answered, so a request that follows from an
  // answer gets a fresh entry.
  auto entries = pendingBundles_.TakeAll();
  std::ranges::move(pendingNetBundles_.TakeAll(), std::back_inserter(entries));
  for (auto& entry : entries)
    if (entry->IsLoading && entry->Info->Provider && !manager_.bundleCache[*entry->Info])
      entry->Info->Provider->SetAssetBundleInvalid(entry->Info->Name);
  for (auto& entry : entries) {
    for (PendingAsset& asset : entry->Assets) asset.Waiter->Answer(nullptr);
    for (auto& waiter : entry->Waiters) ResLogger::Guard([&] { waiter.TrySetResult(); });
  }
}

}  // namespace Velkin::Resources::Standard
