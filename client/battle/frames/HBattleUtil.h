/*
 * Turns a battle point around a centre: its offset from there is rotated about the up axis and
 * added back.
 */
#pragma once
#include "worldmap/objects/components/Conversions.h"

namespace SlgGame {

struct HBattleUtil {
  static constexpr int32_t RotateAngle = 65;
  static constexpr host::Vec3 RotateAxis{0, 1, 0};

  static host::Vec3 ToBattlePos(const host::Vec3& targetPos, const host::Vec3& center, float rotateAngle) {
    return center + AboutUp(rotateAngle) * (targetPos - center);
  }
};

}  // namespace SlgGame
