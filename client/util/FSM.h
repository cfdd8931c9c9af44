#pragma once
// States for game logic. A machine is itself a state, so machines can be nested.
//
//   FSM machine;
//   machine.AddState(std::make_unique<Idle>(), kIdle);
//   machine.AddState(std::make_unique<March>(), kMarch);
//   machine.Init(castle);
//   machine.State(EFSMState::Running);
//   machine.Translate(kIdle);
//   machine.Run(seconds);                        each tick
//
// Main thread, or any one thread that owns the machine.
#include <any>
#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

#include "host/base/Action.h"

namespace Utils {

class FSM;

class StateBase {
 public:
  StateBase() = default;
  StateBase(const StateBase&) = delete;
  StateBase& operator=(const StateBase&) = delete;
  virtual ~StateBase() = default;

  virtual bool Init(std::any target);
  // False refuses; `reenter` tells that the state was the current one already.
  virtual bool OnEnter(StateBase* lastState, bool reenter);
  // One tick; gives the state to go to, or none.
  virtual StateBase* Run(float deltaTime);
  virtual void OnArmyScaleChange() {}
  virtual void OnExit(StateBase* nextState);

  const std::string& Name() const { return mName; }
  void Name(std::string name) { mName = std::move(name); }

  // Sub-states run along with their parent while they are active. False where the id is taken.
  bool AddSubState(std::unique_ptr<StateBase> state, int id);
  template <class T>
  T* FindSubState() const {
    return static_cast<T*>(FindSubState(typeid(T)));
  }
  // Enters it anew where it was active. None where it refuses.
  template <class T>
  T* ActiveSubState() {
    return static_cast<T*>(ActiveSubState(typeid(T)));
  }
  template <class T>
  void DeactiveSubState() {
    Deactivate(FindSubState(typeid(T)));
  }
  int IndexOfActiveSubState(const StateBase* state) const;

  // The machine that the state belongs to.
  template <class T>
  T* FSM() const {
    return dynamic_cast<T*>(mFSM);
  }
  // At once; see the machine.
  StateBase* Translate(int id);
  void TranslateState(StateBase* state);
  template <class T>
  T* Translate();
  template <class T>
  T* Translate(int id) {
    return dynamic_cast<T*>(Translate(id));
  }
  // To what was prepared in mNextState, if anything.
  template <class T>
  T* TranslateNext() {
    StateBase* next = std::exchange(mNextState, nullptr);
    if (next) TranslateState(next);
    return dynamic_cast<T*>(next);
  }

  std::any mObject;  // what the state works on
  Utils::FSM* mFSM = nullptr;
  int mID = 0;
  std::string mName = "null";
  bool mRunning = false;
  bool mInit = true;
  Func<void> onLeave;  // called at the next exit, once
  StateBase* mNextState = nullptr;
  StateBase* mParentState = nullptr;

 protected:
  void Log(std::string_view what) const;

 private:
  friend class Utils::FSM;
  void Share();  // machine and target, with sub-states that came before them
  StateBase* FindSubState(const std::type_info& type) const;
  StateBase* ActiveSubState(const std::type_info& type);
  void Deactivate(StateBase* state);

  std::vector<std::unique_ptr<StateBase>> subStates_;
  std::vector<StateBase*> active_;  // in the order they were activated
  uint32_t tick_ = 0, turn_ = 0;    // its own, and the last of its parent's in which it ran
};

enum class EFSMState { Stopped, Running, Paused };

class FSM : public StateBase {
 public:
  // Gets a line for every step.
  void SetLogger(Func<void, const std::string&> logger) { logger_ = std::move(logger); }
  bool EnableLog() const { return bool(logger_); }
  void Log(const std::string& text) const {
    if (logger_) logger_(text);
  }

  // False where the id is taken.
  bool AddState(std::unique_ptr<StateBase> state, int id, bool isStartState = false);
  StateBase* FindState(int id) const;
  // Of that very class, not of one that derives from it.
  template <class T>
  T* FindState() const {
    return static_cast<T*>(FindState(typeid(T)));
  }
  template <class T>
  T* FindState(int id) const {
    return dynamic_cast<T*>(FindState(id));
  }

  // False as soon as one of the states says so.
  bool Init(std::any target) override;
  bool OnEnter(StateBase* lastState, bool reenter) override;
  StateBase* Run(float deltaTime) override;  // nothing unless the machine is running
  void OnExit(StateBase* nextState) override;

  EFSMState State() const { return state_; }
  void State(EFSMState state);  // stopping leaves the current state

  // At once. An id that isn't there throws; a state of another machine is only logged.
  StateBase* Translate(int id);
  void Translate(StateBase* state);
  template <class T>
  T* Translate() {
    T* state = FindState<T>();
    Translate(static_cast<StateBase*>(state));
    return state;
  }
  template <class T>
  T* Translate(int id) {
    return dynamic_cast<T*>(Translate(id));
  }

  StateBase* GetCurrentState() const { return mCurState; }
  std::string GetCurrentStateName() const { return mCurState ? mCurState->mName : "null"; }
  bool IsRunning(const StateBase* state) const { return state == mCurState; }
  bool IsRunning(int id) const { return mCurState && mCurState->mID == id; }
  template <class T>
  T* IsRunning() const {
    return mCurState && typeid(*mCurState) == typeid(T) ? static_cast<T*>(mCurState) : nullptr;
  }
  template <class T>
  T* IsRunning(int id) const {
    return IsRunning(id) ? dynamic_cast<T*>(mCurState) : nullptr;
  }

  StateBase *mStartState = nullptr, *mCurState = nullptr;
  StateBase* mPrevState = nullptr;  // the last that was left, whatever its place
  StateBase* mLastState = nullptr;  // the one before the last transition
  Func<void, FSM*, EFSMState> onStateChanged;
  Func<void, const std::string&, const std::string&> mOnTranslate;  // class names, to and from

 private:
  StateBase* FindState(const std::type_info& type) const;
  void Go(StateBase* next);
  void Leave();

  Func<void, const std::string&> logger_;
  std::vector<std::unique_ptr<StateBase>> states_;
  EFSMState state_ = EFSMState::Stopped;
  StateBase* leaving_ = nullptr;
};

template <class T>
T* StateBase::Translate() {
  return mFSM->Translate<T>();
}

}  // namespace Utils
