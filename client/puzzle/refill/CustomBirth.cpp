/*
 * Fills empty cells in two ways: chips already on the board drop into them, and new chips from the
 * BirthQueue enter at the top row. Both search upwards from the empty cell, row by row, and turn
 * the path round so that it runs from the source down. Each fall adds one entry to the cells, the
 * lengths and the delays, and the three lists must keep the same order, because PrepareFalling
 * reads them by index. EmptyStatus has to run before the delays of a pass are counted.
 */
#include "puzzle/refill/CustomBirth.h"

#include "puzzle/basics/LevelConf.h"
#include "puzzle/basics/Match3Config.h"
#include "puzzle/board/CellStates.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/board/Chips.h"
#include "puzzle/level/Level.h"
#include "puzzle/refill/BirthQueue.h"

namespace Assets::AOTAssembly::Game::Link {

void CustomBirth::EmptyStatus() { ColumDropCounts.assign(size_t(Owner->ChessBoard()->Width()), 0); }

void CustomBirth::Recycle(Chains& cells, Numbers& lengths, Numbers& delayFrame) {
  std::ranges::move(cells, std::back_inserter(spare_));
  cells.clear();
  lengths.clear();
  delayFrame.clear();
}

void CustomBirth::DoPreDrop(Chains& cells, Numbers& lengths, Numbers& delayFrame, const Snapshot& board) {
  const CellList& all = Owner->ChessBoard()->Cells();
  for (size_t next = 0; next < all.size();) {
    // A chip from the left leaves a gap in a column that the scan may have passed already, so the
    // scan then begins again.
    Cell* cell = all[next++];
    // A chip that may fall but not be moved would have the scan start over for ever.
    if (cell->IsEmpty() && CheckCellDrop(cell, cells, lengths, delayFrame, board) && !cell->IsEmpty()) next = 0;
  }
}

bool CustomBirth::CheckCellDrop(Cell* cell, Chains& cells, Numbers& lengths, Numbers& delayFrame, const Snapshot& board) {
  const std::vector<Position>& path = GetCrossCell(cell, board, false);
  if (path.empty()) return false;
  // The path is never empty here, which AddDropCell needs, as it reads the first and the last
  // cell.
  AddDropCell(cells, lengths, delayFrame, CellsOf(path));
  return path.front().X() < path.back().X();
}

CellList CustomBirth::CellsOf(const std::vector<Position>& path) {
  CellList cells;
  if (!spare_.empty()) {
    cells = std::move(spare_.back());
    spare_.pop_back();
    cells.clear();
  }
  for (Position pos : path)
    if (Cell* cell = Owner->ChessBoard()->GetCell(pos)) cells.push_back(cell);
  return cells;
}

const std::vector<Position>& CustomBirth::GetCrossCell(const Cell* cell, const Snapshot& board, bool isBirth) {
  path_.clear();
  MoveChessPiece(cell->Pos.Y(), cell->Pos.X(), board, path_, isBirth);
  std::ranges::reverse(path_);
  return path_;
}

bool CustomBirth::MoveChessPiece(int32_t row, int32_t col, const Snapshot& board, std::vector<Position>& path, bool isBirth) {
  if (failedIn_.Width() != board.Width() || failedIn_.Height() != board.Height()) failedIn_.Reset(board.Width(), board.Height());
  // A new number makes the marks of earlier searches stale at once, so the grid needn't be cleared
  // for each search.
  ++search_;
  return MoveRecursive(row, col, board, path, isBirth);
}

// True means that the search is over, not that a chip was found: below an open sky a drop search
// returns true with an empty path. Each step goes up one row, so the search can't run in circles.
bool CustomBirth::MoveRecursive(int32_t row, int32_t col, const Snapshot& board, std::vector<Position>& path, bool isBirth) {
  Position pos(col, row);
  if (IsArrive(row, col, board, isBirth)) {
    if (isBirth) return true;
    // With the sky above it a cell waits for a new chip, even where one could slide in.
    if (row >= board.Height()) path.clear();
    else path.push_back(pos);
    return true;
  }
  if (!failedIn_.Inside(pos) || failedIn_[pos] == search_ || !IsValidMove(row, col, board, isBirth)) return false;
  path.push_back(pos);
  // Straight up is tried first, then up and to the right, then up and to the left; a slide is
  // taken only where the way before it fails.
  for (int32_t dc : {0, 1, -1})
    if (MoveRecursive(row + 1, col + dc, board, path, isBirth)) return true;
  path.pop_back();
  failedIn_[pos] = search_;
  return false;
}

bool CustomBirth::IsArrive(int32_t row, int32_t col, const Snapshot& board, bool isBirth) const {
  if (row >= board.Height()) return true;
  Cell* cell = isBirth ? nullptr : Owner->ChessBoard()->GetCell(col, row);
  return cell && cell->FallingChips().HasChips();
}

bool CustomBirth::IsValidMove(int32_t row, int32_t col, const Snapshot& board, bool isBirth) const {
  Position pos(col, row);
  // A birth goes by the snapshot, where falling chips and blockers both close the way, while a
  // drop looks at the live cells.
  if (isBirth) return board.Inside(pos) && board[pos] == kFree;
  Cell* cell = Owner->ChessBoard()->GetCell(pos);
  return cell && !cell->CouldBlockMove();
}

void CustomBirth::AddDropCell(Chains& cells, Numbers& lengths, Numbers& delayFrame, CellList crossCells) {
  Cell* source = crossCells.front();
  // Taken from the new fall alone, before an earlier one is put in front of it.
  int32_t delay = GetDelayFallingFrame(source->Pos, crossCells.back()->Pos);
  // A chip that has just dropped there moves on: its two falls become one.
  auto earlier = std::ranges::find(cells, source, [](const CellList& chain) { return chain.back(); });
  if (earlier != cells.end()) {
    // A fall from A to B followed by one from B to C becomes A, B, C. The last cell of the earlier
    // chain is left out, or B would appear twice.
    crossCells.insert(crossCells.begin(), earlier->begin(), earlier->end() - 1);
    lengths.erase(lengths.begin() + (earlier - cells.begin()));
    delayFrame.erase(delayFrame.begin() + (earlier - cells.begin()));
    cells.erase(earlier);
  }
  CellExtend::DropTo(source, crossCells, lengths.emplace_back());
  cells.push_back(std::move(crossCells));
  delayFrame.push_back(delay);
}

int32_t CustomBirth::GetDelayFallingFrame(Position start, std::optional<Position> end) {
  int32_t before = ColumDropCounts.at(size_t(end.value_or(start).X()));
  // With an interval of 3, the first three straight falls in a column wait 0, 3 and 6 frames. A
  // slide takes its number from the column where it ends and leaves the next one to the column
  // where it starts.
  ColumDropCounts.at(size_t(start.X())) = before + 1;
  return host::WrapMul(before, Match3Config::Instance().CellFallingIntervalFrame);
}

void CustomBirth::PreBirth(Chains& cells, Numbers& lengths, Numbers& delayFrame, const Snapshot& board) {
  ChessBoard& chessBoard = *Owner->ChessBoard();
  births_.assign(size_t(chessBoard.Width()), 0);
  for (size_t next = 0; next < chessBoard.Cells().size(); ++next) {
    Cell* cell = chessBoard.Cells()[next];
    if (!cell->IsEmpty()) continue;
    // This loop doesn't update the snapshot, so a cell filled a moment ago still lets the next
    // chip through.
    const std::vector<Position>& path = GetCrossCell(cell, board, true);
    Cell* top = path.empty() ? nullptr : chessBoard.GetCell(path.front());
    uint32_t chipId, grade;
    if (!top || !Owner->BirthQueue->NextChipId(top->Data->Pos(), {}, chipId, grade)) continue;
    ChipPtr chip = ChipFactory::New(LevelController::GetChipData(chipId), int32_t(grade));
    if (!chip) continue;

    // New chips queue up above their column. On a board 9 high the second one starts in row 10,
    // and if it ends in row 7 its length is 3 times FallingStraightLen. The slot is counted only
    // once the chip exists, so a failed birth leaves no gap.
    Position slot(top->Pos.X(), chessBoard.Height() + births_[size_t(top->Pos.X())]++);
    cells.push_back(CellsOf(path));
    lengths.push_back(host::WrapMul(slot.Y() - cell->Pos.Y(), Match3Config::Instance().FallingStraightLen));
    delayFrame.push_back(GetDelayFallingFrame(top->Pos, std::nullopt));
    cell->AddChip(chip);
    CellLogicDelegate::Inst().RaiseCellChipSpawnFromBirthPoint(cell, LinkGlobalConfig::IsClient() ? slot : cell->Pos, chip.get(),
                                                               nullptr);
  }
}

void CustomBirth::PrepareFalling(const Chains& cells, const Numbers& dropLengths, const Numbers& delayFallingFrame) {
  CellLogicDelegate& hub = CellLogicDelegate::Inst();
  for (size_t i = 0; i < cells.size(); ++i) {
    Cell& last = *cells[i].back();
    if (LinkGlobalConfig::IsClient()) {
      auto fall = std::make_shared<CellStateInFillingParam>();
      fall->DelayFallingFrame = delayFallingFrame[i];
      fall->Length = dropLengths[i];
      fall->CrossCells = cells[i];
      last.EnterState(eCellState::InFilling, std::move(fall));
      continue;
    }
    // Reported before landing, while the chips can still be read from FallingChips.
    if (hub.OnCellChipDrop)
      hub.RaiseCellChipDrop(cells[i], last.FallingChips().Chips(), FrameSchedule::Inst().FrameCount(), 1, &last.FallingChips());
    LandFallingChips(last);
  }
}

}  // namespace Assets::AOTAssembly::Game::Link
