/*
 * Keeps a camera at an offset from a followed entity, and glides there when the target or the view
 * changes. Update eases position, rotation and zoom; UpdateCameraTransform turns them into a
 * camera pose.
 */
#include "scene/cameras/BasicCameraFollowTarget.h"

#include "host/base/Clock.h"
#include "host/base/SmoothDamp.h"

namespace Velkin::Camera::BasicFollow {

void BasicCameraFollowTarget::Follow(Scenes::IEntity* entity, float seconds) {
  // With null, Update keeps the last tarPos and the camera is no longer moved.
  target = entity ? entity->shared_from_this() : nullptr;
  Glide(seconds);
}

void BasicCameraFollowTarget::Glide(float seconds) {
  // A glide begun during another keeps its velocities, so the motion does not jerk.
  if (!isDirty) {
    smoothPosVel = smoothParamVel = Vec3(0);
    smoothZoomVel = 0;  // the last glide may have been cut short
  }
  isDirty = seconds > 0;
  if (isDirty) {
    smoothTime = seconds;
  } else {
    rotationParam = tarRotationParam;
    zoomOffset = tarZoomOffset;
  }
}

void BasicCameraFollowTarget::Update() {
  if (target) tarPos = target->Position();
  if (!isDirty) {
    curPos = tarPos;
    return;
  }
  float dt = host::Clock::DeltaTime();
  curPos = host::SmoothDamp(curPos, tarPos, smoothPosVel, smoothTime, dt);
  rotationParam = host::SmoothDamp(rotationParam, tarRotationParam, smoothParamVel, smoothTime, dt);
  zoomOffset = host::SmoothDamp(zoomOffset, tarZoomOffset, smoothZoomVel, smoothTime, dt);
  float left =
      glm::distance(tarPos, curPos) + glm::distance(tarRotationParam, rotationParam) + std::fabs(tarZoomOffset - zoomOffset);
  // Smoothing time shrinks by half a second each second: from 1 it reaches 0 after 2.
  isDirty = left > 0.05f;
  // It catches up with a target that moves.
  smoothTime = std::max(0.0f, smoothTime - 0.5f * dt);
}

void BasicCameraFollowTarget::UpdateCameraTransform() {
  if (!target) return;
  const Vec3& r = rotationParam;
  // z is the angle in radians, x the distance and y the height: (10, 5, 0) at zoom 2 gives (0, 10,
  // 20).
  Vec3 camOffset = Vec3(std::sin(r.z) * r.x, r.y, std::cos(r.z) * r.x) * zoomOffset;
  Vec3 followed = CameraOffset() + curPos;
  Camera()->Position(followed + camOffset);
  Camera()->LookAt(followed + tarOffset, host::kUp);
}

}  // namespace Velkin::Camera::BasicFollow
