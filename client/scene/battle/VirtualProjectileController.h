#pragma once
#include "scene/acts/EntityActInstance.h"
#include "scene/battle/FixedTimeTrajectory.h"

namespace Velkin::Projectile {

using Scenes::IEntity;

// Flies its entity to a target, once it has one. There it removes it, and may leave an effect with a sound for five seconds.
class VirtualProjectileController : public Entities::VlkEntityComponent {
  DESCRIBE(VirtualProjectileController, VlkEntityComponent)

 public:
  void SetTrajectory(const Vec3& startPos, const Vec3& tarPos, Shape projectileEffect, float durationTime, std::string impactPrefab,
                     std::string impactCue, float delayTime);
  void SetTargetPos(const Vec3& tarPos) { trajectory.TargetPosition(tarPos); }
  // Its particles start anew too.
  static void ClearTrailRender(IEntity* entity);

  bool Triggered = false;  // it has arrived
  bool IsPause = false;

  void Start() override;
  void Update() override;
  void Pause() override { IsPause = true; }
  void Resume() override { IsPause = false; }

 private:
  void Impact();

  FixedTimeTrajectory trajectory;
  std::string impactPrefab_, impactCue_;
};

struct CalvaneVirtualProjectileExtensions {
  static void SetVirtualProjectileTrajectory(IEntity* entity, const Vec3& startPos, const Vec3& tarPos, Shape projectileEffect,
                                             float durationTime, const std::string& impactPrefab, const std::string& impactCue,
                                             float delayTime) {
    if (auto* own = Of(entity))
      own->SetTrajectory(startPos, tarPos, std::move(projectileEffect), durationTime, impactPrefab, impactCue, delayTime);
  }
  static void SetVirtualProjectileTargetPosition(IEntity* entity, const Vec3& tarPos) {
    if (auto* own = Of(entity)) own->SetTargetPos(tarPos);
  }
  // False again once it is destroyed.
  static bool GetVirtualProjectileTriggered(const IEntity* entity) { return Of(entity) && Of(entity)->Triggered; }

 private:
  static VirtualProjectileController* Of(const IEntity* entity) {
    return Entities::ComponentOf<VirtualProjectileController>(entity);
  }
};

}  // namespace Velkin::Projectile

namespace Velkin::Entities::Act {

// Shoots at the first target, once or again and again, and steers its shots while it lasts. They fly on without it.
class EntityActVirtualProjectile : public EntityActComponent {
  ACT_STEP(EntityActVirtualProjectile, EntityActComponent, "虚拟弹道", "创建纯表现弹道")

 public:
  enum class EEffect : int32_t { Normal, Parabola, RangeRandom };

  struct ActState : ActStepState {
    std::vector<EntityPtr> Projectiles;
    float Time = 0, LastActivateTime = 0;
  };

  static const Archetype* ProjectileArchetype();
  void ActivateOnce(Run& instance, ActState& state);

  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override;
  void UpdateAct(Run& run) override;
  void DestroyAct(Run& run) override;
  void Pause(Run& run) override;
  void Resume(Run& run) override;

 private:
  Vec3 Aim(const Run& run) const;
  Projectile::Shape NewShape() const;

  std::string startBindingPoint = "self", tarBindingPoint, effectPrefab, impactEffect, activateCue, impactCue;
  float interval = 0, speed = 0, time = 0, maxTime = 3, delayTime = 0;
  bool isBySpeed = false, faceToTarget = false;
  Vec3 startOffset{0}, endOffset{0};
  EEffect effectType = EEffect::Normal;
  Projectile::NormalEffect normalEffect;
  Projectile::ParabolaEffect parabolaEffect;
  Projectile::RangeRandomEffect rangeRandomEffect;
};

}  // namespace Velkin::Entities::Act
