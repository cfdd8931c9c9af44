#pragma once
#include "worldmap/view/camera/controllers/CameraController.h"

namespace host {
class Camera;
class Transform;
}  // namespace host

namespace Velkin::BigSceneFx {

// Looks through another camera, which is switched off and moved by somebody else.
class CameraTimelineController : public CameraController {
 public:
  // Takes over its lens. Only the clip planes come back afterwards.
  void ReplaceTimelineCamera(host::Camera* targetCamera);
  bool AimLens();  // at what it films in this frame; false where there is none

  void Start(SlgCamera* owner) override { _owner = owner; }
  void Update(CameraControllerContext& context) override;
  void OnDisable() override;

 private:
  SlgCamera* _owner = nullptr;
  Ref<host::Transform> _followTargetCamera;
  float _clipNear = 0, _clipFar = 0;
  bool _needRevert = false;
};

}  // namespace Velkin::BigSceneFx
