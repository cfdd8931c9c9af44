#pragma once
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace host {
class Transform;
}

namespace Zarn::Effect {

// Where pooled instances stand: free ones below an inactive node, and those without a parent of their own at the origin.
struct PoolRoot {
  static host::Transform* RootEnabled();
  static host::Transform* RootDisabled();
};

// The instances of one template, which it owns whether they are free or not.
template <class T>
class ResourceCach {
 public:
  explicit ResourceCach(std::string name) : mResName(std::move(name)) {}

  // The one that was freed last, or a new one that begins to load.
  T* Alloc(host::Transform* parent) {
    while (!mFreeResources.empty()) {
      T* res = mFreeResources.back();
      mFreeResources.pop_back();
      if (!res->IsLost()) {
        res->parent(parent);
        return res;
      }
      Drop(res);
    }
    T* res = all_.emplace_back(std::make_unique<T>(mResName)).get();
    res->parent(parent);
    res->Load();
    return res;
  }

  void Free(T* res) {
    if (res->IsLost()) return Drop(res);
    res->parent(PoolRoot::RootDisabled());
    mFreeResources.push_back(res);
  }

  void FreeAll() {
    for (T* res : std::exchange(mFreeResources, {})) Drop(res);
  }

 private:
  void Drop(T* res) {
    auto found = std::ranges::find(all_, res, &std::unique_ptr<T>::get);
    std::unique_ptr<T> going = std::move(*found);
    all_.erase(found);
  }

  std::string mResName;
  std::vector<std::unique_ptr<T>> all_;
  std::vector<T*> mFreeResources;
};

// Instances by the name of their template. Nothing is trimmed by itself.
template <class T>
class ResourcePool {
 public:
  static T* Alloc(const std::string& name, host::Transform* parent = nullptr) {
    return mCatches().try_emplace(name, name).first->second.Alloc(parent ? parent : PoolRoot::RootEnabled());
  }

  static void Free(const std::string& name, T* res) {
    if (auto cache = mCatches().find(name); cache != mCatches().end()) cache->second.Free(res);
  }

  // These two destroy the free ones.
  static void FreeResources(const std::string& name) {
    if (auto cache = mCatches().find(name); cache != mCatches().end()) cache->second.FreeAll();
  }
  static void FreeAll() {
    for (auto& [name, cache] : mCatches()) cache.FreeAll();
  }

 private:
  // Each kind defines it in its own .cpp, so that there is one in the process.
  static std::unordered_map<std::string, ResourceCach<T>>& mCatches();
};

}  // namespace Zarn::Effect
