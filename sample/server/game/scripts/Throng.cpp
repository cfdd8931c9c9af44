// The crowded world: a field full of marches and battles, amid land that is settled as closely as it can be. "throng.full" makes
// 20,000 things, 1,000 marches and 20 battles, "throng.tenth" a tenth of each. "throng.show", for the player, lasts while he looks.
#include "sample/server/game/Script.h"
#include "sample/server/game/scripts/Lords.h"
#include "sample/server/game/scripts/Marches.h"

namespace sample {
namespace {

constexpr Place Field{500, 500};  // the middle of what one screen shows of it
constexpr double Sight = 260;
constexpr int Settlers = 20'000, Marches = 1'000, Battles = 20;

constexpr int32_t Companies[2][3] = {{121, 221, 421}, {922, 921, 521}};  // rows of sample/config/throng.json
constexpr int32_t Deployment = 100'101;                                  // which such rows have in place of a count

struct {
  int age = 0;
  std::vector<int64_t> things, lords;
} throng;

bool OnTheField(Place place) { return std::abs(place.x - Field.x) < 25 && std::abs(place.y - Field.y - 0.5) < 16.5; }

// The nearest to the field first.
std::vector<Place> Plots(World& world) {
  constexpr double Apart = 2.6;
  auto astray = [&] { return double(world.random() % 100) / 125 - 0.4; };
  auto isFree = [&](Place plot) {
    return world.ground.Room(plot) >= 1 && Distance(plot, world.Home()) > 40 && Distance(plot, World::TrialGround) > 14 &&
           !OnTheField(plot);
  };
  std::vector<Place> plots;
  for (double y = 20 - Sight; y < Sight - 20; y += Apart)
    for (double x = 20 - Sight; x < Sight - 20; x += Apart)
      if (const Place plot = Field + Place{x + astray(), y + astray()}; isFree(plot)) plots.push_back(plot);
  std::ranges::stable_sort(plots, {}, [](Place plot) { return std::max(std::abs(plot.x - Field.x), std::abs(plot.y - Field.y)); });
  return plots;
}

void Settle(World& world, Place plot) {
  const auto lot = int32_t(world.random() % 900);
  const Kind kind = lot % 10 < 2 ? Kind::Castle : lot % 10 < 8 ? Kind::Mine : Kind::Monster;
  const int64_t id = world.NextId(kind);
  throng.things.push_back(id);
  if (kind == Kind::Castle) throng.lords.push_back(id);
  auto fill = [&](MapObject& object) {
    if (kind == Kind::Castle) {
      auto& castle = *object.mutable_castle();
      castle.set_playerid(id);
      castle.set_playerserverid(ServerId);
      castle.set_playername("Lord " + std::to_string(id % 100'000));
      castle.set_race(1 + lot % 3);
      castle.set_lv(1 + lot % 25);
      Enlist(&castle, 2 + lot / 10 % 4);
    } else if (kind == Kind::Mine) {
      object.mutable_mine()->set_mineresid(101 + lot / 10 % 4 * 100 + lot % 3);
      object.mutable_mine()->set_mineremaincnt(5'000);
    } else {
      auto& monster = *object.mutable_monster();
      monster.set_monstertabid(1001 + lot % 3);
      monster.set_minlv(1);
      monster.set_maxlv(1);
      monster.set_direction(lot % 360);
      monster.mutable_showhp()->set_alivenum(100);
      monster.mutable_showhp()->set_totalnum(100);
      monster.set_status(MonsterStat_Stay);
      monster.set_birthtime(world.In(-600));
    }
  };
  world.Add(kind, plot, fill, id);
}

// To and fro along its lane, for ever.
void Turn(World& world, int64_t id, Place from, Place to) {
  world.Send(id, {from, to}, world.Find(id)->walk.speed, [&world, id, from, to] { Turn(world, id, to, from); });
}

void MarchOff(World& world, int number) {
  constexpr int Lanes = 29, PerLane = Marches / Lanes + 1;
  const int lane = number % Lanes;
  const double y = lane - 13.5, half = lane % 2 ? 22 : -22;
  const Place from = Field + Place{-half, y}, to = Field + Place{half, y};
  auto company = [&](MapObjectHMarch& march) {
    for (int32_t row : Companies[number / 10 % 2]) {
      ArmyInfo& soldiers = *march.add_solider();
      soldiers.set_soldierid(row);
      soldiers.set_soldiercnt(Deployment);
    }
  };
  throng.things.push_back(March(world, {.from = throng.lords[size_t(number) % throng.lords.size()],
                                        .speed = 1.2,
                                        .way = {Between(from, to, (number / Lanes + lane % 3 / 3.0) / PerLane), to},
                                        .fill = company,
                                        .arrived = [&world, from, to](int64_t id) { Turn(world, id, to, from); }}));
}

// The next begins as the last one's field is cleared.
void Feud(World& world, int number, int age) {
  if (age != throng.age) return;
  auto party = [&](int lord) {
    const Thing& castle = *world.Find(throng.lords[size_t(lord)]);
    return Party{castle.id, 0, castle.record.castle().allianceid(), castle.record.castle().playername()};
  };
  const double seconds = Wage(world, {.centre = Field + Place{(number % 5 - 2) * 9.0, number / 5 * 7.0 - 10},
                                      .attacker = party(2 * number),
                                      .defender = party(2 * number + 1),
                                      .seed = unsigned(number)});
  world.After(seconds + 1.5, [&world, number, age] { Feud(world, number, age); });
}

void Disperse(World& world) {
  for (int64_t id : throng.things) world.Remove(id);
  throng = {.age = throng.age + 1};
  world.Sight(World::UsualSight);
}

void Gather(World& world, int oneIn) {
  Disperse(world);
  world.Sight(Sight);
  const std::vector<Place> plots = Plots(world);
  for (int i = 0; i < Settlers; i += oneIn) Settle(world, plots.at(size_t(i)));
  for (int i = 0; i < Marches; i += oneIn) MarchOff(world, i);
  // Each has its rounds at a moment of its own.
  for (int i = 0; i < Battles; i += oneIn) world.After(i * 1.05, [&world, i, age = throng.age] { Feud(world, i, age); });
}

// Not long after the last player has left the land around it.
void DisperseUnseen(World& world, int age) {
  world.After(5, [&world, age] {
    if (age != throng.age) return;
    const bool seen = std::ranges::any_of(world.Viewers(), [](auto& viewer) { return Distance(viewer->view.center, Field) < 150; });
    seen ? DisperseUnseen(world, age) : Disperse(world);
  });
}

}  // namespace

CUE("throng.full") { Gather(world, 1); }
CUE("throng.tenth") { Gather(world, 10); }
CUE("throng.show") {
  if (!throng.things.empty()) return;
  Gather(world, 1);
  DisperseUnseen(world, throng.age);
}

}  // namespace sample
