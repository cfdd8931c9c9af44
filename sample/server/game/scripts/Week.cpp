// What befalls a player in a week, in any order. Whom it befalls is up to chance: somebody where he looks, or his own.
#include "sample/server/game/Script.h"
#include "sample/server/game/scripts/Lords.h"
#include "sample/server/game/scripts/Marches.h"

namespace sample {
namespace {

// Each cue picks somebody near the point where the player looks, throws dice for what happens to
// him, and changes the world at once or sets a march off. Any does the picking, and AnyLord and
// AnyMarch narrow it down. Whatever happens later holds on to ids and looks them up again, as the
// thing may be gone by then. Many cues do nothing when nobody suitable is near.
constexpr double Around = 30;

// One sequence serves all cues here, so the same seed repeats a week only if the same cues come in
// the same order to the same world.
std::mt19937& Dice() {
  static std::mt19937 dice(std::getenv("MISCHIEF_SEED") ? unsigned(std::atoi(std::getenv("MISCHIEF_SEED"))) : 1);
  return dice;
}
// From 0 to end - 1. The end must not be 0, which is why Any looks for an empty list first.
int Below(size_t end) { return int(Dice()() % end); }

// With several viewers the last in the list counts.
Place Sight(const World& world) { return world.Viewers().empty() ? world.Home() : world.Viewers().back()->view.center; }

using Fits = std::function<bool(const Thing&)>;
// Null where nothing fits. The pointer leads to the world's own thing, so callers copy the id or
// the place before they remove it.
const Thing* Any(const World& world, Kind kind, const Fits& fits = {}) {
  std::vector<const Thing*> found;
  for (auto& [id, thing] : world.Things())
    if (thing.kind == kind && Distance(thing.At(world.Now()), Sight(world)) < Around && (!fits || fits(thing)))
      found.push_back(&thing);
  return found.empty() ? nullptr : found[size_t(Below(found.size()))];
}
// The stories tell of some by their names.
bool IsKnown(const Thing& lord) {
  // A mine or monster has no castle part and reads as a lord without a name, so week.target can
  // ask this of any target.
  const std::string& name = lord.record.castle().playername();
  return lord.id == PlayerId || name == "Isolde" || name == "Morgana" || name == "Osric";
}
const Thing* AnyLord(const World& world) { return Any(world, Kind::Castle, std::not_fn(IsKnown)); }
bool Marches(const Thing& thing) {
  const HMarchState state = thing.record.hmarch().marchstate();
  return state == HS_MOVING || state == HS_BACKING;
}
const Thing* AnyMarch(const World& world) {
  const Thing* own = Any(world, Kind::March, [](const Thing& thing) { return thing.IsOwnMarch() && Marches(thing); });
  // Two times in three it is the player's own march, if one is under way; otherwise any march,
  // which may again be his.
  return own && Below(3) ? own : Any(world, Kind::March, Marches);
}

// A gathering march has some, too, though only a cart shows.
void Troops(MapObjectHMarch& march) {
  for (auto [unit, count] : {std::pair(101, 400), {201, 300}}) {
    ArmyInfo& soldiers = *march.add_solider();
    soldiers.set_soldierid(unit);
    soldiers.set_soldiercnt(count);
  }
}

// Replaces all states that the castle had, so an empty list frees it of them. Each state is one
// bit, and its end stands in a list of pairs beside the bits.
void Burden(World& world, int64_t castle, std::initializer_list<CastleState> states, double seconds) {
  world.Change(castle, [&](MapObject& object) {
    auto& part = *object.mutable_castle();
    part.set_bitstate(0);
    part.clear_bitstateendtime();
    for (CastleState state : states) {
      part.set_bitstate(part.bitstate() | 1 << state);
      auto& end = *part.add_bitstateendtime();
      end.set_left(state);
      // Cut to whole seconds before it becomes milliseconds: 12.7 gives 12000.
      end.set_right(int64_t(world.In(seconds)) * 1000);
    }
  });
}

void Join(World& world, int64_t castle, int64_t alliance) {
  world.Change(castle, [&](MapObject& object) { Enlist(object.mutable_castle(), alliance); });
}

// A place for a castle so far from where it stands.
Place Aside(const World& world, Place from, double far) {
  // Whole degrees into radians: 90 gives about 1.57, which leads along y.
  const double turn = Below(360) * 0.01745;
  return world.FreePlace(from + Place{far * std::cos(turn), far * std::sin(turn)});
}

void MoveOwn(World& world, double far) { world.Relocate(PlayerId, Aside(world, world.Find(PlayerId)->place, far)); }

}  // namespace

// 6 to 25 units away, mostly still within sight.
CUE("week.move") { MoveOwn(world, 6 + Below(20)); }
// 120 to 219 units away, far beyond what Any searches.
CUE("week.flee") { MoveOwn(world, 120 + Below(100)); }
// His walls are down: it burns, and stands elsewhere.
CUE("week.raze") {
  Burden(world, PlayerId, {CastleSt_Fire, CastleSt_Smoke}, 60);
  world.After(2, [&world] {
    // This takes the place of the first burden, so the fire ends after 2 seconds and not after 60.
    Burden(world, PlayerId, {CastleSt_Smoke}, 20);
    MoveOwn(world, 30 + Below(30));
  });
}
CUE("week.state") {
  const Thing* lord = AnyLord(world);
  // The player's castle also stands in when no lord is near.
  const int64_t id = lord && Below(2) ? lord->id : PlayerId;
  switch (Below(6)) {
    case 0: return Burden(world, id, {CastleSt_Fire}, 30);
    case 1: return Burden(world, id, {CastleSt_Smoke}, 5);
    case 2: return Burden(world, id, {CastleSt_Protect}, 4);
    case 3: return Burden(world, id, {CastleSt_Protect}, 4000);
    case 4: return Burden(world, id, {CastleSt_Fire, CastleSt_Protect}, 6);
    default: return Burden(world, id, {}, 0);
  }
}
CUE("week.lord") {
  const Thing* lord = AnyLord(world);
  if (!lord) return;
  const int64_t id = lord->id;
  switch (Below(5)) {
    case 0: return world.Relocate(id, Aside(world, lord->place, 5 + Below(20)));
    case 1: return world.Relocate(id, Aside(world, lord->place, 150));
    case 2: return world.Remove(id);
    // Two of five throws end here. Half of them lead to the friends, the others to an alliance
    // from 0 to 3.
    default: return Join(world, id, Below(2) ? FriendsId : Below(4));
  }
}
CUE("week.alliance") { Join(world, PlayerId, Below(2) ? FriendsId : Below(4)); }

// A march's target goes, moves, gets another lord or becomes something else.
CUE("week.target") {
  const Thing* march = AnyMarch(world);
  const Thing* target = march ? world.Find(march->record.hmarch().targetobjid()) : nullptr;
  if (!target || IsKnown(*target)) return;
  // A copy, since the place and the kind are still needed after the thing itself is removed.
  const Thing old = *target;
  switch (Below(4)) {
    case 0: return world.Remove(old.id, old.kind == Kind::Monster ? eSMORT_PVEDie : eSMORT_Disappear);
    case 1:
      world.Remove(old.id);
      world.Add(Kind::Monster, old.place, [&](MapObject& object) {
        auto& monster = *object.mutable_monster();
        monster.set_monstertabid(1001 + Below(3));
        monster.set_minlv(1);
        monster.set_maxlv(1);
        monster.set_status(MonsterStat_Stay);
        monster.mutable_showhp()->set_alivenum(100);
        monster.mutable_showhp()->set_totalnum(100);
        monster.set_birthtime(world.In(0));
      });
      return;
    case 2:
      if (old.kind == Kind::Castle) return Join(world, old.id, world.Find(PlayerId)->record.castle().allianceid());
      // Only a castle can change its alliance; a mine goes on to the change below. A monster is
      // left as it is by both cases.
      [[fallthrough]];
    default:
      if (old.kind == Kind::Castle) return world.Relocate(old.id, Aside(world, old.place, 12));
      if (old.kind == Kind::Mine)
        return world.Change(old.id, [&](MapObject& object) {
          object.mutable_mine()->set_mineresid(101 + Below(4) * 100);
          object.mutable_mine()->set_mineremaincnt(40);
        });
  }
}
// It thinks better of it, hurries, or goes elsewhere.
CUE("week.march") {
  const Thing* march = AnyMarch(world);
  // Without a walk there is no way to turn back on and no speed to keep.
  if (!march || march->walk.points.empty()) return;
  const int64_t id = march->id;
  const Place here = march->At(world.Now());
  switch (Below(4)) {
    case 0: return GoHome(world, id);
    case 1: return Hurry(world, id);
    case 2: return world.Remove(id);
    default: {
      const Thing* other = Any(world, Below(2) ? Kind::Mine : Kind::Monster);
      if (!other) return;
      auto way = world.ground.Way(here, other->At(world.Now()));
      // A way needs a start and an end; with fewer points the march keeps its old course.
      if (way.size() < 2) return;
      const int64_t target = other->id;
      const HMarchType type = other->kind == Kind::Mine ? HM_MINE : HM_BATTLE;
      world.Send(
          id, way, march->walk.speed,
          [&world, id, target, type] {
            // The target may vanish during the walk, for week.target or week.dry can remove it.
            // Then the march turns back instead of acting on nothing.
            if (!world.Find(target)) return GoHome(world, id);
            type == HM_MINE ? Gather(world, id) : StageFight(world, id);
          },
          [&](MapObject& object) {
            auto& record = *object.mutable_hmarch();
            record.set_marchtype(type);
            record.set_targetobjid(target);
            record.set_marchstate(HS_MOVING);
          });
    }
  }
}

// All in one moment: nobody hears of its end, or where a lord has gone.
CUE("week.hiccup") {
  // This must come first, or the clients would still be told of the removal and the move below.
  world.DropConnections();
  if (const Thing* march = AnyMarch(world)) world.Remove(march->id);
  const Thing* ally =
      Any(world, Kind::Castle, [](const Thing& lord) { return !IsKnown(lord) && lord.record.castle().allianceid() == FriendsId; });
  if (ally) world.Relocate(ally->id, Aside(world, ally->place, 150));
}

// Somebody sets out: the player, from another device, or a lord near him.
CUE("week.setOut") {
  const Thing* from = Below(3) ? world.Find(PlayerId) : AnyLord(world);
  // Mine, monster and castle are equally likely, a third each: 2/3 times 1/2 for either of the
  // first two. The one who sets out can't be his own target.
  const Thing* to = from ? Any(world, Below(3) ? Below(2) ? Kind::Mine : Kind::Monster : Kind::Castle,
                               [&](const Thing& thing) { return thing.id != from->id; })
                         : nullptr;
  if (!to) return;
  March(world, {.from = from->id,
                .to = to->id,
                .type = to->kind == Kind::Mine ? HM_MINE : HM_BATTLE,
                .speed = 2.0 + Below(3),
                .fill = Troops,
                .line = true});
}
// Two lords besiege the same castle.
CUE("week.siege") {
  const Thing *lord = AnyLord(world), *other = AnyLord(world);
  // Both draws may hit the same lord, and always do when only one is near.
  if (!lord || !other || lord == other) return;
  for (int64_t from : {PlayerId, other->id}) March(world, {.from = from, .to = lord->id, .speed = 5});
}
// A field runs dry as a troop arrives.
CUE("week.dry") {
  // Only a mine that no march holds yet.
  const Thing* mine = Any(world, Kind::Mine, [](const Thing& thing) { return !thing.record.mine().marchobjid(); });
  if (!mine) return;
  const int64_t id = mine->id;
  const int64_t march = March(world, {.to = id, .type = HM_MINE, .speed = 6, .fill = Troops});
  if (!march) return;
  // From 0.2 seconds before the arrival to 0.2 after it, in steps of 0.1, so that the mine goes
  // just before, just as or just after the troop gets there.
  world.After(world.Find(march)->walk.Reach() - world.Now() - 0.2 + 0.1 * Below(5), [&world, id] { world.Remove(id); });
}
// A new season: every lord starts over in another's place, amid other fields and wolves.
CUE("week.season") {
  world.DropConnections();
  // Copies, as the loop below moves and removes the things while it still needs their old places.
  std::vector<Thing> old;
  for (auto& [id, thing] : world.Things())
    if (thing.kind != Kind::March && thing.kind <= Kind::Monster && !IsKnown(thing) &&
        Distance(thing.place, Sight(world)) < 2 * Around)
      old.push_back(thing);
  for (size_t i = 0; i < old.size(); ++i) {
    // Shifted by half the list, so each place is used once: of five, the first takes the third's
    // and the last the second's. A single one stays where it is.
    const Place place = old[(i + old.size() / 2) % old.size()].place;
    if (old[i].kind == Kind::Castle) {
      world.Relocate(old[i].id, place);
      continue;
    }
    world.Remove(old[i].id);
    // Fields and monsters come back under new ids with their old record, whereas a castle keeps
    // its id and moves.
    world.Add({.id = world.NextId(old[i].kind), .kind = old[i].kind, .place = place, .record = old[i].record});
  }
  MoveOwn(world, 40);
}

// Everything at once.
CUE("week.flood") {
  constexpr const char* kAll[] = {"week.move",  "week.state", "week.lord",  "week.lord", "week.alliance", "week.target",
                                  "week.march", "week.march", "week.march", "week.dry",  "week.setOut",   "week.siege"};
  // Each cue throws its own dice on what the ones before have left. One that finds nobody just
  // returns, and the rest go on.
  for (const char* cue : kAll) world.Cue(cue);
}

// While somebody compares two looks at the world.
CUE("week.hold") { world.held = true; }
CUE("week.goOn") { world.held = false; }

}  // namespace sample
