#pragma once
#include "scene/cameras/IVlkCamera.h"
#include "scene/entities/IEntity.h"

namespace Velkin::Camera::BasicFollow {

// Keeps the camera at a distance from an entity, looking at it. Without one it leaves the camera alone.
class BasicCameraFollowTarget : public VlkCameraControllerComponent {
  DESCRIBE(BasicCameraFollowTarget, VlkCameraControllerComponent)

 public:
  // Each of these glides there in about so many seconds; with 0 it is there with the next update.
  void Follow(Scenes::IEntity* entity, float seconds = 0);
  // Distance on the ground, height, and the angle about the vertical in radians.
  void RotationParam(const Vec3& param, float seconds = 0) {
    tarRotationParam = param;
    Glide(seconds);
  }
  void ZoomOffset(float factor, float seconds = 0) {
    tarZoomOffset = factor;
    Glide(seconds);
  }

  Vec3 tarOffset{0};  // from the entity to the point that is looked at

  void Start() override { Enable(true); }
  void Update() override;
  void UpdateCameraTransform() override;
  void OnLeave() override { isDirty = false; }

 private:
  void Glide(float seconds);

  Scenes::EntityPtr target;
  Vec3 rotationParam{5, 5, 0}, tarRotationParam{5, 5, 0}, curPos{0}, tarPos{0};
  float zoomOffset = 1, tarZoomOffset = 1, smoothTime = 0.1f;
  bool isDirty = false;
  Vec3 smoothPosVel{0}, smoothParamVel{0};
  float smoothZoomVel = 0;
};

}  // namespace Velkin::Camera::BasicFollow
