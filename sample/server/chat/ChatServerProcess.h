#pragma once
// For tests and benchmarks that talk through the sample world's chat server.
#include <random>

#include "host/base/Format.h"
#include "net/side/NetLogic.h"
#include "sample/server/ServerProcess.h"

namespace sample {

class ChatServer {
 public:
  ChatServer() {
    std::string accounts;
    for (const char* id : {"12313", "12314", "12315", "12316"}) accounts += Format("{0}:{1} ", id, TokenOf(id));
    setenv("CHAT_ACCOUNTS", accounts.c_str(), 1);
    process_.emplace("chat_server");
  }
  ~ChatServer() { process_->End(); }

  // On the same port, and with nothing of what it knew.
  void Restart() {
    int port = Port();
    process_->End();
    process_.emplace("chat_server", port);
  }
  int Port() const { return process_->port; }
  void Connect(Tessaly::Net::NetLogic& net, const std::string& id) const {
    net.Connect("127.0.0.1", Port(), true, id, TokenOf(id), "test");
  }
  // Without a limit on requests, and quick to come back.
  static Tessaly::Net::NetLogicConfig Eager() {
    using namespace Tessaly::Net;
    return NetLogicConfig::Create(NetBaseConfig::Create(TcpConfig::Create(), 0, 20, 0), 1 << 20, 0);
  }
  std::string TokenOf(const std::string& id) const { return secret_ + id; }

 private:
  const std::string secret_ = std::to_string(std::random_device()());
  std::optional<ServerProcess> process_;
};

}  // namespace sample
