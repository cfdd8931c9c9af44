#pragma once
#include <cstdint>
#include <vector>

#include "host/base/Action.h"

namespace SlgGame::Facade {

struct Alliance {
  static Action<> OnAllianceListInit;
  static Action<int64_t> OnAllianceMemberAdd, OnAllianceMemberRemove, OnAllianceMemberPosChange;  // their castles
  static Action<int64_t, int64_t> OnAllianceLeaderChange;                                         // the old one, the new one

  static Action<int32_t> OnAllianceOccupyTheCity;
  static Action<int64_t, int64_t> OnCityAllianceChange;  // city, alliance
  static Action<> OnRoyalControlAllianceIDChange;
  static Action<const std::vector<int64_t>&> GetAlncCityList;
};

}  // namespace SlgGame::Facade
