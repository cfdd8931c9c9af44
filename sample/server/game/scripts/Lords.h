#pragma once
// The lords of the sample's map and their alliances.
#include "sample/server/game/World.h"

namespace sample {

constexpr int64_t FriendsId = 1;  // the alliance that the player can join; 2 to 5 are the others

void Describe(int64_t alliance, AllianceSimpleMsg* to);
void Enlist(MapObjectCastle* castle, int64_t alliance);  // 0 is none
// The castle of the alliance that is nearest to the player's, his own aside.
const Thing& Neighbour(const World& world, int64_t alliance);

}  // namespace sample
