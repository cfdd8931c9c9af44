#pragma once
#include "host/base/Ref.h"
#include "host/base/Type.h"
#include "worldmap/view/camera/CameraControllerContext.h"

namespace Velkin::BigSceneFx {

class CameraProfile;
class SlgCamera;

// One way to decide where the camera is. The control component's mode says which are on.
class CameraController : public host::Tracked {
 public:
  virtual ~CameraController() = default;

  bool Enable() const { return _enable; }
  void Enable(bool enable) {
    if (enable == _enable) return;
    _enable = enable;
    enable ? OnEnable() : OnDisable();
  }

  virtual void Start(SlgCamera* owner) = 0;
  virtual void OnDestroy() {}
  virtual void Update(CameraControllerContext& context) = 0;
  // Enabled or not.
  virtual void OnCameraProfileApply(const std::shared_ptr<CameraProfile>& /*profile*/) {}
  virtual void OnEnable() {}
  virtual void OnDisable() {}

 private:
  bool _enable = false;
};

// Holds the place of shakes in the standard mode; the game shakes the camera's object itself.
class CameraShakeController : public CameraController {
 public:
  void Start(SlgCamera*) override {}
  void Update(CameraControllerContext&) override {}
};

}  // namespace Velkin::BigSceneFx
