#pragma once
#include "worldmap/objects/kinds/moving/MapTeam.h"

namespace SlgGame {

// What armies on the map and armies in a battle have in common.
class ArmyTeam : public MapTeam {
 public:
  bool LastLogicVisible = false;  // as its content was last told
  // It fights or is attacked, or its enemy fights.
  bool IsInClientCulFightState() const override;
  void Clear() override {
    MapTeam::Clear();
    LastLogicVisible = false;
  }

 protected:
  void AnnounceOwn(uint64_t mask);
  // Lines for the debug display.
  std::string DescribeFight() const;
  std::string DescribeSoldiers() const;
};

}  // namespace SlgGame
