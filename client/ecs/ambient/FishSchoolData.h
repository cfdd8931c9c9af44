#pragma once
#include "ecs/assets/EntityData.h"

namespace ECS {

// Fish that swim around the nearest of some targets. A target moves only where its data has a transform clip.
class FishSchoolData : public EntityData, public IConvertToComponent {
  DESCRIBE(FishSchoolData, EntityData)

 public:
  struct Fish {
    Ref<EntityData> Prefab;
    int32_t Count = 0;  // at a ratio of 1
    void Fields(host::FieldList& f) {
      f("Prefab", Prefab);
      f("Count", Count);
    }
  };

  bool Valid() const override { return !FollowTargets.empty(); }
  bool HasPendingAsset() const override { return Attachment.Valid(); }
  void AddComponentData(EntityManager& manager, Entity entity, EntityAssetParam param) override;
  // The templates are made once, and serve all schools of this asset. Without data there is none;
  // nor, with a line in the log, where the data can't be converted.
  Entity CreatePrefab(const Archetype* archetype, EntityData* data, EntityAssetParam param);
  void CreatePrefabs(EntityAssetParam param);
  void Fields(host::FieldList& f) override;

  EntityAttachmentData Attachment;
  std::vector<Ref<EntityData>> FollowTargets;
  std::vector<Fish> Fishes;
  Vec3 InitialSize{0};  // of the box in which they appear
  Vec2 SeparationWeight{0}, AlignmentWeight{0}, FollowWeight{0}, MoveSpeed{0};
  float Radius = 0;

 protected:
  void CollectComponents(std::vector<IConvertToComponent*>& list) override { list.push_back(this); }
  void OnFree() override;

 private:
  std::vector<Entity> mFollowTargetPrefabs, mFishPrefabs;
  std::vector<Ref<EntityData>> held_;
  bool hasPrefabs_ = false;
};

}  // namespace ECS
