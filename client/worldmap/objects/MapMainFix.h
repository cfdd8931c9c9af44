#pragma once
#include <cstdint>

#include "host/base/Action.h"

namespace Velkin::BigSceneFx {
class SceneAssetContent;
}

namespace SlgGame {

// What the hot-update half does on the world map.
struct MapMainFix {
  // A tile's water has loaded: its content, and 100 x + z of the tile. Each tile keeps what is here when it is first seen.
  static Action<Velkin::BigSceneFx::SceneAssetContent*, int32_t> OnSceneContentResLoad;
};

}  // namespace SlgGame
