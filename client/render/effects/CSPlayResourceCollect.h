#pragma once
// The particles of an emitter on a canvas fly from where something of the scene shows to a widget, or without one off the top
// right corner. The first to arrive calls `collisionCallBack`, the last `finishCallBack`; without that the object destroys
// itself. Speeds are parts of the way a frame; 0 takes the profile's.
#include <optional>

#include "host/base/Action.h"
#include "host/objects/GameObject.h"
#include "host/particles/ParticleSystem.h"

namespace SlgGame {
class ResourceCollectFlight;
}

class ResourceCollectEffect : public host::Component {
  DESCRIBE(ResourceCollectEffect, host::Component)

 protected:
  using Particle = host::ParticleSystem::Particle;
  using Profile = SlgGame::ResourceCollectFlight;

  unsigned Passes() const override { return host::kUpdate | host::kLateUpdate; }
  void Update() override;

  // False, with an error, where there is no emitter or no profile.
  bool SetUp(Profile* profile, host::GameObject* target, host::GameObject* followTarget, Func<void> collisionCallBack,
             Func<void> finishCallBack, int particleCount, float minSpeed, float maxSpeed);
  void Emit();
  void Follow();
  virtual bool Flies(const Particle& particle, size_t index) const = 0;
  virtual bool EndsWhenEmpty() const = 0;

  Ref<host::ParticleSystem> _particle;
  Ref<Profile> profile_;
  float time = 0;

 private:
  host::Vec3 Goal() const;
  bool Move(Particle& particle, float& speed, const host::Vec3& goal) const;  // true: arrived

  Ref<host::Transform> _target;
  Ref<host::GameObject> _followTarget;
  Func<void> _collisionCallBack, _finishCallBack;
  std::vector<Particle> _arrPar;
  std::vector<float> _randomSpeed;
  bool _isPlay = false;
};

// All at once.
class CSPlayResourceCollect : public ResourceCollectEffect {
  DESCRIBE(CSPlayResourceCollect, ResourceCollectEffect)

 public:
  void PlayAnimation(host::GameObject* target, host::GameObject* followTarget, Func<void> collisionCallBack,
                     Func<void> finishCallBack, int particleCount, float minSpeed, float maxSpeed);

 private:
  bool Flies(const Particle&, size_t index) const override { return time >= _randomStartTime[index]; }
  bool EndsWhenEmpty() const override { return !_particle->IsPlaying(); }

  std::vector<float> _randomStartTime;
};

// In a stream, whose source stays over what it follows. Its emitter must begin with a burst: it ends in a frame without particles.
class CSPlayResourceCollectContinuous : public ResourceCollectEffect {
  DESCRIBE(CSPlayResourceCollectContinuous, ResourceCollectEffect)

 public:
  void PlayAnimation(host::GameObject* target, host::GameObject* followTarget, Func<void> collisionCallBack,
                     Func<void> finishCallBack, int particleCount, float duration, float minSpeed, float maxSpeed);
  // Draws anew how long it emits.
  void SetDuration();

 private:
  void LateUpdate() override { Follow(); }
  bool Flies(const Particle& particle, size_t index) const override;
  bool EndsWhenEmpty() const override { return true; }

  float _duration = 0;
};
