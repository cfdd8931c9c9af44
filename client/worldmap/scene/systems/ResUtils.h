#pragma once
#include <vector>

#include "host/base/Math.h"
#include "resources/TheResources.h"

namespace host {
class GameObject;
}

namespace Velkin::BigSceneFx {

struct RenderMesh;

struct ResUtils {
  // Appends one record for each part of each mesh at and below the object, and answers how many. A layer of -1 is the object's.
  static int TryFetchRenderMeshData(host::GameObject* object, std::vector<RenderMesh>& list, const host::Bounds& localBounds,
                                    bool includeInactive, int layer = -1);
};

// Loads an asset at once and gives it back at the end of the scope. None for an unknown name, or one of another class.
template <class T>
class HeldAsset {
 public:
  explicit HeldAsset(std::string name) : name_(std::move(name)) {
    if (resources_ && resources_->HasAsset(name_)) asset_ = resources_->GetAssetSync(name_);
  }
  HeldAsset(const HeldAsset&) = delete;
  ~HeldAsset() {
    if (asset_) resources_->ReleaseAsset(name_);
  }

  T* get() const { return dynamic_cast<T*>(asset_.get()); }
  T* operator->() const { return get(); }
  explicit operator bool() const { return get(); }
  // Somebody else gives it back.
  void HandOver() { asset_ = nullptr; }

 private:
  Resources::IResourceManager* resources_ = Resources::TheResources();
  std::string name_;
  Ref<host::Object> asset_;
};

}  // namespace Velkin::BigSceneFx
