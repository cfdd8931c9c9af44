#pragma once
// The numbers that rise over an army in a round.
#include "protocol/worldmap/MessageBase.h"

namespace SlgGame {

class ArmyGroup;
class MapBattleArmy;
namespace Message {
class HDamages;
}

struct RoundNumbers {
  static void ShowReinforcements(MapBattleArmy& army);
  // One for each blow, in rows of three; or, to save a weak device from others' battles, their sum.
  static void ShowDamages(const ArmyGroup& group, MapBattleArmy& army, Message::List<Message::HDamages*> damages, int32_t round);
};

}  // namespace SlgGame
