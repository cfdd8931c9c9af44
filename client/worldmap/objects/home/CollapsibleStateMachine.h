#pragma once
// Takes a castle from the map into its home and back. Set AimState, and CollapsibleMod moves it a step a frame:
//
//   Collapsed -> BeforeExpanding -> Expanding -> Expanded -> Expanding -> Collapsed
//
// Aimed at either end, Expanding lasts one frame. To show the morph, aim at Expanding while the camera zooms.
#include "host/base/Action.h"
#include "host/base/Math.h"
#include "worldmap/objects/home/CollapsibleStates.h"

namespace SlgGame::Collapsiable {

class CollapsibleStateMachine : public host::Tracked {
 public:
  CollapsibleStateMachine() = default;
  CollapsibleStateMachine(const CollapsibleStateMachine&) = delete;

  CollapsibleRoot* Owner = nullptr;
  eCollapsibleState AimState = eCollapsibleState::None;                   // None: it isn't updated at all
  Action<CollapsibleRoot*, eCollapsibleState> OnCollapsibleStateChanged;  // with the state before

  eCollapsibleState CurrentState() const { return currentState_; }
  bool IsFadeInHome() const { return _isFadeInHome; }  // Expanding, on the way in
  bool IsRelease() const { return _isRelease; }

  void ChangeState(eCollapsibleState state, const std::any& param = {});  // whatever the rules say
  void TransitionTo(eCollapsibleState state, bool directly = false);
  void Update(float deltaTime);
  // False, and zero, while the map isn't looked at.
  bool GetControlDist(float& dist) const;
  bool GetViewPos(host::Vec3& position) const;

  void OnCreate();
  void OnRelease();

 private:
  CollapsedStateBase* StateObject(eCollapsibleState state);
  void OnViewPosChanged(const host::Vec3&) {}

  State_Init _stateInit{*this};
  State_Collapsed _stateCollapsed{*this};
  State_BeforeExpanding _stateBeforeExpanding{*this};
  State_Expanding _stateExpanding{*this};
  State_Expanded _stateExpanded{*this};
  CollapsedStateBase* _curStateObj = nullptr;
  eCollapsibleState currentState_ = eCollapsibleState::None;
  bool _isFadeInHome = false, _isRelease = false;
};

struct CollapsibleStateController {
  static bool Locked;  // no machine moves, and none takes an aim

  static void StateMachineToState(CollapsibleStateMachine* machine, eCollapsibleState state);
  static void UpdateStateMachine(CollapsibleStateMachine* machine, float deltaTime);
};

}  // namespace SlgGame::Collapsiable
