#pragma once
#include "ecs/particles/ParticleSystemData.h"

namespace ECS {

class EffectEntityData;

struct ChildEntityData {
  void OnCreate();
  void OnFree();
  void Convert(EffectEntityData& effect, EntityManager& entityManager, Entity entity, float particleScale, EntityAssetParam param);
  void Fields(host::FieldList& f);

  std::string Name;
  TransformDataNonUniformScale Transform;
  std::optional<ParticleSystemData> ParticleSystem;
  int32_t Lod = 0;                // from 1 on: the higher, the nearer the camera must be
  std::vector<int32_t> Children;  // in the effect's ChildrenData
};

// An effect made of entities: a tree of particle systems.
class EffectEntityData : public EntityData {
  DESCRIBE(EffectEntityData, EntityData)

 public:
  // None where there is no such one.
  ChildEntityData* GetChildData(int index) { return size_t(index) < ChildrenData.size() ? &ChildrenData[index] : nullptr; }
  void Fields(host::FieldList& f) override;
  std::string Loaded() override;

  float Duration = 0;
  bool Loop = false;
  int32_t LodLevelCount = 0;
  std::optional<ParticleSystemData> ParticleSystem;
  std::vector<ChildEntityData> ChildrenData;  // of all levels
  std::vector<int32_t> Children;              // the root's own

 protected:
  void CollectComponents(std::vector<IConvertToComponent*>& list) override;
  void OnCreate() override;
  void OnFree() override;
  void OnConvert(EntityManager& entityManager, Entity entity, EntityAssetParam param) override;
};

}  // namespace ECS
