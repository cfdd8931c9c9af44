#pragma once
#include <cstdint>

namespace SlgGame {

struct ZarnGameConfigExtend {
  // The load that one unit of a resource takes, by the id of its mine or alliance building. 1 for what has no weight of
  // its own.
  static float GetResWeightConst(int32_t mineResId, int64_t targetObjId);
};

}  // namespace SlgGame
