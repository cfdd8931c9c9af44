/*
 * Does the work of both kinds of worker. A task goes in through waiting_, is stepped by ThreadRun
 * on the worker until its state says it has ended, and comes back through finished_ to Run, which
 * calls OnQuit on the main thread. Errors take the same way through error_. Only these lists and
 * atomics are shared between the two sides.
 */
#include "util/threads/TaskThreads.h"

#include "host/base/Guarded.h"
#include "util/Timer.h"
#include "util/threads/TaskManager.h"

namespace Utils {
namespace {

bool Ended(const Task& task) {
  auto state = task.mState.load();
  return state == Task::EState::WaitQuit || state == Task::EState::WaitFinish;
}

void Step(Task& task, FlipList<std::string>& error) {
  try {
    task.Run();
  } catch (...) {
    // The state stays as it was, so a task that throws is stepped again unless it has ended.
    error.Write(host::ExceptionText());
  }
}

// Hands back what has ended; tells how many.
int Quit(FlipList<std::shared_ptr<Task>>& finished) {
  // A task that schedules another one may bring more here meanwhile.
  auto tasks = std::move(finished.Flip());
  for (const auto& task : tasks) {
    // True only after Finish; a task ended by Stop gets false.
    host::Guarded([&] { task->OnQuit(task->mState == Task::EState::WaitFinish); });
  }
  return int(tasks.size());
}

void Report(FlipList<std::string>& error) {
  auto& texts = error.Flip();
  for (const std::string& text : texts)
    if (TaskManager::logError) TaskManager::logError(text);
  // Emptied even if nobody listens, because the next Flip hands this side back to the writers.
  texts.clear();
}

}  // namespace

void SharedTaskThread::StartTask(std::shared_ptr<Task> task) {
  // Before the worker can see the task: Stop and Finish only have an effect on a running one.
  task->mState = Task::EState::Running;
  waiting_.Write(std::move(task));
  ++open_;
  pauseWait_ = 0;
  if (mRunning) return;
  mFPS = 120;
  mRunning = true;
  Resume();
}

bool SharedTaskThread::ThreadRun() {
  ++steps_;
  int64_t now = Timer::CurTime();
  if (measured_ == 0) measured_ = now;  // or the first step would wipe out what the first tasks have taken off the score
  if (int64_t passed = now - measured_; passed >= 1000) {
    // Steps per millisecond, in whole numbers: 5,000 steps in 1,000 ms give 5.
    mFPS = steps_ / passed;
    steps_ = 0;
    measured_ = now;
  }
  auto& waiting = waiting_.Flip();
  tasks_.insert(tasks_.end(), waiting.begin(), waiting.end());
  waiting.clear();
  for (size_t i = 0; i < tasks_.size();) {
    if (Ended(*tasks_[i])) {
      finished_.Write(std::move(tasks_[i]));
      // The next task moves to place i and still gets its step in this round, so i stays.
      tasks_.erase(tasks_.begin() + std::ptrdiff_t(i));
    } else {
      Step(*tasks_[i++], error_);
    }
  }
  return true;
}

void SharedTaskThread::Run() {
  if (mRunning) {
    open_ -= Quit(finished_);
    // Only with no task open does the wait begin; 0 in pauseWait_ means it hasn't. A new task
    // resets it.
    if (open_ == 0) {
      int64_t now = Timer::CurTime();
      if (pauseWait_ == 0) {
        pauseWait_ = now;
      } else if (now - pauseWait_ > 999) {
        mRunning = false;
        Suspend();
      }
    }
  }
  // After Quit, so an error from a task's last step is reported in the same call as its end.
  Report(error_);
}

void TaskThread::StartTask(std::shared_ptr<Task> task) {
  // A busy thread ignores the task, which keeps its state; TaskManager offers tasks only to idle
  // ones.
  if (mRunning) return;
  mRunning = true;
  task->mState = Task::EState::Running;
  waiting_.Write(std::move(task));
  Resume();
}

bool TaskThread::ThreadRun() {
  if (!task_) {
    auto& waiting = waiting_.Flip();
    if (waiting.empty()) return true;
    task_ = std::move(waiting.front());
    waiting.clear();
  }
  if (!Ended(*task_)) Step(*task_, error_);
  // Checked again after the step, so a task that finishes goes back in the same round. The move
  // empties task_, which makes room for the next.
  if (Ended(*task_)) finished_.Write(std::move(task_));
  return true;
}

void TaskThread::Run() {
  // Pauses as soon as its task is back, without the waiting time of the shared kind.
  if (mRunning && Quit(finished_)) {
    mRunning = false;
    Suspend();
  }
  Report(error_);
}

}  // namespace Utils
