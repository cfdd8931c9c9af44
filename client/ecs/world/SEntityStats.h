/*
 * Offers live counts of effects and particle systems through a single instance that is registered
 * in OnCreate and dropped in OnDestroy.
 */
#pragma once
#include "ecs/Ecs.h"
#include "host/entities/System.h"

namespace ECS {

// Counts when it is asked.
class SEntityStats : public System {
 public:
  // Null outside that span, so a caller has to check it.
  static SEntityStats* Inst();

  int GetGameObjectEffectCount() const { return mGameObjectEffectQuery.Count(); }
  int GetEntityEffectCount() const { return mEntityEffectQuery.Count(); }
  int GetEntityParticleSystemCount() const { return mEntityParticleSystemQuery.Count(); }
  int GetGameObjectParticleSystemCount() const;

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  Query mGameObjectEffectQuery, mEntityEffectQuery, mEntityParticleSystemQuery;
};

}  // namespace ECS
