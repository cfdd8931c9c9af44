#pragma once
#include <optional>

#include "puzzle/basics/LogicDelegates.h"

namespace Assets::AOTAssembly::Game::Link {

// One chain, and the bonus chip that it leaves behind.
class MatchResult {
 public:
  // Those that the board has; looked up once.
  const CellList& GetCells();
  // Cells beside the chain that suffer from it, and that no step has claimed.
  CellList GetNeighborDesCells() const;

  Link::Level* Level = nullptr;
  EBonusType BonusType = BonusNone;
  std::vector<Position> CellPoss;
  Position GenerateBonusPos;
  EColor Color = ColorNone;

 private:
  std::optional<CellList> _cells;
};

}  // namespace Assets::AOTAssembly::Game::Link
