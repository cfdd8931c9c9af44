/*
 * Turns a data asset into components on an entity. Init gathers the asset's parts once; Convert
 * then runs the asset's own step and after it each part that is valid. Sharers are counted by Hold
 * and Drop, so the parts stay gathered from the first Hold to the last Drop. The attachment part
 * plays effects on the target, or creates child entities that carry an asset request of their own.
 */
#include "ecs/assets/EntityData.h"

#include "ecs/helper/EntityHelper.h"
#include "ecs/motion/Attachments.h"
#include "ecs/rendering/RenderComponents.h"
#include "ecs/world/WorldSystem.h"

namespace ECS {

void EntityData::Init() {
  if (mHasInit) return;
  mComponentList.clear();
  CollectComponents(mComponentList);
  OnCreate();
  // Set last: if gathering or OnCreate throws, a later Init starts over from a cleared list.
  mHasInit = true;
}

void EntityData::Destroy() {
  // A repeated call does nothing, as when the last Drop has destroyed it and OnDestroyed comes
  // afterwards.
  if (!std::exchange(mHasInit, false)) return;
  OnFree();
  mComponentList.clear();
}

void EntityData::Hold() {
  Init();
  ++holders_;
}

void EntityData::Drop() {
  if (--holders_ == 0) Destroy();
}

void EntityData::Convert(EntityManager& entityManager, Entity entity, EntityAssetParam param) {
  OnConvert(entityManager, entity, param);
  for (IConvertToComponent* part : mComponentList)
    if (part->Valid()) part->AddComponentData(entityManager, entity, param);
}

void EntityAttachmentData::Attachment::Fields(host::FieldList& f) {
  f("ResName", ResName);
  f("BindPointName", BindPointName);
  f("LocalPosition", LocalPosition);
}

void EntityAttachmentData::Fields(host::FieldList& f) { f("Attachments", Attachments); }

void EntityAttachmentData::AddComponentData(EntityManager& dstManager, Entity target, EntityAssetParam param) {
  for (const Attachment& attachment : Attachments) {
    if (attachment.ResName.ResType == EAssetType::Effect) {
      EntityHelper::PlayEffect({.TargetEntity = target,
                                .ResName = attachment.ResName.CreateBlob(),
                                .Layer = param.IntParam,
                                .LocalPosition = attachment.LocalPosition,
                                .BoneName = attachment.BindPointName,
                                .Follow = true,
                                .ApplyRotation = true,
                                .ApplyScale = true});
      continue;
    }
    Entity entity = dstManager.CreateEntity(WorldSystem::Inst()->AttachmentArchetype());
    // Set, not added: the archetype must already bring CVisible, and likewise CColor and the
    // request buffer used below.
    dstManager.SetComponentData(entity, CVisible{true});
    dstManager.AddComponentData(entity, CAttachment{.Target = target,
                                                    .BoneName = attachment.BindPointName,
                                                    .LocalPosition = attachment.LocalPosition,
                                                    .ApplyRotation = true,
                                                    .ApplyScale = true});
    EntityHelper::AddChildEntity(target, entity);
    dstManager.AppendToBuffer(entity, AssetRequest::Create(attachment.ResName.CreateBlob(), true, param.IntParam, false));
    if (const CColor* color = dstManager.Find<CColor>(target)) dstManager.SetComponentData(entity, *color);
  }
}

}  // namespace ECS
