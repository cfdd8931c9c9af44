#pragma once
#include <vector>

#include "ecs/Ecs.h"
#include "host/entities/System.h"

namespace host {
class ParticleSystem;
}

namespace ECS {

using ParticleSystemArray = std::shared_ptr<std::vector<Ref<host::ParticleSystem>>>;

// The particle systems of an effect that is a scene object.
struct CEffectParticles {
  static CEffectParticles Create(ParticleSystemArray particles) { return {std::move(particles)}; }

  ParticleSystemArray Particles;
};

// Keeps them in the entity's CColor. Writing one entity's colour starts those of its whole chunk anew.
class SEffectParticles : public System {
 public:
  static void SetColor(const ParticleSystemArray& particleSystems, const host::Color& color);

 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  struct EntityParticleColor {
    ECS::Entity Entity;
    host::Color Color;
  };

  Query mQuery;
  std::vector<EntityParticleColor> changed_;
};

}  // namespace ECS
