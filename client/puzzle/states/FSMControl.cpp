/*
 * Creates and starts a level's two machines and steps them, input first, so that an order accepted
 * in an update reaches the game's machine in the same one.
 */
#include "puzzle/states/FSMControl.h"

#include "puzzle/basics/RunningCall.h"

namespace Assets::AOTAssembly::Game::Link {

void FSMControl::Setup(ChessBoard* chessBoard) {
  _gameStateMachine = std::make_unique<Link::GameStateMachine>(chessBoard);
  _gameStateMachine->Start();
  _inputStateMachine = std::make_unique<Link::InputStateMachine>(chessBoard);
  _inputStateMachine->Start();
  HasInSettlement = false;
  if (LinkGlobalConfig::IsClient())
    UpdateAction = FrameSchedule::Inst().RegisterAction(eFrameActionPriority::Other, {this, &FSMControl::Update}, -1);
}

void FSMControl::Update() {
  OnExecuteImmediately();
  _gameStateMachine->Update();
}

void FSMControl::OnExecuteImmediately() {
  RunningCall call;
  _inputStateMachine->Update();
  // The input update may have disposed of this object, hence the check. The order breaks into
  // whatever state the game's machine is in, and UseBooster stays set until ExecuteBoosterState
  // takes it.
  if (UseBooster && !disposed_ && _gameStateMachine->GetCurrentStateType() != eGameStateType::ExecuteBooster)
    _gameStateMachine->Enter(eGameStateType::ExecuteBooster);
}

void FSMControl::Clean() {
  // Emptied before Remove, so the destructor's Clean does nothing after Dispose's.
  if (UpdateAction) std::exchange(UpdateAction, nullptr)->Remove();
}

void FSMControl::Dispose() {
  Clean();
  if (GameStateMachine()) _gameStateMachine->Dispose();
  if (InputStateMachine()) _inputStateMachine->Dispose();
  // Set last: both getters return null from here on, and the machines above would be skipped.
  disposed_ = true;
}

bool FSMControl::IsWaitState() const {
  return GameStateMachine() && _gameStateMachine->GetCurrentStateType() == eGameStateType::Wait;
}

bool FSMControl::IsWaitUserInputState() const {
  return InputStateMachine() && _inputStateMachine->GetCurrentStateType() == eInputStateType::WaitUserInput;
}

}  // namespace Assets::AOTAssembly::Game::Link
