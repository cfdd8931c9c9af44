/*
 * Tests of the state machine, built on small states that append to one shared string: "e" for an
 * entry, "r" for a re-entry, "x" for an exit, a bare letter for a tick. Calls() hands the string
 * over and empties it, so a comparison covers the steps since the last read. The fixture registers
 * A as 1 and B as 2 and leaves the machine stopped, so a test that needs ticks has to set it
 * Running first.
 */
#include "util/FSM.h"

#include "host/base/LogLines.h"

using namespace Utils;

namespace {

std::string calls;

template <char name>
struct Step : StateBase {
  // The letters are written before the answer is known, so a refused entry shows up as "e" too.
  bool OnEnter(StateBase* last, bool reenter) override {
    calls += reenter ? "r" : "e";
    calls += name;
    return StateBase::OnEnter(last, reenter) && !refuses;
  }
  // The state's own letter comes before the base's Run, which ticks the active sub-states; a
  // parent therefore stands ahead of them in the string.
  StateBase* Run(float delta) override {
    calls += name;
    StateBase::Run(delta);
    if (stops) mRunning = false;
    return next;
  }
  void OnExit(StateBase* to) override {
    calls += "x";
    calls += name;
    StateBase::OnExit(to);
  }
  StateBase* next = nullptr;
  bool refuses = false, stops = false;
};
// Brings its neighbours along.
struct Leader : StateBase {
  // Changes the parent's active sub-states while the parent is still entering them.
  bool OnEnter(StateBase* last, bool reenter) override {
    mParentState->ActiveSubState<Step<'B'>>();
    mParentState->DeactiveSubState<Step<'C'>>();
    return StateBase::OnEnter(last, reenter);
  }
};
struct Again : StateBase {
  // Enters itself anew in the middle of its own tick, while the parent is going through its active
  // sub-states.
  StateBase* Run(float) override {
    mParentState->ActiveSubState<Again>();
    return nullptr;
  }
};
// Ends its machine, and yet names the one to come next.
struct Last : StateBase {
  StateBase* Run(float) override {
    mFSM->State(EFSMState::Stopped);
    return mFSM->FindState(2);
  }
};
// Made with its sub-states.
struct Whole : StateBase {
  // At this point the parent belongs to no machine yet, so mFSM is still null for both.
  Whole() { AddSubState(std::make_unique<Step<'B'>>(), 1); }
};
using A = Step<'A'>;
using B = Step<'B'>;
using C = Step<'C'>;

std::string Calls() { return std::exchange(calls, ""); }

struct Machine : testing::Test {
  Machine() {
    // The string outlives a test, so leftovers that one never read must not reach the next.
    calls.clear();
    machine.AddState(std::make_unique<A>(), 1);
    machine.AddState(std::make_unique<B>(), 2);
    machine.Init(7);
    a = machine.FindState<A>();
  }
  FSM machine;
  A* a;
};

TEST_F(Machine, GoesFromStateToState) {
  EXPECT_FALSE(machine.AddState(std::make_unique<C>(), 2));
  std::string translated;
  // Class names of the Step templates end in '>', so a transition to one of them adds "t" and one
  // to another class adds "n".
  machine.mOnTranslate = [&](const std::string& to, const std::string&) { translated += to.back() == '>' ? "t" : "n"; };
  machine.Run(1);
  EXPECT_EQ(Calls() + machine.GetCurrentStateName(), "null");
  machine.State(EFSMState::Running);
  machine.Translate(1);
  machine.Run(1);
  EXPECT_EQ(Calls(), "eAA");
  EXPECT_EQ(machine.IsRunning<A>(), a);
  // A state that names itself is re-entered without an exit, and mOnTranslate stays silent:
  // `translated` keeps its single "t".
  a->next = a;
  machine.Run(1);
  EXPECT_EQ(Calls(), "ArA");
  EXPECT_EQ(translated, "t");
  a->next = machine.FindState(2);
  // onLeave runs between the state's own exit and the next entry, hence "xA", "!", "eB".
  a->onLeave = [] { calls += "!"; };
  machine.Run(1);
  EXPECT_EQ(Calls(), "AxA!eB");
  machine.State(EFSMState::Paused);
  machine.Run(1);
  // While its onLeave runs, B still counts as the current state ("+"); only afterwards is the name
  // "null".
  machine.GetCurrentState()->onLeave = [&] { calls += machine.IsRunning<B>() ? "+" : "-"; };
  machine.State(EFSMState::Stopped);
  EXPECT_EQ(Calls() + machine.GetCurrentStateName(), "xB+null");
  machine.State(EFSMState::Running);
  machine.Translate(1);
  // The handler stops the machine during an exit that is already under way; A must still be left
  // just once.
  a->onLeave = [&] { machine.State(EFSMState::Stopped); };
  machine.OnExit(nullptr);
  EXPECT_EQ(Calls() + machine.GetCurrentStateName(), "eAxAnull");

  EXPECT_EQ(machine.Translate<C>(), nullptr);
  EXPECT_THROW(machine.Translate(9), std::invalid_argument);
  FSM other;
  other.AddState(std::make_unique<C>(), 1);
  std::string log;
  machine.SetLogger([&](const std::string& line) { log += line; });
  // C belongs to the other machine, so it isn't entered, and the log line is all that comes of it.
  machine.Translate(other.FindState(1));
  EXPECT_EQ(Calls() + log, "[FSM]  null: Trans State Imm: null -> Step<(char)67> failed! dst state is not a state the FSM");
}

TEST_F(Machine, AStateThatTheLastOneLeadsToAsItEndsIsEnteredOnce) {
  machine.AddState(std::make_unique<C>(), 3);
  machine.Translate(1);
  // On the way to C the handler asks for B. The string reads eA, xA, xC, eB: C gets an exit
  // without an entry, and B is entered a single time.
  a->onLeave = [&] { machine.Translate(2); };
  machine.Translate(3);
  EXPECT_EQ(Calls() + machine.GetCurrentStateName(), "eAxAxCeB" + machine.FindState<B>()->Name());
  machine.Translate(1);
  // Here the handler leads back to the state being left, so A is entered again after B's exit.
  a->onLeave = [&] { machine.Translate(1); };
  machine.Translate(2);
  EXPECT_EQ(Calls(), "xBeAxAxBeA");
}

TEST_F(Machine, ASubStateThatIsActivatedAsItsParentEndsWaitsForTheNextTime) {
  a->AddSubState(std::make_unique<C>(), 1);
  machine.Translate(1);
  // The parent is already ending, so C isn't entered now; "eC" follows "eA" at the parent's next
  // entry.
  a->onLeave = [&] { a->ActiveSubState<C>(); };
  machine.Translate(2);
  EXPECT_EQ(Calls(), "eAxAeB");
  machine.Translate(1);
  EXPECT_EQ(Calls(), "xBeAeC");
}

TEST_F(Machine, AStateThatLeadsOnWhileTheMachineStopsLeadsNowhere) {
  machine.State(EFSMState::Running);
  machine.Translate(1);
  a->onLeave = [&] { machine.Translate(2); };
  machine.State(EFSMState::Stopped);
  EXPECT_EQ(Calls(), "eAxA");
  // Stopped only holds back the ticks: a transition asked for by hand still enters its state.
  machine.Translate(2);
  EXPECT_EQ(Calls(), "eB");
}

TEST_F(Machine, NothingComesAfterTheStateThatStoppedIt) {
  machine.AddState(std::make_unique<Last>(), 3);
  machine.State(EFSMState::Running);
  // Last writes no letters, so an empty string shows that B, which its Run returned, was not
  // entered.
  machine.Translate(3);
  machine.Run(1);
  EXPECT_EQ(Calls() + machine.GetCurrentStateName(), "null");
}

TEST_F(Machine, SubStatesRunAlong) {
  a->AddSubState(std::make_unique<A>(), 1);
  a->AddSubState(std::make_unique<B>(), 2);
  a->AddSubState(std::make_unique<C>(), 3);
  EXPECT_FALSE(a->AddSubState(std::make_unique<C>(), 3));
  // The parent isn't active yet, so these calls enter nothing. Its own entry then brings them in,
  // in the order of activation: eA for the parent, then eA, eB, eC.
  a->ActiveSubState<A>();
  a->ActiveSubState<B>();
  a->ActiveSubState<C>();
  EXPECT_EQ(Calls(), "");
  machine.State(EFSMState::Running);
  machine.Translate(1);
  EXPECT_EQ(Calls(), "eAeAeBeC");
  // B still runs in the tick in which it stops: the first gives "AABC", the second "AAC".
  a->FindSubState<B>()->stops = true;
  machine.Run(1);
  machine.Run(1);
  EXPECT_EQ(Calls(), "AABCAAC");
  a->DeactiveSubState<A>();
  // The refused entry leaves "eB" but doesn't make B active, so the parent's exit below lists only
  // C after it.
  a->FindSubState<B>()->refuses = true;
  EXPECT_EQ(a->ActiveSubState<B>(), nullptr);
  EXPECT_EQ(Calls(), "xAeB");
  machine.Translate(2);
  EXPECT_EQ(Calls(), "xAxCeB");

  host::LogLines log;
  machine.FindState<B>()->ActiveSubState<C>();
  EXPECT_THAT(log.Take(), testing::HasSubstr("ActiveSubState failed!"));
}

TEST_F(Machine, SubStatesThatCameBeforeTheMachineKnowIt) {
  machine.AddState(std::make_unique<Whole>(), 3);
  auto* sub = machine.FindState<Whole>()->FindSubState<B>();
  // Goes through the sub-state's own mFSM, which it can only have received when its parent joined
  // the machine.
  sub->Translate(1);
  EXPECT_EQ(machine.GetCurrentState(), a);
  machine.Init(8);
  EXPECT_EQ(std::any_cast<int>(sub->mObject), 8);
}

TEST_F(Machine, SubStatesThatEnterMayChangeTheOthers) {
  a->AddSubState(std::make_unique<Leader>(), 1);
  a->AddSubState(std::make_unique<B>(), 2);
  a->AddSubState(std::make_unique<C>(), 3);
  // Leader's entry brings in B and drops C before C's turn, so neither "eC" nor "xC" appears.
  a->ActiveSubState<Leader>();
  a->ActiveSubState<C>();
  machine.State(EFSMState::Running);
  machine.Translate(1);
  EXPECT_EQ(Calls(), "eAeB");
  machine.Run(1);
  EXPECT_EQ(Calls(), "AB");
}

TEST_F(Machine, ASubStateThatBeginsAnewTakesNobodysTurn) {
  a->AddSubState(std::make_unique<Again>(), 1);
  a->AddSubState(std::make_unique<B>(), 2);
  a->AddSubState(std::make_unique<C>(), 3);
  machine.State(EFSMState::Running);
  machine.Translate(1);
  a->ActiveSubState<Again>();
  a->ActiveSubState<B>();
  a->ActiveSubState<C>();
  // Drops the letters of the entries, so that only the tick is compared.
  Calls();
  machine.Run(1);
  EXPECT_EQ(Calls(), "ABC");
}

}  // namespace
