#pragma once
#include <cstdint>
#include <vector>

#include "host/base/Action.h"
#include "worldmap/scene/pools/IndexedList.h"

namespace SlgGame {

class MapObjBase;

// Gives the server's objects their nodes, a few in each frame and the one touched last first, and at map level 2 takes
// them from those that the last four views have not named.
class ObjectNodeControlQueue {
 public:
  static constexpr int MAX_CREATE_NODE_COUNT_PER_FRAME = 32;
  static constexpr float DELAY_REMOVE_NODE_TIME = 0.3f;

  bool EnableSerialProcess = true;  // for its users

  void StartRecvingSerial(int32_t serial, int32_t lod) {
    _recvingSerial = serial;
    _recvingLod = lod;
  }
  // Only the newest counts.
  void CompleteRecvingSerial(int32_t serial);
  // The view of that number holds the object.
  void Touch(MapObjBase* obj, int32_t serial, bool /*forceCreateNode*/ = false);
  // Its node is the caller's business.
  void OnRemove(MapObjBase* obj);
  void Update(bool /*forceCulling*/ = false);
  // These take the nodes away too.
  void Clear();
  void Clear(const Func<bool, MapObjBase*>& canRemove);

 private:
  void CreateNodes();
  void DropStale();

  int32_t _completeSerial = 0, _completeLod = 0, _recvingSerial = 0, _recvingLod = 0, _handleRemovedSerial = 0;
  Velkin::BigSceneFx::IndexedList<MapObjBase*> _allObjectList{1024};
  std::vector<int32_t> _waitingCreateQueue;  // slots, some more than once
};

}  // namespace SlgGame
