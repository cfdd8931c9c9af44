// What only the widgets over things show: declarations of war, the stages of a city's war, and a castle's dress and troubles.
#include "sample/server/game/Script.h"
#include "sample/server/game/scripts/Lords.h"

namespace sample {
namespace {

// Finds the city by its place, not its id, so these coordinates must agree with the seat of
// Lakeford in Cities.cpp.
void Lakeford(World& world, const std::function<void(MapObjectFamousCity&)>& edit) {
  world.Change(world.Nearest(Kind::City, {660, 488})->id, [&](MapObject& object) { edit(*object.mutable_famouscity()); });
}

// Returns the id, which is what World::Change takes. The castle has to exist already.
int64_t Isolde(const World& world) {
  return world
      .Nearest(Kind::Castle, world.Home(), [](const Thing& thing) { return thing.record.castle().playername() == "Isolde"; })
      ->id;
}

}  // namespace

CUE("heads.declare") {
  Lakeford(world, [&](MapObjectFamousCity& city) {
    city.set_openprotect(true);
    // Cleared first, so a repeated cue shows the same two declarations and not four.
    city.clear_declare();
    for (int id : {1, 2}) {
      AllianceSimpleMsg alliance;
      Describe(id, &alliance);
      auto& war = *city.add_declare();
      war.set_allianceid(id);
      war.set_alliancenick(alliance.nike());
    }
  });
}

CUE("heads.control") {
  Lakeford(world, [&](MapObjectFamousCity& city) {
    AllianceSimpleMsg alliance;
    Describe(2, &alliance);
    // These are the numbers of Open and Contest in Cities.cpp. The occupying alliance stays as it
    // was; only control passes to alliance 2.
    city.set_state(2);
    city.set_substate(4);
    city.set_openprotect(false);
    city.set_controlid(2);
    city.set_controlnick(alliance.nike());
    // Lies 40 ahead, whereas Enter in Cities.cpp puts it in the past.
    city.set_controltime(world.In(40));
  });
}

CUE("heads.dress") {
  world.Change(Isolde(world), [](MapObject& object) {
    // Appends, so the MainCity dress stays beside the nameplate.
    auto& dress = *object.mutable_castle()->add_dressupinfos();
    dress.set_dresstype("Nameplate");
    dress.set_dressid("board_gold");
  });
}

CUE("heads.troubles") {
  world.Change(Isolde(world), [&](MapObject& object) {
    auto& castle = *object.mutable_castle();
    // Three states at once, where Undergo in Castles.cpp sets a single one. Only the protection
    // gets an end time here.
    castle.set_bitstate(1 << CastleSt_Protect | 1 << CastleSt_Nuclear | 1 << CastleSt_Hacker);
    auto& end = *castle.add_bitstateendtime();
    end.set_left(CastleSt_Protect);
    end.set_right(int64_t(world.In(1800)) * 1000);
  });
}

// The player, a friend and a stranger, each at a mine for a while.
CUE("heads.gather") {
  const struct {
    Place offset;
    int64_t player, alliance;
  } gatherers[] = {{{9, -9}, PlayerId, 0}, {{10, -13}, PlayerId + 900, FriendsId}, {{-13, -7}, PlayerId + 901, 0}};
  for (const auto& gatherer : gatherers) {
    // Takes the nearest mine that no march holds. Since each round marks its mine before the next
    // one searches, no two gatherers share one.
    const Thing& mine = *world.Nearest(Kind::Mine, world.Home() + gatherer.offset,
                                       [](const Thing& thing) { return !thing.record.mine().marchobjid(); });
    // Captures the id by value, because the loop and its references are gone when this runs.
    // Zeroing marchobjid makes the mine eligible for the search above again.
    world.After(20, [&world, id = mine.id] {
      world.Change(id, [](MapObject& object) {
        auto& left = *object.mutable_mine();
        left.set_marchobjid(0);
        left.set_playerid(0);
        left.set_allianceid(0);
      });
    });
    world.Change(mine.id, [&](MapObject& object) {
      auto& worked = *object.mutable_mine();
      // No march is added under this id; any value but zero marks the mine as taken.
      worked.set_marchobjid(world.NextId(Kind::March));
      worked.set_playerid(gatherer.player);
      worked.set_allianceid(gatherer.alliance);
      worked.set_synctime(world.In(0));
      worked.set_marchload(1'000);
      worked.set_gatherspeed(1);
    });
  }
}

CUE("heads.siege") {
  // The player's castle has PlayerId as its map id, so no search is needed. The counts are just
  // numbers in the header and no marches are made for them.
  world.Change(PlayerId, [](MapObject& object) {
    auto& header = *object.mutable_objheader();
    header.set_goingattackmarhcnum(3);
    header.set_goingdefendmarchnum(2);
    header.add_goingplayerid(PlayerId);
  });
}

STORY(100, {10, "heads.declare"}, {17, "heads.dress"}, {26, "heads.control"});

}  // namespace sample
