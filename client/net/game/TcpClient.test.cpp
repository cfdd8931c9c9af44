/*
 * Runs TcpClient against a peer on the local machine, with the clock moved by hand so that
 * timeouts of 10 and 20 seconds need no waiting. The fixture hooks itself into Net::Externals and
 * the client's events and writes down what arrives as text, which the tests compare. Payloads come
 * in on the connection's thread, events during DealMessage on the test's own.
 */
#include "net/game/TcpClient.h"

#include <gmock/gmock.h>

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/base/LogLines.h"
#include "net/Net.h"
#include "net/game/FrameReader.h"
#include "net/testing/Peer.h"

using host::Clock;
using net::Big;
using VlkGame::FrameReader;
using VlkGame::TcpClient;
using VlkGame::Facade::Net;

namespace {

// The length counts itself and the id: 4 + 2 + 5 = 11 for the body "plain".
std::string Message(int id, const std::string& body) { return Big(int64_t(6 + body.size())) + Big(id, 2) + body; }

// The connection, its server, and what was heard of it.
struct GameConnection : testing::Test {
  GameConnection() {
    Clock::DriveByHand();
    Net::Externals::IsEncrypt = {[] { return true; }};
    Net::Externals::OnReceivePayload = {{[this](int id, Net::Bytes body) {
      // A handler that fails: the exception ends the receiving thread and so the connection.
      if (id == 666) throw std::runtime_error("no such message");
      std::lock_guard hold(lock);
      received += std::to_string(id) + ":" + (body.size() > 99 ? "long" : std::string(body.begin(), body.end())) + " ";
    }}};
    Net::Externals::DoNetworkLoop = {{[this] { ++loops; }}};
    client.OnConnect = {{[this] { events += "connected "; }}};
    client.OnConnectFailed = {{[this] { events += "failed "; }}};
    client.OnClose = {{[this] { events += "closed "; }}};
  }
  ~GameConnection() override {
    Net::Externals::OnReceivePayload = nullptr;
    Net::Externals::DoNetworkLoop = nullptr;
    Net::Externals::IsEncrypt = nullptr;
    Net::GetRealIp = nullptr;
    Clock::DriveByItself();
  }

  // The first frame is the key, 4 bytes of length and 3 of "Key"; OnConnect waits for it.
  void Connect(const std::string& first = Big(7) + "Key") {
    client.Connect("127.0.0.1", peer.Port(), false, 5);
    peer.Accept();
    peer.Write(first);
    EXPECT_TRUE(peer.Until([&] { return events == "connected "; }));
    events.clear();
  }
  bool Receives(const std::string& text) {
    return peer.Until([&] {
      std::lock_guard hold(lock);
      return received == text;
    });
  }
  std::string Send(std::string frame) {
    EXPECT_TRUE(client.SendRaw({reinterpret_cast<uint8_t*>(frame.data()), frame.size()}));
    return peer.Read(frame.size());
  }

  // Declared before the client, so that they outlive its thread, which writes to `received` under
  // the lock.
  std::mutex lock;
  std::string received, events;
  int loops = 0;
  TcpClient client;
  net::Peer peer{[this] { client.DealMessage(); }};
};

TEST_F(GameConnection, TheServersKeyComesFirstAndEnciphersWhatWeSend) {
  Connect(Big(7) + "Key" + Message(1035, "plain") + Message(5, ""));
  EXPECT_TRUE(Receives("1035:plain 5: "));
  std::string split = Message(6, "whole");
  // Sends the 11 bytes in pieces of 2, 5 and 4: cut within the length, then within the body.
  for (size_t cut : {0, 2, 7}) {
    peer.Write(split.substr(cut, cut ? cut == 2 ? 5 : 99 : 2));
    peer.Quiet(5);
  }
  EXPECT_TRUE(Receives("1035:plain 5: 6:whole "));

  // The length stays plain, and the key stream runs on from frame to frame.
  EXPECT_EQ(Send("LEN1Plain"), "LEN1\xBB\xF3\x16\xE8\xD9");
  // "Plain" used up five bytes of the key stream, so "text" begins at the sixth.
  EXPECT_EQ(Send("LEN2text"), "LEN2\x40\xAF\x0A\xD3");
}

TEST_F(GameConnection, ReadsNoMoreWhileTooMuchWaits) {
  std::atomic<bool> full{true};
  std::atomic<int> asked{0};
  Net::Externals::IsFull = {[&] {
    ++asked;
    return full.load();
  }};
  auto waits = [&] { return peer.Until([&, before = asked.load()] { return asked > before + 2; }); };
  Connect();
  peer.Write(Message(1, "a"));
  EXPECT_TRUE(waits() && Receives(""));
  full = false;
  EXPECT_TRUE(Receives("1:a "));
  full = true;
  peer.Write(Message(2, "b"));
  EXPECT_TRUE(waits());
  // Joins the thread in mid-pause; its copy of IsFull refers to the locals above, which end with
  // this test.
  client.Close(true);  // a connection can end so
  Net::Externals::IsFull = nullptr;
}

TEST_F(GameConnection, WhatIsNoFrameEndsTheConnection) {
  struct Case {
    std::string bytes;
    bool good;
  };
  // The first payload is exactly MaxPayload, 2 bytes of id included; the next is one byte over.
  // Big(4) leaves a payload of 0, and Big(5) one byte, too few for an id.
  for (const Case& one :
       {Case{Message(7, std::string(FrameReader::MaxPayload - 2, 'x')), true}, Case{Big(5 + FrameReader::MaxPayload), false},
        Case{Big(5 + FrameReader::MaxPayload) + "ab", false}, Case{Big(4), false}, Case{Big(-1), false},
        Case{Big(INT32_MIN), false}, Case{Big(5) + "x", false}, Case{Message(666, "x"), false}, Case{"", false}}) {
    Connect();
    received.clear();
    peer.Write(one.bytes);
    if (one.good) EXPECT_TRUE(Receives("7:long "));
    if (one.good || one.bytes.empty()) peer.Close();
    EXPECT_TRUE(peer.Until([&] { return events == "closed "; })) << one.bytes.size();
    EXPECT_EQ(client.ResponseTime(), -1);
    uint8_t frame[14] = {};
    EXPECT_FALSE(client.SendRaw(frame));
    events.clear();
  }
}

TEST_F(GameConnection, TellsWhoeverWritesAServerWhatIsWrongWithIt) {
  using testing::HasSubstr;
  VlkGame::D::InitLogCallback(false, false, true, true);
  host::LogLines lines;
  Connect(Message(1035, ""));
  EXPECT_THAT(lines.Take(), HasSubstr("reads like message 1035"));

  client.DealMessage();
  auto wait = [&] {
    Clock::Advance(11);
    Clock::NextFrame();
    client.DealMessage();
  };
  // The id is read at offset 12, behind the length and 8 bytes more: 4 + 8 + 2 + 2 = 16.
  Send(Big(16) + std::string(8, 0) + Big(77, 2) + "hi");
  wait();
  EXPECT_THAT(lines.Take(), HasSubstr("since message 77"));
  Send(Big(14) + std::string(8, 0) + Big(1065, 2));
  peer.Write(Message(1035, "pong"));
  EXPECT_TRUE(Receives("1035:pong "));
  wait();
  // 1035 ended the general silence but doesn't answer 1065, so one line is logged.
  EXPECT_EQ(lines.Take(), "[TcpClient] the server has not answered message 1065 in 10 seconds\n");

  peer.Write(Message(7, "fine") + Message(666, "cut"));
  EXPECT_TRUE(peer.Until([&] { return events == "closed "; }));
  EXPECT_THAT(lines.Take(), HasSubstr("no such message (last came message 666, 3 bytes)"));
  VlkGame::D::InitLogCallback(false, false, false, false);
}

TEST_F(GameConnection, AnAttemptThatFailsIsReportedAndMessagesStillGetDelivered) {
  client.Connect("127.0.0.1", peer.Port(), false, 5);
  peer.Accept();
  peer.Quiet(5);
  Clock::Advance(20.1);
  Clock::NextFrame();
  EXPECT_TRUE(peer.Until([&] { return events == "failed "; }));  // no key came
  EXPECT_TRUE(peer.Closed());

  peer.Refuse();
  client.Connect("127.0.0.1", peer.Port(), false, 5);
  loops = 0;
  client.DealMessage();
  client.DealMessage();
  EXPECT_EQ(events, "failed failed ");
  // The second call reports nothing again, yet both run the loop, because the failed connection is
  // kept.
  EXPECT_EQ(loops, 2);
}

TEST_F(GameConnection, AsksElsewhereForAHostThatTheNameServiceLacks) {
  Net::GetRealIp = {[](const std::string& host) { return host == "no such host" ? "127.0.0.1" : "still none"; }};
  client.Connect("no such host", peer.Port(), false, 5);
  peer.Accept();
  peer.Write(Big(7) + "Key");
  EXPECT_TRUE(peer.Until([&] { return events == "connected "; }));
  client.Connect("no other host", peer.Port(), false, 5);
  client.DealMessage();
  // GetRealIp helped with the first host. "still none" can't be resolved either and leaves no
  // connection, so what gets reported is the loss of the earlier one.
  EXPECT_EQ(events, "connected closed ");
}

}  // namespace
