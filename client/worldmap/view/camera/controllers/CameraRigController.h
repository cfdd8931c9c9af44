#pragma once
#include <limits>
#include <optional>
#include <string>

#include "worldmap/view/camera/controllers/CameraController.h"

namespace host {
class GameObject;
class Transform;
class VirtualCamera;
}  // namespace host

namespace Velkin::BigSceneFx {

// Hands the camera to a rig (host/rig) that keeps it near something. Zooming moves the point that the rig follows.
class CameraRigController : public CameraController {
 public:
  struct Params {
    std::string resName;          // of the template with the virtual camera
    Ref<host::GameObject> vmObj;  // an instance of it, where the caller has one; it is given back at the end
    Ref<host::GameObject> followTarget, lookAtTarget;
    Vec3 centerPos{0};
    float radius = std::numeric_limits<float>::max();  // the camera stays about so near to the centre
    float maxDistanceOffset = 0, minDistanceOffset = 0;
  };

  void SetParam(const Params* para);
  void OnTouchZoomed(int x, int y, float scroll, float scrollWheel);
  void OnScrollWheelZoomed(int x, int y, float scroll, float scrollWheel) { OnTouchZoomed(x, y, scroll, scrollWheel); }

  void Start(SlgCamera* owner) override { _owner = owner; }
  void Update(CameraControllerContext& context) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Confine();
  void ReleaseRig();

  SlgCamera* _owner = nullptr;
  Params _para;
  Ref<host::Transform> _cameraTransform, _lookAtTransformSource;
  Ref<host::GameObject> _confinerObj, _followTargetClone;
  Ref<host::VirtualCamera> _vm;
  float _followDistanceOffset = 0;
};

}  // namespace Velkin::BigSceneFx
