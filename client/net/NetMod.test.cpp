/*
 * Runs NetMod against a peer on the local machine and checks which events the listeners hear, and
 * in which order. Each event adds its word to events; Until and After hand out what has gathered
 * and empty it. Game time moves only when Frame advances the clock, so a wait of 100 seconds costs
 * nothing, while the network runs by itself and has to be waited for. The module is a singleton,
 * so the tests start and dispose of the same object in turn.
 */
#include "net/NetMod.h"

#include "engine/core/TimerMod.h"
#include "engine/core/facade/Common.h"
#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "host/testing/TempFolder.h"
#include "host/testing/Wait.h"
#include "net/Net.h"
#include "net/testing/Peer.h"

using host::Clock;
using VlkGame::NetMod;
using VlkGame::TimerMod;
using VlkGame::Facade::Net;

namespace {

struct NetModTest : testing::Test {
  NetModTest() {
    Clock::DriveByHand();
    TimerMod::Inst().Start();
    mod.Start();
    Listen("connect ", Net::OnConnect);
    Listen("close ", Net::OnClose);
    Listen("error ", Net::OnConnectError);
    Listen("start ", Net::ReConnectStart);
    Listen("success ", Net::ReConnectSuccess);
    Listen("lost ", Net::ReConnectFailed);
  }
  ~NetModTest() override {
    // The events are static and outlive the fixture that their lambdas point to, so they are
    // emptied before it goes. The frame in between lets late reports run while that is still
    // possible.
    mod.Dispose();
    Frame(0);
    for (auto* event : listened) *event = nullptr;
    TimerMod::ClearAllAction();
    Clock::DriveByItself();
  }
  void Listen(const char* name, Action<>& event) {
    event += {[this, name] { events += name; }};
    listened.push_back(&event);
  }
  void Frame(double seconds) {
    Clock::Advance(seconds);
    Clock::NextFrame();
    // The slot is emptied before the call, so that whatever the callbacks put there waits for the
    // next frame.
    std::exchange(VlkGame::Facade::Common::External::NextFrameExecute, nullptr)();
    TimerMod::Inst().Update();
    mod.Update();
  }
  // Of the time after the attempt that is under way.
  std::string After(double seconds) {
    // The attempt has to end first, because only then does NetMod set the timer for the next one.
    // The idle frames after the jump give the consequences time to be reported.
    peer.Until([&] { return !mod.TcpClient().Connecting(); });
    Frame(seconds);
    Frame(0);
    Frame(0);
    return std::exchange(events, "");
  }
  std::string Until(const std::string& text) {
    peer.Until([&] { return events == text; });
    return std::exchange(events, "");
  }

  NetMod& mod = NetMod::Instance();
  std::string events;
  std::vector<Action<>*> listened;
  net::Peer peer{[this] { Frame(0); }};
};

TEST_F(NetModTest, ReconnectsAfterALossUntilItIsToldToStop) {
  Net::Connect("127.0.0.1", peer.Port(), 5);
  peer.Accept();
  EXPECT_EQ(Until("connect "), "connect ");
  EXPECT_TRUE(NetMod::S_bConnected());
  uint8_t frame[14] = {};
  EXPECT_TRUE(Net::SendRaw(1, frame));

  peer.Close();
  EXPECT_EQ(Until("close start success "), "close start success ");
  peer.Accept();
  // A timer left over from the finished sequence would show itself within these 100 seconds.
  EXPECT_EQ(After(100), "");

  // The first attempt starts inside this call, and TryReconnect clears s_bConnected, so the send
  // that follows is refused until OnConnected has run.
  Net::ReconnectAgain();
  EXPECT_FALSE(Net::SendRaw(1, frame)) << "the new connection has no key yet";
  EXPECT_EQ(Until("close start success "), "close start success ");
  peer.Accept();
  // Two closes are expected: one from Drop itself, one from OnClosed when the loss is reported and
  // the sequence starts.
  Net::Disconnect();
  EXPECT_FALSE(Net::SendRaw(1, frame));
  EXPECT_EQ(Until("close close start success "), "close close start success ");
  Net::ForceDisconnect();
  EXPECT_EQ(After(100), "close ");
  EXPECT_FALSE(NetMod::S_bConnected());
}

TEST_F(NetModTest, TriesThreeTimesFiveSecondsApart) {
  peer.Refuse();
  Net::Connect("127.0.0.1", peer.Port(), 5);
  EXPECT_EQ(After(0), "error ");
  // Dispose clears connecting_ while this attempt is pending, so its failure must not turn up as
  // an error after the new Start.
  Net::Connect("127.0.0.1", peer.Port(), 5);
  mod.Dispose();
  mod.Start();
  EXPECT_EQ(After(0), "") << "a restart came first";
  Net::Connect("127.0.0.1", peer.Port(), 5);
  EXPECT_EQ(After(0), "error ");
  Net::ReconnectAgain();
  // The first attempt is made at once, and the 5.1 seconds after its failure bring the second; the
  // next 5.1 bring the third. After that one 4.7 seconds are too few, but with 0.5 more the 5 are
  // over and the sequence is lost.
  EXPECT_EQ(After(5.1), "close start ");
  EXPECT_EQ(After(5.1), "");
  EXPECT_EQ(After(4.7), "");
  EXPECT_EQ(After(0.5), "lost ");
  EXPECT_EQ(After(100), "");

  // To be told off in between ends it as well.
  Net::ReconnectAgain();
  Net::ForceDisconnect();
  EXPECT_EQ(After(100), "close start close ");
}

TEST_F(NetModTest, TheGameGoesOnWhileTheServerDoesNotAnswer) {
  Net::Connect("127.0.0.1", peer.Port(), 5);
  peer.Accept();
  EXPECT_EQ(Until("connect "), "connect ");
  peer.Ignore();
  peer.Close();
  EXPECT_EQ(Until("close start "), "close start ");
  // Frames go on while the attempt is pending, and 10 seconds stay below its timeout of 15.
  Frame(10);
  EXPECT_TRUE(mod.TcpClient().Connecting());
  Net::ForceDisconnect();
  EXPECT_FALSE(mod.TcpClient().Connecting());
  EXPECT_EQ(After(100), "close ");
}

TEST_F(NetModTest, TheServersLastWordIsHeardBeforeTheLoss) {
  // Atomic because OnReceivePayload runs on the receiving thread and DoNetworkLoop on the main
  // one.
  std::atomic<bool> kicked{false};
  Net::Externals::OnReceivePayload = {{[&](int, Net::Bytes) { kicked = true; }}};
  Net::Externals::DoNetworkLoop = {{[&] {
    if (kicked.exchange(false)) Net::ForceDisconnect();
  }}};
  Net::Connect("127.0.0.1", peer.Port(), 5);
  peer.Accept();
  EXPECT_EQ(Until("connect "), "connect ");
  peer.Write(net::Big(6) + net::Big(7, 2));
  peer.Close();
  // No frame runs during this wait, so s_bConnected is still true and the refusal comes from
  // client_. The next frame then finds both the message and the loss, and ForceDisconnect has to
  // come first for a single close.
  EXPECT_TRUE(host::WaitFor([] { return !Net::SendRaw(1, {}); }));
  EXPECT_EQ(After(100), "close ") << "and no reconnect";
  Net::Externals::OnReceivePayload = nullptr;
  Net::Externals::DoNetworkLoop = nullptr;
}

TEST_F(NetModTest, ARestartEndsRecordsAndKeepsThemWhole) {
  host::TempFolder folder;
  const std::string before = host::Folders::PersistentData();
  host::Folders::PersistentData(folder / "data");
  Net::StartRecord();
  Frame(0);
  Net::RecordMessage(7, {});
  mod.Dispose();
  EXPECT_FALSE(mod.IsRecording());
  const std::filesystem::path file = *std::filesystem::directory_iterator(folder / "data");
  // The HeroObjectID takes 8 bytes and the head of the one message 16; its body is empty.
  EXPECT_EQ(std::filesystem::file_size(file), 8 + 16u);

  mod.Start();
  Net::StartPlayRecord(file.stem(), 0);
  EXPECT_TRUE(Net::IsPlayingRecord());
  mod.Dispose();
  EXPECT_FALSE(mod.IsPlayingRecord());
  mod.Start();
  host::Folders::PersistentData(before);
}

TEST_F(NetModTest, WhoeverHearsOfALossMayEndTheConnectionForGood) {
  // A listener of OnClose ends it before the start is announced, hence two closes; one of
  // ReConnectStart gets in between the start and the first attempt.
  for (auto [event, heard] : {std::pair(&Net::OnClose, "close close "), std::pair(&Net::ReConnectStart, "close start close ")}) {
    Net::Connect("127.0.0.1", peer.Port(), 5);
    peer.Accept();
    EXPECT_EQ(Until("connect "), "connect ");
    *event += {[first = true]() mutable {
      // ForceDisconnect raises OnClose again, so without this flag the listener would call itself
      // without end.
      if (std::exchange(first, false)) Net::ForceDisconnect();
    }};
    Net::ClientAutoReconnect();
    EXPECT_EQ(After(100), heard);
    EXPECT_FALSE(NetMod::S_bConnected());
  }
}

}  // namespace
