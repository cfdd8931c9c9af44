/*
 * Goes through the map's tiles from the castle outwards and makes their water nodes visible, a few
 * tiles an update, while the loader has little to do. StartLazyLoad fills the order and enables
 * the system, Update walks the order with loadIndex, and reaching its end disables the system. The
 * order stays filled after that, which keeps a second start from doing anything until
 * QuiteGameClearData empties it.
 */
#include "worldmap/scene/tiles/LazyLoadBigSceneResSystem.h"

#include "facade/Game.h"
#include "resources/TheResources.h"
#include "worldmap/scene/MapObjectHooks.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/scene/tiles/TileGridLoadOrder.h"
#include "worldmap/scene/tiles/TileLayerHandler.h"

namespace Velkin::BigSceneFx {

int LazyLoadBigSceneResSystem::OneFrameLoadCount = 1;

LazyLoadBigSceneResSystem& LazyLoadBigSceneResSystem::Inst() {
  static auto* system = new LazyLoadBigSceneResSystem;
  return *system;
}

void LazyLoadBigSceneResSystem::StartLazyLoad() {
  TileLayerHandler* tiles = TileLayerHandler::Find();
  std::optional<Vec3> castle = MapObjectHooks::Ask(MapObjectHooks::MyCastlePosition);
  if (IsWork() || !tiles || !castle) return;
  int side = _scene->TileCountInAxis();
  Int2 home = _scene->GetTilePos(*castle);
  // Cells count along x first: with a side of 10, cell 23 is x 3, y 2. Cells without a tile are
  // left out.
  for (int cell : TileGridLoadOrder(side, side).GetNearOrderListByPoint(home.x, home.y))
    if (auto tile = tiles->AllTileContentDic().find(TileLayerHandler::KeyOf(cell % side, cell / side));
        tile != tiles->AllTileContentDic().end())
      order_.push_back(tile->second);
  Enable(true);
}

void LazyLoadBigSceneResSystem::OnEnable() {
  // Taken off first, so that enabling again doesn't subscribe twice.
  SlgGame::Facade::Game::QuiteGameClearData -= {this, &LazyLoadBigSceneResSystem::QuiteGameClearData};
  SlgGame::Facade::Game::QuiteGameClearData += {this, &LazyLoadBigSceneResSystem::QuiteGameClearData};
}

void LazyLoadBigSceneResSystem::Update() {
  constexpr int kMostWaitingInstances = 4;
  // This is also the way out when the order was cleared while the system was enabled.
  if (loadIndex >= order_.size()) return Enable(false);
  auto [bundles, assets, instances] = Resources::TheResources()->LoaderBusyInfo();
  if (bundles > 0 || assets > 0 || instances > kMostWaitingInstances) return;
  // A callback may clear the order, so its size is checked again before each tile.
  for (int i = 0; i < OneFrameLoadCount && loadIndex < order_.size(); ++i) {
    // A copy: who hears of it may unload the map.
    for (int64_t node : std::vector(order_[loadIndex++]->AllTerrainLowNodes())) {
      int64_t objId;
      int32_t layerId;
      NodeHelper::GetObjIdFromEntityHandle(node, objId, layerId);
      NodeHelper::SetForceVisible(node, true);
      NodeHelper::OnNodeVisible(layerId, objId);
    }
  }
}

void LazyLoadBigSceneResSystem::Dispose() {
  Enable(false);
  SlgGame::Facade::Game::QuiteGameClearData -= {this, &LazyLoadBigSceneResSystem::QuiteGameClearData};
  QuiteGameClearData();  // its tiles are gone
  SystemBase::Dispose();
}

}  // namespace Velkin::BigSceneFx
