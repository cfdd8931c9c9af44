#pragma once
#include <string>

namespace Velkin::BigSceneFx::View {

class FSM;

// A state of the machine that a visual, T, carries. The machine sets owner, machine and id when the state is added.
template <class T>
class FSMState {
 public:
  virtual ~FSMState() = default;

  T* Owner = nullptr;
  View::FSM* FSM = nullptr;
  std::string Name;
  int Id = 0;  // its own within the machine

  virtual bool OnInit() { return true; }
  virtual void OnDestroy() {}
  virtual void OnEnter(FSMState* lastState, bool reenter) = 0;
  virtual void OnExit(FSMState* nextState) = 0;
  virtual void OnUpdate() {}
};

}  // namespace Velkin::BigSceneFx::View
