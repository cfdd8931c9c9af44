#pragma once
#include "host/base/Math.h"

namespace host {

class Camera;

// A component that has a say in where pointers hit the graphics of its object, and of those below it.
class IRaycastFilter {
 public:
  // In screen pixels; an overlay canvas has no camera.
  virtual bool IsRaycastLocationValid(const Vec2& screenPoint, const Camera* camera) const = 0;

 protected:
  ~IRaycastFilter() = default;
};

}  // namespace host
