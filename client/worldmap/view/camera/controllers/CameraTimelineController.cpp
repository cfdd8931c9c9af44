/*
 * Makes the owner's camera copy another one: ReplaceTimelineCamera takes over lens and pose at
 * once and disables the source, Update then carries the source's transform into the context, and
 * OnDisable puts the saved clip planes back.
 */
#include "worldmap/view/camera/controllers/CameraTimelineController.h"

#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "host/rig/VirtualCamera.h"
#include "worldmap/view/camera/SlgCamera.h"

namespace Velkin::BigSceneFx {

void CameraTimelineController::ReplaceTimelineCamera(host::Camera* targetCamera) {
  host::Camera* camera = _owner->Camera();
  if (!targetCamera || !camera || targetCamera == camera) return;
  // After a cut from one such camera to the next, the planes to go back to are still the first.
  if (!std::exchange(_needRevert, true)) {
    _clipNear = camera->NearClip();
    _clipFar = camera->FarClip();
  }
  camera->FieldOfView(targetCamera->FieldOfView());
  camera->NearClip(targetCamera->NearClip());
  camera->FarClip(targetCamera->FarClip());
  _followTargetCamera = targetCamera->transform();
  camera->transform()->Position(_followTargetCamera->Position());
  camera->transform()->Rotation(_followTargetCamera->Rotation());
  targetCamera->Enabled(false);
}

bool CameraTimelineController::AimLens() {
  if (!_followTargetCamera) return false;
  // A missing or inactive brain doesn't change the answer, since the transform can still be
  // followed without it.
  if (auto* brain = _followTargetCamera->GetComponent<host::RigBrain>(); brain && brain->ActiveAndEnabled()) brain->Follow();
  return true;
}

void CameraTimelineController::Update(CameraControllerContext& context) {
  if (!_followTargetCamera) return;
  context.CameraPos(_followTargetCamera->Position());
  context.Rotation(_followTargetCamera->Rotation());
}

void CameraTimelineController::OnDisable() {
  // Without a successful replacement no planes were saved, and the zeros in the fields must not
  // reach the camera. Clearing the flag also keeps a second call from writing them again.
  if (!std::exchange(_needRevert, false)) return;
  _followTargetCamera = nullptr;
  if (host::Camera* camera = _owner->Camera()) {
    camera->NearClip(_clipNear);
    camera->FarClip(_clipFar);
  }
}

}  // namespace Velkin::BigSceneFx
