#include "sample/server/game/World.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <random>
#include <sstream>
#include <string>

namespace sample {
namespace {

constexpr double Speed = 120;  // of marches, a second
constexpr int MarchEvery = 4;  // castles

struct Site {
  Place place;
  std::vector<size_t> targets;  // sites that a march reaches in a straight line
};

// Where the land has room for a building, the player's place first; tools/land finds them.
std::vector<Site> ReadSites() {
  std::ifstream file(std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../../made/land/sites.txt");
  std::vector<Site> sites;
  for (std::string line; std::getline(file, line);) {
    std::istringstream words(line);
    double x = 0, z = 0;
    words >> x >> z;
    sites.push_back({{x * 100, z * 100}, {std::istream_iterator<size_t>(words), {}}});
  }
  if (sites.empty()) throw std::runtime_error("the land has no sites");
  return sites;
}

void Put(Place place, wire::SlgGame::Message::Vector2Msg& to) {
  to.set_x(int32_t(place.x));
  to.set_y(int32_t(place.y));
}

}  // namespace

bool View::Has(Place place) const { return std::abs(place.x - center.x) <= half && std::abs(place.y - center.y) <= half; }

World::World(double now) {
  std::mt19937 random(7);  // the same world every time
  auto add = [&](Thing::Type type, Place place) -> Thing& {
    int64_t id = int64_t(things_.size()) + 1;
    return things_.emplace_back(Thing{.id = id, .type = type, .owner = id, .place = place});
  };
  std::vector<Site> sites = ReadSites();
  for (const Site& site : sites) add(things_.empty() || random() % 5 < 2 ? Thing::Castle : Thing::Mine, site.place);
  for (size_t i = 0, castles = 0; i < sites.size(); ++i) {
    if (things_[i].type != Thing::Castle || castles++ % MarchEvery != 0) continue;
    for (size_t to : sites[i].targets) {
      Thing& march = add(Thing::March, sites[i].place);
      march.owner = things_[i].id;
      march.target = sites.at(to).place;
      Send(march, now);
      double gone = (march.reach - now) * double(random() % 1000) / 1000;
      march.start -= gone, march.reach -= gone;
      if (i > 0) break;  // only the player has several
    }
  }
}

void World::Send(Thing& march, double now) {
  march.start = now;
  march.reach = now + std::max(1.0, std::hypot(march.target.x - march.place.x, march.target.y - march.place.y) / Speed);
}

std::vector<const Thing*> World::Advance(double now) {
  std::vector<const Thing*> turned;
  for (Thing& thing : things_) {
    if (thing.type != Thing::March || thing.reach > now) continue;
    std::swap(thing.place, thing.target);
    thing.back = !thing.back;
    ++thing.version;
    Send(thing, now);
    turned.push_back(&thing);
  }
  return turned;
}

std::vector<const Thing*> World::Seen(const View& view, double now) const {
  std::vector<const Thing*> seen;
  for (const Thing& thing : things_)
    if (view.Has(At(thing, now))) seen.push_back(&thing);
  return seen;
}

const Thing* World::Find(int64_t id) const { return id < 1 || id > int64_t(things_.size()) ? nullptr : &things_[size_t(id - 1)]; }

Place World::At(const Thing& thing, double now) {
  if (thing.type != Thing::March) return thing.place;
  double way = std::clamp((now - thing.start) / (thing.reach - thing.start), 0.0, 1.0);
  return {std::lerp(thing.place.x, thing.target.x, way), std::lerp(thing.place.y, thing.target.y, way)};
}

void World::Describe(const Thing& thing, double now, MapObject& object) {
  using namespace wire::SlgGame::Message;
  auto& head = *object.mutable_objheader();
  head.mutable_simplemapobj()->set_objid(thing.id);
  head.mutable_simplemapobj()->set_version(thing.version);
  head.set_objtype(thing.type);
  head.set_serverid(1);
  Place place = At(thing, now);
  Put(place, *head.mutable_pos());
  std::string owner = "Lord " + std::to_string(thing.owner);
  switch (thing.type) {
    case Thing::Castle: {
      auto& castle = *object.mutable_castle();
      castle.set_playerid(thing.id);
      castle.set_lv(1 + int32_t(thing.id % 25));
      castle.set_playername(owner);
      castle.set_allianceid(1 + thing.id % 4);
      castle.set_alliancenick("ABCD"[thing.id % 4] + std::string("LN"));
      castle.set_playerserverid(1);
      break;
    }
    case Thing::Mine: {
      auto& mine = *object.mutable_mine();
      mine.set_mineresid(101 + 100 * int32_t(thing.id % 3));  // farms, sawmills and quarries
      mine.set_mineremaincnt(10'000);
      break;
    }
    case Thing::March: {
      auto& march = *object.mutable_hmarch();
      march.set_objid(thing.id);
      march.set_playerid(thing.owner);
      march.set_playername(owner);
      march.set_marchtype(HM_MINE);
      march.set_marchstate(thing.back ? HS_BACKING : HS_MOVING);
      auto& path = *march.mutable_path();
      Put(thing.place, *path.add_routepos());
      Put(thing.target, *path.add_routepos());
      Put(place, *path.mutable_pos());
      path.set_routeindex(0);
      path.set_speed(int32_t(Speed * 100));  // ten-thousandths of a unit
      path.set_reachtime(int32_t(std::ceil(thing.reach)));
      path.set_totaltime(int32_t(std::ceil(thing.reach - thing.start)));
      break;
    }
  }
}

}  // namespace sample
