#pragma once
#include <memory>
#include <string>

#include "host/base/Action.h"

namespace Utils {

class Task;

// Background work of the game; all of this belongs to the main thread. The owner calls Init, Run once a frame (and
// Timer::Run before it), and Shutdown at the end.
class TaskManager {
 public:
  static void Init(int maxThreads);
  static void Schedule(std::shared_ptr<Task> task, bool individualThread);
  static void Stop(Task& task);
  static void Run();
  // Waits for the steps that are running; tasks that had not ended never hear of it.
  static void Shutdown();

  static int MaxThreads;
  static bool Inited;
  // Gets the text of every error that a task's Run let out.
  static Func<void, const std::string&> logError;
};

}  // namespace Utils
