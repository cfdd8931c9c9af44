#pragma once
#include <cstdint>
#include <string>

#include "host/base/Action.h"

namespace SlgGame::Facade {

// Castles on the map, the player's own above all.
struct Castle {
  static Action<bool> OnMyCastleUnderAttack, OnMyCastleFired, OnMyCastleProtected;
  static Action<> OnMyCastleMoved, OnMyCastleForcedToMove, OnMyCastlePosChange;
  static Action<> MyCastleModelChangeToDefault;
  static Action<bool> OnMyCastleFireStateChange;  // of any castle
  static Func<int64_t, int64_t> GetOwnerAllianceHelpId;
  static bool DisableCastlebuildingName;
};

// The city inside.
struct Build {
  static Action<bool> ShowOrHideGrid, ShowOrHideWater;
  static Action<bool, const std::string&> AddIsZoomCameraLog;  // the camera's mode changed: to what, and who did it
};

}  // namespace SlgGame::Facade
