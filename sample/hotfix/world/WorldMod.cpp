#include "sample/hotfix/world/WorldMod.h"

#include <charconv>

#include "engine/core/ClearMode.h"
#include "engine/core/D.h"
#include "engine/core/facade/Common.h"
#include "facade/Battle.h"
#include "facade/Game.h"
#include "facade/Player.h"
#include "facade/Territory.h"
#include "facade/UI.h"
#include "facade/Wiring.h"
#include "facade/World.h"
#include "game/GameState.h"
#include "game/TimeMod.h"
#include "host/base/Clock.h"
#include "host/base/Numbers.h"
#include "messages/game/MsgDef.h"
#include "messages/game/map_objects.h"
#include "messages/game/map_sync.h"
#include "messages/game/march_commands.h"
#include "net/MessageDispatch.h"
#include "net/Net.h"
#include "resources/GameConfig.h"
#include "sample/hotfix/cities/CitiesMod.h"
#include "sample/hotfix/map/MapHooks.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/map/MapPlay.h"
#include "sample/hotfix/settings/SettingsMod.h"
#include "sample/hotfix/town/TownMod.h"
#include "ui/framework/facade/UI.h"
#include "util/CommonUtil.h"
#include "util/D2.h"
#include "util/Timer.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/marks/MapAssistData.h"
#include "worldmap/objects/marks/MapAssistMod.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using namespace SlgGame::Message;
using VlkGame::D;
using VlkGame::Facade::Net;
using VlkGame::Facade::UI;

namespace SlgGame::Hotfix {
namespace {

// In seconds. The game stands still while it connects for the first time; later attempts may take longer.
constexpr int ConnectSeconds = 3;
constexpr float PingInterval = 2, Patience = 8, Hiccup = 1.5f, RetryInterval = 5;

int64_t RealTimeMS() { return int64_t(host::Clock::RealTimeNow() * 1000); }

}  // namespace

WorldMod& WorldMod::Inst() {
  static WorldMod inst;
  return inst;
}

void WorldMod::Wire(bool on) {
  const Wiring wire{on};
  wire(Net::OnConnect, {this, &WorldMod::Connected});
  wire(Net::ReConnectSuccess, {this, &WorldMod::Connected});
  wire(Net::ReConnectStart, {this, &WorldMod::Connecting});
  wire(Net::OnConnectError, {this, &WorldMod::Lost});
  wire(Net::ReConnectFailed, {this, &WorldMod::Lost});
  wire(MsgDef::SCPong, {this, &WorldMod::OnPong});
  wire(MsgDef::SCRetPlayerCastle, {this, &WorldMod::OnCastle});
  wire(Facade::World::OnMapObjDataBatchAllRecved, {this, &WorldMod::OnViewComplete});
  WireMapHooks(wire);
}

void WorldMod::Enter(const std::string& server) {
  Forget();
  server_ = server;
  D2::LogingStartTime = host::Clock::Coarse(host::Clock::RealTime());
  GameState::EnterState(GameState::ENTERING_MAP);
  UI::ShowUI(ScreenName, {}, {}, false);  // at once, so that nothing stands bare between the list and the map
  const std::string& address = GameConfig::TempURL;
  size_t colon = std::min(address.rfind(':'), address.size());
  const char* end = address.data() + address.size();
  uint16_t port = 0;
  if (colon == address.size() || std::from_chars(address.data() + colon + 1, end, port).ptr != end || port == 0) {
    D::Error("[WorldMod.Enter] the game server's address is no IP:PORT: {0}", address);
    return Lost();
  }
  Connecting();
  // Not before the player sees what he waits for.
  VlkGame::Facade::Common::External::NextFrameOnce({this, [this, host = address.substr(0, colon), port] {
                                                      if (link_ == Link::Connecting) Net::Connect(host, port, ConnectSeconds);
                                                    }});
}

void WorldMod::Leave() {
  UI::HideUI(SettingsMod::ScreenName);
  Forget();
  Net::ForceDisconnect();
  UI::HideUI(ScreenName);
  GameState::ClearAllModule(ClearMode::ForLogin);
  GameState::EnterState(GameState::LOGIN);
}

void WorldMod::OpenMap() {
  TownMod::Inst().Hide();
  if (!knowsHome_) return;
  // In this order, and first: the lands' colours wait for a loader that isn't busy, and would lie thick on the ground until then.
  Facade::Game::EnterOrOutHome(true);
  Facade::Game::GameConfigInitComplete();
  if (!MapMod::Inst().Load(home_)) return;
  MapPlay::Inst().Begin();
  CitiesMod::Inst().Begin();
  auto& registry = MapObjMgrMod::Inst();
  registry.EnableViewportRequest = true;
  registry.ReqRefreshViewport(home_.x, home_.y, MapModMain::Inst().MapLod);
  MapAssistMod::Inst().ReqInitData();
}

void WorldMod::CloseMap() {
  MapObjMgrMod::Inst().EnableViewportRequest = false;
  CitiesMod::Inst().End();
  MapPlay::Inst().End();
  MapMod::Inst().Unload();
}

void WorldMod::Forget() {
  UI::HideUI(WaitingName);
  CloseMap();
  if (std::exchange(link_, Link::None) != Link::None) MapModMain::Inst().Clear(ClearMode::ForLogin);
  knowsHome_ = heard_ = tells_ = false;
}

void WorldMod::Connected() {
  if (link_ == Link::None) return;
  // After a moment all is as it was but for a few changes, which the answers tell. Otherwise nothing that is known counts.
  const bool isStale = knowsHome_ && host::Clock::RealTime() > std::min(brokenAt_ + Hiccup, pingedAt_ + Patience);
  constexpr float kAtLatest = 5;
  link_ = Link::Connected;
  heard_ = false;
  standsAt_ = host::Clock::RealTime() + kAtLatest;
  if (isStale) {
    Tell();
    GameState::ClearAllModule(ClearMode::ForReconnect);
  }
  Ping();
  MapObjMgrMod::Inst().ClearAlncCacheId();  // his allies may have moved meanwhile
  AskForOwn();
  if (!knowsHome_) return MapObjMgrMod::Inst().ReqPlayerCastleData(true);
  MapObjMgrMod::Inst().OnPlayerReconnected();
  MapAssistMod::Inst().ReqInitData();
}

void WorldMod::Connecting() {
  // A server that only accepts is no better than one that doesn't.
  if (link_ == Link::None || std::exchange(heard_, false)) brokenAt_ = host::Clock::RealTime();
  link_ = Link::Connecting;
}

void WorldMod::Lost() {
  link_ = Link::Lost;
  lostAt_ = host::Clock::RealTime();
}

const char* WorldMod::Trouble() const {
  if (link_ == Link::None || heard_ || (knowsHome_ && host::Clock::RealTime() < brokenAt_ + Hiccup)) return nullptr;
  return lostAt_ < brokenAt_ ? "world_connecting" : "world_lost";
}

// Sooner than anybody gives up.
bool WorldMod::IsSilent() const {
  constexpr float kUsual = 2;
  return link_ == Link::Connected && !answered_ && host::Clock::RealTime() > pingedAt_ + kUsual;
}

host::Vec2 WorldMod::Home() const {
  const MapCastle* castle = MapCastle::MyCastle;
  return castle ? host::Vec2(castle->Position().x, castle->Position().z) : home_;
}

// At the login the answers come before the map, and wait for it.
void WorldMod::AskForOwn() {
  Facade::Message::PushMsg(CSGetAllMarchInfo::New());
  Facade::Message::PushMsg(CSReqPlayerCastle::New());
  MapObjMgrMod::Inst().ReqAllianceMemberCastleData();
}

// What covers the map, as the chat, can do without its server.
void WorldMod::Tell() {
  if (UI::IsVisible(ScreenName) && !std::exchange(tells_, true)) UI::ShowUI(WaitingName, {}, {}, false);
}

void WorldMod::Update() {
  const double now = host::Clock::RealTime();
  if (knowsHome_ && Trouble()) Tell();
  if (link_ == Link::Lost && now > lostAt_ + RetryInterval) Net::ReconnectAgain();
  if (link_ != Link::Connected) return;
  if (heard_ && now > standsAt_ && std::exchange(tells_, false)) UI::HideUI(WaitingName);
  // A server that hangs closes no connection, and the end of one isn't heard while the device sleeps.
  if (now > pingedAt_ + Patience) return Net::Disconnect();
  if (answered_ && now > pingedAt_ + PingInterval) Ping();
  if (MapMod::Inst().IsLoaded()) FollowAlliance();
}

// This server has no word for joining but the change of the castle.
void WorldMod::FollowAlliance() {
  auto& player = PlayerBaseDataMain::Inst();
  const MapCastle* castle = MapCastle::MyCastle;
  if (!castle || std::exchange(player.AllianceId, castle->AllianceId()) == castle->AllianceId()) return;
  Facade::Territory::AlncInfoChgRefreshCityFlag();
  Facade::UI::ChangeMyAllianceRefreshCityData();
  MapAssistData::Inst().ClearAlncData();  // the marks of the one that he has left
  if (player.AllianceId <= 0) {
    Facade::Player::OnAllianceOut();
    return Facade::Battle::OnAllianceOut();
  }
  Facade::Player::OnAllianceJoin();
  Facade::Battle::OnAllianceJoin();
  MapAssistMod::Inst().ReqAllMapMark(true);
}

void WorldMod::Ping() {
  static const auto ping = CSPing::New();  // filled anew each time
  ping->Tickcount(RealTimeMS());
  Facade::Message::PushMsg(ping);
  pingedAt_ = host::Clock::RealTime();
  answered_ = false;
}

void WorldMod::OnPong(const Message& message) {
  auto* pong = MessageAs<SCPong>(message);
  if (!pong) return;
  answered_ = true;
  heard_ = link_ == Link::Connected;
  int64_t way = RealTimeMS() - std::clamp<int64_t>(pong->Tickcount(), 0, RealTimeMS());
  // A game that is out of sight hears of it much later.
  constexpr int64_t kTicks = 10'000;
  const int64_t lay = std::clamp<int64_t>((Utils::Timer::Ticks() - VlkGame::MessageDispatch::LastRecvPngMsgTick) / kTicks, 0, way);
  way -= lay;
  auto& time = TimeMod::Inst();
  time.SeverResponseTimeMs(way);
  // What was held up tells the time wrong by up to half its way, and all marches would jump.
  constexpr int64_t kSlow = 1000;
  if (way < kSlow || time.NeedSyncServerTime)
    time.OnSyncServerTime(host::WrapAdd(pong->ServerTime(), lay), way, pong->Timezone(), true);
}

// The first tells who the player is, and where the map opens.
void WorldMod::OnCastle(const Message& message) {
  auto* reply = MessageAs<SCRetPlayerCastle>(message);
  const MapObject* record = reply ? reply->PlayerCatle() : nullptr;
  if (!record || !record->ObjHeader() || !record->Castle()) return;
  home_ = MapUtils::MsgMapPosToClientPosV2(record->ObjHeader()->Pos());
  if (std::exchange(knowsHome_, true)) return;
  auto& player = PlayerBaseDataMain::Inst();
  player.PlayerId = record->Castle()->Playerid();
  player.PlayerName = record->Castle()->PlayerName();
  player.RaceType = eRaceType(record->Castle()->Race());
  player.DestServerId = record->ObjHeader()->ServerId();
  player.MapConfID = record->ObjHeader()->MapConfId();
  player.MapInstanceID = 0;
  // For crash reports and the publisher.
  CommonUtil::PlayerCharacterId = player.PlayerId;
  CommonUtil::PlayerServerId = player.DestServerId;
  D2::LoginOverTime = host::Clock::Coarse(host::Clock::RealTime());
  OpenMap();
}

void WorldMod::OnViewComplete(int64_t) {
  constexpr float kLoads = 0.5f;  // or he would see the map without its things
  standsAt_ = std::min(standsAt_, host::Clock::RealTime() + kLoads);
  if (GameState::CurrentState() != GameState::ENTERING_MAP) return;
  GameState::EnterState(GameState::NORMAL);
  D2::EnteringOverTime = host::Clock::Coarse(host::Clock::RealTime());
  D2::PrintLaunchTime();
}

}  // namespace SlgGame::Hotfix
