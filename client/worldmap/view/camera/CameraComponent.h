#pragma once
#include <memory>
#include <string>

#include "host/base/Math.h"
#include "worldmap/view/components/IComponent.h"

namespace Velkin::BigSceneFx {

class CameraProfile;
class SlgCamera;

// Who moves the camera.
enum class CameraControlMode : int32_t { None, StandardSlg, Timeline, Path, Story, CameraRig };

// A part of the strategy camera. It is off until an engine camera is bound.
class CameraComponent : public BaseComponent<SlgCamera> {
  DESCRIBE_AS("Velkin.BigSceneFx.CameraComponent", CameraComponent, BaseComponent<SlgCamera>)

 public:
  void Start() override { Enable(false); }
  virtual void OnCameraBind() { Enable(true); }
  virtual void OnCameraUnBind() { Enable(false); }
  virtual void OnCameraProfileApply(const std::shared_ptr<CameraProfile>& /*profile*/) {}
  virtual void OnCameraControlModeChanged(CameraControlMode /*mode*/) {}
  virtual std::string GetDebugString() const { return {}; }

 protected:
  static std::string DebugText(const host::Vec2& v);
  static std::string DebugText(const host::Vec3& v);
};

}  // namespace Velkin::BigSceneFx
