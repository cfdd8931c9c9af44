/*
 * Opens TCP connections and moves bytes over them. The sockets are non-blocking, so no thread is
 * held inside connect, recv or send; where something must be waited for, the code goes to Poll,
 * which can watch a Waker beside the socket. Literal or Resolve gives the addresses, the
 * constructor connects to one of them, and Send and Receive then alternate a try with a wait.
 */
#include "net/Socket.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <pthread.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <atomic>
#include <cstring>
#include <stdexcept>
#include <system_error>
#include <thread>

namespace net {
namespace {

using Steady = std::chrono::steady_clock;

[[noreturn]] void Fail(int error, const char* what) { throw std::system_error(error, std::generic_category(), what); }

// Rounds up, so that the last fraction of a millisecond is waited out rather than spun through. A
// deadline that has passed gives 0, since poll takes a negative time as for ever.
Milliseconds Left(Steady::time_point end) {
  return std::max(std::chrono::ceil<Milliseconds>(end - Steady::now()), Milliseconds(0));
}

int Open(const Address& address, Steady::time_point end, const Waker* stop, SocketBuffers buffers) {
  int handle = socket(address.storage.ss_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  if (handle < 0) Fail(errno, "socket");
  try {
    int on = 1;
    setsockopt(handle, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    // Before connect, because the handshake settles the window scale from the receive buffer.
    if (buffers.send) setsockopt(handle, SOL_SOCKET, SO_SNDBUF, &buffers.send, sizeof buffers.send);
    if (buffers.receive) setsockopt(handle, SOL_SOCKET, SO_RCVBUF, &buffers.receive, sizeof buffers.receive);
    if (connect(handle, reinterpret_cast<const sockaddr*>(&address.storage), address.length) == 0) return handle;
    if (errno != EINPROGRESS) Fail(errno, "connect");
    // poll skips a negative descriptor, so without `stop` the second entry stays silent.
    pollfd wait[] = {{handle, POLLOUT, 0}, {stop ? stop->Handle() : -1, POLLIN, 0}};
    if (!Poll(wait, Left(end))) Fail(ETIMEDOUT, "connect");
    if (wait[1].revents) Fail(ECANCELED, "connect");
    // A refused connection makes the socket ready as well; how the attempt ended stands in
    // SO_ERROR.
    int error = 0;
    socklen_t length = sizeof error;
    getsockopt(handle, SOL_SOCKET, SO_ERROR, &error, &length);
    if (error) Fail(error, "connect");
    return handle;
  } catch (...) {
    close(handle);
    throw;
  }
}

}  // namespace

bool Poll(std::span<pollfd> on, std::optional<Milliseconds> longest) {
  auto end = Steady::now() + longest.value_or(Milliseconds(0));
  for (;;) {
    // Counted anew after each EINTR, so that signals don't lengthen the wait.
    int ready = poll(on.data(), on.size(), longest ? int(Left(end).count()) : -1);
    if (ready >= 0) return ready > 0;
    if (errno != EINTR) Fail(errno, "poll");
  }
}

std::vector<Address> Literal(const std::string& host, int port) {
  // Checked before the cast to uint16_t, which would turn 65536 into port 0.
  if (port < 0 || port > 65535) return {};
  Address address;
  auto* v4 = reinterpret_cast<sockaddr_in*>(&address.storage);
  auto* v6 = reinterpret_cast<sockaddr_in6*>(&address.storage);
  if (inet_pton(AF_INET, host.c_str(), &v4->sin_addr) == 1) {
    v4->sin_family = AF_INET;
    v4->sin_port = htons(uint16_t(port));
    address.length = sizeof *v4;
  } else if (inet_pton(AF_INET6, host.c_str(), &v6->sin6_addr) == 1) {
    v6->sin6_family = AF_INET6;
    v6->sin6_port = htons(uint16_t(port));
    address.length = sizeof *v6;
  } else {
    return {};
  }
  return {address};
}

std::vector<Address> Resolve(const std::string& host, int port) {
  addrinfo hints{}, *list = nullptr;
  hints.ai_socktype = SOCK_STREAM;
  if (port < 0 || port > 65535) throw std::runtime_error(host + ": there is no port " + std::to_string(port));
  if (int error = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &list))
    throw std::runtime_error(host + ": " + gai_strerror(error));
  std::vector<Address> addresses;
  for (addrinfo* one = list; one; one = one->ai_next) {
    if (one->ai_family != AF_INET && one->ai_family != AF_INET6) continue;
    Address& address = addresses.emplace_back();
    std::memcpy(&address.storage, one->ai_addr, one->ai_addrlen);
    address.length = one->ai_addrlen;
  }
  freeaddrinfo(list);
  return addresses;
}

Waker::Waker() : handle_(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {
  if (handle_ < 0) Fail(errno, "eventfd");
}
Waker::~Waker() { close(handle_); }
void Waker::Signal() { eventfd_write(handle_, 1); }
void Waker::Clear() {
  eventfd_t count;
  eventfd_read(handle_, &count);
}
bool Waker::Signalled() const {
  pollfd on[] = {{handle_, POLLIN, 0}};
  return Poll(on, Milliseconds(0));
}

std::vector<Address> Resolve(const std::string& host, int port, const Waker& stop, std::optional<Milliseconds> longest) {
  // The system's resolver can't be stopped: it answers into this, and nobody may be listening any more.
  struct Answer {
    Waker ready;
    std::atomic<bool> done{false};
    std::vector<Address> addresses;
    std::exception_ptr error;
  };
  // Shared with the thread, so that the answer lives until the later of the two is done with it.
  auto answer = std::make_shared<Answer>();
  std::thread([answer, host, port] {
    pthread_setname_np(pthread_self(), "resolver");
    try {
      answer->addresses = Resolve(host, port);
    } catch (...) {
      answer->error = std::current_exception();
    }
    // Set after the result and before the signal: whoever sees `done` can read the result, and
    // whoever is woken by `ready` finds it set.
    answer->done = true;
    answer->ready.Signal();
  }).detach();

  pollfd on[] = {{answer->ready.Handle(), POLLIN, 0}, {stop.Handle(), POLLIN, 0}};
  Poll(on, longest);
  // Tells an answer from a timeout or a stop; an answer that is there wins even if `stop` was
  // signalled too.
  if (!answer->done) return {};
  if (answer->error) std::rethrow_exception(answer->error);
  return std::move(answer->addresses);
}

Socket::Socket(std::span<const Address> addresses, Milliseconds longest, const Waker* stop, SocketBuffers buffers) {
  // One deadline for the whole list: with 5000 ms and a first address refused after 2000, the
  // second has 3000 left.
  auto end = Steady::now() + longest;
  for (size_t i = 0; i < addresses.size(); ++i) {
    try {
      handle_ = Open(addresses[i], end, stop, buffers);
      return;
    } catch (const std::system_error& error) {
      if (i + 1 == addresses.size() || error.code() == std::errc::operation_canceled || Left(end) == Milliseconds(0)) throw;
    }
  }
  // Reached only with an empty list, as the last address either returns or throws.
  Fail(EADDRNOTAVAIL, "connect");
}
Socket::~Socket() { close(handle_); }

std::optional<size_t> Socket::TryReceive(std::span<uint8_t> into) {
  for (;;) {
    ssize_t count = recv(handle_, into.data(), into.size(), 0);
    if (count >= 0) return size_t(count);
    if (errno == EAGAIN) return std::nullopt;
    if (errno != EINTR) Fail(errno, "receive");
  }
}

size_t Socket::TrySend(std::span<const uint8_t> bytes) {
  for (;;) {
    // With MSG_NOSIGNAL a broken connection gives the error EPIPE instead of a SIGPIPE, which
    // would end the process.
    ssize_t count = send(handle_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    if (count >= 0) return size_t(count);
    if (errno == EAGAIN) return 0;
    if (errno != EINTR) Fail(errno, "send");
  }
}

size_t Socket::Receive(std::span<uint8_t> into) {
  for (;;) {
    if (auto count = TryReceive(into)) return *count;
    pollfd on[] = {{handle_, POLLIN, 0}};
    Poll(on);
  }
}

void Socket::Send(std::span<const uint8_t> bytes, Milliseconds longest) {
  auto end = Steady::now() + longest;
  for (;;) {
    // Drops what the system took: of 10 bytes with 4 taken, 6 go round again. When the time runs
    // out, those 4 are already handed over.
    bytes = bytes.subspan(TrySend(bytes));
    if (bytes.empty()) return;
    pollfd on[] = {{handle_, POLLOUT, 0}};
    if (!Poll(on, Left(end))) Fail(ETIMEDOUT, "send");
  }
}

void Socket::Shutdown() { shutdown(handle_, SHUT_RDWR); }

}  // namespace net
