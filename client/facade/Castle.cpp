/*
 * Holds the slots for news of castles and for the inner city's grid, water and camera log.
 */
#include "facade/Castle.h"

namespace SlgGame::Facade {

Action<bool> Castle::OnMyCastleUnderAttack, Castle::OnMyCastleFired, Castle::OnMyCastleProtected;
Action<> Castle::OnMyCastleMoved, Castle::OnMyCastleForcedToMove, Castle::OnMyCastlePosChange;
Action<> Castle::MyCastleModelChangeToDefault;
// Carries the state but not whose castle it is, so a listener can't tell them apart by the
// argument.
Action<bool> Castle::OnMyCastleFireStateChange;
Func<int64_t, int64_t> Castle::GetOwnerAllianceHelpId;
// Static storage starts at zero, so this is false until somebody sets it.
bool Castle::DisableCastlebuildingName;

Action<bool> Build::ShowOrHideGrid, Build::ShowOrHideWater;
Action<bool, const std::string&> Build::AddIsZoomCameraLog;

}  // namespace SlgGame::Facade
