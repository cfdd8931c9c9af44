#pragma once
// Owns the controllers. Each frame those of the current mode write the view into the context, and the camera is placed by it.
#include <variant>
#include <vector>

#include "worldmap/view/camera/CameraComponent.h"
#include "worldmap/view/camera/CameraProfile.h"
#include "worldmap/view/camera/controllers/CameraController.h"
#include "worldmap/view/camera/controllers/CameraRigController.h"

namespace host {
class Camera;
}

namespace Velkin::BigSceneFx {

class CameraMovementComponent;
class CameraPath;

class CameraControlComponent : public CameraComponent {
  DESCRIBE_AS("Velkin.BigSceneFx.CameraControlComponent", CameraControlComponent, CameraComponent)

 public:
  using Mode = CameraControlMode;
  struct TimelineModeParams {
    Ref<host::Camera> timelineCamera;
  };
  // The camera keeps its rotation and its distance to this point, and looks at it.
  struct SlgModeParams {
    Vec3 viewPos;
  };
  struct PathModeParams {
    std::shared_ptr<CameraPath> path;
    Func<void> completeCallback;
  };
  using CameraRigModeParams = CameraRigController::Params;
  using ModeParams = std::variant<std::monostate, SlgModeParams, TimelineModeParams, PathModeParams, CameraRigModeParams>;

  // The mode that it has already changes nothing, whatever the parameters.
  void SetMode(Mode mode, const ModeParams& params = {});
  Mode CurrentMode() const { return _mode; }
  Mode GetMode() const { return _mode; }

  CameraControllerContext& Context() { return _context; }
  const Vec3& ViewPos() const { return _context.ViewPos(); }
  float ViewDist() const { return _context.ViewDist(); }
  Vec3 RotationEuler() const { return host::ToEuler(_context.Rotation()); }
  Vec3 CameraPosInCurPlane() const { return _context.CameraPos(); }
  float CurPlane() const;  // the height of the view position
  bool RaycastPlanePos(const host::Ray& ray, Vec3& hitPos) const;

  // Jumps. Those that name a position end all touches and motions.
  void ResetPos(const Vec3& viewPos, float viewDist, const Quat& rotation);
  void ResetPos(const Vec3& viewPos, float viewDist);
  void ResetPos(const Vec3& viewPos);
  void ResetRotation(const Vec3& euler);
  void ResetDist(float viewDist);

  void AddController(std::unique_ptr<CameraController> controller);  // throws for a second one of a class
  void RemoveController(CameraController* controller);               // always throws
  // The one of exactly that class, or else the first that derives from it.
  template <class T>
  T* GetController() const {
    if (CameraController* exact = Find(typeid(T))) return dynamic_cast<T*>(exact);
    for (const auto& controller : _controllers)
      if (T* derived = dynamic_cast<T*>(controller.get())) return derived;
    return nullptr;
  }
  void SaveCameraCurrentState(CameraProfile::StateSnapshot& snapshot) const;

  void Start() override;
  void Update() override;
  void LateUpdate() override;
  void OnDestroy() override;
  void OnCameraProfileApply(const std::shared_ptr<CameraProfile>& profile) override;
  std::string GetDebugString() const override;

 private:
  CameraController* Find(const std::type_info& type) const;
  bool EnterMode(const ModeParams& params);
  void ShowMapView();
  void PlaceCamera(bool smooth = false);

  std::vector<std::unique_ptr<CameraController>> _controllers;
  // Kept until the next start, since a controller's callback may be what disposes the camera.
  std::vector<std::unique_ptr<CameraController>> _destroyed;
  Mode _mode = Mode::None;
  bool _lastHeightControllerEnable = true;
  CameraMovementComponent* _movement = nullptr;
  CameraControllerContext _context;
};

}  // namespace Velkin::BigSceneFx
