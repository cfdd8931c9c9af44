/*
 * Throttles logic by real time: a check succeeds once the scaled interval has passed since the
 * last success.
 */
#include "util/SlowUpdateUtil.h"

#include "host/base/Clock.h"

namespace SlgGame {

float SlowUpdateUtil::frameTime_ = DEFAULT_FRAME_TIME, SlowUpdateUtil::frameTimeScale_ = 1;
double SlowUpdateUtil::lastUpdateTime_ = 0;
bool SlowUpdateUtil::isUpdateFrame_ = false;

bool SlowUpdateUtil::CheckNeedUpdateLogic() {
  double now = host::Clock::RealTime();
  isUpdateFrame_ = now - lastUpdateTime_ >= frameTime_ * frameTimeScale_;
  // Counting on from now, a long stall brings one update, not several.
  if (isUpdateFrame_) lastUpdateTime_ = now;
  return isUpdateFrame_;
}

}  // namespace SlgGame
