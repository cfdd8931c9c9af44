/*
 * Gives a placed object its position and model row, and leaves the making and removal of its node
 * to its kind.
 */
#include "worldmap/objects/kinds/building/MapBuild.h"

#include "messages/game/map_objects.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/components/MapObjPositionComponent.h"

namespace SlgGame {

MapBuild::MapBuild(const KindInfo& kind)
    : _positionData(AddComponent<MapObjPositionComponent>()),
      _modelInfoData(AddComponent<MapObjModelInfoComponent>()),
      kind_(kind) {}

host::Vec3 MapBuild::Position() const { return _positionData->Position(); }
int32_t MapBuild::ModelWidth() const { return _modelInfoData->ModelWidth; }
int32_t MapBuild::ModelHeight() const { return _modelInfoData->ModelHeight; }
const TableMain::TableModel_Map* MapBuild::ModelMapCfg() const { return _modelInfoData->ModelCfg; }
// The cast comes before the division, so a width of 3 gives 1.5 and not 1.
float MapBuild::HalfModelWidth() const { return ModelMapCfg() ? float(ModelWidth()) / 2 : 2; }

void MapBuild::TakeModel(const TableMain::TableModel_Map* row) {
  // The node goes before the new row is stored, so the kind still sees the old row while it
  // removes it. A null row is stored too, but leaves the node standing.
  if (node && row && row != ModelMapCfg()) RemoveNode(false);
  _modelInfoData->SetModel(row);
}

bool MapBuild::LoadData(const Message::MapObject& msg) {
  MapObjBase::LoadData(msg);
  if (msg.ObjHeader() && msg.ObjHeader()->Pos()) _positionData->SetPos(*msg.ObjHeader()->Pos());
  return true;
}

void MapBuild::CreateNode() { kind_.CreateNode(*this); }

void MapBuild::RemoveNode(bool destroyed) {
  // The base removal follows only if the kind answers true.
  if (kind_.RemoveNode(*this)) MapObjBase::RemoveNode(destroyed);
}

}  // namespace SlgGame
