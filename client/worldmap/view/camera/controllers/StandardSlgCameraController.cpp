/*
 * Moves the view by whichever source is active and hands the result to the context. Update takes
 * touches, rotation, zoom and position in turn, then publishes the state. Starting a flight, a
 * follow or a flat easing stores its state, and UpdateMoving advances it frame by frame and limits
 * the position to the profile's range. _curFlat, the height of the plane under the finger, has to
 * be kept in step with _curViewPos; TouchWhereTheViewIs and MoveFlatTo do that.
 */
#include "worldmap/view/camera/controllers/StandardSlgCameraController.h"

#include "engine/core/D.h"
#include "facade/Audio.h"
#include "host/objects/GameObject.h"
#include "worldmap/view/camera/CameraProfile.h"
#include "worldmap/view/camera/Facade.h"
#include "worldmap/view/camera/GroundAxes.h"
#include "worldmap/view/camera/SlgCamera.h"

namespace Velkin::BigSceneFx {

using host::Clamp01;
using host::Clock;
using host::IsNan;
using host::Limit;
using host::Same;

host::Camera* StandardSlgCameraController::Camera() const { return _owner ? _owner->Camera() : nullptr; }

// Position comes after zoom because its limits are looked up with the current view distance.
// Publish comes last so that the flags describe the state in which the frame ended.
void StandardSlgCameraController::Update(CameraControllerContext& context) {
  UpdateTouch(context);
  UpdateRotate(context);
  UpdateZooming(context);
  UpdateMoving(context);
  Publish(context);
}

void StandardSlgCameraController::Publish(CameraControllerContext& context) {
  context.IsMoving = _movingViewState.Running();
  context.IsFollowing = IsFollowingTarget();
  context.IsTouching = IsTouching();
  context.IsDragging = IsDragging();
  context.IsZooming = _zoomState.Running();
  context.TargetZoomViewDist = _zoomState.endDist;
  context.ReleaseSpeed = _touchState.releaseSpeed;
  // Outside a flight the target is the view itself, so the sound's listener goes along with drags
  // and followed objects too.
  context.TargetMovingViewPos = context.IsMoving ? _movingViewState.targetViewPos : _curViewPos;

  if (!Same(context.TargetMovingViewPos, lastTargetMovingViewPos) || context.ViewDist() != lastViewDistance)
    SlgGame::Facade::Audio::SetListenerPosition(context.TargetMovingViewPos, context.ViewDist());
  lastTargetMovingViewPos = context.TargetMovingViewPos;
  lastViewDistance = context.ViewDist();
}

void StandardSlgCameraController::OnEnable() {
  RegisterTouchHandler();
  lastViewDistance = -1;  // the listener followed another camera meanwhile
}

void StandardSlgCameraController::OnDisable() {
  UnRegisterTouchHandler();
  _touchState = {};  // nobody will tell when the finger is lifted
}

void StandardSlgCameraController::OnCameraProfileApply(const std::shared_ptr<CameraProfile>& profile) {
  _profile = profile;
  lastViewDistance = -1;  // or was away with another scene
  BaseFlat(profile->terrainFlat);
  if (const auto& saved = profile->snapshot) ResetPos(saved->lastSaveViewPos, saved->lastSaveViewDist, saved->lastSaveRotation);
  else ResetPos(profile->initViewPos, profile->initViewDistance, profile->initRotation);
}

void StandardSlgCameraController::ResetPos(const Vec3& viewPos, float vewiDist, const Vec3& rotation) {
  ResetRotation(rotation);
  ResetPos(viewPos, vewiDist);
}

void StandardSlgCameraController::ResetPos(const Vec3& viewPos, float vewiDist) {
  ResetDist(vewiDist);
  ResetPos(viewPos);
}

void StandardSlgCameraController::ResetPos(const Vec3& viewPos) {
  // Such a position would stay for good: nothing that is added to it makes it a number again.
  if (IsNan(viewPos)) return;
  _curViewPos = viewPos;
  // An easing still under way would pull the new position back towards its old height in the next
  // frames.
  StopFlatMoving();
  CurFlat(viewPos[GroundAxes::Now().flat]);
}

void StandardSlgCameraController::ClearAllState() {
  ClearTouchState();
  _touchState.curFrameViewPosMoveOffset = Vec3(0);
  _touchState.curFrameViewDistOffset = 0;
  // The plane was set to the target's height when the flight began, so a flight cut short needs it
  // set to the height that the view has reached.
  if (_movingViewState.Running()) TouchWhereTheViewIs();
  _movingViewState.Clear();
  _zoomState.End();
  _zoomState.positionInterface = nullptr;
  StopFollowing(false);
  _rotateState.normalRotateState.End();
  _rotateState.rotateAroundState.End();
}

// False also for a profile that sets no bounds: they would hold every flight at the origin.
bool StandardSlgCameraController::WorldRange(Vec2& min, Vec2& max) const {
  return CameraProfileTool::GetWorldRange(_zoomState.curViewDist, _profile.get(), min, max) && min != max;
}

bool StandardSlgCameraController::IsInBounds(const Vec3& pos) const {
  Vec2 min, max;
  if (!WorldRange(min, max) || !_profile->useWorldBounds) return true;
  return min.x <= pos.x && pos.x <= max.x && min.y <= pos.z && pos.z <= max.y;
}

void StandardSlgCameraController::CorrectPosInBounds(Vec3& pos, bool checkZ) const {
  Vec2 min, max;
  if (!WorldRange(min, max)) return;
  pos.x = Limit(pos.x, min.x, max.x);
  if (checkZ && !GroundAxes::InnerCity()) pos.z = Limit(pos.z, min.y, max.y);
}

void StandardSlgCameraController::UpdateMoving(CameraControllerContext& context) {
  // The first source that runs wins: a followed object goes before a flight, either holds back the
  // flat easing, and the rebound gets its turn only when none of them ran.
  bool led = UpdateFollowing() || UpdateMoving();
  if (!led && !UpdateFlatMoving()) UpdateRebounding();

  Vec3 pos = _curViewPos + context.TouchViewPosOffset();
  // A zoom towards a point replaces the position outright, touch offset included. Zero stands for
  // no such point, so the value is reset once it is used.
  if (_zoomState.Running() && !Same(context.UpdateViewPosWhenZoomFollow(), Vec3(0))) {
    pos = context.UpdateViewPosWhenZoomFollow();
    context.UpdateViewPosWhenZoomFollow(Vec3(0));
    CurFlat(pos[GroundAxes::Now().flat]);
    led = true;
  }
  auto& hold = _touchState.hold;
  // The held ground is valid only for the view it was taken with; once something else has led or
  // changed the view, it must be dropped.
  if (hold && (led || hold->view != Touched())) hold.reset();
  if (Vec2 min, max; WorldRange(min, max) && _profile->useWorldBounds) {
    // The limits are widened so that a drag can overshoot: with a range up to 100 and a rebound
    // range of 10 the view may reach 110, and UpdateRebounding brings it back to 100.
    if (_profile->enableRebound) {
      min -= _profile->maxReboundRange;
      max += _profile->maxReboundRange;
    }
    int second = GroundAxes::Now().second;
    pos.x = Limit(pos.x, min.x, max.x);
    pos[second] = Limit(pos[second], min.y, max.y);
  }
  context.ViewPos(pos);
  _curViewPos = IsNan(pos) ? context.ViewPos() : pos;
  // Records the drag's own shift, so that the next comparison finds only changes made from
  // elsewhere.
  if (hold) hold->view = Touched();
}

bool StandardSlgCameraController::UpdateFlatMoving() {
  constexpr float LerpSpeed = 5;
  if (!_targetFlat) return false;
  float& flat = _curViewPos[GroundAxes::Now().flat];
  // Easing by a share of the rest never quite arrives, so the last hundredth is jumped and the
  // touch plane is moved along with it.
  if (std::abs(flat - *_targetFlat) < 0.01f) {
    flat = *_targetFlat;
    CurFlat(flat);
    StopFlatMoving();
  } else {
    // In a frame of 0.02 s a tenth of the rest is covered: from 10 towards 20 the view goes to 11,
    // then 11.9. The clamp keeps frames longer than 0.2 s from overshooting.
    flat += (*_targetFlat - flat) * Clamp01(LerpSpeed * Clock::DeltaTime());
  }
  return true;
}

float StandardSlgCameraController::TargetFlat() const { return _targetFlat.value_or(_curViewPos[GroundAxes::Now().flat]); }

void StandardSlgCameraController::MoveFlatTo(float flat) {
  StopFlatMoving();
  if (std::abs(flat - _curFlat) >= 0.001f) CurFlat(flat);
}

// It may have been led to another height than that of the last flight's target.
void StandardSlgCameraController::TouchWhereTheViewIs() { CurFlat(_curViewPos[GroundAxes::Now().flat]); }

void StandardSlgCameraController::SetViewPosImmediately(const Vec3& viewPos, bool useViewPosYAsFlat) {
  _curViewPos = viewPos;
  if (useViewPosYAsFlat) MoveFlatTo(viewPos[GroundAxes::Now().flat]);
}

bool StandardSlgCameraController::StartMoveView(Vec3 targetViewPos, float movingTime, Func<void> callback, bool useViewPosYAsFlat,
                                                Method method, std::shared_ptr<IPosition> positionInterface) {
  if (IsNan(targetViewPos)) {
    VlkGame::D::Error("[StandardSlgCameraController.StartMoveView] targetViewPos IsNan!!");
    return false;
  }
  CorrectPosInBounds(targetViewPos, useViewPosYAsFlat);
  // Counted before the early return, so that even a request for the present position voids a start
  // that is still waiting. If that one holds 5 and the count is now 6, it does nothing.
  uint32_t order = ++_movingViewState.order;
  if (Same(targetViewPos, _curViewPos)) {
    if (callback) callback();
    return true;
  }
  Func<void> start{this, [=, this] {
                     if (order == _movingViewState.order)
                       MoveViewHandler(targetViewPos, movingTime, callback, useViewPosYAsFlat, method, positionInterface);
                   }};
  if (Facade::Camera::OnCameraStartMoving) Facade::Camera::OnCameraStartMoving(Vec3(_curViewPos), targetViewPos, start);
  else start();
  return true;
}

void StandardSlgCameraController::MoveViewHandler(Vec3 targetViewPos, float movingTime, Func<void> callback, bool useViewPosYAsFlat,
                                                  Method method, std::shared_ptr<IPosition> positionInterface) {
  // Raised again so that a start callback works once; a second call finds another number.
  ++_movingViewState.order;
  _movingViewState.Begin(movingTime, method, std::move(callback));
  // Taken now and not at the request, because the view may have moved while the start was put off.
  _movingViewState.startViewPos = _curViewPos;
  _movingViewState.targetViewPos = targetViewPos;
  _movingViewState.positionInterface = std::move(positionInterface);
  MoveFlatTo(useViewPosYAsFlat ? targetViewPos.y : targetViewPos.z);
}

Vec3 StandardSlgCameraController::MovingViewState::GetTargetPosition() {
  // When the source has no answer, the last known target stays in force.
  if (Vec3 now; positionInterface && positionInterface->GetUpdatePosition(now)) targetViewPos = now;
  return targetViewPos;
}

void StandardSlgCameraController::MovingViewState::OnComplete(bool callback) {
  positionInterface = nullptr;
  Complete(callback);
  Facade::Camera::OnCameraEndMoving();
}

bool StandardSlgCameraController::UpdateMoving() {
  MovingViewState& move = _movingViewState;
  if (!move.Running()) return false;
  if (move.TimeIsUp()) StopMoveView(true);
  else _curViewPos = move.startViewPos + (move.GetTargetPosition() - move.startViewPos) * move.Progress();
  return true;
}

void StandardSlgCameraController::StopMoveView(bool callback) {
  if (!_movingViewState.Running()) return;
  _curViewPos = _movingViewState.GetTargetPosition();
  TouchWhereTheViewIs();
  _movingViewState.OnComplete(callback);
}

bool StandardSlgCameraController::StartFollowing(host::GameObject* target, Func<void> followIngEndCallback, Method,
                                                 float smoothDuration, bool isMarch) {
  if (!target || !target->Alive()) return false;
  _movingViewState.Clear();
  StopFlatMoving();
  TouchWhereTheViewIs();
  _followingState = {true, isMarch, target, std::move(followIngEndCallback), Clock::RealTime(), smoothDuration};
  return true;
}

bool StandardSlgCameraController::UpdateFollowing() {
  const FollowState& follow = _followingState;
  if (!follow.isFollowing) return false;
  if (!follow.followTarget || !follow.followTarget->ActiveInHierarchy()) {
    StopFollowing(true);
    // The frame still counts as led, so no other motion takes over until the next one.
    return true;
  }
  Vec3 target = follow.followTarget->transform()->Position();
  auto since = float(Clock::RealTime() - follow.startTime);
  // A march closes a fixed share of the gap per frame: with 0.2 and 10 units to go, 2 and then
  // 1.6. Otherwise the share grows with time until the view sits on the target; a duration of zero
  // gets there at once and never divides.
  if (follow.isMarch) _curViewPos += (target - _curViewPos) * Clamp01(follow.smoothDuration);
  else if (since < follow.smoothDuration) _curViewPos += (target - _curViewPos) * (since / follow.smoothDuration);
  else _curViewPos = target;
  TouchWhereTheViewIs();
  return true;
}

void StandardSlgCameraController::StopFollowing(bool callfunc) {
  // The state is emptied before the callback runs, so that the callback can start another follow
  // without having it wiped.
  Func<void> ended = std::exchange(_followingState, {}).followingEndAct;
  if (callfunc && ended) ended();
}

// Brings a value outside the range back to its nearer edge without passing it. At 110 with a
// maximum of 100, a time of 0.5 and steps of 0.1, the speed is 20 and the value becomes 108. The
// rest would now ask for 16, but 20 is kept, so it arrives after five steps.
float StandardSlgCameraController::CalcRebound(float value, float curSpeed, float minValue, float maxValue, float time, float dt,
                                               float& outSpeed, bool& changed) {
  changed = value > maxValue || value < minValue;
  if (!changed) {
    outSpeed = 0;
    return value;
  }
  bool above = value > maxValue;
  // Never slower than in the frame before, so that it arrives in time rather than creeping up.
  outSpeed = std::max({(above ? value - maxValue : minValue - value) / time, curSpeed, 0.01f});
  return above ? std::fmax(value - outSpeed * dt, maxValue) : std::fmin(value + outSpeed * dt, minValue);
}

bool StandardSlgCameraController::UpdateRebounding() {
  Vec2 min, max;
  if (!WorldRange(min, max) || !_profile->enableRebound || IsTouching() || IsFollowingTarget()) return false;
  int axes[] = {0, GroundAxes::Now().second};
  bool changed[2];
  for (int i : {0, 1}) {
    float& at = _curViewPos[axes[i]];
    at = CalcRebound(at, _reboundSpeed[i], min[i], max[i], _profile->reboundTime, Clock::DeltaTime(), _reboundSpeed[i], changed[i]);
  }
  // The old flag tells the first frame of a rebound from the later ones, so OnCameraRebounding is
  // raised once for each rebound.
  bool wasRebounding = std::exchange(isCallRebounding, changed[0] || changed[1]);
  if (!isCallRebounding) return true;
  // Inertia left running would go on pushing the view outwards against the rebound.
  _touchState.StopInertia();
  if (!wasRebounding) Facade::Camera::OnCameraRebounding();
  return true;
}

}  // namespace Velkin::BigSceneFx
