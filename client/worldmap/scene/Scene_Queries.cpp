/*
 * Answers questions about tiles, heights and layers, and passes changes on to the layer, content,
 * tile and node systems. Height queries end in one height interface and give false where there is
 * none; the sampling ones first fill a point list that the scene keeps and reuses, so they must
 * not run at the same time. Showing or hiding a layer updates the scene's filter bits and then
 * asks for culling and for the matching queue to be completed in the next frame.
 */
#include "engine/core/D.h"
#include "host/base/Numbers.h"
#include "host/base/Random.h"
#include "util/math/CVector3.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/height/IHeightQuery.h"
#include "worldmap/scene/layers/ContentSystem.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/scene/nodes/SViewportCulling.h"
#include "worldmap/scene/tiles/TileLayerHandler.h"

namespace Velkin::BigSceneFx {

using host::Truncate;

// Floors before converting, so that a position just below zero belongs to tile -1 and not to tile
// 0. With a tile size of 10, x = -0.5 gives -0.05 and then -1.
Int2 Scene::GetTilePos(const Vec3& worldPos) const {
  return {Truncate(std::floor(worldPos.x / float(_tileSize))), Truncate(std::floor(worldPos.z / float(_tileSize)))};
}

// Ids run along x first: with 100 tiles in an axis, tile (3, 2) is 3 + 2 * 100 = 203. Nothing
// checks the range, so (-1, 2) gives 199, which is also the id of (99, 1).
int Scene::GetTileId(int tileX, int tileZ) const { return host::WrapAdd(tileX, host::WrapMul(tileZ, _tileCountInAxis)); }

int Scene::GetTileIdByWorldPos(const Vec3& worldPos) const {
  return GetTileId(Truncate(worldPos.x / float(_tileSize)), Truncate(worldPos.z / float(_tileSize)));
}

const ViewLodConfig& Scene::GetViewLodConfig(int index) const {
  if (!_initParam.sceneData) throw std::out_of_range("[Scene.GetViewLodConfig] no map is loaded");
  // A negative index turns into a huge unsigned one, so at() refuses it like one past the end.
  return _initParam.sceneData->ViewLodConfigList.at(size_t(index));
}

bool Scene::GetHeight(Vec3& position) const { return _heightInterface && _heightInterface->GetHeight(position); }

bool Scene::GetHeight(float x, float z, float& y) const { return _heightInterface && _heightInterface->GetHeight(x, z, y); }

// Writes into the y of the position and drops the answer. Callers who need to know whether a
// height was found take an overload that returns bool.
void Scene::GetHeight(Zoruv::CPos& position) const { GetHeight(position.x, position.z, position.y); }

bool Scene::GetMaxHeight(std::span<const Vec3> points, float& maxHeight) const {
  return _heightInterface && _heightInterface->GetMaxHeight(points, maxHeight);
}

bool Scene::GetMaxHeight(float x, float z, float r, float& maxY) {
  // The centre and the corners of a square with sides of 2r. Only these five points are looked at,
  // so a peak between them goes unnoticed.
  _tmpVertsListForHeight = {{x, 0, z}, {x - r, 0, z - r}, {x - r, 0, z + r}, {x + r, 0, z + r}, {x + r, 0, z - r}};
  return GetMaxHeight(_tmpVertsListForHeight, maxY);
}

bool Scene::GetMaxHeightWithRandom(float x, float z, float r, int randomCount, float& maxY) {
  // The centre and four points at distance r along the axes are there on every call, even with a
  // randomCount of 0.
  _tmpVertsListForHeight = {{x, 0, z}, {x + r, 0, z}, {x - r, 0, z}, {x, 0, z + r}, {x, 0, z - r}};
  for (int i = 0; i < randomCount; ++i) {
    // The square root spreads the points evenly over the disc. A random value of 0.25 gives half
    // the radius, so a quarter of the points fall into the inner circle, which has a quarter of
    // the area. Without it they would crowd around the centre.
    float distance = r * std::sqrt(host::Random::Value()), angle = glm::radians(host::Random::Range(0.0f, 360.0f));
    _tmpVertsListForHeight.emplace_back(x + distance * std::cos(angle), 0, z + distance * std::sin(angle));
  }
  return GetMaxHeight(_tmpVertsListForHeight, maxY);
}

bool Scene::SetLayerVisibleImpl(Layer* layer, bool visible, bool recursion) {
  if (!layer) return false;
  uint64_t bit = host::ShiftLeft<uint64_t>(1, layer->ID);
  // A layer whose bit is set here keeps its state, and the recursion stops at it: its children
  // aren't visited from here either.
  if (_unControlLayerFilter & bit) return false;
  layer->EnableView(visible);
  // The filter mirrors the view state with one bit for each layer ID: ID 3 sets or clears the
  // value 8.
  _layerFilter = visible ? _layerFilter | bit : _layerFilter & ~bit;
  if (recursion)
    for (Layer* child : layer->ChildLayers()) SetLayerVisibleImpl(child, visible, true);
  return true;
}

void Scene::SetLayerVisible(int layerId, bool visible, bool recursion) {
  // An unknown or uncontrolled layer ends the call here, so no culling or completion is forced for
  // it.
  if (!SetLayerVisibleImpl(LayerSystem::Inst().GetLayer(layerId), visible, recursion)) return;
  ForceCullingNextFrame(true);  // or the queues would have nothing to complete yet
  if (visible) ContentSystem::Inst().ForceCompleteLoadingNextFrame(true);
  else ContentSystem::Inst().ForceCompleteUnloadingNextFrame(true);
}

void Scene::SetAllLayerVisible(bool visible) {
  if (Layer* root = LayerSystem::Inst().Root()) SetLayerVisible(root->ID, visible, true);
}

void Scene::SetLayerVisibleByMask(uint64_t layerMask) {
  LayerSystem::Inst().SetLayerVisibleByMask(layerMask);
  ForceCullingNextFrame(true);
}

bool Scene::GetLayerVisible(int layerId) const {
  Layer* layer = LayerSystem::Inst().GetLayer(layerId);
  // An unknown layer counts as hidden.
  return layer && layer->EnableView();
}

void Scene::ForceCullingNextFrame(bool force) { SViewportCulling::ForceCullingNextFrame = force; }

float Scene::MaxContentLoadingTimePerframe() const { return ContentSystem::Inst().MaxContentLoadingTimePerframe; }

void Scene::MaxContentLoadingTimePerframe(float seconds) { ContentSystem::Inst().MaxContentLoadingTimePerframe = seconds; }

TileLayerHandler* Scene::Tiles(const char* operation) const {
  TileLayerHandler* tiles = TileLayerHandler::Find();
  // The operation is the name of the calling method, so that the log line tells which request
  // found no handler.
  if (!tiles) VlkGame::D::Error("{0} Error: Not found LayerTile!!", operation);
  return tiles;
}

void Scene::SetAllTileForceVisible(bool forceVisible, bool withTerrain, SlgGame::LoadProgressGroup* progressGroup) {
  if (auto* tiles = Tiles("SetAllTileForceVisible")) tiles->SetAllTileForceVisible(forceVisible, withTerrain, progressGroup);
}

bool Scene::IsAllTileLoaded() const {
  auto* tiles = Tiles("IsAllTileLoaded");
  // Without a handler the answer is false, so a caller that polls this keeps waiting and logs on
  // each call.
  return tiles && tiles->IsAllTileLoaded();
}

void Scene::ResetLoadProgressGroup() {
  if (auto* tiles = Tiles("ResetLoadProgressGroup")) tiles->ResetLoadProgressGroup();
}

void Scene::CreateBreakingArea(int64_t id, const Vec3& center, float radius, uint32_t effectFlag, uint32_t resTypeFilter) {
  // The id is the caller's handle for the area: RemoveBreakingTreeArea takes the same one.
  NodeHelper::CreateOrUpdateOverrideAreaEntity(id, center, radius, effectFlag, resTypeFilter);
}

bool Scene::RemoveBreakingTreeArea(int64_t id) { return NodeHelper::DestroyOverrideAreaEntity(id); }

}  // namespace Velkin::BigSceneFx
