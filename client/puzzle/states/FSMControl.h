#pragma once
#include "puzzle/basics/FrameSchedule.h"
#include "puzzle/states/GameStateMachine.h"
#include "puzzle/states/InputStateMachine.h"

namespace Assets::AOTAssembly::Game::Link {

// Drives the two machines of a level: in the client once a frame, elsewhere whenever a move comes.
class FSMControl {
 public:
  virtual ~FSMControl() { Clean(); }

  void Setup(ChessBoard* chessBoard);
  void Update();
  void OnExecuteImmediately();
  // Stops the updates.
  void Clean();
  virtual void Dispose();

  // None before Setup and after Dispose.
  Link::GameStateMachine* GameStateMachine() const { return disposed_ ? nullptr : _gameStateMachine.get(); }
  Link::InputStateMachine* InputStateMachine() const { return disposed_ ? nullptr : _inputStateMachine.get(); }
  bool IsWaitState() const;
  bool IsWaitUserInputState() const;

  bool HasInSettlement = false;
  // The next move ends with a reshuffle, needed or not.
  bool ForceReshuffle = false;
  // An order waits for the game's machine.
  bool UseBooster = false;
  eBoosterType BoosterType = BoosterNone;
  FrameAction UpdateAction;

 private:
  std::unique_ptr<Link::GameStateMachine> _gameStateMachine;
  std::unique_ptr<Link::InputStateMachine> _inputStateMachine;
  bool disposed_ = false;
};

}  // namespace Assets::AOTAssembly::Game::Link
