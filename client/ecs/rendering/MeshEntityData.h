#pragma once
#include "ecs/animation/AnimationData.h"
#include "ecs/animation/SkeletonAnimationData.h"
#include "ecs/rendering/MeshRendererData.h"

namespace ECS {

// A mesh and nothing more.
class SimpleMeshEntityData : public EntityData {
  DESCRIBE(SimpleMeshEntityData, EntityData)

 public:
  void Fields(host::FieldList& f) override { f("Renderer", Renderer), f("Scale", Scale); }

  MeshRendererData Renderer;
  float Scale = 1;  // the entity's own is multiplied by it

 protected:
  void CollectComponents(std::vector<IConvertToComponent*>& list) override;
  void OnFree() override { Renderer.OnFree(); }
  void OnConvert(EntityManager& entityManager, Entity entity, EntityAssetParam param) override;
};

// A figure. At low quality it goes without its attachments.
class MeshEntityData : public SimpleMeshEntityData {
  DESCRIBE(MeshEntityData, SimpleMeshEntityData)

 public:
  bool HasPendingAsset() const override;
  void Fields(host::FieldList& f) override;

  Ref<SkeletonAnimationData> SkeletonAnimation;
  EntityAttachmentData Attachment;
  AnimationData Animation;

 protected:
  void CollectComponents(std::vector<IConvertToComponent*>& list) override;
  void OnCreate() override;
  void OnFree() override;
};

}  // namespace ECS
