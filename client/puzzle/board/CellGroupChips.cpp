/*
 * Passes a running fall on from one cell's chips to another's with its speed and overshoot, and
 * puts the configured starting values back when the fall is over.
 */
#include "puzzle/board/CellGroupChips.h"

#include "puzzle/basics/Match3Config.h"

namespace Assets::AOTAssembly::Game::Link {

ChipList CellGroupChips::Chips() const {
  ChipList chips;
  for (ICellChip* chip : chips_) chips.push_back(chip);
  return chips;
}

void CellFallingChips::FallingFrom(ICellFallingProcess& falling, bool) {
  IsCompleted = false;
  Param = falling.Param;
  Speed = falling.Speed;
  Acceleration = falling.Acceleration;
  FallingOverDist = falling.FallingOverDist;
  falling.NextFalling = this;
  PreFalling = &falling;
}

void CellFallingChips::ResetFallingState() {
  const Match3Config& config = Match3Config::Instance();
  Speed = float(config.ChipFallingSpeed);
  Acceleration = float(config.ChipSpawnAccelerationAdditive);
  FallingDist = FallingOverDist = 0;
  CompletedPercent = 0;
  Param = nullptr;
  // The partner's pointer back here is cleared too, or it would go on pointing at a fall that was
  // reset.
  if (PreFalling) std::exchange(PreFalling, nullptr)->NextFalling = nullptr;
  if (NextFalling) std::exchange(NextFalling, nullptr)->PreFalling = nullptr;
}

}  // namespace Assets::AOTAssembly::Game::Link
