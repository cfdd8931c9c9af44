/*
 * Defines the slots that tie alliance land and famous cities to the code that draws them and the
 * code that knows their state. Actions ask for drawing or report changes; Funcs fetch owners,
 * activities and server names.
 */
#include "facade/Territory.h"

namespace SlgGame::Facade {

// Text needs its Territory:: prefix here, because names in front of the declared member are not
// looked up inside the struct.
Action<int64_t, const host::Color&, bool, const std::vector<int32_t>&, Territory::Text, Territory::Text, int32_t>
    Territory::CreateAlncTerritoryArea;
Action<int64_t, const host::Color&, const host::Vec3&, int32_t, int32_t> Territory::CreateAlncTerritoryAreaEx;
Action<int64_t, const host::Color&> Territory::AlncTerritoryAreaColorChange;
Func<bool, int64_t, int32_t, int32_t, int32_t> Territory::CheckIsNearOtherBuild, Territory::CheckIsContionByOtherBuild;
Action<int64_t, int64_t, int32_t, int32_t, int32_t, int32_t> Territory::AddAreaPartShow;
Action<int64_t, int64_t> Territory::RemoveAreaPartShow;
Action<bool> Territory::SetAlncAreaFlagVisable;
Action<> Territory::RecvEndFetchCacheInfo;
Func<std::string, float, float> Territory::GetPositionInAlncName;
Func<TerritoryCelledRegionGroup*, float, float> Territory::GetPositionInAlncInfo;
Action<> Territory::AlncInfoChgRefreshCityFlag;
Action<int64_t, int32_t, int32_t> Territory::SetCityColorAndState;
Action<> Territory::TryLoadMapCityMesh;
Action<bool> Territory::SetChacheMeshRegionMapObjVisible, Territory::SetMapCityRegionVisible,
    Territory::SetMapCityRegionShaderGlobal;
// The vector holds raw pointers, so copying it to keep the list doesn't keep the declarations
// themselves alive.
Action<const Territory::Declarations&, host::RectTransform*> Territory::OnViewDeclareAllianceClick;
Action<> Territory::OnRefreshSCOpenCSKingSystemMainUI;
Action<bool> Territory::ActivityChangeRefreshCityEffect;
Func<int32_t> Territory::GetCurActivityId, Territory::GetLastActivityId;
Func<bool> Territory::IsOpenFamousRuleChange;
Func<std::string, int32_t> Territory::GetServerName;
Func<bool> Territory::IsCrossServiceRoyalCityActivityOpen, Territory::IsCrossServerRoyalCityAttack,
    Territory::IsCSRoyalCityActOpenInContest, Territory::IsCrossServerFierceBattleActOpen;

}  // namespace SlgGame::Facade
