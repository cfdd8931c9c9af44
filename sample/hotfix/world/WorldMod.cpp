#include "sample/hotfix/world/WorldMod.h"

#include <charconv>

#include "config/tables/TableMap_Resource.h"
#include "engine/core/D.h"
#include "game/GameState.h"
#include "game/TimeMod.h"
#include "host/base/Clock.h"
#include "localization/Lang.h"
#include "messages/game/MsgDef.h"
#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "messages/game/map_sync.h"
#include "messages/game/marches.h"
#include "net/Net.h"
#include "resources/GameConfig.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/map/MapPlay.h"
#include "sample/hotfix/town/TownMod.h"
#include "ui/framework/facade/UI.h"
#include "worldmap/objects/MapObjMgrMod.h"

using namespace SlgGame::Message;
using VlkGame::D;
using VlkGame::Facade::Net;
using VlkGame::Facade::UI;

namespace SlgGame::Hotfix {
namespace {

constexpr int ConnectSeconds = 10;
constexpr float AskInterval = 5, AskAfterUnits = 12;

int64_t RealTimeMS() { return int64_t(host::Clock::RealTimeNowDouble() * 1000); }

host::Vec2 Units(const Vector2Msg* place) { return place ? host::Vec2(place->X(), place->Y()) / 100.0f : host::Vec2(0); }

template <class T>
const T* As(const Facade::Message::Object& message) {
  return dynamic_cast<const T*>(message.get());
}

}  // namespace

WorldMod& WorldMod::Inst() {
  static WorldMod inst;
  return inst;
}

void WorldMod::Start() {
  UpdateInterval(0.25f);
  Net::OnConnect += {this, &WorldMod::Connected};
  Net::ReConnectSuccess += {this, &WorldMod::Connected};
  Net::ReConnectStart += {this, &WorldMod::Connecting};
  Net::OnConnectError += {this, &WorldMod::Lost};
  Net::ReConnectFailed += {this, &WorldMod::Lost};
  Facade::Message::Reg(MsgDef::SCPong, {this, &WorldMod::OnPong});
  Facade::Message::Reg(MsgDef::SCRetPlayerCastle, {this, &WorldMod::OnCastle});
  Facade::Message::Reg(MsgDef::SCRetSimpleMapData, {this, &WorldMod::OnView});
  Facade::Message::Reg(MsgDef::SCRetFullMapData, {this, &WorldMod::OnObjects});
  Facade::Message::Reg(MsgDef::SCMapObjChanged, {this, &WorldMod::OnChanged});
}

void WorldMod::Dispose() {
  Net::OnConnect -= {this, &WorldMod::Connected};
  Net::ReConnectSuccess -= {this, &WorldMod::Connected};
  Net::ReConnectStart -= {this, &WorldMod::Connecting};
  Net::OnConnectError -= {this, &WorldMod::Lost};
  Net::ReConnectFailed -= {this, &WorldMod::Lost};
  Facade::Message::UnReg(MsgDef::SCPong, {this, &WorldMod::OnPong});
  Facade::Message::UnReg(MsgDef::SCRetPlayerCastle, {this, &WorldMod::OnCastle});
  Facade::Message::UnReg(MsgDef::SCRetSimpleMapData, {this, &WorldMod::OnView});
  Facade::Message::UnReg(MsgDef::SCRetFullMapData, {this, &WorldMod::OnObjects});
  Facade::Message::UnReg(MsgDef::SCMapObjChanged, {this, &WorldMod::OnChanged});
  Forget();
}

void WorldMod::Enter(const std::string& server) {
  Forget();
  server_ = server;
  GameState::EnterState(GameState::ENTERING_MAP);
  UI::ShowUI(ScreenName);
  const std::string& address = GameConfig::TempURL;
  size_t colon = std::min(address.rfind(':'), address.size());
  const char* end = address.data() + address.size();
  uint16_t port = 0;
  if (colon == address.size() || std::from_chars(address.data() + colon + 1, end, port).ptr != end || port == 0) {
    D::Error("[WorldMod.Enter] the game server's address is no IP:PORT: {0}", address);
    return Lost();
  }
  Connecting();
  Net::Connect(address.substr(0, colon), port, ConnectSeconds);
}

void WorldMod::Leave() {
  Forget();
  Net::ForceDisconnect();
  UI::HideUI(ScreenName);
  GameState::EnterState(GameState::LOGIN);
}

void WorldMod::ShowMap() {
  TownMod::Inst().TakeDown();
  if (knowsHome_ && MapMod::Inst().Load(home_)) MapPlay::Inst().Begin();
}

void WorldMod::ShowTown() {
  MapPlay::Inst().End();
  MapMod::Inst().Unload();
  TownMod::Inst().Build();
  TownMod::Inst().Open();
}

void WorldMod::Forget() {
  MapPlay::Inst().End();
  MapMod::Inst().Unload();
  link_ = Link::None;
  objects_.clear();
  knowsHome_ = false;
}

void WorldMod::Connected() {
  if (link_ == Link::None) return;
  link_ = Link::Connected;
  Facade::Message::PushMsg(CSReqPlayerCastle::New());
  Ask();
}

void WorldMod::Update() {
  if (link_ != Link::Connected) return;
  const MapMod& map = MapMod::Inst();
  bool moved = map.IsLoaded() && (glm::distance(map.Looks(), asked_) > AskAfterUnits || map.Level() != askedLevel_);
  if (moved || host::Clock::RealTime() > askedAt_ + AskInterval) Ask();
}

void WorldMod::Ask() {
  auto ping = CSPing::New();
  ping->Tickcount(RealTimeMS());
  Facade::Message::PushMsg(ping);
  askedAt_ = host::Clock::RealTime();
  if (!knowsHome_) return;
  asked_ = MapMod::Inst().IsLoaded() ? MapMod::Inst().Looks() : home_;
  askedLevel_ = MapMod::Inst().Level();
  // The answer comes sorted by the distance from here.
  auto& map = MapObjMgrMod::Inst();
  map._requestingSerialNum = ++serial_;
  map.RequestXPos = int32_t(asked_.x), map.RequestYPos = int32_t(asked_.y);
  auto view = CSReqSimpleMapData::New();
  view->ReqX(int32_t(asked_.x * 100)), view->ReqY(int32_t(asked_.y * 100));
  view->LodLv(askedLevel_), view->SerNum(serial_);
  Facade::Message::PushMsg(view);
}

void WorldMod::OnPong(const Message& message) {
  auto* pong = As<SCPong>(message);
  if (!pong) return;
  int64_t way = std::max<int64_t>(RealTimeMS() - pong->Tickcount(), 0);
  TimeMod::Inst().OnSyncServerTime(pong->ServerTime(), way, pong->Timezone(), true);
  TimeMod::Inst().SeverResponseTimeMs(way);
}

void WorldMod::OnCastle(const Message& message) {
  auto* reply = As<SCRetPlayerCastle>(message);
  if (!reply || !reply->PlayerCatle() || !reply->PlayerCatle()->ObjHeader()) return;
  home_ = Units(reply->PlayerCatle()->ObjHeader()->Pos());
  if (auto* simple = reply->PlayerCatle()->ObjHeader()->SimpleMapObj()) homeId_ = simple->ObjId();
  if (!std::exchange(knowsHome_, true)) ShowMap();
  Ask();
}

// What there is now, with versions: asks for what is new or changed, and forgets the rest.
void WorldMod::OnView(const Message& message) {
  auto* view = As<SCRetSimpleMapData>(message);
  if (!view || view->SerNum() != serial_ || !knowsHome_) return;
  std::vector<int64_t> wanted;
  for (auto* simple : view->SimpleMapObjsList()) {
    auto known = objects_.find(simple->ObjId());
    if (known != objects_.end()) known->second.view = serial_;
    if (known == objects_.end() || known->second.version != simple->Version()) wanted.push_back(simple->ObjId());
  }
  std::erase_if(objects_, [&](auto& object) { return object.second.view != serial_ && (Gone(object.second), true); });
  if (wanted.empty()) return;
  auto request = CSReqFullMapData::New();
  request->SerNum(serial_), request->ObjIdsList(wanted);
  Facade::Message::PushMsg(request);
}

void WorldMod::OnObjects(const Message& message) {
  auto* reply = As<SCRetFullMapData>(message);
  if (!reply || !knowsHome_) return;
  for (auto* object : reply->MapObjsList()) Keep(*object);
  if (GameState::CurrentState() == GameState::ENTERING_MAP) GameState::EnterState(GameState::NORMAL);
}

void WorldMod::OnChanged(const Message& message) {
  auto* change = As<SCMapObjChanged>(message);
  if (!change || !change->MapObj() || !knowsHome_) return;
  auto* head = change->MapObj()->ObjHeader();
  if (change->ChangeType() != eSMOCT_Del) Keep(*change->MapObj());
  else if (head && head->SimpleMapObj())
    if (auto gone = objects_.extract(head->SimpleMapObj()->ObjId())) Gone(gone.mapped());
}

void WorldMod::Keep(const MapObject& object) {
  auto* head = object.ObjHeader();
  if (!head || !head->SimpleMapObj()) return;
  WorldObject now{.id = head->SimpleMapObj()->ObjId(), .version = head->SimpleMapObj()->Version(), .place = Units(head->Pos())};
  if (auto* castle = object.Castle()) {
    now.kind = WorldObject::Castle;
    now.owner = castle->PlayerName();
    now.lord = castle->Playerid();
    now.level = castle->Lv();
  } else if (auto* mine = object.Mine()) {
    now.kind = WorldObject::Mine;
    now.owner = mine->PlayerName();
    if (auto* row = TableMain::TableMap_Resource::Get(mine->MineResId())) {
      now.name = Lang::Get(row->LangResourceName);
      now.level = row->ResourceLevel;
      now.row = mine->MineResId();
    }
  } else if (auto* march = object.HMarch(); march && march->Path() && march->Path()->RoutePosList().size() > 1) {
    auto route = march->Path()->RoutePosList();
    now.kind = WorldObject::March;
    now.owner = march->PlayerName();
    now.lord = march->PlayerId();
    now.place = Units(route[0]), now.target = Units(route[route.size() - 1]);
    now.reach = int64_t(march->Path()->ReachTime()) * 1000;
    now.duration = std::max<int64_t>(int64_t(march->Path()->TotalTime()) * 1000, 1);
    now.back = march->MarchState() == HS_BACKING;
  } else {
    return;
  }
  now.view = serial_;
  int64_t id = now.id;
  Changed(objects_[id] = std::move(now));
}

}  // namespace SlgGame::Hotfix
