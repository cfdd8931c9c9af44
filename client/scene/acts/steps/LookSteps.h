#pragma once
// The steps that change how the actor and its targets look while a skill plays.
#include "scene/acts/EntityActInstance.h"

namespace Velkin::Entities::Act {

// Darkens the scene, but for the actor, its targets and the effects of the steps after this one.
class EntityActCardBattleSceneSkillGray : public EntityActComponent {
  ACT_STEP(EntityActCardBattleSceneSkillGray, EntityActComponent, "卡牌战斗大招场景置灰(需置顶)", "CardSceneSkillGray")

 public:
  static constexpr int kLayer = 17;  // the pipeline draws it after the dark
  static int count;                  // that are at work

  void OnTrigger(Run& run) override;
  void DestroyAct(Run& run) override;

 private:
  struct State : ActStepState {
    bool played = false;
  };
  static void Dim(IEntity& lit);
};

}  // namespace Velkin::Entities::Act

namespace SlgGame::Entities::Act {

using Velkin::Entities::Act::EntityActComponent;

// Takes one number of one mesh's material along a curve, and back at the end.
class EntityActCardBattleMaterialEffect : public EntityActComponent {
  ACT_STEP(EntityActCardBattleMaterialEffect, EntityActComponent, "角色材质效果", "角色材质效果")

 public:
  void SetProperty(std::string name) { Property = std::move(name); }
  void SetTransformPath(std::string path) { TransformPath = std::move(path); }
  void SetCurveData(std::vector<float> keys) { CurveData = std::move(keys); }
  void SetDurationTime(float seconds) { DurationTime = seconds; }

  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override;
  void UpdateAct(Run& run) override;
  void DestroyAct(Run& run) override;

 private:
  struct MaterialEffectStates;

  std::string Property, TransformPath;
  std::vector<float> CurveData;  // time, value and the two tangents of each key
  float DurationTime = 0;
};

class EntityActCardBattleTargetAnimation : public EntityActComponent {
  ACT_STEP(EntityActCardBattleTargetAnimation, EntityActComponent, "目标角色动画", "目标角色动画")

 public:
  void SetHitName(std::string name) { hitName = std::move(name); }
  void SetCrossfadeTime(float seconds) { crossfadeTime = seconds; }
  // Events have a step of their own.
  void SetHitEvent(const std::string& /*hitEvent*/) {}

  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override;
  void ChangePlaySpeed(Run& run) override;

 private:
  std::string hitName;
  float crossfadeTime = 0.1f;
};

class EntityActCardHideEntity : public EntityActComponent {
  ACT_STEP(EntityActCardHideEntity, EntityActComponent, "隐藏目标对象", "隐藏目标对象")

 public:
  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override { Show(run, false); }
  void DestroyAct(Run& run) override { Show(run, true); }

 private:
  void Show(Run& run, bool visible) const;

  bool hideTarget = true;
};

}  // namespace SlgGame::Entities::Act
