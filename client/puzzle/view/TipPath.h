#pragma once
#include <vector>

#include "puzzle/geometry/Grid.h"

namespace Assets::AOTAssembly::Game::Link {

// A chain to show as a hint: the first of ten chips, looking from the top left, or else the first of the longest.
std::vector<Position> FindTipPath(const ChessBoard& chessBoard);

}  // namespace Assets::AOTAssembly::Game::Link
