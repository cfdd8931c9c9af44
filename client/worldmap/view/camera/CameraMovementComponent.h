#pragma once
#include <optional>

#include "host/objects/Transform.h"
#include "worldmap/view/camera/CameraComponent.h"

namespace Velkin::BigSceneFx {

// Writes poses to the bound camera at once, smooth or not, and only where they differ from the last.
class CameraMovementComponent : public CameraComponent {
  DESCRIBE_AS("Velkin.BigSceneFx.CameraMovementComponent", CameraMovementComponent, CameraComponent)

 public:
  float SmoothSpeed = 10;
  void SetPosition(const host::Vec3& position, bool /*smooth*/);
  void SetRotation(const host::Quat& rotation, bool /*smooth*/);
  // Somebody else may have moved the camera: the next pose counts, though it may be the same as before.
  void ForgetPose() {
    _targetPosition.reset();
    _targetRotation.reset();
  }

  void OnCameraBind() override;
  void OnCameraUnBind() override;
  void OnCameraProfileApply(const std::shared_ptr<CameraProfile>& profile) override;

 private:
  Ref<host::Transform> _transCache;
  std::optional<host::Vec3> _targetPosition;
  std::optional<host::Quat> _targetRotation;
};

}  // namespace Velkin::BigSceneFx
