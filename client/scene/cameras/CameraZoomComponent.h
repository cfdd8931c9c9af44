#pragma once
#include "host/base/AnimationCurve.h"
#include "scene/cameras/IVlkCamera.h"

namespace Velkin::Camera {

// Moves the camera along its view, and holds it there until it is restored.
class CameraZoomComponent : public ICameraOffsetModifier {
  DESCRIBE(CameraZoomComponent, ICameraOffsetModifier)

 public:
  // Gives the zoom's number.
  int StartZoom(const host::AnimationCurve& shape, float zoomTarget, float time);
  // Only if nothing was started since the zoom of that number; with 0 always.
  void RestoreZoom(const host::AnimationCurve& shape, float time, int number, float delay);

  void Start() override;
  void Update() override;
  void UpdateCameraOffset(Vec3& offset) override;

 private:
  host::AnimationCurve curve;
  float curZoomTarget = 0, curZoom = 0, startZoomTarget = 0, zoomTime = 0, curTime = 0, pendingTime = 0;
  bool zooming = false;
  int version = 0;
};

struct CameraZoomComponentExtensions {
  static int StartZoom(IVlkCamera* camera, const host::AnimationCurve& curve, float zoomTarget, float time);
  static void RestoreZoom(IVlkCamera* camera, const host::AnimationCurve& curve, float time, int version, float delay);
};

// Glides the camera, and the point that it looks at, aside.
class CameraLookAtOffsetComponent : public ICameraOffsetModifier {
  DESCRIBE(CameraLookAtOffsetComponent, ICameraOffsetModifier)

 public:
  // In about so many seconds. With `exit` the offset is dropped when it has arrived.
  void MoveTo(const Vec3& offset, float seconds, bool exit = false);

  void Start() override;
  void Update() override;
  void UpdateCameraOffset(Vec3& offset) override { offset += currentPosition; }

 private:
  float smoothTime = 0;
  Vec3 targetPosition{0}, currentPosition{0}, currentVelocity{0};
  bool isDirty = false, exitMode = false;
};

}  // namespace Velkin::Camera
