#pragma once
#include "worldmap/objects/model/ObjectDataBase.h"

namespace SlgGame {

class MapObjModelInfoComponent;

// An object that the client makes itself. The manager of its kind owns it.
class ClientObjBase : public ObjectDataBase {
 public:
  int32_t IndexInMgr = -1;
  bool CullingVisible = false;

  virtual host::Vec2 Radius() const { return {0, 0}; }  // for culling
  // To the middle of a tile for an odd footprint, to the nearest corner for an even one.
  static void CorrectPosition(host::Vec3& pos, const MapObjModelInfoComponent* modelInfoComponent);
};

// One whose details the server tells while it is in view.
class ClientObjBaseReqSever : public ClientObjBase {
 public:
  int32_t ReqRefreshTime = 0;
  int32_t ReqServerDataIndex = -1, WaitServerDataIndex = -1;  // in its manager's lists
  float WaitServerDataTime = 0;
};

}  // namespace SlgGame
