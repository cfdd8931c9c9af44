#pragma once
#include "host/base/Math.h"

namespace SlgGame {

struct HBattleUtil {
  static constexpr int32_t RotateAngle = 65;
  static constexpr host::Vec3 RotateAxis{0, 1, 0};

  static host::Quat Turn(float degrees) { return glm::angleAxis(glm::radians(degrees), RotateAxis); }
  static host::Vec3 ToBattlePos(const host::Vec3& targetPos, const host::Vec3& center, float rotateAngle) {
    return center + Turn(rotateAngle) * (targetPos - center);
  }
};

}  // namespace SlgGame
