/*
 * Puts together the parts from which a mesh entity, or a figure with animation and attachments, is
 * converted. The figure builds on the simple mesh: its methods call the base's and then add their
 * own parts, and a renderer that isn't valid leaves the list without any of them.
 */
#include "ecs/rendering/MeshEntityData.h"

#include "ecs/world/BattleSettings.h"
#include "engine/core/D.h"
#include "host/entities/EntityManager.h"
#include "host/entities/Transforms.h"

namespace ECS {

REGISTER(SimpleMeshEntityData);
REGISTER(MeshEntityData);

void SimpleMeshEntityData::CollectComponents(std::vector<IConvertToComponent*>& list) {
  if (Renderer.Valid()) list.push_back(&Renderer);
  else VlkGame::D::Error("Invalid entity renderer {0}", Name());
}

void SimpleMeshEntityData::OnConvert(EntityManager& entityManager, Entity entity, EntityAssetParam) {
  // An entity that has a scale keeps it as a factor: 2 with a Scale of 1.5 becomes 3.
  if (auto* scale = entityManager.FindWritable<ECS::Scale>(entity)) scale->Value *= Scale;
  else entityManager.AddComponentData(entity, ECS::Scale{Scale});
}

bool MeshEntityData::FigureAttachmentData::Valid() const {
  return EntityAttachmentData::Valid() && !Zarn::BattleSettings::IsLowMode();
}

void MeshEntityData::CollectComponents(std::vector<IConvertToComponent*>& list) {
  SimpleMeshEntityData::CollectComponents(list);
  // The base has reported the error already; the other parts are of no use without a renderer.
  if (!Renderer.Valid()) return;
  if (SkeletonAnimation && SkeletonAnimation->Valid()) list.push_back(SkeletonAnimation);
  list.push_back(&Attachment);
  if (Animation.Valid()) list.push_back(&Animation);
}

void MeshEntityData::OnCreate() {
  if (SkeletonAnimation) SkeletonAnimation->OnCreate();
  Animation.OnCreate();
}

void MeshEntityData::OnFree() {
  SimpleMeshEntityData::OnFree();
  if (SkeletonAnimation) SkeletonAnimation->OnFree();
  Animation.OnFree();
}

void MeshEntityData::Fields(host::FieldList& f) {
  SimpleMeshEntityData::Fields(f);
  f("SkeletonAnimation", SkeletonAnimation);
  f("Attachment", Attachment);
  f("Animation", Animation);
}

}  // namespace ECS
