#pragma once
#include "puzzle/basics/StateMachine.h"

namespace Assets::AOTAssembly::Game::Link {

// A state of one of the level's two machines: open to all, and idle, until it says otherwise.
template <class Machine, typename Machine::eStateType kType>
class BoardState : public IState<typename Machine::eStateType> {
 public:
  BoardState(ChessBoard* chessBoard, Machine* stateMachine) : _chessBoard(chessBoard), _stateMachine(stateMachine) {}

  typename Machine::eStateType StateType() const final { return kType; }
  bool CanEnter() override { return true; }
  void Enter() override {}
  void Exit() override {}
  void Update() override {}
  void Dispose() override {
    _chessBoard = nullptr;
    _stateMachine = nullptr;
  }

 protected:
  // Whoever hears an event may end the level meanwhile.
  bool Disposed() const { return !_chessBoard; }

  ChessBoard* _chessBoard;
  Machine* _stateMachine;
};

}  // namespace Assets::AOTAssembly::Game::Link
