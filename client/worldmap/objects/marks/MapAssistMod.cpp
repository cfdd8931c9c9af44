/*
 * Sends the player's mark requests to the server and passes the replies to MapAssistData. Requests
 * change no stored mark; the store follows only when a reply arrives, and replies are dropped
 * while the map is not loaded. It also caches the config rows on offer and derives the alliance
 * red point from the marks' new flags.
 */
#include "worldmap/objects/marks/MapAssistMod.h"

#include <algorithm>

#include "config/CommonParam.h"
#include "config/tables/TableMap_Mark.h"
#include "engine/core/D.h"
#include "facade/MapAssist.h"
#include "facade/Wiring.h"
#include "messages/game/MsgDef.h"
#include "messages/game/alliance.h"
#include "messages/game/basics.h"
#include "messages/game/features.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/constants/CommonGameParams.h"
#include "worldmap/objects/constants/GameConst.h"
#include "worldmap/objects/marks/MapAssistData.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {

using namespace Message;

namespace {

std::vector<int32_t> RowsOf(int32_t markType) {
  std::vector<int32_t> ids;
  for (const auto* row : TableMain::TableMap_Mark::Query().Key_MarkType(markType).Read())
    if (row) ids.push_back(row->id);
  return ids;
}

Held<CSMapMarker> Request(MapAssistData::Operation operation, bool alliance) {
  auto request = CSMapMarker::New();
  request->OptType(operation);
  request->Alliance(alliance);
  return request;
}

}  // namespace

MapAssistMod& MapAssistMod::Inst() {
  static auto* inst = new MapAssistMod;
  return *inst;
}

void MapAssistMod::Wire(bool on) {
  // The same list serves connecting and disconnecting, so a handler added here is also removed by
  // Dispose.
  const Wiring wire{on};
  wire(MsgDef::SCMapMarker, {this, &MapAssistMod::OnSCMapMarker});
  wire(MsgDef::SCMusterAlncMember, {this, &MapAssistMod::OnSCMusterAlncMember});
}

const std::vector<int32_t>& MapAssistMod::BookMarkCfgIdList() {
  // Read once and kept until Dispose resets it.
  if (!_bookMarkCfgIdList) _bookMarkCfgIdList = RowsOf(1);
  return *_bookMarkCfgIdList;
}

const std::vector<int32_t>& MapAssistMod::GetAlncMarkCfgIdList(eMarkPopupShowType type) {
  // The exchange stores the new type and compares the old one in a single step. Asking for Common,
  // Common, Alnc1v1 reads the rows of type 2, reuses them, then reads those of type 3. The
  // returned reference is to the one shared list, so its contents change when another type is
  // asked for.
  if (std::exchange(cacheType, type) != type)
    _alncMarkCfgIdList = RowsOf(type == eMarkPopupShowType::Common ? 2 : type == eMarkPopupShowType::Alnc1v1 ? 3 : 0);
  return _alncMarkCfgIdList;
}

int32_t MapAssistMod::BookMarkLimit() const { return CommonParam<int32_t>::GetValue(CommonGameParams::SignMax); }

int32_t MapAssistMod::AlncMarkLimit() const { return CommonParam<int32_t>::GetValue(CommonGameParams::AllianceSignMax); }

void MapAssistMod::ReqInitData() {
  ClearAlncMarkRedPoint();
  ReqAllMapMark(false);
  ReqAllMapMark(true);
}

void MapAssistMod::ReqAllMapMark(bool alliance) {
  // The alliance list also needs an alliance id above zero; bookmarks need just the loaded map.
  if (!MapModMain::Inst().IsLoaded || (alliance && PlayerBaseDataMain::Inst().AllianceId <= 0)) return;
  Facade::Message::PushMsg(Request(MapAssistData::All, alliance));
}

void MapAssistMod::ReqDeleteMapMark(int64_t markID, bool alliance) {
  auto request = Request(MapAssistData::Delete, alliance);
  request->MarkerId(markID);
  request->ServerId(PlayerBaseDataMain::Inst().CurrentServerID());
  request->MapId(PlayerBaseDataMain::Inst().MapInstanceID);
  Facade::Message::PushMsg(request);
}

void MapAssistMod::ReqUpdateMapMark(int32_t cfgId, std::string_view content, const host::Vec3& pos, bool isUpdate, int64_t markID,
                                    bool alliance) {
  auto request = Request(isUpdate ? MapAssistData::Update : MapAssistData::Add, alliance);
  auto marker = MapMarkerMsg::New();
  marker->ServerId(PlayerBaseDataMain::Inst().CurrentServerID());
  marker->MapConfId(PlayerBaseDataMain::Inst().MapConfID);
  marker->CfgId(cfgId);
  marker->Content(content);
  marker->Pos(MapUtils::ClientPosToMsgMapPos(pos));
  // An alliance has each sort of mark once.
  if (isUpdate) {
    request->MarkerId(markID);
  } else if (alliance) {
    request->MarkerId(cfgId);
    marker->MarkerId(cfgId);
  }
  request->Marker(marker);
  Facade::Message::PushMsg(request);
}

bool MapAssistMod::ReqMusterAlncMember() {
  const MapMarkInfo* mark = MapAssistData::Inst().MusterMark();
  if (!mark) return VlkGame::D::Error("Get Alnc MapMarkInfo Error"), false;
  auto marker = MapMarkerMsg::New();
  marker->ServerId(PlayerBaseDataMain::Inst().DestServerId);
  // The mark's position is flat: its y becomes the z of the world position, with height 0.
  marker->Pos(MapUtils::ClientPosToMsgMapPos({mark->Pos.x, 0, mark->Pos.y}));
  auto request = CSMusterAlncMember::New();
  request->Marker(marker);
  Facade::Message::PushMsg(request);
  // True means that the request was sent. The muster time changes only with a successful reply.
  return true;
}

void MapAssistMod::OnSCMapMarker(const Facade::Message::Object& message) {
  // A message of another type casts to null and is ignored.
  if (auto* reply = MessageAs<SCMapMarker>(message); reply && MapModMain::Inst().IsLoaded) MapAssistData::Inst().Recv(*reply);
}

void MapAssistMod::OnSCMusterAlncMember(const Facade::Message::Object& message) {
  auto* reply = MessageAs<SCMusterAlncMember>(message);
  if (reply && MapModMain::Inst().IsLoaded && reply->Code() == GameConst::Ret_OkCode)
    MapAssistData::Inst().UpdateAlncTime(reply->LastMusterTime());
}

void MapAssistMod::CalcAlncMarkRedPoint() {
  const bool lit = std::ranges::any_of(MapAssistData::Inst().AlncMarkInfos(), [](MapMarkInfo* mark) { return mark->NewMark(); });
  // The field is written before the event, so listeners read the new value, and the event is
  // raised only when the light flips.
  if (std::exchange(_alncMarkRedPoint, lit) != lit) Facade::MapAssist::OnAlncMarkRedPointChanged();
}

void MapAssistMod::ClearAlncMarkRedPoint() {
  if (!_alncMarkRedPoint) return;
  // Passing false for `check` just writes the flag. With three marks the list is thus scanned once
  // by the call below, not after every change.
  for (MapMarkInfo* mark : MapAssistData::Inst().AlncMarkInfos()) mark->SetNewMark(false, false);
  CalcAlncMarkRedPoint();
}

}  // namespace SlgGame
