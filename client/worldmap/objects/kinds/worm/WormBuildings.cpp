/*
 * Registers the two worm buildings with their layer handlers and fills them from server messages.
 * Both loads run in the same order: the common building part, the alliance, the optional fields,
 * and last the model, which is looked up by the activity id just stored.
 */
#include "worldmap/objects/kinds/worm/WormBuildings.h"

#include "config/tables/TableWorm_Para.h"
#include "messages/game/map_objects.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"

namespace SlgGame {

using TableMain::TableWorm_Para;

MAP_KIND(MapWormTower, MapWormTower, MapObjectLayerHandler<MapWormTower, MapWormTowerContent>);
MAP_KIND(MapWormVortex, MapWormVortex, MapObjectLayerHandler<MapWormVortex, MapWormVortexContent>);

bool MapWormTower::LoadData(const Message::MapObject& msg) {
  FlaggedBuild::LoadData(msg);
  const Message::MapObjectWormTower* tower = msg.WormTower();
  // The comma expression logs and then yields false. The common part has been loaded by then.
  if (!tower) return VlkGame::D::Error("MapWormTower WormTower Data Error!"), false;
  LoadAlliance(*tower);
  if (tower->HasActId()) _infoData->ActID(tower->ActId());
  if (tower->HasNextMarchSec()) _infoData->NextMarchSec(tower->NextMarchSec());
  // Reads the id back from the component, so a message without one still finds the row of the id
  // stored earlier. Without a row the model stays as it was.
  if (const auto* activity = TableWorm_Para::Get(ActID())) _modelInfoData->SetModel(activity->TowerModel);
  return true;
}

bool MapWormVortex::LoadData(const Message::MapObject& msg) {
  FlaggedBuild::LoadData(msg);
  const Message::MapObjectWormVortex* vortex = msg.WormVortex();
  if (!vortex) return VlkGame::D::Error("MapWormVortex WormTower Data Error!"), false;
  LoadAlliance(*vortex);
  if (vortex->HasActId()) _infoData->ActID(vortex->ActId());
  if (vortex->HasVortexEndTick()) _infoData->VortexEndTick(vortex->VortexEndTick());
  if (const auto* activity = TableWorm_Para::Get(ActID())) _modelInfoData->SetModel(activity->P2RedayModel);
  return true;
}

}  // namespace SlgGame
