#include "sample/tour/frame/Backstage.h"

#include <dirent.h>
#include <fcntl.h>
#include <poll.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <thread>

#include "sample/server/ServerProcess.h"

namespace sample {
namespace {

// Whether the system runs a thread of the process, would run it, or reads a disk for it.
bool Works(pid_t process) {
  char text[96];
  std::snprintf(text, sizeof text, "/proc/%d/task", process);
  DIR* threads = opendir(text);
  bool works = false;
  for (dirent* thread; threads && !works && (thread = readdir(threads));) {
    int id = std::atoi(thread->d_name);
    if (id == 0 || id == gettid()) continue;
    std::snprintf(text, sizeof text, "%d/stat", id);
    int file = openat(dirfd(threads), text, O_RDONLY);
    ssize_t length = read(file, text, sizeof text - 1);
    close(file);
    text[std::max<ssize_t>(length, 0)] = 0;
    const char* afterName = std::strrchr(text, ')');
    works = afterName && (afterName[2] == 'R' || afterName[2] == 'D');
  }
  if (threads) closedir(threads);
  return works;
}

}  // namespace

bool Backstage::AnybodyWorks() const {
  return Works(getpid()) || std::ranges::any_of(servers_, [](const Server& server) { return Works(server.process); });
}

void Backstage::HoldServers(bool held) const {
  for (const Server& server : servers_)
    if (server.process) kill(server.process, held ? SIGSTOP : SIGCONT);
}

void Backstage::KillGameServer() {
  Server& server = servers_.at(0);
  // Its handle turns readable once all its threads have ended, and so its sockets are closed.
  pollfd ended{int(syscall(SYS_pidfd_open, server.process, 0)), POLLIN, 0};
  if (ended.fd < 0) throw std::runtime_error("the game server is dead already");
  kill(server.process, SIGKILL);
  poll(&ended, 1, -1);
  close(ended.fd);
  close(server.input);
  server.process = 0;
}

void Backstage::StartGameServer(int port) {
  setenv("SERVER_TIME", std::to_string(told_).c_str(), true);
  const ServerProcess fresh("game_server", port);
  if (fresh.port != port) throw std::runtime_error("the fresh game server doesn't listen");
  servers_.at(0) = {fresh.process, fresh.hold};
}

void Backstage::CatchUp(int64_t time) {
  if (std::exchange(told_, time) != time)
    for (const Server& server : servers_)
      if (server.process) dprintf(server.input, "%lld\n", static_cast<long long>(time));
  // Twice in a row: work may pass to a thread that was just looked at. One that never rests holds up a frame, not the tour.
  auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
  while ((AnybodyWorks() || AnybodyWorks()) && std::chrono::steady_clock::now() < end)
    std::this_thread::sleep_for(std::chrono::microseconds(100));
}

}  // namespace sample
