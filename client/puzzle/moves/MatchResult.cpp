/*
 * Turns a chain's positions into board cells; the chain's own are cached, its neighbours are
 * searched afresh on each call.
 */
#include "puzzle/moves/MatchResult.h"

#include "puzzle/board/ChessBoard.h"
#include "puzzle/level/Level.h"

namespace Assets::AOTAssembly::Game::Link {

const CellList& MatchResult::GetCells() {
  if (!_cells) std::erase(_cells.emplace(Level->ChessBoard()->GetCells(CellPoss)), nullptr);
  return *_cells;
}

CellList MatchResult::GetNeighborDesCells() const {
  CellList cells;
  for (Position pos : CellPoss)
    for (Position beside : pos.Neighbors()) {
      Cell* cell = Level->ChessBoard()->GetCell(beside);
      // The count keeps out duplicates: a stone that touches two chain cells is listed once.
      if (cell && cell->TakesMatchDamage() && !cell->HasFlag(eCellFlag::MatchDirty) && !std::ranges::count(cells, cell))
        cells.push_back(cell);
    }
  return cells;
}

}  // namespace Assets::AOTAssembly::Game::Link
