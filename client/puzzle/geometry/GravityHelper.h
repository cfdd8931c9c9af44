#pragma once
#include "puzzle/geometry/Position.h"

namespace Assets::AOTAssembly::Game::Link {

// Where a cell's chips flow under its gravity. Only the four straight sides are gravity: with any other nothing flows.
struct GravityHelper {
  static bool GetStraightFlowNext(Position pos, ESide side, Position& next);
  static bool GetDiagonalFlowNextLeft(Position pos, ESide side, Position& next);
  static bool GetDiagonalFlowNextRight(Position pos, ESide side, Position& next);

  // Nothing flows into a cell whose gravity would send it back.
  static bool IsStraightFlowEnabled(ESide cur, ESide next);
  static bool IsDiagonalFlowNextLeftEnabled(ESide cur, ESide next);
  static bool IsDiagonalFlowNextRightEnabled(ESide cur, ESide next);
};

}  // namespace Assets::AOTAssembly::Game::Link
