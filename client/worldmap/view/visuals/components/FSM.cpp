/*
 * Keeps numbered states, one of them current: AddState collects them, Init prepares them and
 * enters the start state, Translate moves on and Update drives the current one. A callback may
 * destroy the states while it runs, so the running one is held by a shared pointer and fields are
 * read again afterwards.
 */
#include "worldmap/view/visuals/components/FSM.h"

#include <algorithm>

#include "engine/core/D.h"

namespace Velkin::BigSceneFx::View {

bool FSM::AddState(std::shared_ptr<State> state, int id, bool isStartState) {
  if (FindState(id)) return false;
  state->Id = id;
  state->FSM = this;
  state->Owner = Owner();
  if (isStartState) _startState = state.get();
  StateList.push_back(std::move(state));
  return true;
}

FSM::State* FSM::FindState(int id) const {
  auto found = std::ranges::find(StateList, id, &State::Id);
  return found != StateList.end() ? found->get() : nullptr;
}

// A state may end its own visual, and with it the list.
std::shared_ptr<FSM::State> FSM::Hold(const State* state) const {
  auto found = std::ranges::find(StateList, state, &std::shared_ptr<State>::get);
  return found != StateList.end() ? *found : nullptr;
}

bool FSM::Init() {
  for (size_t i = 0; i < StateList.size(); ++i)
    if (!StateList[i]->OnInit()) return false;
  if (_startState) Translate(_startState);
  Enable(true);
  return true;
}

void FSM::Translate(State* next) {
  State* last = std::exchange(_curState, next);
  bool reenter = last == next;
  std::shared_ptr<State> left = Hold(last);
  if (last && !reenter) last->OnExit(next);
  // _curState, not next: an OnExit that destroys the machine leaves null here, and then nothing is
  // entered.
  std::shared_ptr<State> entered = Hold(_curState);
  if (_curState) _curState->OnEnter(last, reenter);
}

FSM::State* FSM::Translate(int id) {
  State* next = FindState(id);
  if (next) Translate(next);
  else VlkGame::D::Error("[FSM.Translate] {0} not found state id={1}", host::ShortName(typeid(*this)), id);
  // Looked up again, since the move may have emptied the list and next would dangle.
  return FindState(id);
}

void FSM::Update() {
  std::shared_ptr<State> running = Hold(_curState);
  if (_curState) _curState->OnUpdate();
}

void FSM::OnDestroy(bool) {
  // The current state still gets its OnExit, before the list goes.
  Translate(nullptr);
  _startState = _curState = nullptr;
  for (const auto& state : std::exchange(StateList, {})) state->OnDestroy();
}

}  // namespace Velkin::BigSceneFx::View
