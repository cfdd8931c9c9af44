#pragma once
#include "host/base/Math.h"

namespace SlgGame {

// What a city throws out.
class IFlyingDrop {
 public:
  virtual void PlayFlyEffect(const host::Vec3& from) = 0;

 protected:
  ~IFlyingDrop() = default;
};

}  // namespace SlgGame
