#pragma once
#include <algorithm>
#include <memory>
#include <span>
#include <stdexcept>
#include <vector>

#include "host/base/Type.h"
#include "puzzle/basics/LinkGlobalConfig.h"
#include "puzzle/basics/Vocabulary.h"

namespace Assets::AOTAssembly::Game::Link {

template <class T>
struct StateRelation {
  T FromState, ToState;
};

template <class T>
class IState {
 public:
  virtual ~IState() = default;
  virtual T StateType() const = 0;
  virtual bool CanEnter() = 0;
  virtual void Enter() = 0;
  virtual void Exit() = 0;
  virtual void Update() = 0;
  virtual void Dispose() = 0;
};

// Moves by itself along a table of relations, the first that fits. It has a state for each type that the table names,
// made once, when it is first used. Entering a state may run a whole chain of moves.
template <class T>
class StateMachine {
 public:
  virtual ~StateMachine() = default;

  void Start() {
    _currentState = &StateOf(_startStateType);
    D::Log(host::ShortName(typeid(*this)) + " Enter " + NameText(_startStateType));
    _currentState->Enter();
  }

  T GetCurrentStateType() const {
    if (!_currentState) throw std::logic_error("Current State Is Null");
    return _currentState->StateType();
  }

  // Goes anywhere, whatever the table says.
  void Enter(T stateType) { Enter(StateOf(stateType)); }
  void Enter(IState<T>& state) {
    OnStateWillChange(GetCurrentStateType(), state.StateType());
    if (!disposed_) _currentState->Exit();
    if (disposed_) return;  // by a listener
    _currentState = &state;
    state.Enter();
  }

  void EnterNextState() {
    if (disposed_) return;
    T current = GetCurrentStateType();
    for (const auto& [from, to] : _toStateDicts)
      if (from == current && to->CanEnter()) return Enter(*to);
  }

  void Update() {
    if (_currentState && !disposed_) _currentState->Update();
  }

  // The states stay in memory: one of them may be running.
  virtual void Dispose() {
    for (const auto& state : _stateDicts) state->Dispose();
    disposed_ = true;
  }

 protected:
  // The table must outlast the machine.
  StateMachine(ChessBoard* chessBoard, std::span<const StateRelation<T>> relations, T startStateType)
      : _chessBoard(chessBoard), _relations(relations), _startStateType(startStateType) {}

  virtual std::unique_ptr<IState<T>> NewState(T type) = 0;
  virtual void OnStateWillChange(T exitStateType, T enterStateType) {}

  ChessBoard* _chessBoard;

 private:
  IState<T>* Find(T type) const {
    auto found = std::ranges::find(_stateDicts, type, &IState<T>::StateType);
    return found == _stateDicts.end() ? nullptr : found->get();
  }

  IState<T>& StateOf(T type) {
    if (_stateDicts.empty()) MakeStates();
    IState<T>* state = disposed_ ? nullptr : Find(type);
    if (!state) throw std::out_of_range("The machine has no state " + NameText(type));
    return *state;
  }

  // A constructor couldn't reach NewState.
  void MakeStates() {
    for (const auto& [from, to] : _relations) {
      for (T type : {from, to})
        if (!Find(type)) _stateDicts.push_back(NewState(type));
      _toStateDicts.emplace_back(from, Find(to));
    }
  }

  std::vector<std::unique_ptr<IState<T>>> _stateDicts;
  std::vector<std::pair<T, IState<T>*>> _toStateDicts;
  IState<T>* _currentState = nullptr;
  std::span<const StateRelation<T>> _relations;
  T _startStateType;
  bool disposed_ = false;
};

}  // namespace Assets::AOTAssembly::Game::Link
