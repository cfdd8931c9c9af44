#pragma once
// One object of the sample's map. Its record is what the clients get; the world adds version, place and path on sending.
#include <cstdint>
#include <functional>
#include <vector>

#include "game/map_sync.pb.h"
#include "sample/server/game/Ground.h"

namespace sample {

using namespace wire::SlgGame::Message;

constexpr int ServerId = 1;
constexpr char MapConfId[] = "1";
constexpr int64_t PlayerId = 100'001;  // and that of his castle: every lord has his castle's id
constexpr int Success = 100'200;

// As an id holds them: kind x 100,000 + n.
enum class Kind {
  Castle = 1,
  March = 2,
  Mine = 3,
  Monster = 4,
  Trap = 10,
  City = 14,
  CityFlag = 15,
  AllianceBuilding = 19,
  Bounty = 21,
  Line = 28,
  WormTower = 30,
  WormVortex = 31,
  Arsenal = 32,
  Drop = 33,
};

// Messages give places in hundredths.
void Put(Place place, Vector2Msg* to);
Place PlaceOf(const Vector2Msg& place);

struct Walk {
  std::vector<Place> points;    // none for what has never walked
  double start = 0, speed = 0;  // seconds since 1970; units a second
  std::function<void()> arrived;

  double Length() const;
  double Reach() const { return start + Length() / speed; }
  // The place at that time, and the last point passed.
  std::pair<Place, int> At(double now) const;
};

// Each server begins with another one, so that its clients take nothing that they know of the last for the same.
int32_t FirstVersion();

struct Thing {
  int64_t id = 0;
  Kind kind{};
  Place place;
  MapObject record;
  int32_t version = FirstVersion();
  Walk walk;

  Place At(double now) const { return walk.points.empty() ? place : walk.At(now).first; }
  // These reach the player by messages of their own, wherever he looks.
  bool IsOwnMarch() const { return kind == Kind::March && record.hmarch().playerid() == PlayerId; }
  void Describe(double now, MapObject* object) const;
};

// The part of the map that a player looks at.
struct View {
  Place center;
  double half = -1;  // of its width and height

  bool Has(Place place) const { return std::abs(place.x - center.x) <= half && std::abs(place.y - center.y) <= half; }
  bool Has(const Thing& thing, double now) const;
};

}  // namespace sample
