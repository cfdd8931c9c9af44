/*
 * Runs a whole NetLogic, with its real thread, against a SideServer, while the clock is moved by
 * hand. The callbacks come from that thread and write into Heard under a lock; the tests wait
 * until its text is exactly the one expected. Connect registers service 0, which only listens for
 * states, and clears the text once the connection stands. The logic under test allows 1000 bytes a
 * request and 4 requests a second.
 */
#include "net/side/NetLogic.h"

#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "net/side/SideServer.h"

using namespace Tessaly::Net;
using Request = SideServer::Request;

namespace {

// What the callbacks said, in order. They come from the thread of the connection.
class Heard {
 public:
  void Add(const std::string& what) {
    std::lock_guard hold(lock_);
    text_ += what + " ";
  }
  std::string Text() {
    std::lock_guard hold(lock_);
    return text_;
  }
  void Clear() {
    std::lock_guard hold(lock_);
    text_.clear();
  }

 private:
  std::mutex lock_;
  std::string text_;
};

struct NetLogicTest : testing::Test {
  NetLogicTest() { host::Clock::DriveByHand(); }
  ~NetLogicTest() override {
    // Ends the thread while the clock is still driven by hand; the destructor of logic then finds
    // nothing to stop.
    logic.Dispose();
    host::Clock::DriveByItself();
  }

  void Connect() {
    logic.Register(0, {[this](NetState state) { heard.Add(ToText(state)); }}, {});
    logic.Connect("127.0.0.1", server.Port(), true, "me", "secret", "phone");
    server.Greet();
    Hears("2 3 ");
    heard.Clear();
  }
  void Register(int32_t type) {
    logic.Register(type, {}, {[this](Bytes body) { heard.Add("notify:" + Text(body)); }});
  }
  void Ask(int32_t type, const std::string& body) {
    logic.Request(type, {body.begin(), body.end()}, {[this](Bytes reply) { heard.Add("reply:" + Text(reply)); }},
                  {[this](NetResponseErrorType why, Bytes error) {
                    heard.Add("error" + ToText(why) + ":" + Text(error));
                    // The body "again" asks for another try, any other gives the request up.
                    return Text(error) == "again";
                  }});
  }
  // Compares everything since the last Clear, so the expected text grows from call to call. On
  // failure it shows what was heard instead.
  bool Hears(const std::string& text) {
    return server.Until([&] { return heard.Text() == text; }) || (ADD_FAILURE() << heard.Text(), false);
  }
  // Moves the clock once the connection's thread has gone round: it starts a request's timer in the round after sending.
  void Later(double seconds) {
    for (int round = 0; round < 3; ++round) {
      // Shared with the callback, which may outlive this pass of the loop. No service has the type
      // -1, so the request is refused by the connection's thread, which proves that it has come
      // round.
      auto refused = std::make_shared<std::atomic<bool>>();
      logic.Request(-1, {}, {}, {[refused](NetResponseErrorType, Bytes) {
        *refused = true;
        return false;
      }});
      EXPECT_TRUE(server.Until([&] { return refused->load(); }));
    }
    host::Clock::Advance(seconds);
  }
  static std::string Text(Bytes bytes) { return {bytes.begin(), bytes.end()}; }

  // Stands before logic, so that it outlives the thread whose callbacks write here.
  Heard heard;
  SideServer server;
  NetLogic logic{nullptr, NetLogicConfig::Create(NetBaseConfig::Create(TcpConfig::Create()), 1000, 4)};
};

TEST_F(NetLogicTest, ServicesTakeTurnsWithOneRequestEach) {
  Connect();
  Register(7);
  Register(8);
  for (auto [type, body] : {std::pair(7, "a"), {7, "b"}, {8, "c"}}) Ask(type, body);
  auto first = server.ReadRequest(), second = server.ReadRequest();
  EXPECT_EQ(first, (Request{1, 7, "a"}));
  // "c" overtakes "b", which has to wait for the answer to "a".
  EXPECT_EQ(second, (Request{2, 8, "c"}));
  EXPECT_TRUE(server.Quiet());

  server.Reply(second, "C");
  server.Reply(second, "late");
  server.Reply({1, 9}, "nobody");
  server.WriteFrame(NetContentType::Data, "short");
  // 4 + 4 + 5 = 13 bytes name the open request but fall short of the 16 in front of a reply, so
  // request 1 stays open for its real answer below.
  server.WriteFrame(NetContentType::Data, net::Big(1) + net::Big(7) + "short");
  server.Notify(7, "news", true);
  server.Reply(first, "A");
  EXPECT_EQ(server.ReadRequest(), (Request{3, 7, "b"}));
  Hears("reply:C notify:news reply:A ");
}

TEST_F(NetLogicTest, UnansweredAndRefusedRequestsGoOutAgain) {
  Connect();
  Register(7);
  Ask(7, "a");
  auto request = server.ReadRequest();
  Later(1.9);
  EXPECT_TRUE(server.Quiet());
  // Makes 2.1 s in all, just past the resend interval of 2 s. The repeat carries the same id, so
  // an answer to either copy would fit.
  Later(0.2);
  EXPECT_EQ(server.ReadRequest(), request);

  // With a new id when the server wants it so.
  server.WriteFrame(NetContentType::Error, "\4" + net::Big(request.id) + net::Big(7));
  // Follows the error on the same connection, so once it is heard the error has been handled too.
  server.Notify(7, "x");
  Hears("notify:x ");
  heard.Clear();
  Later(2.1);
  request = server.ReadRequest();
  EXPECT_EQ(request, (Request{2, 7, "a"}));
  server.Reply(request, "again", true);
  Hears("error2:again ");
  Later(2.1);
  request = server.ReadRequest();
  // Asking again after a DataError also takes a new id, and also waits for the resend interval.
  EXPECT_EQ(request, (Request{3, 7, "a"}));
  server.Reply(request, "no", true);
  Hears("error2:again error2:no ");
}

TEST_F(NetLogicTest, SendsOnlySoManyRequestsASecond) {
  Connect();
  Register(7);
  for (int i = 0; i < 5; ++i) Ask(7, "a");
  for (int i = 0; i < 4; ++i) server.Reply(server.ReadRequest(), "A");
  // The service is free again, but four sends at the same moment have used up the second.
  EXPECT_TRUE(server.Quiet());
  Later(1.1);
  EXPECT_EQ(server.ReadRequest().id, 5);
}

TEST_F(NetLogicTest, RequestsThatCannotBeSentFailAndALostConnectionEndsThemAll) {
  Register(7);
  Ask(7, "early");
  Hears("error0: ");
  heard.Clear();
  Connect();
  Ask(9, "nobody");
  // With the 8 bytes in front this makes 1001, one too many; the 992 below just fit.
  Ask(7, std::string(993, 'x'));
  Hears("error0: error1: ");
  Ask(7, std::string(992, 'x'));
  Ask(7, "b");
  EXPECT_EQ(server.ReadRequest().body.size(), 992u);
  server.Close();
  // The state is told first, then both requests fail: the one under way and the one still waiting.
  Hears("error0: error1: 0 error0: error0: ");

  // The wait before the first retry.
  Later(6);
  EXPECT_TRUE(server.Greet());
  EXPECT_TRUE(server.Until([&] { return heard.Text().ends_with("2 3 "); }));
  Ask(7, "c");
  // Ids begin at 1 again after a lost connection.
  EXPECT_EQ(server.ReadRequest(), (Request{1, 7, "c"}));
}

TEST_F(NetLogicTest, ACallbackThatThrowsHarmsNobodyElse) {
  Connect();
  logic.Register(7, {[](NetState) { throw std::runtime_error("state"); }}, {[](Bytes) { throw std::runtime_error("notify"); }});
  Register(8);
  // The throw for "x" must not stop "y", which comes behind it.
  server.Notify(7, "x");
  server.Notify(8, "y");
  Hears("notify:y ");
  logic.Disconnect(true);
  EXPECT_EQ(server.ReadFrame().first, NetContentType::Disconnect);
  // Service 7 throws at state 1, and state 0 still gets through.
  Hears("notify:y 1 0 ");
}

TEST(NetTime, FollowsTheServersClock) {
  host::Clock::DriveByHand();
  NetTime time;
  EXPECT_EQ(time.CurrentTimestamp(), 0);
  auto sample = [&](double roundTrip, int64_t stamp) {
    time.SampleStart(5);
    host::Clock::Advance(roundTrip);
    time.SampleEnd(5, stamp);
  };
  // 40.1 ms count as 40, and half of that is the delay of 20.
  sample(0.0401, 10000);
  host::Clock::Advance(1);
  EXPECT_EQ(time.Delay(), 20);
  EXPECT_EQ(time.CurrentTimestamp(), 10020);  // one stamp says nothing about speed

  time.SampleEnd(5, 12000);  // unasked, after a second of ours: the server's clock runs twice as fast
  time.SampleEnd(5, 12000);  // at the same moment
  EXPECT_NEAR(time.TimestampScale(), 2, 1e-6);
  host::Clock::Advance(0.5001);
  // 12000 + 20 + 500 ms at double speed = 13020.
  EXPECT_NEAR(double(time.CurrentTimestamp()), 13020, 1);

  // Held back, and then here almost at once.
  time.SampleEnd(5, 14000);
  host::Clock::Advance(0.00001);
  time.SampleEnd(5, 15000);
  // From the first stamp to the last; the last two alone would give 1000 / 0.01.
  EXPECT_NEAR(time.TimestampScale(), 5000 / 1500.1, 0.01);

  // Sent twice and answered once: the next round trip is no longer for it.
  time.SampleStart(5);
  host::Clock::Advance(1);
  sample(1, 0);
  host::Clock::Advance(600);
  // These push out the first delay of 40. One of 2000 and 29 of 100 remain, with a mean of 163 and
  // a bound of about 124 around it, so only the 2000 is left out.
  for (int i = 0; i < 29; ++i) sample(0.1001, 0);
  EXPECT_EQ(time.Delay(), 50);  // the long one stands apart
  // Extreme stamps must merely be survived; the result isn't checked.
  for (int64_t stamp : {INT64_MAX, INT64_MIN}) sample(0.1, stamp);
  time.CurrentTimestamp();
  host::Clock::DriveByItself();
}

}  // namespace
