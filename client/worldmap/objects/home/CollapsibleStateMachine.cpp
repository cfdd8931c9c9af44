/*
 * Moves a castle between its states, one aim at a time. StateMachineToState notes the aim, and
 * UpdateStateMachine picks the next step towards it from the current state, then updates that
 * state. Changes go through ChangeState, which leaves the old state, enters the new one and then
 * reports; TransitionTo puts the rules in front of it. OnCreate has to come before a castle is
 * served and OnRelease after it, as they join and leave the map's hook.
 */
#include "worldmap/objects/home/CollapsibleStateMachine.h"

#include "engine/core/D.h"
#include "facade/BigScene.h"
#include "game/Profiles.h"
#include "util/EnumValues.h"
#include "worldmap/objects/home/CollapsibleHelper.h"
#include "worldmap/objects/home/CollapsibleRoot.h"
#include "worldmap/view/ActiveMap.h"

namespace SlgGame::Collapsiable {

using enum eCollapsibleState;
using Velkin::BigSceneFx::ActiveScene;
using MapHooks = Velkin::BigSceneFx::Facade::Common;

namespace {

const Velkin::BigSceneFx::Knowledge* View() {
  auto* scene = ActiveScene();
  return scene && scene->currentKnow.IsViewportEnable ? &scene->currentKnow : nullptr;
}

// Whether the lock keeps an open home from folding in this frame.
bool HeldOpen(CollapsibleRoot& root) {
  float dist = ActiveScene()->currentKnow.ViewDist, full = ZoomProfiles::Default->Expand_Full_Camera_Dist;
  if (dist > full && root.IsLockCollapsing) {
    // The flag is set before the action runs, so the action comes once, however long the camera
    // stays out.
    if (!std::exchange(root.IsInvokedLockCollapsingAction, true)) root.LockCollapsingAction();
    return true;
  }
  // The margin keeps a camera that trembles at the limit from raising the action again: with full
  // at 20, going back to 19.95 isn't enough, 19.8 is.
  if (dist < full - 0.1f) root.IsInvokedLockCollapsingAction = false;
  return false;
}

}  // namespace

CollapsedStateBase* CollapsibleStateMachine::StateObject(eCollapsibleState state) {
  switch (state) {
    case Init: return &_stateInit;
    case Collapsed: return &_stateCollapsed;
    case BeforeExpanding: return &_stateBeforeExpanding;
    case Expanding: return &_stateExpanding;
    case Expanded: return &_stateExpanded;
    default: return nullptr;
  }
}

void CollapsibleStateMachine::ChangeState(eCollapsibleState state, const std::any& param) {
  if (state == currentState_ || !Owner) return;
  // Set before EnterState, because Expanding reads it as it enters.
  _isFadeInHome = currentState_ == BeforeExpanding && state == Expanding;
  if (_curStateObj) _curStateObj->ExitState(state);
  // currentState_ keeps the old state until the end, so CurrentState() still gives that one inside
  // ExitState and EnterState.
  _curStateObj = StateObject(state);
  if (_curStateObj) _curStateObj->EnterState(param);
  // A hook of the new state may have let the castle go.
  if (!Owner) return void(_curStateObj = StateObject(currentState_));
  // The new state is in place before the listeners run; they are passed the old one.
  OnCollapsibleStateChanged(Owner, std::exchange(currentState_, state));
}

void CollapsibleStateMachine::TransitionTo(eCollapsibleState state, bool directly) {
  if (StateObject(state) == _curStateObj) return;
  eCollapsibleState from = _curStateObj ? _curStateObj->StateType() : None;
  if (directly || CollapsibleHelper::IsCanTrans(from, state)) ChangeState(state);
  else VlkGame::D::Error("CollapsibleStateMachine can't transition from {0} to {1}", Utils::EnumName(from), Utils::EnumName(state));
}

void CollapsibleStateMachine::Update(float deltaTime) {
  if (Owner && _curStateObj) _curStateObj->Update(deltaTime);
  // Asked again, since the state's own update may have let the castle go or moved it on. One that
  // has just reached Expanding fades in the same frame.
  if (Owner && currentState_ == Expanding) Owner->UpdateFade();
}

bool CollapsibleStateMachine::GetControlDist(float& dist) const {
  dist = View() ? View()->ViewDist : 0;
  return View();
}

bool CollapsibleStateMachine::GetViewPos(host::Vec3& position) const {
  position = View() ? View()->ViewPos : host::Vec3(0);
  return View();
}

// Unsubscribes before it subscribes, so calling it twice doesn't double the hook.
void CollapsibleStateMachine::OnCreate() {
  (MapHooks::OnViewPosChanged -= {this, &CollapsibleStateMachine::OnViewPosChanged}) +=
      {this, &CollapsibleStateMachine::OnViewPosChanged};
  _isRelease = false;
  AimState = None;  // an earlier castle's
}

void CollapsibleStateMachine::OnRelease() {
  // Set before the change, so that Expanding skips its closing lerps. The owner goes last, as
  // ChangeState needs it.
  _isRelease = true;
  MapHooks::OnViewPosChanged -= {this, &CollapsibleStateMachine::OnViewPosChanged};
  ChangeState(Collapsed);
  Owner = nullptr;
}

bool CollapsibleStateController::Locked = false;

void CollapsibleStateController::StateMachineToState(CollapsibleStateMachine* machine, eCollapsibleState state) {
  if (Locked || !ActiveScene() || !machine) return;
  // A castle at rest in the wanted state needs no aim, but a pending one is replaced: with
  // Collapsed pending on an open home, asking for Expanded calls the folding off.
  if (state != machine->CurrentState() || machine->AimState != None) machine->AimState = state;
}

void CollapsibleStateController::UpdateStateMachine(CollapsibleStateMachine* machine, float deltaTime) {
  if (Locked || !ActiveScene() || !machine->Owner) return;
  eCollapsibleState& aim = machine->AimState;
  switch (machine->CurrentState()) {
    case Expanded:
      // Returns before the update, and keeps the aim for when the lock ends.
      if (HeldOpen(*machine->Owner)) return;
      if (aim == Collapsed) machine->TransitionTo(Expanding);
      if (aim == Expanded) aim = None;
      break;
    case Expanding:
      // An aim at Expanding matches neither, so the morph goes on following the camera.
      if (aim == Expanded || aim == Collapsed) machine->TransitionTo(aim);
      break;
    case BeforeExpanding:
      if (aim == Collapsed) machine->ChangeState(Collapsed);  // or all of the home would show for one frame
      break;
    case Collapsed:
      if (aim == Expanded) machine->TransitionTo(BeforeExpanding);
      if (aim == Collapsed) aim = None;
      break;
    default: break;
  }
  machine->Update(deltaTime);
}

}  // namespace SlgGame::Collapsiable
