#pragma once
#include <memory>

#include "host/base/Action.h"
#include "host/base/Vectors.h"

namespace host {
class FieldList;
}

namespace Velkin::Projectile {

using host::Vec3;

// The shape of a flight.
class IProjectileEffect {
 public:
  virtual ~IProjectileEffect() = default;
  virtual void Init() {}
  virtual Vec3 Update(const Vec3& startPos, const Vec3& tarPos, float normalizedTime) const = 0;
};

using Shape = std::unique_ptr<IProjectileEffect>;

struct NormalEffect : IProjectileEffect {
  Vec3 Update(const Vec3& startPos, const Vec3& tarPos, float normalizedTime) const override;
  void Fields(host::FieldList&) {}
};

struct ParabolaEffect : IProjectileEffect {
  int32_t MaxHeight = 0;  // it rises by half of this
  Vec3 Update(const Vec3& startPos, const Vec3& tarPos, float normalizedTime) const override;
  void Fields(host::FieldList& f);
};

// Heads up to so many degrees to either side of its target.
struct RangeRandomEffect : IProjectileEffect {
  float RandomRange = 0, RandomAngle = 0;
  void Init() override;
  Vec3 Update(const Vec3& startPos, const Vec3& tarPos, float normalizedTime) const override;
  void Fields(host::FieldList& f);
};

// A flight that takes its time however the target moves, and ends on it whatever its shape.
class FixedTimeTrajectory {
 public:
  void SetPerformance(const Vec3& start, const Vec3& target, Shape projectileEffect, float duration, float delayTime);
  // Once a frame.
  void Update();

  const Vec3& Position() const { return position; }
  const Vec3& Orientation() const { return orientation; }
  bool IsSet() const { return effect != nullptr; }
  bool Finished() const { return finished; }
  // A new one is followed with some lag.
  const Vec3& TargetPosition() const { return tarPos; }
  void TargetPosition(const Vec3& wanted) { wantedTarPos = wanted; }

  Action<> OnImpact;

 private:
  Vec3 tarPos{0}, startPos{0}, position{0}, orientation = host::kForward, wantedTarPos{0}, tarVelocity{0};
  float durationTime = 0, curTime = 0, delayPlayTime = 0;
  bool finished = false;
  Shape effect;
};

}  // namespace Velkin::Projectile
