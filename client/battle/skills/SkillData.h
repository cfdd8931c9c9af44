#pragma once
// A skill's asset. Converted onto a caster that has a CSkill, it starts that skill's clock and gives the caster its events.
#include "battle/skills/SkillEvent.h"
#include "battle/skills/SkillEventData.h"
#include "ecs/assets/EntityData.h"
#include "host/entities/EntityManager.h"

namespace ECS::Zarn {

class SkillData : public EntityData, public IConvertToComponent, public ICreateBlobAsset<BlobSkill> {
  DESCRIBE(SkillData, EntityData)

 public:
  bool Valid() const override { return TotalTime > 1e-10f; }
  void AddComponentData(EntityManager& dstManager, Entity entity, EntityAssetParam param) override;
  void BuildBlob(BlobSkill& blob);
  void BuildBlobImp(BlobSkill& root) override { BuildBlob(root); }
  void Fields(host::FieldList& f) override;

  static SkillEvent CreateSkillEvent(const SkillEventBaseData& baseData, int32_t index);
  // Without elements, the entity has no such buffer afterwards.
  template <class T>
  static void SetEventBuffer(EntityManager& dstManager, Entity entity, std::span<const T> elements) {
    if (elements.empty()) return void(dstManager.RemoveComponent<T>(entity));
    Buffer<T> buffer = dstManager.AddBuffer<T>(entity);
    buffer.Clear();
    buffer.AddRange(elements);
  }

  std::string SkillName;
  float TotalTime = 0;  // seconds; events from then on never fire, unless it is continuous
  bool Continuous = false;
  std::vector<SEAnimationData> Animations;
  std::vector<SEBulletData> Bullets;
  std::vector<SESubSkillData> SubSkills;
  std::vector<SEMotionAttackData> MotionAttacks;
  std::vector<SECustomMoveData> CustomMoves;
  std::vector<SEEarlyWarningData> EarlyWarnings;
  std::vector<SEEffectData> Effects;
  std::vector<SEConnectEffectData> ConnectEffects;
  std::vector<SEScaleData> Scales;
  std::vector<SEMatEffectData> MatEffects;
  std::vector<SESoundData> Sounds;

 protected:
  void CollectComponents(std::vector<IConvertToComponent*>& list) override { list.push_back(this); }
  void OnCreate() override { blob_ = CreatBlobAsset(); }
  void OnFree() override {
    blob_ = nullptr;
    events_ = {};
  }

 private:
  template <class... Kinds>
  using Lists = std::tuple<std::vector<Kinds>...>;
  template <class Kind, class Data>
  void BuildList(const std::vector<Data>& list, BlobSkill& blob);

  Blob<BlobSkill> blob_;
  AllEventKinds<Lists> events_;
};

}  // namespace ECS::Zarn
