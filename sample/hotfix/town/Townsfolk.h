#pragma once
#include "army/home/HomeAIMod.h"

namespace SlgGame::Hotfix {

// People who walk to and fro in the town, and work a while at either end of their ways. They stand still while the game
// says that the player is outside (GameState::HomeState).
class Townsfolk : public host::Tracked {
 public:
  // Where the middle of their town lies, and how long its metre is.
  void Come(const host::Vec3& middle, float metre);
  void Leave();
  bool AreThere() const { return !folk_.empty(); }
  void Swap();  // their clothes

 private:
  void SetOff(HomeAIAgent& agent, std::vector<host::Vec3> way);

  std::vector<HomeAIMod::Agent> folk_;
};

}  // namespace SlgGame::Hotfix
