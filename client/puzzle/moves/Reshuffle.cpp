/*
 * Rearranges chips until the board offers a swap that makes a line and, unless CanHasMatch allows
 * it, holds no finished line. The board is kept twice, as a list of chips and as a map of types,
 * and ExchangeChips changes both together. The two entry points return 0 if nothing had to be
 * done; otherwise CanShuffle decides whether to refuse with -1, to shuffle at random, or to search
 * for exchanges. Random shuffles that fail lead to DeStalemate, which places chips on purpose and
 * may shuffle again.
 */
#include "puzzle/moves/Reshuffle.h"

#include "puzzle/basics/Util.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

using Grids = Reshuffle::Grids;
using Map = Reshuffle::Map;
using Positions = Reshuffle::Positions;
using Pair = std::array<Position, 2>;

// CheckAndReshuffle makes at most 168 shuffles: 4 at first, and 4 after each of the 41 passes of
// DeStalemate.
constexpr int kAttempts = 4, kPasses = 41;
constexpr Position kDirections[] = {{0, -1}, {-1, 0}, {0, 1}, {1, 0}};
// The two others of a line, the farther one first.
constexpr Pair kLines[] = {{{{-1, 0}, {1, 0}}},  {{{0, -1}, {0, 1}}}, {{{-2, 0}, {-1, 0}}},
                           {{{0, -2}, {0, -1}}}, {{{2, 0}, {1, 0}}},  {{{0, 2}, {0, 1}}}};
// The same lines whole, in the order in which their chips are asked to make way.
constexpr Position kWholeLines[][3] = {{{-1, 0}, {0, 0}, {1, 0}},  {{0, -1}, {0, 0}, {0, 1}}, {{-1, 0}, {-2, 0}, {0, 0}},
                                       {{0, 0}, {0, -1}, {0, -2}}, {{0, 0}, {1, 0}, {2, 0}},  {{0, 0}, {0, 1}, {0, 2}}};

bool Movable(const MatchGrid* grid) { return grid->m_matchable && grid->reshuffleble; }
MatchGrid* At(Position pos, const Grids& grids) { return Reshuffle::GetChip(pos.X(), pos.Y(), grids); }
bool Fits(Position pos, int32_t type, const Map& map) { return Reshuffle::CanChipBeFillAt(pos.X(), pos.Y(), type, map); }
bool Playable(const Grids& grids, Map& map) {
  return Reshuffle::HasSwapMatch(grids, map) && !Reshuffle::HasDirectMatch(grids, map);
}

// Positions off the map fail the test, so callers may add offsets without checking the edge.
auto HasType(const Map& map, int32_t type) {
  return [&map, type](Position pos) { return map.Inside(pos) && map[pos] == type; };
}

auto Matchable(const Grids& list) {
  return [&list](Position pos) { return Reshuffle::IsValidForMatch(pos.X(), pos.Y(), list); };
}

// Does not test `pos` itself, so it also answers what would happen if a chip were put there. The
// place of the result within kLines matters to GetDirectMatch.
template <class Test>
const Pair* FindLine(Position pos, Test test) {
  for (const Pair& line : kLines)
    if (test(pos + line[0]) && test(pos + line[1])) return &line;
  return nullptr;
}

// Tries the square towards each straight side, made of that side and the next two turns; `pos` is
// neither tested nor returned.
template <class Test>
Positions FindSquare(Position pos, Test test) {
  for (ESide side : Util::StraightSides) {
    Positions square;
    for (int turn = 0; turn < 3; ++turn) {
      int2 offset = Util::SideOffset(Util::RotateSide(side, turn));
      square.push_back(pos.Transform(offset.x, offset.y));
    }
    if (std::ranges::all_of(square, test)) return square;
  }
  return {};
}

// Breaks lines and squares, on a map of only those chips that may move.
struct LineBreaker {
  // Only where the chip that leaves makes no new line.
  bool TrySwap(Position from, Position to) {
    int32_t type = copy[from];
    // `to` may lie off the map, as BreakAt passes neighbours unchecked, so Get has to come before
    // the plain index.
    if (!copy.Get(to) || copy[to] == type || Holds(locked, from) || Holds(locked, to)) return false;
    std::swap(copy[from], copy[to]);
    bool good = Fits(to, type, copy);
    // `copy` is already swapped here; this brings the chips and the real map in line with it.
    if (good) Reshuffle::ExchangeChips(*At(from, list), *At(to, list), map);
    else std::swap(copy[from], copy[to]);
    return good;
  }

  void BreakAt(Position pos) {
    // Empty cells are left out, since their 0 would form lines with other empty cells.
    Positions line = copy[pos] ? Reshuffle::GetDirectMatch(pos.X(), pos.Y(), copy[pos], copy) : Positions();
    if (line.empty()) return;
    for (Position member : line)
      for (Position direction : kDirections)
        if (TrySwap(member, member + direction)) return;
    // No neighbour would do, so the chip at `pos` tries to trade places with cells anywhere on the
    // map.
    for (int32_t x = 0; x < copy.Width(); ++x)
      for (int32_t y = 0; y < copy.Height(); ++y)
        if (TrySwap(pos, {x, y})) break;
  }

  const Grids& list;
  Map& map;
  const Positions& locked;
  // Must stay the last member, because it is built from `list` and `map`.
  Map copy = Reshuffle::ListToMap(list, map.Width(), map.Height());
};

}  // namespace

// Results serve as list indices, so onRand has to stay within 0 to n - 1; Shuffle throws on
// anything beyond the list.
int32_t Reshuffle::Rand(int32_t n) { return onRand ? onRand(n) : Util::GetRandom(n); }

int32_t Reshuffle::CheckAndReshuffle(const Grids& grids, Map& map) {
  m_recursionCount = 0;
  return HasSwapMatch(grids, map) ? 0 : DoReshuffle(grids, map);
}

int32_t Reshuffle::DoReshuffle(const Grids& grids, Map& map) {
  int32_t code = CanShuffle(grids, map);
  if (code == 1) {
    OnShuffle(grids, map);
    return 1;
  }
  const bool done = code == 5 && DeStalemateP2P(grids, map);
  return done ? 1 : -1;
}

int32_t Reshuffle::CheckAndDeStalemate(const Grids& grids, Map& map) {
  m_recursionCount = 0;
  if (Playable(grids, map)) return 0;
  int32_t code = CanShuffle(grids, map);
  const bool done = code == 1 ? DeStalemate(grids, map) : code == 5 && DeStalemateP2P(grids, map);
  return done ? 1 : -1;
}

// The first obstacle decides: 2 is a single chip, 3 fewer than two free cells, 4 two chips that
// are apart or both lack room, 5 no three chips of one type, 6 too few chips on the map, 7 no room
// for a line; 1 means go ahead. So 1212 gives 5, the one refusal after which the callers still try
// DeStalemateP2P.
int32_t Reshuffle::CanShuffle(const Grids& grids, Map& map) {
  if (grids.size() == 1) return 2;
  if (std::ranges::count_if(grids, &MatchGrid::m_isFreeCell) < 2) return 3;
  if (grids.size() == 2 && (!grids[0]->IsNeighbor(*grids[1]) || (!HasEnoughCell(*grids[0], map) && !HasEnoughCell(*grids[1], map))))
    return 4;
  if (FindSameColorForMatch(grids).size() < 3) return 5;
  if (!HasEnoughChip(map)) return 6;
  return HasEnoughCells(grids, map) ? 1 : 7;
}

// Tries each swap on the map and takes it back before it returns, so the map ends as it began.
// Only the chip that moved to `to` is checked; its partner is checked when its own turn comes as
// `from`.
bool Reshuffle::HasSwapMatch(const Grids& grids, Map& map) {
  for (const MatchGrid* grid : grids) {
    Position from = grid->Pos();
    if (!grid->m_isFreeCell || !grid->m_matchable || !map.Inside(from)) continue;
    for (Position direction : kDirections) {
      Position to = from + direction;
      MatchGrid* other = map.Inside(to) && map[to] != map[from] ? At(to, grids) : nullptr;
      if (!other || !other->m_isFreeCell) continue;
      std::swap(map[from], map[to]);
      bool line = !Fits(to, map[to], map);
      std::swap(map[from], map[to]);
      if (line) return true;
    }
  }
  return false;
}

bool Reshuffle::HasDirectMatch(const Grids& grids, const Map& map) {
  return std::ranges::any_of(grids,
                             [&](const MatchGrid* grid) { return grid->m_matchable && !Fits(grid->Pos(), grid->m_type, map); });
}

void Reshuffle::OnShuffle(const Grids& grids, Map& map) {
  for (int attempt = 0; attempt < kAttempts; ++attempt) {
    Shuffle(grids, map);
    if (HasSwapMatch(grids, map) && (CanHasMatch || !HasDirectMatch(grids, map))) return;
  }
  DeStalemate(grids, map);
}

void Reshuffle::Shuffle(const Grids& grids, Map& map) {
  for (MatchGrid* grid : grids) {
    if (!Movable(grid)) continue;
    // An unlucky draw of a chip that may not move is not repeated; the chip then stays where it
    // is.
    if (MatchGrid* other = grids.at(size_t(Rand(int32_t(grids.size())))); Movable(other)) ExchangeChips(*grid, *other, map);
  }
}

bool Reshuffle::DeStalemate(const Grids& grids, Map& map) {
  // OnShuffle and this method call each other, and this count is what ends the recursion. The two
  // entry points set it back to 0.
  if (m_recursionCount++ >= kPasses) return false;
  Grids movable;
  std::ranges::copy_if(grids, std::back_inserter(movable), &MatchGrid::reshuffleble);
  Positions same = FindSameColorForMatch(movable), target = FindCellsForMatch(movable, true);
  // Settles for cells that are not free when no free ones are found.
  if (target.empty()) target = FindCellsForMatch(movable, false);
  std::erase_if(same, [&](Position pos) { return Holds(target, pos); });
  for (size_t i = 0; i < std::min(same.size(), target.size()); ++i) ExchangeChips(*At(same[i], grids), *At(target[i], grids), map);
  // The target cells are locked, so that breaking up lines does not carry off the chips just
  // placed there.
  DeMatch(movable, map, target);
  if (!Playable(grids, map)) OnShuffle(grids, map);
  return true;
}

bool Reshuffle::DeStalemateP2P(const Grids& grids, Map& map) {
  // Keeps the first exchange of two movable chips, neither of them `busy`, after which `good` holds.
  auto tryPairs = [&](std::pair<size_t, size_t> busy, auto good) {
    auto free = [&](size_t i) { return i != busy.first && i != busy.second && grids[i]->reshuffleble; };
    for (size_t i = 0; i < grids.size(); ++i)
      for (size_t j = i + 1; free(i) && j < grids.size(); ++j) {
        if (!free(j)) continue;
        ExchangeChips(*grids[i], *grids[j], map);
        if (good(i, j)) return true;
        // The same exchange a second time restores both the chips and the map.
        ExchangeChips(*grids[i], *grids[j], map);
      }
    return false;
  };
  // Below each first exchange all second ones are tried before the next first one: with 10 movable
  // chips, up to 45 times 28. For 1231451, exchanging places 0 and 1 is not enough, but 4 and 6 on
  // top of it give 2131154, where one swap makes a line.
  return tryPairs({SIZE_MAX, SIZE_MAX}, [&](size_t i, size_t j) {
    return Playable(grids, map) || tryPairs({i, j}, [&](size_t, size_t) { return Playable(grids, map); });
  });
}

// Goes over the map once. The chip that comes back in a trade is not checked for new lines, so
// DeStalemate asks Playable afterwards.
void Reshuffle::DeMatch(const Grids& list, Map& map, const Positions& locked) {
  LineBreaker breaker{list, map, locked};
  for (int32_t x = 0; x < map.Width(); ++x)
    for (int32_t y = 0; y < map.Height(); ++y) breaker.BreakAt({x, y});
}

void Reshuffle::ExchangeChips(MatchGrid& g1, MatchGrid& g2, Map& map) {
  if (!map.Inside(g1.Pos()) || !map.Inside(g2.Pos())) throw std::out_of_range("A chip lies outside the map");
  // The map takes the types before the chips exchange theirs; the other way round it would write
  // the old ones back. The check above throws before anything has changed.
  map[g1.Pos()] = g2.m_type;
  map[g2.Pos()] = g1.m_type;
  g1.Exchange(g2);
}

MatchGrid* Reshuffle::GetChip(int32_t x, int32_t y, const Grids& grids) {
  auto found = std::ranges::find(grids, Position(x, y), &MatchGrid::Pos);
  return found == grids.end() ? nullptr : *found;
}

bool Reshuffle::IsValidForSwaped(int32_t x, int32_t y, const Grids& grids) {
  return std::ranges::any_of(grids, [&](const MatchGrid* grid) { return grid->Pos() == Position(x, y) && grid->m_isFreeCell; });
}

bool Reshuffle::IsValidForMatch(int32_t x, int32_t y, const Grids& grids) {
  return std::ranges::any_of(grids, [&](const MatchGrid* grid) { return grid->Pos() == Position(x, y) && grid->m_matchable; });
}

// Chips that cannot match are left out, so their cells look empty to all searches on the map.
Map Reshuffle::ListToMap(const Grids& grids, int32_t width, int32_t height) {
  Map map(width, height);
  for (const MatchGrid* grid : grids)
    if (grid->m_matchable && map.Inside(grid->Pos())) map[grid->Pos()] = grid->m_type;
  return map;
}

bool Reshuffle::CanChipBeFillAt(int32_t x, int32_t y, int32_t type, const Map& map) {
  return !FindLine({x, y}, HasType(map, type));
}

Positions Reshuffle::GetDirectMatch(int32_t x, int32_t y, int32_t type, const Map& map) {
  Position pos(x, y);
  if (const Pair* line = FindLine(pos, HasType(map, type))) {
    Positions match;
    // Works by index, so kWholeLines must keep the order of kLines.
    for (Position offset : kWholeLines[line - kLines]) match.push_back(pos + offset);
    return match;
  }
  // A square counts only where there is no line, and gets `pos` put in front, since the search
  // leaves it out.
  Positions match = GetChipInSquare(x, y, type, map);
  if (!match.empty()) match.insert(match.begin(), pos);
  return match;
}

Positions Reshuffle::GetChipInSquare(int32_t x, int32_t y, int32_t type, const Map& map) {
  return FindSquare({x, y}, HasType(map, type));
}

Positions Reshuffle::IsChipInSquareOut(int32_t x, int32_t y, const Grids& list) { return FindSquare({x, y}, Matchable(list)); }

// Asks only whether the cells around can hold matching chips, whatever types lie there now; gives
// two cells for a line, three for a square, or none.
Positions Reshuffle::CanCellFormMatch(int32_t x, int32_t y, const Grids& list) {
  Position pos(x, y);
  const Pair* line = FindLine(pos, Matchable(list));
  return line ? Positions{pos + (*line)[0], pos + (*line)[1]} : IsChipInSquareOut(x, y, list);
}

Positions Reshuffle::FindCellsForMatch(const Grids& list, bool checkSwaped) {
  // A random start that wraps round, so that the same corner of the board is not favoured each
  // time.
  auto start = size_t(Rand(int32_t(list.size())));
  for (size_t i = 0; i < list.size(); ++i) {
    const MatchGrid* item = list[(start + i) % list.size()];
    if (!Movable(item) || (checkSwaped && !item->m_isFreeCell)) continue;
    for (Position direction : kDirections) {
      Position to = item->Pos() + direction;
      // `to` is the cell where the line would close, and `item` the chip that would step into it.
      if (!(checkSwaped ? IsValidForSwaped : IsValid)(to.X(), to.Y(), list)) continue;
      Positions cells = CanCellFormMatch(to.X(), to.Y(), list);
      if (cells.empty()) continue;
      cells.insert(cells.begin(), item->Pos());
      return cells;
    }
  }
  return {};
}

Positions Reshuffle::FindSameColorForMatch(const Grids& list) {
  Positions same;
  for (size_t i = 0; i < list.size(); ++i) {
    if (!Movable(list[i])) continue;
    same.clear();
    for (size_t j = i + 1; j < list.size(); ++j) {
      if (list[j]->m_type == list[i]->m_type) same.push_back(list[j]->Pos());
      if (same.size() < 2) continue;
      // Two later chips come first and the one they equal last. When the search fails, fewer than
      // three are returned, so callers must look at the size.
      same.push_back(list[i]->Pos());
      return same;
    }
  }
  return same;
}

// The core of each shape lies to the left of the chip or below it. In 12121 the chip at x 3 is the
// first to pass: the two cells to its left are filled, and so is the one beyond them.
bool Reshuffle::HasEnoughCell(const MatchGrid& grid, const Map& map) {
  auto valid = [&](Position offset) { return map.Get(grid.Pos() + offset) != 0; };
  auto all = [&](std::initializer_list<Position> offsets) { return std::ranges::all_of(offsets, valid); };
  auto any = [&](std::initializer_list<Position> offsets) { return std::ranges::any_of(offsets, valid); };
  return (all({{-1, 0}, {-2, 0}}) && any({{-1, -1}, {-1, 1}, {-2, -1}, {-2, 1}, {-3, 0}})) || all({{0, -1}, {0, -2}}) ||
         (all({{-1, 0}, {0, -1}, {-1, -1}}) && any({{1, 0}, {1, -1}, {-2, 0}, {-2, -1}, {-1, 1}, {0, 1}, {-1, -2}, {0, -2}}));
}

// One chip with room is enough. In 10101 no chip has a filled neighbour, so this is false and
// CanShuffle gives 7.
bool Reshuffle::HasEnoughCells(const Grids& grids, const Map& map) {
  return std::ranges::any_of(grids, [&](const MatchGrid* grid) { return grid->reshuffleble && HasEnoughCell(*grid, map); });
}

bool Reshuffle::HasEnoughChip(const Map& map) {
  std::unordered_map<int32_t, int> counts;
  return std::any_of(map.begin(), map.end(), [&](int32_t type) { return ++counts[type] == 3; });
}

}  // namespace Assets::AOTAssembly::Game::Link
