#pragma once
// Emits and moves particles; the ParticleSystemRenderer of the same object draws them. They move once a frame, after
// LateUpdate, and scale with their object. The same seed gives the same particles, however time is cut into steps. In a file:
//
//   "ParticleSystem": {
//     "main": { "loop": true, "startLifetime": [2, 3], "startSpeed": 1, "startSize": 0.5, "startColor": "#ffffff80", "worldSpace": true },
//     "emission": { "rateOverTime": 8, "bursts": [ { "time": 0, "count": 20 } ] },
//     "shape": { "kind": "Cone", "angle": 10, "radius": 0.1 },
//     "colorOverLife": [ { "time": 0, "color": "#ffffffff" }, { "time": 1, "color": "#ffffff00" } ],
//     "sizeOverLife": [ [0, 0.5], [1, 2] ] }
#include <array>
#include <span>

#include "host/objects/Component.h"
#include "host/particles/ParticleModules.h"

namespace host {

class ParticleSystem : public Component {
  DESCRIBE(ParticleSystem, Component)

 public:
  struct Particle {
    Vec3 position{0};  // in the object's space, or the world's
    float remainingLifetime = 0;
    Vec3 velocity{0};
    float startLifetime = 0;
    float startSize = 1;
    Color32 startColor;
  };
  enum class StopBehavior { StopEmitting, StopEmittingAndClear };

  // Changes count from the next step on.
  ParticleMain& Main() { return main_; }
  const ParticleMain& Main() const { return main_; }
  ParticleEmission& Emission() { return emission_; }
  const ParticleEmission& Emission() const { return emission_; }
  ParticleShape& Shape() { return shape_; }
  // Factors on a particle's own colour and size, over its life from 0 to 1. Without keys: 1.
  void ColorOverLife(std::vector<ColorKey> keys) {
    colorOverLife_ = std::move(keys);
    looksStale_ = true;
  }
  void SizeOverLife(AnimationCurve curve) {
    sizeOverLife_ = std::move(curve);
    looksStale_ = true;
  }
  // These emit nothing by themselves, but their bursts wherever a particle of this one dies.
  std::vector<Ref<ParticleSystem>>& SubEmitters() { return subEmitters_; }

  // Otherwise each start takes another seed. Setting one switches this off.
  bool UseAutoRandomSeed() const { return autoSeed_; }
  void UseAutoRandomSeed(bool automatic) { autoSeed_ = automatic; }
  uint32_t RandomSeed() const { return seed_; }
  void RandomSeed(uint32_t seed) {
    seed_ = seed;
    autoSeed_ = false;
  }

  // Goes on where it is paused or plays; starts anew where it has stopped emitting, or would in this frame. Switching the
  // object off stops and clears it; switching it on plays it, unless `playOnAwake` is off.
  void Play(bool withChildren = true);
  void Pause(bool withChildren = true);
  void Stop(bool withChildren = true, StopBehavior behavior = StopBehavior::StopEmitting);
  void Clear(bool withChildren = true);
  // Moves on by so much, from its start or from where it is, and pauses.
  void Simulate(float seconds, bool withChildren = true, bool restart = true);

  bool IsPlaying() const { return playing_ && !paused_; }  // until its last particle has gone
  bool IsPaused() const { return paused_; }
  bool IsEmitting() const { return IsPlaying() && emitting_; }
  // Seconds into its duration.
  float Time() const;
  void Time(float seconds);

  int ParticleCount() const { return int(particles_.size()); }
  // The oldest first. As many as fit; gives their number.
  int GetParticles(std::span<Particle> into) const;
  // In place of all. Those with no life left are gone.
  void SetParticles(std::span<const Particle> particles);

  void Fields(FieldList& f) override;

 protected:
  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class ParticleSystemRenderer;
  struct Look {
    Vec4 color;
    float size;
  };
  static constexpr int kLookSteps = 32;
  using Looks = std::array<Look, kLookSteps + 2>;

  static void StepAll();
  static const bool inFrame_;
  template <class Each>
  void ForEach(bool withChildren, Each each);
  // Its sub-emitters and theirs, each before the one that calls for its particles, then itself.
  template <class Each>
  void ForFamily(Each each);
  void Restart();
  void Step(float seconds);
  void Age(float seconds);
  void EmitBetween(double from, double to);
  void Emit(uint32_t stream, uint64_t number, float age, const Vec3& origin);
  // `dead` stands where it was `lived` seconds before its end, and has less than no life left.
  void Die(const Particle& dead, float lived);
  void EmitFor(const ParticleSystem& parent, const Particle& dead, float lived);
  void Measure();
  const Looks& LooksOverLife();

  ParticleMain main_;
  ParticleEmission emission_;
  ParticleShape shape_;
  std::vector<ColorKey> colorOverLife_;
  AnimationCurve sizeOverLife_;
  std::vector<Ref<ParticleSystem>> subEmitters_;
  uint32_t seed_ = 0;
  bool autoSeed_ = true;

  std::vector<Particle> particles_;
  Vec3 low_{0}, high_{0};  // around their middles
  float largest_ = 0;      // start size
  Looks looks_;
  float largestLook_ = 1;
  double time_ = 0;  // since its delay ended
  double due_ = 0;   // particles that the rate has asked for since the start
  uint64_t calledFor_ = 0;
  Vec3 lastPlace_{0};
  Ref<ParticleSystem> parent_;  // whose sub-emitter it is
  int listed_ = -1;
  bool playing_ = false, emitting_ = false, paused_ = false, looksStale_ = true, placed_ = false;
  bool dying_ = false;  // in Die, which sub-emitters in a circle must not lead back to
};

}  // namespace host
