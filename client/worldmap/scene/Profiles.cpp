/*
 * Registers the four profile types and defines the shared reference that each one keeps, which is
 * empty until it is assigned.
 */
#include "worldmap/scene/Profiles.h"

namespace Velkin::BigSceneFx {

REGISTER(UIHeadLodProfiles);
Ref<UIHeadLodProfiles> UIHeadLodProfiles::Default;

REGISTER(UIParamProfiles);
Ref<UIParamProfiles> UIParamProfiles::Default;

REGISTER(LayerProfiles);
Ref<LayerProfiles> LayerProfiles::Instance;

REGISTER(UnderWaterProfiles);
Ref<UnderWaterProfiles> UnderWaterProfiles::Default;

}  // namespace Velkin::BigSceneFx
