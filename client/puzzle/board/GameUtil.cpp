/*
 * Tells whether two cells can be swapped for a match right now, and lists a column of the board,
 * without changing either.
 */
#include "puzzle/board/GameUtil.h"

#include "puzzle/board/ChessBoard.h"
#include "puzzle/level/Level.h"

namespace Assets::AOTAssembly::Game::Link {

bool GameUtil::IsSwapMatchState(const Cell* cell) {
  // Null is turned away here, so IsSwapMatch can pass on what GetCell gives it untested.
  if (!cell || cell->HasFlag(eCellFlag::BlockSwap | eCellFlag::BlockMatch | eCellFlag::DestroyProtect)) return false;
  return cell->State() == eCellState::None || cell->State() == eCellState::Pause || cell->State() == eCellState::Filled;
}

bool GameUtil::IsSwapMatch(const Level* level, Position fromPos, Position toPos) {
  if (!level) return false;
  Cell *from = level->ChessBoard()->GetCell(fromPos), *to = level->ChessBoard()->GetCell(toPos);
  return IsSwapMatchState(from) && IsSwapMatchState(to) && Cell::IsMatch(from, to);
}

CellList GameUtil::GetCellsByColumNum(const Level* level, int32_t columIndex) {
  const Grid<Cell*>& grid = level->ChessBoard()->AllCells();
  CellList cells;
  // A column outside the grid fails the first test and gives an empty list.
  for (Position pos(columIndex, 0); grid.Inside(pos); pos = pos.Up()) cells.push_back(grid[pos]);
  return cells;
}

}  // namespace Assets::AOTAssembly::Game::Link
