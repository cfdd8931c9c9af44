#pragma once
// The base of all that moves over the map. The server gives it a route, and the clock says where on it it is. Times are
// the server's milliseconds.
#include <span>

#include "worldmap/objects/components/MapObjPositionComponent.h"
#include "worldmap/objects/components/MapObjSCDoActionComponent.h"
#include "worldmap/objects/components/moving/MapObjMarchStateComponent.h"
#include "worldmap/objects/components/moving/MapObjRoutePathComponent.h"
#include "worldmap/objects/components/moving/MapObjTargetComponent.h"
#include "worldmap/objects/components/troops/MapObjUnitInfoComponent.h"
#include "worldmap/objects/display/KindInfo.h"
#include "worldmap/objects/model/ContentFlags.h"
#include "worldmap/objects/model/MapObjBase.h"

namespace SlgGame {

class ClientObjBase;
namespace TableMain {
struct TableMarch_StatusNew;
}

class MapSingle : public MapObjBase {
 public:
  using StatusRow = const TableMain::TableMarch_StatusNew*;
  MapSingle();

  bool LoadData(const Message::MapObject& record) override;
  virtual bool LoadData(const Message::MarchBaseInfoMsg& info);
  bool LoadData(const Message::MarchRouteInfo& route, bool recalculateReachTime);
  bool LoadData(const Message::HMarchPathInfo& path);
  bool ForceReqDetail() const override { return IsMoving() && ReachTimeMS() != ReachTimeMs(); }
  void OnRefreshEvent(uint64_t& mask) override;
  void Clear() override;
  bool CanOpState() const override { return false; }
  bool IsECS() const override { return true; }
  std::string GetDebugString(bool isDetail) const override;

  // What the server tells it to do reaches its bus at once.
  virtual void DoAction(const Message::SCDoAction& action);
  void RefreshSCDoActionData();

  // Where it is, and how large.
  host::Vec3 Position() const override;
  virtual bool GetUpdatePosition(host::Vec3& position) const;  // the centre of its soldiers, where it shows any
  host::Vec3 GetViewPosition() const;                          // inside a building, the building's
  float GetViewVolume() const;
  const host::Vec3& SyncPosition() const { return _positionData->Position(); }
  const host::Vec3& EnterMapPos() const { return _positionData->BirthPosition(); }
  virtual host::Quat Rotation() const { return _positionData->Rotation(); }
  float Radius() const { return _radius; }
  virtual float ModelRadius() const { return _radius; }
  int32_t ModelWidth() const override { return size_; }
  int32_t ModelHeight() const override { return size_; }
  float WarFogExploreRadius() const;
  bool LogicVisible() const override;
  bool IsOutBuilding = false;  // it has just come out of one
  bool IsInBuilding = false;   // it is on its way into one

  // Its route.
  MapObjRoutePathComponent* RoutePath() const { return _routePathData; }
  const Velkin::BigSceneFx::MarchPath::Route& RoutePosList() const { return _routePathData->MarchPath.RoutePosList(); }
  bool CanUseRoutePos = false;
  bool IsRoutePos() const { return CanUseRoutePos && !RoutePosList().empty(); }
  int32_t CurRouteIndex() const { return _routePathData->MarchPath.CurRouteIndex; }
  float Speed() const { return _routePathData->Speed(); }
  int32_t MoveVersion() const { return _routePathData->MoveVersion(); }
  int64_t ReachTimeMS() const { return _routePathData->ReachTimeMS(); }          // as the server has it
  int64_t ReachTimeMs() const { return _routePathData->MarchPath.ReachTimeMs; }  // as the route has it
  int32_t ReachCountDownTime() const;                                            // seconds
  ServerPos BattlePosition() const { return _routePathData->BattlePosition; }
  const host::Vec3& LastRouteFinalPos() const { return lastRouteFinalPos_; }  // of the player's own
  bool NeedCheckRoutePathDataSynPos = false;                                  // at the next path: has its army strayed?
  bool RoutePathDataSynPos() const { return _routePathData->NeedSynPosition; }
  void RoutePathDataSynPos(bool need) { _routePathData->NeedSynPosition = need; }
  ClientObjBase* GetGotoNextStrongholdObj() const;

  // What it does. Masks are of MapObjConst's MSB_, march types its MOT_.
  int32_t MarchKind() const { return _marchKind; }
  Message::HMarchType HMarchType() const { return _hMarchType; }
  Message::HMarchState HMarchState() const { return _marchStateData->HMarchState(); }
  Message::HMarchState HLastMarchState() const { return _marchStateData->HLastMarchState(); }
  int64_t MarchState() const { return _marchStateData->MarchBitState(); }
  void MarchState(int64_t state) { _marchStateData->MarchBitState(state); }
  int64_t LastMarchState() const { return _marchStateData->LastMarchState(); }
  void LastMarchState(int64_t state) { _marchStateData->LastMarchState(state); }
  int32_t MarchType() const { return _targetData->MarchType(); }
  int32_t LastMarchType() const { return _targetData->LastMarchType; }
  void LastMarchType(int32_t type) { _targetData->LastMarchType = type; }
  int64_t SyncStateTime() const { return _marchStateData->SyncStateTime(); }
  virtual bool IsState(int64_t mask) const { return _marchStateData->IsState(mask); }
  virtual bool IsLastMarchState(int64_t mask) const { return _marchStateData->IsLastMarchState(mask); }
  virtual bool IsLastSyncState(int64_t mask) const { return _marchStateData->IsLastSyncState(mask); }
  bool IsStateAndMarchType(int64_t mask, int32_t marchType) const { return IsState(mask) && MarchType() == marchType; }
  bool IsStateAndMarchTypes(int64_t mask, std::optional<std::span<const int32_t>> marchTypes) const;
  virtual bool IsMoving() const { return _marchStateData->IsCurrentMovingState(); }
  virtual bool IsFighting() const { return IsState(MapObjConst::MSB_Fighting); }
  virtual bool IsGarrison() const { return IsState(MapObjConst::MSB_Garrison); }
  bool GoingStatusPause() const { return IsState(MapObjConst::MSB_TransportStay); }
  virtual bool IsInDeath() const { return MarchType() == MapObjConst::MOT_DEAD; }
  virtual bool IsInRelive() const { return Follows(MapObjConst::MOT_RELIVE, MapObjConst::MOT_DEAD); }
  virtual bool IsFromRelive() const { return Follows(MapObjConst::MOT_STAY, MapObjConst::MOT_RELIVE); }
  virtual bool IsDirectlyRelive() const { return Follows(MapObjConst::MOT_STAY, MapObjConst::MOT_DEAD); }
  // The row that puts it into words.
  StatusRow HMarchStateCfg();
  StatusRow LastHMarchStateCfg() const { return lastStatus_; }
  void SetHMarchStateCfg();

  // How far it has come.
  int64_t StartMillMS = 0, EndMillMS = 0, RallyTotalTime = 0, TotalTimeMS = 0;
  float CollectSpeed = 0;
  virtual float Progress() const;           // 0 to 1, or -1 where there is none; on the way, what is left of it
  virtual float ProgressReachTime() const;  // seconds

  // Where it goes.
  int64_t TargetObjectId() const { return _targetData->ObjId(); }
  int64_t LastTargetObjId() const { return _targetData->LastObjId; }
  int64_t TargetPlayerId() const { return _targetData->PlayerId; }
  int64_t TargetAllianceId() const { return _targetData->AllianceId(); }
  const std::string& TargetAllianceNick() const { return _targetData->AllianceNick(); }
  const std::string& TargetPlayerName() const { return _targetData->PlayerName(); }
  const std::string& TargetFullName() const { return _targetData->FullName(); }
  const std::string& TargetLangName() const { return _targetData->LangName(); }
  const std::string& TargetPlayerIcon() const { return _targetData->PlayerIcon; }
  const std::string& TargetPlayerFrameIcon() const { return _targetData->PlayerFrameIcon; }
  int32_t TargetTabId() const { return _targetData->TabId(); }
  int32_t LastTargetTabId() const { return _targetData->LastTabId; }
  const host::Vec3& TargetPos() const { return _targetData->Position(); }

  // What shows it.
  int32_t UnitId() const { return _unitInfoData->UnitId(); }
  const FightShared::Unit& UnitInfo() const { return _unitInfoData->UnitInfo(); }
  const std::vector<FightShared::Unit>& MechoUnitInfo() const { return _unitInfoData->MechaUnitList(); }
  virtual FightShared::Unit ChangeUnitInfoData() const { return nullptr; }

 protected:
  // Seen at the view levels 1 to 5. `clickType` is that of other players'.
  static constexpr KindInfo RouteKind(eMapObjType type, int32_t clickType, KindInfo::States states = {}) {
    return {.type = type,
            .contentFlag = ContentFlags::FocusLod,
            .clickType = clickType,
            .layer = 14,
            .node = {.moving = true, .viewLodMask = 62},
            .states = states};
  }
  // A node that follows the route; the content of the player's own is never released for being hidden. False where it has one.
  bool CreateRouteNode(const KindInfo& kind);
  // Two steps of the refresh; the first for an object that has a node.
  virtual void MoveNodeAlongRoute();
  virtual void ApplyLogicVisible();
  // For kinds that wait at their target: until EndMillMS.
  int32_t MillisLeft() const;
  float WaitProgress() const;
  // Whose it is, and where.
  void LoadOwner(const Message::MarchBaseInfoMsg& info);

  MapObjMarchStateComponent* const _marchStateData;
  MapObjPositionComponent* const _positionData;
  MapObjRoutePathComponent* const _routePathData;
  MapObjTargetComponent* const _targetData;
  MapObjUnitInfoComponent* const _unitInfoData;
  MapObjSCDoActionComponent* const _scDoActionData;
  float _radius = 1;
  int32_t _marchKind = 1;
  Message::HMarchType _hMarchType = Message::HMarchType::HM_BATTLE;

 private:
  bool Follows(int32_t type, int32_t lastType) const { return MarchType() == type && LastMarchType() == lastType; }
  ObjectDataBase* HostBuilding() const;

  int32_t size_ = 1;
  StatusRow status_ = nullptr, lastStatus_ = nullptr;
  host::Vec3 lastRouteFinalPos_{0};
};

}  // namespace SlgGame
