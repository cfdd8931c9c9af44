#pragma once
#include <memory>

#include "host/assets/TextAsset.h"
#include "worldmap/scene/data/SceneData.h"

namespace Velkin::BigSceneFx {

class IHeightQuery;
class Scene;

// What a map is made from.
struct SceneInitParam {
  Ref<TiledSceneDataV3> sceneData;
  std::shared_ptr<IHeightQuery> heightQuery;
  Scene* scene = nullptr;                   // set by the scene itself
  Ref<host::TextAsset> movecityDetourData;  // may be none
};

}  // namespace Velkin::BigSceneFx
