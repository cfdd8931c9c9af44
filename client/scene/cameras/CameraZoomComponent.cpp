/*
 * Adds two offsets to the camera's place: a zoom along its view that follows a curve, and a
 * smoothed glide to a given offset. Both register with the controller in Start, change their state
 * in Update and hand it over in UpdateCameraOffset. A finished zoom or glide stays where it is
 * until another call moves it, unless the glide was told to exit.
 */
#include "scene/cameras/CameraZoomComponent.h"

#include "host/base/Clock.h"
#include "host/base/SmoothDamp.h"

using host::Clock;

namespace Velkin::Camera {

void CameraZoomComponent::Start() {
  ICameraOffsetModifier::Start();
  Enable(true);
}

// It sets out from the present zoom, so one that interrupts another does not jump. Clearing
// pendingTime also cancels a restore that is still waiting.
int CameraZoomComponent::StartZoom(const host::AnimationCurve& shape, float zoomTarget, float time) {
  curve = shape;
  startZoomTarget = curZoom;
  curZoomTarget = zoomTarget;
  zoomTime = time;
  curTime = pendingTime = 0;
  zooming = true;
  return version++;
}

void CameraZoomComponent::RestoreZoom(const host::AnimationCurve& shape, float time, int number, float delay) {
  // After zooms 1 and 2 the version is 3, so a restore of 1 is ignored and one of 2 goes ahead.
  // The restore takes a number itself, so repeating it with 2 does nothing.
  if (number != 0 && version - 1 != number) return;
  StartZoom(shape, 0, time);
  if (delay > 0) {
    zooming = false;
    pendingTime = delay;
  }
}

void CameraZoomComponent::Update() {
  float dt = Clock::RealDeltaTime() * Clock::TimeScale();
  if (zooming && zoomTime <= 0) {
    curZoom = curZoomTarget;
    zooming = false;
  } else if (zooming) {
    curTime = std::min(curTime + dt, zoomTime);
    float part = curTime / zoomTime;
    // Within the last hundredth it counts as finished and takes the curve's value at 1: with 0.5
    // of 0.502 seconds gone, 0.4% is left, and no further frame is spent on it.
    zooming = 1 - part >= 0.01f;
    curZoom = startZoomTarget + (curZoomTarget - startZoomTarget) * curve.Evaluate(zooming ? part : 1);
  } else if (pendingTime > 0 && (pendingTime -= dt) <= 0) {
    // The movement itself begins with the next update.
    zooming = true;
    pendingTime = 0;
  }
}

void CameraZoomComponent::UpdateCameraOffset(Vec3& offset) {
  if (std::fabs(curZoom) > 0.01f) offset += host::Normalized(Camera()->Forward()) * curZoom;
}

int CameraZoomComponentExtensions::StartZoom(IVlkCamera* camera, const host::AnimationCurve& curve, float zoomTarget, float time) {
  auto* zoom = camera ? camera->GetComponent<CameraZoomComponent>() : nullptr;
  return zoom ? zoom->StartZoom(curve, zoomTarget, time) : 0;
}

void CameraZoomComponentExtensions::RestoreZoom(IVlkCamera* camera, const host::AnimationCurve& curve, float time, int version,
                                                float delay) {
  if (auto* zoom = camera ? camera->GetComponent<CameraZoomComponent>() : nullptr) zoom->RestoreZoom(curve, time, version, delay);
}

void CameraLookAtOffsetComponent::Start() {
  ICameraOffsetModifier::Start();
  Enable(true);
}

void CameraLookAtOffsetComponent::MoveTo(const Vec3& offset, float seconds, bool exit) {
  targetPosition = offset;
  smoothTime = seconds;
  exitMode = exit;
  isDirty = true;
  Enable(true);
}

// Shortening smoothTime by half of each frame's time speeds up the end, which smoothing alone
// would draw out. Arrived means within 0.05; the rest of the way is not made up.
void CameraLookAtOffsetComponent::Update() {
  if (!isDirty) return;
  currentPosition = host::SmoothDamp(currentPosition, targetPosition, currentVelocity, smoothTime, Clock::DeltaTime());
  isDirty = glm::distance(currentPosition, targetPosition) > 0.05f;
  if (!isDirty && exitMode) {
    currentPosition = Vec3(0);
    Enable(false);
  }
  smoothTime = std::max(0.0f, smoothTime - 0.5f * Clock::DeltaTime());
}

}  // namespace Velkin::Camera
