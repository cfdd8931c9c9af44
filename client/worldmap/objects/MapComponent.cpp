/*
 * Passes each question about the view on to MapModMain at the time of the call, so components hold
 * no copies that could grow old. BigScene is null while no map is loaded.
 */
#include "worldmap/objects/MapComponent.h"

#include "worldmap/objects/MapModMain.h"

namespace SlgGame {

int MapComponent::MapLod() const { return MapModMain::Inst().MapLod; }
host::Vec3 MapComponent::ViewPos() const { return MapModMain::Inst().ViewPos; }
float MapComponent::ViewDist() const { return MapModMain::Inst().ViewDist; }
Velkin::BigSceneFx::Scene* MapComponent::BigScene() const { return MapModMain::Inst().BigScene; }

}  // namespace SlgGame
