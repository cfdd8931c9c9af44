#pragma once
#include <span>

#include "game/LoadProgress.h"
#include "worldmap/scene/data/SceneData.h"
#include "worldmap/scene/layers/Content.h"

namespace Velkin::BigSceneFx {

class Layer;
class SceneAssetContent;

// One square of the land. When it is first seen it makes nodes and contents of all that stands on it, each culled by itself
// from then on, and forces its own node and its terrain visible: they stay until somebody ends that.
class TileContent : public Content {
 public:
  using LoadProgressGroup = SlgGame::LoadProgressGroup;
  static constexpr float DecorationsRadiusRatio = 2;

  TileContent(const TileBaseInfoV3& tile, int64_t node, int32_t resLoadCallBackKey)
      : ResLoadCallBackKey(resLoadCallBackKey), _tileBaseInfo(tile), _node(node) {}

  int32_t ResLoadCallBackKey;  // 100 x + z
  const TileBaseInfoV3& TileInfo() const { return _tileBaseInfo; }
  int64_t Node() const { return _node; }
  std::string AmbientProfileName() const { return _tileBaseInfo.data ? _tileBaseInfo.data->ambientProfiles : ""; }
  SceneAssetContent* WaterBaseContents() const { return _waterBaseContents; }  // its last river or sea
  const std::vector<int64_t>& AllTerrainLowNodes() const { return _allTerrainLowNodes; }
  bool NearMyCastle() const { return _isNearMyCastle; }
  // When it ends, only the terrain stays forced.
  void NearMyCastle(bool isNear);

  // A group, if any, waits for each of the nodes' contents.
  void SetAllContentForceVisible(bool forceVisible, LoadProgressGroup* progressGroup) {
    Force(_allNodes, forceVisible, progressGroup);
  }
  void SetAllLowTerrainForceVisible(bool forceVisible, LoadProgressGroup* progressGroup) {
    Force(_allTerrainLowNodes, forceVisible, progressGroup);
  }
  // This one also holds for terrain that is made later.
  void SetAllTerrainForceVisible(bool forceVisible, LoadProgressGroup* progressGroup);
  void ResetLoadProgressGroup() { _loadAllTileProgressGroup = nullptr; }
  static void Force(std::span<const int64_t> nodes, bool forceVisible, LoadProgressGroup* progressGroup);

  void CreateAllContent();
  void RemoveAllContent();

  static Layer* GetTerrainLayer();
  static Layer* GetLowTerrainLayer();
  static Layer* GetDecorationLayer();
  static Layer* GetDecorationRoadLayer();
  static Layer* GetBloodDecorationLayer();
  static Layer* GetLeagueDuelDecorationLayer();

  Vec3 GetPosition() const override { return _tileBaseInfo.anchorPosition + Const::TileRadius; }
  bool IsLoaded() const override;  // its terrain
  void OnInit() override;
  void OnShow() override;
  void OnHide() override;
  void OnRelease() override;

 private:
  struct Placement;
  template <class T>
  T* Add(const Placement& placement);
  void AddSingle(const SceneAssetInstance& instance, int64_t index);
  void AddLevels(const ViewLodSceneAssetInstance& instance, int64_t index);
  void FollowQuality();
  void Drop(size_t at);

  TileBaseInfoV3 _tileBaseInfo;
  int64_t _node;
  std::vector<int64_t> _allNodes, _allTerrainNodes, _allTerrainLowNodes;
  std::vector<Content*> _allContents;  // one for each of all nodes
  uint32_t blockLevels_ = 0;           // which the quality asked of its blocks when they were made
  SceneAssetContent* _waterBaseContents = nullptr;
  Ref<LoadProgressGroup> _loadAllTileProgressGroup;
  bool _isAllContentInited = false, _isNearMyCastle = false, _setAllTerrainForceVisible = true;
};

}  // namespace Velkin::BigSceneFx
