#pragma once
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

// What a march has spent stamina on, and how many monsters it has killed.
class MapObjCostPhyComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int64_t CostPhyObjId = 0;
  int32_t CostPhyCnt = 0, MonsterKillCnt = 0;

  void Clear() override {
    CostPhyObjId = 0;
    CostPhyCnt = MonsterKillCnt = 0;
  }
};

}  // namespace SlgGame
