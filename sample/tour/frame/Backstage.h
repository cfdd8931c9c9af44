#pragma once
// Everybody who works for the game beside its main thread: its other threads, and the servers. The tour lets them finish before
// each frame, so that a load or an answer takes the same frames on a busy machine as on an idle one. Threads that look for work
// again and again sleep by the game's clock in between (host/base/Sleep.h), and so have a turn in each.
#include <sys/types.h>

#include <cstdint>
#include <string>
#include <vector>

namespace sample {

class Backstage {
 public:
  // `input` is our end of the server's standard input (see ServerLife.h). The game server comes first.
  void AddServer(pid_t process, int input) { servers_.push_back({process, input}); }
  // Tells the servers the time, in milliseconds since 1970, and returns once every thread waits for something.
  void CatchUp(int64_t time);
  void HoldServers(bool held) const;
  void KillGameServer();
  void StartGameServer(int port);  // a fresh one, in place of that

 private:
  struct Server {
    pid_t process;  // 0 while it is dead
    int input;
  };
  bool AnybodyWorks() const;

  std::vector<Server> servers_;
  int64_t told_ = 0;
};

}  // namespace sample
