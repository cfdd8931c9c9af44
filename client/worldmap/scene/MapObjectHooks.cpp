/*
 * Defines the hooks, which start out empty, and empties them all again in one call. From then on
 * Ask answers with a default value, such as 0 for MapLod.
 */
#include "worldmap/scene/MapObjectHooks.h"

namespace Velkin::BigSceneFx {

Action<> MapObjectHooks::InitLayers;
Func<int32_t> MapObjectHooks::MapLod, MapObjectHooks::LastCompleteSerialNumInLod2;
Func<std::optional<Vec3>> MapObjectHooks::MyCastlePosition;
Func<std::string> MapObjectHooks::MapConfID;
Func<MapObjectHooks::ContentLoaded> MapObjectHooks::OnSceneContentResLoad;

void MapObjectHooks::Clear() {
  InitLayers = nullptr;
  MapLod = LastCompleteSerialNumInLod2 = nullptr;
  MyCastlePosition = nullptr;
  MapConfID = nullptr;
  OnSceneContentResLoad = nullptr;
}

}  // namespace Velkin::BigSceneFx
