#pragma once
// Walks the board through a move:
//
//   Initialize -> CheckFalling -> CheckObstacles -> Wait -> (a move) -> ExecuteBooster -> CheckFalling ...
//                      ^---------- Reshuffle <-'
#include <array>

#include "puzzle/basics/StateMachine.h"

namespace Assets::AOTAssembly::Game::Link {

enum class eGameStateType : int32_t {
  Initialize,
  CheckFalling,
  ExecuteBooster,
  CheckObstacles,
  Wait,
  Reshuffle,
  AddSteps,
  GameFail,
  Settlement,
  GameSuccess,
  None,
};

class GameStateMachine : public StateMachine<eGameStateType> {
 public:
  using eStateType = eGameStateType;
  static const std::array<StateRelation<eStateType>, 6> GameStateRelations;

  explicit GameStateMachine(ChessBoard* chessBoard) : StateMachine(chessBoard, GameStateRelations, eStateType::Initialize) {}
  void UpdateIsSettlementCompleted() {}
  // Some boards can't be made playable.
  bool GaveUpReshuffling() const { return reshuffles_ >= kMostReshuffles; }

  std::unique_ptr<IState<eStateType>> NewState(eStateType type) override;

  bool IsSettlementCompleted = false, IsReshuffleFail = false;

 protected:
  void OnStateWillChange(eStateType exitStateType, eStateType enterStateType) override;

 private:
  static constexpr int kMostReshuffles = 100;
  int reshuffles_ = 0;  // in a row
};

}  // namespace Assets::AOTAssembly::Game::Link
