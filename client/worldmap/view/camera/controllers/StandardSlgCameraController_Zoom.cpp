/*
 * Changes the distance between camera and view centre, either by gesture or by a timed zoom.
 * Gestures leave an offset that UpdateZooming adds after the timed zoom has moved on, before it
 * applies the limits and writes the distance to the context. A gesture that ends inside the
 * prohibited band starts a timed zoom out of it. The Transfer methods convert distances between
 * ground planes of different height.
 */
#include "worldmap/view/camera/CameraProfile.h"
#include "worldmap/view/camera/Facade.h"
#include "worldmap/view/camera/GroundAxes.h"
#include "worldmap/view/camera/controllers/StandardSlgCameraController.h"

namespace Velkin::BigSceneFx {

using host::Clamp01;
using host::Limit;

float StandardSlgCameraController::ZoomAddSpeedParam = 2;

void StandardSlgCameraController::OnTouchZoomBegin(int, int) {
  // The pinch takes over from a drag: without this flag OnTouchMoved ignores the finger and lets
  // go of the ground.
  _touchState.isSingleTouching = false;
  _touchState.isMultiTouching = true;
}

void StandardSlgCameraController::OnTouchZoomed(int x, int y, float, float scrollWheel) {
  if (!_canClick || !_canZoom || _zoomState.Running() || !IsValidPos(GetTouchPlanePos(x, y))) return;
  float layout = GroundAxes::InnerCity() ? 50 : 1;
  // The minus sign makes a positive scroll bring the camera nearer. The position of the gesture
  // only decides whether it counts, as it must meet the ground.
  _touchState.curFrameViewDistOffset =
      -(CameraProfile::MobileScrollScale * scrollWheel * CameraProfile::ScrollSpeedControlParam * layout * ZoomAddSpeedParam);
}

void StandardSlgCameraController::UpdateZooming(CameraControllerContext& context) {
  DoUpdateZooming(context);
  float& dist = _zoomState.curViewDist;
  dist += context.TouchZoomOffset();
  // Once NaN, the distance would stay so through every later addition. The context still holds the
  // last good value.
  if (std::isnan(dist)) dist = context.ViewDist();
  if (_profile && _profile->limitDist) dist = Limit(dist, _profile->MinmumDist(), _profile->MaxmumDist());
  // Has to run before the context is written, because the old distance in it tells which way the
  // gesture was going.
  LeaveProhibitedBand(context.ViewDist());
  context.ViewDist(dist);
}

// Carries the gesture on in its direction. Not by way of the command queue, where it would wait behind what the camera follows,
// and hold up who is called home.
void StandardSlgCameraController::LeaveProhibitedBand(float lastViewDist) {
  const ProhibitedBand& band = _prohibited;
  if (!_profile || !_profile->EnableProhibitAreaZooming || _zoomState.Running() || band.min <= 0) return;
  float dist = _zoomState.curViewDist;
  // The upper edge is drawn in by reboundDistMax, so distances in that last stretch of the band
  // are left alone.
  if (dist <= band.min || dist >= band.max - _profile->reboundDistMax) return;
  bool outwards = dist >= lastViewDist;
  // The inner way out lies below the smallest distance allowed, where the limit would stop the
  // zoom, so none is started.
  if (!outwards && band.inwards < _profile->MinmumDist()) return;
  // Does nothing itself, but OnComplete raises OnCameraZoomingEnd only for a zoom that has a
  // callback.
  const Func<void> tellsItsEnd = [] {};
  StartZooming(outwards ? band.outwards : band.inwards, band.duration, tellsItsEnd, -1,
               Method::SimulatedAccelerationAndDeceleration, nullptr);
}

bool StandardSlgCameraController::StartZooming(float targetDist, float movingTime, Func<void> completeCallback, float flatPlane,
                                               Method method, std::shared_ptr<IPosition> positionInterface) {
  // A negative flatPlane means that the distance already refers to the current ground.
  if (flatPlane >= 0) targetDist = TransferFlatViewDistToCurrent(targetDist, flatPlane);
  // The minimum is applied last, so it wins if the two limits should ever cross.
  if (_profile && _profile->limitDist) targetDist = std::max(std::min(targetDist, _profile->MaxmumDist()), _profile->MinmumDist());
  _zoomState.Begin(movingTime, method, std::move(completeCallback));
  _zoomState.startDist = _zoomState.curViewDist;
  _zoomState.endDist = targetDist;
  _zoomState.positionInterface = std::move(positionInterface);
  return true;
}

bool StandardSlgCameraController::DoUpdateZooming(CameraControllerContext& context) {
  ZoomState& zoom = _zoomState;
  if (!zoom.Running()) return false;
  if (zoom.TimeIsUp()) StopZooming(true);
  else zoom.curViewDist = zoom.startDist + zoom.Progress() * (zoom.endDist - zoom.startDist);
  // A flight or a followed target already decides the position, so the zoom then only changes the
  // distance.
  if (_movingViewState.Running() || IsFollowingTarget()) return true;
  if (Vec3 pos; zoom.positionInterface && zoom.positionInterface->GetUpdatePosition(pos)) context.UpdateViewPosWhenZoomFollow(pos);
  return true;
}

void StandardSlgCameraController::StopZooming(bool callback) {
  if (!_zoomState.Running()) return;
  // Stopping early still jumps to the end distance, and the callback finds it in place.
  _zoomState.curViewDist = _zoomState.endDist;
  _zoomState.OnComplete(callback);
}

void StandardSlgCameraController::ZoomState::OnComplete(bool callback) {
  positionInterface = nullptr;
  // The state is released before the callback runs. A zoom started in there would otherwise lose
  // its own positionInterface and callback to this cleanup.
  Func<void> complete = End();
  if (!callback || !complete) return;
  Facade::Camera::OnCameraZoomingEnd();
  complete();
}

bool StandardSlgCameraController::DoUpdateZoomRebound() {
  if (!_profile || !_profile->limitDist || IsTouching() || _movingViewState.Running()) return false;
  float& dist = _zoomState.curViewDist;
  // Aims at minDist and maxDist themselves, not at the wider limits that a gesture may reach.
  float target = dist < _profile->minDist ? _profile->minDist : std::min(dist, _profile->maxDist);
  if (target == dist) return false;
  // Covers a share of the remaining way: at 0.05 seconds 15 percent, so 8 moves to 8.3 if minDist
  // is 10. The clamp keeps a long frame from overshooting.
  dist += (target - dist) * Clamp01(3 * host::Clock::DeltaTime());
  return true;
}

float StandardSlgCameraController::TransferViewDistFlatToFlat(float srcViewDist, float srcFlat, float destFlat, float camearPitch) {
  float sine = std::sin(glm::radians(camearPitch));
  bool level = std::abs(sine) < 8 * std::numeric_limits<float>::denorm_min();
  // Keeps the camera in place and lets its line of sight end on the other plane. From 95 up to 105
  // at a pitch of 50 degrees, 50 becomes 50 - 10 / 0.766, about 36.95. A level line never meets
  // another plane, so the distance is then returned unchanged.
  return level ? srcViewDist : srcViewDist - (destFlat - srcFlat) / sine;
}

float StandardSlgCameraController::TransferCurrentViewDistToFlat(float targetFlat) const {
  return TransferViewDistFlatToFlat(_zoomState.curViewDist, _curFlat, targetFlat, CurRotationEuler().x);
}

float StandardSlgCameraController::TransferFlatViewDistToCurrent(float flatViewDist, float flatPlane) const {
  // The reverse of TransferCurrentViewDistToFlat, with the two planes swapped. Both use the
  // current pitch, so a result no longer holds once the camera tilts.
  return TransferViewDistFlatToFlat(flatViewDist, flatPlane, _curFlat, CurRotationEuler().x);
}

}  // namespace Velkin::BigSceneFx
