/*
 * Holds the client's picture of one march: whose it is, where it goes, what army it carries and
 * which fight it is in. The data sits in components reached through fixed pointers, so many
 * getters only pass a question on to one of them. A server message enters through LoadData, and
 * private loaders take parts of it. The content and its view states read the result. Selection and
 * the staged fight are plain public flags that the view and MapCommonMarchFightLogic write
 * directly, so a change to their meaning has to be followed there too.
 */
#pragma once
#include "army/data/ArmyEnums.h"
#include "worldmap/objects/components/moving/MapBountyComponent.h"
#include "worldmap/objects/components/moving/MapEscortComponent.h"
#include "worldmap/objects/components/moving/MapMarchBasicesComponent.h"
#include "worldmap/objects/components/moving/MapRallyComponent.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/components/troops/MapObjArmySoldierComponent.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/moving/MapSingle.h"

namespace SlgGame {

class MapCommonMarchContent;
class MapMineComponent;
namespace Message {
class MapObjectHead;
enum SyncMapObjReasonType : int32_t;
}  // namespace Message

// A hero's march, whoever's it is and whatever for: rows of soldiers where it goes to fight, else one vehicle.
class MapCommonMarch : public MapSingle {
 public:
  using enum EObjectViewStateType;
  // Both view states named here need a state object, which the constructor of
  // MapCommonMarchContent registers.
  static constexpr KindInfo Kind = RouteKind(eMapObjType::March, MapConst::ClickType_OtherScout, {Model, Model, Icon, Icon});

  MapCommonMarch();
  MapCommonMarchContent* Content() const;

  eMapObjType ObjType() const override { return Kind.type; }
  using MapSingle::LoadData;
  // The using line above keeps other LoadData overloads of the base callable, which this override
  // would otherwise hide.
  bool LoadData(const Message::MapObject& msg) override;
  void OnRefreshEvent(uint64_t& mask) override;
  void CreateNode() override;
  void RemoveNode(bool destroyed) override;
  void Clear() override;
  std::string GetDebugString(bool isDetail) const override;

  bool InViewPort = false;  // it is the player's own, and shows its model
  // Set by the model state's OnSelect. It is cleared when that state is left or a refresh finds
  // the march no longer moving.
  bool IsSelect = false;
  const std::string& PlayerName() const { return _playerInfoData->PlayerName(); }
  const std::string& PlayerIconId() const { return _playerInfoData->PlayerIconId(); }
  const std::string& PlayerIconFrameId() const { return _playerInfoData->PlayerIconFrameId(); }
  // May change while a fight is on, so the fight logic keeps its own copy of the target it began
  // with.
  int64_t TargetId() const { return TargetObjectId(); }
  bool IsInRetreatState() const { return _marchStateData->IsInRetreatState(); }
  // An id is kept and not a pointer: the line object is looked up at each use, and users test the
  // result for null.
  int64_t MarchLineObjId() const { return _marchBasicesData->MarchLineObjId; }
  void MarchLineObjId(int64_t lineId) { _marchBasicesData->MarchLineObjId = lineId; }
  // Chooses how a fight shows. When true, the fight logic plays an entry effect; when false, it
  // stages the fight by itself.
  bool UnfoldBattle() const { return _marchBasicesData->UnfoldBattle(); }
  void UnfoldBattle(bool unfold) { _marchBasicesData->UnfoldBattle(unfold); }

  int32_t RemainTime() const { return MillisLeft(); }
  // While the march waits at its target there is no way to measure, so this and the getter below
  // switch to the wait together.
  float Progress() const override { return WaitsAtTarget() ? WaitProgress() : MapSingle::Progress(); }
  // The wait is counted in milliseconds and the factor turns it into seconds: 2500 left gives 2.5.
  float ProgressReachTime() const override {
    return WaitsAtTarget() ? float(RemainTime()) * 0.001f : MapSingle::ProgressReachTime();
  }

  ::ECS::Zarn::EArmy GetArmyType() const;
  const std::vector<SoldierCount>& ArmyList() const { return _armySoldierData->ArmyList(); }
  // If this is empty, the staged fight opens with a plain skill instead of a march skill.
  const std::vector<::ECS::Zarn::UnitInfoEx>& unitInfos() const { return _armySoldierData->UnitInfos(); }
  // Its size steers the staged fight: with none the march casts at once, one or two are dropped
  // first, and with more the fight only waits out its time.
  const std::vector<MechaInfo>& MarchMechaList() const { return _armySoldierData->HMarchMechaList; }
  const std::vector<GiantInfo>& MarchGiantList() const { return _armySoldierData->HMarchGiantList; }
  host::Color SoldierColor() const;  // by whose they are
  bool HaveCannon() const { return _armySoldierData->HaveCannon(); }
  int32_t CurArmyCnt() const { return _armySoldierData->CurArmyCnt; }
  bool IsBossInvadeMarch() const { return _armySoldierData->IsBossInvadeMarch; }
  void IsBossInvadeMarch(bool invades) { _armySoldierData->IsBossInvadeMarch = invades; }
  int64_t MarchMonsterDepolyID = 0;  // of invaders

  MapMineComponent* MapMineInfo() const { return _mapMineInfo; }
  MapEscortComponent* EscortData() const { return _escort; }
  void PlayScortArriveAnimation();

  int64_t RallyCastleObjId() const { return _mapRallyInfo->RallyCastleObjId; }
  const std::vector<int64_t>& RallyMemberObjIds() const { return _mapRallyInfo->RallyMemberIDs; }
  bool IsMyInitateRally() const { return _mapRallyInfo->IsMyInitateRally(); }
  int64_t RallyAimTargetID() const { return _mapRallyInfo->RallyAimTargetID; }
  const host::Vec3& RallyAimTargetPos() const { return _mapRallyInfo->RallyAimTargetPos; }
  bool FirstClick() const { return _mapRallyInfo->FirstClick; }
  void FirstClick(bool first) { _mapRallyInfo->FirstClick = first; }
  // While this holds, the fight logic ignores a new route home. The rally's own march releases its
  // members when it leaves the fight.
  bool WaitsForRallyFight() const;    // to set off for home from a rally whose staged fight is on
  // Must run again once the wait is over, or the member would stay hidden; ClearRallyInfo does so
  // before it moves him.
  void ApplyLogicVisible() override;  // until then he stays hidden

  int32_t BountySubType() const { return _bountyInfo->SubType(); }
  int32_t BountyConfigType() const { return _bountyInfo->ConfigType(); }
  int32_t BountyProStartTime() const { return _bountyInfo->ProStartTime(); }
  int32_t BountyProEndTime() const { return _bountyInfo->ProEndTime(); }

  // A fight that the client stages by itself. One that the server has removed meanwhile is dead, and goes at its end.
  bool InFakeBattle = false, InFakeBattleDead = false;
  Message::SyncMapObjReasonType InFakeBattleDeadType{};
  // The fight logic passes -1 for a rally that died during its fight, after it has cleared
  // InFakeBattle.
  void SetFakeBattleDeadInfo(float time, Message::SyncMapObjReasonType deadType);  // seconds; below 0 at once
  void RemoveMapObject();

 protected:
  void MoveNodeAlongRoute() override;

 private:
  bool WaitsAtTarget() const;
  MapCommonMarch* JoinedRally() const;
  void LoadRoute(const Message::HMarchPathInfo& path, const Message::MapObjectHead* head);
  void LoadEquipment(const Message::MapObjectHMarch& march);
  void LoadPurpose(const Message::MapObjectHMarch& march);
  void LoadRally(const Message::DHMarchJoinRallyInfo& rally);
  bool LoadSoldiers(const Message::MapObjectHMarch& march);
  void FollowRally();

  // These pointers are const and so can only be set in the constructor's initialiser list. The
  // getters above follow them without a null test.
  MapObjPlayerInfoComponent* const _playerInfoData;
  MapObjRelationComponent* const _relationData;
  MapMarchBasicesComponent* const _marchBasicesData;
  MapMineComponent* const _mapMineInfo;
  MapObjArmySoldierComponent* const _armySoldierData;
  MapRallyComponent* const _mapRallyInfo;
  MapBountyComponent* const _bountyInfo;
  MapEscortComponent* const _escort;
  std::vector<SoldierCount> tempArmyInfos;
};

}  // namespace SlgGame
