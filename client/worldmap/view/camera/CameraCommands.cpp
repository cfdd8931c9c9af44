/*
 * Forwards each camera motion to the controller and plays lists of them in order. A command hands
 * over a callback that sets its isDone flag, and CommandGroup::Run polls that flag at each step to
 * decide when to start more.
 */
#include "worldmap/view/camera/CameraCommands.h"

#include "engine/core/VlkRoot.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/objects/GameObject.h"

namespace Velkin::BigSceneFx::CameraCommands {

// The callback owns a reference to the command, so the command must be held by a shared_ptr before
// Execute is called.
Func<void> Command::Done() {
  return [self = shared_from_this()] { self->OnDone(); };
}

bool Command_MoveView::Execute(ICameraCommandInterface& controller) {
  return controller.StartMoveView(targetViewPos, duration, Done(), useYAsFlat, interpolationMethod, positionInterface);
}

bool Command_Zooming::Execute(ICameraCommandInterface& controller) {
  return controller.StartZooming(targetDist, duration, Done(), flatPlane, interpolationMethod, positionInterface);
}

bool Command_Rotate::Execute(ICameraCommandInterface& controller) {
  return controller.StartNormalRotate(targetEuler, duration, Done(), interpolationMethod);
}

bool Command_RotateAround::Execute(ICameraCommandInterface& controller) {
  return controller.StartRotateAround(degree, duration, Done(), interpolationMethod, isLoop);
}

void Command_RotateAround::OnStop(ICameraCommandInterface& controller) {
  if (!isLoop) return;
  controller.EndRotateAround(true);
  // Run polls this flag, so the group moves on at its next step.
  isDone = true;
}

bool Command_Following::Execute(ICameraCommandInterface& controller) {
  // The controller gets endCallback instead of Done(), so nothing here sets isDone.
  return controller.StartFollowing(followTarget, endCallback, interpolationMethod, 0, false);
}

CommandGroup::CommandGroup(std::vector<std::shared_ptr<Command>> commands) : commands_(std::move(commands)) {
  for (const auto& command : commands_) {
    if (!command->isParallel) totalDuration += command->duration;
    hasLoop |= command->isLoop;
  }
}

void CommandGroup::Run(ICameraCommandInterface& controller) {
  if (isDone) return Vlk::Root()->LogError("[CommandGroup.Run] this.isDone, why run?");
  // A hook may cancel the group while it starts its commands; it is done then.
  auto startNext = [&] {
    hasError = !commands_[next_++]->Execute(controller);
    return !hasError && !isDone;
  };
  if (next_ == 0) {
    startTime = host::Clock::Coarse(host::Clock::Time());
    if (!commands_.empty() && !startNext()) return;
  }
  // For a move, a parallel zoom and a rotation, the first step starts two and next_ is 2. Once the
  // move is done the rotation starts and next_ is 3, the size, so its end completes the group.
  if (commands_.empty() || commands_[current_]->isDone) {
    isDone = next_ == commands_.size();
    if (isDone) return;
    current_ = next_;
    if (!startNext()) return;
  }
  while (next_ < commands_.size() && commands_[next_]->isParallel)
    if (!startNext()) return;
}

void CommandGroup::OnStop(ICameraCommandInterface& controller) {
  // Commands from next_ on haven't started and have nothing to stop.
  for (size_t i = current_; i < next_; ++i) commands_[i]->OnStop(controller);
}

std::string CommandGroup::Describe() const {
  std::string text;
  for (const auto& command : commands_) {
    // The reference makes typeid yield the derived type, not Command.
    const Command& one = *command;
    text += Format("{0} {1} {2}|", host::ShortName(typeid(one)), one.duration, one.isParallel);
  }
  return text;
}

}  // namespace Velkin::BigSceneFx::CameraCommands
