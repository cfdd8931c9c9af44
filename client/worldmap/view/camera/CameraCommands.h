#pragma once
// What the command queue is made of. The game pushes commands through CameraControlCommandQueueComponent.
#include <vector>

#include "worldmap/view/camera/ICameraCommandInterface.h"

namespace Velkin::BigSceneFx::CameraCommands {

// Shared with the motion that it started, which may outlast its group.
class Command : public std::enable_shared_from_this<Command> {
 public:
  virtual ~Command() = default;
  virtual bool Execute(ICameraCommandInterface& controller) = 0;
  virtual void OnDone() { isDone = true; }
  virtual void OnStop(ICameraCommandInterface& /*controller*/) {}

  float duration = 0;
  bool isParallel = false, isDone = false, isLoop = false;
  Interpolation::Method interpolationMethod = Interpolation::Method::Linear;

 protected:
  Func<void> Done();
};

struct Command_MoveView : Command {
  host::Vec3 targetViewPos{0};
  std::shared_ptr<IPosition> positionInterface;
  bool useYAsFlat = true;
  bool Execute(ICameraCommandInterface& controller) override;
};

struct Command_Zooming : Command {
  float targetDist = 0, flatPlane = -1;
  std::shared_ptr<IPosition> positionInterface;
  bool Execute(ICameraCommandInterface& controller) override;
};

struct Command_Rotate : Command {
  host::Vec3 targetEuler{0};
  bool Execute(ICameraCommandInterface& controller) override;
};

struct Command_RotateAround : Command {
  float degree = 0;
  bool Execute(ICameraCommandInterface& controller) override;
  void OnStop(ICameraCommandInterface& controller) override;
};

// Never done by itself.
struct Command_Following : Command {
  Ref<host::GameObject> followTarget;
  Func<void> endCallback;
  bool Execute(ICameraCommandInterface& controller) override;
};

// Commands that run one after the other. Parallel ones start with the one before them, and aren't waited for.
// A first one that has nothing to do leaves its place to the second within the same step, be that parallel or not.
class CommandGroup {
 public:
  explicit CommandGroup(std::vector<std::shared_ptr<Command>> commands);
  void Run(ICameraCommandInterface& controller);  // one step
  void OnStop(ICameraCommandInterface& controller);
  std::string Describe() const;

  Func<void> completeCallback, cancelCallback;
  bool canInterrupt = true, isDone = false, hasError = false, hasLoop = false;
  float totalDuration = 0;  // without the parallel ones
  float startTime = 0;      // of the game's clock

 private:
  std::vector<std::shared_ptr<Command>> commands_;
  size_t current_ = 0, next_ = 0;  // the one that is waited for; the first that hasn't started
};

}  // namespace Velkin::BigSceneFx::CameraCommands
