/*
 * Creates standalone models and owns them through groups. The first entity asked for under an id
 * makes the group, taken from ReferencePool, and the group records each entity it creates so that
 * it can treat them as one. Destroying the last entity through the manager gives the group back to
 * the pool. A pointer from FindGroup is therefore good only until then, as the object may later
 * serve another id.
 */
#include "army/managers/EntityGroupManager.h"

#include "army/data/BattleData.h"
#include "army/queries/ArmyEntities.h"
#include "army/queries/RaycastJobs.h"
#include "battle/skills/CSkill.h"
#include "engine/core/D.h"
#include "host/objects/Transform.h"

namespace ECS::Zarn {

void EntityGroup::Clear() {
  for (Entity entity : mEntities) MainEntities().DestroyEntity(entity);
  mEntities.clear();
  // The object is pooled, so it must not keep the id of the group it used to be.
  id_ = 0;
}

Entity EntityGroup::CreateEntity(const Archetype* archetype) {
  return mEntities.emplace_back(MainEntities().CreateEntity(archetype));
}

void EntityGroup::DestroyEntity(Entity entity) {
  MainEntities().DestroyEntity(entity);
  // Called on the group directly, this may leave it empty but still registered. Only
  // EntityGroupManager::DestroyEntity also ends an empty group.
  std::erase(mEntities, entity);
}

void EntityGroup::SetColor(const host::Color& color) {
  for (Entity entity : mEntities) EntityHelper::SetEntityColor(entity, color);
}

void EntityGroup::SetVisible(bool visible) {
  for (Entity entity : mEntities) EntityHelper::SetEntityVisible(entity, visible);
}

bool EntityGroup::PlayAnimation(const FixedString32& clipName, bool forceReplay, ELoopType loopType,
                                const FixedString32& nextClipName) {
  for (Entity entity : mEntities) EntityHelper::PlayEntityAnimation(entity, clipName, forceReplay, loopType, nextClipName);
  // The result is true even for a group without entities, so it doesn't tell whether anything was
  // played.
  return true;
}

EntityGroupManager& EntityGroupManager::Inst() { return Singletion::Inst(); }

void EntityGroupManager::Init() {
  mEntityArchetype =
      MainEntities()
          .CreateArchetype<AssetRequest, AssetReference, LocalToWorld, Translation, Rotation, Scale, CColor, CBattleUnit,
                           SkillEntity, ChildEntity, CVisible, CBounds, CCullingState, CEntityGroupUnit>();
  // CEntityGroupUnit is the tag that keeps rays to the entities made here, away from other battle
  // units with bounds.
  mRaycastQuery = MainEntities().CreateEntityQuery(QueryDesc().All<CEntityGroupUnit, Translation, Scale, CBounds>());
}

void EntityGroupManager::Destroy() {
  for (auto [id, group] : mGroups) ReferencePool::Release(group);
  mGroups.clear();
}

Entity EntityGroupManager::CreateEntity(int64_t groupId, const std::string& resName, const Vec3& pos, const Quat& rot, float scale,
                                        const host::Color& color, int32_t layer, bool enableShadowCast) {
  // Checked before the map is touched, since the lookup below would leave an entry behind for a
  // group that never gets an entity.
  if (resName.empty()) return VlkGame::D::Error("CreateEntity: Null resName"), Entity{};
  // For a new id the lookup inserts a null pointer, and the reference lets the lines below fill
  // that same entry.
  EntityGroup*& group = mGroups[groupId];
  if (!group) {
    group = ReferencePool::Acquire<EntityGroup>();
    group->Init(groupId);
  }

  EntityManager& entities = MainEntities();
  Entity entity = group->CreateEntity(mEntityArchetype);
  Place(entity, pos, rot);
  entities.SetComponentData(entity, Scale{scale});
  entities.SetComponentData(entity, CColor{color});
  entities.SetComponentData(entity, CVisible{true});
  entities.SetComponentData(entity, CBattleUnit::Create({}, scale, 1, 1, true, 0, EArmy::Other));
  entities.AppendToBuffer(entity, AssetRequest::Create(EAssetType::Renderer, resName, true, layer, enableShadowCast));

  const BlobBattleData& data = BattleData::Value();
  if (!enableShadowCast)
    EntityHelper::CreateMesh({.Entity = entity,
                              .LocalPosition = {0, data.FakeShadowHeightInHome, 0},
                              .MeshType = CCreateMesh::EMeshType::Rect,
                              .MeshParams = {data.FakeShadowSizeInHome, data.FakeShadowSizeInHome, 0, 0},
                              .ResName = data.FakeShadowMaterialResName.View(),
                              .Color = data.FakeShadowColorInHome,
                              .Layer = layer,
                              .Follow = true});
  return entity;
}

Entity EntityGroupManager::CreateEntity(int64_t groupId, const std::string& resName, host::Transform* transform,
                                        const host::Color& color, int32_t layer, bool enableShadowCast) {
  if (!transform) return VlkGame::D::Error("CreateEntity: Null transform"), Entity{};
  // Position, rotation and scale are local values, read once. The entity has a single scale, so
  // only x counts: a transform scaled (2, 3, 4) gives 2.
  Entity entity = CreateEntity(groupId, resName, transform->LocalPosition(), transform->LocalRotation(), transform->LocalScale().x,
                               color, layer, enableShadowCast);
  // The call above returns an empty entity for an empty resName, and the transform must not be
  // attached to that.
  if (entity) MainEntities().AddComponentObject(entity, transform);
  return entity;
}

EntityGroup* EntityGroupManager::FindGroup(int64_t groupId) const {
  auto found = mGroups.find(groupId);
  return found == mGroups.end() ? nullptr : found->second;
}

void EntityGroupManager::ReleaseGroup(EntityGroup* group) {
  // The pointers are compared, not just the ids, because a new group may have taken the same id
  // since.
  if (!group || FindGroup(group->Id()) != group) return;  // it may have ended with its last entity
  // The entry has to go while the group still knows its id: Clear resets it to 0, and the erase
  // would then miss.
  mGroups.erase(group->Id());
  ReferencePool::Release(group);
}

void EntityGroupManager::DestroyEntity(int64_t groupId, Entity entity) {
  EntityGroup* group = FindGroup(groupId);
  if (!group) return;
  group->DestroyEntity(entity);
  // group may not be used after this, as it can be back in the pool.
  if (group->EntityCount() == 0) ReleaseGroup(group);
}

Entity EntityGroupManager::Raycast(const Vec3& origin, const Vec3& direction) const {
  return RunRaycast(JobRaycastEntity{origin, direction}, mRaycastQuery).HitEntity;
}

}  // namespace ECS::Zarn
