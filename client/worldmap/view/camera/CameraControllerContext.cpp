/*
 * Holds the view as position, distance and rotation, and works out the camera position only when
 * someone asks. A setter that really changes something marks the cached position as stale.
 */
#include "worldmap/view/camera/CameraControllerContext.h"

namespace Velkin::BigSceneFx {

void CameraControllerContext::ValueMode(Mode mode) {
  // What a controller wrote by hand must not outlast its mode.
  if (_mode == Mode::DirectMode && mode == Mode::ViewPosMode) _cameraPosCacheDirty = true;
  _mode = mode;
}

void CameraControllerContext::Rotation(const Quat& rotation) {
  // One component that isn't a number is enough to make the product with itself NaN, so a single
  // test covers all four.
  if (host::Same(rotation, _rotation) || std::isnan(glm::dot(rotation, rotation))) return;
  _rotation = rotation;
  _forward = host::ForwardOf(rotation);
  _cameraPosCacheDirty = true;
}

void CameraControllerContext::ViewDist(float dist) {
  if (std::isnan(dist) || dist == _viewDist) return;
  _viewDist = dist;
  _cameraPosCacheDirty = true;
}

void CameraControllerContext::Move(Vec3& field, const Vec3& value) {
  if (IsNan(value) || host::Same(value, field)) return;
  field = value;
  _cameraPosCacheDirty = true;
}

const Vec3& CameraControllerContext::CameraPos() const {
  if (_mode == Mode::ViewPosMode && _cameraPosCacheDirty) {
    _cameraPosCacheDirty = false;
    _cameraPosCache = _viewPos - _forward * _viewDist;
  }
  return _cameraPosCache;
}

}  // namespace Velkin::BigSceneFx
