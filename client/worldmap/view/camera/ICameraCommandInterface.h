#pragma once
#include <memory>

#include "host/base/Action.h"
#include "host/base/Math.h"
#include "worldmap/view/camera/Interpolation.h"

namespace host {
class GameObject;
}

namespace Velkin::BigSceneFx {

// A point that moves, for a flight or a zoom to keep up with.
class IPosition {
 public:
  virtual ~IPosition() = default;
  // False where it has no position just now.
  virtual bool GetUpdatePosition(host::Vec3& position) = 0;
};

// The motions that commands ask for. Each start answers whether it was accepted, and calls back when the motion ends.
class ICameraCommandInterface {
 public:
  using Method = Interpolation::Method;
  virtual ~ICameraCommandInterface() = default;

  virtual bool StartMoveView(host::Vec3 targetViewPos, float movingTime, Func<void> callback, bool useViewPosYAsFlat, Method method,
                             std::shared_ptr<IPosition> positionInterface) = 0;
  // With a `flatPlane` of 0 or more, the distance is meant for ground of that height.
  virtual bool StartZooming(float targetDist, float movingTime, Func<void> completeCallback, float flatPlane, Method method,
                            std::shared_ptr<IPosition> positionInterface) = 0;
  virtual bool StartNormalRotate(host::Vec3 targetRotationEuler, float rotateTime, Func<void> complete, Method method) = 0;
  virtual bool StartRotateAround(float targetDegress, float duration, Func<void> complete, Method method, bool loop) = 0;
  virtual bool StartFollowing(host::GameObject* target, Func<void> followIngEndCallback, Method method, float smoothDuration,
                              bool isMarch) = 0;
  virtual void EndRotateAround(bool callback) = 0;
};

}  // namespace Velkin::BigSceneFx
