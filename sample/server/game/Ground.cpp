#include "sample/server/game/Ground.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <queue>
#include <sstream>
#include <unordered_map>

namespace sample {
namespace {

constexpr int Size = 1400;
constexpr size_t MaxSearched = 60'000;  // places; a way that needs more is refused

int CellOf(Place place) { return int(std::lround(place.y)) * Size + int(std::lround(place.x)); }
Place PlaceOf(int cell) { return {double(cell % Size), double(cell / Size)}; }

}  // namespace

Ground::Ground() : room_(Size * Size, 0) {
  auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../../made/land";
  std::ifstream file(folder / "sites.txt");
  for (std::string line; std::getline(file, line);) {
    std::istringstream words(line);
    Place place;
    words >> place.x >> place.y;
    sites_.push_back({place, {std::istream_iterator<size_t>(words), {}}});
  }
  if (sites_.empty() || !std::ifstream(folder / "room.bytes", std::ios::binary).read(room_.data(), Size * Size))
    throw std::runtime_error("the land has not been made");
}

unsigned char Ground::At(Place place) const {
  bool inside = place.x >= 0 && place.y >= 0 && place.x <= Size - 1 && place.y <= Size - 1;
  return inside ? static_cast<unsigned char>(room_[size_t(CellOf(place))]) : 0;
}

double Ground::Room(Place place) const { return ((At(place) & 127) - 1) / 4.0; }

bool Ground::Straight(Place from, Place to) const {
  double far = Distance(from, to);
  for (double gone = 1; gone < far; gone += 0.5)
    if (Room(Between(from, to, gone / far)) < 0) return false;
  return true;
}

std::vector<Place> Ground::Way(Place from, Place to) const {
  if (Room(from) < 0 || Room(to) < 0) return {};
  if (Straight(from, to)) return {from, to};

  // A* from the goal, so that following the steps leads forwards.
  struct Step {
    double cost;
    int next;
  };
  const int start = CellOf(from), goal = CellOf(to);
  std::unordered_map<int, Step> steps{{goal, {0, goal}}};
  std::priority_queue<std::pair<double, int>, std::vector<std::pair<double, int>>, std::greater<>> open;
  for (open.push({0, goal}); !steps.contains(start);) {
    if (open.empty() || steps.size() > MaxSearched) return {};
    int cell = open.top().second;
    open.pop();
    for (Place aside : {Place{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}}) {
      Place place = PlaceOf(cell) + aside;
      if (Room(place) < 0) continue;
      Step step{steps[cell].cost + Distance(aside, {}), cell};
      if (steps.try_emplace(CellOf(place), step).second) open.push({step.cost + Distance(place, from), CellOf(place)});
    }
  }
  std::vector<Place> way{from};
  for (int cell = start; cell != goal; cell = steps[cell].next)
    if (!Straight(way.back(), PlaceOf(steps[cell].next))) way.push_back(PlaceOf(cell));
  way.push_back(to);
  return way;
}

}  // namespace sample
