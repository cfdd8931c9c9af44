/*
 * Checks an effect's records once they are read and turns them into a tree of entities. Children
 * are indices into one flat list, so a record may stand in several places. MakeChildren and
 * ChildEntityData::Convert call each other down the tree without a limit of their own, and rely on
 * Loaded having refused lists that never end or grow too large. OnCreate and OnFree walk the flat
 * list instead and meet each record once.
 */
#include "ecs/assets/EffectEntityData.h"

#include "ecs/helper/EntityHelper.h"
#include "ecs/particles/ParticleComponents.h"
#include "ecs/world/EntitySettings.h"
#include "ecs/world/WorldSystem.h"
#include "host/base/Format.h"

namespace ECS {

REGISTER(EffectEntityData);

namespace {

// A record may be listed more than once, so a short file could make any number of entities.
constexpr int kMostEntities = 4096;

bool IsValid(const std::optional<ParticleSystemData>& particles) { return particles && particles->Valid(); }

std::string CheckParticles(const std::optional<ParticleSystemData>& particles) {
  // One without materials is only a place holder; one without a renderer can't tell.
  return particles && (!particles->Renderer || particles->Valid()) ? particles->Check() : std::string();
}

// `above` is the path from the root to here, so a record may return in another branch but not
// below itself. `count` runs on over the whole walk. If each record lists the next one twice,
// eleven levels make 2 + 4 + ... + 2048 = 4094 entities and pass, while a twelfth is refused.
std::string CheckTree(EffectEntityData& effect, const std::vector<int32_t>& children, std::vector<int32_t>& above, int& count) {
  for (int32_t index : children) {
    const ChildEntityData* child = effect.GetChildData(index);
    if (!child) return Format("there is no child {0}", index);
    if (std::ranges::count(above, index)) return Format("child {0} lies below itself", index);
    if (++count > kMostEntities) return "it has too many children";
    above.push_back(index);
    if (std::string problem = CheckTree(effect, child->Children, above, count); !problem.empty()) return problem;
    above.pop_back();
  }
  return {};
}

void MakeChildren(EffectEntityData& effect, const std::vector<int32_t>& children,
                  const std::optional<ParticleSystemData>& particles, EntityManager& entities, Entity parent, float particleScale,
                  EntityAssetParam param) {
  // A trail needs the buffer too, even where no children are listed.
  if (!children.empty() || (particles && particles->HasTrail())) entities.AddComponent<ChildEntity>(parent);
  for (int32_t index : children) {
    ChildEntityData* data = effect.GetChildData(index);
    if (!data) continue;
    Entity child = entities.CreateEntity(WorldSystem::Inst()->EffectChildEntityArchetype());
    EntityHelper::AddChildEntity(parent, child);
    data->Convert(effect, entities, child, particleScale, param);
  }
}

}  // namespace

void ChildEntityData::OnCreate() {
  if (IsValid(ParticleSystem)) ParticleSystem->OnCreate();
}

void ChildEntityData::OnFree() {
  if (ParticleSystem) ParticleSystem->OnFree();
}

void ChildEntityData::Convert(EffectEntityData& effect, EntityManager& entityManager, Entity entity, float particleScale,
                              EntityAssetParam param) {
  if (IsValid(ParticleSystem)) ParticleSystem->AddComponentData(entityManager, entity, particleScale, param);
  entityManager.SetComponentData(entity, CVisible{true});
  entityManager.SetComponentData(entity, Translation{Transform.Position});
  entityManager.SetComponentData(entity, Rotation{Transform.Rotation});
  entityManager.SetComponentData(entity, NonUniformScale{Transform.Scale});
  // A part with Lod 0 gets no CViewDistance. The number of levels is the whole effect's, not the
  // record's.
  if (Lod > 0)
    entityManager.AddComponentData(entity, CViewDistance::Create(EntitySettings::GetViewDistance(effect.LodLevelCount, Lod)));
  MakeChildren(effect, Children, ParticleSystem, entityManager, entity, particleScale, param);
}

void ChildEntityData::Fields(host::FieldList& f) {
  f("Name", Name);
  f("Transform", Transform);
  f("ParticleSystem", ParticleSystem);
  f("Lod", Lod);
  f("Children", Children);
}

void EffectEntityData::Fields(host::FieldList& f) {
  f("Duration", Duration);
  f("Loop", Loop);
  f("LodLevelCount", LodLevelCount);
  f("ParticleSystem", ParticleSystem);
  f("ChildrenData", ChildrenData);
  f("Children", Children);
}

// Gives the first problem found, or an empty string. Particles are checked in all records, even in
// those that no list names.
std::string EffectEntityData::Loaded() {
  std::vector<int32_t> above;
  int count = 0;
  std::string problem = CheckTree(*this, Children, above, count);
  if (problem.empty()) problem = CheckParticles(ParticleSystem);
  for (const ChildEntityData& child : ChildrenData)
    if (problem.empty()) problem = CheckParticles(child.ParticleSystem);
  return problem;
}

// Only the root's particles are listed here; each child adds its own in Convert.
void EffectEntityData::CollectComponents(std::vector<IConvertToComponent*>& list) {
  if (IsValid(ParticleSystem)) list.push_back(&*ParticleSystem);
}

void EffectEntityData::OnCreate() {
  if (IsValid(ParticleSystem)) ParticleSystem->OnCreate();
  for (ChildEntityData& child : ChildrenData) child.OnCreate();
}

// Also those that aren't valid any more: their materials may have gone first.
void EffectEntityData::OnFree() {
  if (ParticleSystem) ParticleSystem->OnFree();
  for (ChildEntityData& child : ChildrenData) child.OnFree();
}

// Each Find stands close to its use, since adding components can move the entity and leave an
// older pointer stale. Without a CParticleSystemScale the scale is 1, and a Duration of 0 sets no
// end.
void EffectEntityData::OnConvert(EntityManager& entityManager, Entity entity, EntityAssetParam param) {
  const CParticleSystemScale* scale = entityManager.Find<CParticleSystemScale>(entity);
  MakeChildren(*this, Children, ParticleSystem, entityManager, entity, scale ? scale->Scale : 1, param);
  const CEffect* effect = entityManager.Find<CEffect>(entity);
  if (effect && effect->UseEffectDuration && Duration > Math::Epsilon)
    entityManager.AddComponentData(entity, CDelayDestroy::Create(Duration));
}

}  // namespace ECS
