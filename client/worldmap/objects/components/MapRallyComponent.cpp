/*
 * Tells whether the rally belongs to the player's own castle; while MyCastle is null the answer is
 * false.
 */
#include "worldmap/objects/components/MapRallyComponent.h"

#include "worldmap/objects/PlayerBaseDataMain.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"

namespace SlgGame {

bool MapRallyComponent::IsMyInitateRally() const {
  auto* castle = PlayerBaseDataMain::Inst().MyCastle;
  return castle && castle->id == RallyCastleObjId;
}

}  // namespace SlgGame
