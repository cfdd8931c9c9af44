/*
 * Serves one tool over a Unix socket without blocking, driven by Poll. Each Poll accepts a
 * newcomer, reads only when no answers are waiting, calls Received for every complete line and
 * then sends what Send has gathered in out_. An answer given inside Received can thus leave in the
 * same Poll.
 */
#include "host/device/EditorConnection.h"

#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include "host/base/Guarded.h"
#include "host/base/Log.h"

namespace host {
namespace {
constexpr size_t kLongestMessage = 1 << 16;
}

EditorConnection::EditorConnection(std::string path) : path_(std::move(path)) {
  sockaddr_un address{.sun_family = AF_UNIX};
  // The path must leave room for its terminating zero.
  if (path_.size() >= sizeof address.sun_path) throw std::runtime_error("Too long a path for a socket: " + path_);
  path_.copy(address.sun_path, path_.size());
  // A socket file left by an earlier run would make bind fail.
  unlink(path_.c_str());
  listener_ = socket(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  if (bind(listener_, reinterpret_cast<sockaddr*>(&address), sizeof address) || chmod(path_.c_str(), 0600) ||
      listen(listener_, 1)) {
    close(listener_);
    throw std::runtime_error("Can't listen at " + path_);
  }
}

EditorConnection::~EditorConnection() {
  HangUp();
  close(listener_);
  unlink(path_.c_str());
}

void EditorConnection::HangUp() {
  if (tool_ >= 0) close(std::exchange(tool_, -1));
  // Half a message or unsent answers must not reach the next tool.
  in_.clear();
  out_.clear();
}

void EditorConnection::Send(std::string_view id, std::string_view text) {
  if (tool_ >= 0) out_.append(id).append(" ").append(text).append("\n");
}

void EditorConnection::Poll() {
  if (int tool = accept4(listener_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC); tool >= 0) {
    HangUp();
    tool_ = tool;
  }
  // A tool that doesn't take its answers gets no more of them.
  if (tool_ >= 0 && out_.empty()) Read();
  if (out_.empty()) return;
  // Without MSG_NOSIGNAL, a tool that has gone would end the game by SIGPIPE. What wasn't sent
  // stays for the next Poll.
  ssize_t sent = send(tool_, out_.data(), out_.size(), MSG_NOSIGNAL);
  if (sent >= 0) out_.erase(0, size_t(sent));
  else if (errno != EAGAIN && errno != EINTR) HangUp();
}

void EditorConnection::Read() {
  char bytes[4096];
  ssize_t count = recv(tool_, bytes, sizeof bytes, 0);
  if (count < 0 && (errno == EAGAIN || errno == EINTR)) return;
  // Zero means that the tool closed its end.
  if (count <= 0) return HangUp();
  in_.append(bytes, size_t(count));
  for (size_t end; (end = in_.find('\n')) != in_.npos; in_.erase(0, end + 1)) {
    std::string_view line(in_.data(), end), id = line.substr(0, line.find(' '));
    // "log a b" gives "log" and "a b". Without a blank the id is the whole line, and min keeps
    // substr in range, so the text is empty. Both views point into in_ and end with the call.
    Guarded([&] { Received(id, line.substr(std::min(id.size() + 1, end))); });
  }
  // Only an unfinished line is left here.
  if (in_.size() <= kLongestMessage) return;
  Console::Write(LogType::Error, "[EditorConnection] too long a message");
  HangUp();
}

}  // namespace host
