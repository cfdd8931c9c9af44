/*
 * Splits reward texts into pairs of id and count, and number lists into integers. The grids are
 * kept in static maps under their source texts and handed out by reference; nothing is erased from
 * these maps, so the references stay valid. Convert2IntArray caches nothing and returns a new
 * vector.
 */
#include "config/TableConvertManager.h"

#include <map>
#include <stdexcept>

#include "host/base/Text.h"

using host::Split;

namespace SlgGame {

namespace {

using Grid = TableConvertManager::Grid;
const Grid Empty2dArray;

// Ids "a;b#c" with counts "1#2" give (a, 1), (b, 0), (c, 2) for all groups, and (a, 1), (b, 0) for
// the first alone. A count without an id is dropped.
Grid ConvertGroups(std::string_view id, std::string_view count, bool all) {
  auto idGroups = Split(id, "#"), countGroups = Split(count, "#");
  Grid grid;
  if (idGroups.size() != countGroups.size()) return grid;
  for (size_t group = 0; group < (all ? idGroups.size() : 1); ++group) {
    auto ids = Split(idGroups[group], ";"), counts = Split(countGroups[group], ";");
    for (size_t i = 0; i < ids.size(); ++i) grid.push_back({std::string(ids[i]), i < counts.size() ? std::string(counts[i]) : "0"});
  }
  return grid;
}

const Grid& ConvertItemReward(std::string_view id, std::string_view count, bool all) {
  // One cache for each value of `all`, since the same two texts have two results. An empty grid
  // from groups that don't match is kept as well.
  static std::map<std::pair<std::string, std::string>, Grid> caches[2];
  if (id.empty() || count.empty()) return Empty2dArray;
  auto [known, isNew] = caches[all].try_emplace({std::string(id), std::string(count)});
  if (isNew) known->second = ConvertGroups(id, count, all);
  return known->second;
}

}  // namespace

const Grid& TableConvertManager::ConvertTo2dArray(std::string_view value) {
  static std::map<std::string, Grid, std::less<>> cache;
  if (value.empty()) return Empty2dArray;
  if (auto known = cache.find(value); known != cache.end()) return known->second;
  Grid& grid = cache[std::string(value)];
  for (std::string_view part : Split(value, "#")) {
    auto pieces = Split(part, "_");
    grid.push_back({std::string(pieces[0]), pieces.size() > 1 ? std::string(pieces[1]) : "0"});
  }
  return grid;
}

const Grid& TableConvertManager::ConvertItemRewardTo2dArray(std::string_view id, std::string_view count) {
  return ConvertItemReward(id, count, false);
}

const Grid& TableConvertManager::ConvertItemRewardTo2dArrayAll(std::string_view id, std::string_view count) {
  return ConvertItemReward(id, count, true);
}

std::vector<int32_t> TableConvertManager::Convert2IntArray(std::string_view content, char separator) {
  std::vector<int32_t> numbers;
  // Empty content still has one part, the empty one, and so throws.
  for (std::string_view part : Split(content, {&separator, 1})) {
    auto number = host::ParseNumber<int32_t>(part);
    if (!number) throw std::invalid_argument("No number: " + std::string(part));
    numbers.push_back(*number);
  }
  return numbers;
}

}  // namespace SlgGame
