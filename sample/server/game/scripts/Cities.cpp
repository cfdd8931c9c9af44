// The famous cities north of the player, and the royal city beyond the river. Their rows are in config/territory.json.
#include "game/alliance.pb.h"
#include "sample/server/game/Script.h"
#include "sample/server/game/scripts/Lords.h"

namespace sample {
namespace {

// The numbers go into the record as they are, and heads.control in Heads.cpp writes 2 and 4 for
// Open and Contest directly, so the order matters.
enum State { Locked, Countdown, Open };
enum Phase { Peace = 1, RoyalFight = 2, Walls = 3, Contest = 4, TakingOver = 5 };
constexpr int Lakeford = 1001, Royal = 7001, WestTower = 8001, EastTower = 8002, Wolves = 2;

// The holder is an index into the alliance table in Lords.cpp, and 0 means that nobody holds the
// city.
struct Seat {
  int row;
  Place place;
  int holder;
};
constexpr Seat Seats[] = {{Lakeford, {660, 488}, 0}, {2001, {609, 448}, Wolves}, {2002, {690, 340}, 0},  {1002, {768, 378}, 4},
                          {3001, {620, 682}, 3},     {1003, {332, 330}, 5},      {1004, {1080, 330}, 0}, {2003, {271, 897}, Wolves},
                          {3002, {754, 1066}, 0},    {2004, {1100, 850}, 4}};
// Resource points and the landmark, which only the client knows.
constexpr Place Reserved[] = {{703, 478}, {696, 488}, {612, 464}, {646, 496}};

// Ids are computed from the row, so cues can address a city without storing anything. Row 1001
// gives 10,011,400,000 plus ServerId, which needs more than 32 bits, hence the LL.
int64_t IdOfRow(int row) { return row * 10'000'000LL + 1'400'000 + ServerId; }

AllianceSimpleMsg Alliance(int64_t id) {
  AllianceSimpleMsg alliance;
  Describe(id, &alliance);
  return alliance;
}

// Gathers the ids first, because removing inside the loop would change the collection being
// walked. Cities are spared, so making room for one never deletes a neighbouring one.
void MakeRoom(World& world, Place place, double room) {
  std::vector<int64_t> gone;
  for (auto& [id, thing] : world.Things())
    if (thing.kind != Kind::City && Distance(thing.place, place) < room) gone.push_back(id);
  for (int64_t id : gone) world.Remove(id);
}

// Writes a whole stage at once, so any stage can follow any other without leftovers of names or
// controllers: for alliance 0 the table's blank entry overwrites them. Both alliance arguments
// have to be valid indices, 0 to 5.
void Enter(World& world, MapObjectFamousCity& city, State state, int phase, int holder, int controller) {
  city.set_state(state);
  city.set_stateendtime(world.In(600));
  city.set_substate(phase);
  city.set_substateendtime(world.In(300));
  city.set_citypower(phase == Walls ? 400 : 0);
  city.set_occupyid(holder);
  city.set_occupyname(Alliance(holder).name());
  city.set_occupynick(Alliance(holder).nike());
  city.set_controlid(controller);
  city.set_controlnick(Alliance(controller).nike());
  // A negative argument puts the time in the past, so control appears to have begun 20 ago.
  city.set_controltime(world.In(-20));
  if (holder) {
    city.set_colorid(holder);
    // Spreads the holders over the three values 1 to 3: alliances 1 to 5 get 1, 2, 3, 1, 2.
    city.set_lineid(1 + (holder - 1) % 3);
  } else {
    city.clear_colorid();
  }
}

// Leaving out the last two arguments clears holder and controller, so of the cues below only
// city.capture gives Lakeford an owner.
void War(World& world, State state, int phase, int holder = 0, int controller = 0) {
  world.Change(IdOfRow(Lakeford),
               [&](MapObject& object) { Enter(world, *object.mutable_famouscity(), state, phase, holder, controller); });
}

// Touches just the header flags and leaves the stage alone, so War does not end a battle;
// city.calm has to.
void Battle(World& world, bool on) {
  world.Change(IdOfRow(Lakeford), [&](MapObject& object) {
    object.mutable_objheader()->set_batstate(on);
    object.mutable_objheader()->set_expandbatground(on);
  });
}

// A template because the royal city and its towers have different message types with the same
// setters. The state is Open in peace as well; what tells war from peace is the phase and the
// controller.
template <class Record>
void Hold(World& world, Record& record, int phase, int controller) {
  record.set_state(Open);
  record.set_stateendtime(world.In(3600));
  record.set_substate(phase);
  record.set_substateendtime(world.In(3590));
  record.set_controlallianceid(controller);
  record.set_controlalliancenick(Alliance(controller).nike());
  record.set_controlstarttime(world.In(-1320));
  record.set_controlserverid(ServerId);
}

// In war the friends hold the city and the east tower and the Wolves the west tower; in peace all
// three go back to alliance 0.
void RoyalWar(World& world, bool on) {
  const int phase = on ? RoyalFight : Peace;
  world.Change(IdOfRow(Royal), [&](MapObject& object) { Hold(world, *object.mutable_royalcity(), phase, on ? FriendsId : 0); });
  for (int row : {WestTower, EastTower})
    world.Change(IdOfRow(row), [&](MapObject& object) {
      Hold(world, *object.mutable_royalcitytower(), phase, !on ? 0 : row == WestTower ? Wolves : FriendsId);
    });
}

}  // namespace

AT_START(3) {
  for (const Seat& seat : Seats) {
    MakeRoom(world, seat.place, 13);
    auto fill = [&](MapObject& object) {
      // A seat with a holder starts Open in Peace, with the holder also in control; one without
      // starts Locked in phase 0. So row 2001 gets state 2 and substate 1.
      Enter(world, *object.mutable_famouscity(), seat.holder ? Open : Locked, seat.holder ? Peace : 0, seat.holder, seat.holder);
    };
    world.Add(Kind::City, seat.place, fill, IdOfRow(seat.row));
  }
  for (Place place : Reserved) MakeRoom(world, place, 7);

  MakeRoom(world, {783, 512}, 23);
  world.Add(Kind::City, {783, 512}, [](MapObject&) {}, IdOfRow(Royal));
  for (int row : {WestTower, EastTower}) {
    auto fill = [&](MapObject& object) { object.mutable_royalcitytower()->set_nextskilltime(world.In(0)); };
    // The towers stand 12 to either side of the royal city's 783.
    world.Add(Kind::City, {row == WestTower ? 771.0 : 795.0, 514}, fill, IdOfRow(row));
  }
  // Has to come last: it changes the city and both towers by id, and the city was added with an
  // empty record that is filled here.
  RoyalWar(world, false);
}

CUE("city.lock") { War(world, Locked, 0); }
CUE("city.protect") { War(world, Countdown, 0); }
CUE("city.siege") { War(world, Open, Walls); }
CUE("city.contest") { War(world, Open, Contest); }
CUE("city.battle") { Battle(world, true); }
CUE("city.calm") { Battle(world, false); }
CUE("city.capture") { War(world, Open, TakingOver, FriendsId, FriendsId); }

CUE("royal.war") { RoyalWar(world, true); }
CUE("royal.peace") { RoyalWar(world, false); }
// Sets the next shot 6 ahead. The story repeats the cue every 6 from 16 to 34, so each one comes
// when the former time runs out.
CUE("royal.fire") {
  for (int row : {WestTower, EastTower})
    world.Change(IdOfRow(row), [&](MapObject& object) { object.mutable_royalcitytower()->set_nextskilltime(world.In(6)); });
}

// The battle is calmed at 38, before the capture at 42, since War would leave its flags on.
STORY(100, {8, "city.protect"}, {16, "city.siege"}, {24, "city.contest"}, {30, "city.battle"}, {38, "city.calm"},
      {42, "city.capture"}, {98, "city.lock"});
STORY(60, {10, "royal.war"}, {16, "royal.fire"}, {22, "royal.fire"}, {28, "royal.fire"}, {34, "royal.fire"}, {50, "royal.peace"});

}  // namespace sample
