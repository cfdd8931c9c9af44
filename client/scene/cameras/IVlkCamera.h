#pragma once
#include "host/base/Action.h"
#include "host/base/Vectors.h"
#include "scene/base/BaseUpdatedContainer.h"

namespace host {
class Camera;
}

namespace Velkin::Camera {

using host::Quat;
using host::Vec3;

class VlkCameraControllerComponent;
using ICameraControllerComponent = VlkCameraControllerComponent;

// A scene's camera: one of the engine's, and components that move it. Those that ask for its place or whether it is active throw
// std::logic_error while it has none of the engine's.
class IVlkCamera : public virtual Common::IVlkContainer {
 public:
  virtual host::Camera* Camera() const = 0;
  virtual ICameraControllerComponent* CameraController() const = 0;
  virtual int CameraCullingMask() const = 0;
  virtual void CameraCullingMask(int mask) = 0;
  virtual bool IsActive() const = 0;
  virtual void IsActive(bool active) = 0;

  virtual Vec3 Position() const = 0;
  virtual void Position(const Vec3& position) = 0;
  virtual Quat Rotation() const = 0;
  virtual void Rotation(const Quat& rotation) = 0;
  virtual Vec3 Forward() const = 0;
  virtual void Forward(const Vec3& direction) = 0;
  virtual Vec3 Right() const = 0;
  virtual Vec3 Up() const = 0;
  virtual void LookAt(const Vec3& position, const Vec3& up) = 0;

  // Each time it takes a camera on entering a scene.
  virtual Action<IVlkCamera*>& OnMainCameraReseted() = 0;
  // With an archetype all components are replaced. The new ones are entered but not started: the caller does that.
  virtual void SwitchCamera(host::Camera* camera, const Common::Archetype* newArchetype = nullptr) = 0;
  // Back to the camera that it entered with, and to new components of its first archetype.
  virtual void RestoreCamera() = 0;
};

// Disabled until it has work.
class VlkCameraComponent : public Scenes::Base::BaseUpdatedComponent {
  DESCRIBE(VlkCameraComponent, BaseUpdatedComponent)

 public:
  VlkCameraComponent() { mEnable = false; }
  virtual void OnEnter() {}
  virtual void OnLeave() {}
  IVlkCamera* Camera() const { return dynamic_cast<IVlkCamera*>(Owner()); }
};

using ICameraComponent = VlkCameraComponent;

// Moves the camera away from where its controller puts it. From Start to OnDestroy it is known to that controller.
class ICameraOffsetModifier : public ICameraComponent {
  DESCRIBE(ICameraOffsetModifier, ICameraComponent)

 public:
  virtual void UpdateCameraOffset(Vec3& offset) = 0;
  void Start() override;
  void OnDestroy() override;
};

// Places the camera, after the updates of all components.
class VlkCameraControllerComponent : public VlkCameraComponent {
  DESCRIBE(VlkCameraControllerComponent, VlkCameraComponent)

 public:
  virtual void RegisterCameraOffsetModifier(ICameraOffsetModifier* modifier);
  virtual void RemoveCameraOffsetModifier(ICameraOffsetModifier* modifier);
  virtual void UpdateCameraTransform() = 0;
  // The sum of the modifiers that are enabled.
  Vec3 CameraOffset() const;

 private:
  std::vector<Ref<ICameraOffsetModifier>> offsetModifier;
};

}  // namespace Velkin::Camera
