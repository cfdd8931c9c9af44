#pragma once
#include <string>

#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

namespace Message {
class BountyHeadMapObject;
}

// What a BountyType says.
enum class EBountyType : int32_t {
  eBT_ORDINARY = 1,
  eBT_EPIC = 2,
  eBT_SPECIAL = 3,
  eBT_TREASURE = 4,
  eBT_ALLIANCE_HELP = 5,
  eBT_Inde = 10,
  eBT_URGENT = 11,
  eBT_ELITE = 12,
};

// The bounty on a monster, a mine or a castle. No change of it is reported.
class MapBountyBasicesComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int64_t OwnerId = 0, OwnerAlncId = 0, CreateTime = 0, BountyId = 0, BountyTargetId = 0, CurRes = 0, TotalRes = 0;
  int32_t BountyType = 0, BountyTabId = 0;
  std::string OwnerName;

  // Its id and whose it is; LoadAll also its target, type and row.
  void LoadOwner(const Message::BountyHeadMapObject& head);
  void LoadAll(const Message::BountyHeadMapObject& head);
  void Clear() override;
};

}  // namespace SlgGame
