/*
 * Two layer handlers turn the scene data into nodes to cull and contents to show. One does so for
 * the tiles and owns their contents, to which the layer and the map by key get bare pointers; the
 * other does so for the merged batching objects, with contents from a pool. Each refuses a second
 * OnBuild while its list holds anything, until OnDispose empties it.
 */
#include "worldmap/scene/tiles/TileLayerHandler.h"

#include <algorithm>

#include "worldmap/scene/Scene.h"
#include "worldmap/scene/contents/SceneAssetContent.h"
#include "worldmap/scene/layers/ContentSystem.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/scene/pools/ObjectPool.h"
#include "worldmap/scene/systems/ResSystem.h"

namespace Velkin::BigSceneFx {

TileLayerHandler* TileLayerHandler::Find() {
  Layer* layer = LayerSystem::Inst().GetLayer("LayerTile");
  return layer ? dynamic_cast<TileLayerHandler*>(layer->LogicHandler()) : nullptr;
}

void TileLayerHandler::OnBuild(Layer* layer, const SceneInitParam& para) {
  if (!_allTileContentList.empty()) throw std::logic_error("TileLayerHandler.OnBuild Again!");
  LayerLogicHandler::OnBuild(layer, para);
  float half = float(para.sceneData->TileSize) / 2;
  for (const TileBaseInfoV3& tile : para.sceneData->TileList) {
    // Twice its own circle, so that what stands on it is made before it is seen.
    const Vec3& corner = tile.anchorPosition;
    // With a tile size of 100, half is 50 and the radius 50 * 1.42 * 2 = 142; 71 would just reach
    // the corners.
    int64_t node =
        NodeHelper::CreateTerrainNode(tile.tileId, layer->ID, corner.x + half, corner.y, corner.z + half, half * 1.42f * 2, 255);
    // The layer finds a tile by its tileId, the map by this key: tile 5, 5 has 505.
    int32_t key = KeyOf(tile.tileX, tile.tileZ);
    TileContent* content = _allTileContentList.emplace_back(std::make_unique<TileContent>(tile, node, key)).get();
    layer->AddContent(content, tile.tileId);
    _allTileContentDic.emplace(key, content);
  }
}

void TileLayerHandler::OnDispose() {
  _allTileContentDic.clear();
  _allTileContentList.clear();
  LayerLogicHandler::OnDispose();
}

void TileLayerHandler::MarkNearMyCastleTiles(std::span<const int32_t> tileIds, bool isNear) {
  for (int32_t id : tileIds) {
    auto* tile = dynamic_cast<TileContent*>(_ownerLayer->GetContentByKey(id));
    // An id without a tile is skipped.
    if (!tile) continue;
    if (isNear) NodeHelper::SetForceVisible(tile->Node(), true);
    tile->NearMyCastle(isNear);
  }
}

void TileLayerHandler::SetAllTileForceVisible(bool forceVisible, bool withTerrain, SlgGame::LoadProgressGroup* progressGroup) {
  for (auto& tile : _allTileContentList) {
    TileContent::Force(std::array{tile->Node()}, forceVisible, progressGroup);
    if (withTerrain) tile->SetAllTerrainForceVisible(forceVisible, progressGroup);
  }
}

void TileLayerHandler::ResetLoadProgressGroup() {
  for (auto& tile : _allTileContentList) tile->ResetLoadProgressGroup();
}

bool TileLayerHandler::IsAllTileLoaded() const {
  // all_of holds for an empty list, hence the first test.
  return !_allTileContentList.empty() && std::ranges::all_of(_allTileContentList, &TileContent::IsLoaded);
}

void TileLayerHandler::FollowQuality() {
  for (auto& tile : _allTileContentList) {
    // Only what is showing gets renewed; the hide must be requested before the show.
    if (tile->ViewState() != eViewContentState::Showing) continue;
    ContentSystem::Inst().RequestHide(tile.get());
    ContentSystem::Inst().RequestShow(tile.get());
  }
}

void DecorationLayerHandler::OnBuild(Layer* layer, const SceneInitParam& para) {
  if (!_mergedBatchingObjectNodeList.empty()) throw std::logic_error("DecorationLayerHandler.OnBuild Again!");
  LayerLogicHandler::OnBuild(layer, para);
  const auto& instances = para.sceneData->MergedBatchingObjectList;
  for (int64_t id = 0; id < std::ssize(instances); ++id) {
    // The id is the place in the list, so skipped entries leave gaps and the others keep their
    // ids.
    const SceneAssetInstance& instance = instances[size_t(id)];
    const SceneAssetInfo* asset = ResSystem::Inst().TryGetResInfo(instance.AssetGuid);
    if (!asset) continue;
    Vec3 center = instance.Pos + asset->LocalCenterOffset;
    // The ratio is this class's own 1, not the 2 of TileContent: a radius of 30 at scale 2 gives
    // 60.
    int64_t node = NodeHelper::CreateSceneResNode(id, layer->ID, center.x, center.y, center.z,
                                                  instance.Scale.x * asset->Radius * DecorationsRadiusRatio,
                                                  para.scene->GetViewLodMask(instance.ViewLodConfigIndex));
    // Without a node no content is made either.
    if (!node) continue;
    auto* content = ObjectPool<SceneAssetContent>::Inst().CreateObject();
    layer->AddContent(content, id);
    content->InitData(instance, asset, 0);
    _mergedBatchingObjectNodeList.push_back(node);
  }
}

void DecorationLayerHandler::OnDispose() {
  LayerLogicHandler::OnDispose();
  _mergedBatchingObjectNodeList.clear();
}

}  // namespace Velkin::BigSceneFx
