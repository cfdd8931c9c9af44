#pragma once
#include <memory>
#include <vector>

#include "host/base/Action.h"
#include "worldmap/view/components/FSMState.h"
#include "worldmap/view/visuals/IGameObjectComponent.h"

namespace Velkin::BigSceneFx::View {

// A visual's states, by number. Add them, then Init.
class FSM : public IGameObjectComponent {
  DESCRIBE_AS("Velkin.BigSceneFx.View.FSM", FSM, IGameObjectComponent)

 public:
  using State = FSMState<IGameObj>;
  std::vector<std::shared_ptr<State>> StateList;
  bool DebugLog = false;

  bool AddState(std::shared_ptr<State> state, int id, bool isStartState);  // false where the id is taken
  State* FindState(int id) const;
  template <class T>
  T* FindState(int id) const {
    return dynamic_cast<T*>(FindState(id));
  }
  // Enters the start state and switches the machine on, unless a state refuses.
  bool Init();

  State* CurrentState() const { return _curState; }
  void CurrentState(State* state) { _curState = state; }  // nothing is left or entered
  std::string GetCurrentStateName() const { return _curState ? _curState->Name : ""; }
  // The current one is entered again, without being left.
  void Translate(State* next);
  State* Translate(int id);

  void Start() override { Enable(false); }
  void Update() override;
  void OnDestroy(bool isReload) override;

 private:
  std::shared_ptr<State> Hold(const State* state) const;

  State *_startState = nullptr, *_curState = nullptr;
};

class FSMStateAction : public FSMState<IGameObj> {
 public:
  Action<IGameObj*, bool> EnterAction;  // and whether it is entered again
  Action<IGameObj*> ExitAction;

  void OnEnter(FSMState*, bool reenter) override { EnterAction(Owner, reenter); }
  void OnExit(FSMState*) override { ExitAction(Owner); }
};

}  // namespace Velkin::BigSceneFx::View
