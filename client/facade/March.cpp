/*
 * Defines the march slots, by which changes are announced and march lists asked for, and the map
 * display switches, which are plain shared variables.
 */
#include "facade/March.h"

namespace SlgGame::Facade {

Action<MapCommonMarch*> March::OnCommonAddMarch, March::OnCommonMarchChange, March::OnCommonMarchRemove;
Action<MapCommonMarch*> March::OnMarchRetreat;
Action<int64_t> March::OnMyMarchInBattle;
Action<int64_t> March::OnDelMapObj, March::OnPlayDragonAnim;
Action<int64_t, bool> March::PushForceVisableMarchLine;
// Callers must test the pointer before walking the list.
Func<const March::Marches*> March::GetCommonMarchList, March::GetBountyMarchList, March::GetEscortMarchList,
    March::GetAllianceHelpBountyMarchList;
Func<bool, EMarchState> March::GetMarchIsInState;
Action<> March::ClearAllCommonMarch;

// Static storage starts these switches at false; setting one notifies nobody.
bool MapSetting::ShowMarchLine;
bool MapSetting::ShowescEscortMarchLine;
bool MapSetting::ShowCityConfigID, MapSetting::MarchMechaLayout;

Action<> Stronghold::OnRefreshFlyShow, Stronghold::OnRefreshFlyUnLockStatus;
Action<int64_t> Stronghold::OnMarchNearStronghold, Stronghold::OnGetExploreGift;

}  // namespace SlgGame::Facade
