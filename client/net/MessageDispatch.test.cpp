/*
 * Drives the dispatcher through its public events, with a clock moved by hand and a fake
 * connection. Receive plays the connection's thread and Frame the main thread, but both run on the
 * test's own, so each order of events is exact. Handlers add to the string said, which Frame
 * returns and empties. A small message and parser stand in for the hot-update half, found by the
 * registered name as in the game.
 */
#include "net/MessageDispatch.h"

#include "engine/core/D.h"
#include "facade/Game.h"
#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "host/base/LogLines.h"
#include "host/base/Strings.h"
#include "host/base/Type.h"
#include "host/testing/TempFolder.h"
#include "messages/game/MsgDef.h"
#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "messages/game/map_sync.h"
#include "net/Net.h"
#include "protocol/worldmap/Codec.h"
#include "util/D2Test.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using namespace SlgGame::Message;
using host::Clock;
using SlgGame::Facade::Game;
using VlkGame::MessageDispatch;
using VlkGame::Facade::Net;
using Facade = SlgGame::Facade::Message;

namespace {

// A message of the hot-update half, written as tools/messages.py writes it.
class SCQuest final : public MessageBase {
 public:
  explicit SCQuest(Arena& arena) : MessageBase(arena) {}
  static Held<SCQuest> New() { return Make<SCQuest>(); }
  const char* ClassName() const override { return "SCQuest"; }
  void VisitFields(FieldVisitor&) const override {}
  uint32_t MessageID() const override { return 40000; }

  Vector2Msg* Place() const { return place_; }
  void Place(const Held<Vector2Msg>& place) { Set(place_, place); }

 private:
  void Read(const uint8_t* from, const uint8_t* end, int depth) override {
    // Read and Write must agree on tag 10; any other tag is skipped.
    while (from < end)
      if (uint32_t tag = Codec::Tag(from); tag == 10) Codec::Get(from, end, place_, *Codec::ArenaOf(*this), depth);
      else from = Codec::Skip(from, end, tag);
  }
  uint8_t* Write(uint8_t* to, const uint8_t* limit) const override {
    return Codec::Checked(place_ ? Codec::Put(to, limit, 10, place_) : to, limit);
  }
  Vector2Msg* place_ = nullptr;
};

// Its parser: knows pongs, too.
class HotParser : public VlkGame::HotMsgParser {
  DESCRIBE_AS("SlgGame.Hotfix.Message.MsgParser", HotParser)

 public:
  // Runs once in the middle of the next Parse, for what the main thread might do meanwhile. It is
  // emptied before the call, so it can't run again.
  static inline std::function<void()> Meanwhile;
  Facade::Object Parse(int32_t id, std::span<const uint8_t> body) override {
    if (Meanwhile) std::exchange(Meanwhile, nullptr)();
    Facade::Object message;
    if (id == 40000) message = SCQuest::New();
    else if (id == MsgDef::SCPong) message = CSPing::New();
    if (message) message->MergeFrom(body);
    return message;
  }
};
REGISTER(HotParser);

struct DispatchTest : testing::Test {
  // The time of the last pong is static and would carry over from the test before, so it is reset
  // here.
  DispatchTest() {
    Clock::DriveByHand();
    MessageDispatch::LastRecvPngMsgTick = 0;
    dispatch.Start();
    Net::SendRaw = {[this](int id, std::span<uint8_t> frame) {
      sentId = id;
      // Copied, because the span points into the send buffer, which the next message overwrites.
      sent.assign(frame.begin(), frame.end());
      return alive;
    }};
    Net::ClientAutoReconnect = {{[this] { said += "reconnect "; }}};
  }
  ~DispatchTest() override {
    // The dispatcher is a single instance, so without this the handlers would stay for the next
    // test and refer to a dead fixture.
    dispatch.Dispose();
    Net::SendRaw = nullptr;
    Net::ClientAutoReconnect = nullptr;
    Clock::DriveByItself();
  }

  void Receive(int id, const MessageBase& message) { Net::Externals::OnReceivePayload(id, message.Bytes()); }
  void ReceivePongs(int count) {
    auto pong = SCPong::New();
    for (int i = 0; i < count; ++i) {
      pong->Timezone(i);
      Receive(MsgDef::SCPong, *pong);
    }
  }
  Facade::Handler Say(const std::string& name) {
    return [this, name](const Facade::Object& message) { said += name + ToText(message->MessageID()) + " "; };
  }
  std::string Frame() {
    Net::Externals::DoNetworkLoop();
    return std::exchange(said, "");
  }

  MessageDispatch& dispatch = MessageDispatch::Instance();
  std::string said;
  std::vector<uint8_t> sent;
  int sentId = 0;
  bool alive = true;
};

TEST_F(DispatchTest, MessagesReachTheHandlersOfTheirId) {
  auto a = Say("a"), b = Say("b"), hot = Say("hot");
  auto bad = Facade::Handler([](const Facade::Object&) { throw std::runtime_error("bad handler"); });
  auto pong = SCPong::New();
  ReceivePongs(1);
  EXPECT_EQ(MessageDispatch::LastRecvPngMsgTick, 0);  // nobody wants it
  EXPECT_EQ(Frame(), "");

  Facade::Reg(MsgDef::SCPong, a);
  Facade::Reg(MsgDef::SCPong, b);
  // Registering again doesn't double the handler but puts it behind b, hence "b1035 a1035" below.
  Facade::Reg(MsgDef::SCPong, a);
  Facade::RegIL(MsgDef::SCPong, hot);
  Facade::RegIL(40000, {[this](const Facade::Object& quest) {
                  said += host::Format("quest at {0}", dynamic_cast<SCQuest&>(*quest).Place()->X());
                }});
  Facade::Reg(MsgDef::SCRemoveMapObjList, bad);
  // Comes first in the queue, so that the rest of the output proves that a throwing handler
  // doesn't stop the messages behind it.
  Receive(MsgDef::SCRemoveMapObjList, *SCRemoveMapObjList::New());
  ReceivePongs(1);
  auto quest = SCQuest::New();
  auto place = Vector2Msg::New();
  place->X(300);
  quest->Place(place);
  Receive(40000, *quest);
  VlkGame::D::EnableError = true;
  host::LogLines lines;
  // The note appears once an id on each thread, so a test that had sent 40001 earlier on this
  // thread would leave none to find here.
  Receive(40001, *CSPing::New());
  EXPECT_EQ(Frame(), "b1035 a1035 hot1034 quest at 300");
  EXPECT_THAT(lines.Take(), testing::AllOf(testing::HasSubstr("registered for message 40001"), testing::HasSubstr("bad handler")));
  VlkGame::D::EnableError = false;
  EXPECT_EQ(MessageDispatch::LastRecvPngMsgTick, 638'355'968'000'000'000);  // 14 November 2023

  ReceivePongs(1);
  // Both pongs already wait when the handlers go. Handlers are looked up at delivery, so only b
  // still hears, and the hotfix copy is dropped.
  Facade::UnReg(MsgDef::SCPong, a);
  Facade::UnRegIL(MsgDef::SCPong, hot);
  EXPECT_EQ(Frame(), "b1035 ");
  // Goes straight to b, without a frame, and is what sets the last handled id; delivery from the
  // queue doesn't.
  Facade::CallMsg(MsgDef::SCPong, pong);
  EXPECT_EQ(said, "b1035 ");
  EXPECT_EQ(MessageDispatch::GetLastHandleMsgInfo(), "LastHandleMsgId=1035,Frame=0");

  // A body that breaks off: the parser's exception isn't caught on the way and reaches the
  // connection.
  const uint8_t broken[] = {8};
  EXPECT_THROW(Net::Externals::OnReceivePayload(MsgDef::SCPong, broken), CodecError);
}

TEST_F(DispatchTest, NothingReachesTheHandlersOfTheNextStart) {
  Facade::RegIL(40000, Say("old"));
  // Dispose empties the queue while the message is still being parsed, so it is queued afterwards.
  // Only the emptying in Start keeps it from the new handler, which has the same id.
  HotParser::Meanwhile = [this] { dispatch.Dispose(); };
  Receive(40000, *SCQuest::New());
  dispatch.Start();
  Facade::RegIL(40000, Say("new"));
  EXPECT_EQ(Frame(), "");
}

TEST_F(DispatchTest, AFrameDeliversForAThirtiethOfASecond) {
  Facade::Reg(MsgDef::SCPong, {[this](const Facade::Object&) {
                said += ".";
                Clock::Advance(0.01);
              }});
  ReceivePongs(6);
  // After three messages 0.03 s have passed, which is within the limit; after the fourth it is
  // 0.04, and the other two wait for the next frame.
  EXPECT_EQ(Frame(), "....");
  EXPECT_EQ(Frame(), "..");
}

TEST_F(DispatchTest, ALongPauseEndsInAReconnect) {
  Facade::Reg(MsgDef::SCPong, {[this](const Facade::Object&) { said += "."; }});
  Game::OnApplicationPause();
  // Exactly as many as may wait, so all are delivered and no reconnect follows.
  ReceivePongs(20);
  EXPECT_EQ(Frame(), "");
  Game::OnApplicationResume();
  EXPECT_EQ(Frame(), "....................");

  Game::OnApplicationPause();
  ReceivePongs(1000);
  host::TempFolder folder;
  host::Folders::PersistentData(folder / "");
  SlgGame::ImportantLog important;
  host::LogLines lines;
  Game::OnApplicationResume();
  EXPECT_EQ(Frame(), "reconnect ");
  // 20 were kept and 980 only counted; the sum is logged, and not one of the kept ones is
  // delivered.
  EXPECT_THAT(lines.Take(), testing::HasSubstr("count = 1000"));
  ReceivePongs(1);
  EXPECT_EQ(Frame(), ".");
}

TEST_F(DispatchTest, IsFullWhileWhatWaitsFillsTheMemory) {
  int heard = 0, sent = 0;
  Facade::Reg(MsgDef::SCRetFullMapData, {[&](const Facade::Object&) { ++heard; }});
  std::string records;  // that say nothing
  // Each body is only 200,000 bytes but becomes 100,000 objects. If bytes on the wire were
  // counted, 50 of them would make 10 MB and never fill the queue, and the limit in the loop would
  // end it.
  for (int i = 0; i < 100'000; ++i) records += {26, 0};
  while (!Net::Externals::IsFull() && sent < 50) {
    Net::Externals::OnReceivePayload(MsgDef::SCRetFullMapData, host::BytesOf(records));
    ++sent;
  }
  EXPECT_LT(sent, 10) << "megabytes each";
  // The clock stands still, so one frame delivers them all. Its last round finds nothing more and
  // sets the byte count back to zero.
  Frame();
  EXPECT_EQ(heard, sent);
  EXPECT_FALSE(Net::Externals::IsFull());
}

TEST_F(DispatchTest, SendsFramesAndTellsWhetherTheyLeft) {
  auto ping = CSPing::New();
  ping->Fps(30);
  Facade::SendMsgDirectly(ping);
  EXPECT_EQ(sentId, 1034);
  // Length, 1,700,000,000 seconds, resource version, id, body.
  EXPECT_THAT(sent, testing::ElementsAre(0, 0, 0, 16, 0x65, 0x53, 0xF1, 0, 0, 0, 0, 1, 4, 10, 24, 30));

  EXPECT_TRUE(Facade::TrySendMsg(ping));
  alive = false;
  EXPECT_FALSE(Facade::TrySendMsg(ping));
  EXPECT_FALSE(Facade::PushMsgUnRepeat(1034, ping));
  EXPECT_FALSE(Facade::TrySendMsg(nullptr));

  auto call = CSDoActionCallBack::New();
  sentId = 0;
  // The head leaves 65,521 bytes of the buffer, too few for this text with its tag and length in
  // front.
  call->ParamsList({std::string(65'520, 'x')});
  EXPECT_THROW(Facade::PushMsg(call), CodecError);
  EXPECT_EQ(sentId, 0);
}

TEST_F(DispatchTest, TheMapsAnswerComesNearestFirst) {
  std::string order;
  Facade::Reg(MsgDef::SCRetFullMapData, {[&](const Facade::Object& message) {
                for (MapObject* object : dynamic_cast<SCRetFullMapData&>(*message).MapObjsList())
                  order += object->ObjHeader() ? std::string(object->ObjHeader()->MapConfId()) : "none";
                order += " ";
              }});
  auto reply = SCRetFullMapData::New();
  std::vector<Held<MapObject>> objects;
  auto add = [&](const char* name, int x, int y) {
    auto head = MapObjectHead::New();
    head->MapConfId(name);
    // A zero x leaves the head without a position, as for "nowhere" and "nan".
    if (x) {
      head->Pos(Vector2Msg::New());
      head->Pos()->X(x);
      head->Pos()->Y(y);
    }
    objects.push_back(MapObject::New());
    objects.back()->ObjHeader(head);
    return head;
  };
  add("far", 90000, 90000);
  add("nowhere", 0, 0);
  add("nan", 0, 0)->ViewCenterDis(NAN);
  add("near", 10100, 20000);
  // The distance that is already set wins over the far position, so this one comes second, after
  // "near".
  add("set", 90000, 90000)->ViewCenterDis(2);
  reply->MapObjsList(objects);

  auto& map = SlgGame::MapObjMgrMod::Inst();
  map.RequestXPos = 100;
  map.RequestYPos = 200;
  // The first reply bears the number that the map waits for and is sorted, with the missing
  // position and the NaN at the end. The second doesn't, and keeps the order in which the objects
  // were added.
  for (int serial : {map._requestingSerialNum.load(), 99}) {
    reply->SerNum(serial);
    Receive(MsgDef::SCRetFullMapData, *reply);
  }
  Frame();
  EXPECT_EQ(order, "nearsetfarnowherenan farnowherenannearset ");
}

}  // namespace
