// Who lives on the land: castles, mines and monsters on all its sites, the player's castle first.
#include "sample/server/game/Script.h"

namespace sample {
namespace {

// At the start each site of the ground gets one castle, mine or monster, drawn by lot from the
// world's random numbers. The site at the player's home always gets a castle. What a castle is
// like follows from its id alone, while mines and monsters draw a lot of their own.
constexpr const char* Names[] = {"Aldric", "Brenna", "Cedric", "Dagny", "Edmund", "Freya",
                                 "Gareth", "Hilda",  "Ivar",   "Jorun", "Leofric"};

// Farms, sawmills, quarries and a few crystal veins; the two rows after each are its higher levels.
constexpr int32_t Resources[] = {101, 101, 201, 201, 301, 301, 401};

void AddCastle(World& world, Place place) {
  int64_t id = world.NextId(Kind::Castle);
  auto fill = [&](MapObject& object) {
    auto& castle = *object.mutable_castle();
    castle.set_playerid(id);
    castle.set_playerserverid(ServerId);
    // Id 100 gives "Brenna3": 100 % 11 is 1, and 100 % 97 is 3.
    castle.set_playername(id == PlayerId ? "Rowan" : Names[id % std::ssize(Names)] + std::to_string(id % 97));
    castle.set_race(id == PlayerId ? 1 : 1 + int32_t(id % 3));
    castle.set_lv(id == PlayerId ? 12 : 1 + int32_t(id % 25));
  };
  world.Add(Kind::Castle, place, fill, id);
}

void AddMine(World& world, Place place) {
  const size_t lot = world.random();
  world.Add(Kind::Mine, place, [&](MapObject& object) {
    // The remainder by 7 picks the row and the quotient its level, so neither fixes the other: lot
    // 15 gives 101 + 2 = 103.
    object.mutable_mine()->set_mineresid(Resources[lot % std::size(Resources)] + int32_t(lot / 7 % 3));
    object.mutable_mine()->set_mineremaincnt(5'000);
  });
}

void AddMonster(World& world, Place place) {
  world.Add(Kind::Monster, place, [&](MapObject& object) {
    auto& monster = *object.mutable_monster();
    const auto lot = int32_t(world.random() % 9);
    // One lot holds both choices: 7 gives monster 1002 at level 3.
    monster.set_monstertabid(1001 + lot % 3);
    monster.mutable_showhp()->set_alivenum(100);
    monster.mutable_showhp()->set_totalnum(100);
    monster.set_minlv(1 + lot / 3);
    monster.set_maxlv(1 + lot / 3);
    monster.set_status(MonsterStat_Stay);
    monster.set_birthtime(world.In(-600));
    monster.set_direction(int32_t(world.random() % 360));
  });
}

}  // namespace

AT_START(1) {
  for (const Ground::Site& site : world.ground.Sites()) {
    // Of ten lots three are castles, five mines and two monsters; 0 forces the castle at home.
    unsigned lot = site.place == world.Home() ? 0 : world.random() % 10;
    (lot < 3 ? AddCastle : lot < 8 ? AddMine : AddMonster)(world, site.place);
  }
}

}  // namespace sample
