/*
 * Sets what a castle loads and shows in each state, reaching it through the machine's owner. Init
 * waits for the castle's model, BeforeExpanding fetches the home's data and models in steps of its
 * own, Expanding shows both and morphs between them, and Expanded leaves the castle hidden. Init
 * and BeforeExpanding move the machine on themselves when they are done; the other states wait for
 * the controller.
 */
#include "worldmap/objects/home/CollapsibleStates.h"

#include "ecs/rendering/ScenePrefabInfo.h"
#include "engine/core/D.h"
#include "game/Profiles.h"
#include "host/base/Clock.h"
#include "worldmap/objects/home/CollapsibleHelper.h"
#include "worldmap/objects/home/CollapsibleMod.h"
#include "worldmap/objects/home/CollapsibleRoot.h"
#include "worldmap/objects/home/CollapsibleStateMachine.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/view/environment/TimeOfDayMgr.h"

namespace SlgGame::Collapsiable {

using Velkin::BigSceneFx::BigSceneUtils;
using VlkGame::D;

constexpr uint32_t kCastle = CollapsibleRoot::MainNodeTag, kHall = CollapseModelTag::InnerMainBuilding,
                   kWall = CollapseModelTag::Wall;

// Needs an owner; the machine checks for one before it enters or updates a state.
CollapsibleRoot& CollapsedStateBase::Root() const { return *Machine.Owner; }

void State_Init::EnterState(const std::any&) {
  if (CollapsibleNode* node = Root().GetNode(kCastle)) node->LoadModel(nullptr);
  else D::Error("[State_Init.EnterState] not found main node: {0}", kCastle);
}

bool State_Init::IsComplete(bool) const {
  CollapsibleNode* node = Root().GetNode(kCastle);
  if (!node) D::Error("[State_Init.IsComplete] not found main node: {0}", kCastle);
  return node && node->IsModelLoaded();
}

void State_Init::Update(float) {
  // Asked each frame, as the load started in EnterState may take several.
  if (IsComplete(true)) Machine.TransitionTo(eCollapsibleState::Collapsed);
}

void State_Collapsed::EnterState(const std::any&) {
  CollapsibleRoot& root = Root();
  BigSceneUtils::SetAutuUpdateTouchZoomingSpeed(true);
  root.SetNodeRenderVisible(kCastle, true);
  root.SetNodeRenderVisibleExclude(kCastle, false);
  root.SetNodeComponentEnable<ECS::ScenePrefabInfo>(kWall, false);
  root.SetOuterNodeForceHide(false);
  root.SetNodeVisibleByPosition(kHall, false);
  // Without effect until InitFade has succeeded once for this root.
  root.LerpGrassScale(0);
  root.ResetOuterNode();
}

void State_BeforeExpanding::EnterState(const std::any&) {
  // Starts the steps over, since an earlier opening leaves them at Prepared.
  Go(State::None);
  CollapsibleMod::Inst().OnRefreshDataVersion(&Root());
}

void State_BeforeExpanding::Update(float deltaTime) {
  // Runs on as long as steps finish, so a home whose data and models are all there gets from None
  // to Prepared in one frame. The change to Expanding then ends the loop.
  while (Machine.CurrentState() == StateType()) {
    State before = state_;
    Step(deltaTime);
    if (state_ == before) return;
    // A time-out ends the frame's steps once it has asked again: a frame longer than the wait would go round for ever.
    if (state_ == State::None) return Step(deltaTime);
  }
}

void State_BeforeExpanding::Step(float deltaTime) {
  CollapsibleRoot& root = Root();
  timer_ += deltaTime;
  switch (state_) {
    case State::None:
      // Versions 3 and 3 need no request; 3 and 4 do, and so do 0 and 0, as 0 means no data yet.
      if (!root.IsChildDataOk()) root.RequestChildData();
      return Go(State::LoadingChildData);
    case State::LoadingChildData:
      if (root.IsChildDataOk()) {
        root.LoadAllChildModel(nullptr);
        // Keeps the home unseen while it loads; Expanding shows it.
        root.SetNodeRenderVisibleExclude(kCastle, false);
        Go(State::LoadingChildModel);
      } else if (timer_ > CollapsibleHelper::WaitChildDataMaxTime) {
        D::Error("State_BeforeExpanding - State.LoadingChildData Timeout {0}seconds, CurTime={1}", timer_, host::Clock::Time());
        Go(State::None);
      }
      return;
    case State::LoadingChildModel:
      // Waits for models still under way, not for those that failed, so one bad model can't keep
      // the home shut.
      if (!root.IsAnyModelAwaited()) {
        if (!root.IsAllChildModelLoaded())
          D::Error("State_BeforeExpanding - the home opens without models that have not loaded: " + root.GetDebugString());
        Go(State::Prepared);
        // Before the transition, because Expanding measures and places the hall as soon as it is
        // entered.
        root.SetNodeVisibleByPosition(kHall, true);
        Machine.TransitionTo(eCollapsibleState::Expanding);
      } else if (timer_ > CollapsibleHelper::WaitChildModelLoadMaxTime) {
        D::Error("State_BeforeExpanding - State.LoadingChildModel Timeout {0}seconds, CurTime={1}, Desc={2}", timer_,
                 host::Clock::Time(), root.GetChildModelLoadInfoForDebug());
        // Goes back to the first step, so the data is checked again, and not just the models.
        Go(State::None);
      }
      return;
    case State::Prepared: return;
  }
}

void State_Expanding::EnterState(const std::any&) {
  CollapsibleRoot& root = Root();
  BigSceneUtils::SetAutuUpdateTouchZoomingSpeed(true);
  root.SetOuterNodeForceHide(true);
  // The hall is left out here because RefreshHall decides by distance whether it or the castle is
  // drawn.
  root.SetNodeVisibleExclude(kHall, true);
  root.SetNodeRenderVisibleExclude(kHall, true);
  root.SetNodeComponentEnable<ECS::ScenePrefabInfo>(kWall, true);
  root.InitFade(false);
  // After InitFade, as the UpdateFade in it does nothing before that.
  RefreshHall();
}

void State_Expanding::ExitState(eCollapsibleState next) {
  if (!Machine.IsRelease() && next == eCollapsibleState::Expanded) {
    // Sets the exact end of the morph, since the camera may have left it partway: 0 and full grass
    // for the home, 1 and none of it for the map.
    Root().LerpFade(0, 0, 0);
    Root().LerpGrassScale(1);
  } else if (!Machine.IsRelease() && next == eCollapsibleState::Collapsed) {
    Root().LerpFade(1, 1, 1);
    Root().LerpGrassScale(0);
    // After LerpFade, which has just scaled and moved the outer node.
    Root().ResetOuterNode();
  }
  // Makes the next entry count as a crossing, so that RefreshHall sets the halls again.
  mHallTransState = eHallTransitionState::None;
}

void State_Expanding::RefreshHall() {
  float dist;
  if (!Machine.GetControlDist(dist)) return;
  bool inside = dist < ZoomProfiles::Default->Hall_StartTransitionDist;
  auto hall = inside ? eHallTransitionState::TransitionIn : eHallTransitionState::TransitionOut;
  // Goes on only when the camera has crossed the distance: with 30 as the limit, from 31 to 29 but
  // not from 29 to 28.
  if (hall == std::exchange(mHallTransState, hall)) return;
  CollapsibleRoot& root = Root();
  root.SetNodeRenderVisible(kHall, inside);
  root.SetNodeRenderVisible(kCastle, !inside);
  root.UpdateFade();
  // True on the far side of the crossing, seen from where the morph began: inside on the way in,
  // outside on the way out.
  Velkin::BigSceneFx::TimeOfDayMgr::Inst().ApplyUnLerpableProfiles(inside == Machine.IsFadeInHome());
}

void State_Expanded::EnterState(const std::any&) {
  CollapsibleRoot& root = Root();
  // Replaces the automatic zoom speed, which Collapsed and Expanding switch on again as they
  // enter.
  BigSceneUtils::ManualSetTouchZoomingSpeed(ZoomProfiles::Default->InHomeZoomSpeedParam, true);
  root.SetOuterNodeForceHide(true);
  root.SetNodeRenderVisibleExclude(kCastle, true);
  root.SetNodeRenderVisible(kCastle, false);
}

}  // namespace SlgGame::Collapsiable
