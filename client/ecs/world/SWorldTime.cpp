/*
 * Measures real time since creation, derives two clamped and scaled deltas from it each frame, and
 * announces a changed battle speed through a singleton component.
 */
#include "ecs/world/SWorldTime.h"

#include "ecs/animation/Requests.h"
#include "host/base/Clock.h"
#include "host/entities/World.h"

namespace ECS {

REGISTER_SYSTEM(SWorldTime, .group = "BeginInitSystemGroup", .first = true, .before = {"WorldSystem"});

static SWorldTime* worldTime = nullptr;

SWorldTime* SWorldTime::Inst() { return worldTime; }

void SWorldTime::OnCreate() {
  // The field starts at 0, so setting 1 marks it dirty and the first update announces it.
  BattleTimeScale(1);
  mStartTime = host::Clock::RealTime();
  worldTime = this;
  // Gives SetSingleton in OnUpdate its one entity to write to.
  Entities().CreateWith(CPlaySpeedChgEvent{});
}

void SWorldTime::OnDestroy() { worldTime = nullptr; }

void SWorldTime::OnUpdate() {
  double now = host::Clock::RealTime() - mStartTime;
  float passed = float(now - std::exchange(elapsed_, now));
  // Clamped first, scaled after: 5 s passed at a TimeScale of 2 give 0.3 * 2 = 0.6 here and 5 * 2
  // = 10 below.
  delta_ = std::max(MinDeltaTime, std::min(MaxDeltaTime, passed)) * TimeScale;
  realDelta_ = std::max(MinRealDeltaTime, std::min(MaxRealDeltaTime, passed)) * TimeScale;
  if (!std::exchange(isDirty, false)) return;
  Entities().SetSingleton(CPlaySpeedChgEvent::Create(battleTimeScale_));
  GetWorld().GetOrCreateSystem("SPlaySpeedChg").Enabled(true);
}

}  // namespace ECS
