/*
 * Puts what stands on one map tile into the layers and takes it off again. OnInit creates nodes
 * with their contents from the tile's data, for single assets and for those with levels of detail,
 * and OnRelease removes them. _allNodes and _allContents run in parallel: one index means one
 * thing in both, and every change has to keep it so. Blocks depend on the quality's view levels,
 * which OnShow compares anew. A request to force the terrain visible is remembered, so it may come
 * before the contents exist.
 */
#include "worldmap/scene/tiles/TileContent.h"

#include <algorithm>

#include "engine/core/D.h"
#include "render/quality/QualityMod.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/MapObjectHooks.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/contents/LodContent.h"
#include "worldmap/scene/contents/SceneAssetContent.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/scene/layers/ObjectIdLoadedProgressable.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/scene/pools/ObjectPool.h"
#include "worldmap/scene/systems/ResSystem.h"

namespace Velkin::BigSceneFx {
namespace {

using VlkGame::D;
using enum ESceneResType;

// The ids of what stands on a tile: from its own times 10,000, and these further on.
constexpr int64_t kIdsOfATile = 10'000, kSingleIds = 1000, kDecorationIds = 5000;
constexpr uint32_t kAllViewLevels = 255;
constexpr float kRoadRadius = BigMapConst::TileDiagonalSize * 2;

// None for what is no block.
Layer* LayerOfBlock(ESceneResType type) {
  switch (type) {
    case Terrain:
    case TerrainLod:
    case River:
    case Ocean:
    case Road: return nullptr;
    case Blood: return TileContent::GetBloodDecorationLayer();
    case LeagueDuel: return TileContent::GetLeagueDuelDecorationLayer();
    default: return TileContent::GetDecorationLayer();
  }
}

// A block shows one view level nearer than it is listed for, and only where the quality's levels are all among those.
uint32_t MaskOfBlock(const SceneAssetInstance& instance) { return ActiveScene()->GetViewLodMask(instance.ViewLodConfigIndex) >> 1; }
uint32_t LevelsOfQuality() {
  // Without a quality this is 0, which lies within every mask, so no block is held back.
  const auto& quality = SlgGame::QualityMod::Inst().CurrentQuality;
  return quality ? uint32_t(quality->bigSceneDecorationLod) : 0;
}

}  // namespace

struct TileContent::Placement {
  Layer* layer;
  int64_t id;  // within the tile
  Vec3 position;
  float radius;
  uint32_t viewLodMask;
  bool isTerrain = false;
};

Layer* TileContent::GetTerrainLayer() { return LayerSystem::Inst().GetLayer("LayerTerrain"); }
Layer* TileContent::GetLowTerrainLayer() { return LayerSystem::Inst().GetLayer("LayerLowTerrain"); }
Layer* TileContent::GetDecorationLayer() { return LayerSystem::Inst().GetLayer("LayerDecorations"); }
Layer* TileContent::GetDecorationRoadLayer() { return LayerSystem::Inst().GetLayer("LayerDecorations_road"); }
Layer* TileContent::GetBloodDecorationLayer() { return LayerSystem::Inst().GetLayer("LayerBloodDecorations"); }
Layer* TileContent::GetLeagueDuelDecorationLayer() { return LayerSystem::Inst().GetLayer("LayerLeagueDuelDecorations"); }

// A node with its content; none where the id is taken.
template <class T>
T* TileContent::Add(const Placement& at) {
  // Quarter 1 of block 3 on tile 12 gets 12 * 10,000 + 5,000 + 4 * 3 + 1 = 125,013. An id of
  // 10,000 or more within the tile would run into the next tile's, so a block's index may go up to
  // 1249.
  int64_t id = _tileBaseInfo.tileId * kIdsOfATile + at.id;
  auto create = at.isTerrain ? NodeHelper::CreateTerrainNode : NodeHelper::CreateSceneResNode;
  // Checked before a node is made or a content taken from the pool, so a taken id leaves nothing
  // behind.
  int64_t node = at.layer->GetContentByKey(id)
                     ? 0
                     : create(id, at.layer->ID, at.position.x, at.position.y, at.position.z, at.radius, at.viewLodMask);
  if (!node) return D::Error("[TileContent.CreateAllContent]Create Node Failed!"), nullptr;
  T* content = ObjectPool<T>::Inst().CreateObject();
  at.layer->AddContent(content, id);
  _allNodes.push_back(node);
  _allContents.push_back(content);
  return content;
}

void TileContent::AddSingle(const SceneAssetInstance& instance, int64_t index) {
  const SceneAssetInfo* asset = ResSystem::Inst().TryGetResInfo(instance.AssetGuid);
  if (!asset) return D::Error("[TileContent.CreateAllContent]TryGetResInfo failed: {0}", instance.AssetGuid);
  auto add = [&](const Placement& at, int quarter = 0) {
    auto* content = Add<SceneAssetContent>(at);
    if (content) content->InitData(instance, asset, quarter);
    return content;
  };
  Vec3 center = instance.Pos + asset->LocalCenterOffset;
  float radius = instance.Scale.x * asset->Radius;

  switch (instance.ResType) {
    case Terrain:
    case TerrainLod: return;  // it comes in levels only
    case River:
    case Ocean:
      // The node just added is at the back of _allNodes. It also joins the list that the lazy
      // loading walks. With several waters on a tile, _waterBaseContents is the last one.
      if (SceneAssetContent* water = add({GetLowTerrainLayer(), kSingleIds + index, center, radius, kAllViewLevels, true})) {
        _allTerrainLowNodes.push_back(_allNodes.back());
        _waterBaseContents = water;
        water->SetSceneContentResLoad(MapObjectHooks::Ask(MapObjectHooks::OnSceneContentResLoad), ResLoadCallBackKey);
      }
      return;
    case Road:
      // A road's radius comes from the tile size and not from the asset, and its mask isn't
      // shifted as a block's is.
      add({GetDecorationRoadLayer(), kSingleIds + index, center, instance.Scale.x * kRoadRadius,
           ActiveScene()->GetViewLodMask(instance.ViewLodConfigIndex)});
      return;
    default: break;
  }

  uint32_t mask = MaskOfBlock(instance);
  // In binary, a listed mask of 1110 has become 0111 here: quality levels 0011 lie within it and
  // the block is built, while 1001 don't and it isn't. The answer is the same for all four
  // quarters, whose offsets are (25, 25), (75, 25), (25, 75) and (75, 75).
  for (int quarter = 0; quarter < 4 && !(blockLevels_ & ~mask); ++quarter)
    add({LayerOfBlock(instance.ResType), kDecorationIds + 4 * index + quarter,
         center + Vec3(25 + 50 * (quarter % 2), 0, 25 + 50 * (quarter / 2)), radius / 2, mask},
        quarter);
}

// Blocks come and go with the quality; those that stay aren't touched.
void TileContent::FollowQuality() {
  // The new levels have to be in place before AddSingle is called below, as it reads them.
  uint32_t before = std::exchange(blockLevels_, LevelsOfQuality());
  if (before == blockLevels_ || !_tileBaseInfo.data) return;
  const auto& singles = _tileBaseInfo.data->singleAssetInstances;
  for (size_t i = 0; i < singles.size(); ++i) {
    Layer* layer = LayerOfBlock(singles[i].ResType);
    uint32_t mask = MaskOfBlock(singles[i]);
    bool was = !(before & ~mask), is = !(blockLevels_ & ~mask);
    if (!layer || was == is) continue;
    if (is) AddSingle(singles[i], int64_t(i));
    for (int64_t quarter = 0; was && quarter < 4; ++quarter) {
      int64_t id = _tileBaseInfo.tileId * kIdsOfATile + kDecorationIds + 4 * int64_t(i) + quarter;
      auto at = std::ranges::find(_allNodes, NodeHelper::GetEntityHandle(id, layer->ID)) - _allNodes.begin();
      if (at == std::ssize(_allNodes)) continue;
      // Drop reads both lists at this index, so the erasing comes after it, and from both.
      Drop(size_t(at));
      _allNodes.erase(_allNodes.begin() + at);
      _allContents.erase(_allContents.begin() + at);
    }
  }
}

void TileContent::AddLevels(const ViewLodSceneAssetInstance& instance, int64_t index) {
  ESceneResType type = instance.ResType();
  // Water counts as terrain for its layer and its kind of node, but not as land, so the rules for
  // land's levels below don't apply to it.
  bool isLand = type == Terrain || type == TerrainLod, isTerrain = isLand || type == River || type == Ocean;
  Placement at{GetTerrainLayer(), kDecorationIds + index, instance.Pos, instance.Radius, instance.ViewLodMask, isTerrain};
  if (type == Road) {
    at.layer = GetDecorationRoadLayer();
    at.radius = kRoadRadius;
  } else if (!isTerrain) {
    at.layer = GetDecorationLayer();
    at.radius *= DecorationsRadiusRatio;
  }
  ViewLodSceneAssetContent* content = isLand ? Add<TerrainViewLodSceneAssetContent>(at) : Add<ViewLodSceneAssetContent>(at);
  if (!content) return;
  int64_t node = _allNodes.back();
  if (isTerrain) _allTerrainNodes.push_back(node);

  content->LoadFrameLimit = !isLand;
  // InitData fills this with one entry a level. Land with three levels falls back on level 2 and
  // limits level 0 by squared distance; other types pass -1 and no limit.
  std::vector<ViewLodConfig> configs;
  content->InitData(instance, configs);
  // Land is never without a level, and has its finest only close by.
  for (int level = 0, count = int(configs.size()); level < count; ++level)
    NodeHelper::SetLodByViewLodAndDist(
        node, isLand ? count - 1 : -1, level, configs[size_t(level)].minViewLod, configs[size_t(level)].maxViewLod,
        isLand && level == 0 ? Const::MaxTerrianLod0DistSqr : std::numeric_limits<float>::max(), content);
}

void TileContent::CreateAllContent() {
  if (_isAllContentInited) return;
  // Set even where there is no data, and reset by RemoveAllContent, so a second call in between
  // adds nothing twice.
  _isAllContentInited = true;
  if (!_tileBaseInfo.data) return;
  const SceneTileDataV3& data = *_tileBaseInfo.data;
  blockLevels_ = LevelsOfQuality();
  // The index becomes part of the id, and FollowQuality finds a block's nodes through it again, so
  // the order of the data must not change while the contents exist.
  for (size_t i = 0; i < data.singleAssetInstances.size(); ++i) AddSingle(data.singleAssetInstances[i], int64_t(i));
  for (size_t i = 0; i < data.viewlodAssetInstances.size(); ++i)
    if (!data.viewlodAssetInstances[i].Items.empty()) AddLevels(data.viewlodAssetInstances[i], int64_t(i));
  // Catches up on a request made before the contents existed; a progress group given with it must
  // live until then.
  if (_setAllTerrainForceVisible) SetAllTerrainForceVisible(true, _loadAllTileProgressGroup);
}

// Leaves both lists as they are, so that RemoveAllContent can go on by index. The layer may be
// gone already; the node is removed either way.
void TileContent::Drop(size_t at) {
  if (Layer* layer = LayerSystem::Inst().GetLayer(_allContents[at]->LayerId)) layer->RemoveContent(_allContents[at]);
  NodeHelper::RemoveNode(_allNodes[at]);
}

void TileContent::RemoveAllContent() {
  for (size_t i = 0; i < _allNodes.size(); ++i) Drop(i);
  _allContents.clear();
  _allNodes.clear();
  _allTerrainNodes.clear();
  _allTerrainLowNodes.clear();
  _waterBaseContents = nullptr;
  _isAllContentInited = false;
}

void TileContent::Force(std::span<const int64_t> nodes, bool forceVisible, LoadProgressGroup* progressGroup) {
  for (int64_t node : nodes) {
    NodeHelper::SetForceVisible(node, forceVisible);
    if (!progressGroup) continue;
    int64_t objId;
    int32_t layerId;
    NodeHelper::GetObjIdFromEntityHandle(node, objId, layerId);
    progressGroup->Add(std::make_shared<SlgGame::ObjectIdLoadedProgressable>(objId, layerId));
  }
}

void TileContent::SetAllTerrainForceVisible(bool forceVisible, LoadProgressGroup* progressGroup) {
  // RemoveAllContent doesn't reset this, so a tile that is created again is forced again.
  _setAllTerrainForceVisible = forceVisible;
  _loadAllTileProgressGroup = progressGroup;
  Force(_allTerrainNodes, forceVisible, progressGroup);
}

void TileContent::NearMyCastle(bool isNear) {
  const bool left = _isNearMyCastle && !isNear;
  _isNearMyCastle = isNear;
  // Only leaving the castle's surroundings acts. Taking the force off everything also undoes the
  // one asked for all terrain, so that is put back, without a group so that progress isn't counted
  // twice.
  if (!left) return;
  SetAllContentForceVisible(false, nullptr);
  if (_setAllTerrainForceVisible) Force(_allTerrainNodes, true, nullptr);
}

bool TileContent::IsLoaded() const {
  Layer* terrain = _isAllContentInited ? GetTerrainLayer() : nullptr;
  // Only contents on the terrain layer count, not roads, decorations or single waters. A created
  // tile with none on that layer is loaded; one not yet created isn't.
  return terrain && std::ranges::all_of(_allContents, [&](const Content* content) {
           return content->LayerId != terrain->ID || content->IsLoaded();
         });
}

void TileContent::OnInit() {
  Content::OnInit();
  ViewState(eViewContentState::Inited);
  CreateAllContent();
  NodeHelper::SetForceVisible(_node, true);
}

void TileContent::OnShow() {
  Content::OnShow();
  ViewState(eViewContentState::Showing);
  // The quality may have changed while the tile was hidden. If it is still the one that
  // CreateAllContent used, nothing happens.
  FollowQuality();
}

void TileContent::OnHide() {
  Content::OnHide();
  ViewState(eViewContentState::Hide);
}

void TileContent::OnRelease() {
  Content::OnRelease();
  ViewState(eViewContentState::Released);
  RemoveAllContent();
}

}  // namespace Velkin::BigSceneFx
