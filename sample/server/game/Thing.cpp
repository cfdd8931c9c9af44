/*
 * Turns a map object into the message that clients get, and works out where walkers are. Describe
 * starts from the stored record and lays the id, version, current place and path over it. Walk::At
 * derives the place from the start time and speed, so nothing has to be updated as time passes.
 */
#include "sample/server/game/Thing.h"

#include "sample/server/ServerLife.h"

namespace sample {

int32_t FirstVersion() {
  // Tenths of a second, kept below 1e9 so that they fit an int32_t: 1,700,000,012.5 s gives 125.
  static const auto first = int32_t(std::fmod(ServerLife::Now(), 1e8) * 10);
  return first;
}

void Put(Place place, Vector2Msg* to) {
  to->set_x(int32_t(std::lround(place.x * 100)));
  to->set_y(int32_t(std::lround(place.y * 100)));
}

Place PlaceOf(const Vector2Msg& place) { return {place.x() / 100.0, place.y() / 100.0}; }

double Walk::Length() const {
  double length = 0;
  for (size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
  return length;
}

std::pair<Place, int> Walk::At(double now) const {
  double left = std::max(now - start, 0.0) * speed;
  for (size_t i = 0; i + 1 < points.size(); ++i) {
    double leg = Distance(points[i], points[i + 1]);
    // Strictly less, so a leg of no length is passed over and never divides by zero.
    if (left < leg) return {Between(points[i], points[i + 1], left / leg), int(i)};
    left -= leg;
  }
  return {points.back(), int(points.size()) - 1};
}

void Thing::Describe(double now, MapObject* object) const {
  *object = record;
  auto& head = *object->mutable_objheader();
  head.mutable_simplemapobj()->set_objid(id);
  head.mutable_simplemapobj()->set_version(version);
  head.set_objtype(int(kind));
  head.set_serverid(ServerId);
  head.set_mapconfid(MapConfId);
  Put(At(now), head.mutable_pos());
  if (walk.points.empty()) return;

  // Whatever walks and isn't a monster has its path in the march part.
  auto& path = kind == Kind::Monster ? *object->mutable_monster()->mutable_routeinfo() : *object->mutable_hmarch()->mutable_path();
  for (Place point : walk.points) Put(point, path.add_routepos());
  Put(At(now), path.mutable_pos());
  path.set_routeindex(walk.At(now).second);
  path.set_speed(int32_t(std::lround(walk.speed * 10'000)));
  path.set_reachtime(int32_t(std::ceil(walk.Reach())));
  path.set_totaltime(int32_t(std::ceil(walk.Reach() - walk.start)));
}

bool View::Has(const Thing& thing, double now) const {
  if (thing.kind != Kind::Line) return Has(thing.At(now));
  const auto& points = thing.record.marchline().pathpoint();
  for (int i = 0; i + 1 < points.size(); ++i) {
    Place from = PlaceOf(points[i]), to = PlaceOf(points[i + 1]);
    // Tries a spot every 4 units from the start of the leg.
    for (double gone = 0, far = Distance(from, to); gone < far; gone += 4)
      if (Has(Between(from, to, gone / far))) return true;
  }
  return false;
}

}  // namespace sample
