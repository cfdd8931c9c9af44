#pragma once
#include "scene/acts/steps/EffectStep.h"

namespace Velkin::Entities::Act {

// An effect that stands in the scene, where the actor or the run's target position is. Its particles and clips follow the play speed.
class EntityActSceneEffect : public EffectStep {
  ACT_STEP(EntityActSceneEffect, EffectStep, "场景特效", "播放场景特效")

 public:
  static const EntityActParameterKey UseLowSpecEffect;

  void SetRotationFollow(bool follow) { isRotationFollow = follow; }

  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override;
  void UpdateAct(Run& run) override;
  void DestroyAct(Run& run) override;
  void Pause(Run& run) override;
  void Resume(Run& run) override;
  void SetLayer(Run& run, int layer) override;
  void ResetLayer(Run& run) override;
  void ChangePlaySpeed(Run& run) override;

 private:
  struct Shown;
  struct SceneEffectStates;
  const EntityActParameterKey& LowSpecKey() const override { return UseLowSpecEffect; }
  template <class Each>
  void ForEachEffect(Run& run, Each each) const;

  bool isTargetPosition = false, isRotationFollow = false, isRandomRotation = false;
};

}  // namespace Velkin::Entities::Act
