// What tasks and activities put between the player and Lakeford. Their rows are in config/events.json.
#include "sample/server/game/Script.h"
#include "sample/server/game/scripts/Lords.h"

namespace sample {
namespace {

// Fair is the middle of the stands, and the offsets below count from it, not from Lakeford.
constexpr Place Lakeford{660, 488}, Fair{662, 466};
constexpr int Wolves = 2, TreasureRow = 1, CampRow = 2, BountyLife = 600;
enum SubType { Camp = 1, Item = 4, Castle = 5 };
enum BountyType { Ordinary = 1, Treasure = 4 };

// Gives each stand a fixed id, so cues find it again without a lookup. For a kind numbered 7, n =
// 3 gives 700,003; n must stay below 100,000 or it would run into the ids of the next kind.
int64_t Nth(Kind kind, int n = 1) { return int64_t(kind) * 100'000 + n; }
// Must match the 3 that bounty.find passes to PutBounty.
const int64_t Chest = Nth(Kind::Bounty, 3);

// Works for any record with these three setters. Passing 0 takes the holder away, since Describe
// then supplies the blank entry of the table.
template <class Record>
void HeldBy(int64_t id, Record* record) {
  AllianceSimpleMsg alliance;
  Describe(id, &alliance);
  record->set_allianceid(id);
  record->set_alliancename(alliance.name());
  record->set_alliancenick(alliance.nike());
}

// Stands of the same kind need different n, or they would share an id.
void Stand(World& world, Kind kind, Place offset, const World::Edit& fill, int n = 1) {
  world.Add(kind, world.FreePlace(Fair + offset, 2), fill, Nth(kind, n));
}

// The number n serves twice, as bountyid in the record and as the part of the map id that tells
// bounties apart.
void PutBounty(World& world, int n, Place offset, BountyType type, SubType subType, int model) {
  auto fill = [&](MapObject& object) {
    BountyHeadMapObject& head = *object.mutable_objheader()->mutable_bountyhead();
    head.set_ownerplayerid(PlayerId);
    head.set_bountytype(type);
    MapObjectBounty& bounty = *object.mutable_bounty();
    bounty.set_bountyid(n);
    bounty.set_subtype(subType);
    bounty.set_modelid(model);
    bounty.set_endtime(world.In(BountyLife));
    // Name and level are filled in for the castle type alone.
    if (subType == Castle) {
      bounty.set_name("Rowan");
      bounty.set_castlelv(7);
    }
  };
  Stand(world, Kind::Bounty, offset, fill, n);
}

void Plant(World& world, int state) {
  world.Change(Nth(Kind::CityFlag), [&](MapObject& object) { object.mutable_famouscityflag()->set_state(state); });
}

void Grow(World& world, int activity) {
  world.Change(Nth(Kind::WormTower), [&](MapObject& object) { object.mutable_wormtower()->set_actid(activity); });
}

// The holder follows the state: open gives it to the Wolves, closed leaves it with nobody.
void OpenArsenal(World& world, bool open) {
  world.Change(Nth(Kind::Arsenal), [&](MapObject& object) {
    object.mutable_arsenalcity()->set_state(open);
    HeldBy(open ? Wolves : 0, object.mutable_arsenalcity());
  });
}

}  // namespace

AT_START(30) {
  std::vector<int64_t> inTheWay;
  for (auto& [id, thing] : world.Things())
    if (thing.kind <= Kind::Monster && Distance(thing.place, Fair) < 14) inTheWay.push_back(id);
  for (int64_t id : inTheWay) world.Remove(id);

  Stand(world, Kind::Arsenal, {-3, -1}, [](MapObject& object) {
    object.mutable_arsenalcity()->set_tabid(1);
    object.mutable_arsenalcity()->set_state(0);
  });
  Stand(world, Kind::WormTower, {-11, 1}, [](MapObject& object) {
    object.mutable_wormtower()->set_actid(1);
    HeldBy(FriendsId, object.mutable_wormtower());
  });
  Stand(world, Kind::WormVortex, {7, 1}, [](MapObject& object) {
    object.mutable_wormvortex()->set_actid(1);
    HeldBy(Wolves, object.mutable_wormvortex());
  });
  Stand(world, Kind::CityFlag, {-3, 7}, [](MapObject& object) {
    object.mutable_famouscityflag()->set_state(1);
    HeldBy(Wolves, object.mutable_famouscityflag());
  });
  PutBounty(world, 1, {-6, -7}, Ordinary, Camp, CampRow);
  PutBounty(world, 2, {7, -7}, Ordinary, Castle, 2007);
}

CUE("bounty.find") {
  // Clears a chest left from an earlier cue, because the new one takes the same id.
  world.Remove(Chest);
  PutBounty(world, 3, {1, -7}, Treasure, Item, TreasureRow);
}
CUE("bounty.dig") {
  world.Change(Chest, [&](MapObject& object) { object.mutable_bounty()->set_probar(world.In(4)); });
  // The chest outlasts the time in probar by 1, so it doesn't vanish before that is reached.
  world.After(5, [&world] { world.Remove(Chest); });
}

CUE("cityFlag.plant") { Plant(world, 2); }
CUE("cityFlag.pull") { Plant(world, 1); }
CUE("worm.grow") { Grow(world, 2); }
CUE("worm.shrink") { Grow(world, 1); }
CUE("arsenal.open") { OpenArsenal(world, true); }
CUE("arsenal.protect") { OpenArsenal(world, false); }

// The players hear of the flight before the drops are part of their view.
CUE("drops.fly") {
  SCCityDropScore score;
  Put(Lakeford, score.mutable_citypos());
  std::vector<Thing> drops;
  for (Place offset : {Place{-6, -7}, Place{1, -9}, Place{7, -6}}) {
    // Ids are drawn now although the drops are added later, so that the message and the map name
    // the same objects.
    Thing& drop = drops.emplace_back(Thing{.id = world.NextId(Kind::Drop), .kind = Kind::Drop, .place = Lakeford + offset});
    drop.record.mutable_instancedrop()->set_tabid(1);
    // The size already counts the drop just appended, so the three get 40, 80 and 120.
    drop.record.mutable_instancedrop()->set_dropcnt(40 * int(drops.size()));
    drop.Describe(world.Now(), score.add_droplist());
  }
  world.Tell(score);
  // The capture is evaluated at once: the drop is added now, after the message, and only its
  // removal waits 12.
  for (const Thing& drop : drops) world.After(12, [&world, id = world.Add(drop)] { world.Remove(id); });
}

// The last three entries undo the flag, the tower and the arsenal, leaving them as the start set
// them.
STORY(50, {4, "cityFlag.plant"}, {8, "bounty.find"}, {14, "bounty.dig"}, {18, "worm.grow"}, {22, "arsenal.open"}, {26, "drops.fly"},
      {46, "cityFlag.pull"}, {47, "worm.shrink"}, {48, "arsenal.protect"});

}  // namespace sample
