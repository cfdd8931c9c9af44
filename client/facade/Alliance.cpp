/*
 * Gives the alliance events their storage, one of each for the whole process, so that those who
 * raise them and those who listen needn't know each other.
 */
#include "facade/Alliance.h"

namespace SlgGame::Facade {

Action<> Alliance::OnAllianceListInit;
Action<int64_t> Alliance::OnAllianceMemberAdd, Alliance::OnAllianceMemberRemove, Alliance::OnAllianceMemberPosChange;
Action<int64_t, int64_t> Alliance::OnAllianceLeaderChange;
Action<int32_t> Alliance::OnAllianceOccupyTheCity;
Action<int64_t, int64_t> Alliance::OnCityAllianceChange;
Action<> Alliance::OnRoyalControlAllianceIDChange;
// The list goes in as const: a listener can read the cities but can't fill them in.
Action<const std::vector<int64_t>&> Alliance::GetAlncCityList;

}  // namespace SlgGame::Facade
