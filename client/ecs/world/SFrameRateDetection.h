#pragma once
#include "ecs/Ecs.h"
#include "host/entities/System.h"

namespace ECS {

// Tells when the frame rate has been low, or well again, for longer than EntitySettings::FrameRateDetection allows.
class SFrameRateDetection : public System {
 public:
  static SFrameRateDetection* Inst();

  bool InLowFPS() const { return low_; }
  bool InLowFPSChanged() const { return changed_; }  // in its last update
  // Of the last whole sample interval.
  float AvgDeltaTime() const { return avgDeltaTime_; }
  float AvgFPS() const { return avgFps_; }

 protected:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  bool low_ = false, changed_ = false;
  float mElapsedTime = 0, avgDeltaTime_ = 0, avgFps_ = 0, mInLowFPSElapsedTime = 0, mOutLowFPSElapsedTime = 0;
  int32_t mFrameCount = 0;
};

}  // namespace ECS
