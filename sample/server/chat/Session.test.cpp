/*
 * Tests the chat server through real sockets, with frames put together byte by byte. Wire sends
 * one frame per Ask and blocks until the next one arrives, so a test runs as question and answer.
 * The tests cover who is let in, what happens to an older connection, and repeated requests.
 */
#include <arpa/inet.h>

#include "net/testing/Peer.h"
#include "sample/server/chat/ChatServerProcess.h"

namespace sample {
namespace {

using net::Big;

// A client that writes frames by hand.
struct Wire {
  explicit Wire(int port) {
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    EXPECT_EQ(connect(handle, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  }
  ~Wire() { close(handle); }

  // Gives the next frame's type and payload.
  std::string Ask(char type, const std::string& payload) {
    std::string frame = Big(std::ssize(payload)) + type + payload;
    send(handle, frame.data(), frame.size(), MSG_NOSIGNAL);
    return Read();
  }
  // The length is dropped and the type stays in front, hence the one byte more and the substr(1)
  // in the tests.
  std::string Read() {
    uint32_t size = 0;
    recv(handle, &size, 4, MSG_WAITALL);
    std::string frame(ntohl(size) + 1, 0);
    recv(handle, frame.data(), frame.size(), MSG_WAITALL);
    return frame;
  }
  int handle = socket(AF_INET, SOCK_STREAM, 0);
};

std::string Sized(const std::string& text) { return Big(std::ssize(text)) + text; }

TEST(ChatSession, IsOnlyForThoseWithATokenOrASession) {
  ChatServer server;
  // The explicit length of 2 keeps the zero byte, at which a plain literal would end.
  const std::string token = Sized(server.TokenOf("12313")), mismatch("\6\0", 2), noSession = "\6\1";
  const std::tuple<char, std::string, std::string> refused[] = {
      {1, Sized("12314") + token, mismatch}, {1, Sized("nobody") + token, mismatch},       {1, Sized("12313") + Big(-1), mismatch},
      {2, Sized("12313"), noSession},        {100, Big(1) + Big(0) + Big(101), noSession},
  };
  for (auto& [type, payload, answer] : refused) EXPECT_EQ(Wire(server.Port()).Ask(type, payload), answer);

  Wire first(server.Port()), second(server.Port());
  std::string established = first.Ask(1, Sized("12313") + token);
  EXPECT_EQ(Wire(server.Port()).Ask(2, Sized("12314") + established.substr(1)), noSession);
  // Coming back keeps the same session text, so both answers are equal.
  EXPECT_EQ(second.Ask(2, Sized("12313") + established.substr(1)), established);
  EXPECT_EQ(first.Read(), "\6\3");
  // One byte of type and eight of time.
  EXPECT_EQ(second.Ask(5, "").size(), 9u);
}

TEST(ChatSession, AnswersARepeatedRequestWithoutActingTwice) {
  ChatServer server;
  Wire wire(server.Port());
  wire.Ask(1, Sized("12313") + Sized(server.TokenOf("12313")));
  // Skips 1 byte of type, 8 of id and service and 8 of time, since the time may differ between two
  // equal answers.
  auto create = [&](int id) { return wire.Ask(100, Big(id) + Big(0) + Big(204) + "\x12\x01N").substr(17); };
  std::string made = create(1);
  EXPECT_EQ(create(1), made);
  EXPECT_NE(create(2), made);
  // A lone \x12 is a field's tag without length or content, so the request can't be parsed.
  EXPECT_EQ(wire.Ask(100, Big(3) + Big(0) + Big(204) + "\x12").substr(17), Big(9102));
}

}  // namespace
}  // namespace sample
