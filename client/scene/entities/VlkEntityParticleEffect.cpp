/*
 * Scales and pauses the particle systems under an entity's object. The speeds read at load are the
 * base of each factor, so 2 followed by 3 gives 3 times the own speed, not 6. A factor set before
 * the load finds no systems, stays in playSpeed and is applied once they are collected.
 */
#include "scene/entities/VlkEntityParticleEffect.h"

#include "scene/entities/VlkEntityGameObject.h"

namespace Velkin::Entities {

void ParticleSpeeds::Collect(host::GameObject* object) {
  // Comes before the reading, or systems collected twice would pass off their scaled speeds as
  // their own.
  Restore();
  if (!object) return;
  // An effect that loads hidden has no active ones yet.
  for (auto* system : object->GetComponentsInChildren<host::ParticleSystem>(!object->ActiveInHierarchy()))
    systems_.emplace_back(system, system->Main().simulationSpeed);
}

void ParticleSpeeds::Scale(float factor) const {
  for (auto& [system, own] : systems_)
    if (system) system->Main().simulationSpeed = own * factor;
}

void ParticleSpeeds::Pause(bool pause) const {
  for (auto& [system, own] : systems_)
    if (system && pause) system->Pause(false);
    else if (system && system->IsPaused()) system->Play(false);  // one that has ended would begin anew
}

void ParticleSpeeds::Restore() {
  Scale(1);
  systems_.clear();
}

void VlkEntityParticleEffect::OnPostLoad() {
  pss.Collect(VlkEntityGameObject::Of(Entity()));
  if (std::fabs(playSpeed - 1) > 0.0001f) SetParticleSpeed(playSpeed);
}

}  // namespace Velkin::Entities
