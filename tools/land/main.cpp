// land: makes the sample's world map in the current folder. See README.md.
#include <cstdio>
#include <random>
#include <sstream>

#include "tools/land/Catalogue.h"
#include "tools/land/Navigation.h"

using namespace land;

namespace {

// The player's first.
std::vector<vec2> FindSites(const Land& land, std::mt19937& chance) {
  constexpr float kApart = 12;
  std::vector<vec2> sites{kHome};
  for (float z = 0; z < kSize; z += kApart)
    for (float x = 0; x < kSize; x += kApart) {
      vec2 place{x + 2 + float(chance() % 8), z + 2 + float(chance() % 8)};
      if (land.Room(place) > 3.5f && land.road(place) > 3 && glm::distance(place, kHome) > 6) sites.push_back(place);
    }
  return sites;
}

// A line a site: x, z, and up to three sites that a march reaches from there in a straight line.
std::string Sites(const Land& land, std::mt19937& chance) {
  const std::vector<vec2>& sites = land.sites;
  auto reaches = [&](vec2 from, vec2 to) {
    float far = glm::distance(from, to);
    if (far < 14 || far > 36) return false;
    for (float gone = 0; gone < far; ++gone)
      if (land.Room(glm::mix(from, to, gone / far)) < 0) return false;
    return true;
  };
  std::string text;
  for (vec2 site : sites) {
    std::vector<size_t> all, some;
    for (size_t i = 0; i < sites.size(); ++i)
      if (reaches(site, sites[i])) all.push_back(i);
    std::ranges::sample(all, std::back_inserter(some), 3, chance);
    text += std::to_string(int(site.x)) + " " + std::to_string(int(site.y));
    for (size_t target : some) text += " " + std::to_string(target);
    text += "\n";
  }
  return text;
}

// For the server, a byte a whole place, row by row: 0 where it is blocked, else 1 and its room in quarters; 128 more in a wood.
std::string Room(const Land& land) {
  std::string bytes;
  for (int z = 0; z < kSize; ++z)
    for (int x = 0; x < kSize; ++x) {
      float room = land.Room(vec2(x, z));
      bytes += char(room < 0 ? 0 : 1 + int(std::min(room, 30.0f) * 4) + (land.wood(vec2(x, z)) > 0 ? 128 : 0));
    }
  return bytes;
}

// A line a bridge: x and z of its ends.
std::string Bridges(const Land& land) {
  std::ostringstream text;
  for (auto [from, to] : land.bridges) text << from.x << " " << from.y << " " << to.x << " " << to.y << "\n";
  return text.str();
}

// The instance map: a field with a pond and a hill.
Land::Kind Arena(vec2 place) {
  if (glm::distance(place, vec2(60, 120)) < 22) return Land::Kind::Fresh;
  return glm::distance(place, vec2(140, 70)) < 30 ? Land::Kind::Mountain : Land::Kind::Open;
}

}  // namespace

int main() try {
  Land land;
  if (land.Room(kHome) < 8) throw std::runtime_error("the player's castle has no room");
  std::mt19937 chance(7);
  land.sites = FindSites(land, chance);
  Catalogue catalogue;
  MakeTerrain(land, catalogue);
  MakePlants(land, catalogue);
  catalogue.Save();
  Write("content/land/movecity_walkable_navmesh.bytes", BakeNavigation(kSize, [&](vec2 place) { return land.KindAt(place); }));
  Write("content/land/instance_walkable_navmesh.bytes", BakeNavigation(200, Arena));
  Write("sites.txt", Sites(land, chance));
  Write("room.bytes", Room(land));
  Write("bridges.txt", Bridges(land));
} catch (const std::exception& error) {
  std::fprintf(stderr, "land: %s\n", error.what());
  return 1;
}
