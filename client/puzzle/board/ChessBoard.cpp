/*
 * Builds the cells of a level, links them along gravity, gives them their first chips and answers
 * questions about the result. Setup runs in a fixed order: the links need all cells in the grid,
 * and the falling state is prepared once the chips lie in place. _totalUnNullCells owns the cells,
 * while the grids and the other lists only point to them. The searches for chips, matches and
 * stability go through _runtimeCells, which ActiveRect rebuilds whenever the active part of the
 * board changes.
 */
#include "puzzle/board/ChessBoard.h"

#include "puzzle/basics/FrameSchedule.h"
#include "puzzle/basics/LevelConf.h"
#include "puzzle/basics/LevelRandom.h"
#include "puzzle/board/Chips.h"
#include "puzzle/geometry/GravityHelper.h"
#include "puzzle/level/Level.h"
#include "puzzle/moves/MatchHelper.h"
#include "puzzle/refill/BirthQueue.h"
#include "puzzle/refill/BirthSetting.h"

namespace Assets::AOTAssembly::Game::Link {

ChessBoard::ChessBoard(Level* owner, PBChessBoard* data, std::vector<EBonusType> bounsTypes)
    : LevelListenerBindPBData(owner, data),
      BounsTypes(std::move(bounsTypes)),
      owner(owner),
      width_(data->Width()),
      height_(data->Height()) {}

void ChessBoard::Setup() {
  PrepareInit();
  Fill();
  FallingInit();
  InitializeCellFalling();
}

void ChessBoard::Clear() {
  // The list is taken out first, so whatever is registered during a Clear goes into a fresh list
  // and doesn't disturb this loop.
  for (const auto& thing : std::exchange(NeedClears, {})) thing->Clear();
}

// The cells stay in memory: the view may still show them.
void ChessBoard::Dispose() {
  // TakesMove and GetGlobalMatchList test for a null owner, so after this moves are refused and no
  // matches are found.
  owner = nullptr;
  for (const auto& cell : _totalUnNullCells) cell->Dispose();
  _runtimeCells.clear();
  _allCells = activeCells_ = {};
}

// With an offset of (2, 1), the file's (5, 4) becomes (3, 3).
Position ChessBoard::RuntimePos(const PBCellPos& pos) const {
  return Position(pos.X(), pos.Y()) - Position(Data()->OffsetX(), Data()->OffsetY());
}

void ChessBoard::PrepareInit() {
  _allCells.Reset(width_, height_);
  _totalUnNullCells.clear();
  for (PBCell* data : Data()->CellsList()) {
    // Checked before the cell is made, as the position is used to write into the grid below.
    if (!data->Pos() || !_allCells.Inside(RuntimePos(*data->Pos()))) throw std::out_of_range("A cell lies outside the board");
    Cell* cell = _totalUnNullCells.emplace_back(std::make_unique<Cell>(data, this, RuntimePos(*data->Pos()))).get();
    _allCells[cell->Pos] = cell;
    cell->Setup();
  }
  // Has to wait for the loop above, since a link can point to a cell that comes later in the file.
  InitializeCellRelationship();
  ActiveRect({0, 0, width_, height_});
}

// Expects fresh cells: the feeder lists are only added to, so a second run over the same cells
// would enter each feeder twice.
void ChessBoard::InitializeCellRelationship() {
  for (const auto& cell : _totalUnNullCells) {
    // A link needs three things: a next position under this cell's gravity, a cell there, and a
    // pair of gravities that lets chips pass. The whole grid is searched, so links also cross the
    // edge of the active rectangle.
    auto target = [&](auto flowNext, auto enabled) -> Cell* {
      Position pos;
      Cell* next = flowNext(cell->Pos, cell->Gravity(), pos) ? GetCell(pos, false) : nullptr;
      return next && enabled(cell->Gravity(), next->Gravity()) ? next : nullptr;
    };
    cell->NextStraightCell = target(&GravityHelper::GetStraightFlowNext, &GravityHelper::IsStraightFlowEnabled);
    cell->NextLeftCell = target(&GravityHelper::GetDiagonalFlowNextLeft, &GravityHelper::IsDiagonalFlowNextLeftEnabled);
    cell->NextRightCell = target(&GravityHelper::GetDiagonalFlowNextRight, &GravityHelper::IsDiagonalFlowNextRightEnabled);
    // A cell has one straight feeder with its own gravity. Those with another gravity are
    // collected in PreCells, because several can lead into the same cell.
    if (Cell* next = cell->NextStraightCell) {
      if (next->Gravity() == cell->Gravity()) next->PreStraightCell = cell.get();
      else next->PreCells.push_back(cell.get());
    }
    for (Cell* next : {cell->NextLeftCell, cell->NextRightCell})
      if (next) next->PreDiagonalCells.push_back(cell.get());
  }
}

void ChessBoard::ActiveRect(const RectInt& rect) {
  activeRect = rect;
  // The grid keeps the size of the whole board, so a position means the same in both grids.
  activeCells_.Reset(width_, height_);
  _runtimeCells.clear();
  for (auto walk = RectInt(0, 0, width_, height_).allPositionsWithin(); walk.MoveNext();) {
    Cell* cell = rect.Contains(walk.Current()) ? GetCell(walk.Current().x, walk.Current().y, false) : nullptr;
    if (cell) _runtimeCells.push_back(activeCells_[cell->Pos] = cell);
  }
}

int32_t ChessBoard::Fill() {
  // This order matters: filling can draw random chips and take from the birth queue, so another
  // order would give the cells other chips.
  _cells.assign(_allCells.begin(), _allCells.end());
  std::erase(_cells, nullptr);
  FillFromChipPool();
  return 0;
}

void ChessBoard::FillFromChipPool() {
  for (Cell* cell : _cells) cell->AddChip(FirstChipOf(*cell->Data));
}

// The first layer of a known kind decides, and layers with no table row or another type are passed
// over. If none fits, the birth queue supplies the chip, and null comes back when it has nothing
// to give.
ChipPtr ChessBoard::FirstChipOf(const PBCell& cell) {
  for (PBCellLayer* layer : cell.CellLayerList()) {
    TableLink_Chip* row = LevelController::GetChipData(layer->ChipId());
    switch (row ? row->ChipType() : CtNone) {
      case CtColor:
      case Link_Block: return ChipFactory::New(row, 0);
      case CtInitRandom: return ChipFactory::New(LevelController::GetChipData(owner->BirthSetting->DrawInitRandom(*layer)), 0);
      // Only this kind takes its grade from the level data; the others start at 0.
      case Link_Broken: return ChipFactory::New(row, layer->BlockGrade());
      default: break;
    }
  }
  uint32_t chipId, grade;
  if (!owner->BirthQueue->NextChipId(nullptr, {}, chipId, grade)) return nullptr;
  return ChipFactory::New(LevelController::GetChipData(chipId), 0);
}

void ChessBoard::FallingInit() {
  for (const auto& cell : _totalUnNullCells)
    cell->ForeachChip([&](ICellChip* chip) {
      if (auto* path = dynamic_cast<ChipPathBase*>(chip)) path->SetupChipPath(owner);
    });
  // Marks the whole active rectangle as out of reach; InitializeCellGravityReachable then lifts
  // the mark from the cells that chips can flow to.
  for (Cell* cell : _runtimeCells) cell->SetFlag(Cell::FlagSource::ChessboardInitialize, eCellFlag::UnReachableByGravity);
  // Also a cell that got no chip: one without a state would keep the board from ever being stable.
  for (Cell* cell : _runtimeCells) cell->EnterState(eCellState::Filled);
}

void ChessBoard::InitializeCellFalling() {
  // Both Setup and Start come here, and only the first call does anything.
  if (std::exchange(_initializeFalling, true)) return;
  for (const auto& cell : _totalUnNullCells) cell->IsEnableFalling = true;
}

void ChessBoard::InitializeCellGravityReachable(Cell* cell, std::unordered_set<Cell*>& visited) {
  // Two cells can flow into the same one, so `visited` keeps a cell from being walked twice.
  // Passing one set to several calls spares the parts already covered.
  if (!cell || !visited.insert(cell).second) return;
  cell->RemoveFlag(Cell::FlagSource::ChessboardInitialize, eCellFlag::UnReachableByGravity);
  for (Cell* next : {cell->NextStraightCell, cell->NextLeftCell, cell->NextRightCell})
    InitializeCellGravityReachable(next, visited);
}

CellList ChessBoard::GetCells(std::span<const Position> posList) const {
  CellList cells;
  cells.reserve(posList.size());
  for (Position pos : posList) cells.push_back(GetCell(pos));
  return cells;
}

// A cell is listed once for each of its chips that passes the test. GetChipCount relies on this:
// two fitting chips in one cell count as two.
template <class Test>
CellList ChessBoard::CellOfEachChip(Test test) const {
  CellList cells;
  for (Cell* cell : _runtimeCells)
    cell->ForeachChip([&](ICellChip* chip) {
      if (test(*chip)) cells.push_back(cell);
    });
  return cells;
}

int32_t ChessBoard::GetChipCount(EChipType chipType) const {
  return int32_t(CellOfEachChip([&](ICellChip& chip) { return chip.ChipType() == chipType; }).size());
}

int32_t ChessBoard::GetChipCount(uint32_t chipId) const {
  return int32_t(CellOfEachChip([&](ICellChip& chip) { return chip.ChipId() == chipId; }).size());
}

CellList ChessBoard::GetCellByColor(EColor color) const {
  return CellOfEachChip([&](ICellChip& chip) { return chip.ChipType() == CtColor && chip.Color() == color; });
}

Cell* ChessBoard::GetRandomNormalCell(bool) {
  normalCellList.clear();
  std::ranges::copy_if(_runtimeCells, std::back_inserter(normalCellList), &IsNormalCell);
  return normalCellList.empty() ? nullptr : normalCellList[owner->Random()->NextInt(uint32_t(normalCellList.size()))];
}

CellList ChessBoard::GetFrontBoosterVaildCells(int32_t num) {
  CellList cells;
  // The first destroyable chip must be a coloured one with no further chip after it, and its cell
  // must not have been picked already.
  auto fits = [&](Cell* cell) {
    auto* node = cell->FirstDestroyableChipNode();
    return node && !node->Next && node->Value->ChipType() == CtColor &&
           !cell->HasFlag(eCellFlag::NoBoosters | eCellFlag::HaveInitFixedChip) && !std::ranges::count(cells, cell);
  };
  size_t count = _runtimeCells.size();
  for (int32_t pick = 0; pick < num; ++pick) {
    // Each pick starts at a random cell and takes the first that fits, going round the end: with 5
    // cells and a start of 3 it looks at 3, 4, 0, 1, 2. When nothing fits, the result stays
    // shorter than `num`.
    size_t start = owner->Random()->NextInt(uint32_t(count));
    for (size_t i = 0; i < count; ++i)
      if (Cell* cell = _runtimeCells[(start + i) % count]; fits(cell)) {
        cells.push_back(cell);
        break;
      }
  }
  return cells;
}

bool ChessBoard::IsChessboardStable() {
  int32_t frame = FrameSchedule::Inst().FrameCount();
  // Frame 0 is never answered from the stored value, because _checkStableFrame also begins at 0
  // and nothing has been worked out by then. In other frames, a change after the first call shows
  // only in the next frame.
  if (frame != 0 && frame == _checkStableFrame) return _isStable;
  _checkStableFrame = frame;
  _isStable = std::ranges::all_of(_runtimeCells, [](const Cell* cell) {
    const bool rests = cell->State() == eCellState::Filled || cell->State() == eCellState::Pause;
    return rests && !cell->LockFalling() && !cell->LockSwap() && !cell->LockMatch();
  });
  return _isStable;
}

bool ChessBoard::NeedReshuffle() const {
  for (const Cell* cell : _runtimeCells) {
    if (cell->CouldBlockMove()) continue;
    // Slanting neighbours count too. A position without a cell yields null, which CheckChipMatch
    // answers with false.
    for (Position pos : cell->Pos.NeighborsWithSlant())
      if (CheckChipMatch(cell, GetCell(pos))) return false;
  }
  return true;
}

// Asks about two neighbouring places rather than the chips now in them. If both chips can move,
// any matching pair on the board could be put there, so `anyTwo` decides. If the neighbour's chip
// is fixed, some movable chip has to match that very one.
bool ChessBoard::CanReshuffleHelp() const {
  auto canMatch = [this](const Cell* cell) {
    return std::ranges::any_of(
        _runtimeCells, [cell](const Cell* other) { return other != cell && IsNormalCell(other) && CheckChipMatch(other, cell); });
  };
  const bool anyTwo = std::ranges::any_of(_runtimeCells, [&](const Cell* cell) { return IsNormalCell(cell) && canMatch(cell); });
  for (const Cell* cell : _runtimeCells) {
    if (!IsNormalCell(cell)) continue;
    for (Position pos : cell->Pos.NeighborsWithSlant())
      if (const Cell* beside = GetCell(pos); IsNormalCell(beside) ? anyTwo : canMatch(beside)) return true;
  }
  return false;
}

bool ChessBoard::CheckChipMatch(const Cell* c1, const Cell* c2) {
  ICellChip *a = c1 ? c1->FirstChip() : nullptr, *b = c2 ? c2->FirstChip() : nullptr;
  if (!a || !b) return false;
  // Brings the coloured chip to the front, so the order of the arguments doesn't matter. A bonus
  // and a red chip match, two bonuses don't.
  if (a->ChipType() != CtColor) std::swap(a, b);
  if (a->ChipType() != CtColor) return false;
  if (b->ChipType() == CtColor) return a->Color() == b->Color();
  return b->ChipType() == CtBonus;
}

bool ChessBoard::GetGlobalMatchList(std::vector<std::shared_ptr<MatchResult>>& matchResultList) const {
  matchResultList.clear();
  if (owner && owner->MatchHelper()) matchResultList = owner->MatchHelper()->GetGlobalMatchList();
  return !matchResultList.empty();
}

void ChessBoard::ClearCells() {
  // Goes through all the cells that Fill listed, also those outside the active rectangle.
  for (Cell* cell : _cells) cell->RemoveChip(cell->FirstChip());
}

}  // namespace Assets::AOTAssembly::Game::Link
