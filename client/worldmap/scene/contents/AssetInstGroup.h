#pragma once
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "resources/IResourceManager.h"
#include "worldmap/scene/data/SceneData.h"

namespace Velkin::BigSceneFx {

// Visuals of scenery that load, show and go together.
class AssetInstGroup : public host::Tracked {
 public:
  enum class LoadState : int32_t { None, Loading, AllLoaded };

  // One piece of scenery.
  struct ResInfo {
    ESceneAssetType assetType = ESceneAssetType::NormalPrefab;
    std::string resName;
    bool fade = false;
    Vec3 pos{0};
    host::Quat rotation{1, 0, 0, 0};
    Vec3 scale{1};
    Resources::LoadPriority loadPriority = Resources::LoadPriority::Default;
    bool loadFrameLimit = true;
    uint32_t flags = 0;
    ESceneResType resType = ESceneResType::Default;

    static ResInfo Of(const SceneAssetInstance& instance, ESceneAssetType type, const std::string& name,
                      Resources::LoadPriority priority);
    bool CanBeShown() const {
      return assetType == ESceneAssetType::NormalPrefab || assetType == ESceneAssetType::BatchingAssetObject;
    }
    // Gives `handle` a visual unless it has one, sets that up and loads it.
    void Load(int& handle, Func<void, int> loaded) const;
  };
  // At once, or over the time that the map's profile gives.
  static void SetShown(int handle, bool shown, bool fade);

  explicit AssetInstGroup(int id) : _id(id) {}

  Action<int> OnLoaded;  // with its id
  LoadState State() const { return state_; }

  void AddRes(ResInfo resInfo) { _items.push_back({std::move(resInfo)}); }
  // Each piece is drawn, or fades in, as soon as it is there, unless the group was hidden.
  void Load();
  void Show() { Switch(true); }
  void Hide() { Switch(false); }
  // The visuals; it can be loaded again.
  void Destroy();

 private:
  struct Item {
    ResInfo resInfo;
    int handle = 0;
  };
  void OnResLoaded(int handle);
  void CountOne();
  void Switch(bool shown);

  int _id;
  std::vector<Item> _items;
  size_t _loadedCount = 0;
  LoadState state_ = LoadState::None;
  bool shown_ = true;
};

}  // namespace Velkin::BigSceneFx
