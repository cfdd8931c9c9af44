/*
 * Compares the castle where the rally gathers with the player's own; without a castle the answer
 * is no.
 */
#include "worldmap/objects/components/moving/MapRallyComponent.h"

#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {

bool MapRallyComponent::IsMyInitateRally() const {
  auto* castle = PlayerBaseDataMain::Inst().MyCastle;
  return castle && castle->id == RallyCastleObjId;
}

}  // namespace SlgGame
