// The sample world's game server, for one machine:
//   game_server [PORT]      0, or none, takes any free port
// Says in one line where it listens, and ends with its standard input or with the program that started it.
#include <sys/prctl.h>
#include <unistd.h>

#include <charconv>
#include <csignal>
#include <cstdio>
#include <string_view>
#include <thread>

#include "Session.h"

using namespace sample;
using asio::ip::tcp;

namespace {

// Accepting, ticking and stopping all meet in io_: one thread runs its handlers, so sessions_ and
// world_ need no lock. The thread that reads the standard input touches nothing but io_.stop().
class Server {
 public:
  explicit Server(uint16_t port) : acceptor_(io_, {asio::ip::address_v4::loopback(), port}), timer_(io_) {}

  void Run() {
    std::printf("game server listens on 127.0.0.1:%d\n", acceptor_.local_endpoint().port());
    // Into a pipe the output is buffered, and whoever waits for the port would not see it without
    // this.
    std::fflush(stdout);
    std::thread([this] {
      char byte;
      while (read(STDIN_FILENO, &byte, 1) > 0) {
      }
      io_.stop();
    }).detach();
    Accept();
    Tick();
    io_.run();
  }

 private:
  void Accept() {
    acceptor_.async_accept([this](asio::error_code error, tcp::socket socket) {
      // A failed accept leaves no session behind, and the next one is awaited all the same.
      if (!error) sessions_.emplace_back(std::make_shared<Session>(std::move(socket), world_))->Start();
      Accept();
    });
  }

  void Tick() {
    timer_.expires_after(std::chrono::milliseconds(250));
    timer_.async_wait([this](asio::error_code) {
      // Closed sessions go first, so that changes are told only to open ones.
      std::erase_if(sessions_, [](auto& session) { return !session->Open(); });
      for (const Thing* thing : world_.Advance(Now()))
        for (auto& session : sessions_) session->Changed(*thing);
      Tick();
    });
  }

  // It comes first because acceptor_ and timer_ are built from it.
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
  // For 80x the reading stops before the end, 70000 is out of range for the port, and an empty
  // word is no number: all three end in the usage line.
  auto read = std::from_chars(text.begin(), text.end(), port);
  if (count > 2 || read.ec != std::errc() || read.ptr != text.end()) {
    std::fprintf(stderr, "game_server [PORT]\n");
    return 2;
  }
  prctl(PR_SET_PDEATHSIG, SIGTERM);
  try {
    Server(port).Run();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "game server: %s\n", error.what());
    return 1;
  }
}
