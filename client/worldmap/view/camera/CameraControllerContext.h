#pragma once
#include <cmath>
#include <cstdint>

#include "worldmap/view/ViewMath.h"

namespace Velkin::BigSceneFx {

// The view of this frame, as the controllers leave it. Setters ignore what is not a number.
class CameraControllerContext {
 public:
  enum class Mode : int32_t {
    ViewPosMode,  // the camera stands back from the view position by the view distance
    DirectMode,   // a controller places it
  };
  // Whoever places it by hand begins where it is.
  void ValueMode(Mode mode) {
    _cameraPos = CameraPos();
    _mode = mode;
  }

  const Quat& Rotation() const { return _rotation; }
  void Rotation(const Quat& rotation) {
    if (host::Same(rotation, _rotation) || std::isnan(glm::dot(rotation, rotation))) return;
    _rotation = rotation;
    _forward = host::ForwardOf(rotation);
  }
  const Quat& FinalCameraRotation() const { return _rotation; }
  // Zero until the rotation was first changed.
  const Vec3& Forward() const { return _forward; }

  // The point on the ground that the camera looks at.
  const Vec3& ViewPos() const { return _viewPos; }
  void ViewPos(const Vec3& pos) { Move(_viewPos, pos); }
  float ViewDist() const { return _viewDist; }
  void ViewDist(float dist) {
    if (!std::isnan(dist)) _viewDist = dist;
  }

  Vec3 CameraPos() const { return _mode == Mode::DirectMode ? _cameraPos : _viewPos - _forward * _viewDist; }
  void CameraPos(const Vec3& pos) { Keep(_cameraPos, pos); }  // in the direct mode
  const Vec3& CameraPos_SceneHeightOffset() const { return _sceneHeightOffset; }
  void CameraPos_SceneHeightOffset(const Vec3& offset) { Keep(_sceneHeightOffset, offset); }
  Vec3 FinalCameraPos() const { return CameraPos() + _sceneHeightOffset; }

  // What fingers add in this frame.
  const Vec3& TouchViewPosOffset() const { return _touchViewPosOffset; }
  void TouchViewPosOffset(const Vec3& offset) { Move(_touchViewPosOffset, offset); }
  float TouchZoomOffset() const { return _touchZoomOffset; }
  void TouchZoomOffset(float offset) { _touchZoomOffset = offset; }
  // Where a zoom that tracks something wants the view; zero for nowhere.
  const Vec3& UpdateViewPosWhenZoomFollow() const { return _updateViewPosWhenZoomFollow; }
  void UpdateViewPosWhenZoomFollow(const Vec3& pos) { Keep(_updateViewPosWhenZoomFollow, pos); }

  bool IsTouching = false, IsDragging = false, IsMoving = false, IsZooming = false, IsTouchInerital = false;
  bool ForceNoSmooth = true, IsFollowing = false, EnableChangeFlat = true, IsDragEnd = false;
  float TargetZoomViewDist = 0;
  Vec3 TargetMovingViewPos{0}, ReleaseSpeed{0};

  void BeforeUpdate() { IsFollowing = IsTouching = IsDragging = IsMoving = IsZooming = IsTouchInerital = false; }
  void AfterUpdate() { ForceNoSmooth = false; }
  static bool IsNan(const Vec3& v) { return host::IsNan(v); }

 private:
  static void Keep(Vec3& field, const Vec3& value) {
    if (!IsNan(value)) field = value;
  }
  static void Move(Vec3& field, const Vec3& value) {
    if (!host::Same(value, field)) Keep(field, value);
  }

  Mode _mode = Mode::ViewPosMode;
  Quat _rotation = host::kNoRotation;
  Vec3 _forward{0}, _viewPos{0}, _touchViewPosOffset{0}, _updateViewPosWhenZoomFollow{0}, _sceneHeightOffset{0}, _cameraPos{0};
  float _touchZoomOffset = 0, _viewDist = 0;
};

}  // namespace Velkin::BigSceneFx
