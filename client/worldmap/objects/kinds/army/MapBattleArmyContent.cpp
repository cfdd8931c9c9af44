/*
 * Turns changed data of a battle army into movement, cannon and skill calls on StrategyCenter, and
 * shows or hides its health widget. A refresh brings a mask of changed bits; the fight logic
 * handles route, mecha, cannon and unit count in that order, then passes the mask on to
 * RefreshState. Skills go through the resource proxy, which does nothing when Obj() is null. Work
 * put off to a later frame is queued on Steps, so those callbacks look at the current state again
 * or fetch OBJ() afresh.
 */
#include "worldmap/objects/kinds/army/MapBattleArmyContent.h"

#include "config/tables/TableBattle_Skill.h"
#include "config/tables/TableUnit_General.h"
#include "engine/core/D.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"

namespace SlgGame {

using Changed = DataRefreshedBitFlag;

MAP_KIND(BattleArmy, MapBattleArmy, MapObjectLayerHandler<MapBattleArmy, MapBattleArmyContent>);

MapBattleArmyContent::MapBattleArmyContent() : ArmyContent(MapBattleArmy::Kind) {
  Compose<MapBattleArmyContentResProxy, MapBattleArmyContentFightLogic, MapBattleArmyState_Model, MapBattleArmyViewState_Icon,
          MapBattleArmyViewState_Hide>();
}

void MapBattleArmyContentFightLogic::OnRefresh(uint64_t mask) {
  MapBattleArmy* army = OBJ();
  if (mask & Changed::RoutePathChanged) StrategyCenter::Move(army, army->IsFighting(), "", false);
  // A full refresh, where mask equals All, skips this swap and the cannon step below; they answer
  // only to a partial change.
  if (mask != Changed::All && (mask & Changed::MapBattleArmyMechaChanged)) {
    MarchSteps::HideArmy(*_content->ResProxy);
    _content->Steps.NextFrame([this] {
      // The view may have gone to Hide since the step was queued, and showing the army then would
      // bring back a model that should stay hidden.
      if (_content->ViewFSM->CurrentStateType() == EObjectViewStateType::Hide) return;
      MarchSteps::ShowArmy(*_content->ResProxy);
      StrategyCenter::Move(OBJ(), OBJ()->IsFighting(), "", false);  // it may be on its way
    });
  }
  if (mask != Changed::All && (mask & Changed::MapBattleCannonChanged)) RefreshCannon();
  if (mask & Changed::BattleArmyUnitCountChanged) {
    // A count of 1 or more takes the death path, while 0 or less takes the adding path: 3 calls
    // SetArmyDeadByLayoutIndex, -2 calls SetArmyAddUnitByLayoutIndex. The count is then zeroed so
    // that a later refresh doesn't apply the same change twice.
    if (army->UnitChgCount() >= 1) StrategyCenter::SetArmyDeadByLayoutIndex(army);
    else StrategyCenter::SetArmyAddUnitByLayoutIndex(army);
    army->UnitChgCount(0);
  }
  RefreshState(mask);
}

void MapBattleArmyContentFightLogic::RefreshCannon() {
  MapBattleArmy* army = OBJ();
  const CannonSkillItem* skill = army->CannonCurrentSkillItem();
  // Cast counts only while ecsState is Show; otherwise no branch matches and nothing is played.
  if (army->CannonState() == ECannonState::Hide) {
    StrategyCenter::MarchCannonHide(army);
  } else if (army->CannonState() == ECannonState::Cast && army->ecsState == eObjECSState::Show) {
    StrategyCenter::MarchCannonShow(army);  // it may have charged out of view
    const auto& targets = skill->TargetIDList();
    // The first target also serves as the main one, so targets {7, 9} pass 7 plus the whole list,
    // and an empty list passes 0.
    _content->ResProxy->OnPlaySkill(skill->SkillId(), -1, targets.empty() ? 0 : targets[0], targets);
  } else if (army->CannonState() == ECannonState::Charge) {
    StrategyCenter::MarchCannonShow(army);
    std::string pose(skill->SkillConfig() ? std::string_view(skill->SkillConfig()->SkillPoseAction) : "");
    // Both a missing SkillConfig and an empty SkillPoseAction end here, so charging still has a
    // pose to play.
    if (pose.empty()) {
      VlkGame::D::Error("cannon.SkillConfig 无蓄力技能 {0}", skill->SkillId());
      pose = "attack";
    }
    // pose is captured by value because the local string is gone by the next frame.
    _content->Steps.NextFrame([this, pose] { StrategyCenter::PlaySkillAsset(OBJ(), pose, 0, true); });
  }
}

void MapBattleArmyContentResProxy::OnPlaySkill(int32_t skillId, int32_t unitId, int64_t targetArmyId,
                                               const std::vector<int64_t>& targets) {
  if (Obj())
    StrategyCenter::Skill(Obj(), unitId, skillId, targetArmyId, Obj()->RelationColor(), /*isBreak=*/true, /*customId=*/0,
                          /*isHero=*/false, targets, /*carelod=*/true);
}

void MapBattleArmyContentResProxy::OnPassiveSkill(int32_t skillId, int32_t unitId, const std::vector<int64_t>& targets,
                                                  bool skipSkillPlay) {
  if (Obj()) StrategyCenter::PassiveSkill(Obj(), unitId, skillId, targets, true, skipSkillPlay);
}

void MapBattleArmyContentResProxy::OnRelease() {
  if (Obj()) static_cast<MapBattleArmy*>(Obj())->EndBuffEffects();  // or the next who takes the main object would wear them
  ArmyResProxy::OnRelease();
}

void MapBattleArmyState_Model::OnEnable(ArmyContent* owner) {
  constexpr float kSoldiersCome = 0.05f;  // by commands, some frames later
  ArmyViewState_Model::OnEnable(owner);
  auto* army = static_cast<MapBattleArmy*>(owner->OBJ);
  // Cannons, armies without a general row and those whose LifebarType is -1 get no health widget.
  if (army->IsCannon() || !army->GetUnitGeneral() || army->GetUnitGeneral()->LifebarType == -1) return;
  owner->Steps.After(kSoldiersCome, [this, owner] {
    // The state may have been left during the delay; without this check the widget would appear
    // after OnDisable had hidden it.
    if (owner->ViewFSM->CurrentState() == this) owner->ResProxy->ShowOrHide3DUI(EHeadUIType::BattleArmyHpInfo, true);
  });
}

void MapBattleArmyState_Model::OnDisable(ArmyContent* owner) {
  ArmyViewState_Model::OnDisable(owner);
  owner->ResProxy->ShowOrHide3DUI(EHeadUIType::BattleArmyHpInfo, false);
}

void MapBattleArmyState_Model::OnPassiveSkill(ArmyContent* owner, int32_t skillId, int32_t unitId, const Ids& targetArmyIds,
                                              bool skipPlaySkill) {
  static_cast<MapBattleArmyContentResProxy*>(owner->ResProxy)->OnPassiveSkill(skillId, unitId, targetArmyIds, skipPlaySkill);
}

}  // namespace SlgGame
