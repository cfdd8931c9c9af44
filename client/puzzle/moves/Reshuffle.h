#pragma once
// Rearranges a picture of a board until a swap of two neighbours would make a line of three, while there is none yet.
// For the hot-update half: the running game shuffles with MatchExecuter.
//
// The picture is a list of chips, whose order counts, and a map of their types that agrees with it. Both are the
// caller's and are changed in place.
#include <optional>
#include <vector>

#include "host/base/Action.h"
#include "puzzle/geometry/Grid.h"
#include "puzzle/moves/MatchGrid.h"

namespace Assets::AOTAssembly::Game::Link {

class Reshuffle {
 public:
  using Grids = std::vector<MatchGrid*>;
  using Map = Grid<int32_t>;
  using Positions = std::vector<Position>;

  // Gives a number below its bound.
  void Init(Func<int32_t, int32_t> rand) { onRand = std::move(rand); }
  int32_t Rand(int32_t n);

  // 0 where nothing had to be done, 1 rearranged, -1 failed.
  int32_t CheckAndReshuffle(const Grids& grids, Map& map);
  int32_t CheckAndDeStalemate(const Grids& grids, Map& map);  // also breaks lines
  int32_t DoReshuffle(const Grids& grids, Map& map);

  // 1 where it can work. Else 2: one chip; 3: fewer than two free; 4: two that can't do; 5: no three of a type can be
  // moved; 6: no three of a type; 7: no room for a line.
  static int32_t CanShuffle(const Grids& grids, Map& map);
  static bool IsStalemate(const Grids& grids, Map& map) { return !HasSwapMatch(grids, map); }
  static bool HasSwapMatch(const Grids& grids, Map& map);
  static bool HasDirectMatch(const Grids& grids, const Map& map);

  // By chance a few times, then by hand.
  void OnShuffle(const Grids& grids, Map& map);
  void Shuffle(const Grids& grids, Map& map);
  // Lays out three of a type, and breaks lines. False after 41 passes from one entry point.
  bool DeStalemate(const Grids& grids, Map& map);
  // Tries every exchange, and every two.
  static bool DeStalemateP2P(const Grids& grids, Map& map);
  static void DeMatch(const Grids& list, Map& map, const Positions& locked);
  static void ExchangeChips(MatchGrid& g1, MatchGrid& g2, Map& map);

  static MatchGrid* GetChip(int32_t x, int32_t y, const Grids& grids);
  static bool IsValid(int32_t x, int32_t y, const Grids& grids) { return GetChip(x, y, grids); }
  static bool IsValidForSwaped(int32_t x, int32_t y, const Grids& grids);
  static bool IsValidForMatch(int32_t x, int32_t y, const Grids& grids);
  static bool IsValidCell(int32_t x, int32_t y, const Map& map) { return map.Get({x, y}) != 0; }
  // Of the matchable chips.
  static Map ListToMap(const Grids& grids, int32_t width, int32_t height);

  // That type would make no line there. Squares are no lines.
  static bool CanChipBeFillAt(int32_t x, int32_t y, int32_t type, const Map& map);
  // The line or the square that it is part of.
  static Positions GetDirectMatch(int32_t x, int32_t y, int32_t type, const Map& map);
  static bool IsChipInSquare(int32_t x, int32_t y, int32_t type, const Map& map) {
    return !GetChipInSquare(x, y, type, map).empty();
  }
  // Its three partners in a square: of that type, or just matchable.
  static Positions GetChipInSquare(int32_t x, int32_t y, int32_t type, const Map& map);
  static Positions IsChipInSquareOut(int32_t x, int32_t y, const Grids& list);
  // Matchable partners that could make a line or a square with that position.
  static Positions CanCellFormMatch(int32_t x, int32_t y, const Grids& list);
  // A chip, and such partners of a position beside it; empty for none. Always one draw.
  Positions FindCellsForMatch(const Grids& list, bool checkSwaped);
  static Positions FindSameColorForMatch(const Grids& list);

  static bool HasEnoughCell(const MatchGrid& grid, const Map& map);
  static bool HasEnoughCells(const Grids& grids, const Map& map);
  static bool HasEnoughChip(const Map& map);

  // A shuffle may end with a line on the board.
  bool CanHasMatch = false;

 private:
  Func<int32_t, int32_t> onRand;
  int32_t m_recursionCount = 0;
};

}  // namespace Assets::AOTAssembly::Game::Link
