/*
 * Loads and updates marches on the world map, from fighting armies to carts, scouts and escorts.
 * One class serves all purposes: the march type decides which units it shows, which times it reads
 * and whether it appears as an army or a single unit. LoadData takes the parts of a message in a
 * fixed order, because later steps read what earlier ones have stored. A march that has joined a
 * rally also looks up the rally's own march, and stays hidden while it turns back and that one is
 * still in its staged fight.
 */
#include "worldmap/objects/kinds/march/MapCommonMarch.h"

#include "battle/FightConst.h"
#include "config/tables/TableEscort_Rare.h"
#include "config/tables/TableMonster_Deploy.h"
#include "engine/core/D.h"
#include "facade/Battle.h"
#include "game/TimeMod.h"
#include "host/base/Vectors.h"
#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "util/math/MathUtil.h"
#include "worldmap/objects/components/SmallComponents.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/kinds/march/MapCommonMarchContent.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using ECS::Zarn::EArmy;
using enum SlgGame::Message::HMarchState;
using enum SlgGame::Message::HMarchType;

namespace SlgGame {

namespace {
// Widens before it multiplies: 3,000,000 seconds are 3,000,000,000 milliseconds, more than 32 bits
// with a sign can hold.
int64_t Millis(int32_t seconds) { return int64_t(seconds) * 1000; }
}  // namespace

MapCommonMarch::MapCommonMarch()
    : _playerInfoData(AddComponent<MapObjPlayerInfoComponent>()),
      _relationData(AddComponent(std::make_unique<MapObjRelationComponent>(this, _playerInfoData))),
      _marchBasicesData(AddComponent<MapMarchBasicesComponent>()),
      _mapMineInfo(AddComponent<MapMineComponent>()),
      _armySoldierData(AddComponent<MapObjArmySoldierComponent>()),
      _mapRallyInfo(AddComponent<MapRallyComponent>()),
      _bountyInfo(AddComponent<MapBountyComponent>()),
      _escort(AddComponent<MapEscortComponent>()) {}

MapCommonMarchContent* MapCommonMarch::Content() const { return dynamic_cast<MapCommonMarchContent*>(baseContent); }

bool MapCommonMarch::LoadData(const Message::MapObject& msg) {
  MapSingle::LoadData(msg);
  // The common part is loaded by now, but without march data the object is refused.
  if (!msg.HMarch()) {
    VlkGame::D::Error("LoadData Error HasHMarch == false!");
    return false;
  }
  const auto& march = *msg.HMarch();
  // Route positions are off limits while the load is under way. The flag returns at the end, so a
  // load that fails at the soldiers leaves it off.
  CanUseRoutePos = IsOutBuilding = false;
  _playerInfoData->RecvHMarch(march);
  // The state is stored before route and purpose, which both ask for it.
  if (march.HasMarchState()) _marchStateData->HMarchState(march.MarchState());
  // True just for a type that differs from the present one; a message that repeats it must not
  // rebuild anything.
  const bool newPurpose = march.HasMarchType() && march.MarchType() != _hMarchType;
  if (newPurpose) {
    // Taken before the type is overwritten, as GetArmyType reads it. From HM_MINE to HM_BATTLE a
    // single unit becomes an army and the node goes; from HM_MINE to HM_SCOUT both are single
    // units and it stays.
    const EArmy shown = node ? GetArmyType() : EArmy();
    _hMarchType = march.MarchType();
    if (node && GetArmyType() != shown) RemoveNode(false);  // a cart that turns to fight shows anew, as its soldiers
  }
  if (march.HasRetreatState()) _marchStateData->IsInRetreatState(march.RetreatState());
  // An empty list counts as no news and leaves the known members in place.
  if (auto* rally = march.RallyInfo(); rally && !rally->MemsList().empty())
    _mapRallyInfo->RallyMemberIDs.assign(rally->MemsList().begin(), rally->MemsList().end());
  if (march.HasMarchLineObjId()) MarchLineObjId(march.MarchLineObjId());
  if (march.Path()) LoadRoute(*march.Path(), msg.ObjHeader());
  if (march.HasTargetObjId()) _targetData->ObjId(march.TargetObjId());
  if (march.HasTabId()) _targetData->TabId(int32_t(march.TabId()));
  if (march.HasTarAlncId()) _targetData->AllianceId(march.TarAlncId());
  if (march.HasUnfoldBattle()) UnfoldBattle(march.UnfoldBattle() == 1);
  // Equipment precedes the purpose, which hands the mechas on to the units, and the purpose
  // precedes the soldiers, which need the deploy id it reads.
  LoadEquipment(march);
  LoadPurpose(march);
  if (!LoadSoldiers(march)) return false;
  CanUseRoutePos = true;
  if (newPurpose) ApplyLogicVisible();  // its state may be the same
  // Last, because it depends on type, state and target, and has to win over the visibility applied
  // just above.
  FollowRally();
  return true;
}

void MapCommonMarch::LoadRoute(const Message::HMarchPathInfo& path, const Message::MapObjectHead* head) {
  auto points = path.RoutePosList();
  // True for a visible, moving march whose first route point is the very place in the message's
  // header, which means that it is just setting out.
  IsOutBuilding = LogicVisible() && HMarchState() == HS_MOVING && !points.empty() && head && head->Pos() &&
                  ServerPos(*points[0]) == ServerPos(*head->Pos());
  // Stored before the base loads the route, since the march may stand elsewhere afterwards.
  if (IsOutBuilding) _positionData->SetBirthPos(Position());
  MapSingle::LoadData(path);

  const auto& route = RoutePosList();
  // One point gives no direction, and the subtraction in the next line needs at least two.
  if (route.size() < 2) return;
  // Keeps the index within the legs: with 4 points an index of 3 becomes 2, so the march looks
  // from point 2 to point 3; an index of -1 becomes 0.
  const size_t from = std::min(size_t(std::max(path.RouteIndex(), 0)), route.size() - 2);  // one that has arrived faces its target
  _positionData->Rotation(host::LookRotation(host::Normalized(route[from + 1].pos - route[from].pos)));
}

void MapCommonMarch::LoadEquipment(const Message::MapObjectHMarch& march) {
  auto& mechas = _armySoldierData->HMarchMechaList;
  // The list mirrors the message in full, so a message without mechas empties it. Entries that
  // remain are read over in place.
  mechas.resize(march.MechaList().size());
  for (size_t i = 0; i < mechas.size(); ++i) mechas[i].Read(*march.MechaList()[i]);
  auto& giants = _armySoldierData->HMarchGiantList;
  giants.clear();
  for (auto* giant : march.GiantsList()) giants.push_back({std::string(giant->GiantId()), giant->GiantPower()});
}

void MapCommonMarch::LoadRally(const Message::DHMarchJoinRallyInfo& rally) {
  if (rally.HasRallyTime()) {
    // The start is the server's time at loading, not a time from the message; the end comes from
    // the message. Both are kept in milliseconds, while the total stays as sent.
    StartMillMS = int64_t(TimeMod::Inst().GetServerTime()) * 1000;
    EndMillMS = Millis(rally.RallyTime());
    RallyTotalTime = rally.RallyWorkingTime();
  }
  // These stand outside the block above, so a message without a time can still change castle or
  // target.
  if (rally.HasTargetCastleObjId()) _mapRallyInfo->RallyCastleObjId = rally.TargetCastleObjId();
  if (rally.HasRallyTargetObjId()) _mapRallyInfo->RallyAimTargetID = rally.RallyTargetObjId();
  if (rally.RallyTargetPos()) _mapRallyInfo->RallyAimTargetPos = WorldPosition(*rally.RallyTargetPos());
}

void MapCommonMarch::LoadPurpose(const Message::MapObjectHMarch& march) {
  auto ride = [&](int32_t model) { _unitInfoData->SetUnitId(model, FightShared::EUnitType::Car); };
  auto takeMechas = [&] {
    // Sets the number of mechas first, so that those beyond a shorter list go, and then fills each
    // place by its index.
    _unitInfoData->KeepMechas(MarchMechaList().size());
    for (size_t i = 0; i < MarchMechaList().size(); ++i) _unitInfoData->SetMechaId(MarchMechaList()[i], i);
  };
  switch (_hMarchType) {
    case HM_GARRISON:
      // Just a garrison at work has times to show. Values of zero are skipped, so they do not wipe
      // out times that an earlier message brought.
      if (auto* work = march.Garrison(); work && HMarchState() == HS_WORKING) {
        if (work->CollectStartTime() > 0) StartMillMS = Millis(work->CollectStartTime());
        if (work->CollectEndTime() > 0) EndMillMS = Millis(work->CollectEndTime());
        if (work->CollectSpeed() > 0) CollectSpeed = work->CollectSpeed();
      }
      return takeMechas();
    case HM_RALLY:
    // A rally and those who join it read the same data, so both show the same countdown.
    case HM_JOIN_RALLY:
      if (march.JoinRally()) LoadRally(*march.JoinRally());
      return takeMechas();
    case HM_BATTLE:
    case HM_BOSS_INVADE:
    case HM_SEQUENCE: return takeMechas();
    case HM_MINE:
      // Unlike a garrison, a mine takes both times as they come, zero included.
      if (auto* work = march.Mine()) {
        StartMillMS = Millis(work->CollectStartTime());
        EndMillMS = Millis(work->CollectEndTime());
      }
      return ride(FightConst::MarchModel_CollectCar);
    case HM_ASSIST:
    case HM_LOOT: return ride(FightConst::MarchModel_CollectCar);
    case HM_SCOUT:
    case HM_ALLIANCE_HELP: return ride(FightConst::MarchModel_SpyCar);
    case HM_EXPLORE:
      if (auto* explore = march.Explore()) {
        // Each field is taken if present, so progress can be updated without sending type and
        // config again.
        if (explore->HasSubType()) _bountyInfo->SubType(explore->SubType());
        if (explore->HasConfig()) _bountyInfo->ConfigType(explore->Config());
        if (explore->HasProBarStart()) _bountyInfo->ProStartTime(explore->ProBarStart());
        if (explore->HasProBarEndTime()) _bountyInfo->ProEndTime(explore->ProBarEndTime());
      }
      return ride(FightConst::MarchModel_RescueShip);
    case HM_ALNCINVADER:
      // Sets no unit here: the id is kept for LoadSoldiers, which finds the troops in the table.
      if (march.MarchMonster()) MarchMonsterDepolyID = march.MarchMonster()->DepolyId();
      return;
    case HM_ESCORT:
      _escort->LoadData(march.Escort());
      // The model depends on the rarity just loaded; without a row for it the former model stays.
      if (auto* rarity = TableMain::TableEscort_Rare::Get(_escort->Rare)) ride(rarity->Model);
      return;
    default: return;
  }
}

bool MapCommonMarch::LoadSoldiers(const Message::MapObjectHMarch& march) {
  if (_hMarchType != HM_ALNCINVADER) {
    // An empty list leaves the soldiers unchanged, as a partial message carries none.
    if (!march.SoliderList().empty()) _armySoldierData->SetUnitInfos(march.SoliderList());
    return true;
  }
  auto* deploy = TableMain::TableMonster_Deploy::Get(int32_t(MarchMonsterDepolyID));
  // An invader's troops come from its table row alone, so without one the whole load fails.
  if (!deploy) return false;
  // The buffer is a member that is used again and must be emptied first, or the troops of the last
  // load would be added to these.
  tempArmyInfos.clear();
  for (auto [unit, count] : deploy->monsterSoliderDisplay) tempArmyInfos.push_back({unit, deploy->id});
  _armySoldierData->SetUnitInfos(tempArmyInfos);
  return true;
}

MapCommonMarch* MapCommonMarch::JoinedRally() const {
  // For a march that joins a rally the target is the rally's march. For other types the target is
  // something else, so they get null, as does one whose rally is not on the map.
  return _hMarchType == HM_JOIN_RALLY ? MapObjMgrMod::Inst().GetMapObj<MapCommonMarch>(TargetObjectId()) : nullptr;
}

host::Color MapCommonMarch::SoldierColor() const {
  // One's own marches come before those of the alliance in the test, and strangers get the default
  // colour.
  return IsMy() ? FightConst::BattleAtkColor : IsMyAlliance() ? FightConst::MapAllyColor : host::Color{};
}

bool MapCommonMarch::WaitsForRallyFight() const {
  // The march must be on its way back, and its target must still be a rally in its staged fight.
  // Coming into view earlier would give away the end of that fight.
  auto* rally = HMarchState() == HS_BACKING ? JoinedRally() : nullptr;
  return rally && rally->HMarchType() == HM_RALLY && rally->InFakeBattle;
}

void MapCommonMarch::FollowRally() {
  if (WaitsForRallyFight()) ForceInVisible(true);
  // A member on its way back means that the rally is over, so the rally's line is let go. Its
  // content is checked first, as a rally without one has no line to release.
  if (auto* rally = JoinedRally(); rally && HMarchState() == HS_BACKING && rally->Content())
    rally->Content()->ResProxy->ReleaseLine();
}

void MapCommonMarch::MoveNodeAlongRoute() {
  MapSingle::MoveNodeAlongRoute();
  // Outside the viewport one's own march is still reported, so that the StrategyCenter knows it is
  // moving.
  if (IsMy() && !InViewPort) StrategyCenter::Move(this, false, "", false);
}

void MapCommonMarch::ApplyLogicVisible() {
  // Does nothing while the march waits for the fight, or the logic would show again what
  // FollowRally has hidden.
  if (!WaitsForRallyFight()) MapSingle::ApplyLogicVisible();
}

void MapCommonMarch::OnRefreshEvent(uint64_t& mask) {
  // Each step gets the mask by reference and may add bits, so the order counts; the test for a
  // changed name comes last to see them all.
  _marchBasicesData->OnRefreshEvent(mask);
  MapSingle::OnRefreshEvent(mask);
  _relationData->OnRefreshEvent(mask);
  // Bounty and escort parts exist in each march, but are asked just for the type that fills them.
  if (_hMarchType == HM_EXPLORE) _bountyInfo->OnRefreshEvent(mask);
  if (_hMarchType == HM_ESCORT) _escort->OnRefreshEvent(mask);
  if (mask & DataRefreshedBitFlag::PlayerNameChanged) _playerInfoData->SetFullName("");
}

void MapCommonMarch::CreateNode() {
  // Visibility is forced just if a node was really made and the march is the player's own; it then
  // follows the logic.
  if (CreateRouteNode(Kind) && IsMy()) ForceVisible(LogicVisible());
}

void MapCommonMarch::RemoveNode(bool destroyed) {
  if (Kind.RemoveNode(*this)) MapSingle::RemoveNode(destroyed);
}

void MapCommonMarch::Clear() {
  // Comes before the base clears, as id and target are needed to find the entry. The exchange
  // resets the flag at once, so a second call does not remove it again.
  if (std::exchange(InFakeBattle, false)) Facade::HBigSceneBattle::RemoveFakeBattleInfo(id, TargetObjectId());
  MapSingle::Clear();
  // Resets what this class has added, so that an object used again starts without the last march's
  // fight, selection or deploy id.
  IsBossInvadeMarch(false);
  InFakeBattleDead = IsSelect = InViewPort = false;
  InFakeBattleDeadType = {};
  MarchMonsterDepolyID = 0;
}

EArmy MapCommonMarch::GetArmyType() const {
  // Decides between an army of soldiers and one vehicle; LoadData compares the answers to see
  // whether the node must be rebuilt. A new type needs a case here and, if it carries units, one
  // in LoadPurpose.
  switch (_hMarchType) {
    case HM_BATTLE:
    case HM_GARRISON:
    case HM_RALLY:
    case HM_JOIN_RALLY:
    case HM_BOSS_INVADE:
    case HM_SEQUENCE:
    case HM_WARM_TOWER:
    case HM_ALNCINVADER: return EArmy::March;
    case HM_MINE:
    case HM_SCOUT:
    case HM_ASSIST:
    case HM_EXPLORE:
    case HM_ALLIANCE_HELP:
    case HM_ESCORT:
    case HM_LOOT: return EArmy::SingleUnit;
    // A type without a case is logged and shown as a single unit, so that the caller still gets a
    // usable value.
    default: VlkGame::D::Error("GetArmyType Error!!!!"); return EArmy::SingleUnit;
  }
}

bool MapCommonMarch::WaitsAtTarget() const {
  // Just scouts and bounty rescues wait at their target; another march in the waiting state gives
  // false.
  return IsState(MapObjConst::MSB_Waiting) &&
         (MarchType() == MapObjConst::MOT_SCOUT || MarchType() == MapObjConst::MOT_BOUNTY_RESCUE);
}

void MapCommonMarch::SetFakeBattleDeadInfo(float time, Message::SyncMapObjReasonType deadType) {
  InFakeBattleDeadType = deadType;
  InFakeBattleDead = true;
  Func<void> remove(this, &MapCommonMarch::RemoveMapObject);
  // Cancels a removal that is already planned, so the last call counts: 5 seconds set at second 0
  // and then 2 set at second 1 remove the march at second 3.
  Steps.Cancel(remove);
  Steps.After(time, remove);
}

// Goes through the manager by id, so the registry drops the march too; the object must not be used
// after this.
void MapCommonMarch::RemoveMapObject() { MapObjMgrMod::Inst().RemoveMapObj(id); }

void MapCommonMarch::PlayScortArriveAnimation() {
  // Without content there is nothing to animate, and the call is ignored.
  if (auto* content = Content()) content->ResProxy->PlayScortArriveAnimation();
}

std::string MapCommonMarch::GetDebugString(bool isDetail) const {
  return host::Format("MapCommmonMarch {0}，PlayerName={1}  PlayerId={2}, RemainTime={3},EndMill={4}",
                      MapSingle::GetDebugString(isDetail), PlayerName(), PlayerId(), RemainTime(), EndMillMS);
}

}  // namespace SlgGame
