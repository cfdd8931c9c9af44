/*
 * Decides which head UIs, march line and selection mark an army shows while it is drawn as a
 * model, as an icon or not at all. Each state is handed the content as owner, reads the army from
 * OBJ and acts through ResProxy. For the model, three paths meet in the same widgets: a new view
 * level enters by RefreshHeadUI, new data by OnRefresh and a selection by OnSelect. RefreshHeadUI
 * replays OnSelect with the remembered flags, so OnSelect must bear being repeated.
 */
#include "worldmap/objects/kinds/army/ArmyViewStates.h"

#include "engine/core/D.h"
#include "facade/Player.h"
#include "game/OpStateMain.h"

using enum SlgGame::EHeadUIType;

namespace SlgGame {

namespace {
using C = MapObjConst;
using Changed = DataRefreshedBitFlag;

bool SelectsAll() { return OpStateMain::CurrentState == eOpState::SelectAllArmy; }
bool CanBeDragged(const MapTeam& army) { return army.IsMy() && !army.IsInDeath(); }

// Without a selection, HP is left to armies that fight or are dead; one that joins a rally or is a
// garrison goes without it even then.
bool ShowsHpUnselected(const ArmyContent& content) {
  const MapTeam& army = *content.OBJ;
  return (army.IsInClientCulFightState() || army.IsInDeath()) && !content.JoinsRally() && !army.IsGarrison();
}

void ShowProgress(ArmyContent& content) {
  const MapTeam& army = *content.OBJ;
  // A progress below 0 means that there is none to show, while 0 already shows the bar.
  content.ResProxy->ShowOrHide3DUI(MarchProgress,
                                   army.IsState(C::MSB_Waiting | C::MSB_Archeologying | C::MSB_PickupDrop) && army.Progress() >= 0);
}
}  // namespace

void ArmyViewState_Model::OnEnable(ArmyContent* owner) {
  owner->ResProxy->fightLogic->OnShow();
  // The full refresh runs second, so it has the last word on widgets that both calls set.
  RefreshHeadUI(owner, -1);
  OnRefresh(owner, Changed::All);
}

void ArmyViewState_Model::OnDisable(ArmyContent* owner) {
  _isSelect = _isShowControlMenu = false;
  SetOBJSelected(owner->OBJ, false);
  HideAllUIs(owner);
}

void ArmyViewState_Model::RefreshHeadUI(ArmyContent* owner, int32_t viewLod) {
  const MapTeam& army = *owner->OBJ;
  const int32_t level = MarchSteps::ViewLevel(viewLod);
  // Another player's visible army at level 2, or any army of another at level 3, passes through
  // here unchanged; OnRefresh and OnSelect look after its widgets.
  if (level == 2 && !army.LogicVisible()) {
    HideAllUIs(owner);
  } else if (level == 2 && army.IsMy()) {
    owner->ResProxy->ShowOrHide3DUI(LODArmy, false);
    ShowProgress(*owner);
    // Replays the kept selection, because an earlier HideAllUIs may have closed the menu, HP and
    // mark while the flags stayed set.
    OnSelect(owner, _isSelect, _isShowControlMenu);
  } else if (level == 3 && army.IsMy()) {
    HideAllUIs(owner);
    // An own army that stands waiting in a rally gets no LODArmy, unless it is fighting.
    const bool waitsAtRally = army.IsState(C::MSB_Rallying) && army.IsState(C::MSB_Stay) && !army.IsState(MapTeam::FightStates);
    owner->ResProxy->ShowOrHide3DUI(LODArmy, !waitsAtRally);
  }
}

void ArmyViewState_Model::HideAllUIs(ArmyContent* owner) {
  ArmyResProxy& proxy = *owner->ResProxy;
  for (auto type : {LODArmy, MarchSelected, Ctrl, BattleSkill, HeadHp, MarchProgress}) proxy.ShowOrHide3DUI(type, false);
  proxy.ShowOrHideArmySelected(false);
  if (!owner->OBJ->IsMy()) proxy.ReleaseLine();
}

void ArmyViewState_Model::OnRefresh(ArmyContent* owner, uint64_t mask) {
  MapTeam* army = owner->OBJ;
  if (!army) return VlkGame::D::Error("[MapArmyViewState_Model.OnRefresh] mapArmy is null!!!!");
  ArmyResProxy& proxy = *owner->ResProxy;
  proxy.fightLogic->OnRefresh(mask);
  proxy.UIProxy->OnRefresh(mask);
  // The line is refreshed before the state is looked at, so when both bits are set an army that no
  // longer marches still ends without a line.
  if ((mask & MarchSteps::LineChanged) && !army->IsMy()) proxy.RefreshLine(army);
  if (!(mask & Changed::StateChanged)) return;
  if (!army->IsState(C::MSB_Going)) proxy.ReleaseLine();
  proxy.ShowOrHideArmySelected(_isSelect && CanBeDragged(*army) && army->LogicVisible());
  proxy.ShowOrHide3DUI(HeadHp, MapLod() == 2 && (_isSelect || army->IsFighting() || army->IsInDeath()) && army->LogicVisible());
  proxy.ShowOrHide3DUI(BattleSkill, army->IsFighting());
  ShowProgress(*owner);
  proxy.PlayMarchingSound();
}

void ArmyViewState_Model::OnSelect(ArmyContent* owner, bool isSelect, bool isShowControlMenu) {
  MapTeam& army = *owner->OBJ;
  ArmyResProxy& proxy = *owner->ResProxy;
  const bool near = MapLod() == 2;
  // Stored before anything is shown, since an own army that is not logically visible gets no
  // widgets now and RefreshHeadUI needs the flags later.
  _isSelect = isSelect;
  _isShowControlMenu = isShowControlMenu;
  SetOBJSelected(&army, isSelect && !SelectsAll());
  if (!isSelect) {
    proxy.ShowOrHide3DUI(Ctrl, false);
    proxy.ShowOrHide3DUI(HeadHp, near && ShowsHpUnselected(*owner));
    proxy.ShowOrHideArmySelected(false);
  } else if (!army.IsMy() || army.LogicVisible()) {
    // While all armies are selected, just the one in SelectedMapArmyId opens its menu. Without
    // isShowControlMenu an open menu is left as it is, not closed.
    if (isShowControlMenu) proxy.ShowOrHide3DUI(Ctrl, near && (!SelectsAll() || army.id == OpStateMain::SelectedMapArmyId));
    proxy.ShowOrHide3DUI(HeadHp, near && army.LogicVisible());
    proxy.ShowOrHideArmySelected(CanBeDragged(army));
  }
  MarchSteps::ReportSelected(army, isSelect);
}

void ArmyViewState_Model::OnClick(ArmyContent* owner, int64_t) {
  if (owner->OBJ->IsMy()) Facade::Player::OnMarchModelClicked(owner->OBJ->id);
}

void ArmyViewState_Icon::OnDisable(ArmyContent* owner) {
  _isSelect = false;
  for (auto type : {Ctrl, HeadHp}) owner->ResProxy->ShowOrHide3DUI(type, false);
  owner->ResProxy->ShowOrHideArmySelected(false);
}

void ArmyViewState_Icon::OnRefresh(ArmyContent* owner, uint64_t mask) {
  if (!owner->OBJ->IsMy()) return;
  owner->ResProxy->fightLogic->OnRefresh(mask);
  owner->ResProxy->UIProxy->OnRefresh(mask);
}

void ArmyViewState_Icon::OnSelect(ArmyContent* owner, bool isSelect, bool isShowControlMenu) {
  const MapTeam& army = *owner->OBJ;
  ArmyResProxy& proxy = *owner->ResProxy;
  _isSelect = isSelect;
  // Outside select-all mode a dead army has no menu, nor has an ally's; my own army passes
  // although it may count as my alliance's too.
  if (!isSelect) proxy.ShowOrHide3DUI(Ctrl, false);
  else if (isShowControlMenu)
    proxy.ShowOrHide3DUI(Ctrl, SelectsAll() ? army.id == OpStateMain::SelectedMapArmyId
                                            : !army.IsInDeath() && (army.IsMy() || !army.IsMyAlliance()));
  proxy.ShowOrHide3DUI(HeadHp, isSelect ? ShowsHpWhenSelected(*owner) && !army.IsGarrison() : ShowsHpUnselected(*owner));
  proxy.ShowOrHideArmySelected(isSelect && CanBeDragged(army));
  MarchSteps::ReportSelected(army, isSelect);
}

// Stops what would outlive the model: the fight display, both target effects and, for armies of
// others, the line. An own army's line is left alone.
void ArmyViewState_Hide::OnEnable(ArmyContent* owner) {
  ArmyResProxy& proxy = *owner->ResProxy;
  owner->CmdEnterCity();
  proxy.fightLogic->OnHide();
  proxy.HideMarchTargetBeginEffect();
  proxy.HideMarchTargetEndEffect();
  if (!owner->OBJ->IsMy()) proxy.ReleaseLine();
}

}  // namespace SlgGame
