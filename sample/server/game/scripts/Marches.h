#pragma once
// Marches: those that the player commands, and those that scripts set off.
#include "sample/server/game/Resolver.h"
#include "sample/server/game/World.h"

namespace sample {

struct Order {
  int64_t from = PlayerId, to = 0;  // the castle, and the target
  HMarchType type = HM_BATTLE;
  double speed = 1.6;                          // units a second
  std::vector<Place> way;                      // none takes the shortest, and stops before the target
  std::function<void(MapObjectHMarch&)> fill;  // troops and the like; a fighting march without any gets the usual
  std::function<void(int64_t march)> arrived;  // none does what a march of its type does
  bool line = false;                           // those who don't see it see its line
};

int64_t March(World& world, const Order& order);  // 0 where there is no way
// Back by the way that it came; it ends at its castle.
void GoHome(World& world, int64_t march);
void Disband(World& world, int64_t rally);  // each member goes home on his own
void Hurry(World& world, int64_t march);    // twice as fast from now on

void Gather(World& world, int64_t march);
void StageFight(World& world, int64_t march);  // against a monster: the client makes the fight up
void FightOut(World& world, int64_t march);    // before a castle: round by round, in Battles.cpp
double Wage(World& world, Battle battle);      // under a new id, from now on; gives the seconds until its last round
// A little less than the client's fight takes: its end sets the march off on whatever way it knows by then.
double StagedSeconds(const MapObjectHMarch& march);

}  // namespace sample
