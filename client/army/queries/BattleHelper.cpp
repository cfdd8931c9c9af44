/*
 * Finds the world points where units stand and where skills aim, and writes unit data as text. A
 * skill position starts from a bone for a unit, from the centre of the bounding sphere for an
 * army, or from the army's own position for its main hero, and then adds an offset turned by some
 * entity's facing. GetSkillPosition chooses among these by PosType and hands back the offset it
 * used. The state is read through the `entities` that the caller passes, and none of it is
 * changed.
 */
#include "army/queries/BattleHelper.h"

#include "army/components/CArmy.h"
#include "army/components/CBattleUnit.h"
#include "army/data/CityConfig.h"
#include "army/data/UnitInfo.h"
#include "army/queries/DebugText.h"
#include "battle/skills/BlobSkill.h"
#include "ecs/helper/EntityHelper.h"

namespace ECS::Zarn {
namespace {

// The entity must have a LocalToWorld, which is read unchecked. That includes the caster wherever
// the offset is turned its way.
Quat FacingOf(Entity entity, const EntityManager& entities) { return entities.Read<LocalToWorld>(entity).Rotation(); }

// From the centre of `army`, turned as `facing` is.
Vec3 OffCenter(Entity army, Entity facing, const EntityManager& entities, Vec3& localOffset) {
  const CArmy* a = entities.Find<CArmy>(army);
  if (!a) return Vec3(0);
  // Changes the caller's offset too, so passing the same variable twice adds the centre twice. An
  // offset of (0, 0, 1) and a centre of (0, 0, 2) become (0, 0, 3), which is turned as a whole by
  // `facing`, not by the army.
  localOffset += a->GetBoundingSphere().Center;
  return entities.Read<LocalToWorld>(army).Position() + FacingOf(facing, entities) * localOffset;
}

// None where either is no army.
Entity FoeOf(const CBattleUnit& unit, const EntityManager& entities) {
  const CArmy* army = entities.Find<CArmy>(unit.Army);
  return army && entities.HasComponent<CArmy>(army->TargetArmy) ? army->TargetArmy : Entity{};
}

// TargetMainHero is not among these, so CanUseBigModelInfo says no for it.
bool AimsAtTarget(const BlobSkillPosition& data) {
  using enum ESkillPosition;
  return data.PosType == TargetUnit || data.PosType == TargetArmy || data.PosType == Passive_TargetUnit;
}

}  // namespace

// Cuts at the first dot, not the last: "knightecs.v2.prefab" becomes "knight_e.asset". A name
// without a dot is kept whole before the ending is dropped.
std::string BattleHelper::ConvertFileNameToString(std::string_view s) {
  s = s.substr(0, s.find('.'));
  if (s.ends_with("ecs")) s.remove_suffix(3);
  return std::string(s) + "_e.asset";
}

// Appends to what `sb` already holds, so a caller can list several units in one string.
void BattleHelper::UnitInfoToString(std::string& sb, int32_t index, const UnitInfo* info, int32_t count,
                                    EFormationPosition formationPosition) {
  if (!info) return void(sb += "null\n");
  sb += DebugText("\t[{0}]unitId: {1}, count: {2}, FormationPosition: {3}, HeightOffset: {4}\n", index, info->unitId, count,
                  formationPosition, info->HeightOffset);
  sb += Format("\tname: {0}, prefabName: {1}, iconScale: {2}, scale: {3}\n", info->name, info->prefabName, info->iconScale,
               info->scale);
  sb += Format("\tmoveSpeed: {0}, volumeRadius: {1}, positionRandom: {2}\n", info->moveSpeed, info->volumeRadius,
               info->positionRandom);
  sb += "\tskills: ";
  for (size_t i = 0; i < info->Skills.size(); ++i) sb += (i ? ", " : "") + info->Skills[i];
  sb += '\n';
}

Vec3 BattleHelper::GetArmyUnitPos(const CArmy& army, const Vec3& armyPos, const Quat& armyRot, const CArmyUnit& unit,
                                  const Vec3& offset) {
  Vec3 slot = armyPos + armyRot * offset;
  // Without surrounding, or without a city to surround, the place in the formation is final.
  if (!unit.EnableSurround || !army.TargetCityConfig) return slot;
  const BlobCityConfig& city = *army.TargetCityConfig;
  // The city's centre is flat and relative to TargetPosition, its y being the world's z. For a
  // target at (100, 0, 50), a centre of (2, 3) and a slot at (107, 0, 53) this gives (5, 0, 0),
  // pointing outward.
  Vec3 out{slot.x - army.TargetPosition.x - city.Center.x, 0, slot.z - army.TargetPosition.z - city.Center.y};
  // A slot right on the centre has no direction, and normalizing it would divide by zero, so the
  // army's back is used instead.
  out = Math::SqrLength(out) < Math::Epsilon ? armyRot * Math::Back() : glm::normalize(out);
  Vec3 wall;
  // Asks from half a unit further out than the slot, (107.5, 0, 53) in the example. If the contour
  // is not met, the unit keeps its slot.
  return city.IntersectContour(slot + out * 0.5f, army.TargetPosition, wall) ? wall : slot;
}

Vec3 BattleHelper::GetArmyUnitPos(const CArmy& army, const Vec3& armyPos, const Quat& armyRot, const CArmyUnit& unit) {
  return GetArmyUnitPos(army, armyPos, armyRot, unit, unit.GetOffset(army.State));
}

// `army` must be the component of `unit.Army`, whose matrix is read unchecked.
Vec3 BattleHelper::GetArmyUnitPos(const CArmyUnit& unit, const CArmy& army, const EntityManager& entities) {
  const LocalToWorld& matrix = entities.Read<LocalToWorld>(unit.Army);
  return GetArmyUnitPos(army, matrix.Position(), matrix.Rotation(), unit);
}

// True behind the birth position, judged on the ground plane, or within about 0.32 of it, the root
// of 0.1. For an army facing +z and born at the origin, (5, 0, -1) and (0, 0, 0.3) count as
// inside, (0, 0, 1) does not.
bool BattleHelper::IsUnitInSrcCity(const Vec3& pos, const Vec3& armyBirthPos, const Quat& armyRot) {
  Vec3 way = pos - armyBirthPos, ahead = armyRot * Math::Forward();
  return way.x * ahead.x + way.z * ahead.z < 0 || Math::SqrLength(way) < 0.1f;
}

Vec3 BattleHelper::GetUnitSkillPosition(Entity e, const BlobSkillPosition& data, const EntityManager& entities,
                                        const Vec3& localOffset) {
  return EntityHelper::GetTargetBonePosition(e, entities, data.BindPointName) + FacingOf(e, entities) * localOffset;
}

Vec3 BattleHelper::GetArmySkillPosition(Entity army, const BlobSkillPosition&, const EntityManager& entities, Vec3& localOffset) {
  return OffCenter(army, army, entities, localOffset);
}

// The point belongs to the target but the offset is turned as the caster faces. The bind point in
// the skill data plays no part for armies.
Vec3 BattleHelper::GetArmySkillPosition(Entity castEntity, Entity targetEntity, const BlobSkillPosition&,
                                        const EntityManager& entities, Vec3& localOffset) {
  return OffCenter(targetEntity, castEntity, entities, localOffset);
}

// Starts from the army's position without the sphere centre, so `localOffset` stays as it was
// given.
Vec3 BattleHelper::GetArmyMainHeroSkillPosition(Entity army, const BlobSkillPosition&, const EntityManager& entities,
                                                const Vec3& localOffset) {
  const LocalToWorld* matrix = entities.Find<LocalToWorld>(army);
  return matrix ? matrix->Position() + matrix->Rotation() * localOffset : Vec3(0);
}

bool BattleHelper::GetSkillPosition(Entity e, const BlobSkillPosition& data, const CBattleUnit& unit, const EntityManager& entities,
                                    bool dstOffsetUseCasterDir, Vec3& pos, Vec3& localOffset, Entity& targetEntity) {
  pos = Vec3(0);
  // Scaled before any case is tried: an offset of (0, 0, 2) at an effect scale of 1.5 is (0, 0,
  // 3).
  localOffset = data.Offset * unit.EffectScale;
  targetEntity = {};
  // This and `atArmy` return before writing anything when the matrix is missing, so another target
  // can be tried with the offset unspoiled.
  auto atUnit = [&](Entity other) {
    if (!entities.HasComponent<LocalToWorld>(other)) return false;
    pos = GetUnitSkillPosition(other, data, entities, localOffset);
    targetEntity = other;
    return true;
  };
  auto atArmy = [&](Entity army, Entity facing) {
    if (!entities.HasComponent<LocalToWorld>(army)) return false;
    pos = OffCenter(army, facing, entities, localOffset);
    targetEntity = army;
    return true;
  };
  // Leaves `targetEntity` empty even on success, so callers can't take a true result to mean that
  // there is an entity.
  auto atHero = [&](Entity army) {
    pos = GetArmyMainHeroSkillPosition(army, data, entities, localOffset);
    return entities.HasComponent<LocalToWorld>(army);
  };

  Entity foe = FoeOf(unit, entities);
  switch (data.PosType) {
    case ESkillPosition::SelfUnit: return atUnit(e);
    case ESkillPosition::SelfArmy: return atArmy(unit.Army, unit.Army);
    // The flag decides whose facing turns the offset, the caster's or the foe's; the point is
    // taken from the foe's centre either way.
    case ESkillPosition::TargetArmy: return atArmy(foe, dstOffsetUseCasterDir ? e : foe);
    case ESkillPosition::SelfMainHero: return atHero(unit.Army);
    case ESkillPosition::TargetMainHero: return atHero(foe);
    case ESkillPosition::Passive_TargetUnit: return atUnit(unit.TargetUnit);
    // Falls back from the unit to the foe's army and then to the bare target position. The last
    // has no entity and leaves the offset unapplied, yet still counts as found. Passive_TargetUnit
    // has no such fallback.
    case ESkillPosition::TargetUnit: {
      if (atUnit(unit.TargetUnit) || atArmy(foe, foe)) return true;
      const CArmy* army = entities.Find<CArmy>(unit.Army);
      if (army) pos = army->TargetPosition;
      return army;
    }
    default: return false;
  }
}

// For a target already chosen, so PosType is not consulted. An army given here is handled through
// its bone like a unit, without its sphere centre being added.
bool BattleHelper::GetSkillPosition(Entity e, const BlobSkillPosition& data, const CBattleUnit& unit, Entity targetEntity,
                                    const EntityManager& entities, bool dstOffsetUseCasterDir, Vec3& pos, Vec3& localOffset) {
  pos = Vec3(0);
  localOffset = data.Offset * unit.EffectScale;
  if (!entities.HasComponent<LocalToWorld>(targetEntity)) return false;
  pos = EntityHelper::GetTargetBonePosition(targetEntity, entities, data.BindPointName) +
        FacingOf(dstOffsetUseCasterDir ? e : targetEntity, entities) * localOffset;
  return true;
}

bool BattleHelper::CanUseBigModelInfo(Entity, const BlobSkillPosition& data, const CBattleUnit& unit,
                                      const EntityManager& entities) {
  // Goes by the flags of the army that the unit's own army targets, whereas the form with
  // `targetEntity` goes by those of that one unit.
  const CArmy* foe = entities.Find<CArmy>(FoeOf(unit, entities));
  return AimsAtTarget(data) && foe && HasFlag(foe->LogicFlags, EArmyLogicFlags::BigModelArmy);
}

bool BattleHelper::CanUseBigModelInfo(Entity, const BlobSkillPosition& data, const CBattleUnit&, const EntityManager& entities,
                                      Entity targetEntity) {
  const CArmyUnit* target = entities.Find<CArmyUnit>(targetEntity);
  return AimsAtTarget(data) && target && HasFlag(target->LogicFlags, EArmyLogicFlags::BigModelArmy);
}

}  // namespace ECS::Zarn
