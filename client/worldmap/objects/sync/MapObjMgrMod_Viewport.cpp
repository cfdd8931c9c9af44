// When the server is asked what is in view.
#include "config/CommonParam.h"
#include "facade/Game.h"
#include "facade/Wiring.h"
#include "facade/World.h"
#include "game/GameState.h"
#include "host/base/Clock.h"
#include "messages/game/map_sync.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/constants/CommonGameParams.h"
#include "worldmap/objects/kinds/client/InstanceObjMod.h"
#include "worldmap/objects/kinds/moving/MarchStateMod.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/Scene.h"

namespace SlgGame {

using host::Clock;
using host::Vec2;
using host::Vec3;

namespace {

constexpr int32_t kFarthestViewLod = 7;

int32_t ViewLod() { return MapModMain::Inst().ViewLod; }
bool IsLoaded() { return MapModMain::Inst().IsLoaded; }
int64_t CurrentInstance() { return InstanceObjMod::Inst().InstanceId; }

// A little beyond the edge counts as on it.
bool ClampToWorld(float& value) {
  // The range test is negated so that a NaN is refused as well. A value of -12 is moved to 0 and
  // passes, while -25 is refused and stays as it was.
  constexpr float kSlack = 20;
  if (!(value > -kSlack && value < MapUtils::WorldSize + kSlack)) return false;
  value = std::clamp(value, 0.0f, MapUtils::WorldSize);
  return true;
}

// With no castle at hand -1 is compared, so the castle's data is asked for under any other server
// number.
bool LacksOwnCastle(const MapObjBase* castle, int32_t serverId) { return (castle ? castle->AscriptionServerID : -1) != serverId; }

// Yields null while the map is not loaded, for a message of another type, and for a serial below
// 1. Only the last is logged, so handlers need just one null test.
template <class Reply>
const Reply* ValidReply(const MapObjMgrMod::Msg& message, const char* handler, int32_t requested) {
  const Reply* reply = IsLoaded() ? MessageAs<Reply>(message) : nullptr;
  if (!reply || reply->SerNum() > 0) return reply;
  VlkGame::D::Error("{0} 批号非法:{1}, 当前请求批号={2}", handler, reply->SerNum(), requested);
  return nullptr;
}

}  // namespace

bool MapObjMgrMod::stRefreshViewportRequest::Different(const stRefreshViewportRequest& other) const {
  // Shifts of less than one unit on both axes count as the same place; a change of level or
  // instance always makes a difference.
  const Vec2 apart = glm::abs(CenterPos - other.CenterPos);
  return Lod != other.Lod || InstanceId != other.InstanceId || apart.x >= 1 || apart.y >= 1;
}

void MapObjMgrMod::OnViewPosChanged(const Vec3&, const Vec3& targetPos) {
  if (BigScene()->currentKnow.IsFollowing) _checkingDraggingMoveFinished = false;  // the view won't rest
  // A finger on the map or a glide being watched silences this path; OnTouchMoved and
  // CheckingDraggingMoveFinished ask instead.
  if (EnableViewportRequest && !_isTouch && !_checkingDraggingMoveFinished) ReqRefreshViewport(targetPos.x, targetPos.z, MapLod());
}

void MapObjMgrMod::OnLodChanged(int lod) {
  if (EnableViewportRequest && lod != 1) AskAtViewPos(lod);
}

void MapObjMgrMod::OnTouchBegin(int, int) {
  if (!IsLoaded()) return;
  _isTouch = true;
  _syncPosOnTouchMovedTime = Clock::RealTime();
  _checkingDraggingMoveFinished = false;
}

void MapObjMgrMod::OnTouchMoved(int, int) {
  if (!IsLoaded() || !EnableViewportRequest || GameState::HomeState() != EHomeState::OutHome) return;
  // The 0.3 seconds run from the time OnTouchBegin noted, so a short flick asks for nothing while
  // the finger is down.
  if (Clock::RealTime() - _syncPosOnTouchMovedTime > 0.3f) AskAtViewPos(MapLod());
}

void MapObjMgrMod::OnTouchEnd(int, int, bool isMoving) {
  if (!IsLoaded()) return;
  // Cleared before the next test, because a return with the flag still set would keep
  // OnViewPosChanged silent after the finger has gone.
  _isTouch = false;
  if (!EnableViewportRequest || GameState::HomeState() != EHomeState::OutHome) return;
  if (isMoving) {
    Facade::Game::AddNextFrameExecute({this, &MapObjMgrMod::SendViewportRefreshOnTouchEnd});
    _checkingDraggingMoveFinished = true;
  } else if (!_checkingDraggingMoveFinished) {
    AskAtViewPos(MapLod());  // a tap may have stopped a glide
  }
}

// The view rests once two checks in a row find it within 0.01 of the noted position on x and z.
// That position is renewed only by a larger move, so a slow creep adds up: steps of 0.006 and
// 0.006 make 0.012 and start the count again.
void MapObjMgrMod::CheckingDraggingMoveFinished() {
  if (!_checkingDraggingMoveFinished) {
    _lastCheckMoveCounter = 0;
  } else if (const Vec3 moved = host::Abs(ViewPos() - _lastCheckingViewPos); moved.x >= 0.01f || moved.z >= 0.01f) {
    _lastCheckingViewPos = ViewPos();
    _lastCheckMoveCounter = 0;
  } else if (++_lastCheckMoveCounter >= 2) {
    _checkingDraggingMoveFinished = false;
    AskAtViewPos(MapLod());
  }
}

// Asks for where a short glide will end; a long one is left to the drag check.
void MapObjMgrMod::SendViewportRefreshOnTouchEnd() {
  if (!IsLoaded()) return;
  const float step = std::max(Clock::DeltaTime(), 0.033f);
  float time = 0, sum = 0, left;
  // Adds up a speed that decays exponentially, until 1% is left or two seconds have passed. With
  // steps of 0.033 this takes 21 rounds and gives about 0.133 seconds' worth of the release speed:
  // 60 glides some 8 units, 90 some 12.
  do {
    time += step;
    sum += left = std::exp(-6.66f * time);
  } while (time < 2 && left > 0.01f);
  const Vec3 glide = BigScene()->currentKnow.ReleaseSpeed * sum * step;
  // The squared length is compared, so the limit is 10 units.
  if (glm::dot(glide, glide) < 100) ReqRefreshViewport(ViewPos().x + glide.x, ViewPos().z + glide.z, MapLod());
}

// With force the request goes out at once. Otherwise it only replaces the one noted before, and
// SendPendingRequest later takes the newest, so a burst of calls costs one message.
void MapObjMgrMod::ReqRefreshViewport(float x, float z, int32_t lod, bool force) {
  if (lod < 1 || MapModMain::Inst().DisableRefreshViewPort) return;
  _recentlyRefreshViewPortInfo.CenterPos = {x, z};
  if (force) ReqSimpleObjData(x, z, lod, ViewLod());
  else _recentlyRefreshViewPortInfo = {true, {x, z}, lod, CurrentInstance()};
}

void MapObjMgrMod::SendPendingRequest(double now) {
  float interval = 0.2f;
  if (MarchStateMod::Inst().InFollowMapObject()) interval = 0.5f;
  const bool queueIdle = !Facade::Message::CheckMsgQueueIdle || Facade::Message::IsMsgQueueIdle();
  // Returning here leaves the noted request in place for a later call.
  if (now - _lastSyncViewPosTime < interval || !queueIdle || !BigScene() || BigScene()->currentKnow.IsMoving) return;
  // Taking the time makes the interval start over, so nothing is sent until a full one has passed
  // after this state was last seen.
  if (MarchStateMod::Inst().InZoruvMove()) return void(_lastSyncViewPosTime = now);
  const stRefreshViewportRequest pending = _recentlyRefreshViewPortInfo;
  _recentlyRefreshViewPortInfo.Valid = false;
  // A view still within the margin leaves _lastSyncViewPosTime alone, so the next one that does
  // leave it need not wait.
  if (!LeavesLastView(pending)) return;
  Facade::Game::OnViewPortChange();
  ReqSimpleObjData(pending.CenterPos.x, pending.CenterPos.y, pending.Lod, ViewLod());
  _lastSyncViewPosTime = now;
  pending.CopyTo(_lastRefreshViewPortInfo);
}

// The server answers for more than the screen shows: within that margin there is nothing new to hear.
bool MapObjMgrMod::LeavesLastView(const stRefreshViewportRequest& pending) const {
  // A higher level is asked for wherever the view stands; an equal or lower one must pass the
  // distance test below.
  if (pending.Lod > _lastRefreshViewPortInfo.Lod) return true;
  static const std::string key = CommonGameParams::ServerViewportSize;
  const auto& sizes = CommonParam<std::vector<float>>::GetValue(key);
  // The parameter is read as pairs of width and height: view levels 0 to 3 use the first, 4 to 6
  // the second, all others the third.
  const size_t pair = ViewLod() >= 0 && ViewLod() <= 3 ? 0 : ViewLod() >= 4 && ViewLod() <= 6 ? 2 : 4;
  const Vec2 moved = glm::abs(pending.CenterPos - _lastRefreshViewPortInfo.CenterPos);
  if (pair + 1 < sizes.size()) {
    // Both areas share a centre, so half the difference lies on each side. If the server covers
    // 100 by 80 and the screen 60 by 50, the view may move 20 and 15 before a new request is due.
    const Vec2 margin = (Vec2(sizes[pair], sizes[pair + 1]) - BigScene()->currentKnow.ViewportWorldSize) * 0.5f;
    if (margin.x > 0 && margin.y > 0) return moved.x > margin.x || moved.y > margin.y;
  }
  // Without a usable margin the limit is one unit below level 3 and two units from there on,
  // compared as squares.
  return glm::dot(moved, moved) > (pending.Lod < 3 ? 1 : 4);
}

bool MapObjMgrMod::CanRefreshView() const {
  return IsLoaded() && !MapModMain::Inst().DisableRefreshViewPort && ViewPos() != Vec3(0);
}

// Asks at once, past the interval and margin of SendPendingRequest, but takes the time so that the
// next pending request keeps its distance.
void MapObjMgrMod::RefreshViewPort(bool careHaveSerial) {
  if (!CanRefreshView()) return;
  const Vec2 centre(ViewPos().x, ViewPos().z);
  _lastSyncViewPosTime = Clock::RealTime();
  ReqSimpleObjData(centre.x, centre.y, MapLod(), ViewLod(), 0, false, careHaveSerial);
  // At the farthest view level without an alliance the older view stays noted, and later requests
  // are still measured against it.
  if (ViewLod() != kFarthestViewLod || PlayerBaseDataMain::Inst().AllianceId > 0)
    _lastRefreshViewPortInfo = {false, centre, MapLod(), 0};
}

void MapObjMgrMod::TryRefreshViewPort(bool careHaveSerial) {
  if (Clock::RealTime() - _lastSyncViewPosTime >= 0.5f) RefreshViewPort(careHaveSerial);
}

void MapObjMgrMod::OnPlayerReconnected() {
  if (!IsLoaded()) return;
  ReqPlayerCastleData(false);
  ReqSimpleObjData(ViewPos().x, ViewPos().z, MapLod(), ViewLod());
}

bool MapObjMgrMod::ReqSimpleObjData(float x, float z, int32_t lod, int32_t viewLod, int32_t fullData, bool, bool careHaveSerial) {
  // A point too far outside ends here, before a serial is used up or the shared message is
  // changed.
  if (!ClampToWorld(x) || !ClampToWorld(z)) return false;
  auto& request = *_msgRequestSimple;
  const int32_t sendLod = viewLod == kFarthestViewLod ? 3 : lod, serialLod = viewLod == kFarthestViewLod ? 2 : lod;
  if (_serialMgr.CurrentHaveSerial()) {
    // z is compared in whole units, so a repeat nearly always goes out: instances and reconnecting count on that.
    if (request.ReqX() == int32_t(x * 100) && request.ReqY() == int32_t(z) && request.LodLv() == sendLod) return false;
    if (careHaveSerial) {
      // There is one slot, so a later request replaces the parked one. OnMapObjDataBatchAllRecved
      // sends it when the batch is complete.
      _cacheRequestInfo = {true, {x, z}, lod, viewLod};
      return false;
    }
  }
  const int32_t server = PlayerBaseDataMain::Inst().WatchServerID(), serial = ++_requestingSerialNum;
  // Positions travel as whole hundredths: 12.5 becomes 1250.
  request.ReqX(int32_t(x * 100));
  request.ReqY(int32_t(z * 100));
  request.LodLv(sendLod);
  request.FullData(fullData);
  request.SerNum(serial);
  request.TargetServerId(server);
  request.SendOwnerCastleInfo(LacksOwnCastle(OwnCastle(), server));
  RequestXPos = int32_t(x);
  RequestYPos = int32_t(z);
  // The serial is made known to both receivers before the message leaves, so its reply finds them
  // ready.
  _serialMgr.StartNewSerail(serial, serialLod, x, z, CurrentInstance(), server);
  HotQueue.StartRecvingSerial(serial, serialLod);
  Facade::Message::SendMsgDirectly(_msgRequestSimple);
  return true;
}

void MapObjMgrMod::ReqDetailObjData(std::span<const int64_t> ids, int32_t serial) {
  auto& request = *_msgRequestDetail;
  request.ObjIdsList(ids);
  request.SerNum(serial);
  // Taken from the latest simple reply, so the details are asked for the instance which that reply
  // described.
  request.InstanceId(MsgRecvedInstancedId);
  request.TargetServerId(PlayerBaseDataMain::Inst().WatchServerID());
  request.SendOwnerCastleInfo(LacksOwnCastle(OwnCastle(), _msgRequestSimple->TargetServerId()));
  Facade::Message::SendMsgDirectly(_msgRequestDetail);
}

void MapObjMgrMod::ReqDetailObjData(int64_t id, int32_t serial) {
  auto& request = *_msgRequestDetail;
  request.ObjIdsList({id});
  request.SerNum(serial);
  request.InstanceId(MsgRecvedInstancedId);
  Facade::Message::SendMsgDirectly(_msgRequestDetail);
}

void MapObjMgrMod::OnSCRetSimpleMapData(const Msg& message) {
  if (auto* reply = ValidReply<Message::SCRetSimpleMapData>(message, "OnSCRetSimpleMapData", _requestingSerialNum)) {
    // Set before Handle, so that a detail request made during it already carries this instance.
    MsgRecvedInstancedId = reply->InstanceId();
    _serialMgr.Handle(*reply);
  }
}

void MapObjMgrMod::OnSCRetFullMapData(const Msg& message) {
  if (auto* reply = ValidReply<Message::SCRetFullMapData>(message, "OnSCRetFullMapData", _requestingSerialNum))
    _serialMgr.Handle(*reply);
}

void MapObjMgrMod::OnMapObjDataBatchAllRecved(int32_t serial) {
  HotQueue.CompleteRecvingSerial(serial);
  // The slot is emptied before the request is made, so if that call parks again, its entry is
  // kept.
  if (const auto parked = std::exchange(_cacheRequestInfo, {}); parked.Valid)
    ReqSimpleObjData(parked.CenterPos.x, parked.CenterPos.y, parked.Lod, parked.ViewLod);
  Facade::World::OnMapObjDataBatchAllRecved(serial);
}

}  // namespace SlgGame
