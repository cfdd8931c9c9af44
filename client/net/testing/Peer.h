#pragma once
// The other end of a connection, for tests: it reads and writes exactly the bytes that the test says, on the test's own
// thread. `idle` runs while it waits, for clients that need to be driven.
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <functional>
#include <string>

namespace net {

class Peer {
 public:
  explicit Peer(std::function<void()> idle = [] {}) : idle_(std::move(idle)), listener_(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t length = sizeof address;
    bind(listener_, reinterpret_cast<sockaddr*>(&address), length);
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &length);
    port_ = ntohs(address.sin_port);
    listen(listener_, 8);
  }
  ~Peer() {
    Close();
    Refuse();
    for (int waiting : queue_)
      if (waiting >= 0) close(waiting);
  }

  int Port() const { return port_; }

  // Waits for the next connection; the one before is closed.
  void Accept() {
    Close();
    if (Wait(listener_)) handle_ = accept(listener_, nullptr, nullptr);
  }
  // Whoever connects from now on gets no answer, as from a server that the network has lost.
  void Ignore() {
    listen(listener_, 0);
    sockaddr_in address{};
    socklen_t length = sizeof address;
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &length);
    for (int& waiting : queue_) {
      waiting = socket(AF_INET, SOCK_STREAM | (&waiting == queue_ ? 0 : SOCK_NONBLOCK), 0);
      connect(waiting, reinterpret_cast<sockaddr*>(&address), length);
    }
  }
  // Nobody can connect from now on.
  void Refuse() {
    if (listener_ >= 0) close(listener_);
    listener_ = -1;
  }

  std::string Read(size_t count) {
    std::string bytes(count, 0);
    for (size_t got = 0; got < count;) {
      ssize_t more = Wait(handle_) ? recv(handle_, bytes.data() + got, count - got, 0) : 0;
      if (more <= 0) {
        ADD_FAILURE() << "the client sent only " << got << " of " << count << " bytes";
        return bytes.substr(0, got);
      }
      got += size_t(more);
    }
    return bytes;
  }
  // True when the client has closed its end; bytes before that are dropped.
  bool Closed() {
    char bytes[4096];
    while (Wait(handle_))
      if (recv(handle_, bytes, sizeof bytes, 0) <= 0) return true;
    return false;
  }
  // True when the client sends nothing more for now.
  bool Quiet(int milliseconds = 40) {
    pollfd on{handle_, POLLIN, 0};
    auto end = Now() + std::chrono::milliseconds(milliseconds);
    while (Now() < end) {
      idle_();
      if (poll(&on, 1, 1) > 0) return false;
    }
    return true;
  }
  void Write(std::string_view bytes) {
    while (!bytes.empty()) {
      ssize_t sent = send(handle_, bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
      if (sent > 0) {
        bytes.remove_prefix(size_t(sent));
      } else if (errno != EAGAIN) {
        return;
      } else {
        idle_();
        usleep(1000);
      }
    }
  }
  void Close() {
    if (handle_ >= 0) close(handle_);
    handle_ = -1;
  }

  // Runs `idle` until it is so; false after a minute.
  bool Until(const std::function<bool()>& so) {
    auto end = Now() + std::chrono::seconds(60);
    while (!so()) {
      if (Now() > end) return false;
      idle_();
      usleep(1000);
    }
    return true;
  }

 private:
  static std::chrono::steady_clock::time_point Now() { return std::chrono::steady_clock::now(); }
  bool Wait(int handle) {
    pollfd on{handle, POLLIN, 0};
    bool ready = Until([&] { return poll(&on, 1, 0) > 0; });
    if (!ready) ADD_FAILURE() << "nothing came from the client";
    return ready;
  }

  std::function<void()> idle_;
  int listener_, handle_ = -1, port_ = 0;
  int queue_[2] = {-1, -1};  // takes all the room that it has
};

// A number as the servers write it.
inline std::string Big(int64_t value, int bytes = 4) {
  std::string text;
  while (bytes-- > 0) text += char(value >> (8 * bytes));
  return text;
}

}  // namespace net
