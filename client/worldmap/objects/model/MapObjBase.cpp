/*
 * Takes over what the server says of a map object and passes part of it to the scene node.
 * LoadData stores the version, a new version lets RefreshData through, and OnRefreshEventComplete
 * then retags the node.
 */
#include "worldmap/objects/model/MapObjBase.h"

#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "worldmap/objects/constants/NodeTag.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {

using Velkin::BigSceneFx::NodeHelper;

void MapObjBase::DataSerialNum(int32_t serialNum) {
  if (std::exchange(_serialNum, serialNum) != serialNum && node) NodeHelper::SetDataSerialNum(node, serialNum);
}

void MapObjBase::Clear() {
  ObjectDataBase::Clear();
  DataSerialNum(0);
  InstanceId = 0;
  AscriptionServerID = 0;
  // The base has just set version to 0; -1 differs from it, so the first RefreshData of the next
  // use gets through unforced.
  ControlQueueIndex = _lastRefreshDataVersion = -1;
  EnableRefreshData = true;
}

void MapObjBase::OnRefreshEventComplete(uint64_t mask) {
  if (node && mask & DataRefreshedBitFlag::RelationChanged && ObjType() != eMapObjType::MarchLine && GetRelationInfo())
    NodeHelper::SetTag(node, NodeTag::GetTag(MapObjBase::RelationType()));
}

bool MapObjBase::LoadData(const Message::MapObject& record) {
  const auto* header = record.ObjHeader();
  if (!header) return true;
  if (header->HasSimpleMapObj()) version = header->SimpleMapObj()->Version();
  if (header->HasServerId()) AscriptionServerID = header->ServerId();
  return true;
}

}  // namespace SlgGame
