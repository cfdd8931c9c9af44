// The sample world's chat server, for one machine:
//   CHAT_ACCOUNTS="ID:TOKEN ID:TOKEN..." chat_server [PORT]      0, or none, takes any free port
// With CHAT_MISCHIEF=SEED its messages go wrong (../Mischief.h).
#include <charconv>
#include <sstream>
#include <thread>

#include "sample/server/ServerLife.h"
#include "sample/server/chat/Session.h"

using namespace sample;
using namespace sample::chat;
using asio::ip::tcp;

namespace {

// Each accept starts the next, even after an error. The references are kept in the handler, so all
// three objects must outlive io.run().
void Accept(tcp::acceptor& acceptor, Accounts& accounts, Service& service) {
  acceptor.async_accept([&](asio::error_code error, tcp::socket socket) {
    if (!error) std::make_shared<Session>(std::move(socket), accounts, service)->Read();
    Accept(acceptor, accounts, service);
  });
}

}  // namespace

int main(int count, char** words) {
  Accounts accounts;
  std::vector<std::string> ids;
  std::istringstream listed(std::getenv("CHAT_ACCOUNTS") ? std::getenv("CHAT_ACCOUNTS") : "");
  // For "7:ab 8:cd" this reads 7 with ab, then 8 with cd; an entry without a colon ends the loop.
  for (std::string id, token; std::getline(listed >> std::ws, id, ':') >> token;) accounts[ids.emplace_back(id)].token = token;

  uint16_t port = 0;
  std::string_view text = count > 1 ? words[1] : "0";
  auto read = std::from_chars(text.begin(), text.end(), port);
  // Checking ptr rejects "80x", and ec rejects 70000, which doesn't fit 16 bits.
  if (count > 2 || read.ec != std::errc() || read.ptr != text.end() || accounts.empty()) {
    std::fprintf(stderr, "CHAT_ACCOUNTS=\"ID:TOKEN ID:TOKEN...\" chat_server [PORT]\n");
    return 2;
  }
  try {
    Service service(ids, RandomText(8));
    asio::io_context io;
    tcp::acceptor acceptor(io, {asio::ip::address_v4::loopback(), port});
    // With port 0 the system picks one, so the real number is asked of the acceptor.
    ServerLife::Listens("chat server", acceptor.local_endpoint().port());
    Accept(acceptor, accounts, service);
    // Declared last, so that it is joined before io and service are destroyed.
    std::jthread life([&] {
      ServerLife::Follow([] {});
      io.stop();
    });
    io.run();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "chat server: %s\n", error.what());
    return 1;
  }
}
