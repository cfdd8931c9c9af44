/*
 * Holds the scroll settings that all profiles share, and works out the ground bounds of the view
 * for a given distance.
 */
#include "worldmap/view/camera/CameraProfile.h"

namespace Velkin::BigSceneFx {

float CameraProfile::MobileScrollScale = 0.005f;
float CameraProfile::ScrollSpeedControlParam = 1;
float CameraProfile::ScrollRotateSpeedControlParam = 1;

bool CameraProfileTool::GetWorldRange(float CurViewDistance, const CameraProfile* profile, Vec2& min, Vec2& max) {
  if (!(CurViewDistance > 0) || !profile) return false;
  if (!profile->useDynamicWorldBounds) {
    min = profile->WorldMin;
    max = profile->WorldMax;
    return true;
  }
  // Not clamped: with limits of 10 and 110, a distance of 60 gives 0.5, and one in the rebound
  // range carries the bounds on past Down or Up.
  float t = (CurViewDistance - profile->minDist) / (profile->maxDist - profile->minDist);
  min = profile->worldMinDown - (profile->worldMinDown - profile->worldMinUp) * t;
  max = profile->worldMaxDown - (profile->worldMaxDown - profile->worldMaxUp) * t;
  return true;
}

}  // namespace Velkin::BigSceneFx
