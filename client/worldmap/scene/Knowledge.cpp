/*
 * Resets the part of the camera's snapshot that belongs to a single frame and finds out what
 * changed against a second snapshot. For position, rotation and distance the second one holds what
 * was last reported, which can be older than the frame before.
 */
#include "worldmap/scene/Knowledge.h"

#include "host/base/Clock.h"
#include "util/math/MathUtil.h"

namespace Velkin::BigSceneFx {

void Knowledge::BeginFrame() {
  IsLodChanged = IsViewLodChanged = IsRotationChanged = IsViewPosChanged = IsViewDistChanged = false;
  FrameCount = host::Clock::FrameCount();
  DeltaTime = host::Clock::DeltaTime();
  Time = host::Clock::Coarse(host::Clock::Time());
  RealtimeSinceStartup = host::Clock::Coarse(host::Clock::RealTimeNow());
  IsMoving = IsZooming = IsFollowing = IsTouch = IsTouchInerital = false;
  ReleaseSpeed = Vec3(0);
}

void Knowledge::CompareDiff(Knowledge& current, Knowledge& last) {
  // `told` moves only when a change is reported. After two steps of 0.06 the difference is 0.12,
  // so the second step is reported.
  auto moved = [](const auto& now, auto& told) {
    if (Utils::MathUtil::Approximately(now, told, 0.1f)) return false;
    told = now;
    return true;
  };
  current.IsLodChanged = std::exchange(last.CurrentLod, current.CurrentLod) != current.CurrentLod;
  current.IsViewLodChanged = std::exchange(last.CurrentViewLod, current.CurrentViewLod) != current.CurrentViewLod;
  current.IsRotationChanged = moved(current.CameraRotation, last.CameraRotation);
  current.IsViewPosChanged = moved(current.ViewPos, last.ViewPos);
  current.IsViewDistChanged = moved(current.ViewDist, last.ViewDist);
}

}  // namespace Velkin::BigSceneFx
