// The sample world's game server, for one machine:
//   game_server [PORT]      0, or none, takes any free port
#include <charconv>
#include <cstdio>
#include <string_view>
#include <thread>

#include "sample/server/ServerLife.h"
#include "sample/server/game/Session.h"

using namespace sample;
using asio::ip::tcp;

namespace {

// Accepts connections and moves the world on. World has no locks, so the accepting, the timer and
// the posted calls all run on the one thread that is in io_.run().
class Server {
 public:
  explicit Server(uint16_t port) : acceptor_(io_, {asio::ip::address_v4::loopback(), port}), timer_(io_) {}

  void Run() {
    ServerLife::Listens("game server", acceptor_.local_endpoint().port());
    std::thread([this] {
      // Follow has a thread to itself, and its callback only posts the work. When Follow returns,
      // stopping io_ ends Run.
      ServerLife::Follow([this] { asio::post(io_, [this] { world_.Advance(ServerLife::Now()); }); });
      io_.stop();
    }).detach();
    Accept();
    // The tour gives its own cues.
    if (!ServerLife::Driven()) {
      world_.TellStories();
      Beat();
    }
    io_.run();
  }

 private:
  void Accept() {
    acceptor_.async_accept([this](asio::error_code error, tcp::socket socket) {
      if (!error) {
        auto session = std::make_shared<Session>(std::move(socket), world_);
        world_.Join(session);
        session->Start();
      }
      Accept();
    });
  }

  // Sets the timer anew after each move, so the world moves at most every 50 ms.
  void Beat() {
    timer_.expires_after(std::chrono::milliseconds(50));
    timer_.async_wait([this](asio::error_code) {
      world_.Advance(ServerLife::Now());
      Beat();
    });
  }

  // Must stand before the acceptor and the timer, which are constructed from it.
  asio::io_context io_;
  tcp::acceptor acceptor_;
  asio::steady_timer timer_;
  World world_{ServerLife::Now()};
};

}  // namespace

int main(int count, char** words) {
  uint16_t port = 0;
  std::string_view text = count > 1 ? words[1] : "0";
  // The whole argument has to be a number of 16 bits: "70000" is out of range and "80x" leaves a
  // rest, so both print the usage.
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
