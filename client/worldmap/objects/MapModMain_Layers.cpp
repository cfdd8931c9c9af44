/*
 * Sets up the map's layers and passes events on to them. InitLayers looks up the ground layers by
 * name, then makes a tree under LayerDynamic with one branch for map objects and one for client
 * objects, and keeps pointers and ids in the module. Its last loop makes layers for the kinds in
 * MapKinds that still have none, under the first branch if they have an objClass and under the
 * second if not. The other methods find a layer by such an id, so they are of use only after
 * InitLayers has run.
 */
#include "engine/core/D.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/model/ContentFlags.h"
#include "worldmap/objects/model/ObjEvents.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/layers/LayerSystem.h"

namespace SlgGame {

using Velkin::BigSceneFx::CommonLayerHandler;
using Velkin::BigSceneFx::LayerSystem;
using VlkGame::D;

// The order of making gives the layers their ids.
void MapModMain::InitLayers() {
  auto& layers = LayerSystem::Inst();
  // A layer that was not found leaves a null pointer and the id -1, so a scene may lack some of
  // the ground layers. Kinds without an id to fill pass none.
  auto keep = [](Layer* made, Ref<Layer>& layer, int* id) {
    layer = made;
    if (id) *id = made ? made->ID : -1;
  };
  auto land = [&](const char* name, Ref<Layer>& layer, int* id = nullptr) { keep(layers.GetLayer(name), layer, id); };
  // The lambda below holds this by reference: each kind goes under whatever parent is set at the
  // time of its call. Moving a kind's line past the next assignment moves its layer to the other
  // branch.
  Layer* parent = nullptr;
  auto kind = [&](eMapObjType type, Ref<Layer>& layer, int* id = nullptr) {
    const auto make = MapKinds::Get(type).makeHandler;
    // A kind named here without a handler stops the setup at once, whereas the last loop just
    // passes over such kinds.
    if (!make) throw std::logic_error(Format("The kind {0} has no MAP_KIND or MAP_LAYER", int32_t(type)));
    keep(layers.CreateMapObjLayer(make(), parent, {type}), layer, id);
  };
  using Type = eMapObjType;

  LayerRoot = layers.Root();
  land("LayerStatic", LayerStatic);
  land("LayerTile", LayerTile, &LayerIDTile);
  land("LayerTerrain", LayerTerrain, &LayerIDTerrain);
  land("LayerLowTerrain", LayerLowTerrain, &LayerIDLowTerrain);
  land("LayerDecorations", LayerDecorations, &LayerIDDecorations);
  land("LayerBloodDecorations", LayerBloodDecorations, &LayerIDBloodDecorations);
  land("LayerLeagueDuelDecorations", LayerLeagueDuelDecorations, &LayerIDLeagueDuelDecorations);
  land("LayerDecorations_road", LayerDecorationsRoad, &LayerIDDecorationsRoad);

  // Has to exist before the two branches, which take it as their parent.
  keep(layers.CreateLayer("LayerDynamic"), LayerDynamic, &LayerIDDynamic);
  auto quiet = std::make_unique<CommonLayerHandler>();
  // Applies to LayerMapObject's own handler only; the client branch below gets one with the
  // default setting.
  quiet->PrintErrorWhenContentNotFound = false;
  keep(parent = layers.CreateLayer("LayerMapObject", std::move(quiet), LayerDynamic), LayerMapObject, &LayerIDMapObject);
  kind(Type::Castle, LayerMapCastle, &LayerIDMapCastle);
  kind(Type::ResMine, LayerMapResMine, &LayerIDMapResMine);
  kind(Type::Monster, LayerMapMonster, &LayerIDMonster);
  kind(Type::March, LayerMapCommonMarch, &LayerIDCommonMarch);
  kind(Type::MarchLine, LayerMapMarchLine, &LayerIDMarchLine);
  kind(Type::Army, LayerMapArmy, &LayerIDArmy);
  kind(Type::Assemble, LayerMapAssemble, &LayerIDAssemble);
  kind(Type::Reward, LayerMapReward, &LayerIDReward);
  kind(Type::AllianceFlag, LayerMapAllianceFlag, &LayerIDAllianceFlag);
  kind(Type::AllianceRes, LayerMapAllianceRes, &LayerIDAllianceRes);
  kind(Type::CityFlag, LayerCityFlag, &LayerIDCityFlag);
  kind(Type::AllianceFortress, LayerMapAllianceFortress, &LayerIDAllianceFortress);
  kind(Type::Bounty, LayerBounty);
  kind(Type::BattleArmy, LayerBattleArmy, &LayerIDBattleArmy);
  kind(Type::AllianceMapTrap, LayerMapAllianceMapTrap, &LayerIDAllianceTrap);
  kind(Type::MapModel_Monster, LayerMapModel_Monster);
  kind(Type::MapWormTower, LayerMapWormTower, &LayerIDMapWormTower);
  kind(Type::MapWormVortex, LayerMapWormVortex, &LayerIDMapWormVortex);
  kind(Type::LeagueDuelBuild, LayerLeagueDuelBuild, &LayerIDLeagueDuelBuild);
  kind(Type::LeagueDuelDrop, LayerLeagueDuelDrop, &LayerIDLeagueDuelDrop);

  parent = layers.CreateLayer("LayerClientObject", std::make_unique<CommonLayerHandler>(), LayerDynamic);
  keep(parent, LayerClientObject, &LayerIDClientObject);
  kind(Type::City, LayerCity, &LayerIDCity);
  kind(Type::MapAssistMark, LayerMapAssisitMark, &LayerIDMapPersonalMark);
  // The alliance's marks share the layer of the personal ones, so both ids are equal and whatever
  // is set or sent for one holds for the other.
  keep(LayerMapAssisitMark, LayerMapAllianceMark, &LayerIDMapAlncMark);
  // Needs the layer made just above, as it is looked up by id and an unknown one is passed over
  // without a word. Only the flag is set; no event goes out during the setup.
  DisableLayerLOD3UI(LayerIDMapPersonalMark, true, false);
  kind(Type::MapSpace, LayerMapSpace, &LayerIDMapSpace);
  kind(Type::CreateSeat, LayerCreateSeat, &LayerIDCreateSeat);
  kind(Type::AllianceMapRes, LayerMapAllianceMapRes, &LayerIDAllianceMapRes);
  kind(Type::MapModel, LayerMapModel);

  // Nobody asks for the other kinds' layers by name.
  for (const auto& [type, other] : MapKinds::All())
    if (other.makeHandler && !layers.GetLayer(type))
      layers.CreateMapObjLayer(other.makeHandler(), other.objClass ? LayerMapObject : LayerClientObject, {type});
}

// False also while there is no scene.
bool MapModMain::GetLayerVisible(int layerId) const { return BigScene && BigScene->GetLayerVisible(layerId); }

// Reaches only content that is showing, narrowed by the mask; NotifyAllContent is the one for the
// rest as well. An unknown id is logged and the event is dropped.
void MapModMain::NotifyShowingContent(IObjEventData& eventData, int layerId, uint32_t mask) {
  if (Layer* layer = LayerSystem::Inst().GetLayer(layerId)) layer->NotifyShowingContent(eventData, mask, true);
  else D::Error("MapModMain.NotifyShowingContent] not found layer:{0}", layerId);
}

void MapModMain::NotifyAllContent(IObjEventData& eventData, int layerId, uint32_t mask) {
  if (Layer* layer = LayerSystem::Inst().GetLayer(layerId)) layer->NotifyAllContent(eventData, mask, true);
  else D::Error("[MapModMain.NotifyAllContent] not found layer:{0}", layerId);
}

void MapModMain::DisableLayerLOD3UI(int layerId, bool disable, bool notify) {
  Layer* layer = LayerSystem::Inst().GetLayer(layerId);
  if (!layer) return;
  // Set before the event goes out, so that content which reads the flag on hearing it finds the
  // new value. The event itself is given none.
  layer->SharedData.DisableLOD3UI = disable;
  if (notify) NotifyLod3UIToggleEvent(layerId);
}

// The mask limits the event to content that carries FocusLOD3UIToggle.
void MapModMain::NotifyLod3UIToggleEvent(int layerID) {
  Lod3UIToggleEvent event;
  NotifyShowingContent(event, layerID, ContentFlags::FocusLOD3UIToggle);
}

void MapModMain::NotifyMapObjChangeSkin(int layerId, bool changeOrRevert, uint32_t mask) {
  // Lives on the stack, so a receiver must not keep a reference to it after the call.
  ChangeMapObjSkin event;
  event.refreshFlag = changeOrRevert;
  NotifyShowingContent(event, layerId, mask);
}

}  // namespace SlgGame
