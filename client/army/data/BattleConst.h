#pragma once
#include <cstdint>

namespace ECS::Zarn {

// FightShared::LoadFightConstConfig writes over some of these.
struct BattleConst {
  static constexpr float MIN_EQUALS_DISTANCE = 0.01f;
  static float FakeShadowAlpha, FakeShadowHeight;
  static float MaxOutBuildingDistance, MaxOutBuildingTime;
  static float TroopsWorldShowRandom;
  static int32_t OverlapMaxNum;  // so many armies one ray picks at most
  static float RetreatSucDist;   // so far an army must get for its retreat to count
};

struct BattleLayer {
  static constexpr int32_t Unit = 14, Effect = 20;
};

}  // namespace ECS::Zarn
