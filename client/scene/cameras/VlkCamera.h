#pragma once
#include "scene/cameras/IVlkCamera.h"

namespace host {
class GameObject;
class Transform;
}  // namespace host

namespace VelkinImpl::Camera {

// All of a scene's camera but how it finds the engine's.
class SceneCamera : public Velkin::Scenes::Base::BaseUpdatedContainer<Velkin::Camera::VlkCameraComponent>,
                    public Velkin::Camera::IVlkCamera {
  using Vec3 = host::Vec3;

 public:
  using BaseUpdatedContainer::GetComponent;

  host::Camera* Camera() const override;
  Velkin::Camera::ICameraControllerComponent* CameraController() const override { return camController; }
  int CameraCullingMask() const override;
  void CameraCullingMask(int mask) override;
  bool IsActive() const override;
  void IsActive(bool active) override;

  Vec3 Position() const override;
  void Position(const Vec3& position) override;
  host::Quat Rotation() const override;
  void Rotation(const host::Quat& rotation) override;
  Vec3 Forward() const override { return Rotation() * host::kForward; }
  void Forward(const Vec3& direction) override { Rotation(host::LookRotation(direction)); }
  Vec3 Right() const override { return Rotation() * host::kRight; }
  Vec3 Up() const override { return Rotation() * host::kUp; }
  void LookAt(const Vec3& position, const Vec3& up) override { Rotation(host::LookRotation(position - Position(), up)); }

  Action<IVlkCamera*>& OnMainCameraReseted() override { return onMainCameraReseted_; }
  void SwitchCamera(host::Camera* camera, const Velkin::Common::Archetype* newArchetype = nullptr) override;
  void RestoreCamera() override;
  void ChangeArchetype(const Velkin::Common::Archetype* archetype);

  void Update() override;
  void OnLeaveScene();

 protected:
  explicit SceneCamera(const Velkin::Common::Archetype* archetype);
  // None is logged.
  void Enter(host::Camera* camera);

  Ref<host::Camera> _camera, oriCamera;

 private:
  host::Camera& Wrapped() const;
  void Wrap(host::Camera* camera);

  int cullMask = -1;
  Velkin::Camera::ICameraControllerComponent* camController = nullptr;
  const Velkin::Common::Archetype* originalArchetype;
  Action<IVlkCamera*> onMainCameraReseted_;
};

// Takes the engine's main camera, at once and with each scene.
class VlkCamera : public SceneCamera {
 public:
  explicit VlkCamera(const Velkin::Common::Archetype* archetype) : SceneCamera(archetype) { OnEnterScene(); }
  void OnEnterScene();
  // For scenes without one: it draws nothing.
  static host::Camera* CreateDefCamera();
};

// Takes the first active camera below the root of its sub-scene, and leaves it as it was: it may serve again.
class SubSceneCamera : public SceneCamera {
 public:
  explicit SubSceneCamera(const Velkin::Common::Archetype* archetype) : SceneCamera(archetype) {}
  void OnEnterScene(host::GameObject* sceneRoot);
  void OnLeaveScene();

  bool UserSceneCamera = true;  // otherwise the engine's main one

 private:
  struct {
    unsigned mask;
    bool active;
    host::Vec3 position;
    host::Quat rotation;
  } own_{};
};

}  // namespace VelkinImpl::Camera
