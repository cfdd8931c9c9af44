/*
 * Turns the camera by two timed motions that share one current rotation: a turn to a given
 * rotation, and a circle around the view centre that only changes the yaw. The Start methods
 * record where to begin and end, and UpdateRotate advances one motion per frame and hands the
 * result to the context. A running turn takes precedence over a circle. Circle angles are yaw plus
 * 180, brought into one round.
 */
#include "worldmap/view/camera/CameraProfile.h"
#include "worldmap/view/camera/controllers/StandardSlgCameraController.h"

namespace Velkin::BigSceneFx {

using host::IsNan;
using host::Mix;
using host::Same;

// Both setters keep the quaternion and the Euler angles in step, so either can be read at any
// time. An unchanged value returns early and leaves the other form as it was.
void StandardSlgCameraController::RotateState::CurRotation(const Quat& rotation) {
  if (Same(rotation, rotation_)) return;
  rotation_ = rotation;
  euler_ = host::ToEuler(rotation);
}

void StandardSlgCameraController::RotateState::CurEuler(const Vec3& euler) {
  // NaN is refused here because it would spread into the quaternion, and every later angle is
  // worked out from the current one.
  if (Same(euler, euler_) || IsNan(euler)) return;
  euler_ = euler;
  rotation_ = host::FromEuler(euler);
}

void StandardSlgCameraController::UpdateRotate(CameraControllerContext& context) {
  NormalRotateState& turn = _rotateState.normalRotateState;
  RotateAroundState& around = _rotateState.rotateAroundState;
  if (turn.Running()) {
    if (turn.TimeIsUp()) StopNormalRotate(true);
    else _rotateState.CurRotation(Mix(turn.startRotation, turn.targetRotation, turn.Progress()));
  } else if (around.Running()) {
    Vec3 euler = _rotateState.CurEuler();
    bool arrived = !around.loop && around.TimeIsUp();
    if (around.loop) euler.y += around.loopSpeed * host::Clock::DeltaTime();
    else euler.y = std::lerp(around.startDegress, around.targetDegress, arrived ? 1 : around.Progress()) - 180;
    _rotateState.CurEuler(euler);
    // Comes after the final angle is stored, since the callback may start another motion that
    // begins at the current rotation.
    if (arrived) around.Complete(true);
  }
  context.Rotation(_rotateState.CurRotation());
}

bool StandardSlgCameraController::StartNormalRotate(Vec3 targetRotationEuler, float rotateTime, Func<void> complete,
                                                    Method method) {
  NormalRotateState& turn = _rotateState.normalRotateState;
  turn.Begin(rotateTime, method, std::move(complete));
  turn.startRotation = _rotateState.CurRotation();
  turn.targetRotation = host::FromEuler(targetRotationEuler);
  return true;
}

void StandardSlgCameraController::StopNormalRotate(bool callback) {
  NormalRotateState& turn = _rotateState.normalRotateState;
  if (!turn.Running()) return;
  // Jumps to the target even if time is left, and does so before completing, so that the callback
  // finds the final rotation.
  _rotateState.CurRotation(turn.targetRotation);
  turn.Complete(callback);
}

float StandardSlgCameraController::GetCurrentRotateAroundDegreeIn360() const {
  float yaw = _rotateState.CurEuler().y;
  // A yaw of 0 gives 180, and -90 gives 270 + 180 = 450, which wraps to 90.
  return std::fmod((yaw < 0 ? yaw + 360 : yaw) + 180, 360.0f);
}

bool StandardSlgCameraController::StartRotateAround(float targetDegress, float duration, Func<void> complete, Method method,
                                                    bool loop) {
  if (loop || targetDegress != GetCurrentRotateAroundDegreeIn360())
    return StartRotateAround(_curViewPos, targetDegress, duration, std::move(complete), method, loop);
  // Nothing to turn, so the callback runs before this method returns. A loop never takes this way,
  // because its target only sets the pace.
  if (complete) complete();
  return true;
}

bool StandardSlgCameraController::StartRotateAround(const Vec3&, float targetDegress, float duration, Func<void> complete,
                                                    Method method, bool loop) {
  float current = GetCurrentRotateAroundDegreeIn360();
  // Brings the target into one round: -60 becomes 300, 1000 becomes 280, and 360 itself stays.
  if (targetDegress < 0) targetDegress += 360 * std::ceil(-targetDegress / 360);
  if (targetDegress > 360) targetDegress -= 360 * std::ceil(targetDegress / 360 - 1);

  RotateAroundState& around = _rotateState.rotateAroundState;
  // As asked for: by the short way a loop would stand still or not, depending on where it starts.
  around.loopSpeed = std::max(targetDegress, 1.0f) / std::max(duration, 0.1f);
  // Picks the shorter way by letting the target leave the round: from 300 to 30 it becomes 390,
  // from 30 to 300 it becomes -60. At exactly 180 the direction stays as asked.
  if (std::abs(targetDegress - current) > 180) targetDegress += targetDegress > current ? -360 : 360;
  around.Begin(duration, method, std::move(complete));
  around.startDegress = current;
  around.targetDegress = targetDegress;
  around.loop = loop;
  return true;
}

void StandardSlgCameraController::EndRotateAround(bool callback) { _rotateState.rotateAroundState.Complete(callback); }

void StandardSlgCameraController::OnTwoTouchRotate(float angle) {
  if (!_canClick || angle == 0 || _zoomState.Running() || !_profile || !_profile->enableRotateAroundViewCenter) return;
  // That one goes first, and the camera would jump back to the twist at its end.
  if (_rotateState.normalRotateState.Running()) return;
  // Completes the old circle before the new one replaces its callback. The new one has no
  // duration, so the next UpdateRotate applies the whole twist.
  EndRotateAround(true);  // the command queue may wait for it
  StartRotateAround(GetCurrentRotateAroundDegreeIn360() + CameraProfile::ScrollRotateSpeedControlParam * angle, 0, nullptr,
                    Method::SimulatedAccelerationAndDeceleration, false);
}

}  // namespace Velkin::BigSceneFx
