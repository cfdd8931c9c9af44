#pragma once
#include <cstdint>
#include <string>

#include "host/base/Action.h"

namespace SlgGame {
class GameObjectRes;
}
namespace host {
class Material;
}

namespace SlgGame::Facade {

struct World {
  static Action<int64_t> OnMapObjDataBatchAllRecved;  // the number of the request that is answered
  // What the map shows from far above.
  static Action<int32_t> OnLOD3MapToggleChanged, SetLOD3MapToggleType;
  static Func<int32_t> GetLOD3MapToggleType;
};

struct BigScene {
  static Func<GameObjectRes*> BigSceneOuterResObj;  // the land beyond the map's edge
  static Func<host::Material*> GetBigSceneWaterMaterial;
};

struct CrossServer {
  static Action<int32_t, const std::string&, int32_t> OnCrossServerOrSceneStateChg;  // server, map, activity
};

}  // namespace SlgGame::Facade
