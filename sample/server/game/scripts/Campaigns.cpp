// What marches do to the east of the player's castle: hunts, a raid, a rally, an escort, and one that only its line tells of.
#include "sample/server/game/Script.h"
#include "sample/server/game/scripts/Lords.h"
#include "sample/server/game/scripts/Marches.h"

namespace sample {
namespace {

constexpr int32_t Wolves = 1001, Bandits = 1002, Ogre = 1003, Keeper = 1009, Quarry = 302;
constexpr int64_t Strangers = 2;

// Whatever stands there gives way.
int64_t Settle(World& world, Kind kind, Place offset, const World::Edit& fill) {
  // Removes at most the nearest mine and the nearest monster, and only within 4 units, so a cue
  // that comes round again replaces its old target instead of piling up new ones.
  const Place place = world.Home() + offset;
  for (Kind other : {Kind::Mine, Kind::Monster})
    if (const Thing* old = world.Nearest(other, place); old && Distance(old->place, place) < 4) world.Remove(old->id);
  return world.Add(kind, place, fill);
}

int64_t Prey(World& world, int32_t row, int32_t level, Place offset) {
  // The references are good enough here, because Add runs the edit before it returns.
  return Settle(world, Kind::Monster, offset, [&](MapObject& object) {
    auto& monster = *object.mutable_monster();
    monster.set_monstertabid(row);
    monster.set_minlv(level);
    monster.set_maxlv(level);
    monster.set_status(MonsterStat_Stay);
    monster.set_birthtime(world.In(-600));
    monster.mutable_showhp()->set_alivenum(100);
    monster.mutable_showhp()->set_totalnum(100);
  });
}

// From the player's castle.
std::vector<Place> Way(const World& world, std::vector<Place> offsets) {
  for (Place& point : offsets) point = world.Home() + point;
  return offsets;
}

// Adds two mechas and a giant, each with its own pieces: "steel" carries hammer, steel_body,
// steel_legs and shield. It appends, so call it once for a march.
void Arm(MapObjectHMarch& march) {
  for (auto [id, weapon, other] : {std::tuple{"steel", "hammer", "shield"}, {"brass", "blade", "gun"}}) {
    HMarchMecha& mecha = *march.add_mecha();
    mecha.set_mechaid(id);
    for (std::string piece : {std::string(weapon), id + std::string("_body"), id + std::string("_legs"), std::string(other)})
      mecha.add_equipid(piece);
  }
  march.add_giants()->set_giantid("cannon");
}

// Values are copied in, so the edit can be kept for later. Without a second argument it also sets
// `unfoldbattle` back to 0.
World::Edit Becomes(HMarchState state, int32_t unfold = 0) {
  return [=](MapObject& object) {
    object.mutable_hmarch()->set_marchstate(state);
    object.mutable_hmarch()->set_unfoldbattle(unfold);
  };
}

// Friends join at the player's castle, all march as one, and each goes home on his own.
struct Rally {
  // The rally in the cue is gone by the time the later steps run, so each step carries a copy.
  // `id` must therefore be set before Gather, and all members gathered before the copy for Leave
  // is made.
  World& world;
  std::vector<Place> way;
  int64_t target = 0, id = 0;
  std::vector<int64_t> members;

  // Walks straight from `from` to the first point of the way and waits there. The first to join
  // gets soldier 101, the others 201.
  void Gather(int64_t lord, Place from) {
    auto fill = [&](MapObjectHMarch& march) {
      if (lord == PlayerId) Arm(march);
      march.set_marchstate(HS_RALLY_GOING);
      march.mutable_joinrally()->set_rallytargetobjid(target);
      march.mutable_joinrally()->set_targetcastleobjid(PlayerId);
      march.add_solider()->set_soldierid(members.empty() ? 101 : 201);
    };
    members.push_back(March(world, {.from = lord,
                                    .to = id,
                                    .type = HM_JOIN_RALLY,
                                    .speed = 2.4,
                                    .way = {from, way[0]},
                                    .fill = fill,
                                    .arrived = [&world = world](int64_t member) { world.Change(member, Becomes(HS_WAITING)); }}));
  }
  void Leave() const {
    // The arrival comes later and holds a copy of the rally; the edit runs inside Send and can use
    // references.
    world.Send(
        id, way, 2, [rally = *this] { rally.Fight(); },
        [&](MapObject& object) {
          Becomes(HS_MOVING)(object);
          object.mutable_hmarch()->mutable_rallyinfo()->mutable_mems()->Add(members.begin(), members.end());
        });
  }
  // The fight's length is asked of the march as it stands now, and End follows when that time is
  // over.
  void Fight() const {
    world.Change(id, Becomes(HS_BATTLE_WORKING));
    world.After(StagedSeconds(world.Find(id)->record.hmarch()), [rally = *this] { rally.End(); });
  }
  void End() const {
    Disband(world, id);
    world.Remove(target, eSMORT_PVEDie);
    // The player's own march goes at once: not before the client's fight has ended.
    world.After(0.5, [&world = world, id = id] { world.Remove(id, eSMORT_RallyBatEnd); });
  }
};

// Sets the total rather than adding to it, and does nothing once the escort is gone.
void Plunder(World& world, int64_t escort, int32_t times) {
  world.Change(escort, [times](MapObject& object) { object.mutable_hmarch()->mutable_escort()->set_plunderedcnt(times); });
}

}  // namespace

// The way ends at {12, 1.5}, about 3.6 units short of the prey, so the army halts in front of it.
CUE("march.attack") { March(world, {.to = Prey(world, Bandits, 3, {15, 3.5}), .way = Way(world, {{0, 0}, {7, -2}, {12, 1.5}})}); }
CUE("march.hunt") {
  March(world, {.to = Prey(world, Ogre, 3, {16, 2}), .speed = 2, .way = Way(world, {{0, 0}, {12, 2}}), .fill = Arm});
}
CUE("march.prey") { Prey(world, Wolves, 2, {19, 2}); }
CUE("march.farPrey") { Prey(world, Bandits, 2, {18, 2}); }

CUE("march.gather") {
  int64_t mine = Settle(world, Kind::Mine, {9, -3}, [](MapObject& object) {
    object.mutable_mine()->set_mineresid(Quarry);
    object.mutable_mine()->set_mineremaincnt(2'000);
  });
  March(world, {.to = mine, .type = HM_MINE, .speed = 2, .way = Way(world, {{0, 0}, {9, -3}})});
}

// They think better of it at the gate.
CUE("march.raid") {
  const std::vector<Place> way = Way(world, {{19, 3}, {4, 1}});
  // Runs when the raiders reach {4, 1}, long after the cue has returned, so it holds its own copy
  // of the way. They walk the same leg back and are removed at its end.
  auto turnBack = [&world, way](int64_t id) {
    world.Send(id, {way[1], way[0]}, 3, [&world, id] { world.Remove(id); }, Becomes(HS_BACKING));
  };
  March(world, {.from = Neighbour(world, Strangers).id, .to = PlayerId, .way = way, .arrived = turnBack});
}

CUE("march.keeper") {
  // Taken relative to the player's castle, because Prey and Way both add that place again. The
  // keeper ends up at the city's place plus {6, -6}, and the march halts 3 units to its east. A
  // city must be on the map.
  const Place city = world.Nearest(Kind::City, world.Home())->place,
              offset{city.x - world.Home().x + 6, city.y - world.Home().y - 6};
  March(world, {.to = Prey(world, Keeper, 1, offset), .speed = 2, .way = Way(world, {offset + Place{9, 0}, offset + Place{3, 0}})});
}

CUE("march.rally") {
  Rally rally{world, Way(world, {{0, 0}, {13, 3}}), Prey(world, Ogre, 2, {17, 3})};
  const int64_t lord = Neighbour(world, FriendsId).id;
  auto waits = [](MapObjectHMarch& march) {
    march.set_marchstate(HS_WORKING);
    Arm(march);
    march.mutable_mecha(1)->set_skinid("parade");
  };
  // Both points are the same, so the rally has no distance to go and stands at the castle until
  // Leave sends it off. It does nothing on arrival.
  rally.id = March(
      world, {.to = rally.target, .type = HM_RALLY, .way = {rally.way[0], rally.way[0]}, .fill = waits, .arrived = [](int64_t) {}});
  // At 2.4 units a second the two friends need about 5.2 and 4.9 seconds, so both are there when
  // the rally leaves at 6.5.
  rally.Gather(lord, world.Home() + Place{12, -3});
  rally.Gather(lord, world.Home() + Place{-6, -10});
  rally.Gather(PlayerId, rally.way[0]);
  world.After(6.5, [rally] { rally.Leave(); });
}

CUE("march.escort") {
  auto cargo = [](MapObjectHMarch& march) {
    march.mutable_escort()->set_rare(2);
    march.mutable_escort()->set_plunderedcnt(0);
  };
  int64_t id = March(world, {.from = Neighbour(world, Strangers).id,
                             .type = HM_ESCORT,
                             .speed = 1.2,
                             .way = Way(world, {{20, 1}, {7, 1}}),
                             .fill = cargo,
                             .arrived = [&world](int64_t id) { world.Remove(id, eSMORT_EscortReach); }});
  // The 13 units take about 10.8 seconds at 1.2 a second, so both raids on the cargo fall before
  // the escort arrives and is removed.
  world.After(3, [&world, id] { Plunder(world, id, 1); });
  world.After(6.5, [&world, id] { Plunder(world, id, 2); });
}

CUE("march.passerBy") {
  March(world, {.from = Neighbour(world, Strangers).id,
                .speed = 6,
                .way = world.ground.Way(world.FreePlace(world.Home() + Place{-100, -12}), world.Home() + Place{8, -5}),
                .arrived = [&world](int64_t id) { world.Remove(id); },
                .line = true});
}

// The cues for prey, farPrey and keeper aren't in the story and have to be called by name.
STORY(150, {6, "march.attack"}, {26, "march.gather"}, {44, "march.raid"}, {60, "march.hunt"}, {84, "march.escort"},
      {104, "march.rally"}, {128, "march.passerBy"});

}  // namespace sample
