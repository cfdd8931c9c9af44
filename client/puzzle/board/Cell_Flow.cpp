// Walls, and which cells chips can still reach.
#include "puzzle/board/Cell.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/board/Chips.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

using enum eCellFlag;

// Flags set and removed here carry this one source, so adding and taking away a block have to name
// the same one.
constexpr auto kByFlow = Cell::FlagSource::Other;
// This numbering is shared by kWalls, GetWall, the bits of a wall mask and Position::Direction, so
// the order can't change in one place alone.
constexpr int kUp = 0, kRight = 1, kDown = 2, kLeft = 3;
constexpr eCellFlag kWalls[] = {UpWall, RightWall, DownWall, LeftWall};

// Left is 3, and (3 + 2) % 4 gives 1, which is right.
constexpr int Opposite(int side) { return (side + 2) % 4; }

std::array<Cell*, 3> Successors(const Cell* cell) { return {cell->NextStraightCell, cell->NextLeftCell, cell->NextRightCell}; }

// Whether `test` holds for a feeder that has none of the flags and no wall in its way.
template <class Test>
bool AnyOpenFeeder(const Cell* cell, eCellFlag closed, Test test) {
  // PreStraightCell may be null, so this test looks for that; PreDiagonalCells is filled from
  // existing cells and needs no such check.
  auto straight = [&](const Cell* pre) {
    return pre && !pre->HasFlag(closed) && !Cell::IsPreStraightCellBlockByWall(pre, cell) && test(pre);
  };
  auto slanting = [&](const Cell* pre) {
    return !pre->HasFlag(closed) && !Cell::IsPreDiagonalCellBlockByWall(pre, cell) && test(pre);
  };
  return straight(cell->PreStraightCell) || std::ranges::any_of(cell->PreCells, straight) ||
         std::ranges::any_of(cell->PreDiagonalCells, slanting);
}

}  // namespace

ChipWall* Cell::GetWall(int side) const {
  const std::array walls = {wallUp.get(), wallRight.get(), wallDown.get(), wallLeft.get()};
  return size_t(side) < walls.size() ? walls[size_t(side)] : nullptr;
}

// Bit n of the mask stands for side n: a mask of 5 takes the walls above and below. A lower or
// left wall may be held by the neighbour instead, as its upper or right one.
void Cell::DestoryWalls(eWallMask wallMask, ICellDestroyParam& param) {
  for (int side : {kUp, kRight, kDown, kLeft}) {
    if (!(int32_t(wallMask) & 1 << side)) continue;
    ChipWall* wall = GetWall(side);
    if (!wall && (side == kDown || side == kLeft))
      if (Cell* neighbour = CellExtend::At(this, Position::Direction[size_t(side)])) wall = neighbour->GetWall(Opposite(side));
    if (wall) wall->Destroy(param, nullptr);
  }
}

void Cell::OnWallDestroyed(ICellChip* chip, int side) {
  if (!chip->CouldBlockMove()) return;
  // Both cells carry a flag for the wall between them, and the flow checks read either side, so
  // both flags must go before reachability is worked out again.
  if (size_t(side) < std::size(kWalls)) {
    RemoveFlag(kByFlow, kWalls[side]);
    Cell* neighbour = Container ? Container->GetCell(Pos + Position::Direction[size_t(side)], false) : nullptr;
    if (neighbour) neighbour->RemoveFlag(kByFlow, kWalls[Opposite(side)]);
  }
  CheckRemoveDirectlyBlock(this);
  std::ranges::for_each(Successors(this), &CheckRemoveDirectlyBlock);
}

// The flag is set before the successors are asked, because they judge by the flags of their
// feeders.
void Cell::AddSelfBlock(Cell* cell) {
  if (cell->HasFlag(UnReachable)) return;
  cell->SetFlag(kByFlow, UnReachable);
  std::ranges::for_each(Successors(cell), &CheckAddDirectlyBlock);
}

void Cell::RemoveSelfBlock(Cell* cell) {
  if (!cell->HasFlag(UnReachable)) return;
  cell->RemoveFlag(kByFlow, UnReachable);
  std::ranges::for_each(Successors(cell), &CheckRemoveDirectlyBlock);
}

// Spreads downstream until it meets a cell that is already marked or still has an open feeder.
// Marking before the recursion also ends it where the flow runs in a ring.
void Cell::CheckAddDirectlyBlock(Cell* cell) {
  if (!cell || cell->HasFlag(UnReachableDirectly) || !IsAllPreCellBlock(cell)) return;
  cell->SetFlag(kByFlow, UnReachableDirectly);
  std::ranges::for_each(Successors(cell), &CheckAddDirectlyBlock);
}

void Cell::CheckRemoveDirectlyBlock(Cell* cell) {
  if (!cell || !cell->HasFlag(UnReachableDirectly) || IsAllPreCellBlock(cell)) return;
  cell->RemoveFlag(kByFlow, UnReachableDirectly);
  std::ranges::for_each(Successors(cell), &CheckRemoveDirectlyBlock);
}

// A birth point is never blocked. Any other cell without feeders counts as blocked.
bool Cell::IsAllPreCellBlock(const Cell* cell) {
  return !cell->IsBirthPoint && !AnyOpenFeeder(cell, UnReachable | UnReachableDirectly, [](const Cell*) { return true; });
}

// Follows the feeders back to a birth point instead of trusting their flags alone. A cell met
// again answers true, so a ring of cells can't vouch for itself. That loses nothing, since the
// first false answer ends the whole walk.
bool Cell::IsAllPreCellBlock(const Cell* cell, std::unordered_set<const Cell*>& visited) {
  if (!cell || !visited.insert(cell).second) return true;
  return !cell->IsBirthPoint && !AnyOpenFeeder(cell, UnReachableByGravity | UnReachable | UnReachableDirectly,
                                               [&](const Cell* pre) { return !IsAllPreCellBlock(pre, visited); });
}

// A feeder that isn't directly beside the cell matches no side, so walls don't stop it.
bool Cell::IsPreStraightCellBlockByWall(const Cell* pre, const Cell* cell) {
  for (int side : {kUp, kRight, kDown, kLeft})
    if (pre->Pos + Position::Direction[size_t(side)] == cell->Pos) return pre->HasFlag(kWalls[side]);
  return false;
}

// There are two ways round the corner, and each passes a side of both cells.
bool Cell::IsPreDiagonalCellBlockByWall(const Cell* pre, const Cell* cell) {
  Position step = cell->Pos - pre->Pos;
  if (std::abs(step.X()) != 1 || std::abs(step.Y()) != 1) return false;
  // For a step of (1, -1) these are right and down. Going right first passes the right side of
  // `pre` and the upper side of `cell`; going down first passes the lower side of `pre` and the
  // left side of `cell`. Only when both ways are shut is the step blocked.
  int across = step.X() > 0 ? kRight : kLeft, along = step.Y() > 0 ? kUp : kDown;
  auto closed = [&](int first, int second) { return pre->HasFlag(kWalls[first]) || cell->HasFlag(kWalls[Opposite(second)]); };
  return closed(across, along) && closed(along, across);
}

}  // namespace Assets::AOTAssembly::Game::Link
