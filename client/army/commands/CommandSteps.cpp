/*
 * Changes armies and units in the main entity world in small steps from which commands are put
 * together. An army is aimed or halted through its CArmy, while its units are placed, called back
 * or shown through components of their own. PutInSlot relies on CallBack to end other movement
 * once the unit stands in its slot.
 */
#include "army/commands/CommandSteps.h"

#include "battle/combat/CFighting.h"
#include "battle/combat/Reactions.h"
#include "battle/skills/SkillHelper.h"
#include "ecs/motion/PathPoint.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"

namespace ECS::Zarn {

bool IsViewTooFar() { return SlgGame::MapModMain::Inst().IsSeenFromAfar(); }

// Plays the skill only; showing or hiding the figure itself is left to the caller.
void PlayAppearance(Entity figure, bool appears, int32_t layer, bool changeAnim) {
  auto skill = BattleHelper::ParseSkill(appears ? "city_character_appear.asset" : "city_character_disappear.asset");
  SkillHelper::PlaySkill(figure, skill, {.interruptCurSkill = true, .changeAnim = changeAnim, .layer = layer});
}

bool AimAt(Entity army, int64_t targetArmyId) {
  if (targetArmyId <= 0) return true;
  CArmy a = MainEntities().Read<CArmy>(army);
  // The target is set on a copy, so a failed aim stores no half-changed CArmy.
  if (!BattleHelper::SetArmyTarget(army, a, targetArmyId)) return false;
  MainEntities().SetComponentData(army, a);
  return true;
}

void Halt(Entity army, CArmy& a) {
  Remove<CFighting, CGluing>(army);
  BattleHelper::ClearArmyPath(army);
  BattleHelper::ForgetArmyTarget(army, a);
  ArmyHelper::StopArmyMoveEffect(a);
  a.InFighting = false;
  a.MoveState = EArmyInOutBuildingState::Normal;
}

void PutInSlot(Entity unit, const CArmy& army, const Vec3& origin, const Quat& rotation) {
  EntityManager& entities = MainEntities();
  // Uses the origin and rotation passed in, so units can be placed before the army's own pose is
  // stored.
  const Vec3 slot = BattleHelper::GetArmyUnitPos(army, origin, rotation, entities.Read<CArmyUnit>(unit));
  entities.SetComponentData(unit, Translation{slot});
  CallBack(unit);
  Remove<CHittedBack, CHittedFly>(unit);
  // A unit in a hit motion gets the new slot as the place to move back to.
  if (entities.HasComponent<CHittedMotion>(unit)) entities.AddComponentData(unit, CHittedMotionMoveBack::Create(slot, 0));
}

void CallBack(Entity unit) { Remove<CMoveTo, BezierControlPoint, CMotionAttack, CSubUnitMovePoint>(unit); }

void StopWalk(Entity unit) {
  if (!Sprints(MainEntities(), unit)) Remove<CMoveTo>(unit);
}

void ComeOut(Entity unit) {
  const bool isCannon = MainEntities().Read<CArmyUnit>(unit).FormationPosition == EFormationPosition::Cannon;
  if (!isCannon && !MainEntities().HasComponent<CSubUnit>(unit)) SetVisible(unit, true);
}

void RemoveBreakingTreeArea(int64_t armyId) {
  if (auto* scene = Velkin::BigSceneFx::ActiveScene()) scene->RemoveBreakingTreeArea(int32_t(armyId));
}

}  // namespace ECS::Zarn
