#pragma once
// What the stops `battle` and `replay` share: the field before Morgana's gate.
#include "battle/frames/ArmyGroup.h"
#include "sample/tour/frame/OnTheMap.h"

namespace sample {

class AtTheBattle {
 public:
  static constexpr char kPage[] = "UI-Battle.prefab";

  explicit AtTheBattle(Tour& tour);  // enters the map, and looks at the field
  OnTheMap map;
  host::Vec3 field{0};

  void LookFrom(float distance);
  // Sends the player's march, and answers the battle's id once its armies stand.
  int64_t Begin();
  static SlgGame::ArmyGroup* Group(int64_t battleId);
  // Whether every army shows as many soldiers as its last frame leaves it.
  static bool SoldiersAgree(const SlgGame::ArmyGroup& battle);
  static bool LeftNothing(int64_t battleId);  // no object and no entity of its armies

 private:
  Tour& tour_;
};

}  // namespace sample
