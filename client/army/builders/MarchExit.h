#pragma once
// Whether a march's soldiers file out of a gate, or stand in formation from the start.
#include "army/data/ArmyEnums.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"

namespace SlgGame {

inline bool IsEscort(const MapCommonMarch& march) { return march.HMarchType() == Message::HMarchType::HM_ESCORT; }

inline ::ECS::Zarn::EArmyInOutBuildingState ExitThrough(bool gate) {
  using enum ::ECS::Zarn::EArmyInOutBuildingState;
  return gate ? OutBuilding : Normal;
}

}  // namespace SlgGame
