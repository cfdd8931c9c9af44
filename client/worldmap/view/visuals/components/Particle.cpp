/*
 * Works on the particle systems that the visual's render collects at load, and passes play, pause
 * and speed on to them. The wished speed is kept in _playSpeed, apart from the systems, so a
 * reload can give it to the new ones.
 */
#include "worldmap/view/visuals/components/Particle.h"

#include "host/particles/ParticleSystem.h"
#include "worldmap/view/visuals/components/GameObjectRender.h"

namespace Velkin::BigSceneFx::View {

using host::ParticleSystem;

void Particle::OnLoadRes() {
  if (GameObjectRender* render = RequireRender()) render->CollectActive(_pss);
  if (HasOwnSpeed()) ApplySpeed(_playSpeed);
}

void Particle::OnDestroy(bool isReload) {
  // Has to come before the list is cleared, as ApplySpeed reaches the systems through it.
  if (HasOwnSpeed()) ApplySpeed(1);
  if (!isReload) _playSpeed = 1;
  _pss.clear();
}

void Particle::SetParticleSpeed(float speed) { ApplySpeed(_playSpeed = speed); }

void Particle::ApplySpeed(float speed) const {
  for (ParticleSystem* system : _pss)
    if (system) system->Main().simulationSpeed = speed;
}

void Particle::Play() const {
  for (ParticleSystem* system : _pss)
    if (system) system->Play();
}

void Particle::OnPause() {
  for (ParticleSystem* system : _pss)
    if (system) system->Pause();
}

float Particle::GetDuration() const {
  float longest = 0;
  // Loops are left out, so a visual with nothing else has a duration of 0.
  for (const ParticleSystem* system : _pss)
    if (system && !system->Main().loop) longest = std::max(longest, system->Main().duration);
  return longest;
}

bool Particle::IsLoop() const {
  return std::ranges::any_of(_pss, [](const ParticleSystem* system) { return system && system->Main().loop; });
}

}  // namespace Velkin::BigSceneFx::View
