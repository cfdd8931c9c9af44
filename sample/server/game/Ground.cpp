/*
 * Loads the sites, the bridges and a square grid with one byte per cell, and finds ways across it.
 * `Way` tries the cheap answers first: a start on a bridge, then a straight line. Only then does
 * it search the grid from the goal back to the start, and afterwards it straightens the steps into
 * few corners. Nothing changes after the constructor.
 */
#include "sample/server/game/Ground.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <numbers>
#include <queue>
#include <sstream>

namespace sample {
namespace {

constexpr int Size = 1400;

// Cells are numbered row by row after rounding: x 3, y 2 is cell 2803. The place must lie on the
// grid, which callers make sure of through `At` or `Room`.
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
    // The rest of the line is read as the site's targets, however many there are.
    sites_.push_back({place, {std::istream_iterator<size_t>(words), {}}});
  }
  std::ifstream bridges(folder / "bridges.txt");
  for (Place bank, other; bridges >> bank.x >> bank.y >> other.x >> other.y;) bridges_.emplace_back(bank, other);
  // A grid file shorter than the full square fails the read, and so counts as not made.
  if (sites_.empty() || !std::ifstream(folder / "room.bytes", std::ios::binary).read(room_.data(), Size * Size))
    throw std::runtime_error("the land has not been made");
}

unsigned char Ground::At(Place place) const {
  bool inside = place.x >= 0 && place.y >= 0 && place.x <= Size - 1 && place.y <= Size - 1;
  // Off the map is 0, which `Room` turns into -0.25, so the edge blocks like water.
  return inside ? static_cast<unsigned char>(room_[size_t(CellOf(place))]) : 0;
}

// The top bit marks woods and is masked out. The other seven count quarters from one: 0 gives
// -0.25, 1 gives 0, 9 gives 2.
double Ground::Room(Place place) const { return ((At(place) & 127) - 1) / 4.0; }

bool Ground::Straight(Place from, Place to) const {
  double far = Distance(from, to);
  // Neither end is tested, so `Way` checks them itself. For equal places the loop doesn't run, and
  // nothing is divided by zero.
  for (double gone = 1; gone < far; gone += 0.5)
    if (Room(Between(from, to, gone / far)) < 0) return false;
  return true;
}

std::vector<Place> Ground::Way(Place from, Place to) const {
  // Who turns around on a bridge leaves it at one of its ends.
  for (auto [bank, other] : bridges_)
    if (Distance(bank, from) + Distance(from, other) < Distance(bank, other) + 0.1 && from != bank && from != other) {
      // The two distances add up to the bridge's length only for a place on it. Leaving out the
      // ends themselves keeps this call from matching the same bridge again.
      std::vector<Place> way = Way(bank, to);
      // If the way from the bank crosses this very bridge, the bank is replaced by the start, and
      // nobody walks back to it first.
      if (way.size() > 1 && way[1] == other) way[0] = from;
      else if (!way.empty()) way.insert(way.begin(), from);
      return way;
    }
  if (Room(from) < 0 || Room(to) < 0) return {};
  if (Straight(from, to)) return {from, to};

  // From the goal, so that following the steps leads forwards. It hurries towards the start: a way need not be the shortest.
  constexpr double Haste = 1.5;
  const int start = CellOf(from), goal = CellOf(to);
  // For each cell the next one towards the goal, or -1 while it hasn't been reached. The goal
  // points to itself.
  std::vector<int> next(room_.size(), -1);
  std::priority_queue<std::tuple<double, double, int>, std::vector<std::tuple<double, double, int>>, std::greater<>> open;
  auto reach = [&](Place place, double cost, int after) {
    // The first step to reach a cell keeps it, even if a cheaper one comes later. `Room` is asked
    // first, as it also keeps the index on the grid.
    if (Room(place) < 0 || next[size_t(CellOf(place))] >= 0) return;
    next[size_t(CellOf(place))] = after;
    open.emplace(cost + Haste * Distance(place, from), cost, CellOf(place));
  };
  for (reach(to, 0, goal); next[size_t(start)] < 0;) {
    if (open.empty()) return {};
    const auto [guess, cost, cell] = open.top();
    const Place here = PlaceOf(cell);
    open.pop();
    for (Place aside : {Place{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) reach(here + aside, cost + 1, cell);
    for (Place aside : {Place{1, 1}, {1, -1}, {-1, 1}, {-1, -1}}) reach(here + aside, cost + std::numbers::sqrt2, cell);
    // A bridge is a single step between its banks, whatever lies below. It is only found from a
    // cell exactly on a bank, so banks need whole coordinates.
    for (auto [bank, other] : bridges_)
      if (here == bank || here == other) reach(here == bank ? other : bank, cost + Distance(bank, other), cell);
  }

  std::vector<Place> way{from};
  // A corner is set at the last cell before the straight line from the previous corner breaks.
  for (int cell = start; cell != goal; cell = next[size_t(cell)])
    if (!Straight(way.back(), PlaceOf(next[size_t(cell)]))) way.push_back(PlaceOf(cell));
  way.push_back(to);
  // Along a bent shore many of these corners can be cut.
  for (size_t i = 0; i + 2 < way.size(); ++i)
    for (size_t last = way.size() - 1; last > i + 1; --last)
      if (Straight(way[i], way[last])) {
        // `last` comes from the far end, so the longest cut is taken: with `i` 0 and `last` 3,
        // corners 1 and 2 go.
        way.erase(way.begin() + ptrdiff_t(i) + 1, way.begin() + ptrdiff_t(last));
        break;
      }
  return way;
}

}  // namespace sample
