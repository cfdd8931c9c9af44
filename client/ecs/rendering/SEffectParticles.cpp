/*
 * Carries an entity's colour over to the particle systems of its effect. OnUpdate first notes the
 * entities and colours of each changed chunk and calls SetColor after the walk, so no game object
 * is switched off and on while chunks are being read.
 */
#include "ecs/rendering/SEffectParticles.h"

#include "ecs/rendering/RenderComponents.h"
#include "host/objects/GameObject.h"
#include "host/particles/ParticleSystem.h"

namespace ECS {

REGISTER_SYSTEM(SEffectParticles, .group = "SimulateSystemGroup");

void SEffectParticles::SetColor(const ParticleSystemArray& particleSystems, const host::Color& color) {
  if (!particleSystems) return;
  for (host::ParticleSystem* particles : *particleSystems) {
    if (!particles) continue;
    particles->Main().startColor = color;
    // Drops the particles of the old colour.
    const bool playing = particles->IsPlaying();
    particles->gameObject()->SetActive(false);
    particles->gameObject()->SetActive(true);
    // The playing state was read before the toggle, so a system that stood still isn't started
    // here.
    if (playing) particles->Play(false);
  }
}

void SEffectParticles::OnCreate() { mQuery = WakeFor(QueryDesc().All<CEffectParticles, CColor>()); }

void SEffectParticles::OnUpdate() {
  changed_.clear();
  mQuery.ForEachChunk([&](Chunk& chunk, int) {
    if (!chunk.DidChange<CColor>(LastSystemVersion())) return;
    for (int i = 0; i < chunk.Count(); ++i) changed_.push_back({chunk.Entities()[i], chunk.Read<CColor>()[i].Value});
  });
  // The copied shared pointer keeps the list alive while SetColor runs, whatever happens to the
  // component.
  for (const auto& [entity, color] : changed_)
    if (const auto* effect = Entities().Find<CEffectParticles>(entity)) SetColor(ParticleSystemArray(effect->Particles), color);
}

}  // namespace ECS
