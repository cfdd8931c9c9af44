/*
 * Fills a landmark from its Model_Map row and sets up the content that shows it. InitData prepares
 * the data object, while MapModelContent builds the resource proxy and a view state machine with
 * Model as its one registered state.
 */
#include "worldmap/objects/cities/models/MapModel.h"

#include "config/tables/TableModel_Map.h"
#include "engine/core/D.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/constants/ResDef.h"
#include "worldmap/objects/display/layers/ClientObjectLayerHandler.h"

namespace SlgGame {

using VlkGame::D;

MAP_LAYER(MapModel, ClientObjectLayerHandler<MapModel, MapModelContent>);

MapModel::MapModel() : _modelInfoComponent(AddComponent<MapObjModelInfoComponent>()) {}

bool MapModel::InitData(int64_t objId, int32_t modelID, std::span<const float> position, std::span<const float> rotation) {
  id = objId;
  SetPosition(position);
  SetRotation(rotation);
  _modelMapCfg = TableMain::TableModel_Map::Get(modelID, false);
  // Runs before the null check, so the component is given null when the row is missing. By then
  // id, position and rotation are set too, even though InitData returns false.
  _modelInfoComponent->SetModel(_modelMapCfg);
  _modelInfoComponent->Rotation = _rotation;
  if (!_modelMapCfg) return D::Error("[MapModel.InitData] not found TableModel_Map, id={0}", modelID), false;
  // A bound radius of 0.5 gives a radius of 10.
  _radius = host::Vec2(BoundRadius() * 20);
  return true;
}

void MapModelContentResProxy::OnModelLoaded(int32_t handle) { Model = LoadedModel(handle); }

MapModelContent::MapModelContent() {
  ResProxy = MakeResProxy<MapModelContentResProxy>(this);
  ViewFSM = MakeFSM<MapModelViewFSM>(this);
  ViewFSM->RegisterState(EObjectViewStateType::Model, std::make_shared<MapModelViewState_Model>());
}

host::Color MapModelContent::RelationColor() const { return ResDef::OwnColor; }

}  // namespace SlgGame
