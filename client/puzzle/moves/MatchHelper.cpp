/*
 * Finds groups of equal chips and works out what they earn, without moving anything. Search starts
 * at one position, lets GetLinkedCells spread to all connected matches, has filterShotCell cut
 * these down to straight lines and choose the bonus, and asks GetGeneratePos where it should
 * appear. GetMatchResult does this for one possible swap, GetGlobalMatchList for the whole board.
 */
#include "puzzle/moves/MatchHelper.h"

#include "puzzle/board/ChessBoard.h"
#include "puzzle/board/GameUtil.h"
#include "puzzle/level/Level.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

using Positions = MatchHelper::Positions;

// The position itself counts as 1 and a gap ends the run: with columns 1, 2 and 4 present, the run
// through 1 is 2. Duplicates do no harm, as only presence is asked.
int RunThrough(const Positions& poses, Position pos, Position step) {
  int length = 1;
  for (Position next = pos + step; Holds(poses, next); next = next + step) ++length;
  for (Position next = pos - step; Holds(poses, next); next = next - step) ++length;
  return length;
}

}  // namespace

void MatchHelper::GetLinkedCells(Position sourcePos, std::optional<Position> ignorePos, Positions& linkedCells,
                                 Positions& openCells, Positions& closeCells) const {
  // The list grows while it is read, so it is walked by index and the position is copied out; an
  // iterator or reference could dangle after push_back.
  for (size_t next = 0; next < openCells.size(); ++next) {
    Position pos = openCells[next];
    if (Holds(closeCells, pos)) continue;
    closeCells.push_back(pos);
    for (Position beside : pos.Neighbors()) {
      // Neighbours are compared with the source, not with the cell they were reached from. The
      // ignored position is the one the chip leaves in a swap, so it can't count as part of the
      // line.
      if (beside == ignorePos || Holds(closeCells, beside) || !GameUtil::IsSwapMatch(owner, sourcePos, beside)) continue;
      linkedCells.push_back(beside);
      openCells.push_back(beside);
    }
  }
  openCells.clear();
}

void MatchHelper::filterShotCell(Positions& poses, EBonusType& bonusType) {
  bonusType = BonusNone;
  // One or two positions are left as they are, and the caller's own size check rejects them.
  if (poses.size() < 3) return;
  int widest = 0, highest = 0;
  Positions inLines;
  for (Position pos : poses) {
    int wide = RunThrough(poses, pos, Position::RightDirection), high = RunThrough(poses, pos, Position::UpDirection);
    widest = std::max(widest, wide);
    highest = std::max(highest, high);
    if (wide > 2 || high > 2) inLines.push_back(pos);
  }
  // The order decides for mixed shapes: a row of 5 crossed by a column of 3 is a rainbow, a row of
  // 4 with a column of 3 a bomb. The two runs need only belong to the same group, not share a
  // cell.
  if (widest >= 5 || highest >= 5) bonusType = BonusRainbow;
  else if (widest >= 3 && highest >= 3) bonusType = BonusBomb;
  else if (widest == 4) bonusType = BonusVrocket;
  else if (highest == 4) bonusType = BonusHrocket;
  // A square of 2 by 2 has no run above 2, so nothing of it is left.
  poses = std::move(inLines);
}

Position MatchHelper::GetGeneratePos(EBonusType type, const Positions& positions, Cell* fromCell, Cell* toCell) {
  if (type == BonusNone) return {};
  // After a swap the bonus appears at a swapped cell if that is in a line.
  if (fromCell && toCell)
    for (Position pos : positions)
      if (pos == fromCell->Pos || pos == toCell->Pos) return pos;
  // The list must not be empty. For a straight line this gives the end with the lowest coordinate.
  Position corner = positions.at(0);
  for (Position pos : positions)
    if (pos.X() < corner.X() || pos.Y() < corner.Y()) corner = pos;
  return corner;
}

// From `toCell` as if the source's chip lay there; without one, from the source itself.
std::shared_ptr<MatchResult> MatchHelper::Search(Cell& source, Cell* toCell, Positions& closeCells) const {
  auto result = std::make_shared<MatchResult>();
  // The open list is a copy, since both lists grow separately and the open one is cleared at the
  // end.
  Positions openCells = result->CellPoss = {(toCell ? toCell : &source)->Pos};
  GetLinkedCells(source.Pos, toCell ? std::optional(source.Pos) : std::nullopt, result->CellPoss, openCells, closeCells);
  filterShotCell(result->CellPoss, result->BonusType);
  if (result->CellPoss.size() < 3) return nullptr;
  result->Color = source.MatchChip()->Color();
  result->GenerateBonusPos = GetGeneratePos(result->BonusType, result->CellPoss, &source, toCell);
  return result;
}

// Covers the chip of fromCell only; the one that comes back the other way needs a second call with
// the cells exchanged.
std::shared_ptr<MatchResult> MatchHelper::GetMatchResult(Cell* fromCell, Cell* toCell) const {
  Positions closeCells;
  return fromCell && toCell ? Search(*fromCell, toCell, closeCells) : nullptr;
}

std::vector<std::shared_ptr<MatchResult>> MatchHelper::GetGlobalMatchList() const {
  std::vector<std::shared_ptr<MatchResult>> results;
  // Shared by all searches, so a group is looked at once, from its first cell, even if it has no
  // line and gives no result.
  Positions closeCells;
  for (Cell* cell : owner->ChessBoard()->Cells()) {
    if (!GameUtil::IsSwapMatchState(cell)) closeCells.push_back(cell->Pos);
    if (Holds(closeCells, cell->Pos)) continue;
    if (auto result = Search(*cell, nullptr, closeCells)) results.push_back(std::move(result));
  }
  return results;
}

// Doesn't count p itself, so a row of five seen from its end gives 4.
int32_t MatchHelper::MatchCount(Position p, Position step) const {
  int32_t count = 0;
  for (Position next = p + step; count < 4 && GameUtil::IsSwapMatch(owner, p, next); next = next + step) ++count;
  return count;
}

}  // namespace Assets::AOTAssembly::Game::Link
