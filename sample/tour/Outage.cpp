/*
 * Brings four troubles on the game in turn: a short stall, a long hang, a server that dies in
 * mid-battle, and one that is dead when a world is entered. Before the first, Sight puts the
 * peaceful field into words, and after a battle the field must read the same again. The lambda
 * fightsOn checks a running battle, and atPeace its traces, which it then lets CheckAgainstServer
 * compare with the server's own list. The battle's id, handed out by Begin, ties these steps
 * together.
 */
#include "army/queries/ArmyEntities.h"
#include "battle/frames/HBattleMod.h"
#include "facade/Message.h"
#include "facade/Wiring.h"
#include "game/TimeMod.h"
#include "host/base/Clock.h"
#include "messages/game/MsgDef.h"
#include "messages/game/basics.h"
#include "messages/game/map_sync.h"
#include "net/NetMod.h"
#include "sample/tour/frame/AtTheBattle.h"
#include "sample/tour/objects/MarchWatch.h"
#include "worldmap/objects/heads/GameSceneUIMod.h"
#include "worldmap/objects/player/PlayerMarchData.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using namespace SlgGame;
using sample::AtTheBattle;
using sample::Census;
using sample::Tour;

namespace {

bool Connected() { return VlkGame::NetMod::S_bConnected(); }
int Battles() { return HBattleMod::Inst().GetTotalArmyCount(); }

// What stands on the field and over it.
std::string Sight(const AtTheBattle& at) {
  std::map<std::string, int> plates;
  // Adds 1 for a plate that shows and 0 for one that doesn't. Names whose count stays 0 are left
  // out of the text below, so a hidden plate that is merely kept doesn't make two sights differ.
  for (const auto& list : GameSceneUIMod::Inst().UpdateFollowList)
    for (const auto& plate : list) plates[plate->ResName] += plate->State == E3DUIState::Showing;
  std::string text = Format("{0} battles, {1} own marches, {2} lines, {3} castles", Battles(), PlayerMarchData::Inst().AllCount(),
                            sample::LinesOf("green"), at.map.Seen("MapCastle").size());
  for (const auto& [name, count] : plates)
    if (count) text += Format(", {0} {1}", count, name);
  return text;
}

// Asks the server what is there, and holds it against what the client knows without that answer.
void CheckAgainstServer(Tour& tour) {
  auto& registry = MapObjMgrMod::Inst();
  std::map<int64_t, int32_t> known, listed;  // versions
  // Slots may be empty, hence the test. The player's own marches are left out of known, and so the
  // last loop of this function doesn't ask the server's list for them.
  auto remember = [&] {
    for (int slot = 0; slot < registry.AllMapObjs().IndexedListCount(); ++slot)
      if (auto* object = registry.AllMapObjs()[slot]; object && !PlayerMarchData::Inst().Get(object->id))
        known[object->id] = object->version;
  };
  struct Asker : host::Tracked {
  } asker;
  // The client's objects are noted when the answer arrives and not when it is asked for, so that
  // changes which came in between don't count as differences.
  const Facade::Message::Handler hear{&asker, [&](const Facade::Message::Object& message) {
                                        remember();
                                        for (const auto* one : MessageAs<Message::SCRetSimpleMapData>(message)->SimpleMapObjsList())
                                          listed[one->ObjId()] = one->Version();
                                      }};
  Facade::Message::Reg(Message::MsgDef::SCRetSimpleMapData, hear);
  registry.RefreshViewPort();
  tour.Until("the server lists the view", [&] { return !listed.empty(); }, 1);
  // The handler refers to locals of this function and must be gone before it returns.
  Facade::Message::UnReg(Message::MsgDef::SCRetSimpleMapData, hear);
  // The versions must match too: if the server lists an object at version 3 and the client holds
  // it at 2, the check fails. Testing contains first keeps known[id] from adding an entry.
  for (auto [id, version] : listed)
    tour.Check(known.contains(id) && known[id] == version, Format("the client has the server's object {0}", id));
  // The other direction: nothing may show that the server doesn't list. An object missing from
  // known is passed over, as it may have come after the answer.
  for (auto type : {eMapObjType::Castle, eMapObjType::March, eMapObjType::ResMine, eMapObjType::Monster})
    for (auto* shown : sample::OnTheMap::InView(type))
      tour.Check(!known.contains(shown->id) || listed.contains(shown->id),
                 Format("the server has the client's object {0}", shown->id));
}

}  // namespace

STOP(outage, "the server stalls in mid-battle, hangs, and dies: the map recovers and nothing doubles") {
  tour.Announce("connection lost");  // a server that dies with a ping unread resets it
  AtTheBattle at(tour);
  const std::string peace = Sight(at);
  auto fightsOn = [&](int64_t id, const char* name) {
    // A battle shown twice after a reconnect would make the count 2. The group is looked up only
    // once the count is 1.
    tour.Until(
        "the battle is shown once, as the server has it", [&] { return Battles() == 1 && at.SoldiersAgree(*at.Group(id)); }, 3);
    tour.Picture(name);
  };
  auto atPeace = [&](int64_t id, float seconds, const char* name) {
    tour.Until("the field is as before: " + peace, [&] { return at.LeftNothing(id) && Sight(at) == peace; }, seconds);
    CheckAgainstServer(tour);
    tour.Picture(name);
  };

  int64_t id = at.Begin();
  // The server's time less the local time, in seconds. While both clocks run evenly it stays the
  // same: 1000 less 40 is 960, and 3.7 seconds later 1003.7 less 43.7 is 960 again.
  auto ahead = [] { return double(TimeMod::Inst().GetServerTimeMS()) / 1000 - host::Clock::RealTimeNow(); };
  const double before = ahead();
  // So long that the answer to each ping in it comes too late to tell the time: a server that has stood reads an old clock.
  tour.WhileServersStand([&] { tour.Wait(3.2f); });
  tour.Wait(0.5f);
  tour.Check(Connected(), "a short stall is sat out");
  tour.Check(std::abs(ahead() - before) < 0.6, "the server's clock goes on as before");
  fightsOn(id, "1-stalled");

  // The servers stand until the whole block is done, so it is the client alone that finds the
  // silence and gives the connection up.
  tour.WhileServersStand([&] {
    tour.UntilShown("does not answer", 5);
    tour.Check(!tour.Node("UI-Connecting.prefab", "Box"), "he is told, and plays on");
    tour.Until("the heartbeat gives up", [] { return !Connected(); }, 14);
    tour.UntilShown("The connection is lost", 3);
    tour.Picture("2-silent");
  });
  tour.Until("the connection is back, and he sees it", [&] { return Connected() && !tour.Shows("The connection is lost"); }, 6);
  // The servers only stood still, so the battle goes on under the same id, unlike after the death
  // further down.
  fightsOn(id, "2-back");
  atPeace(id, 30, "2-peace");

  id = at.Begin();
  // Opens the battle's page, so that there is one to be closed when the server dies.
  tour.TapText("Rowan  ⚔  Morgana");
  tour.Wait(1.5f);
  tour.WhileGameServerIsDead([&] {
    tour.UntilShown("does not answer");
    tour.Picture("3-dead");
  });
  tour.Until("the fresh server is reached", Connected, 6);
  tour.Check(!tour.Node(at.kPage, "Page"), "nobody watches a battle that this server has never heard of");
  // Sight counts what is in view, so the view is set before the field is compared. Three seconds
  // are enough here, as the fresh server has no battle to finish.
  at.LookFrom(32);
  atPeace(id, 3, "3-fresh");
  fightsOn(at.Begin(), "3-again");

  tour.TapText("Worlds");
  tour.ToServerList();
  tour.WhileGameServerIsDead([&] {
    // Enter is tapped while the server is dead, so the way into the world fails at its start.
    tour.Tap("UI-ServerList.prefab", "Bottom/Enter");
    tour.UntilShown("does not answer");
    tour.Check(!tour.Shows("being laid out"), "nobody waits for land that doesn't come");
    tour.Picture("4-dead");
  });
  // No second tap on Enter is made here: once the server is back, the map has to come by itself.
  at.map.UntilItStands();
}
