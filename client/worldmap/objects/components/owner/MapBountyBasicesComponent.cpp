/*
 * Copies a bounty from its message, either just the id and owner or, on top of those, the target,
 * type and row.
 */
#include "worldmap/objects/components/owner/MapBountyBasicesComponent.h"

#include "messages/game/map_objects.h"

namespace SlgGame {

void MapBountyBasicesComponent::LoadOwner(const Message::BountyHeadMapObject& head) {
  BountyId = head.BountyId();
  OwnerId = head.OwnerPlayerId();
  OwnerName = head.OwnerName();
}

void MapBountyBasicesComponent::LoadAll(const Message::BountyHeadMapObject& head) {
  // The owner's alliance, creation time and resource amounts are not read here and keep their
  // values.
  LoadOwner(head);
  BountyTargetId = head.BeTargetId();
  BountyType = head.BountyType();
  BountyTabId = head.BountyTabId();
}

void MapBountyBasicesComponent::Clear() {
  OwnerId = OwnerAlncId = CreateTime = BountyId = BountyTargetId = CurRes = TotalRes = 0;
  BountyType = BountyTabId = 0;
  OwnerName.clear();
}

}  // namespace SlgGame
