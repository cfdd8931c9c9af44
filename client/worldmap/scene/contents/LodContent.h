#pragma once
#include <array>
#include <optional>

#include "worldmap/scene/contents/AssetInstGroup.h"
#include "worldmap/scene/layers/Content.h"
#include "worldmap/scene/nodes/Components.h"

namespace Velkin::BigSceneFx {

// Has other assets at each level of detail, and keeps showing the old level until the new one has loaded. Level -1 is none.
class LodContent : public Content, public ILodable {
 public:
  static constexpr int MaxLodCount = 4;

  bool DontProcessHide = false;  // it stays drawn while it is hidden
  int SrcLevel = -1;             // the last that it was told

  void AddLodInfo(int lod, AssetInstGroup::ResInfo resInfo);
  void UpdateLodLevel(int level) override;
  virtual int MappingToLodIndex(int level) const { return level; }
  virtual void ReturnToPool() {}

  bool IsLoaded() const override;
  void OnInit() override;
  void OnShow() override;
  void OnHide() override;
  void OnRelease() override;
  void OnRemove() override;

 protected:
  bool HasGroup(int lod) const { return lod >= 0 && lod < MaxLodCount && _lodResGroup[size_t(lod)]; }

  int _currentNeedLod = -1, _currentShowLod = -1;

 private:
  void ShowLod();
  void ShowOnly(int lod);
  void OnResGroupLoaded(int id);

  std::array<std::optional<AssetInstGroup>, MaxLodCount> _lodResGroup;
};

// One that the scene data describes. Take it from its pool.
class ViewLodSceneAssetContent : public LodContent {
 public:
  bool LoadFrameLimit = true;

  // After it was added to its layer. Appends the view levels of each of its levels to `configs`.
  void InitData(const ViewLodSceneAssetInstance& instance, std::vector<ViewLodConfig>& configs);
  std::string GetDebugString() const;

  Vec3 GetPosition() const override { return _pos; }
  void OnRemove() override;
  void Free() override;
  void ReturnToPool() override;

 private:
  bool _dataInited = false;
  Vec3 _pos{0};
};

// Does without its finest level where the quality says so, unless it has no other.
class TerrainViewLodSceneAssetContent : public ViewLodSceneAssetContent {
 public:
  static constexpr uint32_t kFlag = 64;

  TerrainViewLodSceneAssetContent() { Flag = kFlag; }
  int MappingToLodIndex(int level) const override;
  void ReturnToPool() override;
};

}  // namespace Velkin::BigSceneFx
