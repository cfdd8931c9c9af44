#pragma once
#include "scene/acts/EntityActInstance.h"

namespace Velkin::Entities::Act {

// What the steps that show an effect share: its name, for weak devices too, and how long and how often it is shown.
class EffectStep : public EntityActComponent {
  DESCRIBE(EffectStep, EntityActComponent)

 public:
  static constexpr const char* LowSpecEffectPrefix = "l";

  void SetEffectName(std::string name) {
    effectName = std::move(name);
    lowSpecEffectName.clear();
  }
  void SetMaxTime(float seconds) { maxTime = seconds; }
  void SetWorldOffset(const Vec3& offset) { worldOffset = offset; }
  // "l_NAME" in a run that asks for it, if there is such an asset.
  virtual const std::string& GetEffectName(const Run* instance);

  void Fields(host::FieldList& f) override;
  void Preload(Run& run) override;
  void GatherAssetName(std::set<std::string>& assets) override { assets.insert(GetEffectName(nullptr)); }

 protected:
  virtual const EntityActParameterKey& LowSpecKey() const = 0;
  // Moves `time` on. True when the next one is due; one that doesn't repeat ends after its time instead.
  bool IsDue(Run& run, float& time) const;

  Vec3 worldOffset{0};
  float maxTime = 3;

 private:
  std::string effectName, lowSpecEffectName;
  bool isRepeat = false;
  float repeatInterval = 0;
};

enum class Axis : int32_t { X, Y, Z };

struct ActorEffectStates : ActStepState {
  float Time = 0;
  std::vector<EntityPtr> Effects;
  Scenes::BindingPointPtr BindingPoint;  // of the last free one
};

// Effects at a bind point, which may turn and stretch towards the target. Each play takes the place of the last.
class BoundEffectStep : public EffectStep {
  DESCRIBE(BoundEffectStep, EffectStep)

 public:
  // For effects on actors and on equipment alike.
  static const EntityActParameterKey UseLowSpecEffect;

  void SetBindPoint(std::string name) { bindPoint = std::move(name); }
  void SetResetTrailRenderer(bool reset) { resetTrailRenderer = reset; }

  // For an effect at that place, whose rotation counts from `base`.
  std::pair<Quat, Vec3> CalculateRotationAndScale(const Run& instance, const Vec3& position,
                                                  const Quat& base = host::kNoRotation) const;
  void PlayOnce(Run& instance);
  void ClearEffects(Run& instance, ActorEffectStates& state) const;
  static void PrepareAndLoadEffectEntity(const EntityPtr& effect, ActorEffectStates& state, bool resetTrailRenderer, int layer);

  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override { PlayOnce(run); }
  void UpdateAct(Run& run) override;
  void DestroyAct(Run& run) override;
  void Pause(Run& run) override;
  void Resume(Run& run) override;
  void SetLayer(Run& run, int layer) override;
  void ResetLayer(Run& run) override;
  void ChangePlaySpeed(Run& run) override;

 protected:
  // The actor has loaded. What this throws is logged.
  virtual void Spawn(Run& run, ActorEffectStates& state, const std::string& name) = 0;
  void Attach(Run& run, ActorEffectStates& state, const std::string& name, IEntity& carrier) const;

  std::string bindPoint = "self";
  Vec3 localOffset{0};
  bool isScaleWithDistance = false, resetTrailRenderer = false;
  float distanceTowardsCamera = 0;

 private:
  const EntityActParameterKey& LowSpecKey() const override { return UseLowSpecEffect; }
  template <class Each>
  void ForEachEffect(Run& run, Each each) const;

  Vec3 targetOffset{0}, localRotation{0}, scaleWithDistance{0}, scaleOffset{0};
  bool isTurnToTarget = false, scaleRevertAxis = false;
  float minDistance = 0;
  Axis scaleRotationAxis = Axis::Z;
};

}  // namespace Velkin::Entities::Act
