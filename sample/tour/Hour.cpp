#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "sample/tour/frame/AtTheBattle.h"

using host::Vec2;
using host::Vec3;
using sample::AtTheBattle;
using sample::Census;
using sample::Tour;

namespace {

constexpr float kFrame = 0.25f;  // or the hour would take a quarter of one

// About a minute, through all that the server's stories do meanwhile.
void Round(Tour& tour, AtTheBattle& at) {
  sample::OnTheMap& map = at.map;
  auto lookAt = [&](Vec3 place, float distance, float seconds) {
    map.Camera().ResetPos(place, distance);
    for (; seconds > 0; seconds -= kFrame) tour.Frame(kFrame);
  };
  lookAt(at.field, 30, 22);
  for (Vec2 way : {Vec2(200, 0), {0, 120}, {-200, 0}, {0, -120}}) tour.Drag(tour.Middle() - way, tour.Middle() + way, 0.15f);
  for (float distance : {60, 11, 220, 515}) lookAt(map.kHome, distance, 4);
  // The same places each time: new ground is kept once it has been seen, which only the map's size limits.
  for (Vec3 view : {Vec3(300, 900, 120), {1100, 1000, 45}, {1000, 250, 120}, {350, 400, 45}})
    lookAt({view.x, map.kHome.y, view.y}, view.z, 3);
  lookAt(map.kHome, 40, 6);
}

// Of each kind the least after any round: what happens to go on at that moment doesn't count. With restarts it is taken at the
// list of worlds, where nothing goes on.
using Floors = std::array<int64_t, Census::kKinds>;

Floors TenMinutes(Tour& tour, std::optional<AtTheBattle>& at, int untilMinute, bool restarts) {
  Floors floors;
  floors.fill(std::numeric_limits<int64_t>::max());
  while (host::Clock::RealTime() < float(untilMinute) * 60) {
    Round(tour, *at);
    if (restarts) tour.Restart();
    const Census now = Census::Take();
    if (restarts) at.emplace(tour);
    for (size_t kind = 0; kind < floors.size(); ++kind) floors[kind] = std::min(floors[kind], now.Sum(Census::Kind(kind)));
  }
  std::string line = Format("hour: {0} minutes", untilMinute);
  for (size_t kind = 0; kind < floors.size(); ++kind) line += Format(", {0} {1}", floors[kind], Census::NameOf(Census::Kind(kind)));
  std::puts(line.c_str());
  return floors;
}

void CheckLevel(Tour& tour, const Floors& before, const Floors& after, const char* when) {
  for (size_t kind = 0; kind < before.size(); ++kind) {
    tour.Check(after[kind] <= before[kind] + before[kind] * 2 / 100 + 2,
               Format("{0} level off {1}: {2} became {3}", Census::NameOf(Census::Kind(kind)), when, before[kind], after[kind]));
  }
}

}  // namespace

// A restart would hide what piles up within a game, so the first forty minutes have none.
STOP_BY_HAND(hour, "an hour of roaming, battles and restarts: what the game holds levels off") {
  std::optional<AtTheBattle> at(tour);
  at->map.Cue("stories");
  std::map<int, Floors> by;
  for (int minute = 10; minute <= 60; minute += 10) by[minute] = TenMinutes(tour, at, minute, minute > 40);
  CheckLevel(tour, by[30], by[40], "within one game");
  CheckLevel(tour, by[50], by[60], "over restarts");
}
