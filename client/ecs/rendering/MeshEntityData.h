#pragma once
#include "ecs/animation/AnimationData.h"
#include "ecs/animation/SkeletonAnimationData.h"
#include "ecs/rendering/MeshRendererData.h"

namespace ECS {

// A mesh and nothing more.
class SimpleMeshEntityData : public EntityData {
  DESCRIBE(SimpleMeshEntityData, EntityData)

 public:
  void Fields(host::FieldList& f) override {
    f("Renderer", Renderer);
    f("Scale", Scale);
  }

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
  // Asked for each new figure: the quality may have changed since the last.
  struct FigureAttachmentData final : EntityAttachmentData {
    bool Valid() const override;
  };

  bool HasPendingAsset() const override { return Attachment.Valid(); }
  void Fields(host::FieldList& f) override;

  Ref<SkeletonAnimationData> SkeletonAnimation;
  FigureAttachmentData Attachment;
  AnimationData Animation;

 protected:
  void CollectComponents(std::vector<IConvertToComponent*>& list) override;
  void OnCreate() override;
  void OnFree() override;
};

}  // namespace ECS
