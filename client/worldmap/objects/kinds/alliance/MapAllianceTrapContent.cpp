/*
 * Draws an alliance trap on the map, either as a plain model or as an army run by StrategyCenter;
 * a ModelId of 0 in its config row means the army. View events arrive at the model state, which
 * hands them to the resource proxy, and the fight logic inside that proxy turns data changes into
 * attacks and animations. They all read the same trap object and its current row. Because that row
 * can change while the trap is on screen, a change is shown by hiding both forms and then showing
 * whichever the new row asks for.
 */
#include "worldmap/objects/kinds/alliance/MapAllianceTrapContent.h"

#include "army/MapObjEx.h"
#include "army/StrategyCenter.h"
#include "config/tables/TableAlliance_Boss_Main.h"
#include "config/tables/TableLodUIControl.h"
#include "game/OpStateMain.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/constants/GameConst.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"
#include "worldmap/objects/display/parts/BattleReactions.h"
#include "worldmap/objects/hooks/HotfixMods.h"

namespace SlgGame {

using Changed = DataRefreshedBitFlag;
using FightLogic = MapAllianceTrapContentFightLogic;
using TrapProxy = MapAllianceTrapContentResProxy;

MAP_KIND(AllianceMapTrap, MapAllianceTrap, MapObjectLayerHandler<MapAllianceTrap, MapAllianceTrapContent>);

// Attacks and the row's animations both run as skills of the trap's army. The row's animations
// pass 0 as target, and only NormalAnim ignores rotation.
static void Perform(MapAllianceTrap& trap, const std::string& skill, int64_t target, bool ignoreRotation) {
  StrategyCenter::Skill(&trap, 0, skill, target, trap.RelationColor(), true, 0, 0, true, {}, 0, nullptr, false, ignoreRotation);
}
static void Attack(MapAllianceTrap& trap) { Perform(trap, "attack", trap.AttackTargetId(), false); }

MapAllianceTrapContent::MapAllianceTrapContent() {
  ResProxy = MakeResProxy<TrapProxy>(this);
  ViewFSM = MakeFSM<MapAllianceTrapViewFSM>(this);
  ViewFSM->RegisterState(EObjectViewStateType::Model, std::make_shared<MapAllianceTrapViewState_Model>());
}

void MapAllianceTrapContent::OnOperationStateChanged() {
  // These keep their distance from a trap, however small it is.
  constexpr float kRoom = GameConst::AllianceTrapColliderSize;
  if (OpStateMain::CurrentState == eOpState::AllianceTrap || OpStateMain::CurrentState == eOpState::CommonBuilding)
    ResProxy->ShowColliderRing(kRoom, kRoom);
  else CommonObjectContent::OnOperationStateChanged();
}

MapAllianceTrap* FightLogic::OBJ() const { return _content->OBJ; }
CommonContentResProxy* FightLogic::ResProxyBase() const { return _content->BaseResProxy.get(); }

void FightLogic::OnRefresh(uint64_t mask) {
  MapAllianceTrap& trap = *OBJ();
  // The two flags are tested independently, so one mask can start an attack now and also queue the
  // switch animation, which PlaySwitchAni then drops because the trap is attacking.
  if (mask & Changed::MapAllianceTrapPlaySkill) {
    if (trap.IsPlayAttackAction()) Attack(trap);
    else StrategyCenter::Normal(&trap, "", false, false);
  }
  // By then the army of the new state has been asked for.
  const auto* row = trap.AllianceBossMainConfig();
  if (mask & Changed::MapAllianceTrapChanged && row && !row->StwichAnim.empty())
    _content->Steps.NextFrame({this, &FightLogic::PlaySwitchAni});
}

void FightLogic::PlaySwitchAni() {
  // A frame has passed since this was queued, so object, row and attack flag are read afresh: the
  // trap may have been unbound, changed its row or begun an attack, which takes precedence.
  const auto* row = OBJ() ? OBJ()->AllianceBossMainConfig() : nullptr;
  if (row && !row->StwichAnim.empty() && !OBJ()->IsPlayAttackAction()) Perform(*OBJ(), row->StwichAnim, 0, false);
}

TrapProxy::MapAllianceTrapContentResProxy(MapAllianceTrapContent* content)
    : CommonContentResProxyWithEffect(content), fightLogic(content) {}

MapAllianceTrap* TrapProxy::Trap() const {
  auto* trap = static_cast<MapAllianceTrap*>(_baseData);
  return trap && trap->AllianceBossMainConfig() ? trap : nullptr;
}

void TrapProxy::OnRelease() {
  UIProxy->Free();
  fightLogic.OnRelease();
  CommonContentResProxyWithEffect::OnRelease();
}

void TrapProxy::ShowModel() {
  MapAllianceTrap* trap = Trap();
  if (!trap) return;
  if (trap->AllianceBossMainConfig()->ModelId == 0) return ShowArmy(*trap);
  const auto* sight = trap->ModelInfo()->LodUIControl;
  // A showViewlod of 2 keeps the model at ViewLod 2 and hides it at 3; without a LodUIControl row
  // there is no such limit. Only the base's HideModel is called, so the fight logic isn't told of
  // a hide.
  if (sight && sight->showViewlod < MapModMain::Inst().ViewLod) CommonContentResProxyWithEffect::HideModel();
  else CommonContentResProxyWithEffect::ShowModel();
}

void TrapProxy::ShowArmy(MapAllianceTrap& trap) {
  static const std::vector<std::string> links(GameConst::AllianceTrapBindLinkPoint.begin(),
                                              GameConst::AllianceTrapBindLinkPoint.end());
  const auto& row = *trap.AllianceBossMainConfig();
  // From further off an army has no units, and new ones neither wear its links nor attack.
  const bool emptied = MapObjEx::ContainsArmy(trap.id) && MapObjEx::GetArmyTotalMembers(trap.id) == 0;
  // Taken before OnShow, so that it describes the army as it was before this call. ShowModel runs
  // again on a change between lod 2 and 3: an army that still has members keeps its links and
  // attack, while one with 0 members gets both again.
  const bool stood = trap.ecsState == eObjECSState::Show && !emptied;
  fightLogic.OnShow();
  if (row.IfLock == 1 && !stood) StrategyCenter::ArmyUnitAddLinkEffect(&trap, links, GameConst::AllianceTrapLinkEffectOffset);
  if (trap.IsPlayAttackAction()) {
    if (!stood) Attack(trap);
  } else if (row.StwichAnim.empty() && !row.NormalAnim.empty()) {
    Perform(trap, row.NormalAnim, 0, true);
  }
}

// Its state may have changed since it was shown.
void TrapProxy::HideModel() {
  CommonContentResProxyWithEffect::HideModel();
  fightLogic.OnHide();
}

void TrapProxy::OnPlaySkill(int32_t skillId, int32_t unitId, int64_t targetArmyId, const std::vector<int64_t>& targetArmyIds) {
  if (Trap()) BattleReactions::Skill(*Trap(), skillId, unitId, targetArmyId, targetArmyIds);
}

void MapAllianceTrapViewState_Model::OnEnable(MapAllianceTrapContent* owner) {
  owner->ResProxy->ShowModel();
  OnRefresh(owner, Changed::All);
  owner->ResProxy->Show3DUI(EHeadUIType::AllianceTrap);
}

void MapAllianceTrapViewState_Model::OnDisable(MapAllianceTrapContent* owner) {
  owner->ResProxy->HideModel();
  owner->ResProxy->Hide3DUI({EHeadUIType::AllianceTrap});
}

void MapAllianceTrapViewState_Model::OnRefresh(MapAllianceTrapContent* owner, uint64_t mask) {
  TrapProxy& proxy = *owner->ResProxy;
  proxy.UIProxy->OnRefresh(mask);
  // The fight logic sees the mask before the model is rebuilt below, which is why it puts off the
  // switch animation.
  proxy.fightLogic.OnRefresh(mask);
  // The new row is already in force here. ShowArmy doesn't hide a plain model, so without the hide
  // a trap going from ModelId 5 to 0 would keep its old model beside the army.
  if (mask & Changed::MapAllianceTrapChanged) {
    proxy.HideAllModel();
    proxy.ShowModel();
  }
}

void MapAllianceTrapViewState_Model::OnSelect(MapAllianceTrapContent* owner, bool isSelect, bool) {
  if (!isSelect) {
    owner->ResProxy->HideRing();
    return owner->OnOperationStateChanged();  // it may have to show its footprint instead
  }
  owner->ResProxy->ShowSelectRing(eColliderRingColor::Red, float(owner->OBJ->ModelWidth()), float(owner->OBJ->ModelHeight()));
}

void MapAllianceTrapViewState_Model::OnClick(MapAllianceTrapContent* owner, int64_t) {
  if (MapModMain::Inst().ViewLod == 2) UI3DInteractionMod::Inst().Show(owner->OBJ, false);
}

void MapAllianceTrapViewState_Model::OnViewLodChanged(MapAllianceTrapContent* owner, int32_t viewLod) {
  // At lod 3 ShowModel may still hide a plain model, depending on its showViewlod.
  viewLod == 2 || viewLod == 3 ? owner->ResProxy->ShowModel() : owner->ResProxy->HideModel();
}

void MapAllianceTrapViewState_Model::OnPlaySkillHurt(MapAllianceTrapContent* owner, int32_t, int32_t buffId, int32_t hurt,
                                                     int32_t frequency) {
  BattleReactions::SkillHurt(*owner->OBJ, buffId, hurt, frequency);
}

}  // namespace SlgGame
