#pragma once
#include "worldmap/scene/Const.h"
#include "worldmap/scene/paths/BPVector3.h"

namespace Velkin::BigSceneFx {

// The route of one march. Nothing moves along it: the server's clock says where the march must be.
class MarchPath {
 public:
  using Route = std::vector<ECS::Zarn::BPVector3>;

  bool IsStay = false;
  Vec3 SyncPos{0};  // where it was when the server last told; the first leg comes from there
  int64_t SyncPosTimeMS = 0, ReachTimeMs = 0, TotalTimeMs = 0;
  int CurRouteIndex = 0;  // the point that it was heading for when last asked
  float Speed = 0;        // towards points that have none of their own

  Route& RoutePosList() { return _routePostList; }
  const Route& RoutePosList() const { return _routePostList; }
  // The route and its two times; the rest stays.
  void Clear() {
    _routePostList.clear();
    SyncPosTimeMS = ReachTimeMs = 0;
  }

  // With `calcHeight` on the ground, unless it is on a curve.
  Vec3 CalculatePosition(bool calcHeight);
  // Clears `calcHeight` where the position has a height of its own.
  static Vec3 CalculatePosition(std::span<const ECS::Zarn::BPVector3> route, int& routeIndex, const Vec3& syncPos, bool& calcHeight,
                                float defaultSpeed);

 private:
  Route _routePostList;
};

}  // namespace Velkin::BigSceneFx
