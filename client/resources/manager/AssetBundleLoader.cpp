#include "resources/manager/AssetBundleLoader.h"

#include <unordered_set>

#include "resources/ResLogger.h"
#include "resources/manager/StandardResourceManager.h"

namespace Velkin::Resources::Standard {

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

// Whether `bundle` is being opened and needs the other one, however far down.
bool AssetBundleLoader::WaitsFor(const VlkBundleInfo* bundle, const VlkBundleInfo* other) const {
  std::vector<const VlkBundleInfo*> open{bundle};
  std::unordered_set<const VlkBundleInfo*> seen{bundle};
  while (!open.empty()) {
    const VlkBundleInfo* one = open.back();
    open.pop_back();
    if (one == other) return true;
    auto entry = byBundle_.find(one);
    if (entry == byBundle_.end() || !entry->second->IsLoading) continue;
    for (const std::string& name : manager_.Needs(*one))
      if (auto needed = manager_.GetBundleInfoByName(name).get(); needed && seen.insert(needed).second) open.push_back(needed);
  }
  return false;
}

void AssetBundleLoader::BeginLoad(BundleLoadInfo& entry) {
  entry.Dependencies.clear();
  entry.Circle.clear();
  for (const std::string& name : manager_.Needs(*entry.Info)) {
    auto needed = manager_.GetBundleInfoByName(name);
    if (needed && WaitsFor(needed.get(), entry.Info.get())) {
      entry.Circle.push_back(needed.get());
      byBundle_[needed.get()]->NeededBy.push_back(entry.Info->Name);
    } else {
      entry.Dependencies.push_back({name, manager_.LoadAssetBundle(name, entry.Priority)});
    }
  }
  entry.IsLoading = true;
  try {
    if (!entry.Info->Provider) throw std::runtime_error("The provider of " + entry.Info->Name + " is gone");
    entry.Task = entry.Info->Provider->LoadAssetbundle(entry.Info->Name, entry.Priority);
  } catch (...) {
    entry.Task = STTask<>::FromException<std::shared_ptr<IAssetBundle>>(std::current_exception());
  }
}

LoadStep AssetBundleLoader::Look(BundleLoadInfo& entry) {
  const bool pending = entry.IsLoading && !entry.Task.IsCompleted();
  if (pending && entry.Info->Provider) return {.counts = true};
  // Somebody who couldn't wait may have used it and closed it again.
  const bool closed =
      entry.Task.Status() == Tasks::AwaiterStatus::Succeeded && entry.IsLoading && !entry.Task.GetResult()->IsOpen();
  // Where the provider is gone, beginning anew ends it.
  if (!entry.IsLoading || pending || closed) {
    BeginLoad(entry);
    return {.counts = true};
  }
  auto isOpen = [this](const VlkBundleInfo* other) {
    auto found = byBundle_.find(other);
    return found == byBundle_.end() || found->second->Task.IsCompleted();
  };
  return {.done = entry.IsDependencyReady() && std::ranges::all_of(entry.Circle, isOpen)};
}

void AssetBundleLoader::Update(double deadline) {
  if (waitLeaveScene_) {
    if (!InFlight()) waitLeaveScene_->TrySetResult();
    return;
  }
  auto look = [this](BundleLoadInfo& entry) { return Look(entry); };
  auto finish = [this](Entry entry) {
    byBundle_.erase(entry->Info.get());
    manager_.OnAssetBundleLoaded(*entry);
  };
  int active = pendingBundles_.Pass(MaxLoadingCount, deadline, look, finish);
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
  auto entries = pendingBundles_.TakeAll();
  std::ranges::move(pendingNetBundles_.TakeAll(), std::back_inserter(entries));
  for (auto& entry : entries)
    if (entry->IsLoading && entry->Info->Provider && !manager_.bundleCache[entry->Info->Name])
      entry->Info->Provider->SetAssetBundleInvalid(entry->Info->Name);
  for (auto& entry : entries) {
    for (PendingAsset& asset : entry->Assets) asset.Waiter->Answer(nullptr);
    for (auto& waiter : entry->Waiters) ResLogger::Guard([&] { waiter.TrySetResult(); });
  }
}

}  // namespace Velkin::Resources::Standard
