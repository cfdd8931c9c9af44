/*
 * Defines which state may follow which, creates the state objects, and counts the reshuffles
 * between two waits. The count limits how often ReshuffleState can be entered, so a board that
 * stays without a move still ends in Wait.
 */
#include "puzzle/states/GameStateMachine.h"

#include "puzzle/board/ChessBoard.h"
#include "puzzle/level/Level.h"
#include "puzzle/states/GameStates.h"

namespace Assets::AOTAssembly::Game::Link {

// Wait leads nowhere in this table: FSMControl takes the machine out of it by entering
// ExecuteBooster directly. ReshuffleState doesn't use its relation either, but enters CheckFalling
// itself.
const std::array<StateRelation<eGameStateType>, 6> GameStateMachine::GameStateRelations = {{
    {eStateType::ExecuteBooster, eStateType::CheckFalling},
    {eStateType::Initialize, eStateType::CheckFalling},
    {eStateType::CheckFalling, eStateType::CheckObstacles},
    {eStateType::CheckObstacles, eStateType::Reshuffle},
    {eStateType::CheckObstacles, eStateType::Wait},
    {eStateType::Reshuffle, eStateType::Wait},
}};

std::unique_ptr<IState<eGameStateType>> GameStateMachine::NewState(eStateType type) {
  switch (type) {
    case eStateType::Initialize: return std::make_unique<InitializeState>(_chessBoard, this);
    case eStateType::CheckFalling: return std::make_unique<CheckFallingState>(_chessBoard, this);
    case eStateType::ExecuteBooster: return std::make_unique<ExecuteBoosterState>(_chessBoard, this);
    case eStateType::CheckObstacles: return std::make_unique<CheckObstaclesState>(_chessBoard, this);
    case eStateType::Wait: return std::make_unique<WaitState>(_chessBoard, this);
    case eStateType::Reshuffle: return std::make_unique<ReshuffleState>(_chessBoard, this);
    case eStateType::AddSteps: return std::make_unique<AddStepsState>(_chessBoard, this);
    case eStateType::GameFail: return std::make_unique<GameFailState>(_chessBoard, this);
    case eStateType::Settlement: return std::make_unique<SettlementState>(_chessBoard, this);
    case eStateType::GameSuccess: return std::make_unique<GameSuccessState>(_chessBoard, this);
    // None ends here too, as it has no state object.
    default: throw std::invalid_argument("Error State Type: " + NameText(type));
  }
}

void GameStateMachine::OnStateWillChange(eStateType exitStateType, eStateType enterStateType) {
  // At 100 GaveUpReshuffling turns true and ReshuffleState::CanEnter refuses, even if a reshuffle
  // is forced.
  if (enterStateType == eStateType::Reshuffle) ++reshuffles_;
  if (enterStateType == eStateType::Wait) {
    // Reached after the limit, or with a count of 0 if CanReshuffleHelp said no from the start.
    // The count must be reported before it is cleared for the next move.
    if (_chessBoard->NeedReshuffle())
      D::Error("Level {0} has no move after {1} reshuffles", _chessBoard->Owner()->Data()->LevelId(), reshuffles_);
    reshuffles_ = 0;
  }
  // Comes last, as a listener may end the level.
  LevelLogicDelegate::Inst().RaiseStateWillChange(exitStateType, enterStateType);
}

}  // namespace Assets::AOTAssembly::Game::Link
