#pragma once
// The two kinds of worker behind TaskManager. Start, StartTask and Run belong to the main thread, ThreadRun to the worker.
#include <memory>
#include <string>
#include <vector>

#include "util/threads/FlipList.h"
#include "util/threads/Task.h"
#include "util/threads/Thread.h"

namespace Utils {

// Runs many tasks in turn. Pauses after a second without any.
class SharedTaskThread final : public Thread {
 public:
  ~SharedTaskThread() override { Stop(); }
  void StartTask(std::shared_ptr<Task> task);
  void Run();

  bool mRunning = true;
  std::atomic<int64_t> mFPS{0};  // steps a millisecond; the quickest thread gets the next task

 protected:
  bool ThreadRun() override;

 private:
  FlipList<std::shared_ptr<Task>> waiting_, finished_;
  FlipList<std::string> error_;
  std::vector<std::shared_ptr<Task>> tasks_;  // of the worker
  int64_t steps_ = 0, measured_ = 0;
  int open_ = 0;           // given and not yet back
  int64_t pauseWait_ = 0;  // since when there was nothing to do
};

// Runs one task; free for the next when that has ended.
class TaskThread final : public Thread {
 public:
  ~TaskThread() override { Stop(); }
  void StartTask(std::shared_ptr<Task> task);
  void Run();

  bool mRunning = false;

 protected:
  bool ThreadRun() override;

 private:
  FlipList<std::shared_ptr<Task>> waiting_, finished_;
  FlipList<std::string> error_;
  std::shared_ptr<Task> task_;  // of the worker
};

}  // namespace Utils
