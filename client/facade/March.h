#pragma once
#include <cstdint>
#include <vector>

#include "host/base/Action.h"

namespace SlgGame {
class MapCommonMarch;
enum class EMarchState : int32_t;
}  // namespace SlgGame

namespace SlgGame::Facade {

// The player's marches on the map.
struct March {
  using Marches = std::vector<MapCommonMarch*>;

  static Action<MapCommonMarch*> OnCommonAddMarch, OnCommonMarchChange, OnCommonMarchRemove;
  static Action<MapCommonMarch*> OnMarchRetreat;  // none where it isn't known
  static Action<int64_t> OnMyMarchInBattle;
  static Action<int64_t> OnDelMapObj, OnPlayDragonAnim;
  static Action<int64_t, bool> PushForceVisableMarchLine;

  // Lists may be none.
  static Func<const Marches*> GetCommonMarchList, GetBountyMarchList, GetEscortMarchList, GetAllianceHelpBountyMarchList;
  static Func<bool, EMarchState> GetMarchIsInState;
  static Action<> ClearAllCommonMarch;
};

// What the player wants to see on the map.
struct MapSetting {
  static bool ShowMarchLine;  // of others
  static bool ShowescEscortMarchLine;
  static bool ShowCityConfigID, MarchMechaLayout;
};

// Strongholds that marches explore.
struct Stronghold {
  static Action<> OnRefreshFlyShow, OnRefreshFlyUnLockStatus;
  static Action<int64_t> OnMarchNearStronghold, OnGetExploreGift;
};

}  // namespace SlgGame::Facade
