/*
 * Passes positions and rotations on to the bound camera's transform and drops those that match the
 * last one taken. The remembered targets hold good only while nobody else moves the transform, so
 * binding a camera and restoring a saved position both clear them.
 */
#include "worldmap/view/camera/CameraMovementComponent.h"

#include "worldmap/view/camera/CameraProfile.h"
#include "worldmap/view/camera/SlgCamera.h"

namespace Velkin::BigSceneFx {

using host::IsNan;
using host::Same;

void CameraMovementComponent::SetPosition(const Vec3& position, bool) {
  if (IsNan(position) || (_targetPosition && Same(position, *_targetPosition))) return;
  _targetPosition = position;
  if (_transCache) _transCache->Position(position);
}

void CameraMovementComponent::SetRotation(const Quat& rotation, bool) {
  if (_targetRotation && Same(rotation, *_targetRotation)) return;
  _targetRotation = rotation;
  if (_transCache) _transCache->Rotation(rotation);
}

void CameraMovementComponent::OnCameraBind() {
  CameraComponent::OnCameraBind();
  _transCache = Owner()->CameraTransform();
  ForgetPose();
}

void CameraMovementComponent::OnCameraUnBind() {
  CameraComponent::OnCameraUnBind();
  _transCache = nullptr;
}

void CameraMovementComponent::OnCameraProfileApply(const std::shared_ptr<CameraProfile>& profile) {
  // The saved position goes straight to the transform, past SetPosition, so the remembered pose no
  // longer describes the camera.
  if (profile->snapshot && _transCache) {
    _transCache->Position(profile->snapshot->lastSaveCameraPosition);
    ForgetPose();
  }
}

}  // namespace Velkin::BigSceneFx
