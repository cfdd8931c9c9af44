// The sample world's game server, for one machine:
//   game_server [PORT]      0, or none, takes any free port
#include <charconv>
#include <cstdio>
#include <string_view>
#include <thread>

#include "sample/server/game/Session.h"

using namespace sample;
using asio::ip::tcp;

namespace {

class Server {
 public:
  explicit Server(uint16_t port) : acceptor_(io_, {asio::ip::address_v4::loopback(), port}), timer_(io_) {}

  void Run() {
    ServerLife::Listens("game server", acceptor_.local_endpoint().port());
    std::thread([this] {
      ServerLife::Follow([this] { asio::post(io_, [this] { Tick(); }); });
      io_.stop();
    }).detach();
    Accept();
    if (!ServerLife::Driven()) Beat();
    io_.run();
  }

 private:
  void Accept() {
    acceptor_.async_accept([this](asio::error_code error, tcp::socket socket) {
      if (!error) sessions_.emplace_back(std::make_shared<Session>(std::move(socket), world_))->Start();
      Accept();
    });
  }

  void Beat() {
    timer_.expires_after(std::chrono::milliseconds(50));
    timer_.async_wait([this](asio::error_code) { Tick(), Beat(); });
  }

  // The world moves four times a second.
  void Tick() {
    if (Now() < moved_ + 0.25) return;
    moved_ = Now();
    std::erase_if(sessions_, [](auto& session) { return !session->Open(); });
    for (const Thing* thing : world_.Advance(moved_))
      for (auto& session : sessions_) session->Changed(*thing);
  }

  double moved_ = Now();
  asio::io_context io_;
  tcp::acceptor acceptor_;
  asio::steady_timer timer_;
  World world_{Now()};
  std::vector<std::shared_ptr<Session>> sessions_;
};

}  // namespace

int main(int count, char** words) {
  uint16_t port = 0;
  std::string_view text = count > 1 ? words[1] : "0";
  auto read = std::from_chars(text.begin(), text.end(), port);
  if (count > 2 || read.ec != std::errc() || read.ptr != text.end()) {
    std::fprintf(stderr, "game_server [PORT]\n");
    return 2;
  }
  try {
    Server(port).Run();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "game server: %s\n", error.what());
    return 1;
  }
}
