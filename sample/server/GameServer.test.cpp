/*
 * Plays one session of the real client code against a game server started as a child process. The
 * port comes from the line the program prints; then a ping, a look at the map and a request for
 * the objects seen there go out one after another. Handlers gather replies by message id, and a
 * loop on the test's own thread drives the client's frames until the awaited reply is there or
 * half a minute is over. Dispatch and network start before connecting, and the server ends before
 * they are disposed of.
 */
#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

#include "app/facade/Message.h"
#include "host/base/Clock.h"
#include "messages/game/MsgDef.h"
#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "messages/game/map_sync.h"
#include "net/MessageDispatch.h"
#include "net/Net.h"
#include "net/NetMod.h"
#include "worldmap/objects/MapObjMgrMod.h"

using namespace SlgGame::Message;
using Facade = SlgGame::Facade::Message;
using VlkGame::MessageDispatch;
using VlkGame::NetMod;
using VlkGame::Facade::Net;

namespace {

// The program, with our end of its input and output.
struct GameServer {
  GameServer() {
    int input[2], output[2];
    // O_CLOEXEC closes these ends in the program once it is executed; the copies that dup2 makes
    // as 0 and 1 lack the flag and stay open.
    if (pipe2(input, O_CLOEXEC) || pipe2(output, O_CLOEXEC)) throw std::runtime_error("pipe");
    std::string path = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "game_server";
    if ((process = fork()) == 0) {
      dup2(input[0], 0), dup2(output[1], 1);
      execl(path.c_str(), path.c_str(), "0", nullptr);
      _exit(1);
    }
    // If we kept our copy of the writing end, the read below would wait forever for a program that
    // ended without a word; this way it gets 0 bytes and the port stays 0.
    close(input[0]), close(output[1]);
    hold = input[1];
    char line[200] = {};
    if (read(output[0], line, sizeof line - 1) > 0) port = std::atoi(std::strrchr(line, ':') + 1);
    close(output[0]);
  }
  int End() {
    // Closing its input tells the server to end, so it has to come before the wait. The result is
    // waitpid's raw status: 0 stands for a normal exit with code 0.
    close(hold);
    int status = -1;
    waitpid(process, &status, 0);
    return status;
  }
  pid_t process;
  int hold, port = 0;
};

// The client plays against the server as it does in the game.
TEST(GameServer, ShowsAWorldThatMoves) {
  GameServer server;
  ASSERT_GT(server.port, 0);
  MessageDispatch::Instance().Start();
  NetMod::Instance().Start();

  std::map<uint32_t, std::vector<Facade::Object>> replies;
  Facade::Handler keep = [&](const Facade::Object& message) { replies[message->MessageID()].push_back(message); };
  for (int id : {MsgDef::SCPong, MsgDef::SCRetSimpleMapData, MsgDef::SCRetFullMapData, MsgDef::SCMapObjChanged,
                 MsgDef::SCRetPlayerCastle}) Facade::Reg(id, keep);
  auto until = [&](auto so) {
    for (auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30); !so();) {
      if (std::chrono::steady_clock::now() > end) return false;
      host::Clock::NextFrame();
      NetMod::Instance().Update();
      usleep(1000);
    }
    return true;
  };
  auto ask = [&]<class Reply>(const Facade::Object& request, std::type_identity<Reply>) {
    uint32_t id = Reply::New()->MessageID();
    // An older reply of the same kind would otherwise end the wait at once.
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
  look->ReqX(60'000), look->ReqY(60'000), look->LodLv(4), look->SerNum(2);
  auto seen = ask(look, std::type_identity<SCRetSimpleMapData>());
  EXPECT_EQ(seen->SerNum(), 2);

  auto& map = SlgGame::MapObjMgrMod::Inst();
  map._requestingSerialNum = 2, map.RequestXPos = 600, map.RequestYPos = 600;
  auto detail = CSReqFullMapData::New();
  // The -1 names no object, so the count expected below is one less than the ids asked for.
  std::vector<int64_t> ids{-1};
  for (auto* simple : seen->SimpleMapObjsList()) ids.push_back(simple->ObjId());
  detail->SerNum(2), detail->ObjIdsList(ids);
  auto first = ask(detail, std::type_identity<SCRetFullMapData>());
  EXPECT_TRUE(until([&] { return replies[MsgDef::SCRetFullMapData].size() == size_t(first->TotalMsgCnt()); }));
  std::map<int, int> types;
  MapObject* march = nullptr;
  for (auto& reply : replies[MsgDef::SCRetFullMapData]) {
    float distance = 0;
    for (auto* object : dynamic_cast<SCRetFullMapData&>(*reply).MapObjsList()) {
      // exchange hands back the distance before this one, so each message must list its objects
      // from near to far: 3, 5, 5 passes, 5, 3 doesn't.
      EXPECT_GE(object->ObjHeader()->ViewCenterDis(), std::exchange(distance, object->ObjHeader()->ViewCenterDis()));
      ++types[object->ObjHeader()->ObjType()];
      if (object->HMarch()) march = object;
    }
  }
  EXPECT_EQ(types[1] + types[2] + types[3], int(ids.size()) - 1);
  EXPECT_TRUE(types[1] > 100 && types[2] > 10 && types[3] > 100) << types[1] << " " << types[2] << " " << types[3];

  ASSERT_TRUE(march);
  auto place = [](const MapObject* object) { return std::pair(object->ObjHeader()->Pos()->X(), object->ObjHeader()->Pos()->Y()); };
  // Place and id are copied now, as the next ask empties the list of replies where `march` was
  // found.
  auto start = place(march);
  auto again = CSReqFullMapData::New();
  again->ObjIdsList({march->ObjHeader()->SimpleMapObj()->ObjId()});
  EXPECT_TRUE(until([&] {
    return place(ask(again, std::type_identity<SCRetFullMapData>())->MapObjsList()[0]) != start;
  }));
  EXPECT_TRUE(until([&] { return !replies[MsgDef::SCMapObjChanged].empty(); }));

  EXPECT_EQ(server.End(), 0);
  NetMod::Instance().Dispose();
  MessageDispatch::Instance().Dispose();
}

}  // namespace
