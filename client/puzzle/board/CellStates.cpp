/*
 * Switches a cell between its states and does their work on entry, on ticks and on exit. A fall
 * runs in InFilling until its distance reaches the length, rests in InFillEnd until the cell below
 * has settled, and is reported and reset in Filled. These steps share the cell's CellFallingChips.
 * A hook may call EnterState itself, and its own state has then been left before the call returns.
 * SetupStateActions has to run before the first EnterState.
 */
#include "puzzle/board/CellStates.h"

#include "puzzle/basics/LevelConf.h"
#include "puzzle/basics/Match3Config.h"
#include "puzzle/board/Cell.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

int32_t Now() { return FrameSchedule::Inst().FrameCount(); }

// A refill that has no chip to give leaves a broken stone's cell empty.
bool StaysEmpty(const Cell& cell) { return cell.State() == eCellState::Pause && !cell.HasDefaultLayerChips(); }

// A blocked cell and an empty one rest in Pause, which doesn't count as stable, so without their
// exceptions the cell above would stay in InFillEnd for as long as they do. A wall or the end of
// the chain also ends the wait.
bool WaitsForCellBelow(const Cell& cell) {
  const Cell* next = cell.NextStraightCell;
  return next && next->PreStraightCell == &cell && !next->IsStable() && !StaysEmpty(*next) &&
         !next->HasFlag(eCellFlag::UnReachable) && !Cell::IsPreStraightCellBlockByWall(&cell, next) &&
         !(cell.HasFlag(eCellFlag::MarkAsEndOfChain) && next->IsBirthPoint);
}

}  // namespace

void Cell::SetupStateActions() {
  // The old actions die when the table is replaced, so no pointer to one may remain.
  _currentStateAction = nullptr;
  state_ = eCellState::None;
  // Same order as eCellState, whose value is the index: Filled is 4, so its action comes fifth.
  _stateActions = {std::make_unique<CellStatePause>(this),     std::make_unique<CellStateWait>(this),
                   std::make_unique<CellStateInFilling>(this), std::make_unique<CellStateInFillEnd>(this),
                   std::make_unique<CellStateFilled>(this),    std::make_unique<CellStateJudgeFalling>(this),
                   std::make_unique<CellStateSwap>(this),      std::make_unique<CellStateLock>(this),
                   std::make_unique<CellStateFixedLock>(this), std::make_unique<CellStateSpawnBonus>(this)};
}

void Cell::EnterState(eCellState state, std::shared_ptr<ICellStateParam> param) {
  if (state == eCellState::Wait || state == eCellState::JudgeFalling) return;
  ICellStateAction* next = _stateActions.at(size_t(state)).get();
  if (!next) throw std::logic_error("The cell " + Pos.ToString() + " isn't set up");
  if (_currentStateAction) {
    PreState = state_;
    _currentStateAction->OnExit();
  }
  // Both are set before OnEnter because a hook may change the state again, and that inner call has
  // to find this state as the one to leave.
  _currentStateAction = next;
  state_ = state;
  next->OnEnter(std::move(param));
  ForeachChip([&](ICellChip* chip) { chip->OnCellStateChange(state); });
  CellLogicDelegate::Inst().RaiseCellStateChange(this);
}

void LandFallingChips(Cell& cell) {
  CellLogicDelegate& hub = CellLogicDelegate::Inst();
  if (hub.OnCellChipDropEnd) hub.RaiseCellChipDropEnd(&cell, cell.FallingChips().Chips(), Now());
  // Cleared after the report, so listeners can still ask a chip where it came from.
  for (auto* node = cell.FallingChips().FirstNode(); node; node = node->Next) node->Value->LastCell(nullptr);
}

CellStatePause::CellStatePause(Cell* cell) : CellStateAction(cell, eCellState::Pause) { TickEvent = {this, &CellStatePause::Tick}; }

// An empty cell stays here even when the flag is gone, until it gets a chip.
void CellStatePause::Tick() {
  Cell& cell = *OwnerCell();
  if (!cell.HasFlag(eCellFlag::UnReachable) && cell.HasDefaultLayerChips()) cell.EnterState(eCellState::Filled);
}

CellStateInFilling::CellStateInFilling(Cell* cell) : CellStateAction(cell, eCellState::InFilling) {
  EnterEvent = {this, &CellStateInFilling::Enter};
  TickEvent = {this, &CellStateInFilling::Tick};
}

// Speed and acceleration are left alone, so a fall taken over by FallingFrom keeps its pace.
void CellStateInFilling::Enter() {
  CellFallingChips& fall = OwnerCell()->FallingChips();
  fall.FallingDist = 0;
  fall.CompletedPercent = 0;
  _playedDropAnim = false;
}

void CellStateInFilling::Tick() {
  Cell& cell = *OwnerCell();
  if (!Param()) return cell.EnterState(eCellState::InFillEnd);
  // A delay of 2 lets two ticks pass, and the fall starts on the third.
  if (Param()->DelayFallingFrame >= 1) {
    --Param()->DelayFallingFrame;
    return;
  }
  CellFallingChips& fall = cell.FallingChips();
  int32_t length = Param()->Length;
  if (!std::exchange(_playedDropAnim, true))
    CellLogicDelegate::Inst().RaiseCellChipDrop(Param()->CrossCells, fall.Chips(), Now(), 1, &fall);

  const Match3Config& config = Match3Config::Instance();
  fall.Acceleration =
      std::min(std::max(fall.Acceleration + config.ChipFallingAccelerationPerFrame, float(config.ChipSpawnAccelerationMinAdditive)),
               float(config.ChipSpawnAccelerationMaxAdditive));
  // Between its bounds the speed stays as it is: a chip hangs for a moment, and then drops.
  float reached = fall.Speed + fall.Acceleration;
  if (reached < float(config.ChipFallingMinSpeed)) fall.Speed = float(config.ChipFallingMinSpeed);
  else if (reached > float(config.ChipFallingMaxSpeed)) fall.Speed = float(config.ChipFallingMaxSpeed);

  fall.FallingDist = host::WrapAdd(fall.FallingDist, host::Truncate(fall.Speed * config.ChipFallingSpeedDistFactor));
  fall.CompletedPercent = length ? float(fall.FallingDist) / float(length) : 1;
  if (fall.FallingDist < length) return;
  // With a length of 100 and a distance of 120, 20 is left over for FallingFrom to pass on.
  fall.FallingOverDist = host::WrapSub(fall.FallingDist, length);
  fall.IsCompleted = true;
  cell.EnterState(eCellState::InFillEnd);
}

CellStateInFillEnd::CellStateInFillEnd(Cell* cell) : CellStateAction(cell, eCellState::InFillEnd) {
  EnterEvent = {this, &CellStateInFillEnd::Enter};
  TickEvent = {this, &CellStateInFillEnd::Tick};
}

void CellStateInFillEnd::Enter() { _enterInFillEndFrame = Now(); }

void CellStateInFillEnd::Tick() {
  // Needs a later frame than the one of entry: entered at 50, the cell is Filled at 51 at the
  // earliest.
  if (!WaitsForCellBelow(*OwnerCell()) && Now() > _enterInFillEndFrame) OwnerCell()->EnterState(eCellState::Filled);
}

CellStateFilled::CellStateFilled(Cell* cell) : CellStateAction(cell, eCellState::Filled) {
  EnterEvent = {this, &CellStateFilled::Enter};
  TickEvent = {this, &CellStateFilled::Tick};
}

void CellStateFilled::Enter() {
  Cell& cell = *OwnerCell();
  Tick();
  if (cell.PreState == eCellState::InFillEnd) LandFallingChips(cell);
  // Comes after the report, so listeners still see the fall's numbers.
  cell.FallingChips().ResetFallingState();
}

void CellStateFilled::Tick() {
  if (OwnerCell()->HasFlag(eCellFlag::UnReachable)) OwnerCell()->EnterState(eCellState::Pause);
}

CellStateSwap::CellStateSwap(Cell* cell) : CellStateAction(cell, eCellState::Swap) { TickEvent = {this, &CellStateSwap::Tick}; }

void CellStateSwap::Tick() {
  // The function is copied first, since it may change the state and with it the parameter that
  // holds it.
  if (Func<void> tick = Param() ? Param()->TickFrame : nullptr) tick();
}

CellStateSpawnBonus::CellStateSpawnBonus(Cell* cell) : CellStateAction(cell, eCellState::SpawnBonus) {
  EnterEvent = {this, &CellStateSpawnBonus::Enter};
  TickEvent = {this, &CellStateSpawnBonus::Tick};
  ExitEvent = {this, &CellStateSpawnBonus::Exit};
}

void CellStateSpawnBonus::Enter() {
  _stateFrame = 0;
  OwnerCell()->SetFlag(Cell::FlagSource::SpawnBonus, eCellFlag::BlockRainbowSelect);
  if (Param() && Param()->delayFrameCount == 0) Spawn();
}

void CellStateSpawnBonus::Tick() {
  Cell& cell = *OwnerCell();
  ++_stateFrame;
  // With a delay of 3 the third tick spawns; -1 then keeps later ticks from doing so again. A
  // delay of 0 was dealt with on entry.
  if (Param() && Param()->delayFrameCount > 0 && _stateFrame >= Param()->delayFrameCount) {
    Param()->delayFrameCount = -1;
    Spawn();
  }
  if (cell.HasDefaultLayerChips()) cell.EnterState(eCellState::Filled);
}

void CellStateSpawnBonus::Exit() {
  OwnerCell()->RemoveFlag(Cell::FlagSource::SpawnBonus, eCellFlag::BlockRainbowSelect | eCellFlag::DestroyProtect);
}

void CellStateSpawnBonus::Spawn() {
  TableLink_Chip* row = LevelController::GetChipData(Param()->BonusType);
  if (row && !OwnerCell()->FirstChip()) OwnerCell()->SpawnChip(row, 1, Param()->Color);
}

}  // namespace Assets::AOTAssembly::Game::Link
