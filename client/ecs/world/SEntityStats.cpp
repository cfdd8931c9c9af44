/*
 * Tallies effects and particle systems through queries built once at creation and evaluated
 * whenever a counter is called. An effect with a host::Transform counts as a game object and one
 * without as an entity, so the two effect counts never overlap.
 */
#include "ecs/world/SEntityStats.h"

#include "ecs/assets/AssetRequest.h"
#include "ecs/particles/ParticleComponents.h"
#include "host/objects/GameObject.h"
#include "host/particles/ParticleSystem.h"

namespace ECS {

REGISTER_SYSTEM(SEntityStats, .group = "BeginInitSystemGroup");

static SEntityStats* stats = nullptr;

SEntityStats* SEntityStats::Inst() { return stats; }

void SEntityStats::OnCreate() {
  stats = this;
  mGameObjectEffectQuery = GetEntityQuery(QueryDesc().All<CEffect, host::Transform>());
  mEntityEffectQuery = GetEntityQuery(QueryDesc().All<CEffect>().None<host::Transform>());
  mEntityParticleSystemQuery = GetEntityQuery(QueryDesc().All<CParticleSystem>());
}

void SEntityStats::OnDestroy() { stats = nullptr; }

int SEntityStats::GetGameObjectParticleSystemCount() const {
  size_t count = 0;
  mGameObjectEffectQuery.ForEach([&](const Ref<host::Transform>& object) {
    // An entity can match the query while its transform reference is empty; it then adds nothing.
    if (object) count += object->gameObject()->GetComponentsInChildren<host::ParticleSystem>().size();
  });
  return int(count);
}

}  // namespace ECS
