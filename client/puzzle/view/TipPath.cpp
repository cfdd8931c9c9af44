/*
 * Searches depth first for a chain of one colour with at most one bonus chip, from one start cell
 * after another. Cells are taken off a colour grid as the path enters them and put back as it
 * retreats.
 */
#include "puzzle/view/TipPath.h"

#include "puzzle/board/ChessBoard.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

constexpr size_t kLongEnough = 10;
// The order decides which chain is found: straight steps are tried before diagonal ones.
constexpr Position kSteps[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}, {-1, 1}, {1, 1}, {-1, -1}, {1, -1}};

// Any for a bonus chip.
EColor ColorOf(const Cell& cell) {
  if (cell.IsEmpty()) return ColorNone;
  return cell.FirstChip()->ChipType() == CtBonus ? Any : cell.GetColor();
}

struct Search {
  // True once it is long enough.
  bool From(Position pos, EColor color, bool usedBonus) {
    EColor found = board.Get(pos);
    if (found == ColorNone || (found == Any ? usedBonus : found != color)) return false;
    path.push_back(pos);
    // Strictly longer, so that of equal chains the first stays. In "r3r5rr" the start at 0 reaches
    // three chips, the start at 2 then four.
    if (path.size() > longest.size()) longest = path;
    if (path.size() == kLongEnough) return true;
    board[pos] = ColorNone;
    for (Position step : kSteps)
      if (From(pos + step, color, usedBonus || found == Any)) return true;
    board[pos] = found;
    path.pop_back();
    return false;
  }

  Grid<EColor> board;  // without the cells of the path
  std::vector<Position> path, longest;
};

}  // namespace

std::vector<Position> FindTipPath(const ChessBoard& chessBoard) {
  Search search{{chessBoard.Width(), chessBoard.Height()}};
  for (const Cell* cell : chessBoard.AllCells())
    if (cell) search.board[cell->Pos] = ColorOf(*cell);
  for (int32_t y = chessBoard.Height() - 1; y >= 0; --y)
    for (int32_t x = 0; x < chessBoard.Width(); ++x)
      if (search.From({x, y}, search.board[{x, y}], false)) return search.longest;
  return search.longest;
}

}  // namespace Assets::AOTAssembly::Game::Link
