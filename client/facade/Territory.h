/*
 * Declares the meeting points for alliance land: callers ask for areas to be drawn, recoloured or
 * hidden, and put questions about places, activities and servers, without knowing who carries them
 * out. The types of the game and the host appear only by pointer or in a vector of pointers, which
 * keeps this header light.
 */
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "host/base/Math.h"

namespace SlgGame {
class TerritoryCelledRegionGroup;
namespace Message {
// Facade has a struct named Message too, so inside it this class must be named in full from
// SlgGame on.
class DFamousCityDeclare;
}
}  // namespace SlgGame
namespace host {
class RectTransform;
}

namespace SlgGame::Facade {

// The land of alliances, and the famous cities in it.
struct Territory {
  using Text = const std::string&;
  using Declarations = std::vector<const SlgGame::Message::DFamousCityDeclare*>;

  // The vector and both texts come by reference; a handler that works on them later must copy
  // them.
  static Action<int64_t, const host::Color&, bool, const std::vector<int32_t>&, Text, Text, int32_t> CreateAlncTerritoryArea;
  static Action<int64_t, const host::Color&, const host::Vec3&, int32_t, int32_t> CreateAlncTerritoryAreaEx;
  static Action<int64_t, const host::Color&> AlncTerritoryAreaColorChange;
  static Func<bool, int64_t, int32_t, int32_t, int32_t> CheckIsNearOtherBuild, CheckIsContionByOtherBuild;
  // Values of the same type can be swapped without a compile error, so caller and handler must
  // agree on the order.
  static Action<int64_t, int64_t, int32_t, int32_t, int32_t, int32_t> AddAreaPartShow;
  static Action<int64_t, int64_t> RemoveAreaPartShow;
  static Action<bool> SetAlncAreaFlagVisable;
  static Action<> RecvEndFetchCacheInfo;

  // Whose land a place is.
  static Func<std::string, float, float> GetPositionInAlncName;
  static Func<TerritoryCelledRegionGroup*, float, float> GetPositionInAlncInfo;

  static Action<> AlncInfoChgRefreshCityFlag;
  static Action<int64_t, int32_t, int32_t> SetCityColorAndState;  // colour and line by id, -1 for none
  static Action<> TryLoadMapCityMesh;
  static Action<bool> SetChacheMeshRegionMapObjVisible, SetMapCityRegionVisible, SetMapCityRegionShaderGlobal;

  // Shows who declared war on a city, beside what was clicked.
  static Action<const Declarations&, host::RectTransform*> OnViewDeclareAllianceClick;
  static Action<> OnRefreshSCOpenCSKingSystemMainUI;
  static Action<bool> ActivityChangeRefreshCityEffect;
  static Func<int32_t> GetCurActivityId, GetLastActivityId;
  static Func<bool> IsOpenFamousRuleChange;
  static Func<std::string, int32_t> GetServerName;
  static Func<bool> IsCrossServiceRoyalCityActivityOpen, IsCrossServerRoyalCityAttack, IsCSRoyalCityActOpenInContest,
      IsCrossServerFierceBattleActOpen;
};

}  // namespace SlgGame::Facade
