/*
 * Keeps the steps of a move in a tree under one root node, and turns cells, match results and
 * boosters into such steps. The tree is run tick by tick, or at once by OnExecuteImmediately,
 * which falls back to ticking on a private schedule when a bomb is within reach. Actions that
 * steps put off go through Later to whichever schedule is in use, and weak handles to them are
 * kept so that Clear can cancel them. The other methods serve the steps with lines of cells, chip
 * replacement and shuffling. Those that read the board or the random source go through owner, so
 * they can't be called after Dispose.
 */
#include "puzzle/moves/MatchExecuter.h"

#include "puzzle/basics/LevelConf.h"
#include "puzzle/basics/LevelRandom.h"
#include "puzzle/basics/LinkGlobalConfig.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/board/Chips.h"
#include "puzzle/level/Level.h"
#include "puzzle/moves/EffectNodes.h"
#include "puzzle/moves/MatchNodes.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

// Bounds the retries, so that a board on which no mix helps doesn't hang the game.
constexpr int kFurtherShuffles = 100;
constexpr int kLongestMove = 1'000'000;  // frames; somebody else's step may never end
// For a centre far off the board the loop in LineCells would run until it got back to the edge: at
// 1,000,000 that is a million rings. This caps it.
constexpr int32_t kLongestLine = 1 << 16;

}  // namespace

MatchExecuter::MatchExecuter(Level* owner) : owner(owner) { _executer.IsRoot(true); }

// What was scheduled is cancelled while owner is still set. Afterwards Later drops what it is
// given, and the loop in TickToTheEnd stops.
void MatchExecuter::Dispose() {
  Clear();
  owner = nullptr;
}

// One bomb within reach is enough for the whole tree to be ticked, not just the step that reaches
// it.
void MatchExecuter::OnExecuteImmediately() {
  if (_executer.ReachesBomb()) TickToTheEnd();
  else _executer.OnExecuteImmediately();
}

// As the client does it, frame for frame: the tree first, then what its steps have scheduled.
void MatchExecuter::TickToTheEnd() {
  // Set before the first tick, because Later sends actions here as long as it exists. On the
  // shared schedule they wouldn't advance with this loop.
  ownSchedule_ = std::make_unique<FrameSchedule>();
  ownSchedule_->RegisterAction(eFrameActionPriority::Other, {this, &MatchExecuter::Tick}, -1);
  while (owner && !IsEmpty() && ownSchedule_->FrameCount() < kLongestMove) ownSchedule_->FixedUpdate();
  ownSchedule_ = nullptr;
  if (owner && !IsEmpty()) D::Error("A move with a bomb doesn't end");
}

void MatchExecuter::Later(int32_t frames, Func<void> action) {
  if (!owner) return;
  // Drops the handles of actions that are gone, or the list would grow throughout the level.
  std::erase_if(scheduled_, [](const auto& handle) { return handle.expired(); });
  FrameSchedule& schedule = ownSchedule_ ? *ownSchedule_ : FrameSchedule::Inst();
  scheduled_.push_back(schedule.RegisterDelayAction(eFrameActionPriority::Other, std::move(action), frames, -1));
}

void MatchExecuter::Clear() {
  // The list is taken away first, so a removal that leads back here can't change what is being
  // walked. Handles whose action is gone lock to null and are skipped.
  for (const auto& handle : std::exchange(scheduled_, {}))
    if (FrameAction action = handle.lock()) action->Remove();
}

MatchNode MatchExecuter::GetNode(Cell* cell) {
  ICellChip* first = cell && cell->Container ? cell->FirstDestroyableChip() : nullptr;
  if (!first) return nullptr;
  // The step shares ownership of the chip, so the chip outlives its removal from the cell.
  ChipPtr chip = first->shared_from_this();
  if (chip->ChipType() == CtColor) return std::make_shared<ColorChipNode>(cell, std::move(chip));
  switch (chip->Data()->bonus_type) {
    case FreeKickX3: return std::make_shared<FreeKickX3Node>(cell, chip);
    case FreeKickX5: return std::make_shared<FreeKickX5Node>(cell, chip);
    case FreeKickX9: return std::make_shared<FreeKickX9Node>(cell, chip);
    case BonusBomb: return std::make_shared<BombNode>(cell, chip);
    default: return nullptr;
  }
}

// The result must not be null, so a search that found nothing has to be caught by the caller. The
// swap flag matters only for a match that earns a bonus.
MatchNode MatchExecuter::GetNode(std::shared_ptr<MatchResult> matchResult, bool isSwapMatch) {
  if (matchResult->BonusType == BonusNone) return std::make_shared<CommonMatchNode>(std::move(matchResult));
  return std::make_shared<CombineMatchNode>(std::move(matchResult), isSwapMatch);
}

MatchNode MatchExecuter::GetNode(eBoosterType boosterType, ChessBoard* chessBoard) {
  switch (boosterType) {
    case AttackBrokenChip: return std::make_shared<AttackBrokenChipNode>();
    case ClearColorChip: return std::make_shared<ClearColorChipNode>(chessBoard);
    case CrossRay: return std::make_shared<CrossRayNode>(chessBoard);
    case ReplaceChipToBroken: return std::make_shared<ReplaceChipToBrokenNode>(chessBoard);
    case ReplaceChipColor: return std::make_shared<ReplaceChipColorNode>(chessBoard);
    case CreateRandomBonusChip: return std::make_shared<CreateRandomBonusChipNode>(chessBoard);
    default: return nullptr;
  }
}

void MatchExecuter::DestroyCellsSameTime(const CellList& cells, BaseExecuteMatchNode& parentNode) {
  // GetNode may give null, which is passed on as it is.
  for (Cell* cell : cells) parentNode.AddChlid(GetNode(cell));
}

void MatchExecuter::DestroyCellsSameTimeBySpwanBonus(const CellList& cells, BaseExecuteMatchNode& parentNode) {
  for (Cell* cell : cells)
    if (MatchNode node = GetNode(cell)) {
      // The parameter has to be set on an existing node, hence the test for null. Each node gets
      // its own.
      node->SetDesParam(std::make_shared<CellDestroyParam>(eCellDestroyType::SpawnBonus));
      parentNode.AddChlid(std::move(node));
    }
}

// The steps go under the root and not under the one that destroyed the chip, so that one doesn't
// wait for them. A cell marked MatchDirty passes no damage on.
void MatchExecuter::OnCellChipDestroy(Cell* cell, ICellChip*, ICellDestroyParam*) {
  for (Position direction : Position::Direction) {
    Cell* neighbour = CellExtend::At(cell, direction);
    if (neighbour && !cell->HasFlag(eCellFlag::MatchDirty) && neighbour->TakesMatchDamage()) AddChlid(GetNode(neighbour));
  }
}

ChipPtr MatchExecuter::SpawnBonus(Cell* cell, EBonusType bonusType, EColor color, int32_t grade, ChipPtr& oldChip) {
  return SpawnChip(cell, LevelController::GetChipData(bonusType), color, grade, oldChip);
}

// Only the chip in the new one's layer is replaced; those in other layers stay. oldChip is null
// when that layer was free or nothing was spawned.
ChipPtr MatchExecuter::SpawnChip(Cell* cell, TableLink_Chip* data, EColor color, int32_t grade, ChipPtr& oldChip) {
  oldChip = nullptr;
  if (!cell || !data) return nullptr;
  if (ICellChip* old = cell->GetChipByLayer(data->_GroupIndex)) {
    // Taken before the removal, so that the old chip stays alive for the caller.
    oldChip = old->shared_from_this();
    CellDestroyParam param(eCellDestroyType::SpawnBonus);
    cell->RemoveChip(old, &param);
  }
  ChipPtr chip = ChipFactory::New(data, grade, nullptr, false, color);
  chip->OnSpawn();
  cell->AddChip(chip);
  return chip;
}

CellList MatchExecuter::GetCellsByPostion(std::span<const Position> relativePoses, Position originPos,
                                          std::span<const Position> excludePositions) const {
  CellList cells;
  for (Position offset : relativePoses) {
    Cell* cell = owner->ChessBoard()->GetCell(originPos + offset);
    // Positions off the board are skipped, so the result can be shorter than the input and its
    // indices don't match, unlike in LineCells.
    if (cell && !cell->HasFlag(eCellFlag::MatchDirty) && !std::ranges::count(excludePositions, cell->Pos)) cells.push_back(cell);
  }
  return cells;
}

CellList MatchExecuter::GetHLineCells(Position centerPos, int32_t radius, bool includeSelf) const {
  return LineCells(centerPos, Position::RightDirection, radius, includeSelf, eCellFlag::MatchDirty);
}

CellList MatchExecuter::GetVLineCells(Position centerPos, int32_t radius, bool includeSelf) const {
  return LineCells(centerPos, Position::UpDirection, radius, includeSelf, eCellFlag());
}

// Lists the centre if wanted, then for each ring the cell before and the one after. With radius 3
// and a centre at column 1 of 8 that is 1, 0, 2, null, 3. The nulls keep the places, so an index
// still tells the distance. The centre isn't tested against the flag.
CellList MatchExecuter::LineCells(Position center, Position step, int32_t radius, bool includeSelf, eCellFlag leftOut) const {
  const ChessBoard& board = *owner->ChessBoard();
  // In 64 bits, so that adding the ring to a very large coordinate can't overflow.
  int64_t at = step.X() ? center.X() : center.Y(), size = step.X() ? board.Width() : board.Height();
  CellList cells;
  if (includeSelf) cells.push_back(board.GetCell(center));
  Position before = center, after = center;
  for (int32_t ring = 1; ring < std::clamp(radius, 2, kLongestLine) && (at + ring < size || at - ring >= 0); ++ring) {
    before = before - step;
    after = after + step;
    for (Cell* cell : {board.GetCell(before), board.GetCell(after)})
      cells.push_back(cell && !cell->HasFlag(leftOut) ? cell : nullptr);
  }
  return cells;
}

CellList MatchExecuter::Shuffle() {
  ChessBoard& board = *owner->ChessBoard();
  CellList originCells;
  for (Cell* cell : board.AllCells())
    if (ChessBoard::IsNormalCell(cell) && board.IsInActiveRect(cell->Pos)) originCells.push_back(cell);
  CellList newCells = originCells;
  // The first mix happens even if the board doesn't need one.
  ShuffleArray(newCells, originCells);
  for (int tries = 0; tries < kFurtherShuffles && board.NeedReshuffle(); ++tries) ShuffleArray(newCells, originCells);
  return originCells;
}

// Both lists must be equally long. The swaps act on the live board one after another, so a later
// one can move what an earlier one brought. Cells A, B, C holding a, b, c and a drawn order of B,
// C, A end with a, c, b: the chips are mixed, but not into the drawn order itself.
void MatchExecuter::ShuffleArray(CellList& newCells, const CellList& originCells) {
  owner->Random()->ShuffleArray(newCells);
  for (size_t i = 0; i < newCells.size(); ++i)
    if (newCells[i] != originCells.at(i)) Cell::Swap(newCells[i], originCells[i]);
}

}  // namespace Assets::AOTAssembly::Game::Link
