#pragma once
#include "puzzle/basics/LogicDelegates.h"

namespace Assets::AOTAssembly::Game::Link {

struct GameUtil {
  // It rests, and nothing in it forbids a swap or a match.
  static bool IsSwapMatchState(const Cell* cell);
  static bool IsSwapMatch(const Level* level, Position fromPos, Position toPos);
  // From the bottom, with none for holes.
  static CellList GetCellsByColumNum(const Level* level, int32_t columIndex);
};

}  // namespace Assets::AOTAssembly::Game::Link
