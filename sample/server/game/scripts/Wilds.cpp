// Mines and monsters within the player's reach, and to his south the monsters of a kind of their own.
#include "sample/server/game/Script.h"

namespace sample {
namespace {

constexpr int32_t WorldBoss = 1005, Summoned = 1007, Raider = 1008, CityBoss = 1010, Caravan = 1016, Invader = 1021;

// The offset counts from the player's home, and FreePlace settles the final spot, so the monster
// may stand elsewhere than asked. A positive age goes to In as a negative number, which puts the
// birth in the past; 0 makes it new. The returned id is what Send and Remove need later.
int64_t AddMonster(World& world, int32_t row, Place offset, int32_t level = 1, double age = 600) {
  return world.Add(Kind::Monster, world.FreePlace(world.Home() + offset, 2), [&](MapObject& object) {
    auto& monster = *object.mutable_monster();
    monster.set_monstertabid(row);
    monster.set_minlv(level);
    monster.set_maxlv(level);
    monster.set_status(MonsterStat_Stay);
    monster.set_birthtime(world.In(-age));
    monster.mutable_showhp()->set_alivenum(70);
    monster.mutable_showhp()->set_totalnum(100);
    // Only a Raider belongs to somebody: its owner is the player's own castle.
    if (row == Raider) monster.mutable_gve()->set_ownercastleid(PlayerId);
  });
}

// It comes out of the wilds, walks towards the player's castle for a while, and is gone.
void Roam(World& world, int32_t row, Place from) {
  const int64_t id = AddMonster(world, row, from);
  // The way starts from the place read back by id, as FreePlace may have moved the monster off the
  // wanted offset.
  world.Send(id, world.ground.Way(world.Find(id)->place, world.Home()), 0.8, {},
             [](MapObject& object) { object.mutable_monster()->set_status(MonsterStat_Walking); });
  // The id is copied because this runs long after Roam has returned.
  world.After(20, [&world, id] { world.Remove(id); });
}

void Appear(World& world, int32_t row, Place offset) {
  // The capture adds the monster at once, while After is being called; only the removal waits.
  world.After(30, [&world, id = AddMonster(world, row, offset, 1, 0)] { world.Remove(id); });
}

}  // namespace

AT_START(11) {
  for (auto [row, offset] : {std::pair{402, Place{-13, -7}}, {103, {9, -9}}, {203, {-15, -19}}, {302, {14, -22}}, {401, {-2, -24}}})
    world.Add(Kind::Mine, world.FreePlace(world.Home() + offset, 2), [row = row](MapObject& object) {
      object.mutable_mine()->set_mineresid(row);
      object.mutable_mine()->set_mineremaincnt(5'000);
    });
  // The level is both minimum and maximum, so this one is exactly 2.
  AddMonster(world, 1001, {-8, -3}, 2);
  AddMonster(world, 1002, {8, -18}, 3);
  AddMonster(world, WorldBoss, {-3, -30});
}

CUE("monster.boss") { Appear(world, CityBoss, {-10, -28}); }
CUE("monster.summon") { Appear(world, Summoned, {11, -30}); }
CUE("monster.raid") { Appear(world, Raider, {-9, -38}); }
CUE("monster.caravan") { Roam(world, Caravan, {-15, -38}); }
CUE("monster.invade") { Roam(world, Invader, {16, -38}); }

// These names must match the CUE names above.
STORY(120, {10, "monster.boss"}, {30, "monster.caravan"}, {50, "monster.summon"}, {70, "monster.invade"}, {85, "monster.raid"});

}  // namespace sample
