#pragma once
// How the host's own workers (web requests, asset loads) come back to the game: work posted from any thread runs on
// the main thread at the start of the next frame, in order. The game has hand-off queues of its own.
#include <functional>

namespace host {

class MainThread {
 public:
  static void Post(std::function<void()> work);
  // Called by the frame loop; tests may call it too. An exception is logged and the rest goes on.
  static void Run();
  static bool IsCurrent();
  // The thread that calls this is the main one from now on; the frame loop does so when it starts.
  static void Adopt();
};

}  // namespace host
