#pragma once
#include "scene/acts/steps/EffectStep.h"
#include "scene/battle/EquipAttachComponent.h"

namespace Velkin::Entities::Act {

// Stands for the target where a run has only a place.
class TargetPositionBindingPoint : public Scenes::IBindingPoint {
 public:
  explicit TargetPositionBindingPoint(const EntityActInstance& run) : run_(run) {}
  Vec3 Position() const override { return run_.TargetPosition; }
  Quat Rotation() const override { return host::kNoRotation; }
  void OnAttachEntity(IEntity*) override {}
  void OnDetachEntity(IEntity*) override {}

 private:
  const EntityActInstance& run_;
};

// An effect on the actor or on each target: hung on the bind point, or only put where that is.
class EntityActActorEffect : public BoundEffectStep {
  ACT_STEP(EntityActActorEffect, BoundEffectStep, "角色特效", "播放角色特效")

 public:
  void SetAttachToActor(bool attach) { attachToActor = attach; }
  void SetIsTargetActor(bool onTargets) { isTargetActor = onTargets; }

  void Fields(host::FieldList& f) override;
  void LateUpdateAct(Run& run) override;

 private:
  void Spawn(Run& run, ActorEffectStates& state, const std::string& name) override;
  // False where there is no point.
  bool Put(Run& run, ActorEffectStates& state, const std::string& name, Scenes::BindingPointPtr point) const;
  Vec3 PlaceAt(const Scenes::IBindingPoint& point) const { return point.Position() + worldOffset + point.Rotation() * localOffset; }
  Vec3 TowardsCamera(const Scenes::IBindingPoint& point) const;

  bool attachToActor = false, isTargetActor = false, singleTarget = false, keepPosition = false;
};

// An effect that hangs on a piece of the actor's equipment.
class EntityActEquipEffect : public BoundEffectStep {
  ACT_STEP(EntityActEquipEffect, BoundEffectStep, "装备特效", "播放装备特效")

 public:
  void SetSolt(EquipAttachComponent::EquipSolt slot) { solt = slot; }
  void Fields(host::FieldList& f) override;

 private:
  void Spawn(Run& run, ActorEffectStates& state, const std::string& name) override;

  EquipAttachComponent::EquipSolt solt = EquipAttachComponent::EquipSolt::None;
  Quat rotOffset{0, 0, 0, 0};  // the editor's
};

}  // namespace Velkin::Entities::Act
