// The player's castle, and those of his alliance.
#include "facade/Alliance.h"
#include "facade/Common.h"
#include "facade/Game.h"
#include "facade/Wiring.h"
#include "game/GameState.h"
#include "messages/game/MsgDef.h"
#include "messages/game/alliance.h"
#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "messages/game/map_sync.h"
#include "platform/LogEventKey.h"
#include "util/D2.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/home/CollapsibleMod.h"
#include "worldmap/objects/home/CollapsibleRoot.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/kinds/castle/MapCastleContent.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

using namespace Message;
using Analytics::LogEventKey;
using VlkGame::D;
using Bit = DataRefreshedBitFlag;

namespace {

// Looks after the player's own castle, Player().MyCastle, and those of his alliance, which
// _myAllianceCastleMap holds by object id. Server messages enter through the OnSC handlers, which
// check them and then create, move, rekey or drop castles in the registry. Castles taken in here
// get the serial number kForever, and LetAge takes it back when a member leaves or the player
// quits. What is shown follows through RefreshData, mostly with a mask of what changed. A member
// list counts as complete only if ReqAllianceMemberCastleData asked for it first.
PlayerBaseDataMain& Player() { return PlayerBaseDataMain::Inst(); }

bool OnThisMap(const AlncSimpleCastle& castle) {
  return castle.MapConfId() == Player().MapConfID && castle.MapId() == Player().MapInstanceID;
}

bool OnThisServerAndMap(const AlncSimpleCastle& castle) {
  return castle.ServerId() == Player().CurrentServerID() && OnThisMap(castle);
}

void RefreshRelation(MapCastle& castle) {
  // The castle works out its relation anew and reports whether it differs, so an unchanged one
  // costs no redraw.
  if (castle.RefreshRelation()) castle.RefreshData(true, Bit::RelationChanged | Bit::PositionChanged);
}

// One that was kept wherever it stands goes with the view from now on.
void LetAge(MapCastle& castle) {
  const auto& registry = MapObjMgrMod::Inst();
  // A castle with an ordinary serial number is left alone, since it already ages with the view.
  // One with kForever is treated as if last seen in the latest complete LOD2 view.
  if (castle.DataSerialNum() == registry.kForever) castle.DataSerialNum(registry.LastCompleteSerialNumInLod2());
}

// Traces and logs only. The castle stays in use even if its owner is 0 or somebody else.
void TraceWrongOwner(int64_t owner) {
  if (owner == 0) {
    Facade::Game::TraceEventLog(LogEventKey::loginDealCastleDataError1);
    D::Error("[MapObjDataHandler.OnSCRetPlayerCastle] mapObj.PlayerId == 0");
  } else if (owner != Player().PlayerId) {
    Facade::Game::TraceEventLog(LogEventKey::loginDealCastleDataError2);
    D::Error("[MapObjDataHandler.OnSCRetPlayerCastle] mapObj.PlayerId({0}) != {1}", owner, Player().PlayerId);
  }
}

}  // namespace

// Moves a held object to another id without making a new one, so pointers to it stay good. The
// result says whether oldId was held, which makes equal ids a success with nothing done.
bool MapObjMgrMod::ChangeObjId(int64_t oldId, int64_t newId) {
  MapObjBase* obj = GetMapObj(oldId);
  if (!obj || oldId == newId) return obj;
  // Whoever holds the new id must go first. Then both indexes drop the old key while obj->id still
  // matches it, because AddMapObj files the object under whatever obj->id says.
  RemoveMapObj(newId);
  _mapObjMap.Remove(oldId);
  ClassOf(*obj).group.Remove(oldId);
  obj->id = newId;
  AddMapObj(obj);
  // Members are keyed by object id, so the entry moves along. The cached list holds pointers,
  // which do not change, and needs no rebuild for this.
  if (auto member = _myAllianceCastleMap.extract(oldId)) _myAllianceCastleMap[newId] = member.mapped();

  // The layer is needed to rename the node and content on screen. For kinds other than city and
  // castle it stays null, and RekeyShown then deals with the army ids alone.
  Velkin::BigSceneFx::Layer* layer = obj->ObjType() == eMapObjType::City ? MapModMain::Inst().LayerCity.get() : nullptr;
  if (auto* castle = dynamic_cast<MapCastle*>(obj)) {
    if (auto* root = Collapsiable::CollapsibleMod::Inst().ChangeCollapsibleRootID(oldId, newId))
      root->ChangeModelObjId(oldId, newId, Collapsiable::CollapseModelTag::OuterMainBuilding);
    if (castle->Content()) castle->Content()->BaseResProxy->ReAddClickInfo();
    layer = MapModMain::Inst().LayerMapCastle;
  }
  if (obj->node) RekeyShown(*obj, oldId, layer);
  return true;
}

void MapObjMgrMod::ReqPlayerCastleData(bool isLoading) {
  if (isLoading) {
    // Both flags are good for one trace each. OnSCRetPlayerCastle uses up the first as soon as a
    // reply arrives, and the second only once a reply has passed its checks, so one that is turned
    // away there leaves the second armed.
    _recordPoint1 = _recordPoint2 = true;
    Facade::Game::TraceEventLog(LogEventKey::loginReqCastleData);
  }
  D2::LogImportant("ReqPlayerCastleData ");
}

void MapObjMgrMod::OnSCRetPlayerCastle(const Msg& message) {
  if (std::exchange(_recordPoint1, false)) Facade::Game::TraceEventLog(LogEventKey::loginResponseCastleData);
  Facade::Common::OnGotLoginCharData("SCRetPlayerCastle");
  if (CheckMapMsgNeedCached(MsgDef::SCRetPlayerCastle, message)) return;
  const auto* reply = MessageAs<SCRetPlayerCastle>(message);
  const MapObject* record = reply ? reply->PlayerCatle() : nullptr;
  const MapCastle* known = Player().MyCastle;
  D2::LogImportant(Format("OnSCRetPlayerCastle msgid={0} isMyCastelDataNull={1} GameState={2} CurMapConfID = {3}",
                          MsgDef::SCRetPlayerCastle, !known, GameState::CurrentStateName(), Player().MapConfID));

  // These checks apply only when a castle is already known. A record for another map is dropped
  // silently, one from another server with an error. If the castle has a new id it is rekeyed
  // before the update, which would otherwise not find it and would make a second one.
  if (const auto* header = record ? record->ObjHeader() : nullptr; known && header) {
    if (!Player().MapConfID.empty() && Player().MapConfID != header->MapConfId()) return;
    if (header->ServerId() != Player().CurrentServerID())
      return D::Error("收到非 同服ID CurrentServerID = {0}  objServerId = {1}", Player().CurrentServerID(), header->ServerId());
    // After a clear the old id may be somebody else's.
    if (IdOf(record) && GetMapObj(known->id) == known) ChangeObjId(known->id, IdOf(record));
  }
  const bool traced = std::exchange(_recordPoint2, false);
  // The last argument asks for the map check only if a castle was known. The first castle is
  // therefore accepted whatever its map, though its server must still match. No refresh list is
  // needed, as RefreshData follows at once.
  if (MapObjBase* castle =
          record ? UpdateOrCreateMapObject(*record, kForever, RefreshListType::None, false, known != nullptr) : nullptr) {
    missedOwnCastle_ = nullptr;  // this is newer
    if (traced) TraceWrongOwner(castle->PlayerId());
    castle->ForceInVisible(false);
    castle->RefreshData(true);
    OnAllianceEnemyChange();  // whoever marches there is one
  } else {
    D::Error("[MapObjDataHandler.OnSCRetPlayerCastle] create mapobj return null!");
    if (traced) Facade::Game::TraceEventLog(LogEventKey::loginDealCastleDataError3);
  }
}

// Keeps just the position of the castle on the origin server. No map object is made for it.
void MapObjMgrMod::OnSCSyncPlayerOriginServerCastle(const Msg& message) {
  const auto* sync = MessageAs<SCSyncPlayerOriginServerCastle>(message);
  if (!sync) return D::Error("SCSyncPlayerOriginServerCastle msg error!");
  if (sync->PlayerCatle() && sync->PlayerCatle()->ObjHeader())
    Player().OriginalCastlePos = MapUtils::MsgMapPosToClientPosV3(sync->PlayerCatle()->ObjHeader()->Pos());
}

void MapObjMgrMod::ReqAllianceMemberCastleData() {
  const int64_t alliance = Player().AllianceId;
  if (alliance == _lastReqAllianceMemberCastleDataId) return;
  // The id is stored even when it is 0, so that a later return to the same alliance asks again.
  // Calls with 7, 7, 0, 7 send a request for the first and the last.
  _lastReqAllianceMemberCastleDataId = alliance;
  if (alliance <= 0) return;
  awaitsMembers_ = true;
  Facade::Message::PushMsg(CSRequestAlncCastleList::New());
}

void MapObjMgrMod::OnSCRetAlncCastleList(const Msg& message) {
  const auto* list = MessageAs<SCRetAlncCastleList>(message);
  // These checks come before awaitsMembers_ is used up, so a refused or cached list does not pass
  // for the answer.
  if (!list || list->Param() != 0 || CheckMapMsgNeedCached(MsgDef::SCRetAlncCastleList, message)) return;
  if (list->HasLeaderPlayerId()) Player().AllianceMasterId = list->LeaderPlayerId();
  // Those that the answer lacks have left, or stand elsewhere. Any list that follows only adds: it may tell of the rest.
  std::set<int64_t> gone;
  // Starts with all members and strikes out those the answer confirms. With 1, 2, 3 held and an
  // answer of 2, 3, 4, castle 4 is added and 1 is left to be removed. When no answer is awaited
  // the set stays empty and nobody is removed.
  if (std::exchange(awaitsMembers_, false))
    for (auto [id, castle] : _myAllianceCastleMap) gone.insert(id);
  for (const AlncSimpleCastle* entry : list->CastlelistList())
    if (entry->Playerid() != Player().PlayerId && OnThisServerAndMap(*entry))
      if (const MapCastle* castle = AddMember(*entry, list->AlncId())) gone.erase(castle->id);
  for (const int64_t id : gone) RemoveMyAllianceCastle(id);
  Facade::Alliance::OnAllianceListInit();
}

MapCastle* MapObjMgrMod::AddMember(const AlncSimpleCastle& entry, int64_t allianceId) {
  MapCastle* castle = GetOrCreateCastle(entry, allianceId);
  if (castle) {
    AddMyAllianceCastle(castle);
    // kForever keeps a member registered wherever it stands. RefreshListType::None avoids a second
    // refresh, since the next line does it directly.
    SerializeMapObject(castle, RefreshListType::None, kForever);
    castle->RefreshData(true);
  }
  return castle;
}

MapCastle* MapObjMgrMod::GetOrCreateCastle(const AlncSimpleCastle& record, int64_t allianceId) {
  if (!record.SimpleObj()) return D::Error("消息格式错误 没有 SimpleMapObj)"), nullptr;
  const int64_t id = record.SimpleObj()->ObjId();
  MapCastle* castle = GetOrCreateMapObj<MapCastle>(id);
  // A record that can't be loaded removes the castle even if it was held before, so callers get
  // either a loaded castle or null.
  if (castle && !castle->LoadData(record, allianceId)) {
    RemoveMapObj(id);
    return nullptr;
  }
  return castle;
}

void MapObjMgrMod::OnSCAlncCastleUpdate(const Msg& message) {
  const auto* update = MessageAs<SCAlncCastleUpdate>(message);
  if (!update || CheckMapMsgNeedCached(MsgDef::SCAlncCastleUpdate, message)) return;
  // An exception from a listener or from loading ends here with a log entry and does not reach
  // whoever dispatched the message.
  try {
    HandleSCAlncCastleUpdate(*update);
  } catch (...) {
    D::Error("[HandleSCAlncCastleUpdate] Exception: {0} GameState={1}", host::ExceptionText(), GameState::CurrentStateName());
  }
}

void MapObjMgrMod::HandleSCAlncCastleUpdate(const SCAlncCastleUpdate& update) {
  const AlncSimpleCastle* entry = update.AlncCastle();
  if (!entry || !entry->SimpleObj()) return;
  const int64_t id = entry->SimpleObj()->ObjId();
  const MapCastle* own = Player().MyCastle;
  // The player's own castle has its own reply and must not be counted among the members.
  if (own && own->id == id) return;
  if (update.UpdateType() == eACUT_ADD) {
    // Additions wait for the player's own castle to be known, and listeners hear only of a castle
    // that was really taken in.
    if (own && OnThisServerAndMap(*entry) && AddMember(*entry, 0)) Facade::Alliance::OnAllianceMemberAdd(id);
  } else if (update.UpdateType() == eACUT_MOVE) {
    auto* castle = GetMapObj<MapCastle>(id);
    if (!castle || !OnThisMap(*entry) || !entry->Pos()) return;
    castle->RefreshPosition(*entry->Pos());
    Facade::Alliance::OnAllianceMemberPosChange(id);
  } else if (update.UpdateType() == eACUT_REMOVE) {
    RemoveMyAllianceCastle(id);
    Facade::Alliance::OnAllianceMemberRemove(id);
  }
}

void MapObjMgrMod::AddMyAllianceCastle(MapCastle* castle) {
  // A castle that is already a member leaves the list clean and is not refreshed again.
  if (!_myAllianceCastleMap.emplace(castle->id, castle).second) return;
  _myAllianceCastleListDirty = true;
  RefreshRelation(*castle);
}

// Ends the membership but not the object: the castle stays in the registry, without alliance and
// with an ordinary serial number, until the view lets go of it. An id that is no member does
// nothing.
void MapObjMgrMod::RemoveMyAllianceCastle(int64_t id) {
  const auto member = _myAllianceCastleMap.extract(id);
  if (!member) return;
  _myAllianceCastleListDirty = true;
  MapCastle& castle = *member.mapped();
  castle.SetAllianceId(0);
  LetAge(castle);
  RefreshRelation(castle);
}

// The list is rebuilt only after the members have changed. The reference is to the shared list, so
// a caller that might change members while walking it should take a copy.
const std::vector<MapCastle*>& MapObjMgrMod::GetMyAllianceCastle() {
  if (std::exchange(_myAllianceCastleListDirty, false)) {
    _myAllianceCastleList.clear();
    for (auto [id, castle] : _myAllianceCastleMap) _myAllianceCastleList.push_back(castle);
  }
  return _myAllianceCastleList;
}

MapCastle* MapObjMgrMod::GetCastle(int64_t id) const {
  auto found = _myAllianceCastleMap.find(id);
  return found == _myAllianceCastleMap.end() ? nullptr : found->second;
}

// The map is keyed by castle id, not player id, hence the search. The player's own castle is
// answered first because the member handlers leave it out of the map.
MapCastle* MapObjMgrMod::GetMyAllianceCastleIdByPlayerId(int64_t playerId) {
  if (playerId == Player().PlayerId) return Player().MyCastle;
  for (auto [id, castle] : _myAllianceCastleMap)
    if (castle->PlayerId() == playerId) return castle;
  return nullptr;
}

void MapObjMgrMod::AllianceMemberPosChange(int64_t id) {
  if (MapCastle* castle = GetCastle(id)) castle->RefreshData(true, Bit::PositionChanged);
}

void MapObjMgrMod::OnSCLeaderChange(const Msg& message) {
  const auto* change = MessageAs<SCLeaderChange>(message);
  if (!change) return;
  // The new leader has to be stored before AllianceLeaderChange runs, which compares castles with
  // both the previous and the stored one.
  const int64_t previous = std::exchange(Player().AllianceMasterId, change->LeaderPlayerId());
  AllianceLeaderChange(previous);
  Facade::Alliance::OnAllianceLeaderChange(previous, change->LeaderPlayerId());
}

void MapObjMgrMod::AllianceLeaderChange(int64_t previous) {
  // This is a copy, since the own castle is appended and a refresh may change the members. If the
  // lead passes from player 5 to player 9, the castles of 5 and 9 are refreshed and the others are
  // not.
  std::vector<MapCastle*> castles = GetMyAllianceCastle();
  if (Player().MyCastle) castles.push_back(Player().MyCastle);
  for (MapCastle* castle : castles)
    if (castle->PlayerId() == previous || castle->PlayerId() == Player().AllianceMasterId)
      castle->RefreshData(true, Bit::AllianceLeaderChange);
}

void MapObjMgrMod::AllianceFlagChange(const std::string& banner) {
  for (auto [id, castle] : _myAllianceCastleMap) castle->SetTheAllianceFlagData(banner);
}

void MapObjMgrMod::RefreshAll(uint64_t mask) {
  // Goes by slot and reads the count anew each time, as a refresh may add or remove objects. Empty
  // slots read as null.
  for (int slot = 0; slot < _mapObjMap.IndexedListCount(); ++slot) {
    try {
      if (MapObjBase* obj = _mapObjMap[slot]) obj->RefreshData(true, mask);
    } catch (...) {
      D::Error("[MapObjMgrMod.RefreshAll] {0}", host::ExceptionText());  // one that can't show it keeps it from nobody else
    }
  }
}

void MapObjMgrMod::OnJoinAlliance() {
  RefreshAll(Bit::AllianceChanged);
  ReqAllianceMemberCastleData();
}

void MapObjMgrMod::OnQuitAlliance() {
  Player().AllianceMasterId = 0;
  RefreshAll(Bit::AllianceChanged);
  ClearAlncCacheId();
  // Needs the member map, so it comes before ClearAllianceCastleInfo.
  for (auto [id, castle] : _myAllianceCastleMap) LetAge(*castle);
  ClearAllianceCastleInfo();
}

void MapObjMgrMod::OnAllianceEnemyChange() {
  for (int slot = 0; slot < _mapObjMap.IndexedListCount(); ++slot) {
    try {
      MapObjBase* obj = _mapObjMap[slot];
      // Objects without relation info are passed over, and of the rest only those whose relation
      // really changed are refreshed.
      auto* relation = obj ? obj->GetRelationInfo() : nullptr;
      if (relation && relation->RefreshRelation()) obj->RefreshData(true, Bit::RelationChanged);
    } catch (...) {
      D::Error("[MapObjMgrMod_Main:::OnAllianceEnemyChange] Error ! {0}", host::ExceptionText());
    }
  }
}

}  // namespace SlgGame
