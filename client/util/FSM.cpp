/*
 * Runs a state machine whose states can hold active sub-states, and which is a state itself, so
 * machines can be nested. Init hands the target and the machine down the tree; Run then drives the
 * current state, follows the state it returns, and afterwards runs the machine's own sub-states.
 * Transitions from Run and from Translate meet in Go, which exits the old state before entering
 * the new. States are owned by the lists they were added to, and the other pointers only refer to
 * them. Callbacks may change the machine while it works, which explains most of the copying and
 * re-checking.
 */
#include "util/FSM.h"

#include <algorithm>
#include <stdexcept>

#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/Type.h"
#include "util/EnumValues.h"

namespace Utils {

// Gives the class of the object itself, so a search by type matches that exact class and not a
// base of it.
static const std::type_info& ClassOf(const StateBase& state) { return typeid(state); }

void StateBase::Log(std::string_view what) const {
  if (mFSM && mFSM->EnableLog()) mFSM->Log(Format("[FSM]  {0}: {1}", mFSM->mName, what));
}

bool StateBase::Init(std::any target) {
  mObject = std::move(target);
  // A machine that belongs to no other becomes its own machine, so its log lines and sub-states
  // have one to refer to.
  if (!mFSM) mFSM = dynamic_cast<Utils::FSM*>(this);
  Share();
  Log("Init State: " + mName);
  mInit = true;
  return true;
}

// Fills only what is still empty, so a sub-state with its own target or machine keeps it.
void StateBase::Share() {
  for (const auto& state : subStates_) {
    if (!state->mFSM) state->mFSM = mFSM;
    if (!state->mObject.has_value()) state->mObject = mObject;
    state->Share();
  }
}

bool StateBase::OnEnter(StateBase*, bool reenter) {
  Log(Format("Enter State: {0} {1}", mName, mObject.has_value() ? host::FullName(mObject.type()) : "null"));
  // Set before the sub-states are entered: one that is activated from their OnEnter is then
  // entered at once.
  mRunning = true;
  // One that enters may change the list.
  for (StateBase* state : std::vector(active_))
    if (IndexOfActiveSubState(state) >= 0 && !state->OnEnter(nullptr, reenter)) std::erase(active_, state);
  return true;
}

StateBase* StateBase::Run(float deltaTime) {
  // Marks this round. A sub-state whose turn_ equals it has had its turn, so each runs once
  // however the list shifts, and one newly activated during the round can still get its turn.
  const uint32_t tick = ++tick_;
  for (;;) {
    // Each may change the list, so the next is the first that has yet to have its turn.
    auto next = std::ranges::find_if(active_, [tick](const StateBase* state) { return state->turn_ != tick; });
    if (next == active_.end()) return nullptr;
    StateBase* state = *next;
    state->turn_ = tick;
    state->Run(deltaTime);
    // A sub-state that has exited during its turn is dropped without a second OnExit.
    if (!state->mRunning) std::erase(active_, state);
  }
}

void StateBase::OnExit(StateBase*) {
  Log("Exit State: " + mName);
  mRunning = false;  // first: what is called here may enter it anew, and activate sub-states for then
  // The list is emptied before the calls, so an OnExit that activates or deactivates sub-states
  // can't disturb this loop.
  for (StateBase* state : std::exchange(active_, {})) state->OnExit(nullptr);
  // The handler is good for one exit. It is taken out before the call, so it may set a new one for
  // the next.
  if (auto leave = std::exchange(onLeave, nullptr)) leave();
  if (mFSM) mFSM->mPrevState = this;
}

bool StateBase::AddSubState(std::unique_ptr<StateBase> state, int id) {
  // Ids are unique among siblings. On false the state handed over is destroyed with its pointer.
  for (const auto& other : subStates_)
    if (other->mID == id) return false;
  state->mID = id;
  state->mName = host::ShortName(ClassOf(*state));
  state->mParentState = this;
  state->mObject = mObject;
  state->mFSM = mFSM;
  state->mInit = true;
  state->Share();
  subStates_.push_back(std::move(state));
  return true;
}

StateBase* StateBase::FindSubState(const std::type_info& type) const {
  for (const auto& state : subStates_)
    if (ClassOf(*state) == type) return state.get();
  return nullptr;
}

int StateBase::IndexOfActiveSubState(const StateBase* state) const {
  auto found = std::find(active_.begin(), active_.end(), state);
  return found == active_.end() ? -1 : int(found - active_.begin());
}

StateBase* StateBase::ActiveSubState(const std::type_info& type) {
  StateBase* state = FindSubState(type);
  if (!state) {
    host::Console::Write(host::LogType::Error,
                         Format("ActiveSubState failed! State:{0}  subState:{1}", mName, host::ShortName(type)));
    return nullptr;
  }
  // An already active sub-state is exited first, then entered anew and put at the end of the list.
  // If the parent isn't running, it is only listed, and the parent's OnEnter enters it later.
  Deactivate(state);
  if (mRunning && !state->OnEnter(nullptr, false)) return nullptr;
  active_.push_back(state);
  return state;
}

void StateBase::Deactivate(StateBase* state) {
  // Off the list before OnExit, and no OnExit for one that was listed but not entered.
  if (std::erase(active_, state) && state->mRunning) state->OnExit(nullptr);
}

// Both need a state that belongs to a machine, as mFSM is used unchecked.
StateBase* StateBase::Translate(int id) { return mFSM->Translate(id); }
void StateBase::TranslateState(StateBase* state) { mFSM->Translate(state); }

bool FSM::AddState(std::unique_ptr<StateBase> state, int id, bool isStartState) {
  if (FindState(id)) return false;
  state->mID = id;
  state->mName = host::ShortName(ClassOf(*state));
  state->mFSM = this;
  state->Share();
  if (isStartState) mStartState = state.get();
  states_.push_back(std::move(state));
  return true;
}

StateBase* FSM::FindState(int id) const {
  for (const auto& state : states_)
    if (state->mID == id) return state.get();
  return nullptr;
}

StateBase* FSM::FindState(const std::type_info& type) const {
  for (const auto& state : states_)
    if (ClassOf(*state) == type) return state.get();
  return nullptr;
}

bool FSM::Init(std::any target) {
  // Each state gets its own copy of the target. The first refusal ends the Init, with the states
  // before it already initialised.
  for (const auto& state : states_)
    if (!state->Init(target)) return false;
  state_ = EFSMState::Stopped;
  Log("[FSM] " + mName + ": Init");
  return StateBase::Init(std::move(target));
}

bool FSM::OnEnter(StateBase* lastState, bool reenter) {
  if (mStartState) mCurState = mStartState;
  return StateBase::OnEnter(lastState, reenter);
}

StateBase* FSM::Run(float deltaTime) {
  // Unless the machine is running, neither the current state nor the sub-states get their turn.
  if (state_ != EFSMState::Running) return nullptr;
  if (mCurState) {
    // Null means stay; any other result is the state to go to.
    StateBase* next = mCurState->Run(deltaTime);
    if (next && state_ != EFSMState::Stopped) {  // it may have stopped the machine
      Log(Format("[FSM] {0}: Trans State: {1} -> {2}", mName, GetCurrentStateName(), next->mName));
      Go(next);
    }
  }
  return StateBase::Run(deltaTime);
}

void FSM::OnExit(StateBase* nextState) {
  Leave();
  StateBase::OnExit(nextState);
}

// While it exits it still is the current one, and may stop the machine itself.
void FSM::Leave() {
  // Resets both pointers on each way out, even if OnExit throws.
  struct Left {
    FSM& machine;
    ~Left() { machine.mCurState = machine.leaving_ = nullptr; }
  } left{*this};
  // A second call from within OnExit stops here, so the state isn't exited twice.
  if (!mCurState || leaving_ == mCurState) return;
  leaving_ = mCurState;
  mCurState->OnExit(nullptr);
}

void FSM::State(EFSMState state) {
  if (state == state_) return;
  Log(Format("[FSM]  {0}: state: {1}->{2}", mName, EnumName(state_), EnumName(state)));
  state_ = state;
  if (onStateChanged) onStateChanged(this, state);
  // Reads the member, not the argument, because the callback may have set another state by now.
  if (state_ == EFSMState::Stopped) Leave();
}

StateBase* FSM::Translate(int id) {
  StateBase* state = FindState(id);
  if (!state) {
    std::string text = Format("[FSM] {0}: TranslateImm failed! {1}", mName, id);
    Log(text);
    // An unknown id throws, whereas a null state is ignored and a state of another machine is only
    // logged.
    throw std::invalid_argument(text);
  }
  Translate(state);
  return state;
}

void FSM::Translate(StateBase* state) {
  if (!state) return;
  std::string text = Format("[FSM]  {0}: Trans State Imm: {1} -> {2}", mName, GetCurrentStateName(), state->mName);
  if (state->mFSM != this) return Log(text + " failed! dst state is not a state the FSM");
  Log(text);
  Go(state);
}

void FSM::Go(StateBase* next) {
  if (leaving_) return;  // the machine is stopping, and nobody would leave the next state
  // Going to the current state enters it again with reenter set, without an exit and without
  // telling mOnTranslate.
  if (next == mCurState) {
    next->OnEnter(next, true);
    return;
  }
  // Switched before OnExit runs, so a transition made there already starts from next.
  mLastState = std::exchange(mCurState, next);
  if (mLastState) mLastState->OnExit(next);
  // The exit may have led elsewhere, and there the state has been entered then.
  if (mCurState && (mCurState == next || !mCurState->mRunning)) mCurState->OnEnter(mLastState, false);
  auto name = [](StateBase* state) { return state ? host::FullName(ClassOf(*state)) : "none"; };
  if (mOnTranslate) mOnTranslate(name(mCurState), name(mLastState));
}

}  // namespace Utils
