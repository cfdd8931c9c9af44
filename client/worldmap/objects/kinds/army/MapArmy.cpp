/*
 * Turns server records into the state of a player's army on the map and works out its gathering
 * between those records. The LoadData overloads unpack a map object from the outside in, passing
 * each part to the component that holds it and leaving absent fields as they were. OnRefreshEvent
 * then collects the components' changes into one mask and announces it. The gathering methods
 * store no running total: they extrapolate from the last CurCollect, Speed and SyncTime with the
 * server clock, so their answers change between calls.
 */
#include "worldmap/objects/kinds/army/MapArmy.h"

#include "config/ZarnGameConfigExtend.h"
#include "engine/core/D.h"
#include "game/TimeMod.h"
#include "host/base/Numbers.h"
#include "localization/Lang.h"
#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "util/CommonUtil.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/hooks/HotfixMods.h"
#include "worldmap/objects/kinds/army/MapArmyContent.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

using host::Truncate;

namespace {
// A zero divisor gives 0, so an army with no gather speed has 0 seconds left and a weight of 0
// gives a capacity of 0.
float Ratio(float dividend, float divisor) { return divisor ? dividend / divisor : 0; }
}  // namespace

// The relation component is handed _playerInfoData, so that member must stay declared before
// _relationData; members are initialised in the order of the class, not of this list.
MapArmy::MapArmy()
    : _costPhyData(AddComponent<MapObjCostPhyComponent>()),
      _playerInfoData(AddComponent<MapObjPlayerInfoComponent>()),
      _collectionData(AddComponent<MapObjCollectionComponent>()),
      _relationData(AddComponent(std::make_unique<MapObjRelationComponent>(this, _playerInfoData))) {}

MapArmyContent* MapArmy::Content() const { return dynamic_cast<MapArmyContent*>(baseContent); }

// What an army's record has in common with that of one in a cave.
template <class Record>
void MapArmy::LoadTroops(const Record& info) {
  // The kind starts as normal and a map object's own MarchKind may replace it afterwards. Base
  // info goes before public info, because the soldier list is built with the death state and race
  // known by then. HP is taken from the soldiers once they are loaded, and the soldier count
  // stands in for a total HP of 0.
  _marchKind = int32_t(Message::MarchKind::MK_NORMAL);
  if (info.BaseInfo()) LoadData(*info.BaseInfo());
  if (info.MarchPubInfo()) LoadData(*info.MarchPubInfo());
  if (info.HasIsarmy()) _armySoldierData->InjuredArmyList(info.InjuredArmyList());
  if (info.MarchPubInfo() && info.MarchPubInfo()->HasIsarmy()) _battleStateData->HP(_armySoldierData->CurArmyCnt);
  if (TotalHp() == 0) _battleStateData->TotalHP(TotalSoldierCount());
}

bool MapArmy::LoadData(const Message::MapObject& msg) {
  MapSingle::LoadData(msg);
  if (auto* march = msg.March() ? msg.March()->ObjInfo() : nullptr) {
    if (auto* kind = march->MarchKind()) {
      if (kind->MarchInfo()) LoadData(*kind->MarchInfo());
      else if (kind->CaveMarchInfo()) LoadTroops(*kind->CaveMarchInfo());
      // Must follow the troops, since LoadTroops sets the kind back to normal.
      if (kind->HasMarchKind()) _marchKind = kind->MarchKind();
    }
    if (march->RouteInfo()) LoadData(*march->RouteInfo(), false);
    if (march->Debug()) LoadData(*march->Debug());
  }
  if (msg.BattleState()) LoadData(*msg.BattleState());
  // Checked last, when every part that could name the owner has been loaded. It merely logs; the
  // record is still accepted.
  if (BelongsToPlayer() && (PlayerId() < 1 || _playerInfoData->PlayerName().empty()))
    VlkGame::D::Error("[MapArmy::PlayerInfoData] playerId or PlayerName Error! ArmyId : {0}", id);
  return true;
}

bool MapArmy::LoadData(const Message::MarchInfo& info) {
  LoadTroops(info);
  if (info.CollectInfo()) LoadData(*info.CollectInfo());
  if (info.HasTakeLoad()) _collectionData->TakeLoad(info.TakeLoad());
  if (info.HasReachTime()) _routePathData->ReachTimeMS(info.ReachTime());
  if (info.HasCostPhyObjId()) _costPhyData->CostPhyObjId = info.CostPhyObjId();
  if (info.HasCostPhyCnt()) _costPhyData->CostPhyCnt = info.CostPhyCnt();
  if (info.HasMonsterKillCnt()) {
    // Announces a change from a count already above 0: 3 to 4 notifies with 4, but 0 to 1 and 4 to
    // 4 stay silent.
    const int32_t kills = info.MonsterKillCnt(), before = std::exchange(_costPhyData->MonsterKillCnt, kills);
    if (before > 0 && before != kills) EventHandler().Notify_KillStreakEvent(kills);
  }
  return true;
}

bool MapArmy::LoadData(const Message::MarchBaseInfoMsg& info) {
  LoadOwner(info);
  MapSingle::LoadData(info);
  if (info.BattlePlayerInfo()) _battleStateData->RcvPlayerInfo(*info.BattlePlayerInfo());
  // No list is no news, so a lone 0 says that nobody attacks.
  if (auto attackers = info.AttactMeListList(); !attackers.empty())
    _battleStateData->AttactMeList.assign(attackers.begin(), attackers[0] ? attackers.end() : attackers.begin());
  // Worked out again just when this record changed the march state or type, so an unrelated record
  // does not bring back a value that the view or Clear has reset.
  if (_marchStateData->MarchStateDirty() || _targetData->MarchTypeDirty()) {
    using enum ::ECS::Zarn::EArmyInOutBuildingState;
    InOutBuildingState = IsOutBuilding ? (IsInBuilding ? OutAndInBuilding : OutBuilding) : (IsInBuilding ? InBuilding : Normal);
  }
  return true;
}

bool MapArmy::LoadData(const Message::MarchPublicInfo& info) {
  if (info.HasIsarmy() && info.ArmyList()) _armySoldierData->SetUnitInfos(info.ArmyList(), IsInDeath(), _playerInfoData->Race());
  if (info.HasTotalArmyCnt()) _armySoldierData->TotalArmyCnt = info.TotalArmyCnt();
  if (info.HasTotalLoad()) _collectionData->TotalLoad(info.TotalLoad());
  return true;
}

bool MapArmy::LoadData(const Message::MarchCollectInfoMsg& info) {
  auto& work = *_collectionData;
  if (info.CollectPos()) work.SetPos(*info.CollectPos());
  if (info.HasCurCollect()) work.CurCollect = info.CurCollect();
  if (info.HasLeftCollect()) work.LeftCollect = info.LeftCollect();
  if (info.HasSpeed()) work.Speed = info.Speed();
  if (info.HasSyncTime()) work.SyncTime(info.SyncTime());
  if (info.HasMineResTabId()) work.MineResTabId = info.MineResTabId();
  // Stamped with the time of loading in milliseconds, whichever fields the record carried;
  // SyncTime is the separate base for extrapolation.
  work.TakeLoadTimer = TimeMod::Inst().GetServerTimeMS();
  return true;
}

void MapArmy::OnRefreshEvent(uint64_t& mask) {
  MapTeam::OnRefreshEvent(mask);
  _relationData->OnRefreshEvent(mask);
  _collectionData->OnRefreshEvent(mask);
  // Comes last, as it takes the mask by value and would miss bits that the components add later.
  AnnounceOwn(mask);
}

void MapArmy::CreateNode() {
  if (CreateRouteNode(Kind) && IsMy()) ForceVisible(true);
}

void MapArmy::RemoveNode(bool destroyed) {
  if (Kind.RemoveNode(*this)) MapTeam::RemoveNode(destroyed);
}

// A rallying army can be given orders unless it is the head of my rally.
bool MapArmy::CanOpState() const {
  return IsMy() && !IsInDeath() && !(IsState(MapObjConst::MSB_Rallying) && AllianceWarData::Inst().IsMyRallyHead(id)) &&
         !IsMarchChange();
}

int32_t MapArmy::CurCostTili(int32_t monsterDeployId) const { return MapUtils::GetCurCostTili(CurCostPhyCnt(), monsterDeployId); }

// Load taken up by one unit of the resource, as GetCollectCount divides the load capacity by it.
float MapArmy::Weight() const { return ZarnGameConfigExtend::GetResWeightConst(_collectionData->MineResTabId, TargetObjectId()); }

// Counts whole seconds: speed 2.5 after 4 seconds gives 10. The difference is taken before
// narrowing to float, whose 24 significant bits are too few for a large clock value.
float MapArmy::GatheredSinceSync() const {
  return GatherSpeed() * float(int64_t(TimeMod::Inst().GetServerTime()) - _collectionData->SyncTime());
}

int32_t MapArmy::CurCollectTakeLoad() const {
  if (!Gathers()) return CurTakeLoad();
  return int32_t(int64_t(CurTakeLoad()) + _collectionData->CurCollect + Truncate(Weight() * GatheredSinceSync()));
}

// With 100 collected, 400 left, speed 2 and 30 seconds since the sync, collect is 160 and total
// 500. A load capacity of 900 at weight 3 gives capacity 300, so max is 300. Collect is not capped
// and can pass max until the next record.
void MapArmy::GetCollectCount(int64_t& collect, int64_t& total, int64_t& capacity, int64_t& max) const {
  collect = int64_t(_collectionData->CurCollect) + Truncate(GatheredSinceSync());
  total = int64_t(_collectionData->CurCollect) + _collectionData->LeftCollect;
  capacity = Truncate<int64_t>(Ratio(float(LoadCapacity()), Weight()));
  max = std::min(capacity, total);
}

void MapArmy::GetCollectCount(float& collect, int64_t& total, int64_t& capacity, int64_t& max) const {
  int64_t whole;
  GetCollectCount(whole, total, capacity, max);
  collect = GatheredSinceSync() + float(_collectionData->CurCollect);
}

// Count picks the overload and so the rounding. With max 300, speed 0.5 and 160.5 gathered, float
// gives 139.5 / 0.5 = 279 seconds, while int64_t drops the half and gives 280. Past max the result
// is negative.
template <class Count>
float MapArmy::LeftTime() const {
  Count collect;
  int64_t total, capacity, max;
  GetCollectCount(collect, total, capacity, max);
  return Ratio(float(Count(max) - collect), GatherSpeed());
}
// The getters in the header call LeftTime, whose body is visible here alone, so both instances
// must be generated here.
template float MapArmy::LeftTime<float>() const;
template float MapArmy::LeftTime<int64_t>() const;

float MapArmy::CalcCollect(float& remain, std::string& text, bool showCount) const {
  int64_t whole, total, capacity, max;
  GetCollectCount(whole, total, capacity, max);
  // Uses milliseconds, so it includes the part of a second that GatheredSinceSync drops.
  const float gathered = GatherSpeed() * float(double(TimeMod::Inst().GetServerTimeMS()) / 1000 - _collectionData->SyncTime());
  const float collected = gathered + float(_collectionData->CurCollect);
  remain = float(_collectionData->LeftCollect) - gathered;
  // The count shown is held between 0 and max, but the returned share is not: 330 of 300 reads as
  // 300 and returns 1.1. Time is rounded up, so 12.2 seconds shows as 13.
  text = showCount ? Lang::Get("common_resmine_num",
                               CommonUtil::ParseNumView(std::min(Truncate<int64_t>(std::max(collected, 0.0f)), max)),
                               CommonUtil::ParseNumView(max))
                   : CommonUtil::FormatRemainTime(Truncate(std::ceil(Ratio(float(max) - collected, GatherSpeed()))));
  return Ratio(collected, float(max));
}

float MapArmy::Progress() const {
  if (!Gathers()) return MapTeam::Progress();
  int64_t collect, total, capacity, max;
  GetCollectCount(collect, total, capacity, max);
  return Ratio(float(collect), float(max));
}

std::string MapArmy::GetDebugString(bool) const {
  return host::Format(
      "{0} InOutBuildingState={1}\nPlayerName={2} PlayerId={3} BattleTarget={4} TabId={5} Alliance={6}\n{7} Load={8}/{9}",
      DescribeFight(), InOutBuildingState, _playerInfoData->PlayerName(), PlayerId(), BattleTargetObjectId(), BattleTargetTabId(),
      BattleTargetAllianceId(), DescribeSoldiers(), CurTakeLoad(), LoadCapacity());
}

}  // namespace SlgGame
