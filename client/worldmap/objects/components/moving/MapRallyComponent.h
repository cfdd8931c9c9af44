#pragma once
#include <vector>

#include "host/base/Math.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

// The rally that a hero march leads or joins.
class MapRallyComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  bool FirstClick = false;
  int64_t RallyCastleObjId = 0;  // where it gathers
  int64_t RallyAimTargetID = 0;
  host::Vec3 RallyAimTargetPos{0};
  std::vector<int64_t> RallyMemberIDs;

  bool IsMyInitateRally() const;
  void Clear() override {
    FirstClick = false;
    RallyCastleObjId = RallyAimTargetID = 0;
    RallyAimTargetPos = host::Vec3(0);
    RallyMemberIDs.clear();
  }
};

}  // namespace SlgGame
