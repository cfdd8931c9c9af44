// Battles before castles, their reports, and marches that only the player is told of. Morgana and Osric, to the south-east,
// are those who get attacked.
#include <numbers>

#include "sample/server/game/Resolver.h"
#include "sample/server/game/Script.h"
#include "sample/server/game/scripts/Marches.h"

namespace sample {
namespace {

constexpr Kind BattleIds{90};     // times 1,000 they meet no object's
constexpr Place Stage{500, 500};  // where the client plays reports
constexpr double BeforeTheGate = 7.5;

// By battle: the last hundred.
std::map<int64_t, HBattleReport>& Reports() {
  static std::map<int64_t, HBattleReport> reports;
  return reports;
}

// The lord's castle must be on the map, as the result is dereferenced at once.
const Thing& Castle(const World& world, const std::string& lord) {
  return *world.Nearest(Kind::Castle, world.Home(), [&](const Thing& thing) { return thing.record.castle().playername() == lord; });
}

// Takes away castles, mines and monsters, but not the player's castle. The ids are gathered first
// because Remove erases from the very map that is being walked through.
void ClearGround(World& world, Place centre, double radius) {
  std::vector<int64_t> inTheWay;
  for (auto& [id, thing] : world.Things())
    if (thing.kind <= Kind::Monster && thing.kind != Kind::March && id != PlayerId && Distance(thing.place, centre) < radius)
      inTheWay.push_back(id);
  for (int64_t id : inTheWay) world.Remove(id);
}

void Settle(World& world, const char* lord, Place place) {
  // Taken before the castle is added, so that the record's player id can be the same as the
  // castle's own id.
  const int64_t id = world.NextId(Kind::Castle);
  auto fill = [&](MapObject& object) {
    auto& castle = *object.mutable_castle();
    castle.set_playerid(id);
    castle.set_playername(lord);
    castle.set_playerserverid(ServerId);
    castle.set_race(1);
    castle.set_lv(9);
  };
  world.Add(Kind::Castle, place, fill, id);
}

// A castle makes way for the battle on its ground.
void Unfold(World& world, int64_t castle, bool fought) {
  // `batstate` is also what FightOut looks at to see whether a castle is already fighting.
  world.Change(castle, [fought](MapObject& object) {
    object.mutable_objheader()->set_batstate(fought);
    object.mutable_objheader()->set_expandbatground(fought);
  });
}

// Tells one frame and books the next for a second later, until a frame has `stop` set. The battle
// is copied into each step, as the caller's is gone by then, and the report is looked up again by
// id.
void PlayRound(World& world, const Battle& battle, int index) {
  const HBattleFrame& frame = Reports()[battle.id].frames(index);
  SCHRoundFrameMsg round;
  *round.mutable_batframe() = frame;
  round.set_serverid(ServerId);
  world.Tell(round);
  SCHBatHeadInfoMsg head;
  head.set_battleid(battle.id);
  head.set_atkcnt(1);
  head.set_dfccnt(1);
  head.add_playerids(battle.attacker.player);
  head.add_playerids(battle.defender.player);
  world.Tell(head);
  // The ground opens with the first frame and closes with the last; a battle of a single frame
  // only closes it.
  if (index == 0 || frame.stop()) Unfold(world, battle.defender.object, !frame.stop());
  // The march stands there again as the client clears the field: the player's own sooner than others'.
  if (frame.stop())
    world.After(battle.attacker.player == PlayerId ? 0.9 : 1.3, [&world, march = battle.attacker.object] { GoHome(world, march); });
  else world.After(1, [&world, battle, index] { PlayRound(world, battle, index + 1); });
}

// From the west, so that the battle lies across the screen.
void Besiege(World& world, const Thing& from, const char* lord) {
  const Thing& foe = Castle(world, lord);
  // The route ends 13 units west of the castle and a last straight leg leads to 11, so the army
  // comes in from the west whatever way it took. Without a route nothing is added.
  auto way = world.ground.Way(from.place, foe.place + Place{-13, 0});
  if (!way.empty()) way.push_back(foe.place + Place{-11, 0});
  March(world, {.from = from.id, .to = foe.id, .speed = 5, .way = way});
}

// On the army's side of the castle, or as near to that as there is dry land.
Place FieldBefore(const World& world, Place castle, Place army) {
  // Tries the army's own direction first, then swings to both sides by growing turns: 0, +0.5,
  // -0.5, +1, -1 and so on to -3 radians. The thirteenth try is returned even if there is too
  // little room, so the loop ends.
  double turn = std::atan2(army.y - castle.y, army.x - castle.x);
  for (int i = 1;; turn += (i % 2 ? i : -i) * 0.5, ++i) {
    const Place field = castle + Place{BeforeTheGate * std::cos(turn), BeforeTheGate * std::sin(turn)};
    if (world.ground.Room(field) >= 4 || i > 12) return field;
  }
}

void TellOfPhantom(World& world, int operation, int64_t id, double speed) {
  const Place start = world.Home() + Place{-6, -5};
  // Never added to the world: it is described once for the message, and nobody hears of it again
  // by itself. Its walk is 12 units, so 4 seconds at speed 3.
  Thing phantom{.id = id, .kind = Kind::March, .place = start, .walk = {{start, start + Place{12, 0}}, world.Now(), speed}};
  auto& march = *phantom.record.mutable_hmarch();
  march.set_objid(id);
  march.set_marchtype(HM_MINE);
  march.set_marchstate(HS_MOVING);
  march.set_playerid(Castle(world, "Osric").id);
  march.set_playername("A pedlar");
  if (operation) {
    SCFakeMapObjChg change;
    change.set_optype(operation);
    phantom.Describe(world.Now(), change.mutable_opfakeobj()->mutable_fakeobj());
    return world.Tell(change);
  }
  SCFakeMapObj push;
  phantom.Describe(world.Now(), push.add_fakemarch()->mutable_fakeobj());
  world.Tell(push);
}

}  // namespace

// Works the battle out in full, keeps the report and starts telling it. The result is the seconds
// from the first frame to the last: 6 frames go out at 0 to 5 s, which gives 5.
double Wage(World& world, Battle battle) {
  battle.id = world.NextId(BattleIds);
  const HBattleReport& report = Reports()[battle.id] = Resolve(battle);
  // Ids count upwards, so the first key is the oldest battle and not the one that `report` refers
  // to.
  if (Reports().size() > 100) Reports().erase(Reports().begin());
  PlayRound(world, battle, 0);
  return report.frames_size() - 1;
}

// Both the march and its target must still exist when this is called. The march is copied, so the
// later edits don't alter what the battle is made from.
void FightOut(World& world, int64_t id) {
  const MapObjectHMarch march = world.Find(id)->record.hmarch();
  const Thing& castle = *world.Find(march.targetobjid());
  const Place field = FieldBefore(world, castle.place, world.Find(id)->At(world.Now()));
  const Battle battle{
      .centre = field,
      .direction = int(std::lround(std::atan2(castle.place.x - field.x, castle.place.y - field.y) * 180 / std::numbers::pi)),
      .attacker = {march.playerid(), id, march.allianceid(), march.playername()},
      .defender = {castle.id, castle.id, castle.record.castle().allianceid(), castle.record.castle().playername()},
      .seed = unsigned(march.playerid())};

  world.Change(id, [](MapObject& object) { object.mutable_hmarch()->set_marchstate(HS_WAITING); });
  world.After(0.5, [&world, id, battle] {
    // Looked up again, since the castle may have gone or begun another battle in the half second.
    const Thing* foe = world.Find(battle.defender.object);
    if (!foe || foe->record.objheader().batstate()) return GoHome(world, id);  // who comes second finds no room
    world.Change(id, [](MapObject& object) {
      object.mutable_hmarch()->set_marchstate(HS_BATTLE_WORKING);
      object.mutable_hmarch()->set_unfoldbattle(1);
    });
    Wage(world, battle);
  });
}

AT_START(2) {
  ClearGround(world, Stage, 24);
  const Place field = world.FreePlace(world.Home() + Place{26, -24}, 6);
  // Has to come before Settle: both new castles stand within 16 units of the field, at 7.5 and
  // about 11.7, and would be cleared away themselves.
  ClearGround(world, field, 16);
  Settle(world, "Morgana", field + Place{BeforeTheGate, 0});
  Settle(world, "Osric", field + Place{BeforeTheGate, 9});
}

CUE("battle.own") { Besiege(world, *world.Find(PlayerId), "Morgana"); }
CUE("battle.other") { Besiege(world, Castle(world, "Morgana"), "Osric"); }
CUE("phantom.push") { TellOfPhantom(world, 0, world.NextId(Kind::March), 3); }
CUE("phantom.brief") {
  // Both messages need the same id. The second call builds the phantom anew, so its walk begins
  // again from the start.
  const int64_t id = world.NextId(Kind::March);
  TellOfPhantom(world, 1, id, 1);
  world.After(2, [&world, id] { TellOfPhantom(world, 2, id, 1); });
}

STORY(70, {5, "battle.own"}, {12, "battle.other"}, {40, "phantom.push"});

ON(CSRequestHBattleLog) {
  SCRequestHBattleLog reply;
  // An unknown battle still gets a reply, with no battle in it.
  if (auto report = Reports().find(request.battleid()); report != Reports().end()) *reply.mutable_battle() = report->second;
  viewer.Send(reply);
}

}  // namespace sample
