// Isolde, the player's neighbour to the south, to whose castle everything happens.
#include "sample/server/game/Script.h"
#include "sample/server/game/scripts/Marches.h"

namespace sample {
namespace {

constexpr char Name[] = "Isolde";

Place Seat(const World& world, double east) { return world.FreePlace(world.Home() + Place{east, -14}); }

// Looked up by name on every call, so no id has to be kept between cues. The castle must already
// be on the map, because the result of Nearest is dereferenced at once.
const Thing& Isolde(const World& world) {
  return *world.Nearest(Kind::Castle, world.Home(), [](const Thing& thing) { return thing.record.castle().playername() == Name; });
}

void Change(World& world, const std::function<void(MapObjectCastle&)>& edit) {
  world.Change(Isolde(world).id, [&](MapObject& object) { edit(*object.mutable_castle()); });
}

// Puts the castle into a single state: bitstate is assigned, not or-ed, so an earlier state gives
// way to the new one. A state numbered 3 would give the mask 8, while the pair in bitstateendtime
// holds the plain 3 and the end time. That time is widened to 64 bits before it is multiplied by
// 1000.
void Undergo(World& world, CastleState state, double seconds) {
  Change(world, [&](MapObjectCastle& castle) {
    castle.set_bitstate(1 << state);
    castle.clear_bitstateendtime();
    auto& end = *castle.add_bitstateendtime();
    end.set_left(state);
    end.set_right(int64_t(world.In(seconds)) * 1000);
  });
}

// Replaces the whole list, so a nameplate added by heads.dress goes too.
void Dress(MapObjectCastle& castle, const char* skin) {
  castle.clear_dressupinfos();
  auto& dress = *castle.add_dressupinfos();
  dress.set_dresstype("MainCity");
  dress.set_dressid(skin);
}

// Serves both the start and castle.anew, so a field that a new cue changes belongs here if
// castle.anew is to restore it.
void Humble(MapObjectCastle& castle) {
  castle.set_lv(5);
  castle.set_giantslv(0);
  castle.set_bitstate(0);
  Dress(castle, "");
}

}  // namespace

AT_START(10) {
  // The id is drawn first so that playerid in the record and the id of the map object are the same
  // number.
  int64_t id = world.NextId(Kind::Castle);
  auto fill = [&](MapObject& object) {
    auto& castle = *object.mutable_castle();
    castle.set_playerid(id);
    castle.set_playerserverid(ServerId);
    castle.set_playername(Name);
    castle.set_race(3);
    Humble(castle);
  };
  world.Add(Kind::Castle, Seat(world, -9), fill, id);
}

CUE("castle.levelUp") {
  // Steps of 8 with a ceiling of 25: from 5 the level goes to 13, 21 and then 25.
  Change(world, [](MapObjectCastle& castle) { castle.set_lv(std::min(castle.lv() + 8, 25)); });
}
CUE("castle.skin") {
  Change(world, [](MapObjectCastle& castle) { Dress(castle, "castle_frost"); });
}
CUE("castle.gun") {
  Change(world, [](MapObjectCastle& castle) { castle.set_giantslv(2); });
}
CUE("castle.burn") { Undergo(world, CastleSt_Fire, 60); }
CUE("castle.smoke") { Undergo(world, CastleSt_Smoke, 60); }
CUE("castle.shield") { Undergo(world, CastleSt_Protect, 8 * 3600); }
CUE("castle.move") {
  const Thing& castle = Isolde(world);
  // Swaps sides: from the west of the player's home it goes to offset 2, otherwise back to -9, so
  // a second cue undoes the first.
  world.Relocate(castle.id, Seat(world, castle.place.x < world.Home().x ? 2 : -9));
}
// A raid without a battle ground: the client shows the blows at the walls.
CUE("castle.raid") {
  const int64_t castle = Isolde(world).id;
  auto fight = [&world, castle](bool on) {
    world.Change(castle, [on](MapObject& object) { object.mutable_battlestate()->set_isinbattle(on); });
  };
  // Giving arrived replaces the default Arrive, and it also makes March end the way 3 before the
  // castle instead of 11.
  March(world, {.to = castle, .speed = 4, .arrived = [&world, fight](int64_t march) {
                  fight(true);
                  world.Change(march, [](MapObject& object) { object.mutable_hmarch()->set_marchstate(HS_BATTLE_WORKING); });
                  const double seconds = StagedSeconds(world.Find(march)->record.hmarch());
                  world.After(seconds, [&world, fight, march] {
                    fight(false);
                    GoHome(world, march);
                  });
                }});
}
CUE("castle.anew") { Change(world, Humble); }

// Each state cuts the one before short: the fire at 28 is set for 60 but smoke overwrites it at
// 38, the shield does the same at 46, and castle.anew clears that at 68.
STORY(70, {6, "castle.levelUp"}, {13, "castle.gun"}, {20, "castle.skin"}, {28, "castle.burn"}, {38, "castle.smoke"},
      {46, "castle.shield"}, {56, "castle.move"}, {68, "castle.anew"});

}  // namespace sample
