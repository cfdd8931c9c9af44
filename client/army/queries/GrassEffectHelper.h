#pragma once
#include "ecs/Ecs.h"

namespace Velkin::BigSceneFx {
class BigSceneFx;
}

namespace ECS::Zarn {

struct CArmy;

// Burns or flattens the grass under an army.
class GrassEffectHelper {
 public:
  static constexpr int32_t GRASS_EFFECT_FIRE = 1, GRASS_EFFECT_BLOW = 2;

  // Nothing for kind 0, or without a map.
  static void PlayEffect(Entity army, int32_t BuffSceneEffect);
  static void PlayEffect(float searchRange, const Vec3& position, float BuffSceneEffect);
  // Only tells how far it reaches.
  static float CreateBreakingArea(Velkin::BigSceneFx::BigSceneFx* fx, const CArmy& a, const Vec3& position, float BuffSceneEffect);
};

}  // namespace ECS::Zarn
