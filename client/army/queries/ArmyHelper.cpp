/*
 * Works out where an army stands, picks units from among its children, and starts or stops the
 * effects that belong to it. A centre is the army's bounding sphere carried into the world, and
 * GetArmyOrigin goes the other way. Forms without `entities` use the translation and rotation of
 * the default world, while those with it use the matrix, so after a move the two agree once the
 * matrix has caught up. The unit queries walk the ChildEntity buffer and differ in which children
 * they accept. The move effect's handle lives in CArmy, which links its start to its stop.
 */
#include "army/queries/ArmyHelper.h"

#include "army/data/BattleConst.h"
#include "army/data/BattleData.h"
#include "army/queries/ArmyEntities.h"
#include "battle/combat/CDead.h"
#include "host/base/Random.h"
#include "host/objects/Transform.h"

namespace ECS::Zarn {
namespace {

// The test for CArmyUnit is needed for GetArmyUnitsRandom, which passes raw children; an army can
// have children that are no units, such as a rider from AttachTransform. CDead alone does not rule
// out a sub-unit.
bool IsLiving(Entity child, const EntityManager& entities) {
  return entities.HasComponent<CArmyUnit>(child) && !entities.HasComponent<Disabled>(child) &&
         (!entities.HasComponent<CDead>(child) || entities.HasComponent<CSubUnit>(child));
}

// Clears first, so an army without children leaves an empty list and not the units of an earlier
// call. Units keep the order of the child buffer.
template <class Test>
void GatherUnits(Entity army, const EntityManager& entities, std::vector<Entity>& units, Test test) {
  units.clear();
  for (ChildEntity child : entities.FindBuffer<ChildEntity>(army))
    if (const CArmyUnit* unit = entities.Find<CArmyUnit>(child.Value); unit && test(child.Value, *unit))
      units.push_back(child.Value);
}

// The member pointer lets one search serve both unit ids and formation positions. Where several
// units match, the first in the child buffer wins.
template <class T>
Entity FirstUnit(Entity army, T CArmyUnit::* field, T value) {
  for (ChildEntity child : MainEntities().FindBuffer<ChildEntity>(army))
    if (const CArmyUnit* unit = MainEntities().Find<CArmyUnit>(child.Value); unit && unit->*field == value) return child.Value;
  return {};
}

// Zero or less counts as not set, so an army can't ask for layer 0.
int32_t EffectLayerOf(const CArmy& a) { return a.EffectLayer > 0 ? a.EffectLayer : BattleLayer::Effect; }

}  // namespace

Vec3 ArmyHelper::GetArmyCenter(Entity army) {
  // PositionOf reads the translation unchecked, hence the test; RotationOf copes with a missing
  // rotation by itself.
  return MainEntities().HasComponent<Translation>(army) ? GetArmyCenter(army, PositionOf(army), RotationOf(army)) : Vec3(0);
}

// The pose is the caller's, so it may be one that the army does not have yet. A sphere centre of
// (0, 0, 2) with the army at (10, 0, 0), unturned, gives (10, 0, 2).
Vec3 ArmyHelper::GetArmyCenter(Entity army, const Vec3& armyPos, const Quat& armyRot) {
  const CArmy* a = MainEntities().Find<CArmy>(army);
  return a ? InWorld(a->GetBoundingSphere(), armyPos, armyRot).Center : Vec3(0);
}

Vec3 ArmyHelper::GetArmyCenter(Entity army, const EntityManager& entities) {
  const CArmy* a = entities.Find<CArmy>(army);
  return a ? GetArmyCenter(army, *a, entities) : Vec3(0);
}

// For callers that already hold the CArmy. The entity is still needed for its matrix, and without
// one the result is zero.
Vec3 ArmyHelper::GetArmyCenter(Entity army, const CArmy& a, const EntityManager& entities) {
  const LocalToWorld* matrix = entities.Find<LocalToWorld>(army);
  return matrix ? InWorld(a.GetBoundingSphere(), matrix->Position(), matrix->Rotation()).Center : Vec3(0);
}

Vec3 ArmyHelper::GetArmyOrigin(Entity army, const Vec3& armyCenter) {
  return MainEntities().HasComponent<Translation>(army) ? GetArmyOrigin(army, armyCenter, RotationOf(army)) : Vec3(0);
}

Vec3 ArmyHelper::GetArmyOrigin(Entity army, const Vec3& armyCenter, const Quat& armyRot) {
  const CArmy* a = MainEntities().Find<CArmy>(army);
  return a ? GetArmyOrigin(*a, armyCenter, armyRot) : Vec3(0);
}

// Takes off the turned sphere centre: (10, 0, 2) less (0, 0, 2) is (10, 0, 0) again. With
// DisableTransArmyOrigin the centre itself is returned, and the two directions no longer undo each
// other.
Vec3 ArmyHelper::GetArmyOrigin(const CArmy& a, const Vec3& armyCenter, const Quat& armyRot) {
  return a.DisableTransArmyOrigin ? armyCenter : armyCenter - armyRot * a.GetBoundingSphere().Center;
}

// Both offsets are in the army's own space, so nothing is turned here; the caller still has to
// apply the army's rotation.
Vec3 ArmyHelper::GetArmyLocalOffset(Entity army, const EntityManager& entities, const Vec3& offset) {
  const CArmy* a = entities.Find<CArmy>(army);
  return a ? offset + a->GetBoundingSphere().Center : offset;
}

// `p` is written in either case and is zero when the target is no army, so look at the result
// before using it.
bool ArmyHelper::GetArmyTargetCenter(const CArmy& a, const EntityManager& entities, Vec3& p) {
  p = GetArmyCenter(a.TargetArmy, entities);
  return entities.HasComponent<CArmy>(a.TargetArmy);
}

void ArmyHelper::GetArmyUnits(Entity army, std::vector<Entity>& units) {
  const EntityManager& entities = MainEntities();
  GatherUnits(army, entities, units, [&](Entity unit, const CArmyUnit&) { return IsLiving(unit, entities); });
}

std::vector<Entity> ArmyHelper::GetArmyUnits(Entity army) {
  std::vector<Entity> units;
  GetArmyUnits(army, units);
  return units;
}

// Unlike the forms without `entities`, this keeps disabled units and leaves out a sub-unit that
// has CDead.
void ArmyHelper::GetArmyUnits(Entity army, const EntityManager& entities, std::vector<Entity>& units) {
  GatherUnits(army, entities, units, [&](Entity unit, const CArmyUnit&) { return !entities.HasComponent<CDead>(unit); });
}

void ArmyHelper::GetArmyLastRowUnits(Entity army, const CArmy& a, const EntityManager& entities, std::vector<Entity>& units) {
  // Rows are those of the army's present state. With 5 rows, indices from 3 up pass; with 2 rows
  // or fewer, index 0 passes too. Dead and disabled units are not filtered out.
  GatherUnits(army, entities, units,
              [&](Entity, const CArmyUnit& unit) { return unit.GetRowIndex(a.State) >= a.GetRowCount() - 2; });
}

void ArmyHelper::GetArmyUnitsRandom(Entity army, std::vector<Entity>& arr) {
  auto children = MainEntities().FindBuffer<ChildEntity>(army);
  // Must come before the modulo below, which would divide by zero.
  if (children.IsEmpty()) return;
  // Walks on from a random start and wraps round, so a living unit is found if there is one: with
  // 4 children and a start of 3 the order is 3, 0, 1, 2.
  int count = children.Length(), start = host::Random::Range(0, count);
  for (int i = 0; i < count; ++i)
    if (Entity child = children[(start + i) % count].Value; IsLiving(child, MainEntities())) return arr.push_back(child);
}

Entity ArmyHelper::GetArmyUnit(Entity army, int64_t unitId) { return FirstUnit(army, &CArmyUnit::UnitId, unitId); }
Entity ArmyHelper::GetArmyUnit(Entity army, EFormationPosition fp) { return FirstUnit(army, &CArmyUnit::FormationPosition, fp); }

int32_t ArmyHelper::GetUnitIndex(std::span<const ArmyUnitInfo> unitInfos, int64_t unitId) {
  auto found = std::ranges::find(unitInfos, unitId, &ArmyUnitInfo::UnitId);
  return found == unitInfos.end() ? -1 : int32_t(found - unitInfos.begin());
}

// The index is a place in the army's ArmyUnitInfo buffer, not among its children, and holds until
// that buffer changes.
int32_t ArmyHelper::GetUnitIndex(Entity army, int64_t unitId) {
  return GetUnitIndex(MainEntities().FindBuffer<ArmyUnitInfo>(army), unitId);
}

// Changes the first entry with this layout index and leaves later ones alone. True means that an
// entry was found, even if it was active already.
bool ArmyHelper::SetUnitActiveByLayoutIndex(Entity army, int32_t layoutIndex) {
  if (!MainEntities().HasComponent<ArmyUnitInfo>(army)) return false;
  for (ArmyUnitInfo& info : MainEntities().GetBuffer<ArmyUnitInfo>(army)) {
    if (info.UnitLayoutIndex != layoutIndex) continue;
    info.IsActive = true;
    return true;
  }
  return false;
}

void ArmyHelper::PlayArmyMoveEffect(Entity army, CArmy& a) {
  const BlobResDesc& effect = BattleData::Value().ArmyMoveEffect;
  // A live effect is left running, so repeated calls do not pile up effects. A handle whose effect
  // has ended is replaced.
  if (EntityHelper::IsLive(a.MoveEffect) || effect.ResType == EAssetType::None) return;
  a.MoveEffect = EntityHelper::PlayEffect({.TargetEntity = army,
                                           .ResName = effect,
                                           .Layer = EffectLayerOf(a),
                                           .LocalScale = a.Scale,
                                           .ParticleSystemScale = a.Radius,
                                           .Follow = true,
                                           .ApplyRotation = true});
}

void ArmyHelper::StopArmyMoveEffect(CArmy& a) {
  // The handle is emptied as it is passed on, so a second stop does nothing and the next play
  // starts afresh.
  if (a.MoveEffect) EntityHelper::StopEffect(std::exchange(a.MoveEffect, {}));
}

// The handle is not kept: the effect has a set duration and does not follow the army, so
// StopArmyMoveEffect has no part in it. An army of scale 1 gets a local scale of 8.
void ArmyHelper::PlayArmyReliveEffect(Entity army, const CArmy& a) {
  const BlobBattleData& data = BattleData::Value();
  if (data.HeroReliveEffect.ResType == EAssetType::None) return;
  EntityHelper::PlayEffect({.TargetEntity = army,
                            .ResName = data.HeroReliveEffect,
                            .Layer = EffectLayerOf(a),
                            .LocalScale = a.Scale * 8,
                            .ParticleSystemScale = 1,
                            .Duration = data.HeroReliveEffectTime});
}

void ArmyHelper::AttachTransform(const CAttachment& attachment, host::Transform* transform) {
  EntityManager& entities = MainEntities();
  Entity rider = entities.CreateEntity(WorldSystem::Inst()->TransformAttachEntityBoneArchetype());
  entities.SetComponentData(rider, CVisible{true});
  entities.AddComponentData(rider, attachment);
  EntityHelper::AddChildEntity(attachment.Target, rider);
  entities.AddComponentObject(rider, transform);
}

// All of it is recorded in the command buffer, so the returned entity is good for further commands
// in that buffer until it is played back. The same `jobIndex` keeps the added components together
// with the creation.
Entity ArmyHelper::CreateBoundingMesh(const Archetype* archetype, CommandBuffer& ecb, int jobIndex, Entity entity,
                                      const BoundingSphere& bounds, const host::Color& color) {
  Entity disc = EntityHelper::CreateMesh(archetype, ecb, jobIndex,
                                         {.Entity = entity,
                                          .LocalPosition = bounds.Center,
                                          .MeshType = CCreateMesh::EMeshType::Circle,
                                          .MeshParams = {bounds.Radius, 360, 0, 0},
                                          .ResName = "early_warn.mat",
                                          .Color = color,
                                          .Layer = BattleLayer::Unit,
                                          .Follow = true,
                                          .FollowOnGround = true});
  ecb.Writer(jobIndex).AddComponentData(disc, CTextureST{{0.5f, 0.5f, 0, 0}});
  ecb.Writer(jobIndex).AddComponentData(disc, CArmyBounds{});
  return disc;
}

}  // namespace ECS::Zarn
