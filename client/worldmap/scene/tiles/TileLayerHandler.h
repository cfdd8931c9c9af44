#pragma once
#include <map>
#include <memory>
#include <span>

#include "worldmap/scene/layers/LayerLogicHandler.h"
#include "worldmap/scene/tiles/TileContent.h"

namespace Velkin::BigSceneFx {

// Of "LayerTile": one node and one content for each tile, as long as the map is loaded.
class TileLayerHandler : public LayerLogicHandler {
 public:
  // That of the loaded map, or none.
  static TileLayerHandler* Find();
  static int32_t KeyOf(int tileX, int tileZ) { return tileX * 100 + tileZ; }

  const std::vector<std::unique_ptr<TileContent>>& AllTileContent() const {
    return _allTileContentList;
  }  // as the scene data lists them
  const std::map<int32_t, TileContent*>& AllTileContentDic() const { return _allTileContentDic; }  // by KeyOf

  void MarkNearMyCastleTiles(std::span<const int32_t> tileIds, bool isNear);
  // A group, if any, waits for each tile, and with `withTerrain` for its terrain.
  void SetAllTileForceVisible(bool forceVisible, bool withTerrain, SlgGame::LoadProgressGroup* progressGroup);
  void ResetLoadProgressGroup();
  bool IsAllTileLoaded() const;  // false without tiles
  // Shows each anew, as the loading budget allows: it hides nothing meanwhile, and then has what the quality admits.
  void FollowQuality();

  // Throws std::logic_error the second time.
  void OnBuild(Layer* layer, const SceneInitParam& para) override;
  void OnDispose() override;

 private:
  std::vector<std::unique_ptr<TileContent>> _allTileContentList;
  std::map<int32_t, TileContent*> _allTileContentDic;
};

// Of "LayerDecorations": besides what the tiles put there, it holds the woods and meadows that belong to no tile.
class DecorationLayerHandler : public LayerLogicHandler {
 public:
  static constexpr float DecorationsRadiusRatio = 1;

  // Throws std::logic_error the second time.
  void OnBuild(Layer* layer, const SceneInitParam& para) override;
  void OnDispose() override;

 private:
  std::vector<int64_t> _mergedBatchingObjectNodeList;
};

}  // namespace Velkin::BigSceneFx
