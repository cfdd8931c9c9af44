#pragma once
#include "ecs/Ecs.h"
#include "host/entities/System.h"

namespace ECS {

// The clock of the default world's systems. It goes by real time, whatever the engine's time scale is: after the device has
// slept, armies catch up with the server.
class SWorldTime : public System {
 public:
  static constexpr float MinRealDeltaTime = 0.001f, MaxRealDeltaTime = 100, MinDeltaTime = 0.001f, MaxDeltaTime = 0.3f;

  // None while there is no default world.
  static SWorldTime* Inst();

  float TimeScale = 1;  // of both deltas
  // Scales no delta: it is handed to every CPlaySpeed that follows it.
  float BattleTimeScale() const { return battleTimeScale_; }
  void BattleTimeScale(float scale) { isDirty |= std::exchange(battleTimeScale_, scale) != scale; }

  double ElapsedTime() const { return elapsed_; }
  float DeltaTime() const { return delta_; }
  float RealDeltaTime() const { return realDelta_; }

 protected:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  float battleTimeScale_ = 0, delta_ = 0, realDelta_ = 0;
  bool isDirty = false;
  double elapsed_ = 0, mStartTime = 0;
};

}  // namespace ECS
