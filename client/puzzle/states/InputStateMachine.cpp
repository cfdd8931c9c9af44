/*
 * Passes a booster from the board to the level's FSMControl in two steps. WaitUserInputState
 * copies the selected booster into the machine and moves on. CheckUseBooster turns it into an
 * order if it can be carried out, and goes straight back to waiting.
 */
#include "puzzle/states/InputStateMachine.h"

#include "puzzle/board/ChessBoard.h"
#include "puzzle/level/Level.h"
#include "puzzle/states/FSMControl.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

// A booster must be in this list or the next to become an order. One that is in neither, such as
// BoosterNone, is ignored by HasOrder.
constexpr eBoosterType kWholeBoard[] = {FullBoardHammer,   BoosterChangeChipColor, BoosterShuffle,   BoosterXcolumRandom,
                                        BoosterSquareBomb, BoosterXrowRandom,      AttackBrokenChip, ClearColorChip,
                                        CrossRay,          ReplaceChipToBroken,    ReplaceChipColor, CreateRandomBonusChip};
constexpr eBoosterType kTargeted[] = {Hammer, HeavyHammer, CrossHammer, BombHammer, ReplaceChip, BoosterCrossLaser, GiveBonus};

bool IsWholeBoard(eBoosterType booster) { return std::ranges::count(kWholeBoard, booster); }
bool IsTargeted(eBoosterType booster) { return std::ranges::count(kTargeted, booster); }

}  // namespace

const std::array<StateRelation<eInputStateType>, 2> InputStateMachine::Relations = {{
    {eStateType::WaitUserInput, eStateType::CheckUseBooster},
    {eStateType::CheckUseBooster, eStateType::WaitUserInput},
}};

bool InputStateMachine::HasOrder(const ChessBoard& board) {
  std::optional<eBoosterType> booster = board.SelectedBooster;
  // A list of targets only has to exist here. Whether it is empty is checked in
  // CheckUseBooster::Enter.
  return booster && (IsWholeBoard(*booster) || (IsTargeted(*booster) && board.SelectedPosList));
}

std::unique_ptr<IState<eInputStateType>> InputStateMachine::NewState(eStateType type) {
  if (type == eStateType::WaitUserInput) return std::make_unique<WaitUserInputState>(_chessBoard, this);
  if (type == eStateType::CheckUseBooster) return std::make_unique<CheckUseBooster>(_chessBoard, this);
  throw std::invalid_argument("Error State Type: " + NameText(type));
}

void WaitUserInputState::Update() {
  if (!InputStateMachine::HasOrder(*_chessBoard)) return;
  // Must be set before EnterNextState, since CheckUseBooster::CanEnter asks for it.
  _stateMachine->UseBooster = true;
  _stateMachine->SelectedBooster = *_chessBoard->SelectedBooster;
  // Comes after the booster is copied. The target positions are not copied: CheckUseBooster::Enter
  // and later ExecuteBoosterState::TakeChain still read them from the board.
  _chessBoard->ClearSelectedPos(false);
  _stateMachine->EnterNextState();
}

void CheckUseBooster::Enter() {
  _chessBoard->InitializeCellFalling();
  eBoosterType booster = _stateMachine->SelectedBooster;
  const auto& targets = _chessBoard->SelectedPosList;
  // A targeted booster with an empty list makes no order, but the machine returns to waiting all
  // the same.
  if (IsWholeBoard(booster) || (IsTargeted(booster) && targets && !targets->empty())) {
    FSMControl& control = *_chessBoard->Owner()->FsmControl;
    control.UseBooster = true;
    control.BoosterType = booster;
  }
  // Closes CanEnter again until the next order, and has to happen before this state is left.
  _stateMachine->UseBooster = false;
  _stateMachine->EnterNextState();
}

}  // namespace Assets::AOTAssembly::Game::Link
