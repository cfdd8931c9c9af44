#pragma once
// The world map's strategy camera: not an engine camera, but components that drive whichever one is bound. Bind a camera and
// apply a profile (CameraProfileComponent) after the map is loaded, since a load after Dispose starts all components anew.
#include "worldmap/view/camera/CameraComponent.h"
#include "worldmap/view/components/Archetype.h"

namespace host {
class Camera;
class Transform;
}  // namespace host

namespace Velkin::BigSceneFx {

class SlgCameraArchetype : public Archetype<SlgCamera> {
 public:
  SlgCameraArchetype() = default;
  explicit SlgCameraArchetype(const Types& types) { AppendTypes(types); }
  std::unique_ptr<Archetype<SlgCamera>> Instantiate() const override { return std::make_unique<SlgCameraArchetype>(); }
};

struct DefaultSlgCameraArchetypes {
  static const SlgCameraArchetype& EmptyCamera();
  // Touch bridge, profiles, command queue, control, movement, level of detail, post effect: the order of every pass.
  static const SlgCameraArchetype& StandardCamera();
};

class SlgCamera final : public ArchetypeComponentContainer<SlgCamera, SlgCameraArchetype> {
 public:
  explicit SlgCamera(const SlgCameraArchetype& archetype);
  void Start() override;  // only after Dispose
  void Dispose();

  host::Camera* Camera() const;
  void Camera(host::Camera* camera);
  host::Transform* CameraTransform() const;
  void CameraTransform(host::Transform* transform);
  CameraProfile* CurProfile() const { return _curProfile.get(); }
  void CurProfile(std::shared_ptr<CameraProfile> profile) { _curProfile = std::move(profile); }

  // Makes it the map's camera (none: a new one), and destroys the object of the one before.
  void BindCamera(host::Camera* camera);
  // Drives another one as it is (none: the scene's default camera); the one before lives on.
  void ChangeCamera(host::Camera* newCamera);
  void UnBindCamera(bool destroy);
  // It sees nothing until a profile gives it a culling mask.
  host::Camera* CreateDefCamera(host::Camera* camera);

  void SetCameraRendering(bool enable, int32_t cullingMask);
  // Whether the map is what the camera shows.
  bool IsSceneMgrCulling() const;
  bool RaycastPlanePos(const host::Ray& ray, host::Vec3& hitPos) const;
  std::string GetDebugString() const;

  // For its components.
  void OnCameraProfileApply(const std::shared_ptr<CameraProfile>& profile);
  void OnCameraControlModeChanged(CameraControlMode mode);
  void SaveCameraCurrentState(CameraProfile& profile) const;

 private:
  template <class Do>
  void ForEach(Do visit) const;
  void Bind(host::Camera* camera);
  CameraControlMode ControlMode() const;

  bool _disposed = true;
  Ref<host::Camera> _camera;
  Ref<host::Transform> _cameraTransform;
  std::shared_ptr<CameraProfile> _curProfile;
};

}  // namespace Velkin::BigSceneFx
