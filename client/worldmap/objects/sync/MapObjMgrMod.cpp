/*
 * Runs the map's object registry: it connects the handlers of messages, touches and facade hooks,
 * asks the server about the view, and works off queued refreshes and removals in Update. Map
 * messages that come without a loaded map wait in _cachedMsg, and HandleCachedMsg sends them
 * through the message facade again in their order. Clearing depends on the mode: on a reconnect
 * the shown castles and the strongholds stay registered, while otherwise they leave the registry
 * but live on in dropped_ until a later clear.
 */
#include "worldmap/objects/sync/MapObjMgrMod.h"

#include "army/StrategyCenter.h"
#include "engine/core/ClearMode.h"
#include "facade/Alliance.h"
#include "facade/Player.h"
#include "facade/Touch.h"
#include "facade/Wiring.h"
#include "game/GameState.h"
#include "host/base/Clock.h"
#include "messages/game/MsgDef.h"
#include "messages/game/map_sync.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/cities/MapCityMapObj.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/player/PlayerMarchData.h"

namespace SlgGame {

using Message::MsgDef;

int32_t MapObjMgrMod::MaxTypeDataCacheSize = 128, MapObjMgrMod::MarchLineMaxTypeDataCacheSize = 30;
int32_t MapObjMgrMod::MaxSerialNumChg = 4, MapObjMgrMod::MarchLineMaxSerialNumChg = 0;

MapObjMgrMod& MapObjMgrMod::Inst() {
  static auto* inst = new MapObjMgrMod;
  return *inst;
}

MapObjMgrMod::MapObjMgrMod()
    : _msgRequestSimple(Message::CSReqSimpleMapData::New()), _msgRequestDetail(Message::CSReqFullMapData::New()) {}

void MapObjMgrMod::Wire(bool on) {
  using Self = MapObjMgrMod;
  const Wiring wire{on};
  wire(MsgDef::SCRetSimpleMapData, {this, &Self::OnSCRetSimpleMapData});
  wire(MsgDef::SCRetFullMapData, {this, &Self::OnSCRetFullMapData});
  wire(MsgDef::SCMapObjChanged, {this, &Self::OnSCMapObjChanged});
  wire(MsgDef::SCRetPlayerCastle, {this, &Self::OnSCRetPlayerCastle});
  wire(MsgDef::SCBattleResult, {this, &Self::OnSCBattleResult});
  wire(MsgDef::SCRetAlncCastleList, {this, &Self::OnSCRetAlncCastleList});
  wire(MsgDef::SCLeaderChange, {this, &Self::OnSCLeaderChange});
  wire(MsgDef::SCAlncCastleUpdate, {this, &Self::OnSCAlncCastleUpdate});
  wire(MsgDef::SCSyncPlayerOriginServerCastle, {this, &Self::OnSCSyncPlayerOriginServerCastle});
  wire(MsgDef::SCDebugArea, {this, &Self::OnSCDebugArea});
  wire(MsgDef::SCCityDropScore, {this, &Self::OnSCCityDropScore});
  wire(_serialMgr.OnSerialComplete, {this, &Self::OnMapObjDataBatchAllRecved});
  wire(Facade::Player::CastleFlaUpdate, {this, &Self::AllianceFlagChange});
  wire(Facade::Touch::OnSingleTouchBegin, {this, &Self::OnTouchBegin});
  wire(Facade::Touch::OnSingleTouchMoved, {this, &Self::OnTouchMoved});
  wire(Facade::Touch::OnSingleTouchEnd, {this, &Self::OnTouchEnd});
  // All that is told of a touch that a second finger ends, or the phone.
  wire(Facade::Touch::OnSingleTouchEndIgnoreUI, [](int x, int y, bool) { Inst().OnTouchEnd(x, y, false); });
  wire(Facade::Alliance::OnAllianceMemberPosChange, {this, &Self::AllianceMemberPosChange});
  wire(Facade::Alliance::GetAlncCityList, {this, &Self::GetAlncCityList});
}

void MapObjMgrMod::Start() { Wire(true); }
void MapObjMgrMod::Dispose() { Wire(false); }

void MapObjMgrMod::Clear(int mode) {
  ClearCachedMsg();
  ClearAllData(mode);
}

// Clears as for a login and not as for a reconnect, so even the player's own castle leaves the
// registry.
void MapObjMgrMod::OnExitBigScene() { Clear(ClearMode::ForLogin); }

void MapObjMgrMod::Update() {
  // This holds back the queued refreshes and removals too; they stay in their lists until it is
  // lifted.
  if (MapModMain::Inst().DisableRefreshViewPort) return;
  const double now = host::Clock::RealTime();
  CheckingDraggingMoveFinished();
  // Even the same view has other things to tell now.
  if (missedChanges_ && EnableViewportRequest && !IgnoresChanges()) {
    missedChanges_ = false;
    _lastRefreshViewPortInfo = {};
    AskAtViewPos(MapLod());
    // The member is emptied before the handler runs, so a castle message that the handler puts
    // aside again isn't lost.
    if (const Msg castle = std::exchange(missedOwnCastle_, nullptr)) OnSCMapObjChanged(castle);
  }
  if (_recentlyRefreshViewPortInfo.Valid) SendPendingRequest(now);
  // oldestShownSerial_ moves up only at rest: no request pending, no touch or drag going on, and
  // the last request answered. With 12 requested and 11 complete it stays where it is.
  const bool asksAgain = _recentlyRefreshViewPortInfo.Valid || _isTouch || _checkingDraggingMoveFinished;
  if (!asksAgain && _serialMgr.MaxCompleteSerialNum == _serialMgr.MaxRequestSerialNum)
    oldestShownSerial_ = _serialMgr.MaxCompleteSerialNumInLod2;
  DataHandleUpdate();
  HotQueue.Update(ForceCullingNextFrame);
  if (now - _lastGCTime > GCInterval) {
    _lastGCTime = now;
    DoGC();
  }
  // Reset only after HotQueue has read it, so that one request holds for one update.
  ForceCullingNextFrame = false;
}

// By index, since those who hear of a refresh or a removal may add to the lists.
void MapObjMgrMod::DataHandleUpdate() {
  // An object that is in both lists is refreshed once, because the first visit takes its
  // awaitsRefresh_ flag. The flag is cleared before RefreshData, so a listener can queue the
  // object anew.
  for (auto* list : {&_batchRefreshList, &_frameRefreshList}) {
    for (size_t i = 0; i < list->size(); ++i)
      if (MapObjBase* obj = (*list)[i]; std::exchange(obj->awaitsRefresh_, false)) obj->RefreshData(false);
    list->clear();
  }
  // The slot is zeroed before the call, so that nobody who looks through the list during the
  // removal meets the id again.
  for (size_t i = 0; i < _frameDeleteList.size(); ++i) RemoveMapObj(std::exchange(_frameDeleteList[i], 0));
  _frameDeleteList.clear();
}

void MapObjMgrMod::DataHandleClear() {
  ClearAlncCacheId();
  // The next map's first view goes out wherever it lies, and nothing that was meant for this one.
  _recentlyRefreshViewPortInfo = _lastRefreshViewPortInfo = {};
  _cacheRequestInfo = {};
  _batchRefreshList.clear();
  _frameRefreshList.clear();
  _frameDeleteList.clear();
  // Removals that are still scheduled belong to the map being left and mustn't run in the next
  // one.
  lateRemovals_.Cancel();
  leaving_.clear();
  missedChanges_ = false;
  missedOwnCastle_ = nullptr;
  MsgRecvedInstancedId = 0;
  _serialMgr.Clear();
}

MapObjBase* MapObjMgrMod::OwnCastle() { return MapCastle::MyCastle; }

MapObjBase* MapObjMgrMod::CurrentViewOtherCastle() { return MapMainFix::Ask(MapMainFix::HomeOthersData_OtherCastle); }

// An object meets one of three fates. On a reconnect, shown castles and strongholds are skipped
// and stay as they are. In other modes these are unregistered and parked in dropped_, since others
// may still read them. The rest are removed outright in either case.
void MapObjMgrMod::ClearAllData(int clearMode) {
  if (GameState::CurrentState() == GameState::QUIT) return;
  const bool reconnecting = clearMode == ClearMode::ForReconnect;
  MapObjBase* visited = MapMainFix::Ask(MapMainFix::CastleHomeSwitchMod_IsInOtherHomeState) ? CurrentViewOtherCastle() : nullptr;
  auto isShownCastle = [&](MapObjBase* obj) { return obj == OwnCastle() || obj == visited; };
  auto isStillRead = [&](MapObjBase* obj) { return isShownCastle(obj) || dynamic_cast<StrongholdMapObj*>(obj); };

  HotQueue.Clear([&](MapObjBase* obj) { return !(reconnecting && isShownCastle(obj)); });
  DataHandleClear();
  // The list is moved out first, because castles still on show are put back into it while the old
  // entries are walked. What is no longer shown is released now, one clear after it was parked.
  for (MapObjBase* obj : std::exchange(dropped_, {})) isShownCastle(obj) ? dropped_.push_back(obj) : Release(obj);
  // Walked by slot, with the count read anew and empty slots skipped, because the loop takes
  // objects out of the map as it goes.
  for (int slot = 0; slot < _mapObjMap.IndexedListCount(); ++slot) {
    MapObjBase* obj = _mapObjMap[slot];
    if (!obj || (reconnecting && isStillRead(obj))) continue;
    StrategyCenter::Destroy(obj, true);
    if (isStillRead(obj)) {
      Unregister(*obj);
      // A parked object keeps its memory but mustn't carry out steps that were planned for the old
      // map.
      obj->Steps.Cancel();
      dropped_.push_back(obj);
    } else {
      RemoveMapObj(obj->id);
    }
  }
  ClearAllianceCastleInfo();
  _isTouch = _checkingDraggingMoveFinished = false;
}

// True means that the message was kept for later, and the caller must then return without handling
// it, or it would take effect twice.
bool MapObjMgrMod::CheckMapMsgNeedCached(uint32_t msgId, const Msg& message, int32_t msgType) {
  if (MapModMain::Inst().IsLoaded) return false;
  AddCachedMsg(msgId, message, msgType);
  return true;
}

void MapObjMgrMod::AddCachedMsg(uint32_t msgId, const Msg& message, int32_t msgType) {
  // A null message is logged and not stored, so HandleCachedMsg can rely on having one for each
  // entry.
  if (message) _cachedMsg.push_back({msgId, message, msgType});
  else VlkGame::D::Error("AddCachedMsg obj is null! msgId={0}, msgType={1}", msgId, msgType);
}

void MapObjMgrMod::HandleCachedMsg() {
  // The list is emptied before the replay, so a message that has to wait again joins a new list
  // and not the one being walked. Type 0 goes through CallMsg, other types through CallMsgIL.
  for (const auto& [id, message, type] : std::exchange(_cachedMsg, {})) {
    try {
      (type == 0 ? Facade::Message::CallMsg : Facade::Message::CallMsgIL)(id, message);
    } catch (...) {
      VlkGame::D::Error(host::ExceptionText());  // as for a message that comes now: the others are handled all the same
    }
  }
}

// Lists only classes that are grouped, with the count of their group and of their idle pool; empty
// places in classes_ are skipped.
std::string MapObjMgrMod::GetDebugString() const {
  std::string text;
  for (const auto& objClass : classes_)
    if (objClass && objClass->grouped)
      text +=
          Format("{0} 缓存中:{1} 空闲池：{2}\n", host::ShortName(*objClass->type), objClass->group.Count(), objClass->pool.size());
  return text;
}

}  // namespace SlgGame
