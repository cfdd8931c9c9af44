/*
 * Fills an alliance fortress with data and passes its events on to the view. It works as the flag
 * does, but adds a component with the strength of its garrison, which is updated from the building
 * message before the content is told to refresh its fire.
 */
#include "worldmap/objects/kinds/alliance/MapAllianceFortress.h"

#include "messages/game/map_objects.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/kinds/alliance/MapAllianceFortressContent.h"

namespace SlgGame {

MapAllianceFortress::MapAllianceFortress() : TerritoryBuilding(Kind) {
  _allianceInfoData = AddComponent<MapObjAllianceInfoComponent>();
  _durabilityNpc = AddComponent<MapObjDurabilityNpcComponent>();
  AddComponent(std::make_unique<MapObjRelationComponent>(this, _allianceInfoData));
  _buildingInfoComponent = AddComponent<MapObjAllianceBuildingInfoComponent>();
}

MapAllianceFortressContent* MapAllianceFortress::Content() const { return dynamic_cast<MapAllianceFortressContent*>(baseContent); }
bool MapAllianceFortress::IsBuilding() const {
  // Unlike the flag, the answer takes the expiry time into account as well as the build state.
  return AllianceTerritoryMod::Inst().IsBuildingState(AlncBuildState(), ExpiredTime(), true);
}

void MapAllianceFortress::LoadDurabilityNpcData(const Message::Garrison& garrison) {
  // A number missing from the message keeps its former value instead of falling to 0.
  if (garrison.HasAliveNum()) _durabilityNpc->AliveNum = garrison.AliveNum();
  if (garrison.HasTotalNum()) _durabilityNpc->TotalNum = garrison.TotalNum();
}

void MapAllianceFortress::OnBuildingLoaded(const Message::MapObjectAllianceBuilding& building) {
  // Just the first garrison in the list is read; an empty list leaves the counts unchanged.
  if (!building.HpGarrisonList().empty()) LoadDurabilityNpcData(*building.HpGarrisonList()[0]);
  if (MapAllianceFortressContent* content = Content()) content->ResProxy->RefreshFire();
}

void MapAllianceFortress::ShowBoomEffect(bool show) {
  if (MapAllianceFortressContent* content = Content()) content->ResProxy->ShowBeAttackedEffect(show);
}

}  // namespace SlgGame
