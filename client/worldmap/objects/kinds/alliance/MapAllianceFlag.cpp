/*
 * Joins an alliance flag's data to its view. The constructor attaches the components that the base
 * fills and reads, while the two hooks pass on a loaded building or a boom effect to the content's
 * resource proxy. A flag may have no content at that moment, and then the hooks do nothing.
 */
#include "worldmap/objects/kinds/alliance/MapAllianceFlag.h"

#include "messages/game/map_objects.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/kinds/alliance/MapAllianceFlagContent.h"

namespace SlgGame {

MapAllianceFlag::MapAllianceFlag() : TerritoryBuilding(Kind) {
  _allianceInfoData = AddComponent<MapObjAllianceInfoComponent>();
  // The relation component takes the alliance info pointer, so that component has to be added
  // first.
  AddComponent(std::make_unique<MapObjRelationComponent>(this, _allianceInfoData));
  _buildingInfoComponent = AddComponent<MapObjAllianceBuildingInfoComponent>();
}

MapAllianceFlagContent* MapAllianceFlag::Content() const { return dynamic_cast<MapAllianceFlagContent*>(baseContent); }

bool MapAllianceFlag::IsBuilding() const {
  return AlncBuildState() == Message::BUILD_STATE_BUILD || AlncBuildState() == Message::BUILD_STATE_BUILD_SUSPEND;
}

void MapAllianceFlag::OnBuildingLoaded(const Message::MapObjectAllianceBuilding&) {
  if (MapAllianceFlagContent* content = Content()) content->ResProxy->RefreshFire();
}

void MapAllianceFlag::ShowBoomEffect(bool show) {
  if (MapAllianceFlagContent* content = Content()) content->ResProxy->ShowBeAttackedEffect(show);
}

}  // namespace SlgGame
