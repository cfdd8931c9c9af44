#pragma once
#include <memory>
#include <string>
#include <vector>

#include "host/base/Ref.h"

namespace Velkin::BigSceneFx {

class Layer;

// Work that a layer does frame after frame, until it says that it is over. Times are game seconds.
class TaskBase : public host::Tracked {
 public:
  virtual ~TaskBase() = default;

  virtual void Execute_OnUpdate() {}
  virtual void Execute_OnLateUpdate() {}
  virtual bool isOver() const { return false; }  // asked after its late step

  const std::string& Name();  // that of its class, unless it was given one
  void Name(std::string name) { _name = std::move(name); }
  Layer* OwnerLayer() const { return _ownerLayer; }
  void OwnerLayer(Layer* layer) { _ownerLayer = layer; }
  float ExecuteInterval() const { return _executeInterval; }
  void ExecuteInterval(float seconds) { _executeInterval = seconds; }
  float LastExecuteTime() const { return _lastExecuteTime; }
  void LastExecuteTime(float time) { _lastExecuteTime = time; }
  bool CurrentFrameExecutedFlag = false;

 private:
  std::string _name;
  Layer* _ownerLayer = nullptr;
  float _executeInterval = 0, _lastExecuteTime = 0;
};

// What tasks add or remove while they run takes effect in the next late pass. One that throws is logged, and the others run.
class TaskList {
 public:
  using Task = std::shared_ptr<TaskBase>;

  void AddTask(Task task);
  void RemoveTask(const TaskBase* task);
  void Clear();
  int Count() const { return int(_taskList.size()); }
  TaskBase* operator[](int index) const { return _taskList.at(size_t(index)).get(); }

  void RunOnUpdate();
  void RunOnLateUpdate();

 private:
  void Append(Task task, const char* operation);

  std::vector<Task> _taskList, _addList;
  std::vector<const TaskBase*> _delList;
  bool _isRunning = false;
};

}  // namespace Velkin::BigSceneFx
