/*
 * Checks the client against a peer on the loopback address: first the trace of states that each
 * kind of attempt leaves, then the transfer of buffers in both directions. The client works on its
 * own thread, so the tests poll for results.
 */
#include "net/side/TcpClient.h"

#include "net/testing/Peer.h"

using namespace Tessaly::Net;

namespace {

// The states of one attempt, to its end.
std::vector<TcpState> Trace(TcpClient& client) {
  std::vector<TcpState> states;
  // Serves only for its `Until`; nobody connects to it.
  net::Peer waiting;
  EXPECT_TRUE(waiting.Until([&] {
    TcpState state;
    while (client.TraceState(state)) states.push_back(state);
    // A last state below `Connecting` means the attempt is over.
    return !states.empty() && states.back() < TcpState::Connecting;
  }));
  return states;
}

TEST(SideTcpClient, TellsHowEachAttemptEnded) {
  using enum TcpState;
  TcpClient client(TcpConfig::Create(5000, 5000));
  net::Peer peer, gone;
  gone.Refuse();

  client.Connect("127.0.0.1", gone.Port());
  EXPECT_EQ(Trace(client), (std::vector{Connecting, ConnectFailed}));
  client.Connect("no such host", peer.Port());
  EXPECT_EQ(Trace(client), (std::vector{Connecting, HostUnknown}));
  // Cut to 16 bits this would be the peer's real port, so the attempt must fail rather than
  // connect.
  client.Connect("127.0.0.1", peer.Port() + 65536);
  EXPECT_EQ(Trace(client), (std::vector{Connecting, HostUnknown}));
  client.Connect("localhost", peer.Port(), true);
  peer.Accept();
  TcpState state = Connecting;
  // Each pass takes one state, so the trace is empty once `Connected` is seen and only
  // `Disconnected` is left to come.
  EXPECT_TRUE(peer.Until([&] { return client.TraceState(state) && state == Connected; }));
  client.Disconnect();
  EXPECT_EQ(Trace(client), std::vector{Disconnected});
  client.Connect("127.0.0.1", peer.Port());
  peer.Accept();
  peer.Close();
  NetDataProvider provider;
  uint8_t byte[1];
  provider.Reset(byte);
  // Without a buffer to fill, the client would not look at the socket and would miss the close.
  peer.Until([&] { return client.Recv(provider); });
  EXPECT_EQ(Trace(client), (std::vector{Connecting, Connected, ConnectFailed}));
  EXPECT_FALSE(client.Recv(provider));
}

TEST(SideTcpClient, MovesOneBufferEachWay) {
  TcpClient client(TcpConfig::Create());
  net::Peer peer;
  client.Connect("127.0.0.1", peer.Port());
  peer.Accept();

  std::vector<uint8_t> sent(3'000'000, 'x'), received(5);  // more than the system buffers
  NetDataProvider sending, receiving, late;
  sending.Reset(sent);
  receiving.Reset(received);
  EXPECT_TRUE(peer.Until([&] { return client.Send(sending); }));
  late.Reset(received, 0, 0);
  // An empty range finishes with no bytes from the peer and frees the slot for the next buffer.
  EXPECT_TRUE(client.Recv(late));
  EXPECT_TRUE(peer.Until([&] { return late.Finish(); }));
  EXPECT_TRUE(client.Recv(receiving));
  // The large buffer still occupies the slot, as the peer has read nothing yet.
  EXPECT_FALSE(client.Send(late));
  peer.Write("he");
  EXPECT_FALSE(receiving.Finish());
  // Makes six bytes for a buffer of five; the last one stays unread.
  peer.Write("llo!");
  EXPECT_TRUE(peer.Until([&] { return receiving.Finish(); }));
  EXPECT_EQ(std::string(received.begin(), received.end()), "hello");
  EXPECT_EQ(peer.Read(sent.size()), std::string(sent.size(), 'x'));
  EXPECT_TRUE(peer.Until([&] { return sending.Finish(); }));
}

}  // namespace
