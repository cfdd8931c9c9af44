/*
 * Turns finger events into offsets of the view centre. The handlers only note what happened in
 * _touchState, and once per frame UpdateTouch passes it to the context and empties it. While
 * dragging, the ground point first gripped is compared with the one now under the finger, and the
 * difference moves the view. On lifting, the recent samples give a speed that fades out over the
 * next frames.
 */
#include "engine/core/VlkRoot.h"
#include "facade/Wiring.h"
#include "game/input/InputMod.h"
#include "host/draw/Camera.h"
#include "host/objects/Transform.h"
#include "ui/framework/CameraUtils.h"
#include "worldmap/scene/Const.h"
#include "worldmap/view/camera/GroundAxes.h"
#include "worldmap/view/camera/SlgCamera.h"
#include "worldmap/view/camera/TouchBridgeComponent.h"
#include "worldmap/view/camera/controllers/StandardSlgCameraController.h"

namespace Velkin::BigSceneFx {

using host::Clock;
using host::Same;

// The rate at which a glide decays: the speed is multiplied by exp(-2t), so after one second about
// 14 percent is left.
float StandardSlgCameraController::TouchAddSpeedParam = 2;

void StandardSlgCameraController::RegisterTouchHandler() {
  if (_regTouchEvent) return;
  // The flag is set only on success, so a call made before the bridge component exists can be
  // repeated later.
  if (ListenToTouches(true)) _regTouchEvent = true;
  else Vlk::Root()->LogError("[StandardSlgCameraController.OnEnable] Need TouchBridgeCompoment Support! ");
}

void StandardSlgCameraController::UnRegisterTouchHandler() {
  // Clears the flag even if the bridge is already gone, so that the next registration isn't
  // skipped.
  if (!std::exchange(_regTouchEvent, false)) return;
  if (!ListenToTouches(false)) Vlk::Root()->LogError("[StandardSlgCameraController.OnDisable] Need TouchBridgeCompoment Support! ");
}

bool StandardSlgCameraController::ListenToTouches(bool listen) {
  using Self = StandardSlgCameraController;
  auto* bridge = _owner->GetComponent<TouchBridgeComponent>();
  if (!bridge) return false;
  // One list serves both for connecting and for disconnecting, so a handler added here is removed
  // again as well.
  const SlgGame::Wiring wire{listen};
  wire(bridge->ActOnSingleTouchBegin, {this, &Self::OnTouchBegin});
  wire(bridge->ActOnSingleTouchMoved, {this, &Self::OnTouchMoved});
  wire(bridge->ActOnSingleTouchEnd, {this, &Self::OnTouchEnd});
  wire(bridge->ActOnTouchZoomBegin, {this, &Self::OnTouchZoomBegin});
  wire(bridge->ActOnTouchZoomed, {this, &Self::OnTouchZoomed});
  wire(bridge->ActOnScrollWheelZoomed, {this, &Self::OnScrollWheelZoomed});
  wire(bridge->ActOnTwoTouchRotate, {this, &Self::OnTwoTouchRotate});
  return true;
}

bool StandardSlgCameraController::IsValidPos(const Vec3& pos) { return pos != Const::InvalidPos; }

bool StandardSlgCameraController::CurPlaneRaycast(const host::Ray& ray, float& enter) const {
  // The lowest float stands for a ground height that isn't set yet. Without a plane nothing is
  // hit, and enter is still 0.
  bool hasPlane = _curFlat != std::numeric_limits<float>::lowest();
  enter = 0;
  return hasPlane && GroundAxes::PlaneAt(_curFlat).Raycast(ray, enter);
}

bool StandardSlgCameraController::RayCastPlanePos(const host::Ray& ray, Vec3& hitPos) const {
  float enter;
  bool hit = CurPlaneRaycast(ray, enter);
  hitPos = hit ? ray.Point(enter) : Const::InvalidPos;
  return hit;
}

Vec3 StandardSlgCameraController::GetTouchPlanePos(int x, int y) const {
  host::Camera* camera = Camera();
  if (!camera) return Const::InvalidPos;
  host::Ray ray = SlgGame::CameraUtils::ScreenPointToRayExtend(camera, Vec3(x, y, 0));
  Vec3 pos;
  // The raycast has to come first in this condition, since it also fills pos for the world map and
  // puts InvalidPos there on a miss.
  if (RayCastPlanePos(ray, pos) && GroundAxes::InnerCity()) return ray.Point(-camera->transform()->Position().z);
  return pos;
}

// The height of the ground, not that of the view, which may just ease there.
StandardSlgCameraController::TouchedView StandardSlgCameraController::Touched() const {
  // Gathers what decides which ground point lies under a pixel. If any of it differs from the
  // moment of the grip, the gripped point no longer fits the finger.
  TouchedView view{_curViewPos, _zoomState.curViewDist, Camera() ? Camera()->FieldOfView() : 0, _rotateState.CurRotation()};
  view.pos[GroundAxes::Now().flat] = _curFlat;
  return view;
}

void StandardSlgCameraController::OnTouchBegin(int x, int y) {
  // Flights and timed zooms keep the view to themselves, and a finger that misses the ground has
  // nothing to hold. Moves are ignored until a touch has been accepted here.
  if (!_canClick || _movingViewState.Running() || _zoomState.Running() || !IsValidPos(GetTouchPlanePos(x, y))) return;
  ClearTouchState();
  _touchState.isSingleTouching = true;
}

void StandardSlgCameraController::OnTouchMoved(int x, int y) {
  TouchState& touch = _touchState;
  // Dropping the grip makes the next permitted move start afresh, instead of catching up with all
  // the finger did while it was blocked.
  if (!_canClick || !_canDrag || !touch.isSingleTouching || _zoomState.Running()) return touch.hold.reset();
  Vec3 pos = GetTouchPlanePos(x, y);
  if (!IsValidPos(pos)) return;
  touch.isDragging = true;
  // Where something else has moved the view, the finger takes hold anew: the map would jump.
  if (!touch.hold || touch.hold->view != Touched()) touch.hold = {pos, Touched()};

  // The view hasn't moved since the frame began, so the newest offset is all that is still needed.
  Vec3 offset = touch.hold->ground - pos;
  // A drag never changes the height of the view, whatever rounding the raycasts bring.
  offset[GroundAxes::Now().flat] = 0;
  touch.curFrameViewPosMoveOffset = offset;
  float length = glm::length(offset);
  // Moves without any length are recorded too, as the time they take belongs to the speed. The
  // direction below is kept from the last real movement, which also avoids dividing by zero.
  touch.dragHistroy.push_back({Clock::RealTime(), length, Clock::RealDeltaTime()});
  if (length > 0) touch.dragDir = offset / length;
}

void StandardSlgCameraController::OnTouchEnd(int, int, bool) {
  TouchState& touch = _touchState;
  touch.isMultiTouching = false;
  if (!std::exchange(touch.isSingleTouching, false)) return;
  touch.isDragEnd = std::exchange(touch.isDragging, false);

  // A finger that rested for more than 0.1 seconds has no samples left, so the view stays where it
  // is.
  touch.DropOldSamples();
  if (touch.dragHistroy.empty()) return;
  // From the oldest sample to the end of the last frame: frames aren't of one length, and fingers don't move in each.
  const TouchState::Sample oldest = touch.dragHistroy.front();
  // The length of the oldest sample was covered before its time stamp and is taken out. With
  // frames of 0.05, 0.07 and 0.02 seconds at 1000 pixels a second, the samples at 0.05 and 0.12
  // remain at the lift at 0.14: 70 pixels in 0.14 - 0.05 - 0.02 = 0.07 seconds.
  float way = -oldest.length, time = float(Clock::RealTime() - oldest.time) - Clock::RealDeltaTime();
  for (const TouchState::Sample& sample : touch.dragHistroy) way += sample.length;
  // A single sample leaves no stretch between samples, so its own length is set against the frame
  // in which it was covered.
  if (touch.dragHistroy.size() == 1) {
    way = oldest.length;
    time += oldest.duration;
  }
  touch.dragHistroy.clear();
  // Touch, move and lift without a frame between them give a time of zero or less, from which no
  // speed can be derived.
  if (way <= 0 || time <= 0) return;
  touch.releaseSpeed = touch.dragDir * (way / time);
  touch.releaseTime = Clock::RealTime();
}

void StandardSlgCameraController::TouchState::DropOldSamples() {
  std::erase_if(dragHistroy, [oldest = Clock::RealTime() - 0.1f](const Sample& sample) { return sample.time < oldest; });
}

void StandardSlgCameraController::ClearTouchState() {
  TouchState& touch = _touchState;
  touch.isSingleTouching = touch.isMultiTouching = touch.isDragging = false;
  touch.hold.reset();
  touch.dragHistroy.clear();
  touch.dragDir = Vec3(0);
  touch.StopInertia();
}

Vec3 StandardSlgCameraController::UpdateTouchInertial(float dt) {
  TouchState& touch = _touchState;
  // Sets the speed to zero, not just the step, so that an old glide can't resume once the finger
  // or the flight has ended.
  if (IsTouching() || _movingViewState.Running() || touch.releaseTime < 0.01f) return touch.releaseSpeed = Vec3(0);
  float since = float(Clock::RealTime() - touch.releaseTime), speed = glm::length(touch.releaseSpeed);
  float left = std::exp(-since * TouchAddSpeedParam);
  // An exponential decay never reaches zero by itself, so it is cut off after two seconds or once
  // the speed is negligible.
  if (since > 2 || speed < 0.01f || speed * left < 0.01f) touch.StopInertia();
  return touch.releaseSpeed * (left * dt);
}

void StandardSlgCameraController::UpdateTouch(CameraControllerContext& context) {
  TouchState& touch = _touchState;
  touch.DropOldSamples();
  Vec3 inertia = UpdateTouchInertial(Clock::DeltaTime());
  context.IsTouchInerital = !Same(inertia, Vec3(0));
  // Taking the offsets by exchange makes each count for one frame only. Otherwise a finger at rest
  // would go on pushing the view.
  context.TouchViewPosOffset(inertia + std::exchange(touch.curFrameViewPosMoveOffset, Vec3(0)));
  context.TouchZoomOffset(std::exchange(touch.curFrameViewDistOffset, 0));
  context.IsDragEnd = std::exchange(touch.isDragEnd, false);
  // Not every pinch has to end with OnTouchEnd, so the flag also falls when no finger is left on
  // the screen.
  if (SlgGame::InputMod::Inst().TouchCount() == 0) touch.isMultiTouching = false;
}

}  // namespace Velkin::BigSceneFx
