#pragma once
// The client updates these states once a frame. In other modes each does its work when it is entered, and moves on.
#include <span>

#include "puzzle/refill/CustomBirth.h"
#include "puzzle/states/BoardState.h"
#include "puzzle/states/GameStateMachine.h"

namespace Assets::AOTAssembly::Game::Link {

template <eGameStateType kType>
using GameState = BoardState<GameStateMachine, kType>;

class InitializeState : public GameState<eGameStateType::Initialize> {
 public:
  using BoardState::BoardState;
  void Enter() override { _stateMachine->EnterNextState(); }
};

class CheckFallingState : public GameState<eGameStateType::CheckFalling> {
 public:
  using BoardState::BoardState;
  void Enter() override;
  void Update() override;
  // It lasts until it is asked for again.
  const CustomBirth::Snapshot& GetCurChessBoardArray();

 private:
  struct Falls {
    CustomBirth::Chains cells;
    CustomBirth::Numbers lengths, delays;
  };
  Falls drops_, births_;
  CustomBirth::Snapshot snapshot_;
};

class ExecuteBoosterState : public GameState<eGameStateType::ExecuteBooster> {
 public:
  using BoardState::BoardState;
  bool CanEnter() override;
  void Enter() override { ExecuteBooster(); }
  void Update() override;
  void ExecuteBooster();

  // What a chain of that length leaves: by the row for the longest chain, up to this one, whose bonus is unlocked.
  EBonusType GetBonusType(int32_t count, std::span<const EBonusType> unlockBounsType) const;
  static EBonusType FromBornTypeGetEBonusType(int32_t bornTpye);

 private:
  std::shared_ptr<MatchResult> TakeChain();
};

class CheckObstaclesState : public GameState<eGameStateType::CheckObstacles> {
 public:
  using BoardState::BoardState;
  bool CanEnter() override;
  void Enter() override;
  void Update() override;
  void Exit() override;
};

class WaitState : public GameState<eGameStateType::Wait> {
 public:
  using BoardState::BoardState;
  bool CanEnter() override;
  void Enter() override;
  void Exit() override;
};

class ReshuffleState : public GameState<eGameStateType::Reshuffle> {
 public:
  using BoardState::BoardState;
  bool CanEnter() override;
  void Enter() override;
  void Update() override;
  void Exit() override;
};

// No relation leads to the last four.
class AddStepsState : public GameState<eGameStateType::AddSteps> {
 public:
  using BoardState::BoardState;
  void OnSelect(int32_t /*selection*/) { _stateMachine->EnterNextState(); }
};

class GameFailState : public GameState<eGameStateType::GameFail> {
 public:
  using BoardState::BoardState;
  bool CanEnter() override { return _stateMachine->IsReshuffleFail; }
};

// Counts down pauses that get shorter and shorter.
class SettlementState : public GameState<eGameStateType::Settlement> {
 public:
  using BoardState::BoardState;
  bool CanEnter() override { return !_stateMachine->IsSettlementCompleted; }
  void Update() override;
  void SetFinish();

  int32_t m_time_offset = 1, settlementFrame = 0;
};

class GameSuccessState : public GameState<eGameStateType::GameSuccess> {
 public:
  using BoardState::BoardState;
  bool CanEnter() override { return _stateMachine->IsSettlementCompleted; }
};

}  // namespace Assets::AOTAssembly::Game::Link
