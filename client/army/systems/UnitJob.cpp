/*
 * Gives the jobs that move units their shared steps: where a unit belongs in its army, and the
 * requests to turn it or play a clip, which are added to the unit through Out(). ArmyPose::Find
 * calls Look when the entity changes, and Slot works from the pose kept there, so Slot needs a
 * Find that returned true.
 */
#include "army/systems/UnitJob.h"

#include "army/queries/BattleHelper.h"
#include "army/systems/LoopingClip.h"
#include "battle/skills/CTimingPlaySkill.h"
#include "ecs/animation/BattleDefine.h"
#include "ecs/animation/Requests.h"

namespace ECS::Zarn {

void ArmyPose::Look(Entity entity, const EntityManager& entities) {
  entity_ = entity;
  const LocalToWorld* matrix = entities.Find<LocalToWorld>(entity);
  // Null is remembered too, so a missing army isn't looked up again for its next unit.
  army = matrix ? entities.Find<CArmy>(entity) : nullptr;
  if (army) {
    position = matrix->Position();
    rotation = matrix->Rotation();
    forward = rotation * Math::Forward();
  }
}

Vec3 ArmyPose::Slot(const CArmyUnit& unit, const Vec3& offset) const {
  Vec3 slot = BattleHelper::GetArmyUnitPos(*army, position, rotation, unit, offset);
  // Replaces the height from GetArmyUnitPos: ground at 105 and an offset.y of 2 give 107.
  if (!army->IsIgnoreHeight()) slot.y = EntityHelper::GetSceneHeight(slot.x, slot.z) + offset.y;
  return slot;
}

void UnitJob::Turn(Entity unit, const Quat& rotation) const {
  Out().AddComponentData(unit, CRotateTo::Create(rotation, tuning.RotateDuration));
}

void UnitJob::TurnAlong(Entity unit, const Vec3& way) const { Turn(unit, Math::CalcRotationXZ(way, kNoRotation)); }

void UnitJob::Loop(Entity unit, const FixedString32& clip, float crossFade) {
  Out().AddComponentData(unit, LoopingClip(clip, rand, crossFade));
}

void UnitJob::Run(Entity unit, const CArmy& army) { Loop(unit, army.RunAnim.IsEmpty() ? BattleDefine::ClipNameRun : army.RunAnim); }
void UnitJob::Idle(Entity unit, const CArmy& army) {
  Loop(unit, army.IdleAnim.IsEmpty() ? BattleDefine::ClipNameIdle : army.IdleAnim);
}
void UnitJob::StartTimedSkills(Entity unit) const { Out().AddComponentData(unit, CTimingPlaySkill::Create(true, false)); }

float MoveSpeedOf(const CArmyUnit& unit, const CArmy& army) {
  // A speed of zero, or next to it, counts as none.
  return army.MoveSpeed > Math::Epsilon ? army.MoveSpeed : unit.MoveSpeed;
}

}  // namespace ECS::Zarn
