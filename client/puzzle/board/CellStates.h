/*
 * Wraps the states of a cell in action objects that it enters and leaves, and pairs them with the
 * parameters they take. CellStateAction does the shared work: it keeps the parameter, registers
 * the tick and calls the hooks, which derived constructors bind to their own methods. The actions
 * live on between visits, so a state's own fields are reset on entry. A parameter is shared with
 * its maker, and two of the states count in it, so a new entry needs a new one.
 */
#pragma once
// The states of a cell. Only the client ticks them; elsewhere they are just entered and left.
//
//   Filled <-> Pause (its chip blocks movement)      any -> InFilling -> InFillEnd -> Filled (a fall)
//
// Swap, Lock, FixedLock and SpawnBonus are there for the hot-update half.
#include "puzzle/basics/FrameSchedule.h"
#include "puzzle/basics/LinkGlobalConfig.h"
#include "puzzle/basics/LogicDelegates.h"
#include "puzzle/board/CellKinds.h"

namespace Assets::AOTAssembly::Game::Link {

// The virtual destructor makes it polymorphic, which the cast in OnEnter depends on.
class ICellStateParam {
 public:
  virtual ~ICellStateParam() = default;
};

struct CellStatePauseParam : ICellStateParam {};
struct CellStateWaitParam : ICellStateParam {};
struct CellStateInFillEndParam : ICellStateParam {};
struct CellStateFilledParam : ICellStateParam {};
struct CellStateInFillingParam : ICellStateParam {
  int32_t DelayFallingFrame = 0, Length = 0;
  CellList CrossCells;
};
struct CellStateJudgeFallingParam : ICellStateParam {
  int32_t LockFrame = 0;
  bool DestroyProtect = false;
};
struct CellStateSwapParam : ICellStateParam {
  Func<void> TickFrame;
};
struct CellStateLockParam : ICellStateParam {
  CellStateLockParam(eCellLockType lockType, Cell* lockByBonusCell) : LockType(lockType), LockByBonusCell(lockByBonusCell) {}
  eCellLockType LockType;
  Cell* LockByBonusCell;
};
struct CellStateFixedLockParam : CellStateLockParam {
  using CellStateLockParam::CellStateLockParam;
};
struct CellStateSpawnBonusParam : ICellStateParam {
  EBonusType BonusType = BonusNone;
  EColor Color = ColorNone;
  // 0 spawns on entry, n above 0 on the nth tick, and a negative count not at all.
  int32_t delayFrameCount = 0;
};

class ICellStateAction {
 public:
  virtual ~ICellStateAction() = default;
  virtual eCellState State() const = 0;
  virtual Cell* OwnerCell() const = 0;
  virtual ICellStateParam* Param() const = 0;
  virtual void OnEnter(std::shared_ptr<ICellStateParam> param) = 0;
  virtual void OnExit() = 0;
  virtual void Dispose() = 0;
};

template <class TParam>
class CellStateAction : public ICellStateAction {
 public:
  CellStateAction(Cell* ownerCell, eCellState state) : ownerCell_(ownerCell), state_(state) {}
  // Otherwise the schedule would go on calling an object that is gone.
  ~CellStateAction() override { StopTicks(); }

  eCellState State() const final { return state_; }
  Cell* OwnerCell() const final { return ownerCell_; }
  TParam* Param() const final { return param_.get(); }

  void OnEnter(std::shared_ptr<ICellStateParam> param) override {
    param_ = std::dynamic_pointer_cast<TParam>(std::move(param));
    // Registered before EnterEvent, which may change the state at once: OnExit then finds the
    // handle and stops the ticks. The other way round, a state already left would go on ticking.
    if (TickEvent && LinkGlobalConfig::IsClient())
      _tickHandle = FrameSchedule::Inst().RegisterAction(eFrameActionPriority::CellTickFrame, TickEvent, -1);
    if (EnterEvent) EnterEvent();
  }
  // The parameter stays until the next entry, so a hook that has just left its state can still
  // read it.
  void OnExit() override {
    StopTicks();
    if (ExitEvent) ExitEvent();
  }
  void Dispose() override {
    ownerCell_ = nullptr;
    TickEvent = EnterEvent = ExitEvent = nullptr;
    StopTicks();
  }

  Func<void> TickEvent, EnterEvent, ExitEvent;

 private:
  void StopTicks() {
    // The handle is cleared as it is used, so later calls from Dispose and the destructor find
    // nothing to remove.
    if (_tickHandle) std::exchange(_tickHandle, nullptr)->Remove();
  }

  Cell* ownerCell_;
  eCellState state_;
  std::shared_ptr<TParam> param_;
  FrameAction _tickHandle;
};

class CellStatePause : public CellStateAction<CellStatePauseParam> {
 public:
  explicit CellStatePause(Cell* cell);

 private:
  void Tick();
};

class CellStateInFilling : public CellStateAction<CellStateInFillingParam> {
 public:
  explicit CellStateInFilling(Cell* cell);

 private:
  void Enter();
  void Tick();
  // Cleared on entry, so a fall is announced once, after its delay.
  bool _playedDropAnim = false;
};

// Waits for the cell below to settle.
class CellStateInFillEnd : public CellStateAction<CellStateInFillEndParam> {
 public:
  explicit CellStateInFillEnd(Cell* cell);

 private:
  void Enter();
  void Tick();
  int32_t _enterInFillEndFrame = 0;
};

class CellStateFilled : public CellStateAction<CellStateFilledParam> {
 public:
  explicit CellStateFilled(Cell* cell);

 private:
  void Enter();
  void Tick();
};

class CellStateSwap : public CellStateAction<CellStateSwapParam> {
 public:
  explicit CellStateSwap(Cell* cell);

 private:
  void Tick();
};

// Goes to Filled on the first tick that finds a chip in the cell, whoever put it there.
class CellStateSpawnBonus : public CellStateAction<CellStateSpawnBonusParam> {
 public:
  explicit CellStateSpawnBonus(Cell* cell);

 private:
  void Enter();
  void Tick();
  void Exit();
  void Spawn();
  int32_t _stateFrame = 0;
};

// Without hooks, so it lasts until someone calls EnterState again.
struct CellStateLock : CellStateAction<CellStateLockParam> {
  explicit CellStateLock(Cell* cell) : CellStateAction(cell, eCellState::Lock) {}
};
struct CellStateFixedLock : CellStateAction<CellStateFixedLockParam> {
  explicit CellStateFixedLock(Cell* cell) : CellStateAction(cell, eCellState::FixedLock) {}
};

// No cell ever enters these two.
struct CellStateWait : CellStateAction<CellStateWaitParam> {
  // Fills its slot, so that the later states keep their indexes.
  explicit CellStateWait(Cell* cell) : CellStateAction(cell, eCellState::Wait) {}
};
struct CellStateJudgeFalling : CellStateAction<CellStateJudgeFallingParam> {
  explicit CellStateJudgeFalling(Cell* cell) : CellStateAction(cell, eCellState::JudgeFalling) {}
};

// Tells of the end of a fall; the chips forget where they came from.
void LandFallingChips(Cell& cell);

}  // namespace Assets::AOTAssembly::Game::Link
