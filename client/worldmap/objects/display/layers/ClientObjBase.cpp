/*
 * Snaps x and z to the tile grid by the parity of ModelWidth and ModelHeight; y stays as it is.
 */
#include "worldmap/objects/display/layers/ClientObjBase.h"

#include "worldmap/objects/components/MapObjModelInfoComponent.h"

namespace SlgGame {

void ClientObjBase::CorrectPosition(host::Vec3& pos, const MapObjModelInfoComponent* modelInfoComponent) {
  auto snap = [](float at, int32_t size) {
    float tile = std::trunc(at);
    // 7.3 becomes 7.5 for size 3; for size 2, 7.6 becomes 8 and 7.5 becomes 7.
    return tile + (size % 2 != 0 ? 0.5f : at - tile > 0.5f ? 1.0f : 0.0f);
  };
  pos.x = snap(pos.x, modelInfoComponent->ModelWidth);
  pos.z = snap(pos.z, modelInfoComponent->ModelHeight);
}

}  // namespace SlgGame
