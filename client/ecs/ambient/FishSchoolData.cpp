/*
 * Turns the asset of a fish school into components on an entity. The first conversion builds one
 * template per target and per kind of fish, and later schools reuse them. Targets are instantiated
 * right away; fish are only listed with their counts, for the stocking system to make. OnFree
 * destroys the templates and drops the data they were made from, after which the next conversion
 * builds them again.
 */
#include "ecs/ambient/FishSchoolData.h"

#include "ecs/ambient/Fish.h"
#include "ecs/helper/EntityHelper.h"
#include "engine/core/D.h"

namespace ECS {

REGISTER(FishSchoolData);

CFishSchool CFishSchool::Create(const FishSchoolData& data) {
  return {data.InitialSize, data.SeparationWeight, data.AlignmentWeight, data.FollowWeight, data.MoveSpeed};
}

Entity FishSchoolData::CreatePrefab(const Archetype* archetype, EntityData* data, EntityAssetParam param) {
  if (!data) return {};
  EntityManager& entities = WorldSystem::Inst()->Entities();
  Entity prefab = entities.CreateEntity(archetype);
  try {
    // Held and noted before Convert can throw, so OnFree drops it for a failed template as well.
    data->Hold();
    held_.push_back(data);
    data->Convert(entities, prefab, param);
  } catch (...) {
    // Such as a figure with attachments: a template can have no children.
    VlkGame::D::Error("[FishSchoolData.CreatePrefab] {0}: {1}", data->Name(), host::ExceptionText());
    // Destroys the half-built template and leaves prefab empty, which is what the caller then
    // gets.
    entities.DestroyEntity(std::exchange(prefab, {}));
  }
  return prefab;
}

void FishSchoolData::CreatePrefabs(EntityAssetParam param) {
  if (std::exchange(hasPrefabs_, true)) return;
  const WorldSystem& world = *WorldSystem::Inst();
  for (EntityData* data : FollowTargets)
    mFollowTargetPrefabs.push_back(CreatePrefab(world.FishFollowTargetPrefabArchetype(), data, param));
  // Empty results are kept in the list too, so index i stays the same in mFishPrefabs and Fishes.
  for (const Fish& fish : Fishes) mFishPrefabs.push_back(CreatePrefab(world.FishPrefabArchetype(), fish.Prefab, param));
}

void FishSchoolData::OnFree() {
  // The world may be gone before the asset. The lists are cleared either way, so no stale entity
  // is used later.
  for (auto* prefabs : {&mFollowTargetPrefabs, &mFishPrefabs}) {
    if (WorldSystem::Inst()) WorldSystem::Inst()->DestroyEntity(*prefabs);
    prefabs->clear();
  }
  // The list is emptied before the first drop, so whatever a drop sets off finds no old entries.
  for (EntityData* data : std::exchange(held_, {}))
    if (data) data->Drop();
  hasPrefabs_ = false;
}

void FishSchoolData::AddComponentData(EntityManager& manager, Entity entity, EntityAssetParam param) {
  CreatePrefabs(param);
  manager.AddComponentData(entity, CFishSchool::Create(*this));
  // A ratio that the entity already brought is kept; otherwise the full count is asked for.
  if (!manager.HasComponent<CCreateSchoolInstance>(entity)) manager.AddComponentData(entity, CCreateSchoolInstance::Create(1));
  // Needed even without targets: SFishMove's query asks for it, and stocking reads it.
  manager.AddComponent<ChildEntity>(entity);
  manager.AddComponentData(entity, CBounds::Create({}, Radius, Radius));
  manager.AddBuffer<FishFollowTarget>(entity).Clear();
  for (Entity prefab : mFollowTargetPrefabs) {
    if (!prefab) continue;
    Entity target = manager.Instantiate(prefab);
    EntityHelper::AddChildEntity(entity, target);
    // Appended through the manager each time, because Instantiate in this loop could invalidate a
    // buffer held across it. The loop over kinds creates nothing and can keep its buffer.
    manager.AppendToBuffer(entity, FishFollowTarget::Create(target));
  }
  Buffer<FishPrefabElement> kinds = manager.AddBuffer<FishPrefabElement>(entity);
  kinds.Clear();
  // If the first of three kinds failed and the third has no data, only index 1 is added, with the
  // count of Fishes[1].
  for (size_t i = 0; i < mFishPrefabs.size(); ++i)
    if (mFishPrefabs[i]) kinds.Add(FishPrefabElement::Create(mFishPrefabs[i], Fishes[i].Count));
  Attachment.AddComponentData(manager, entity, param);
}

void FishSchoolData::Fields(host::FieldList& f) {
  f("Attachment", Attachment);
  f("FollowTargets", FollowTargets);
  f("Fishes", Fishes);
  f("InitialSize", InitialSize);
  f("SeparationWeight", SeparationWeight);
  f("AlignmentWeight", AlignmentWeight);
  f("FollowWeight", FollowWeight);
  f("MoveSpeed", MoveSpeed);
  f("Radius", Radius);
}

}  // namespace ECS
