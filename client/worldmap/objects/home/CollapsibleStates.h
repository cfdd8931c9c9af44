#pragma once
// What a castle shows in each of its states. While one is entered, its machine's CurrentState is still the one before.
#include <any>

#include "worldmap/objects/home/eCollapsibleState.h"

namespace SlgGame::Collapsiable {

class CollapsibleRoot;
class CollapsibleStateMachine;

class CollapsedStateBase {
 public:
  explicit CollapsedStateBase(CollapsibleStateMachine& machine) : Machine(machine) {}
  virtual ~CollapsedStateBase() = default;

  virtual eCollapsibleState StateType() const { return eCollapsibleState::None; }
  virtual void EnterState(const std::any& param) = 0;
  virtual void ExitState(eCollapsibleState next) = 0;
  virtual bool IsComplete(bool forward) const = 0;
  virtual void Update(float /*deltaTime*/) {}

  CollapsibleStateMachine& Machine;

 protected:
  CollapsibleRoot& Root() const;
};

// Most states have nothing to undo and nothing to wait for.
template <eCollapsibleState state>
class PlainState : public CollapsedStateBase {
 public:
  using CollapsedStateBase::CollapsedStateBase;
  eCollapsibleState StateType() const override { return state; }
  void ExitState(eCollapsibleState) override {}
  bool IsComplete(bool) const override { return true; }
};

class State_Init : public PlainState<eCollapsibleState::Init> {
 public:
  using PlainState::PlainState;
  void EnterState(const std::any& param) override;
  bool IsComplete(bool forward) const override;
  void Update(float deltaTime) override;
};

class State_Collapsed : public PlainState<eCollapsibleState::Collapsed> {
 public:
  using PlainState::PlainState;
  void EnterState(const std::any& param) override;
};

// Waits for the home's buildings: first for what they are, then for their models.
class State_BeforeExpanding : public PlainState<eCollapsibleState::BeforeExpanding> {
 public:
  enum class State : int32_t { None, LoadingChildData, LoadingChildModel, Prepared };

  using PlainState::PlainState;
  void EnterState(const std::any& param) override;
  bool IsComplete(bool forward) const override { return !forward || state_ == State::Prepared; }
  void Update(float deltaTime) override;

 private:
  void Step(float deltaTime);
  void Go(State state) {
    state_ = state;
    timer_ = 0;
  }

  State state_ = State::None;
  float timer_ = 0;
};

// The morph, in either direction.
class State_Expanding : public PlainState<eCollapsibleState::Expanding> {
 public:
  enum class eHallTransitionState : int32_t { None, TransitionIn, TransitionOut };

  using PlainState::PlainState;
  void EnterState(const std::any& param) override;
  void ExitState(eCollapsibleState next) override;
  void Update(float) override { RefreshHall(); }

 private:
  void RefreshHall();

  eHallTransitionState mHallTransState = eHallTransitionState::None;
};

class State_Expanded : public PlainState<eCollapsibleState::Expanded> {
 public:
  using PlainState::PlainState;
  void EnterState(const std::any& param) override;
};

}  // namespace SlgGame::Collapsiable
