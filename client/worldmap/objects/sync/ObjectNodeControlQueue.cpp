/*
 * Touch lists an object and queues its slot if it has no node; Update then creates nodes from the
 * back of that queue, up to the frame's limit. Once per completed level 2 view, Update also drops
 * objects that have gone unnamed too long. An object's ControlQueueIndex is its slot, with -1 for
 * unlisted, and must change together with the list.
 */
#include "worldmap/objects/sync/ObjectNodeControlQueue.h"

#include "facade/BigScene.h"
#include "worldmap/objects/model/MapObjBase.h"

namespace SlgGame {

void ObjectNodeControlQueue::CompleteRecvingSerial(int32_t serial) {
  if (serial == _recvingSerial) {
    _completeSerial = serial;
    _completeLod = _recvingLod;
  }
}

void ObjectNodeControlQueue::Touch(MapObjBase* obj, int32_t serial, bool) {
  if (serial < 1) return VlkGame::D::Error("[ObjectNodeControlQueue.Touch] serialNum = {0} 非法！", serial);
  // The number only rises, so a late touch from an older view cannot make an object look stale.
  if (serial > obj->DataSerialNum()) obj->DataSerialNum(serial);
  if (obj->ControlQueueIndex < 0) obj->ControlQueueIndex = _allObjectList.Add(obj);
  if (!obj->node) _waitingCreateQueue.push_back(obj->ControlQueueIndex);
}

void ObjectNodeControlQueue::OnRemove(MapObjBase* obj) {
  if (obj->ControlQueueIndex >= 0) _allObjectList.Remove(std::exchange(obj->ControlQueueIndex, -1));
}

void ObjectNodeControlQueue::Update(bool) {
  CreateNodes();
  if (_handleRemovedSerial == _recvingSerial || _recvingSerial != _completeSerial || _recvingLod != 2 || _completeLod != 2) return;
  const auto& mapLod = Velkin::BigSceneFx::Facade::Common::CurrentMapLod;
  if (mapLod && mapLod() == 2) DropStale();
}

void ObjectNodeControlQueue::CreateNodes() {
  for (int made = 0; made < MAX_CREATE_NODE_COUNT_PER_FRAME && !_waitingCreateQueue.empty();) {
    MapObjBase* obj = _allObjectList[_waitingCreateQueue.back()];
    _waitingCreateQueue.pop_back();
    // The slot may have been emptied or served since it was queued. Such entries are discarded
    // without using up the frame's allowance.
    if (!obj || obj->node || obj->DataSerialNum() < _completeSerial || !obj->LogicVisible()) continue;
    obj->CreateNode();
    ++made;
  }
}

void ObjectNodeControlQueue::DropStale() {
  constexpr int kLongestAbsence = 3;
  _handleRemovedSerial = _recvingSerial;
  for (int slot = _allObjectList.Count(); slot-- > 0;) {
    MapObjBase* obj = _allObjectList[slot];
    // With view 10 complete, an object last named in 7 stays and one from 6 goes.
    if (!obj || _completeSerial - obj->DataSerialNum() <= kLongestAbsence) continue;
    obj->RemoveNode(false);
    OnRemove(obj);
  }
}

void ObjectNodeControlQueue::Clear() {
  Clear([](MapObjBase*) { return true; });
}

void ObjectNodeControlQueue::Clear(const Func<bool, MapObjBase*>& canRemove) {
  for (int slot = 0; slot < _allObjectList.Count(); ++slot) {
    MapObjBase* obj = _allObjectList[slot];
    if (!obj || !canRemove(obj)) continue;
    obj->RemoveNode(true);
    OnRemove(obj);
  }
  _waitingCreateQueue.clear();
}

}  // namespace SlgGame
