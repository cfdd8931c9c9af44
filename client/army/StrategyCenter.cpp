/*
 * Turns calls on map objects into commands for CommandCenter. An operation usually tests the
 * object's `ecsState`, lets a builder make the command, fills in what the builder doesn't take,
 * and posts it. The state changes at the moment of posting, not when the command runs, so a Show
 * followed at once by a Fight posts both. Overloads that take a skill's number find its table row
 * first and then join the overload that takes the row. Most operations read through `obj` at once,
 * so it must not be null.
 */
#include "army/StrategyCenter.h"

#include "army/builders/Cmd3DUICenters.h"
#include "army/builders/CmdArmyCenters.h"
#include "army/builders/CmdArmyCreateCenter.h"
#include "army/builders/CmdArmyMoveCenter.h"
#include "army/builders/CmdArmyShowCenter.h"
#include "army/builders/CmdBuildCenters.h"
#include "army/builders/CmdFightCenters.h"
#include "army/builders/CommandFor.h"
#include "army/data/BattleConst.h"
#include "config/tables/TableBattle_Skill.h"
#include "ecs/animation/BattleDefine.h"
#include "ecs/world/BattleSettings.h"
#include "host/base/Random.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/cities/MapCityMapObj.h"
#include "worldmap/objects/cities/buildings/MapCityBuilding.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"
#include "worldmap/objects/kinds/building/MapBuildBattle.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

using namespace ECS::Zarn;
using TableMain::TableBattle_Skill;

namespace {

bool IsShown(const ObjectDataBase* obj) { return obj->ecsState == eObjECSState::Show; }
// True for Show and for Hide, so it also holds for an object that is hidden now. Only None, the
// state before any command has set another, fails.
bool WasShown(const ObjectDataBase* obj) { return obj->ecsState != eObjECSState::None; }
// The class matters only when the object isn't shown: a MapBuildBattle passes in None and Hide as
// well, while a marching troop has to be in Show.
bool CanCast(const ObjectDataBase* obj) { return IsShown(obj) || dynamic_cast<const MapBuildBattle*>(obj); }

void Post(ICommand* cmd) { CommandCenter::Inst().Post(cmd); }

// State and command change together. When a builder returns null, for example because a building
// has no model, the object keeps its old state and a later call can try again.
void Post(ICommand* cmd, ObjectDataBase* obj, eObjECSState state) {
  if (cmd) {
    obj->ecsState = state;
    Post(cmd);
  }
}

// Both the showing and the hiding of planes end here. The fields are set before Post, because the
// command belongs to the center from then on.
void ShowPlanes(MapObjBase* obj, bool shown, EFormationPosition mecha) {
  if (!CanCast(obj)) return;
  auto* cmd = CommandFor<CmdArmyMarchMechaPlaneVisible>(obj);
  cmd->VisibleValue = shown;
  cmd->FormationPosition = mecha;
  Post(cmd);
}

void ShowCannon(MapObjBase* obj, bool shown) {
  if (!CanCast(obj)) return;
  auto* cmd = CommandFor<CmdArmyMarchCannonVisible>(obj);
  cmd->VisibleValue = shown;
  Post(cmd);
}

}  // namespace

void StrategyCenter::Create(MapObjBase* obj, host::Transform* transform, float scaleRatio) {
  // An object already in Show posts nothing, so repeated calls don't create the army twice. From
  // None or Hide a new create command goes out, if the builder gives one.
  if (!IsShown(obj)) Post(CmdArmyCreateCenter::CreateArmyCmd(obj, transform, scaleRatio), obj, eObjECSState::Show);
}

// The ratio tells the map level in the command's debug text; it scales nothing.
void StrategyCenter::Show(MapObjBase* obj, host::Transform* transform) {
  int lod = MapModMain::Inst().MapLod;
  // Level 2 gives 1, levels 0 and 1 give 0, and level 3 or above gives -1.
  Create(obj, transform, lod == 2 ? 1 : lod < 2 ? 0 : -1);
}

// Takes the same path as Destroy, but without `isDestroy` it posts only from Show. The transform
// isn't needed.
void StrategyCenter::Hide(MapObjBase* obj, host::Transform*) { Destroy(obj, false); }

void StrategyCenter::Destroy(MapObjBase* obj, bool isDestroy) {
  // Asking for a hide twice posts once, since the first call moves the state to Hide. With
  // `isDestroy` the state isn't tested, so even an object still in None posts and ends in Hide.
  if (isDestroy || IsShown(obj)) Post(CmdArmyDestroyCenter::DestroyArmyCmd(obj, isDestroy), obj, eObjECSState::Hide);
  // Runs whether or not a command was posted, so an object that is leaving the map is also dropped
  // when its army was hidden before. It comes last because the builder above still needs the
  // object.
  MapObjMgrMod::Inst().RemoveIfLeaving(obj->id);
}

void StrategyCenter::Visible(MapObjBase* obj, host::Transform* transform, bool visible) {
  // Unlike Create, this needs an army that was made before: None posts nothing. An object already
  // in Show posts again. The change to Show can't set off the next line, which asks for the
  // opposite `visible`.
  if (visible && WasShown(obj)) Post(CmdArmyShowCenter::ShowArmyCmd(obj, transform), obj, eObjECSState::Show);
  if (!visible && IsShown(obj)) Post(CmdArmyShowCenter::HideArmyCmd(obj, transform), obj, eObjECSState::Hide);
}

void StrategyCenter::BuildCreate(ObjectDataBase* obj) {
  // The builder returns null for an object that isn't a building or has no model; the state then
  // stays as it was.
  if (!IsShown(obj)) Post(CmdBuildCreateCenter::CreateBuildCmd(obj), obj, eObjECSState::Show);
}

void StrategyCenter::BuildUpdate(ObjectDataBase* obj) {
  // A hidden building is still updated, and its state isn't touched, so an update never brings it
  // back into Show.
  if (WasShown(obj)) Post(CmdBuildUpdateCenter::UpdateBuildCmd(obj));
}

void StrategyCenter::BuildDestroy(ObjectDataBase* obj) {
  // Accepts Hide as well as Show, unlike an army's plain hide, so a building that is already
  // hidden can post its destruction again.
  if (WasShown(obj)) Post(CmdBuildDestroyCenter::DestroyBuildCmd(obj), obj, eObjECSState::Hide);
}

void StrategyCenter::GameEntityDestroy(ObjectDataBase* obj) {
  // The test is the reverse of the usual one: an object in Show is left alone. From None the state
  // becomes Hide, after which WasShown holds for it.
  if (!IsShown(obj)) Post(CmdGameEntityDestroyCenter::GameEntityDestroyCmd(obj), obj, eObjECSState::Hide);
}

void StrategyCenter::PlayPatrol(MapObjBase* obj) {
  if (IsShown(obj)) Post(CommandFor<CmdArmyPlayPatrol>(obj));
}

void StrategyCenter::Normal(MapObjBase* obj, const std::string& idle, bool forceStay, bool cleanCityInfo) {
  if (IsShown(obj)) Post(CmdArmyNormalCenter::NormalArmyCmd(obj, idle, forceStay, cleanCityInfo));
}

void StrategyCenter::Move(MapObjBase* obj, bool isMoveFight, const std::string& runAnim, bool haveMecha) {
  // The builder runs only for a shown object, and gives null when there is no route to follow.
  // Both cases leave by the same return below.
  CmdArmyMove* cmd = IsShown(obj) ? CmdArmyMoveCenter::MoveArmyCmd(obj, isMoveFight, runAnim) : nullptr;
  if (!cmd) return;
  cmd->CheckHaveMecha = haveMecha;
  // The clip is picked from the height setting at the time of posting. A later change of that
  // setting doesn't alter a command that is already waiting.
  cmd->MechaRunAni = BattleSettings::MarchMechaFlyHeightState ? BattleDefine::ClipNameFlyRun : BattleDefine::ClipNameDownFlyRun;
  Post(cmd);
}

void StrategyCenter::Fight(MapObjBase* obj, int32_t cityMainHeroId) {
  if (IsShown(obj)) Post(CmdArmyFightCenter::FightArmyCmd(obj, cityMainHeroId));
}

void StrategyCenter::LeaveFight(MapObjBase* obj) {
  if (IsShown(obj)) Post(CmdArmyLeaveFightCenter::LeaveFightCmd(obj));
}

void StrategyCenter::Gluing(MapObjBase* obj) {
  if (IsShown(obj)) Post(CmdArmyGluingCenter::GluingArmyCmd(obj));
}

void StrategyCenter::Alert(MapObjBase* obj, int64_t targetId) {
  if (IsShown(obj)) Post(CmdArmyAlertCenter::AlertArmyCmd(obj, targetId));
}

void StrategyCenter::StopSkill(MapObjBase* obj) {
  if (IsShown(obj)) Post(CmdArmyFightCenter::StopSkill(obj));
}

void StrategyCenter::Death(MapObjBase* obj, bool heroPlayDie, bool deathing, EDeadAction action) {
  if (!IsShown(obj)) return;
  CmdArmyDeath* cmd = CmdArmyDeathCenter::DeathArmyCmd(obj, heroPlayDie, deathing);
  // The builder has no parameter for the action, so it is added here, before the command is handed
  // over.
  cmd->Action = action;
  Post(cmd);
}

void StrategyCenter::Color(MapObjBase* obj, const host::Color& color) {
  if (IsShown(obj)) Post(CmdArmyColorCenter::ColorArmyCmd(obj, color));
}

void StrategyCenter::CampColor(MapObjBase* obj) {
  if (IsShown(obj)) Post(CmdArmyCampColorCenter::CampColorArmyCmd(obj));
}

void StrategyCenter::EnterCity(MapObjBase* obj) {
  if (IsShown(obj)) Post(CmdArmyEnterCityCenter::EnterCityArmyCmd(obj));
}

void StrategyCenter::SetPos(MapObjBase* obj, const host::Vec3& pos, const host::Quat& rot) {
  if (IsShown(obj)) Post(CmdArmySetPosCenter::ArmySetPosCmd(obj, pos, rot));
}

void StrategyCenter::SetRotation(MapObjBase* obj, const host::Quat& rot, bool careCenter, float addSpeed) {
  if (IsShown(obj)) Post(CmdArmySetPosCenter::ArmySetRotateCmd(obj, rot, careCenter, addSpeed));
}

void StrategyCenter::CityBuildingColor(MapCityBuilding* obj, const host::Color& color) {
  if (IsShown(obj)) Post(CmdCityBuildingColorCenter::ColorArmyCmd(obj, color));
}

void StrategyCenter::CityBuildingColor(MapCityMapObj* obj, const host::Color& color) {
  if (IsShown(obj)) Post(CmdCityBuildingColorCenter::ColorArmyCmd(obj, color));
}

void StrategyCenter::CityChangeGarrison(MapCityBuilding* obj, int32_t lastHeroId, int32_t heroId) {
  if (IsShown(obj)) Post(CmdCityChangeGarrisonCenter::ChangeGarrisonCmd(obj, lastHeroId, heroId));
}

void StrategyCenter::CityChangeGarrison(MapCityMapObj* obj, int32_t lastHeroId, int32_t heroId) {
  if (IsShown(obj)) Post(CmdCityChangeGarrisonCenter::ChangeGarrisonCmd(obj, lastHeroId, heroId));
}

// Takes away as many of a battle army's units as its change count asks for. The null test comes
// first because IsShown reads through the pointer.
void StrategyCenter::SetArmyDeadByLayoutIndex(MapBattleArmy* obj) {
  if (!obj || !IsShown(obj)) return;
  auto* cmd = CommandFor<CmdArmyUnitDeath>(obj);
  cmd->HeroPlayDie = cmd->DropAndDestroy = true;
  cmd->Action = EDeadAction::EffectAndAnimation;
  // The object picks the layout slots and writes them straight into the command, so the units to
  // die are settled now and not when the command runs.
  obj->DeadArmyRandomUnitPos(obj->UnitChgCount(), cmd->UnitLayoutIndex);
  Post(cmd);
}

void StrategyCenter::SetArmyAddUnitByLayoutIndex(MapBattleArmy* obj) {
  if (!obj || !IsShown(obj)) return;
  auto* cmd = CommandFor<CmdArmyAddUnit>(obj);
  std::vector<int32_t> slots;
  // The change count may be negative, and only its size matters here: -3 and 3 both ask for three
  // slots.
  obj->ADDArmyRandomUnitPos(std::abs(obj->UnitChgCount()), slots);
  // Every added unit copies the description of the army's first unit. With no description to use,
  // the command is posted without units.
  if (!obj->unitInfos().empty())
    for (int32_t slot : slots) cmd->AddUnit(slot, obj->unitInfos()[0].unitInfo);
  Post(cmd);
}

void StrategyCenter::ArmyUnitAddLinkEffect(MapObjBase* obj, std::span<const std::string> bindsInfo,
                                           std::span<const host::Vec3> bindOffsetInfo) {
  // Link effects are left out altogether in low mode, even for a shown object.
  if (!IsShown(obj) || BattleSettings::IsLowMode()) return;
  auto* cmd = CommandFor<CmdMonsterAttachmentLinkEffect>(obj);
  // The last entry is the effect, so the loop stops one short of it. Writing `i + 1 < size` also
  // keeps an empty list from wrapping below zero. Given "left", "right", "beam.prefab" and one
  // offset, it makes two links with the same effect: "left" ends at the offset, "right" at zero.
  for (size_t i = 0; i + 1 < bindsInfo.size(); ++i)
    cmd->EffectParamsList.push_back({.ResName = {ECS::EAssetType::Effect, bindsInfo.back()},
                                     .Layer = BattleLayer::Effect,
                                     .BoneName = bindsInfo[i],
                                     .Follow = true,
                                     .LinkEffect = true,
                                     .LinkEndPosition = i < bindOffsetInfo.size() ? bindOffsetInfo[i] : host::Vec3(0)});
  Post(cmd);
}

// Every skill with a target army ends up here, whether it came by action name or by row number.
// The unnamed flag is ignored.
void StrategyCenter::Skill(MapObjBase* obj, int64_t unitId, std::string_view skillId, int64_t targetArmyId,
                           const host::Color& relationColor, bool isBreak, int32_t customId, int32_t sceneEffect, bool,
                           Ids targetArmyIds, float atkRandomTime, const TableBattle_Skill* tableBattleSkill, bool careLod,
                           bool ignoreRotation) {
  if (!CanCast(obj)) return;
  CmdArmySkill* cmd = CmdArmySkillCenter::SkillArmyCmd(obj, unitId, skillId, targetArmyId, isBreak, relationColor, customId,
                                                       sceneEffect, targetArmyIds, atkRandomTime);
  if (!cmd) return;
  // Without a row these three fields keep the values that the builder left. The trajectory flag
  // counts as set only when the column is exactly 1.
  if (tableBattleSkill) {
    cmd->SkillEffectType = tableBattleSkill->SkillEffect;
    cmd->MultiTargetRes = tableBattleSkill->MuitipleTargetEffectName;
    cmd->MultipleTrajectory = tableBattleSkill->MultipleTrajectory == 1;
  }
  cmd->IgnoreRotation = ignoreRotation;
  cmd->CareLod = careLod;
  Post(cmd);
}

void StrategyCenter::Skill(MapObjBase* obj, int64_t unitId, int32_t skillId, int64_t targetArmyId, const host::Color& relationColor,
                           bool isBreak, int32_t customId, bool, Ids targetArmyIds, bool carelod) {
  // An unknown number stops here, so the row passed on below is never null.
  const TableBattle_Skill* row = TableBattle_Skill::Get(skillId, true);
  if (!row) return;
  // A row with one action never draws a random number, because the empty test comes first. With
  // two, a draw of 1 takes the second and anything else the first.
  bool second = !row->SkillAction2.empty() && host::Random::Range(0, 2) == 1;
  Skill(obj, unitId, second ? row->SkillAction2 : row->SkillAction, targetArmyId, relationColor, isBreak, customId,
        row->BuffSceneEffect, false, targetArmyIds, row->RandomPlayTime, row, carelod, false);
}

void StrategyCenter::PlaySkillAsset(MapObjBase* obj, const std::string& skillAsset, int64_t targetArmyId, bool careLod) {
  // An empty asset name posts nothing, even for an object that could cast.
  if (!CanCast(obj) || skillAsset.empty()) return;
  CmdPlaySkillAsset* cmd = CmdArmySkillCenter::PlaySkillAsset(obj);
  cmd->TargetArmyId = targetArmyId;
  cmd->SkillAsset = skillAsset;
  cmd->CareLod = careLod;
  Post(cmd);
}

void StrategyCenter::SubSkill(MapObjBase* obj, const std::string& skillId, bool careLod) {
  // The builder is called only if the object can cast. Null then stands for both refusals, the
  // wrong state and an empty skill name.
  if (auto* cmd = CanCast(obj) ? CmdArmySkillCenter::SubSkillArmyCmd(obj, skillId) : nullptr) {
    cmd->CareLod = careLod;
    Post(cmd);
  }
}

// Needs a row, but doesn't look at whether its names are empty; the overload below does that
// before it calls this one.
void StrategyCenter::PassiveSkill(MapObjBase* obj, int64_t unitId, const TableBattle_Skill* skillConf, Ids targetArmyIds,
                                  bool careLod, bool skipSkillPlay) {
  if (!CanCast(obj) || !skillConf) return;
  CmdArmyPassiveSkill* cmd = CmdArmySkillCenter::ArmyPassiveSkillCmd(obj, unitId, skillConf->SkillAction,
                                                                     skillConf->MuitipleTargetEffectName, targetArmyIds, careLod);
  cmd->MultipleTrajectory = skillConf->MultipleTrajectory == 1;
  cmd->SkipSkillPlay = skipSkillPlay;
  Post(cmd);
}

void StrategyCenter::PassiveSkill(MapObjBase* obj, int64_t unitId, int32_t skillId, Ids targetArmyIds, bool careLod,
                                  bool skipSkillPlay) {
  const TableBattle_Skill* row = TableBattle_Skill::Get(skillId, true);
  // One of the two names is enough: a row with only a multi-target effect still goes through. A
  // missing row, or one with both names empty, posts nothing.
  if (row && !(row->SkillAction.empty() && row->MuitipleTargetEffectName.empty()))
    PassiveSkill(obj, unitId, row, targetArmyIds, careLod, skipSkillPlay);
}

void StrategyCenter::Buff(MapObjBase* obj, ECmdBuffStatus status, std::span<const int32_t> param) {
  if (CanCast(obj)) Post(CmdArmyBuffCenter::BuffArmyCmd(obj, status, param));
}

void StrategyCenter::MarchSkill(MapObjBase* obj, bool careLod, int64_t targetArmyId, EMarchSkillCastType castType) {
  // This and the other march operations below share the casting test, so a building that can be
  // attacked answers them even when it isn't shown.
  if (!CanCast(obj)) return;
  CmdArmyMarchSkill* cmd = CmdArmySkillCenter::MarchSkill(obj);
  cmd->CastType = castType;
  cmd->TargetArmyId = targetArmyId;
  cmd->CareLod = careLod;
  Post(cmd);
}

void StrategyCenter::MarchMeachDrop(MapObjBase* obj, EFormationPosition formation, bool isHeight) {
  if (!CanCast(obj)) return;
  auto* cmd = CommandFor<CmdArmyMarchMechaDrop>(obj);
  cmd->PlayHeightOrLow = isHeight;
  cmd->FormationPosition = formation;
  Post(cmd);
}

void StrategyCenter::MarchSecondMeachMoveBattlePos(MapObjBase* obj, float moveTime, float firstMoveDis, float secondMoveDis) {
  if (!CanCast(obj)) return;
  auto* cmd = CommandFor<CmdArmyMarchSecondMeachMoveBattlePos>(obj);
  cmd->MoveTime = moveTime;
  cmd->MoveDistance_First = firstMoveDis;
  cmd->MoveDistance_Second = secondMoveDis;
  Post(cmd);
}

// Showing names no formation position and passes None; hiding passes on the position that the
// caller chose.
void StrategyCenter::MarchMeachPlaneShow(MapObjBase* obj) { ShowPlanes(obj, true, EFormationPosition::None); }
void StrategyCenter::MarchMeachPlaneHide(MapObjBase* obj, EFormationPosition eFormation) { ShowPlanes(obj, false, eFormation); }
void StrategyCenter::MarchCannonShow(MapObjBase* obj) { ShowCannon(obj, true); }
void StrategyCenter::MarchCannonHide(MapObjBase* obj) { ShowCannon(obj, false); }
// No state is tested here, so buffs can also be cleared from an army that is hidden or not yet
// created.
void StrategyCenter::ClearBuff(MapObjBase* obj) { Post(CmdArmyBuffCenter::ClearBuffArmyCmd(obj)); }
void StrategyCenter::SetRemoveAttach(MapObjBase* obj) { Post(CommandFor<CmdArmyRemoveAttach>(obj)); }

// The 3D UI calls work with a bare id instead of a map object, so there is no `ecsState` to test
// or change.
void StrategyCenter::UI3DCreate(int64_t id, host::Transform* trans, int32_t targetId, GameSceneUIBase* uiBase) {
  Post(Cmd3DUICreateCenter::Create3DUICmd(id, trans, targetId, uiBase));
}

void StrategyCenter::UI3DUpdate(int64_t id, int32_t tid, GameSceneUIBase* uiBase) {
  Post(Cmd3DUIUpdateCenter::Update3DUICmd(id, tid, uiBase));
}
void StrategyCenter::UI3DDestroy(int64_t id, host::Transform* trans) { Post(Cmd3DUIDestroyCenter::Destroy3DUICmd(id, trans)); }

}  // namespace SlgGame
