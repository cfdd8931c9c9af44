#pragma once
// TCP for both connections of the client. Failures throw std::system_error, or std::runtime_error for a name that
// has no address.
#include <poll.h>
#include <sys/socket.h>

#include <chrono>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace net {

using Milliseconds = std::chrono::milliseconds;

struct Address {
  sockaddr_storage storage{};
  socklen_t length = 0;
  bool V6() const { return storage.ss_family == AF_INET6; }
};

// The one address that a literal names; none for a host name.
std::vector<Address> Literal(const std::string& host, int port);
// Asks the system's resolver, which may take its time; the addresses stand in its order.
std::vector<Address> Resolve(const std::string& host, int port);

// Waits until something is ready; false when the time ran out. No time means for ever.
bool Poll(std::span<pollfd> on, std::optional<Milliseconds> longest = {});

// Ends the waiting of one thread from another.
class Waker {
 public:
  Waker();
  ~Waker();
  Waker(const Waker&) = delete;
  void Signal();
  void Clear();
  bool Signalled() const;
  int Handle() const { return handle_; }

 private:
  int handle_;
};

// The same, but none where that takes too long, or once `stop` is signalled.
std::vector<Address> Resolve(const std::string& host, int port, const Waker& stop, std::optional<Milliseconds> longest = {});

struct SocketBuffers {
  int send = 0, receive = 0;  // bytes; 0 leaves the system's own
};

// One thread may send while another receives. Shutdown ends the waiting of both from any thread; the descriptor is
// given back only at the end of the object, so that its number never means another connection.
class Socket {
 public:
  // Tries the addresses in order until one accepts. A signalled `stop` ends the attempt as cancelled.
  Socket(std::span<const Address> addresses, Milliseconds longest, const Waker* stop = nullptr, SocketBuffers buffers = {});
  ~Socket();
  Socket(const Socket&) = delete;

  // Waits for at least one byte; 0 when the peer closed its side or after Shutdown.
  size_t Receive(std::span<uint8_t> into);
  // Sends everything, or fails when the peer takes too long to make room.
  void Send(std::span<const uint8_t> bytes, Milliseconds longest);
  void Shutdown();

  // For callers that wait on several things at once. These return nothing where they would have to wait.
  int Handle() const { return handle_; }
  std::optional<size_t> TryReceive(std::span<uint8_t> into);
  size_t TrySend(std::span<const uint8_t> bytes);

 private:
  int handle_ = -1;
};

}  // namespace net
