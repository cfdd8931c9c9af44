/*
 * Spreads tasks over worker threads and brings their results back to the main thread. Schedule
 * picks a thread and passes the task on, Run lets every thread in use deliver what has ended, and
 * Shutdown stops and drops them all. The lists below are unguarded and rely on a single calling
 * thread.
 */
#include "util/threads/TaskManager.h"

#include <stdexcept>
#include <vector>

#include "host/base/Format.h"
#include "util/threads/TaskThreads.h"

namespace Utils {
namespace {
// Run holds each of them too while it is at its turn: a task that ends may shut everything down.
std::vector<std::shared_ptr<SharedTaskThread>> shared;
// A thread moves from `running` to `idle` when its task has ended, and is taken from there for the
// next individual task.
std::vector<std::shared_ptr<TaskThread>> running, idle;
}  // namespace

int TaskManager::MaxThreads = 2;
bool TaskManager::Inited = false;
Func<void, const std::string&> TaskManager::logError;

void Task::Schedule(bool individualThread) {
  // StartTask sets the state to Running and it never returns to None, so a second call does
  // nothing. The task must be owned by a shared_ptr, or shared_from_this throws.
  if (mState == EState::None) TaskManager::Schedule(shared_from_this(), individualThread);
}

void TaskManager::Init(int maxThreads) {
  Shutdown();
  MaxThreads = maxThreads;
  for (int i = 0; i < maxThreads; ++i) {
    shared.push_back(std::make_shared<SharedTaskThread>());
    shared.back()->Start(Format("SharedTaskThread({0})", i), true);
  }
  Inited = true;
}

void TaskManager::Schedule(std::shared_ptr<Task> task, bool individualThread) {
  if (individualThread) {
    if (idle.empty()) {
      idle.push_back(std::make_shared<TaskThread>());
      idle.back()->Start("TaskThread", true);
    }
    running.push_back(std::move(idle.back()));
    idle.pop_back();
    running.back()->StartTask(std::move(task));
    return;
  }
  SharedTaskThread* best = nullptr;
  int64_t bestScore = -99999;
  for (auto& thread : shared) {
    // A paused thread has no tasks at all, so it is taken before any score is compared.
    if (!thread->mRunning) {
      best = thread.get();
      break;
    }
    if (thread->mFPS > bestScore) {
      best = thread.get();
      bestScore = thread->mFPS;
    }
  }
  if (!best) throw std::logic_error("TaskManager.Schedule: no shared thread, call Init first");
  // Scores are measured only about once a second. Taking some off right away sends the next task
  // elsewhere: of two threads at 0, the first drops to -30 and the second is chosen.
  best->mFPS -= 30;
  best->StartTask(std::move(task));
}

void TaskManager::Stop(Task& task) { task.Stop(); }

void TaskManager::Run() {
  // By index: a task that ends may schedule the next one.
  for (size_t i = 0; i < shared.size(); ++i) std::shared_ptr(shared[i])->Run();
  for (size_t i = 0; i < running.size();) {
    std::shared_ptr<TaskThread> thread = running[i];
    thread->Run();
    // The next thread moves into place i when this one is erased, so i stays. After a Shutdown
    // from within Run nothing is erased, and the thread isn't kept as idle either.
    if (thread->mRunning) ++i;
    else if (std::erase(running, thread)) idle.push_back(std::move(thread));
  }
}

void TaskManager::Shutdown() {
  if (!Inited) return;
  // Set before anything stops, so a further call returns at once.
  Inited = false;
  for (auto& thread : shared) thread->Stop();
  for (auto& thread : running) thread->Stop();
  shared.clear();
  running.clear();
  idle.clear();
}

}  // namespace Utils
