/*
 * Starts a game server and talks to it through the client's own network and message code. Handlers
 * collect replies by message id, and they only come in while `until` drives the frames. The steps
 * build on each other: the ids from the simple map go into the request for the full one, and a
 * march found there is then watched until it moves. It ends by stopping the server and disposing
 * of the client's modules.
 */
#include <unistd.h>

#include "facade/Message.h"
#include "host/base/Clock.h"
#include "messages/game/MsgDef.h"
#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "messages/game/map_sync.h"
#include "net/MessageDispatch.h"
#include "net/Net.h"
#include "net/NetMod.h"
#include "sample/server/game/GameServerProcess.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using namespace SlgGame::Message;
using Facade = SlgGame::Facade::Message;
using VlkGame::MessageDispatch;
using VlkGame::NetMod;
using VlkGame::Facade::Net;

namespace {

// The client plays against the server as it does in the game.
TEST(GameServer, ShowsAWorldThatMoves) {
  sample::GameServer server;
  ASSERT_GT(server.port, 0);
  MessageDispatch::Instance().Start();
  NetMod::Instance().Start();

  std::map<uint32_t, std::vector<Facade::Object>> replies;
  Facade::Handler keep = [&](const Facade::Object& message) { replies[message->MessageID()].push_back(message); };
  for (int id :
       {MsgDef::SCPong, MsgDef::SCRetSimpleMapData, MsgDef::SCRetFullMapData, MsgDef::SCMapObjChanged, MsgDef::SCRetPlayerCastle})
    Facade::Reg(id, keep);
  // Runs client frames until the condition holds, or gives up with false after 60 seconds. The
  // condition is tested before each frame, so one that holds already costs none.
  auto until = [&](auto so) {
    for (auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60); !so();) {
      if (std::chrono::steady_clock::now() > end) return false;
      host::Clock::NextFrame();
      NetMod::Instance().Update();
      usleep(1000);
    }
    return true;
  };
  // Forgets earlier replies of the same kind first, so that an old one can't pass for the answer.
  // The second argument only carries the reply's type, which a lambda can't easily be given
  // otherwise. If nothing came, `at(0)` throws.
  auto ask = [&]<class Reply>(const Facade::Object& request, std::type_identity<Reply>) {
    uint32_t id = Reply::New()->MessageID();
    replies[id].clear();
    EXPECT_TRUE(Facade::TrySendMsg(request));
    EXPECT_TRUE(until([&] { return !replies[id].empty(); }));
    return Held<Reply>(dynamic_cast<Reply*>(replies[id].at(0).get()));
  };

  Net::Connect("127.0.0.1", server.port, 5);
  ASSERT_TRUE(until([] { return NetMod::S_bConnected(); }));

  auto ping = CSPing::New();
  ping->Tickcount(5);
  EXPECT_EQ(ask(ping, std::type_identity<SCPong>())->Tickcount(), 5);
  auto castle = ask(CSReqPlayerCastle::New(), std::type_identity<SCRetPlayerCastle>());
  EXPECT_TRUE(castle->PlayerCatle()->Castle());

  auto look = CSReqSimpleMapData::New();
  look->ReqX(60'000);
  look->ReqY(60'000);
  look->LodLv(4);
  look->SerNum(2);
  auto seen = ask(look, std::type_identity<SCRetSimpleMapData>());
  EXPECT_EQ(seen->SerNum(), 2);

  auto& map = SlgGame::MapObjMgrMod::Inst();
  // The same serial number as in the requests around it.
  map._requestingSerialNum = 2;
  map.RequestXPos = 600;
  map.RequestYPos = 600;
  auto detail = CSReqFullMapData::New();
  // The -1 is an id that is expected to get no description, so the count below is one less than
  // the ids asked for.
  std::vector<int64_t> ids{-1};
  for (auto* simple : seen->SimpleMapObjsList()) ids.push_back(simple->ObjId());
  detail->SerNum(2);
  detail->ObjIdsList(ids);
  auto first = ask(detail, std::type_identity<SCRetFullMapData>());
  // The answer can come in several messages, and the first says how many there are.
  EXPECT_TRUE(until([&] { return replies[MsgDef::SCRetFullMapData].size() == size_t(first->TotalMsgCnt()); }));
  std::map<int, int> types;
  size_t described = 0;
  MapObject* march = nullptr;
  for (auto& reply : replies[MsgDef::SCRetFullMapData]) {
    float distance = 0;
    for (auto* object : dynamic_cast<SCRetFullMapData&>(*reply).MapObjsList()) {
      // `exchange` hands over the previous distance while storing this one, so within a reply
      // distances may not fall: 3, 5, 4 would fail at the 4. Each reply starts again from 0.
      EXPECT_GE(object->ObjHeader()->ViewCenterDis(), std::exchange(distance, object->ObjHeader()->ViewCenterDis()));
      ++types[object->ObjHeader()->ObjType()];
      ++described;
      if (object->HMarch()) march = object;
    }
  }
  EXPECT_EQ(described, ids.size() - 1);
  EXPECT_TRUE(types[1] > 100 && types[2] > 10 && types[3] > 100) << types[1] << " " << types[2] << " " << types[3];

  ASSERT_TRUE(march);
  auto place = [](const MapObject* object) { return std::pair(object->ObjHeader()->Pos()->X(), object->ObjHeader()->Pos()->Y()); };
  // Taken as a value now, because `ask` clears the list of full replies, into which `march`
  // points.
  auto start = place(march);
  auto again = CSReqFullMapData::New();
  again->ObjIdsList({march->ObjHeader()->SimpleMapObj()->ObjId()});
  // Asks anew each time round, until the march stands elsewhere.
  EXPECT_TRUE(until([&] { return place(ask(again, std::type_identity<SCRetFullMapData>())->MapObjsList()[0]) != start; }));
  // Nothing clears this list, so a notice that came during earlier steps counts too.
  EXPECT_TRUE(until([&] { return !replies[MsgDef::SCMapObjChanged].empty(); }));

  EXPECT_EQ(server.End(), 0);
  NetMod::Instance().Dispose();
  MessageDispatch::Instance().Dispose();
}

}  // namespace
