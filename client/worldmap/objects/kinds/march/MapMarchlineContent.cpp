/*
 * Draws a march line in the colour of its relation to the player, or releases it where the view is
 * too far away or the path is empty.
 */
#include "worldmap/objects/kinds/march/MapMarchlineContent.h"

#include "facade/March.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"

namespace SlgGame {

MapMarchlineContent::MapMarchlineContent() {
  ResProxy = MakeResProxy<MapMarchlineContentResProxy>(this);
  ViewFSM = MakeFSM<MapMarchlineViewFSM>(this);
  ViewFSM->RegisterState(EObjectViewStateType::Model, std::make_shared<MapMarchlineViewState_Model>());
}

void MapMarchlineContentResProxy::RefreshLine(MapSingle* obj) {
  if (!Obj()) return;
  if (MapModMain::Inst().ViewLod > 3) return ReleaseLine();  // whatever has changed meanwhile
  if (!Facade::MapSetting::ShowMarchLine) return;
  // The relation picks the line's look below, so it has to be up to date before DrawLine.
  Obj()->GetRelationInfo()->RefreshRelation();
  if (Obj()->MarchLinePath().empty()) ReleaseLine();
  else DrawLine(*Obj(), LineOf(Obj()->RelationType()), &Obj()->MarchLinePath());
}

}  // namespace SlgGame
