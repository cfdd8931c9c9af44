#include "worldmap/objects/MapModMain.h"

#include "facade/BigScene.h"
#include "worldmap/objects/MapCastle.h"
#include "worldmap/objects/MapMainFix.h"
#include "worldmap/objects/MapObjMgrMod.h"
#include "worldmap/objects/PlayerBaseDataMain.h"
#include "worldmap/scene/MapObjectHooks.h"
#include "worldmap/scene/layers/LayerSystem.h"

namespace SlgGame {

using Hooks = Velkin::BigSceneFx::MapObjectHooks;

MapModMain& MapModMain::Inst() {
  static auto* inst = new MapModMain;
  return *inst;
}

void MapModMain::Start() {
  Hooks::InitLayers = {this, &MapModMain::InitLayers};
  Hooks::MapLod = [] { return Inst().MapLod; };
  Hooks::LastCompleteSerialNumInLod2 = [] { return MapObjMgrMod::Inst().LastCompleteSerialNumInLod2; };
  Hooks::MapConfID = [] { return PlayerBaseDataMain::Inst().MapConfID; };
  Hooks::OnSceneContentResLoad = [] { return MapMainFix::OnSceneContentResLoad; };
  Hooks::MyCastlePosition = [] {
    const MapCastle* castle = PlayerBaseDataMain::Inst().MyCastle;
    return castle ? std::optional(castle->Position) : std::nullopt;
  };
}

void MapModMain::Dispose() { Hooks::Clear(); }

void MapModMain::OnLodChanged(int lod) {
  MapLod = lod;
  if (!LayerDynamic) return;  // no map is loaded
  Event_OnLodChanged(lod);
  Velkin::BigSceneFx::Facade::Common::OnMapLodChangd(lod);
}

void MapModMain::InitLayers() {
  auto& layers = Velkin::BigSceneFx::LayerSystem::Inst();
  auto handler = std::make_unique<Velkin::BigSceneFx::CommonLayerHandler>();
  handler->PrintErrorWhenContentNotFound = false;
  LayerDynamic = layers.CreateLayer("LayerDynamic");
  LayerMapObject = layers.CreateLayer("LayerMapObject", std::move(handler), LayerDynamic);
  LayerIDDynamic = LayerDynamic->ID;
  LayerIDMapObject = LayerMapObject->ID;
}

}  // namespace SlgGame
