/*
 * Runs the states of one content. A show, a hide or a change of level leads to EnterState, which
 * ends the old state and starts the new one; the other events go to the current state and leave
 * the choice alone. OnInit has to come before the first entry, and OnRelease ends whatever state
 * is left. A state's hooks may remove the object, and its content with it, so EnterState looks at
 * _currentState again before it goes on.
 */
#pragma once
// Chooses a content's state by the map's level, and hands it the object's events. A level that the table lacks means Hide; while
// the chosen type has no state, events are dropped.
#include <algorithm>
#include <memory>
#include <vector>

#include "worldmap/objects/display/ObjectContentBase.h"
#include "worldmap/objects/display/ObjectViewState.h"

namespace SlgGame {

template <class CONTENT, class MAPOBJ>
class ObjectViewFSM : public FSMInterface {
 public:
  using State = ObjectViewState<CONTENT, MAPOBJ>;

  // With the table of the content's kind.
  explicit ObjectViewFSM(CONTENT* owner) : Owner(owner) {
    // The table starts at level 1: {Model, Model, Icon} gives the model at 1 and 2, the icon at 3
    // and Null at 4. Level 0 stays Null unless it is registered.
    if constexpr (requires { owner->Kind.states; })
      for (int32_t lod = 1; EObjectViewStateType type : owner->Kind.states) RegisterMapLod(lod++, type);
  }

  CONTENT* Owner;

  State* CurrentState() const { return _currentState; }
  EObjectViewStateType CurrentStateType() const final {
    return _currentState ? _currentState->StateType : EObjectViewStateType::Null;
  }

  // Writes the type into the state itself, so a state shared by several machines has to be
  // registered under the same type in each.
  void RegisterState(EObjectViewStateType stateType, std::shared_ptr<State> state) {
    state->StateType = stateType;
    _stateList.push_back(std::move(state));
  }
  // Levels from 0 to 4.
  void RegisterMapLod(int32_t lod, EObjectViewStateType stateType) { _mapLod2StateMapping.at(size_t(lod)) = stateType; }
  // Null where the type has no state. Of two with the same type, the first registered is found.
  State* GetState(EObjectViewStateType stateType) const {
    for (const auto& state : _stateList)
      if (state->StateType == stateType) return state.get();
    return nullptr;
  }

  void EnterState(EObjectViewStateType stateType, int32_t /*param*/ = 0) {
    // Two levels may share a type; the state then runs on without a new OnDisable and OnEnable.
    if (_currentState && _currentState->StateType == stateType) return;
    if (State* left = _currentState) {
      left->OnDisable(Owner);
      if (_currentState != left) return;  // it has removed its object, and the content with it
      // From now on it doesn't hear that the player has chosen something else.
      Owner->BaseResProxy->HideRing();
      Owner->BaseResProxy->HideMatColorTweening();
    }
    // Set before OnEnable, so events that arise during it already reach the new state.
    State* state = _currentState = GetState(stateType);
    if (!state) return;
    state->OnEnable(Owner);
    state->IsFirstEnterState = false;
    if (_currentState == state) state->OnHomeStateChange(Owner, GameState::HomeState());  // it may have missed the change
    // Goes by the Owner, so a content that overrides this event hears of it as well.
    if (stateType == EObjectViewStateType::Model && _currentState == state) Owner->OnOperationStateChanged();
  }
  virtual void SetViewStateByMapLod(int32_t mapLod) {
    // A negative level turns into a huge index and fails the test just as 5 does, so both end as
    // Hide.
    auto type = size_t(mapLod) < _mapLod2StateMapping.size() ? _mapLod2StateMapping[size_t(mapLod)] : EObjectViewStateType::Null;
    EnterState(type == EObjectViewStateType::Null ? EObjectViewStateType::Hide : type);
  }

  // Reaches each state, entered or not, and makes it new again for the next object.
  void OnInit() override {
    for (const auto& state : _stateList) {
      state->OnInit(Owner);
      state->IsFirstEnterState = true;
    }
  }
  void OnRelease() override {
    try {
      // _currentState is emptied first, so a call that comes back from OnDisable finds no state to
      // end a second time.
      if (State* state = std::exchange(_currentState, nullptr)) state->OnDisable(Owner);
      // The first throw ends the loop, and the states after it aren't told. The content's own
      // release goes on, as the exception stops here.
      for (const auto& state : _stateList) state->OnRelease(Owner);
    } catch (...) {
      State::ReportFailedRelease();
    }
  }
  void OnContentShowOrRefresh(bool isRefresh, uint64_t dataDirtyMask) override {
    // A refresh keeps the state; only a show chooses one by the level.
    if (isRefresh) Tell(&State::OnRefresh, dataDirtyMask);
    else SetViewStateByMapLod(State::MapLod());
  }
  // Without a registered Hide state this leaves no current state. With one, that state hears the
  // events until the next show or the release.
  void OnContentHide() override { EnterState(EObjectViewStateType::Hide); }

  void OnLodChanged(int32_t lod) override {
    SetViewStateByMapLod(lod);
    // Told after the choice: a state just entered hears the level after its OnEnable, and one that
    // stays learns of the change only here.
    Tell(&State::OnLodChanged, lod);
  }
  void OnClick(int64_t childObjId) override { Tell(&State::OnClick, childObjId); }
  void OnViewLodChanged(int32_t viewLod) override { Tell(&State::OnViewLodChanged, viewLod); }
  void OnLogicVisibleChanged() override { Tell(&State::OnLogicVisibleChanged); }
  void OnSCDoAction(uint64_t mask) override { Tell(&State::OnSCDoAction, mask); }
  void OnRefresh(uint64_t mask) override { Tell(&State::OnRefresh, mask); }
  void OnRefresh3DUI(uint64_t mask) override { Tell(&State::OnRefresh3DUI, mask); }
  void OnSelect(bool isSelect, bool isShowControlMenu) override { Tell(&State::OnSelect, isSelect, isShowControlMenu); }
  void OnSkill(int32_t skillId, int32_t unitId, int64_t targetArmyId, const Ids& targetArmyIds) override {
    Tell(&State::OnSkill, skillId, unitId, targetArmyId, targetArmyIds);
  }
  void OnPlaySkillHurt(int32_t skillId, int32_t buffId, int32_t hurt, int32_t frequency) override {
    Tell(&State::OnPlaySkillHurt, skillId, buffId, hurt, frequency);
  }
  virtual void OnBuff(ECmdBuffStatus status, const std::vector<int32_t>& param) { Tell(&State::OnBuff, status, param); }
  void OnPlayBuff(int32_t state, const std::vector<int32_t>& param) override { Tell(&State::OnPlayBuff, state, param); }
  void OnClearBuff() override { Tell(&State::OnClearBuff); }
  void OnConvergNum(int32_t num) override { Tell(&State::OnConvergNum, num); }
  void OnKillStreak(int32_t num) override { Tell(&State::OnKillStreak, num); }
  void OnHit() override { Tell(&State::OnHit); }
  void OnHurt(int32_t hurt) override { Tell(&State::OnHurt, hurt); }
  void OnNearTarget(int32_t layer, int64_t objId, bool isNear) override { Tell(&State::OnNearTarget, layer, objId, isNear); }
  void OnBeingWatched(int32_t layer, int64_t objId, bool isNear) override { Tell(&State::OnBeingWatched, layer, objId, isNear); }
  void OnMarchTargetEnter(int32_t startMapObjId, int32_t ring) override { Tell(&State::OnMarchTargetEnter, startMapObjId, ring); }
  void OnMarchTargetExit(int32_t startMapObjId, bool isRelease) override {
    Tell(&State::OnMarchTargetExit, startMapObjId, isRelease);
  }
  void OnOperationStateChanged() override { Tell(&State::OnOperationStateChanged); }
  void OnAllianceFlagSelected(bool selected, int64_t allianceId) override {
    Tell(&State::OnAllianceFlagSelected, selected, allianceId);
  }
  void OnCollapsibleStateChanged(int32_t state) override {
    Tell(&State::OnCollapsibleStateChanged, Collapsiable::eCollapsibleState(state));
  }
  void OnViewDistThreshold(int32_t threshold, float viewDist, bool isInit) override {
    Tell(&State::OnViewDistThreshold, threshold, viewDist, isInit);
  }
  void OnMoveCityColliderStateChanged(bool isCollide) override { Tell(&State::OnMoveCityColliderStateChanged, isCollide); }
  void OnCenteralRaycastHitChanged(bool hit) override { Tell(&State::OnCenteralRaycastHitChanged, hit); }
  void OnLOD3UIToggle() override { Tell(&State::OnLOD3UIToggle); }
  void OnTransferingStateChange() final { Tell(&State::OnTransferingStateChange); }
  void OnHomeStateChange(EHomeState state) final { Tell(&State::OnHomeStateChange, state); }
  void PassiveSkillEvent(int32_t skillId, int32_t unitId, int64_t, const Ids& targetArmyIds, bool skipPlaySkill) final {
    Tell(&State::OnPassiveSkill, skillId, unitId, targetArmyIds, skipPlaySkill);
  }
  void ShowBuildingDialog(int32_t uiType, const std::string& dialogInfo, const std::string& headicon, float hideTime) final {
    Tell(&State::ShowBuildDialog, uiType, dialogInfo, headicon, hideTime);
  }
  void RefreshMapObjSkin(bool refreshFlg) final {
    if (_currentState) _currentState->RefreshMapObjSkin(refreshFlg);
  }

 protected:
  std::vector<std::shared_ptr<State>> _stateList;
  State* _currentState = nullptr;
  std::array<EObjectViewStateType, 5> _mapLod2StateMapping{};

 private:
  template <class Operation, class... Args>
  [[gnu::always_inline]] void Tell(Operation operation, const Args&... args) {
    // The pointer names a virtual method, so the override in the derived state is what runs.
    if (_currentState) (_currentState->*operation)(Owner, args...);
  }
};

}  // namespace SlgGame
