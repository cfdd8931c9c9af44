/*
 * Converts the position of a gathering march to client space only when its coordinates change.
 */
#include "worldmap/objects/components/moving/MapObjCollectionComponent.h"

#include "messages/game/basics.h"
#include "worldmap/objects/MapUtils.h"

namespace SlgGame {

void MapObjCollectionComponent::SetPos(const Message::Vector2Msg& msgPos) {
  if (msgPos.X() == _lastPosX && msgPos.Y() == _lastPosY) return;
  _lastPosX = msgPos.X();
  _lastPosY = msgPos.Y();
  _position = MapUtils::MsgMapPosToClientPosV3(_lastPosX, _lastPosY);
}

void MapObjCollectionComponent::Clear() {
  _totalLoad = _takeLoad = _syncTime = CurCollect = LeftCollect = MineResTabId = 0;
  Speed = 0;
  TakeLoadTimer = 0;
  _dirty = 0;
  // With -1 here the next SetPos converts even the coordinates held before; _position keeps its
  // old value until then.
  _lastPosX = _lastPosY = -1;
}

}  // namespace SlgGame
