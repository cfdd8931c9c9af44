#pragma once
#include "host/particles/ParticleSystem.h"
#include "scene/entities/IEntity.h"

namespace Velkin::Entities {

// The particle systems of an object, each with the speed that it came with.
class ParticleSpeeds {
 public:
  void Collect(host::GameObject* object);
  bool Empty() const { return systems_.empty(); }
  void Scale(float factor) const;
  void Pause(bool pause) const;
  // Gives them their own speeds back, and forgets them.
  void Restore();

 private:
  std::vector<std::pair<Ref<host::ParticleSystem>, float>> systems_;
};

// Lets the particles of an effect pause, and follow a play speed.
class VlkEntityParticleEffect : public VlkEntityComponent {
  DESCRIBE(VlkEntityParticleEffect, VlkEntityComponent)

 public:
  // A factor on their own speeds; also before the load.
  void SetParticleSpeed(float speed) { pss.Scale(playSpeed = speed); }

  void OnPostLoad() override;
  void OnDestroy() override { pss.Restore(); }
  void Pause() override { pss.Pause(true); }
  void Resume() override { pss.Pause(false); }

 private:
  ParticleSpeeds pss;
  float playSpeed = 1;
};

struct VlkEntityParticleEffectExtensions {
  static void SetParticleSpeed(IEntity* entity, float speed) {
    if (auto* own = ComponentOf<VlkEntityParticleEffect>(entity)) own->SetParticleSpeed(speed);
  }
};

}  // namespace Velkin::Entities
