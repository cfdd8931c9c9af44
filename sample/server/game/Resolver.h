#pragma once
// Fights a battle out at once: each block walks up its lane until a foe is in reach, and strikes. The same seed gives the same
// rounds, which serve both the live battle and its replay.
#include "game/hero_battle.pb.h"
#include "sample/server/game/Thing.h"

namespace sample {

struct Party {
  int64_t player = 0, object = 0, alliance = 0;  // the march, or the castle
  std::string name;
};

struct Battle {
  int64_t id = 0;
  Place centre;
  int direction = 90;  // in which the attackers face: degrees from north to east
  Party attacker, defender;
  unsigned seed = 1;
};

HBattleReport Resolve(const Battle& battle);

}  // namespace sample
