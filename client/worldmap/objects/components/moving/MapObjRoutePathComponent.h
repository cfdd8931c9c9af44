#pragma once
#include <span>

#include "protocol/worldmap/MessageBase.h"
#include "worldmap/objects/components/Conversions.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"
#include "worldmap/scene/paths/MarchPath.h"

namespace SlgGame {

namespace Message {
class DRoute;
class MarchPathPointMsg;
}  // namespace Message

// The route of a moving object: the server's points, each with the time at which it gets there. Set speed, sync time and
// index first, then the route. Times are server milliseconds, speeds world units a second.
class MapObjRoutePathComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;
  using Points = Message::List<Message::Vector2Msg*>;
  using Segments = Message::List<Message::DRoute*>;
  using TimedPoints = Message::List<Message::MarchPathPointMsg*>;

  Velkin::BigSceneFx::MarchPath MarchPath;
  bool NeedSynPosition = false;               // the army that is shown must jump to where the data says
  bool NeedCheckRoutePathDataSynPos = false;  // compare the two after the next route
  bool IsRtsPath = false;                     // the points are cells of the home grid
  host::Vec3 HomePosition{0};
  bool IsBattlePath = false;  // the points are offsets on a battle field, which lies turned
  ServerPos BattlePosition;
  float BattleScale = 0, BattleRotateAngle = 0;
  host::Vec3 BattleWorldPosition{0};
  host::Vec3 OnBattleField(ServerPos offset) const;
  host::Vec3 TurnedWithField(const host::Vec3& place) const {
    return BattleWorldPosition + AboutUp(BattleRotateAngle) * (place - BattleWorldPosition);
  }

  // From where `obj` is now. Segments, where there are any, take the place of the points and have speeds of their own.
  void SetRouteList(ObjectDataBase& obj, Points routePosList, Segments routeList, const host::Vec3& syncPos, int64_t state);
  // With the server's times, as every kind here asks for, or with those that follow from the speed, for the hot-update half.
  void SetRouteList(ObjectDataBase& obj, TimedPoints routeList, const host::Vec3& syncPos, int64_t state, bool isRecalcReachTime);
  // What those two build the route with.
  void UpdateRoutePosList(ObjectDataBase& obj, int64_t /*marchState*/, Points routeListMsg, Segments routeList,
                          int64_t& reachTimeMs, int64_t& totalTimeMs);
  void UpdateRoutePosList(ObjectDataBase& /*obj*/, int64_t /*marchState*/, bool reCalcReachTime, TimedPoints routeListMsg,
                          int64_t& reachTimeMs);
  void ClearRoutePosList() { MarchPath.RoutePosList().clear(); }
  const std::vector<ServerPos>& ServerRouteList() const { return serverRoute_; }

  // On the route, at this moment.
  host::Vec3 Position() { return MarchPath.CalculatePosition(!IsRtsPath); }

  int64_t RouteVersion() const { return routeVersion_; }
  void RouteVersion(int64_t version);  // the same version with another reach time is a new move, too
  bool IsRoutVersionDirty() const { return newMove_; }
  int32_t MoveVersion() const { return moveVersion_; }
  float Speed() const { return speed_; }
  void Speed(float speed) { Store(speed_, speed, Bit::RoutePathChanged); }
  int32_t SyncRouteIndex() const { return syncRouteIndex_; }
  void SyncRouteIndex(int32_t index) { syncRouteIndex_ = std::max(index, 0); }
  int64_t SyncPosTimeMS() const { return syncPosTimeMS_; }
  void SyncPosTimeMS(int64_t time);  // 0 is now
  int64_t TotalTimeMS() const { return totalTimeMS_; }
  void TotalTimeMS(int64_t time) { totalTimeMS_ = time; }
  int64_t ReachTimeMS() const { return serverReachTimeMS_; }
  void ReachTimeMS(int64_t time) { serverReachTimeMS_ = time; }

  static std::string GetRouteListDebugString(std::span<const ECS::Zarn::BPVector3> vlist);

  void Clear() override;
  void OnRefreshEvent(uint64_t& mask) override;

 private:
  host::Vec3 PlaceOf(ServerPos pos) const;
  int64_t StartTime(TimedPoints points) const;
  int64_t StandStill();
  void StartPath(int64_t reachTime);

  std::vector<ServerPos> serverRoute_;
  int64_t routeVersion_ = -1;
  int32_t moveVersion_ = 0, syncRouteIndex_ = 0;
  bool newMove_ = false;
  float speed_ = 0;
  host::Vec3 syncPos_{0};
  int64_t syncPosTimeMS_ = 0, totalTimeMS_ = 0, serverReachTimeMS_ = 0;
};

}  // namespace SlgGame
