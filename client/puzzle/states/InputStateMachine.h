#pragma once
// Turns what the board has accepted into an order for the game's machine, within one update.
#include <array>

#include "puzzle/states/BoardState.h"

namespace Assets::AOTAssembly::Game::Link {

enum class eInputStateType : int32_t { WaitUserInput, CheckUseBooster };

class InputStateMachine : public StateMachine<eInputStateType> {
 public:
  using eStateType = eInputStateType;
  static const std::array<StateRelation<eStateType>, 2> Relations;

  explicit InputStateMachine(ChessBoard* chessBoard) : StateMachine(chessBoard, Relations, eStateType::WaitUserInput) {}
  // A booster for the whole board is selected, or one with its targets.
  static bool HasOrder(const ChessBoard& board);

  std::unique_ptr<IState<eStateType>> NewState(eStateType type) override;

  bool UseBooster = false;
  eBoosterType SelectedBooster = BoosterNone;
};

class WaitUserInputState : public BoardState<InputStateMachine, eInputStateType::WaitUserInput> {
 public:
  using BoardState::BoardState;
  void Update() override;
};

class CheckUseBooster : public BoardState<InputStateMachine, eInputStateType::CheckUseBooster> {
 public:
  using BoardState::BoardState;
  bool CanEnter() override { return _stateMachine->UseBooster; }
  void Enter() override;
};

}  // namespace Assets::AOTAssembly::Game::Link
