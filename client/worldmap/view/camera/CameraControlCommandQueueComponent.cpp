/*
 * Collects pushed camera commands, bundles them into groups and plays the groups one at a time.
 * The Push methods fill _cacheCmds, Execute moves that into a group at the end of
 * _commandGroupList, and Run takes the front group as the current one and steps it until Finish or
 * a cancellation removes it. Callbacks may call back into the queue, so a group is detached from
 * the members before its callback runs.
 */
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"

#include "engine/core/D.h"
#include "host/objects/GameObject.h"
#include "render/camera/CameraMgr.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/Facade.h"
#include "worldmap/view/camera/SlgCamera.h"
#include "worldmap/view/camera/controllers/StandardSlgCameraController.h"

namespace Velkin::BigSceneFx {

using namespace CameraCommands;
using VlkGame::D;

namespace {

void LogPush(const char* what, const std::string& target) {
  if (SlgGame::CameraMgr::Inst().IsShowLog)
    host::Console::Write(host::LogType::Error, Format("Push_      {0}        {1}", what, target));
}

}  // namespace

float CameraControlCommandQueueComponent::TimeoutTime = 30;

template <class Kind>
Kind& CameraControlCommandQueueComponent::Push(float duration, Method method, bool parallel) {
  auto command = std::make_shared<Kind>();
  command->duration = duration;
  command->interpolationMethod = method;
  command->isParallel = parallel;
  _cacheCmds.push_back(command);
  // The reference stays valid when the vector grows, since the vector holds pointers to the
  // commands.
  return *command;
}

void CameraControlCommandQueueComponent::Push_MoveView(const Vec3& viewPos, float duration, float, Method method,
                                                       std::shared_ptr<IPosition> positionInterface, bool inHome) {
  LogPush("Push_MoveView", DebugText(viewPos));
  auto& move = Push<Command_MoveView>(duration, method, false);
  move.targetViewPos = viewPos;
  move.positionInterface = std::move(positionInterface);
  move.useYAsFlat = !inHome;
}

void CameraControlCommandQueueComponent::Push_MoveView_Parallel(const Vec3& viewPos, float duration, float, Method method) {
  LogPush("Push_MoveView_Parallel", DebugText(viewPos));
  Push<Command_MoveView>(duration, method, true).targetViewPos = viewPos;
}

void CameraControlCommandQueueComponent::Push_Zooming(float viewDist, float duration, float flatPlane, Method method,
                                                      std::shared_ptr<IPosition> positionInterface) {
  LogPush("Push_Zooming", ToText(viewDist));
  auto& zoom = Push<Command_Zooming>(duration, method, false);
  zoom.targetDist = viewDist;
  zoom.flatPlane = flatPlane;
  zoom.positionInterface = std::move(positionInterface);
}

void CameraControlCommandQueueComponent::Push_Zooming_Parallel(float viewDist, float duration, float flatPlane, Method method) {
  LogPush("Push_Zooming_Parallel", ToText(viewDist));
  auto& zoom = Push<Command_Zooming>(duration, method, true);
  zoom.targetDist = viewDist;
  zoom.flatPlane = flatPlane;
}

void CameraControlCommandQueueComponent::Push_Rotate(const Vec3& euler, float duration, Method method) {
  Push<Command_Rotate>(duration, method, false).targetEuler = euler;
}

void CameraControlCommandQueueComponent::Push_Rotate_Parallel(const Vec3& euler, float duration, Method method) {
  Push<Command_Rotate>(duration, method, true).targetEuler = euler;
}

void CameraControlCommandQueueComponent::Push_RotateAround(float degree, float duration, Method method, bool loop) {
  auto& turn = Push<Command_RotateAround>(duration, method, false);
  turn.degree = degree;
  // The group's constructor reads this flag into hasLoop, which exempts the whole group from the
  // time limit in Run.
  turn.isLoop = loop;
}

void CameraControlCommandQueueComponent::Push_RotateAround_Parallel(float degree, float duration, Method method) {
  Push<Command_RotateAround>(duration, method, true).degree = degree;
}

void CameraControlCommandQueueComponent::Push_Following(host::GameObject* followTarget, Func<void> endCallback, Method method) {
  // With a duration of 0 it adds nothing to the group's total, and as it isn't a loop, the time
  // limit in Run still applies to its group.
  auto& following = Push<Command_Following>(0, method, false);
  following.followTarget = followTarget;
  following.endCallback = std::move(endCallback);
}

bool CameraControlCommandQueueComponent::Execute(CameraActionPlayMode playMode, Func<void> completeCallback,
                                                 Func<void> cancelCallback, bool canInterrupt) {
  if (!Enable()) ClearCurrentCacheCmd();
  bool stopOthers = playMode == CameraActionPlayMode::StopOthers;
  // A refusal leaves _cacheCmds as it is, so the next Execute takes these commands together with
  // those pushed since.
  if (_cacheCmds.empty() || (stopOthers && !CanInterrupt())) return false;

  // First of all, since the callbacks of the displaced may push commands of their own.
  auto group = std::make_shared<CommandGroup>(std::exchange(_cacheCmds, {}));
  group->completeCallback = std::move(completeCallback);
  group->cancelCallback = std::move(cancelCallback);
  group->canInterrupt = canInterrupt;

  // The new group isn't in the list yet, so StopAll can't cancel it.
  if (stopOthers) StopAll();
  Facade::Camera::OnCameraMotionQueueExecute();
  // With the default of 3, three waiting groups stay beside a running one, and the new group makes
  // four. Where nothing runs, four may stay, because Run below takes the front one out and again
  // leaves four.
  ClearCacheCommand(_currentCommandGroup ? MaxQueueCommandCount : MaxQueueCommandCount + 1);
  // This only logs; the group is queued all the same, and Run ends it if it overruns and has no
  // loop.
  if (group->totalDuration > TimeoutTime)
    D::Error("[CameraControlCommandQueueComponent.Execute] CommandGroup totalDuration:{0} is greater than {1} info = {2} ",
             group->totalDuration, TimeoutTime, group->Describe());
  _commandGroupList.push_back(std::move(group));
  // Starts the first commands within this call instead of at the next Update. A group that is
  // already running, perhaps one started by a cancel callback above, goes first.
  if (!_currentCommandGroup) Run();
  return true;
}

bool CameraControlCommandQueueComponent::CanInterrupt() const {
  if (_currentCommandGroup && !_currentCommandGroup->canInterrupt) return false;
  // A single protected group that waits is enough to refuse; an empty list refuses nothing.
  return std::ranges::all_of(_commandGroupList, [](const auto& group) { return group->canInterrupt; });
}

void CameraControlCommandQueueComponent::Run() {
  if (!_currentCommandGroup) {
    if (_commandGroupList.empty()) return;
    _currentCommandGroup = std::move(_commandGroupList.front());
    _commandGroupList.pop_front();
  }
  // This copy keeps the group alive while its commands start, since a hook may displace it and
  // clear the member.
  std::shared_ptr<CommandGroup> group = _currentCommandGroup;
  group->Run(Controller());
  // A group displaced during its own step has already been through Cancel, so it must not get the
  // complete callback too.
  if (group != _currentCommandGroup) return;
  // OnStop reaches commands that have started, so a loop still behind a flight is left alone. A
  // loop stopped here is marked done after this step, and the group completes in a later Run.
  if (group->hasLoop && !_commandGroupList.empty()) group->OnStop(Controller());

  // Being done is checked first, so a group that finishes just past the limit ends normally and
  // logs no timeout.
  if (group->isDone) {
    Finish("");
  } else if (group->hasError) {
    D::Error("[CameraControlCommandQueueComponent.Run] hasError");
    Finish(" inHasError");
  } else if (!group->hasLoop && host::Clock::Time() - group->startTime > TimeoutTime) {
    D::Error("[CameraControlCommandQueueComponent.Run] TimeoutTime={0}s", TimeoutTime);
    Finish(" inTimeOut");
  }
}

// The group is gone before its callback runs, which may well start the next.
void CameraControlCommandQueueComponent::Finish(const char* where) {
  Func<void> complete = std::exchange(_currentCommandGroup, nullptr)->completeCallback;
  try {
    if (complete) complete();
  } catch (...) {
    // The exception ends here, so it doesn't leave Update or Execute. The suffix tells an error or
    // a timeout from a normal end.
    D::Error("[CameraControlCommandQueueComponent.Run] completeCallback exception: " + host::ExceptionText() + where);
  }
}

void CameraControlCommandQueueComponent::Cancel(CommandGroup* group) {
  if (!group) return;
  // Set before the callback, because a group cancelled from within its own Run checks this flag to
  // stop starting commands.
  group->isDone = true;
  if (group->cancelCallback) group->cancelCallback();
}

// Unlike Controller(), this accepts a missing component or controller, so stopping doesn't throw
// for lack of one.
void CameraControlCommandQueueComponent::ClearControllerState() {
  auto* control = Owner()->GetComponent<CameraControlComponent>();
  if (auto* controller = control ? control->GetController<StandardSlgCameraController>() : nullptr) controller->ClearAllState();
}

void CameraControlCommandQueueComponent::StopCurrent() {
  // The controller is cleared before the callback runs; the other way round, a motion started by
  // the callback would be wiped out. This happens even with no current group, which also covers a
  // motion that outlasted its group.
  ClearControllerState();
  Cancel(std::exchange(_currentCommandGroup, nullptr).get());
}

void CameraControlCommandQueueComponent::StopAll() {
  // Taking the list first spares groups that a cancel callback queues meanwhile. The current group
  // is cancelled before the waiting ones, which follow from oldest to newest.
  auto waiting = std::exchange(_commandGroupList, {});
  StopCurrent();
  for (const auto& group : waiting) Cancel(group.get());
}

void CameraControlCommandQueueComponent::ClearCacheCommand(int remainCount) {
  // With five waiting and a remainCount of 3, the two oldest go; a negative count acts as 0. The
  // size is read anew each time because a callback may change the list.
  while (CacheCommandCount() > std::max(remainCount, 0)) {
    std::shared_ptr<CommandGroup> oldest = std::move(_commandGroupList.front());
    _commandGroupList.pop_front();
    Cancel(oldest.get());
  }
}

float CameraControlCommandQueueComponent::GetLastActionRemainTime() const {
  // Started at 10 with a total of 3, a group has 2 left at 11. The result turns negative once the
  // group overruns its total.
  return _currentCommandGroup ? float(_currentCommandGroup->startTime - host::Clock::Time()) + _currentCommandGroup->totalDuration
                              : 0;
}

StandardSlgCameraController& CameraControlCommandQueueComponent::Controller() {
  auto* control = Owner()->GetComponent<CameraControlComponent>();
  if (!control) throw std::logic_error("CameraMotionQueue Start Not Get CameraControlComponent!!");
  auto* controller = control->GetController<StandardSlgCameraController>();
  if (!controller) throw std::logic_error("CameraMotionQueue Start Not Get StandardSlgCameraController!!");
  return *controller;
}

void CameraControlCommandQueueComponent::OnDisabled() {
  // StopAll also clears the controller, so it is skipped when no commands are pushed and no group
  // is current.
  if (!IsCameraFire()) StopAll();
}

void CameraControlCommandQueueComponent::OnCameraUnBind() {
  CameraComponent::OnCameraUnBind();
  StopAll();
}

void CameraControlCommandQueueComponent::OnDestroy() {
  // Cancel callbacks may push commands, so the pushed ones are dropped afterwards. They have no
  // callbacks of their own yet, as those come with Execute.
  StopAll();
  ClearCurrentCacheCmd();
}

}  // namespace Velkin::BigSceneFx
