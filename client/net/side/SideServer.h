#pragma once
// A server of the side services, for tests: it greets the client and then says what the test wants.
#include "host/base/Strings.h"
#include "net/side/NetBase.h"
#include "net/testing/Peer.h"
#include "util/codecs/BitConverterEx.h"

namespace Tessaly::Net {

struct SideServer : net::Peer {
  using Peer::Peer;

  // Takes the next connection and its first frame; true when the client takes up a session.
  bool Greet() {
    Accept();
    auto [type, hello] = ReadFrame();
    WriteFrame(NetContentType::Establish, "session");
    return type == NetContentType::Reconnect;
  }
  std::pair<NetContentType, std::string> ReadFrame() {
    std::string head = Read(5);
    if (head.size() < 5) return {};
    return {NetContentType(head[4]), Read(size_t(Number(head)))};
  }
  void WriteFrame(NetContentType type, const std::string& payload) {
    Write(net::Big(int64_t(payload.size())) + char(type) + payload);
  }

  struct Request {
    int32_t id = 0, type = 0;
    std::string body;
    bool operator==(const Request&) const = default;
    friend std::ostream& operator<<(std::ostream& to, const Request& one) {
      return to << one.id << "/" << one.type << "/" << one.body;
    }
  };
  Request ReadRequest() {
    auto [type, payload] = ReadFrame();
    EXPECT_EQ(type, NetContentType::Data);
    if (payload.size() < 8) return {};
    return {Number(payload), Number(payload.substr(4)), payload.substr(8)};
  }
  // The answer to a request, with the server's time.
  void Reply(const Request& request, const std::string& body, bool error = false, int64_t time = 1000) {
    WriteFrame(error ? NetContentType::DataError : NetContentType::Data,
               net::Big(request.id) + net::Big(request.type) + net::Big(time, 8) + body);
  }
  void Notify(int32_t type, const std::string& body, bool error = false) {
    WriteFrame(error ? NetContentType::DataError : NetContentType::Data, net::Big(-1) + net::Big(type) + body);
  }

  static int32_t Number(const std::string& bytes) {
    int32_t number = 0;
    Utils::BitConverterEx::ToInt32InBigEndianOrder(number, host::BytesOf(bytes));
    return number;
  }
};

}  // namespace Tessaly::Net
