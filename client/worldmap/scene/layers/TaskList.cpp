/*
 * Runs tasks in two passes per frame and lets them change the list meanwhile. While _isRunning is
 * set, additions wait in _addList and removals in _delList, so the loops over _taskList stay
 * valid. RunOnLateUpdate has to follow RunOnUpdate: it takes in the additions, runs the tasks that
 * the update flagged and carries out the removals.
 */
#include "worldmap/scene/layers/TaskList.h"

#include <algorithm>

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/base/Type.h"

namespace Velkin::BigSceneFx {
namespace {

template <class Step>
void Guarded(const char* operation, TaskBase& task, Step step) {
  // Caught for each task, so the rest still run and _isRunning is reset.
  try {
    step();
  } catch (...) {
    VlkGame::D::Error("[TaskList.{0}] task={1}, ex={2} ", operation, task.Name(), host::ExceptionText());
  }
}

}  // namespace

const std::string& TaskBase::Name() {
  if (_name.empty()) _name = host::ShortName(typeid(*this));
  return _name;
}

void TaskList::Append(Task task, const char* operation) {
  if (std::ranges::count(_taskList, task))
    host::Console::Write(host::LogType::Error,
                         Format("[TaskList.{0}] _taskList Already Exist Task: {1} ", operation, task->Name()));
  else _taskList.push_back(std::move(task));
}

void TaskList::AddTask(Task task) {
  // A task marked for removal is still listed, so dropping the mark is enough.
  if (!task || std::erase(_delList, task.get())) return;  // wanted after all
  if (_isRunning) _addList.push_back(std::move(task));
  else Append(std::move(task), "AddTask");
}

void TaskList::RemoveTask(const TaskBase* task) {
  auto is = [&](const Task& listed) { return listed.get() == task; };
  std::erase_if(_addList, is);
  std::erase(_delList, task);
  if (!_isRunning) std::erase_if(_taskList, is);
  else if (std::ranges::any_of(_taskList, is)) _delList.push_back(task);
}

void TaskList::Clear() {
  _addList.clear();
  _delList.clear();
  if (!_isRunning) _taskList.clear();
  // Has an effect during a pass only, when the list must stay whole; the late pass then removes
  // them.
  for (const Task& task : _taskList) _delList.push_back(task.get());
}

void TaskList::RunOnUpdate() {
  _isRunning = true;
  double now = host::Clock::Time();
  for (const Task& task : _taskList) {
    // With an interval of 2 and a last run at 10, the task is due from 12 on. The flag also admits
    // it to the late pass.
    task->CurrentFrameExecutedFlag = task->ExecuteInterval() <= now - task->LastExecuteTime();
    if (!task->CurrentFrameExecutedFlag) continue;
    task->LastExecuteTime(host::Clock::Coarse(now));
    Guarded("RunOnUpdate", *task, [&] { task->Execute_OnUpdate(); });
  }
  _isRunning = false;
}

void TaskList::RunOnLateUpdate() {
  for (Task& task : _addList) Append(std::move(task), "RunOnLateUpdate");
  _addList.clear();
  _isRunning = true;
  for (const Task& task : _taskList) {
    if (!task->CurrentFrameExecutedFlag) continue;
    Guarded("RunOnLateUpdate", *task, [&] {
      task->Execute_OnLateUpdate();
      if (task->isOver()) _delList.push_back(task.get());
    });
  }
  _isRunning = false;
  std::erase_if(_taskList, [&](const Task& task) { return std::ranges::count(_delList, task.get()) > 0; });
  _delList.clear();
}

}  // namespace Velkin::BigSceneFx
