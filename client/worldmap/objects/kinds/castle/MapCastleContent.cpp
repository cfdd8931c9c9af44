/*
 * Joins the castle's content to the parts that draw it: the content makes its resource proxy and
 * its view state machine, which passes each new position on to the proxy.
 */
#include "worldmap/objects/kinds/castle/MapCastleContent.h"

#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/constants/ResDef.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"
#include "worldmap/objects/home/CollapsibleModel.h"
#include "worldmap/objects/hooks/HotfixMods.h"
#include "worldmap/objects/kinds/castle/MapCastleViewState_Model.h"

namespace SlgGame {

MAP_KIND(Castle, MapCastle, MapObjectLayerHandler<MapCastle, MapCastleContent>);

MapCastleContent::MapCastleContent() {
  // The proxy comes first, since the view state machine reaches the castle's resources through it.
  ResProxy = MakeResProxy<MapCastleContentResProxy>(this);
  ViewFSM = MakeFSM<MapCastleViewFSM>(this);
}

host::Color MapCastleContent::RelationColor() const { return IsMyCastle() ? ResDef::OwnColor : ResDef::EnemyColor; }

IHomeBuildingModel* MapCastleContent::FindHomeBuilding(int64_t objId) const {
  return CastleHomeSwitchMod::Inst().FindHomeBuilding(objId, IsMyCastle());
}

IHomeBuildingModel* MapCastleContent::FindHomeBuilding(const host::GameObject* go) const {
  const Collapsiable::CollapsibleModel* model = ResProxy->FindModel(go);
  // The clicked object is first traced to a model of the home, whose ObjId then names the
  // building; an object outside the home gives null.
  return model ? FindHomeBuilding(model->ObjId) : nullptr;
}

MapCastleViewFSM::MapCastleViewFSM(MapCastleContent* owner) : ObjectViewFSM(owner) {
  RegisterState(EObjectViewStateType::Model, std::make_shared<MapCastleViewState_Model>());
}

void MapCastleViewFSM::OnContentShowOrRefresh(bool isRefresh, uint64_t dataDirtyMask) {
  // The castle is moved before the states see the refresh, so they work with it at its new place.
  if (dataDirtyMask & DataRefreshedBitFlag::PositionChanged) Owner->ResProxy->SyncPositoin(Owner->OBJ->Position());
  ObjectViewFSM::OnContentShowOrRefresh(isRefresh, dataDirtyMask);
}

}  // namespace SlgGame
