/*
 * Defines the one static action that the header declares, shared by the whole program.
 */
#include "worldmap/objects/MapMainFix.h"

namespace SlgGame {

Action<Velkin::BigSceneFx::SceneAssetContent*, int32_t> MapMainFix::OnSceneContentResLoad;

}  // namespace SlgGame
