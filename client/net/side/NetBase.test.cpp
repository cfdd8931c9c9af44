/*
 * Plays the server by hand against one NetBase and checks both the bytes it sends and what its
 * callbacks say. The callbacks add short words to one string, in which states and frame types
 * appear as numbers; Said hands it out and empties it. The transport moves when the peer runs the
 * function it was given, which calls Update, or when Wait pushes the clock on and updates once.
 * Most tests call Connect, let Establish answer the handshake and go on from there.
 */
#include "net/side/NetBase.h"

#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "net/testing/Peer.h"

using namespace Tessaly::Net;
using net::Big;

namespace {

std::string Text(Bytes bytes) { return {bytes.begin(), bytes.end()}; }
// The length counts the payload without the type byte: "hello" makes 4 + 1 + 5 = 10 bytes.
std::string Frame(NetContentType type, const std::string& payload = "") {
  return Big(int64_t(payload.size())) + char(type) + payload;
}

// A transport that is driven by hand, its server, and what its callbacks said.
struct NetBaseTest : testing::Test {
  NetBaseTest() { host::Clock::DriveByHand(); }
  ~NetBaseTest() override { host::Clock::DriveByItself(); }

  void Connect() { base.Connect("127.0.0.1", peer.Port(), true, "me", "secret", "phone"); }
  void Establish(const std::string& hello, const std::string& session = "S1") {
    peer.Accept();
    EXPECT_EQ(peer.Read(hello.size()), hello);
    peer.Write(Frame(NetContentType::Establish, session));
    EXPECT_TRUE(peer.Until([&] { return state == NetState::Connected; }));
  }
  void Wait(double seconds) {
    host::Clock::Advance(seconds);
    base.Update();
  }
  std::string Said() { return std::exchange(said, ""); }

  // Declared before base, whose destructor disconnects and may still call back into these.
  std::string said;
  bool full = false;
  NetState state = NetState::Unconnected;
  NetBase base{NetBaseConfig::Create(TcpConfig::Create()),
               {{[this](NetState entered) { said += ToText(state = entered) + " "; }},
                {[this](int32_t, NetContentType type) { said += "sent" + ToText(type) + " "; }},
                {[this](Bytes data, bool error) { said += (error ? "error:" : "data:") + Text(data) + " "; }},
                {[this](Bytes data) { said += "heartbeat:" + Text(data) + " "; }},
                {[this](Bytes data) { said += "invalid:" + Text(data) + " "; }},
                {[this] { return full; }}}};
  net::Peer peer{[this] { base.Update(); }};

  // The device id comes last and so has no length in front of it.
  const std::string connect = Frame(NetContentType::Connect, Big(2) + "me" + Big(6) + "secret" + "phone");
  static std::string Reconnect(const std::string& session) { return Frame(NetContentType::Reconnect, Big(2) + "me" + session); }
};

TEST_F(NetBaseTest, SpeaksWithTheServerAndTakesUpItsSession) {
  Connect();
  Establish(connect);
  EXPECT_EQ(Said(), "2 sent1 3 ");

  base.Send(Bytes(reinterpret_cast<const uint8_t*>("hello"), 5));
  EXPECT_EQ(peer.Read(10), Frame(NetContentType::Data, "hello"));
  // The last one shows that all before it were handled; a client's type means nothing from a server.
  peer.Write(Frame(NetContentType::Data, "a") + Frame(NetContentType::DataError) + Frame(NetContentType::Connect, "?") +
             Frame(NetContentType::Error) + Frame(NetContentType::Error, "\4xy") + Frame(NetContentType::Heartbeat, "t"));
  EXPECT_TRUE(peer.Until([&] { return said.ends_with("heartbeat:t "); }));
  EXPECT_EQ(Said(), "sent100 data:a error: invalid:xy heartbeat:t ");

  Wait(9.9);
  EXPECT_TRUE(peer.Quiet());
  Wait(0.1);
  EXPECT_EQ(peer.Read(5), std::string("\0\0\0\0\5", 5));
  EXPECT_TRUE(peer.Until([&] { return said == "sent5 "; }));

  Said();
  base.Disconnect(false);
  EXPECT_EQ(Said(), "1 0 ");
  EXPECT_EQ(peer.Read(5), Frame(NetContentType::Disconnect));
  EXPECT_TRUE(peer.Closed());

  Connect();
  Establish(Reconnect("S1"), "");
  base.Disconnect(false);
  Connect();
  Establish(Reconnect(""));  // an empty session is one as well
}

TEST_F(NetBaseTest, WaitsLongerBeforeEachRetryAndThenGivesUp) {
  peer.Refuse();
  Connect();
  // Base and step are 3 s each, so retry n waits 3 + 3n: 6, 9 and 12 s. The attempt after the 12 s
  // is the last, and its failure gives ConnectFailed instead of Unconnected.
  for (double wait : {6.0, 9.0, 12.0}) {
    EXPECT_TRUE(peer.Until([&] { return said.ends_with("2 0 "); })) << said;
    Said();
    Wait(wait - 0.01);
    EXPECT_EQ(Said(), "") << wait;
    Wait(0.01);
  }
  EXPECT_TRUE(peer.Until([&] { return state == NetState::ConnectFailed; }));
  Wait(100);
  EXPECT_EQ(Said(), "2 -996 ");
}

TEST_F(NetBaseTest, AnswersTheServersErrors) {
  struct Case {
    char code;
    NetState end;
    std::string next;
  };
  // A session error starts over with a full Connect, while a refused send takes up the old
  // session. Where next is empty, only the final state is checked.
  for (const Case& one : {Case{0, NetState::TokenIncorrect, ""}, Case{1, NetState::Connected, connect},
                          Case{2, NetState::Connected, Reconnect("S1")}, Case{3, NetState::KickedOut, ""}}) {
    Connect();
    Establish(connect);
    peer.Write(Frame(NetContentType::Error, {one.code}));
    if (one.next.empty()) EXPECT_TRUE(peer.Until([&] { return state == one.end; })) << int(one.code);
    else Establish(one.next);
    // Forgets S1, or the next round would open with a Reconnect and not with connect.
    base.Disconnect(true);
  }
  // One who leaves meanwhile doesn't come back.
  for (char code : {1, 2}) {
    Connect();
    Establish(connect);
    // The frame comes in two parts, the type and code just before Disconnect. Whether or not they
    // are still read, the wish to leave must win over the reconnect that these codes ask for.
    peer.Write(Big(1));
    peer.Quiet();
    peer.Write(std::string{char(NetContentType::Error), code});
    base.Disconnect(true);
    EXPECT_EQ(state, NetState::Unconnected);
  }
}

TEST_F(NetBaseTest, ReconnectsAfterALostOrGarbledConnection) {
  Connect();
  Establish(connect);
  // In turn: a plain close, a negative length, a length above 256 MiB, and a frame that breaks off
  // after 4 of its 9 bytes. The two of five bytes must make the transport hang up by itself, as
  // the peer stays open.
  for (const std::string& last : {std::string(), Big(-1) + "d", Big((256 << 20) + 1) + "d", Big(9) + "dhalf"}) {
    peer.Write(last);
    if (last.size() != 5) peer.Close();
    EXPECT_TRUE(peer.Until([&] { return state == NetState::Unconnected; })) << last.size();
    // Six seconds do in every round because an established connection starts the count of retries
    // anew; otherwise the second round would need nine.
    Wait(6);
    Establish(Reconnect("S1"));
  }
}

TEST_F(NetBaseTest, StopsWhenTheServerFallsSilentOrNobodyHasRoomForMore) {
  Connect();
  Establish(connect);
  Said();
  full = true;
  peer.Write(Frame(NetContentType::Data, "a"));
  EXPECT_TRUE(peer.Quiet());
  EXPECT_EQ(Said(), "");
  full = false;
  EXPECT_TRUE(peer.Until([&] { return said == "data:a "; }));
  full = true;
  peer.Write(Frame(NetContentType::Data, "b"));
  // The receive time-out of 30 s runs on while "b" is held up.
  Wait(30);
  EXPECT_TRUE(peer.Until([&] { return state == NetState::OperateTimeout; }));
  Connect();
  Establish(Reconnect("S1"));
}

}  // namespace
