#pragma once
#include <vector>

#include "worldmap/view/visuals/IGameObjectComponent.h"

namespace host {
class ParticleSystem;
}

namespace Velkin::BigSceneFx::View {

// Plays, pauses and hurries the particle systems of a visual.
class Particle : public IGameObjectComponent {
  DESCRIBE_AS("Velkin.BigSceneFx.View.Particle", Particle, IGameObjectComponent)

 public:
  void SetParticleSpeed(float speed);  // also after a reload
  void Play() const;
  float GetDuration() const;  // of the longest that doesn't loop
  bool IsLoop() const;

  void OnLoadRes() override;
  void OnPause() override;
  void OnResume() override { Play(); }
  void OnDestroy(bool isReload) override;

 private:
  bool HasOwnSpeed() const { return std::abs(_playSpeed - 1) > 0.0001f; }
  void ApplySpeed(float speed) const;

  std::vector<Ref<host::ParticleSystem>> _pss;
  float _playSpeed = 1;
};

}  // namespace Velkin::BigSceneFx::View
