#pragma once
// A camera rig: virtual cameras say where a camera could be, and the brain on a real one takes it to the best of them.
//
//   { "components": { "VirtualCamera": { "followOffset": [0, 6, -9], "orbitSpeed": 20 } } }
#include "host/objects/Component.h"

namespace host {

class CapsuleCollider;

class VirtualCamera : public Component {
  DESCRIBE(VirtualCamera, Component)

 public:
  // Without a target it stays where its object is put, or turned.
  Transform* Follow() const;
  void Follow(Transform* target);
  Transform* LookAt() const;
  void LookAt(Transform* target);

  Vec3 followOffset{0, 0, -10};                      // in the world
  float orbitSpeed = 0;                              // degrees a second by which the offset turns about the vertical
  int priority = 10;                                 // the highest has the camera; of equals, the one that was switched on last
  float fieldOfView = 0, nearClip = 0, farClip = 0;  // 0 leaves the camera's own
  // The field of view is then that of a sensor of this shape, whose width fills the picture.
  bool physical = false;
  Vec2 sensorSize{36, 24};

  // The one that brains follow; none where none is on.
  static VirtualCamera* Active();
  // Moves its object to where the targets want it. Brains do that.
  void Aim();
  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<Transform> follow_, lookAt_;
  double enabledAt_ = 0;
};

// Keeps the virtual camera of its object inside an upright capsule.
class RigConfiner : public Component {
  DESCRIBE(RigConfiner, Component)

 public:
  void BoundingVolume(CapsuleCollider* volume);
  Vec3 Confine(const Vec3& position) const;
  void Fields(FieldList& f) override;

 private:
  Ref<CapsuleCollider> volume_;
};

// Gives the camera of its object the pose and lens of the active virtual camera, late in each frame.
class RigBrain : public Component {
  DESCRIBE(RigBrain, Component)

 public:
  VirtualCamera* ActiveVirtualCamera() const { return VirtualCamera::Active(); }
  void Follow();  // at once, for what goes by the camera before its own turn

 protected:
  unsigned Passes() const override { return kLateUpdate; }
  void LateUpdate() override { Follow(); }
};

}  // namespace host
