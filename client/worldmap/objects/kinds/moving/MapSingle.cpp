/*
 * Holds the data of an object that marches over the map and keeps its scene node in step. The
 * LoadData overloads spread server records over the components for state, position, route and
 * target. OnRefreshEvent then lets the components add their change bits and acts on the result: it
 * moves the node, looks up the status row and applies visibility. The queries below choose between
 * the synced position, the route and the army's own place. State and position should be loaded
 * before a route, because the route is laid out from both.
 */
#include "worldmap/objects/kinds/moving/MapSingle.h"

#include <algorithm>
#include <bitset>

#include "army/MapObjEx.h"
#include "facade/Player.h"
#include "game/TimeMod.h"
#include "host/base/Format.h"
#include "host/base/Numbers.h"
#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "util/math/MathUtil.h"
#include "worldmap/objects/cities/StrongholdMgrMod.h"
#include "worldmap/objects/components/moving/MapMarchBasicesComponent.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/display/KindInfo.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/moving/MarchStateMod.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/layers/Content.h"
#include "worldmap/scene/nodes/NodeHelper.h"

using host::Vec3;
using Velkin::BigSceneFx::NodeHelper;

namespace SlgGame {

namespace {
using Bit = DataRefreshedBitFlag;
using C = MapObjConst;

int64_t Now() { return TimeMod::Inst().GetServerTimeMS(); }
// Positive when the second time is the later one. As a float it is exact to the millisecond up to
// 16777216 ms, about four and a half hours.
float Between(int64_t from, int64_t to) { return float(host::WrapSub(to, from)); }
// 3 of 4 gives 0.75, 5 of 4 gives 1, and an empty whole gives 0 where a division would fail.
float Share(float part, float whole) { return whole ? std::clamp(part / whole, 0.0f, 1.0f) : 0; }
}  // namespace

MapSingle::MapSingle()
    : _marchStateData(AddComponent<MapObjMarchStateComponent>()),
      _positionData(AddComponent<MapObjPositionComponent>()),
      _routePathData(AddComponent<MapObjRoutePathComponent>()),
      _targetData(AddComponent<MapObjTargetComponent>()),
      _unitInfoData(AddComponent<MapObjUnitInfoComponent>()),
      _scDoActionData(AddComponent<MapObjSCDoActionComponent>()) {}

bool MapSingle::LoadData(const Message::MapObject& record) {
  MapObjBase::LoadData(record);
  if (record.ObjHeader() && record.ObjHeader()->Pos()) _positionData->SetPos(*record.ObjHeader()->Pos());
  return true;
}

bool MapSingle::LoadData(const Message::MarchBaseInfoMsg& info) {
  // Read before the new state is stored, as it is compared with the result below. A record with an
  // entry position counts as not seen before.
  const bool wasVisible = LogicVisible() && !info.EnterMapPos();
  if (info.HasMarchStateBit()) MarchState(info.MarchStateBit());
  if (info.HasSyncStateTime()) _marchStateData->SyncStateTime(info.SyncStateTime());
  if (auto* bar = info.BarMsg()) {
    if (bar->HasStartMill()) StartMillMS = bar->StartMill();
    if (bar->HasEndMill()) EndMillMS = bar->EndMill();
  }
  if (info.HasMarchType()) _targetData->MarchType(info.MarchType());
  if (info.HasDirection()) _positionData->Direction(info.Direction());
  if (info.EnterMapPos()) _positionData->SetBirthPos(*info.EnterMapPos());
  if (info.HasMarchRadius()) {
    // 150 gives a radius of 1.5 and, rounded up, a size of 2.
    _radius = float(info.MarchRadius()) * 0.01f;
    size_ = host::Truncate(std::ceil(_radius));
  }

  // It has just come into sight and is on its way, so it is taken to step out of a building. Its
  // birth position is then the synced one, even if the record brought another.
  IsOutBuilding = !wasVisible && LogicVisible() && IsState(C::MSB_Going);
  if (IsOutBuilding) _positionData->SetBirthPos(SyncPosition());
  static constexpr int32_t IntoBuildings[] = {C::MOT_GOHOME, C::MOT_DEAD, C::MOT_COLLECT, C::MOT_RALLY, C::MOT_GARRISON};
  // Worked out again only when state or march type has changed; otherwise the last answer stays.
  if (_marchStateData->MarchStateDirty() || _targetData->MarchTypeDirty())
    IsInBuilding = IsStateAndMarchTypes(C::MSB_Going, IntoBuildings);
  return true;
}

void MapSingle::LoadOwner(const Message::MarchBaseInfoMsg& info) {
  auto* owner = info.PlayerInfo();
  if (!owner) return;
  GetPlayerInfo()->Rcv(*owner);
  // The owner's position is optional and replaces the one loaded before.
  if (owner->CurPos()) _positionData->SetPos(*owner->CurPos());
}

bool MapSingle::LoadData(const Message::MarchRouteInfo& route, bool recalculateReachTime) {
  auto& data = *_routePathData;
  if (route.HasSyncTime()) data.SyncPosTimeMS(route.SyncTime());
  // The unit depends on the path: 500 means 5 on an ordinary one, while an RTS path needs 50000
  // for the same speed.
  if (route.HasSpeed()) data.Speed(float(route.Speed()) * (data.IsRtsPath ? 0.0001f : 0.01f));
  if (route.HasCurPathIndex()) data.SyncRouteIndex(route.CurPathIndex());
  if (route.HasReachTime()) data.ReachTimeMS(route.ReachTime());
  if (route.HasVersion()) data.RouteVersion(route.Version());
  // The version has to be stored before this test. The points are laid out again only for a new
  // version or when the object starts or stops moving.
  if (data.IsRoutVersionDirty() || _marchStateData->IsMovingStateChanged())
    data.SetRouteList(*this, route.RoutePosList(), SyncPosition(), MarchState(), recalculateReachTime);
  return true;
}

bool MapSingle::LoadData(const Message::HMarchPathInfo& path) {
  auto& data = *_routePathData;
  if (path.HasSpeed()) data.Speed(float(path.Speed()) * 0.0001f);
  if (path.Pos()) _positionData->SetPos(WorldPosition(*path.Pos()));
  // This record's sync time isn't read, so the server time of its arrival is used.
  data.SyncPosTimeMS(Now());
  if (path.HasRouteIndex()) data.SyncRouteIndex(path.RouteIndex());
  // Seconds here, where the other route record has milliseconds: 90 becomes 90000.
  if (path.HasReachTime()) data.ReachTimeMS(int64_t(path.ReachTime()) * 1000);
  // No version is read from this record either. Counting up by one makes the route differ from the
  // last.
  data.RouteVersion(data.RouteVersion() + 1);
  data.SetRouteList(*this, path.RoutePosList(), path.RouteList(), SyncPosition(), MarchState());

  // The request is used up here even if the army has no place to compare. The limit is squared:
  // 0.2 apart gives 0.04 and asks for a correction, 0.05 apart gives 0.0025 and doesn't. A
  // correction that was already due stays due.
  if (Vec3 shown; std::exchange(NeedCheckRoutePathDataSynPos, false) && MapObjEx::GetArmyPos(id, shown))
    data.NeedSynPosition |= Utils::MathUtil::SqrDistanceTo(shown, SyncPosition()) > 0.01f;
  EndMillMS = ReachTimeMs();
  // The start is counted back from the arrival by the length of the path just laid: arrival at
  // 100000 with 30000 on the way gives 70000.
  StartMillMS = host::WrapSub(EndMillMS, data.MarchPath.TotalTimeMs);
  TotalTimeMS = int64_t(path.TotalTime()) * 1000;
  return true;
}

void MapSingle::OnRefreshEvent(uint64_t& mask) {
  // The components go first, since the tests below rely on the bits they add. The one for actions
  // is left out; it has its own mask in RefreshSCDoActionData.
  for (auto* data :
       std::initializer_list<IMapObjDataComponent*>{_positionData, _routePathData, _targetData, _marchStateData, _unitInfoData})
    data->OnRefreshEvent(mask);

  if (node && (mask & (Bit::RoutePathChanged | Bit::PositionChanged))) {
    // In this order: a node that is put somewhere leaves its path.
    NodeHelper::SetPosition(node, SyncPosition().x, SyncPosition().y, SyncPosition().z, false);
    if (IsMoving()) MoveNodeAlongRoute();
    // Kept as a copy, so the end of an own route is still known after the route is gone. Clear
    // resets it.
    if ((mask & Bit::RoutePathChanged) && IsMy() && IsRoutePos()) lastRouteFinalPos_ = RoutePosList().back().pos;
  }
  // The status row is kept up to date only for one's own marches and those of the alliance. For
  // others HMarchStateCfg looks it up when first asked.
  if (!IsBossInvade && (mask & (Bit::PositionChanged | Bit::StateChanged | Bit::TargetChanged)) && (IsMy() || IsMyAlliance()))
    SetHMarchStateCfg();
  if (mask & Bit::StateChanged) {
    if (IsMy()) Facade::Player::OnRefreshStateMarch(id);
    ApplyLogicVisible();  // also without a node: the next one takes it from here
  }
}

void MapSingle::MoveNodeAlongRoute() { NodeHelper::SetMovingData(node, _routePathData->MarchPath); }

void MapSingle::ApplyLogicVisible() {
  const bool visible = LogicVisible();
  // Only an own march is also forced to be visible; others are merely hidden or no longer hidden.
  if (IsMy()) ForceVisible(visible);
  ForceInVisible(!visible);
}

bool MapSingle::CreateRouteNode(const KindInfo& kind) {
  // The node is given the address of the path inside the route component, not a copy made here.
  if (!kind.CreateNode(*this, kind.node, &_routePathData->MarchPath)) return false;
  // The longest delay there is, so the content of an own march isn't released for having waited.
  if (baseContent && IsMy()) baseContent->DelayReleaseTime = std::numeric_limits<float>::max();
  return true;
}

// Puts back the starting values so that nothing of the last march shows in the next. Radius, size
// and kind start at 1, not 0.
void MapSingle::Clear() {
  MapObjBase::Clear();
  status_ = lastStatus_ = nullptr;
  lastRouteFinalPos_ = Vec3(0);
  _radius = 1;
  size_ = _marchKind = 1;
  _hMarchType = Message::HMarchType::HM_BATTLE;
  StartMillMS = EndMillMS = RallyTotalTime = TotalTimeMS = 0;
  CollectSpeed = 0;
  CanUseRoutePos = NeedCheckRoutePathDataSynPos = IsOutBuilding = IsInBuilding = false;
}

void MapSingle::DoAction(const Message::SCDoAction& action) {
  _scDoActionData->LoadData(action);
  RefreshSCDoActionData();
}

void MapSingle::RefreshSCDoActionData() {
  uint64_t mask = 0;
  _scDoActionData->OnRefreshEvent(mask);
  // The component is asked for its bits even when the march is hidden, but the listeners hear of
  // them only when it is visible.
  if (LogicVisible()) EventHandler().Notify_SCDoActionEvent(mask);
}

// Tells whether the march is drawn as an army of its own or is hidden for what it is doing, such
// as working at a mine. An ordinary march is hidden only at a battle, unless it fights by itself.
// A rally is shown on the move, but one that joins it only on the way there or back.
bool MapSingle::LogicVisible() const {
  using enum Message::HMarchType;
  using enum Message::HMarchState;
  const auto state = HMarchState();
  const bool atBattle = state == HS_WAITING || state == HS_BATTLE_WORKING;
  // Without the component the answer is no, so a march at battle stays hidden.
  auto fightsByItself = [&] {
    auto* basics = GetComponent<MapMarchBasicesComponent>();
    return basics && !basics->UnfoldBattle();
  };
  switch (_hMarchType) {
    case HM_BATTLE:
    case HM_SEQUENCE: return !atBattle || fightsByItself();
    case HM_GARRISON: return state != HS_WORKING && state != HS_BATTLE_WORKING;
    case HM_MINE: return state != HS_WORKING && !atBattle;
    case HM_RALLY: return state == HS_MOVING || (atBattle && fightsByItself());
    case HM_JOIN_RALLY: return state == HS_BACKING || state == HS_RALLY_GOING;
    case HM_BOSS_INVADE: return state == HS_MOVING || state == HS_BACKING || state == HS_WAITING;
    default: return true;
  }
}

Vec3 MapSingle::Position() const {
  // While gluing, the army's own centre counts, if there is one. After that comes the place on the
  // route for a moving object, and the synced position for the rest.
  if (Vec3 centre; IsState(C::MSB_Gluing) && MapObjEx::GetArmyCenterPos(this, centre)) return centre;
  return IsMoving() && IsRoutePos() ? _routePathData->Position() : SyncPosition();
}

bool MapSingle::GetUpdatePosition(Vec3& position) const {
  // Without a valid id the position is set to zero and the result is false, so the caller
  // shouldn't use it.
  if (id < 1) position = Vec3(0);
  else if (!MapObjEx::GetArmyCenterPos(this, position)) position = Position();
  return id >= 1;
}

// The building that the march garrisons or collects from. Null in another state, without a target,
// or when the target isn't among the map objects.
ObjectDataBase* MapSingle::HostBuilding() const {
  return IsState(C::MSB_Garrison | C::MSB_Collecting) && TargetObjectId() >= 1 ? MapObjMgrMod::Inst().GetMapObj(TargetObjectId())
                                                                               : nullptr;
}

Vec3 MapSingle::GetViewPosition() const {
  if (IsState(C::MSB_Garrison | C::MSB_Collecting) && TargetObjectId() >= 1) {
    auto* building = HostBuilding();
    // If the building isn't there, the view falls back to the march itself.
    return building ? building->Position() : Position();
  }
  Vec3 centre;
  // A rallying march is left out here and is viewed at its Position.
  return IsState(C::MSB_Going) && !IsState(C::MSB_Rallying) && MapObjEx::GetArmyCenterPos(this, centre) ? centre : Position();
}

float MapSingle::GetViewVolume() const {
  auto* building = HostBuilding();
  // The longer side of the building counts: 2 by 3 gives 3.
  return building ? float(std::max(building->ModelWidth(), building->ModelHeight())) : _radius;
}

float MapSingle::WarFogExploreRadius() const { return MapMainFix::GetExploreRadius(ObjType()); }

// Rounded up, so 1200 ms still show as 2 seconds. After the arrival it goes below zero.
int32_t MapSingle::ReachCountDownTime() const { return host::Truncate(std::ceil(Between(Now(), ReachTimeMS()) * 0.001f)); }

ClientObjBase* MapSingle::GetGotoNextStrongholdObj() const {
  // A negative index turns into a huge one here and so fails the test of the size, with null as
  // the result.
  size_t index = size_t(CurRouteIndex());
  return index < RoutePosList().size() ? StrongholdMgrMod::Inst().GetObject(RoutePosList()[index].preId) : nullptr;
}

bool MapSingle::IsStateAndMarchTypes(int64_t mask, std::optional<std::span<const int32_t>> marchTypes) const {
  // Without a list any march type will do; with an empty one none does.
  return IsState(mask) && (!marchTypes || std::ranges::count(*marchTypes, MarchType()));
}

MapSingle::StatusRow MapSingle::HMarchStateCfg() {
  // A lookup that found nothing is tried again at the next call.
  if (!status_) SetHMarchStateCfg();
  return status_;
}

void MapSingle::SetHMarchStateCfg() {
  // lastStatus_ moves on only when the row really changes, so repeated calls don't overwrite the
  // previous status.
  if (auto* row = MarchStateMod::Inst().GetStatusNewTable(this); row != status_) lastStatus_ = std::exchange(status_, row);
}

// Negative once the end has passed.
int32_t MapSingle::MillisLeft() const { return int32_t(host::WrapSub(EndMillMS, Now())); }

// The share already waited: from 1000 to 5000, at 2000 there are 3000 of 4000 left, which gives
// 0.25. With equal start and end it is 1.
float MapSingle::WaitProgress() const { return 1 - Share(Between(Now(), EndMillMS), Between(StartMillMS, EndMillMS)); }

float MapSingle::Progress() const {
  if (IsState(C::MSB_PickupDrop)) return WaitProgress();
  if (IsState(C::MSB_Going)) return Share(Between(Now(), ReachTimeMS()), Between(SyncStateTime(), ReachTimeMS()));
  // -1 tells that there is nothing to measure in this state.
  return -1;
}

// In seconds, with fractions in the two states named; other states get the count rounded up to
// whole ones.
float MapSingle::ProgressReachTime() const {
  if (IsState(C::MSB_PickupDrop)) return Between(Now(), EndMillMS) * 0.001f;
  if (IsState(C::MSB_Going)) return Between(Now(), ReachTimeMS()) * 0.001f;
  return float(ReachCountDownTime());
}

std::string MapSingle::GetDebugString(bool) const {
  std::string text;
  float distance = 0;
  // The distance adds up along the route, so each point prints its way from the first one, which
  // has 0.
  for (const ::ECS::Zarn::BPVector3* previous = nullptr; const auto& point : RoutePosList()) {
    if (previous) distance += glm::distance(previous->pos, point.pos);
    previous = &point;
    text += host::Format(
        "{0}(disatnce={1},duration={2},reachTime={3},LastFlyPoint={4},FlyPoinId={5}),bezierReverse={6},isBezier={7}、\n",
        Utils::MathUtil::Vector3ToString(point.pos), distance, point.duration, point.reachTime, point.preId, point.curId,
        point.bezierReverse, point.bezier != nullptr);
  }
  auto binary = std::bitset<64>(uint64_t(MarchState())).to_string();
  // Drops the leading zeros: 6 prints as 110. For a state of 0 no '1' is found, and the limit
  // keeps the last digit, so 0 is printed.
  binary.erase(0, std::min(binary.find('1'), binary.size() - 1));
  const Vec3 here = Position(), &synced = SyncPosition();
  text += host::Format(" maxDistance={0}", distance);
  text += host::Format(
      " id={0} version={1} DataSerialNum={2} node={3} ControlQueueIndex={4} position=({5},{6},{7}) SyncStateTime={8} StartMill={9} EndMill={10} ",
      id, version, DataSerialNum(), node, ControlQueueIndex, here.x, here.y, here.z, SyncStateTime(), StartMillMS, EndMillMS);
  text += host::Format(" SyncPos=({0},{1},{2}),marchType={3},marchState={4}->{5},LogicVisible={6}", synced.x, synced.y, synced.z,
                       MarchType(), MarchState(), binary, LogicVisible());
  text += host::Format(",enterMapPos={0},CurPathIndex={1},SyncRouteIndex={2},direction={3},ReachTimeMS={4}, ",
                       Utils::MathUtil::Vector3ToString(EnterMapPos()), CurRouteIndex(), _routePathData->SyncRouteIndex(),
                       host::ToEuler(Rotation()).y, ReachTimeMS());
  return text + host::Format("SyncPosTimeMS={0},TotalTimeMS={1},Speed={2}", _routePathData->SyncPosTimeMS(),
                             _routePathData->TotalTimeMS(), Speed());
}

}  // namespace SlgGame
