/*
 * Averages the world clock's deltas over a sample interval and switches the low state once that
 * average has stayed on one side of LowFPS for longer than LowFPSCheckTime.
 */
#include "ecs/world/SFrameRateDetection.h"

#include "ecs/world/EntitySettings.h"
#include "ecs/world/Math.h"
#include "ecs/world/SWorldTime.h"
#include "host/base/Numbers.h"

namespace ECS {

REGISTER_SYSTEM(SFrameRateDetection, .after = {"BeginInitSystemGroup"});

static SFrameRateDetection* detection = nullptr;

SFrameRateDetection* SFrameRateDetection::Inst() { return detection; }
void SFrameRateDetection::OnCreate() { detection = this; }
void SFrameRateDetection::OnDestroy() { detection = nullptr; }

void SFrameRateDetection::OnUpdate() {
  const FrameRateDetectionData& settings = EntitySettings::FrameRateDetection;
  float delta = SWorldTime::Inst()->DeltaTime();
  mElapsedTime += delta;
  mFrameCount = host::WrapAdd(mFrameCount, 1);
  if (mElapsedTime > settings.SampleInterval) {
    avgDeltaTime_ = mElapsedTime / float(mFrameCount);
    mElapsedTime = 0;
    mFrameCount = 0;
    avgFps_ = avgDeltaTime_ > Math::Epsilon ? 1 / avgDeltaTime_ : 0;
  }

  changed_ = false;
  // Until the first sample ends the average is 0, which is below any positive limit, so the low
  // side starts counting at once.
  bool low = avgFps_ < settings.LowFPS;
  float& held = low ? mInLowFPSElapsedTime : mOutLowFPSElapsedTime;
  (low ? mOutLowFPSElapsedTime : mInLowFPSElapsedTime) = 0;
  // With a check time of 3 s and frames of 0.125 s, frame 24 reaches exactly 3 and still returns;
  // frame 25 gets through.
  if ((held += delta) <= settings.LowFPSCheckTime) return;
  changed_ = std::exchange(low_, low) != low;
  held = 0;
}

}  // namespace ECS
