#pragma once
// What the sample's servers have in common. Each says in one line where it listens, and ends with its standard input or with
// the program that started it. Its time is the wall clock's, unless the tour drives it: then SERVER_TIME holds the first
// moment and each line of the input a later one, in milliseconds since 1970.
#include <sys/prctl.h>

#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>

namespace sample {

class ServerLife {
 public:
  static bool Driven() { return driven_ != 0; }
  static double Now() {  // seconds since 1970; any thread
    if (Driven()) return double(driven_) / 1000;
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
  }

  static void Listens(const char* name, int port) {
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    std::printf("%s listens on 127.0.0.1:%d\n", name, port);
    std::fflush(stdout);
  }

  // Returns when the server is to end. Calls `moved` whenever the driven time has gone on.
  template <class Moved>
  static void Follow(Moved moved) {
    for (char line[32]; std::fgets(line, sizeof line, stdin);)
      if (Driven()) {
        driven_ = std::atoll(line);
        moved();
      }
  }

 private:
  static inline std::atomic<long long> driven_{std::getenv("SERVER_TIME") ? std::atoll(std::getenv("SERVER_TIME")) : 0};
};

}  // namespace sample
