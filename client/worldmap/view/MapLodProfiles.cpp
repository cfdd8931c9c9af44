/*
 * Registers the asset type and defines its shared default, unassigned here.
 */
#include "worldmap/view/MapLodProfiles.h"

namespace Velkin::BigSceneFx {

REGISTER(MapLodProfiles);
Ref<MapLodProfiles> MapLodProfiles::Default;

}  // namespace Velkin::BigSceneFx
