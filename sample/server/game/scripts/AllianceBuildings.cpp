// To the player's west his friends have a fortress, two fields and a trap, and raise a flag.
#include "game/alliance.pb.h"
#include "sample/server/game/Script.h"
#include "sample/server/game/scripts/Lords.h"

namespace sample {
namespace {

constexpr int32_t Fortress = 1, Flag = 2, Farm = 3, Mine = 4, Whole = 3'000;
enum TrapState { Empty = 1, Holding, Raging, Resting };

// Set at the start and used by the cues to find their buildings again; file-wide, so they serve
// one world at a time.
int64_t flag, farm, mine, trap;

// FreePlace may shift the building from the offset when that ground is taken or unfit, so the
// offsets are wishes rather than exact places.
int64_t Build(World& world, int32_t row, Place offset, int64_t alliance = FriendsId) {
  return world.Add(Kind::AllianceBuilding, world.FreePlace(world.Home() + offset, 3), [&](MapObject& object) {
    auto& building = *object.mutable_alliancebuilding();
    building.set_buildid(row);
    building.set_hp(Whole);
    building.set_maxhp(Whole);
    Describe(alliance, building.mutable_alncsimple());
  });
}

void Change(World& world, int64_t id, const std::function<void(MapObjectAllianceBuilding&)>& edit) {
  world.Change(id, [&](MapObject& object) { edit(*object.mutable_alliancebuilding()); });
}

// The state follows from the strength: anything below Whole is still being built. Fire and battle
// are cleared each time, which is how "flag.stand" ends what "flag.burn" began.
void Raise(World& world, int32_t hp) {
  Change(world, flag, [&](auto& building) {
    building.set_state(hp < Whole ? BUILD_STATE_BUILD : BUILD_STATE_NORMAL);
    building.set_hp(hp);
    building.set_fire(false);
    building.set_battle(false);
  });
}

void Work(World& world, int32_t players) {
  for (int64_t field : {farm, mine}) Change(world, field, [&](auto& building) { building.set_playernum(players); });
}

// The 30 seconds are only what the record says; the next state comes with the next cue. `attacks`
// is written every time, so any later phase without it ends the attack.
void Spring(World& world, TrapState state, bool attacks = false) {
  world.Change(trap, [&](MapObject& object) {
    auto& part = *object.mutable_alliancetrap();
    part.set_state(state);
    part.set_statestarttime(world.In(0));
    part.set_stateendtime(world.In(30));
    part.set_attackaction(attacks);
  });
}

}  // namespace

// Built one after another, so each FreePlace already keeps clear of those before it. The four ids
// must be set here before any cue runs.
AT_START(14) {
  Build(world, Fortress, {-42, 6});
  flag = Build(world, Flag, {-32, 0});
  Build(world, Flag, {-52, 12});
  Build(world, Fortress, {-70, 26}, 2);
  farm = Build(world, Farm, {-49, -3});
  mine = Build(world, Mine, {-42, -4});
  trap = world.Add(Kind::Trap, world.FreePlace(world.Home() + Place{-38, -15}, 3), [](MapObject& object) {
    AllianceSimpleMsg friends;
    Describe(FriendsId, &friends);
    auto& part = *object.mutable_alliancetrap();
    part.set_state(Empty);
    part.set_allianceid(FriendsId);
    part.set_alliancenick(friends.nike());
    part.set_alliancename(friends.name());
  });
}

CUE("flag.phase1") { Raise(world, Whole / 5); }
CUE("flag.phase2") { Raise(world, Whole / 2); }
// Multiplied first, to stay exact in whole numbers: 27,000 / 10 = 2,700.
CUE("flag.phase3") { Raise(world, Whole * 9 / 10); }
CUE("flag.stand") { Raise(world, Whole); }
// Doesn't go through Raise, which would put the fire out and set the state back to building.
CUE("flag.burn") {
  Change(world, flag, [](auto& building) {
    building.set_fire(true);
    building.set_battle(true);
    building.set_hp(Whole / 2);
  });
}
CUE("field.work") { Work(world, 3); }
CUE("field.rest") { Work(world, 0); }
CUE("trap.hold") { Spring(world, Holding); }
CUE("trap.attack") { Spring(world, Holding, true); }
CUE("trap.rage") { Spring(world, Raging); }
CUE("trap.rest") { Spring(world, Resting); }

// The last cue, at 80 s, makes the flag whole again before the next round starts it at a fifth at
// 94 s.
STORY(90, {4, "flag.phase1"}, {10, "flag.phase2"}, {16, "flag.phase3"}, {22, "flag.stand"}, {24, "field.work"}, {30, "trap.hold"},
      {36, "trap.attack"}, {45, "trap.rage"}, {55, "flag.burn"}, {60, "trap.rest"}, {75, "field.rest"}, {80, "flag.stand"});

}  // namespace sample
