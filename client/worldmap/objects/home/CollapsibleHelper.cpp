/*
 * Holds the rules and timings by which a home opens and closes: which state may follow which, and
 * how long a move or zoom lasts. The limits and speeds are shared statics, read anew at each call.
 */
#include "worldmap/objects/home/CollapsibleHelper.h"

#include "game/Profiles.h"
#include "host/base/Vectors.h"
#include "worldmap/view/camera/MapLodProfiles.h"

namespace SlgGame::Collapsiable {

using host::Limit;

float CollapsibleHelper::MinmumMoveDuration = 0.2f, CollapsibleHelper::MaxmumMoveDuration = 1.2f;
float CollapsibleHelper::MinmumZoomDuration = 0.2f, CollapsibleHelper::MaxmumZoomDuration = 1;
float CollapsibleHelper::NormalMoveSpeed = 200, CollapsibleHelper::NormalZoomingSpeed = 250;
// The largest float amounts to waiting for models without a limit.
float CollapsibleHelper::WaitChildDataMaxTime = 20,
      CollapsibleHelper::WaitChildModelLoadMaxTime = std::numeric_limits<float>::max();
float CollapsibleHelper::DefaultHomeGroundOffset = 0.1f;
eCollapsibleState CollapsibleHelper::StateAfterAllocFSM = eCollapsibleState::Collapsed;
std::vector<NodeConfig> CollapsibleHelper::DefulatNodeConfigs;

// The first entry with the tag wins. The pointer goes into the vector, so it is good only until
// that changes.
const NodeConfig* CollapsibleHelper::GetNodeConfig(uint32_t tag) {
  auto found = std::ranges::find(DefulatNodeConfigs, tag, &NodeConfig::tag);
  return found == DefulatNodeConfigs.end() ? nullptr : &*found;
}

bool CollapsibleHelper::IsCanTrans(eCollapsibleState from, eCollapsibleState to) {
  using enum eCollapsibleState;
  // Expanding lies on the way in both directions: from Expanded it leads back to Collapsed. A
  // state can't follow itself.
  switch (to) {
    case Init: return from == None;
    case Collapsed: return from == Init || from == Expanding;
    case BeforeExpanding: return from == Collapsed;
    case Expanding: return from == BeforeExpanding || from == Expanded;
    case Expanded: return from == Expanding;
    default: return false;
  }
}

float CollapsibleHelper::CalcMovingTime(const host::Vec3& current, const host::Vec3& target, float speed) {
  float way = std::hypot(target.x - current.x, target.z - current.z);
  // Height doesn't count. At speed 200, a way of 50 takes 0.25 seconds, while 400 would take 2 and
  // is cut to 1.2.
  return Limit(way > 0 ? way / (speed > 0 ? speed : NormalMoveSpeed) : 0, MinmumMoveDuration, MaxmumMoveDuration);
}

float CollapsibleHelper::CalcZoomingTime(float current, float target, float speed) {
  float way = std::abs(target - current);
  // A way of 500 takes 5 seconds at a given speed of 100, but at the normal 250 its 2 seconds are
  // cut to 1.
  return speed > 0 ? way / speed : Limit(way / NormalZoomingSpeed, MinmumZoomDuration, MaxmumZoomDuration);
}

float CollapsibleHelper::GetMinmumDist(bool canExpand) {
  return canExpand ? ZoomProfiles::Default->MinmumDistAfterEnterHome
                   : Velkin::BigSceneFx::MapLodProfiles::Default->Lod2_MinmumViewDist;
}

}  // namespace SlgGame::Collapsiable
