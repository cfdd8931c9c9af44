#pragma once
// Scripted motion: push commands, then Execute them as one group.
//
//   queue->Push_MoveView(castle, 1, -1, Method::Linear);
//   queue->Push_Zooming_Parallel(15, 1, -1, Method::Linear);
//   queue->Execute(CameraActionPlayMode::StopOthers, arrived, cancelled, true);
//
// A group gets one of its two callbacks: the first when it is done, refused or out of time, the second when it is displaced.
// One that is refused, or has nothing to do, may call back from within Execute.
// Works in the standard control mode only.
#include <deque>

#include "worldmap/view/camera/CameraCommands.h"
#include "worldmap/view/camera/CameraComponent.h"

namespace Velkin::BigSceneFx {

class StandardSlgCameraController;

enum class CameraActionPlayMode : int32_t { StopOthers, Queued };

class CameraControlCommandQueueComponent : public CameraComponent {
  DESCRIBE_AS("Velkin.BigSceneFx.CameraControlCommandQueueComponent", CameraControlCommandQueueComponent, CameraComponent)

 public:
  using Method = Interpolation::Method;
  using Command = CameraCommands::Command;
  using CommandGroup = CameraCommands::CommandGroup;

  static float TimeoutTime;      // seconds of the game after which a group without a loop is ended
  int MaxQueueCommandCount = 3;  // groups that go on waiting when a new one comes

  void Push_MoveView(const host::Vec3& viewPos, float duration, float /*flatPlane*/, Method method,
                     std::shared_ptr<IPosition> positionInterface = nullptr, bool inHome = false);
  void Push_MoveView_Parallel(const host::Vec3& viewPos, float duration, float /*flatPlane*/, Method method);
  void Push_Zooming(float viewDist, float duration, float flatPlane, Method method,
                    std::shared_ptr<IPosition> positionInterface = nullptr);
  void Push_Zooming_Parallel(float viewDist, float duration, float flatPlane, Method method);
  void Push_Rotate(const host::Vec3& euler, float duration, Method method);
  void Push_Rotate_Parallel(const host::Vec3& euler, float duration, Method method);
  // A loop goes on until another group waits.
  void Push_RotateAround(float degree, float duration, Method method, bool loop);
  void Push_RotateAround_Parallel(float degree, float duration, Method method);
  // End its group with StopCurrent.
  void Push_Following(host::GameObject* followTarget, Func<void> endCallback, Method method);

  // False where nothing is pushed, where what runs may not be interrupted (the commands stay pushed), or while the component
  // is off (they are dropped).
  bool Execute(CameraActionPlayMode playMode, Func<void> completeCallback, Func<void> cancelCallback, bool canInterrupt);
  bool CanInterrupt() const;
  void Run();
  void StopAll();
  void StopCurrent();
  void ClearCacheCommand(int remainCount);  // cancels the oldest waiting groups
  void ClearCurrentCacheCmd() { _cacheCmds.clear(); }

  bool IsCameraFire() const { return _cacheCmds.empty() && !_currentCommandGroup; }
  bool HasAction() const { return Enable() && (_currentCommandGroup || !_commandGroupList.empty()); }
  int CacheCommandCount() const { return int(_commandGroupList.size()); }
  float GetLastActionStartTime() const { return _currentCommandGroup ? _currentCommandGroup->startTime : 0; }
  bool IsLastActionLoop() const { return _currentCommandGroup && _currentCommandGroup->hasLoop; }
  float GetLastActionRemainTime() const;
  // Throws where the camera has none.
  StandardSlgCameraController& Controller();

  void Update() override { Run(); }
  void OnDestroy() override;
  void OnDisabled() override;
  void OnCameraUnBind() override;
  void OnCameraControlModeChanged(CameraControlMode mode) override { Enable(mode == CameraControlMode::StandardSlg); }

 private:
  template <class Kind>
  Kind& Push(float duration, Method method, bool parallel);
  void Finish(const char* where);
  void ClearControllerState();
  static void Cancel(CommandGroup* group);

  std::shared_ptr<CommandGroup> _currentCommandGroup;
  std::deque<std::shared_ptr<CommandGroup>> _commandGroupList;
  std::vector<std::shared_ptr<Command>> _cacheCmds;
};

}  // namespace Velkin::BigSceneFx
