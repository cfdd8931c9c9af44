/*
 * Answers questions about the entities ArmyManager holds: where they stand, how large they are,
 * how many units they have and what a ray hits. Ids become entities through FindEntity, and the
 * answers are read from components at each call. The queries for an army's or building's position
 * write zero and return false when the entity can't be used, so callers must look at the result
 * and not at the vector. The unit queries share one static list, refilled for each army asked
 * about.
 */
#include "army/data/BattleConst.h"
#include "army/managers/ArmyManager.h"
#include "army/queries/ArmyEntities.h"
#include "army/queries/ArmyHelper.h"
#include "army/queries/RaycastJobs.h"
#include "host/base/Numbers.h"
#include "host/objects/Transform.h"

namespace ECS::Zarn {
namespace {

// Good until the next call.
const std::vector<Entity>& LivingUnits(Entity army) {
  // Keeping the vector static reuses its memory from army to army, which matters in loops over all
  // entities. It also binds these queries to one thread at a time.
  static std::vector<Entity> units;
  // GetArmyUnits is skipped for an empty entity, so the list has to be cleared by hand, or the
  // units of the army asked about before would be returned.
  if (army) ArmyHelper::GetArmyUnits(army, units);
  else units.clear();
  return units;
}

// UnitId names a kind, not a single unit: several units of an army can match.
bool IsOfKind(Entity unit, int64_t unitId) { return MainEntities().Read<CArmyUnit>(unit).UnitId == unitId; }

}  // namespace

bool ArmyManager::GetArmyPos(int64_t id, Vec3& position) const {
  Quat rotation;
  return GetArmyPos(id, position, rotation);
}

bool ArmyManager::GetArmyPos(int64_t id, Vec3& position, Quat& rotation) const {
  Entity entity = FindEntity(id);
  // An id can be known while its entity is no longer live, so both are checked before any
  // component is read.
  bool there = entity && EntityHelper::IsLive(entity);
  position = there ? PositionOf(entity) : Vec3(0);
  rotation = there ? RotationOf(entity) : kNoRotation;
  return there;
}

bool ArmyManager::GetArmyCenter(int64_t id, Vec3& center) const {
  Entity army = FindEntity(id);
  // A hidden army counts as absent here. The overload with a rotation asks for a live entity
  // instead and doesn't look at visibility.
  bool shown = army && IsVisible(army);
  center = shown ? ArmyHelper::GetArmyCenter(army) : Vec3(0);
  return shown;
}

bool ArmyManager::GetArmyCenter(int64_t id, Vec3& center, Quat& rotation) const {
  if (!GetArmyPos(id, center, rotation)) return false;
  // GetArmyPos has left the army's own position in center. It serves as an input here and is then
  // replaced by the result, while rotation stays that of the army.
  center = ArmyHelper::GetArmyCenter(FindEntity(id), center, rotation);
  return true;
}

bool ArmyManager::GetBloodPos(int64_t id, Vec3& position) const {
  Entity entity = FindEntity(id);
  // An id without an entity takes the building branch, which zeroes the position and returns
  // false. A hidden army doesn't fall back to it: GetArmyCenter's false is final.
  return entity && MainEntities().HasComponent<CArmy>(entity) ? GetArmyCenter(id, position) : GetBuildBattlePos(id, position);
}

bool ArmyManager::GetBuildBattlePos(int64_t id, Vec3& position) const {
  Entity building = FindEntity(id);
  const CBuild* build = building ? MainEntities().Find<CBuild>(building) : nullptr;
  // The offset is added as it stands, not turned by the building's rotation.
  position = build ? PositionOf(building) + build->BloodPosOffset : Vec3(0);
  return build;
}

bool ArmyManager::GetArmyRadius(int64_t armyId, float& radius) const {
  radius = 0;
  Entity army = FindEntity(armyId);
  const CBounds* bounds = army ? MainEntities().Find<CBounds>(army) : nullptr;
  if (!bounds) return false;
  const Scale* scale = MainEntities().Find<Scale>(army);
  // Without a Scale component the factor is 1. Bounds of radius 2.5 give 2.5 then, and 5 with a
  // scale of 2.
  radius = bounds->Radius * (scale ? scale->Value : 1);
  return true;
}

int32_t ArmyManager::GetArmyTotalMembers(int64_t id) const { return int32_t(LivingUnits(FindEntity(id)).size()); }

int32_t ArmyManager::TotalUnits() const {
  size_t total = 0;
  for (auto [id, entity] : mGameEntities) total += LivingUnits(entity).size();
  return int32_t(total);
}

int32_t ArmyManager::GetArmyCount(int32_t& fightingCount) const {
  // The chained assignment also resets the caller's variable, which is added to below.
  int32_t count = fightingCount = 0;
  for (auto [id, entity] : mGameEntities)
    if (const CArmy* army = MainEntities().Find<CArmy>(entity); army && army->ArmyType == EArmy::Army && army->CityId <= 0) {
      ++count;
      fightingCount += army->InFighting;
    }
  return count;
}

int32_t ArmyManager::GetArmyUnitCount(int64_t id) const {
  // Sums the counts in the army's info entries, where GetArmyTotalMembers counts living unit
  // entities. Soldier entries of 300 and 200 beside a hero entry of 1 give 500.
  int32_t count = 0;
  if (Entity army = FindEntity(id))
    for (const ArmyUnitInfo& info : MainEntities().FindBuffer<ArmyUnitInfo>(army))
      if (info.IsSoldier()) count = host::WrapAdd(count, info.Count);
  return count;
}

void ArmyManager::GetUnits(int64_t unitId, std::vector<Entity>& list) const {
  list.clear();
  for (auto [id, entity] : mGameEntities) {
    // An entity registered under unitId itself is taken whole, and its units aren't searched. From
    // the others, the matching units are copied out before the next LivingUnits call overwrites
    // the shared list.
    if (id == unitId) list.push_back(entity);
    else std::ranges::copy_if(LivingUnits(entity), std::back_inserter(list), [&](Entity unit) { return IsOfKind(unit, unitId); });
  }
}

// The assignment copies, so the caller's list outlasts later queries.
void ArmyManager::GetChildUnits(int64_t unitId, std::vector<Entity>& list) const { list = LivingUnits(FindEntity(unitId)); }

Entity ArmyManager::GetSubUnit(int64_t armyId, int64_t unitId) const {
  for (Entity unit : LivingUnits(FindEntity(armyId)))
    if (IsOfKind(unit, unitId)) return unit;
  return {};
}

bool ArmyManager::GetMainHeroBonePos(int64_t armyId, const FixedString32& boneName, Vec3& position) const {
  // Set first, because without a hero GetBoneTransform is never reached. The rotation is only
  // there to satisfy that call.
  position = Vec3(0);
  Quat rotation;
  Entity hero = ContainsArmy(armyId) ? ArmyHelper::GetArmyUnit(FindEntity(armyId), EFormationPosition::MainHero) : Entity{};
  return hero && EntityHelper::GetBoneTransform(hero, boneName, position, rotation);
}

bool ArmyManager::AttachTargetBone(int64_t targetArmyId, int64_t targetArmyUnitId, const FixedString32& boneName,
                                   host::Transform* attachTransform) {
  Entity unit = ContainsArmy(targetArmyId) ? ArmyHelper::GetArmyUnit(FindEntity(targetArmyId), targetArmyUnitId) : Entity{};
  // A negative index means that the unit has no such bone. Checking this first keeps
  // attachTransform untouched when the answer is false.
  if (!unit || EntityHelper::GetBoneIndex(MainEntities().FindBuffer<BoneTransformElement>(unit), boneName) < 0) return false;
  ArmyHelper::AttachTransform({.Target = unit, .BoneName = boneName, .ApplyRotation = true, .ApplyScale = true}, attachTransform);
  return true;
}

int64_t ArmyManager::RaycastArmy(const Vec3& origin, const Vec3& direction, const Vec3& hitPoint) const {
  return RunRaycast(JobRaycastArmy{origin, direction, hitPoint}, mRaycastEntityQuery).HitArmyId;
}

void ArmyManager::RaycastArmys(const Vec3& origin, const Vec3& direction, const Vec3& hitPoint, std::vector<int64_t>& armyIds,
                               float radiusExpand) const {
  size_t before = armyIds.size();
  // Hits are appended after the ids already in the list. The job writes into a fixed span, so the
  // room is made beforehand: with 2 ids and a maximum of 8 the list grows to 10, and 3 hits cut it
  // back to 5. The max with 0 keeps a negative constant from becoming a huge size_t.
  armyIds.resize(before + size_t(std::max(BattleConst::OverlapMaxNum, 0)));
  JobRaycastArmys job{origin, direction, hitPoint, radiusExpand, std::span(armyIds).subspan(before)};
  // The span points into armyIds, so the list may not change size until the job is done.
  // RunRaycast is an argument of resize and therefore finishes first.
  armyIds.resize(before + size_t(RunRaycast(job, mRaycastEntityQuery).HitArmyCount));
}

void ArmyManager::RaycastArmyTransforms(const Vec3& origin, const Vec3& direction, const Vec3& hitPoint,
                                        std::vector<int64_t>& armyIds, std::vector<host::Transform*>& armys) const {
  RaycastArmys(origin, direction, hitPoint, armyIds, 0);
  // Ids that were in the list before the call are visited too. Armies that are hidden or have no
  // transform are skipped, so armys doesn't line up with armyIds by index.
  for (int64_t id : armyIds) {
    Entity army = FindEntity(id);
    if (auto* transform = MainEntities().GetComponentObject<host::Transform>(army); transform && IsVisible(army))
      armys.push_back(transform);
  }
}

}  // namespace ECS::Zarn
