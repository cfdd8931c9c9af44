#pragma once
// What the hot-update half does on the world map. It fills the slots at its start; an empty one is skipped, and Ask takes
// it for none, false or 0.
#include <memory>
#include <string>
#include <vector>

#include "game/MapObjRule.h"
#include "host/base/Action.h"
#include "host/base/Math.h"

namespace host {
class GameObject;
class RectTransform;
}  // namespace host
namespace Velkin::BigSceneFx {
class Content;
class SceneAssetContent;
enum class CameraActionPlayMode : int32_t;
}  // namespace Velkin::BigSceneFx

namespace SlgGame {

class IHomeBuildingModel;
class MapCastle;
class MapCity;
class MapSingle;
class ObjectDataBase;
struct ItemInfoMain;
namespace Collapsiable {
class CollapsibleModel;
class CollapsibleRoot;
}  // namespace Collapsiable
namespace Message {
class SCAlncTerritory;
class SCGetAlncBuildingInfo;
class SCGetAllRally;
class SCSyncRallyInfo;
}  // namespace Message

struct MapMainFix {
  using Text = const std::string&;
  using Vec3 = host::Vec3;
  // Whatever the hot-update half keeps for the widgets that it shows over one object.
  using HeadUI = std::shared_ptr<void>;

  template <class R, class... Params, class... Args>
  static R Ask(const Func<R, Params...>& slot, Args&&... args) {
    return slot ? slot(std::forward<Args>(args)...) : R();
  }

  static bool DebugConditionShowSCDebugArea;
  static Ref<host::GameObject> UIMainLogicMainUIRoot;

  // How far things see into the fog.
  static float _heroExploreRadius, _armyExploreRadius, _scoutExploreRadius, _rewardExploreRadius;
  static float _alliBuildExploreRadius, _alliCastleExploreRadius, _BountyExploreRadius;
  static float AlncFortressExploreRadius, AlncCityExploreRadius, AlncGateExploreRadius;
  // Logs, and answers 0, for what doesn't move.
  static float GetExploreRadius(eMapObjType type);

  static Action<int32_t> ShowTips, HideTips;
  static Action<int32_t, Text, Text, Text> ShowTips4;
  static Action<Text, int64_t, host::RectTransform*, const Action<>&> ShowDigTreasureLod3Tips;
  static Action<Text, host::RectTransform*> ShowCommonTips3;
  static Action<> HideCommonTips;

  static Action<ObjectDataBase*, Velkin::BigSceneFx::Content*> OnClick;
  static Action<ObjectDataBase*, bool> OnShowUI3DInteraction;  // whether it lies in the fog
  static Action<ObjectDataBase*, bool> ChangeSelectObject;     // whether with its controls
  // The object, where the drag starts, an offset, and the marker's parent.
  static Action<int64_t, const Vec3&, float, host::GameObject*> MarchOpMod_ShowDragSelect;
  static Action<int64_t> MarchOpMod_HideDragSelect;

  // Widgets that the map doesn't draw itself. The type, what to follow, the object, and the proxy from the last call.
  static Func<HeadUI, int32_t, host::GameObject*, ObjectDataBase*, const HeadUI&> ShowOrRefreshHeadUI;
  static Action<const HeadUI&, int32_t> HideHeadUI;  // the type
  static Action<const HeadUI&> FreeHeadUI;
  static Action<const HeadUI&, uint64_t> HeadUIRefresh;
  static Action<const HeadUI&, int32_t> HeadUILodChanged;
  // The object, the type, the place, the text and its turn in a row of them.
  static Action<ObjectDataBase*, int32_t, const Vec3&, Text, int32_t> PopUp3DHead;

  // A castle leaves its place (none where the object is no castle), and arrives: true when it had no node.
  static Action<MapCastle*, const Vec3&> OnMapCityMoveBegin;
  static Action<MapCastle*, bool> OnMapCityMoveGetNewPos;
  static Action<const Vec3&> OnOnlyPlayMapCityMove;

  // The place, a callback, the speeds of moving and zooming, and the distance.
  static Func<bool, const Vec3&, const Action<>&, float, float, float, Velkin::BigSceneFx::CameraActionPlayMode>
      ViewPosInDefaultOutSideDist;
  static Func<bool, const Vec3&, float, const Action<>&, float, float> ViewPosWithDist;
  static Action<MapSingle*, bool, bool, const Action<>&, bool> LookAtArmy;  // select, follow
  static Action<MapSingle*> ClearLookAtArmy;

  static Action<> UIMarkPopupLogicPlayMarkEffect, MapAssistClear, MapSpaceMgr_OnSingleTaskUpdate;
  static Func<std::string, int32_t, int32_t, int32_t> MapAssistBroadcastMsgForMark;  // its row, x and y

  static Func<IHomeBuildingModel*, int64_t, bool> CastleHomeSwitchMod_FindHomeBuilding;
  static Action<Collapsiable::CollapsibleRoot*> CastleHomeSwitchMod_Setup_MyHomeData, CastleHomeSwitchMod_LoadMyHomeFog;
  static Func<bool> CastleHomeSwitchMod_IsInOtherHomeState;
  static Func<MapCastle*> HomeOthersData_OtherCastle;
  static Func<bool> IsExploreCampBuilded;

  static Action<bool, int64_t> AllianceTerritoryMod_OnSelectedFlag, AllianceTerritoryMod_OnSelectedFortress;  // the alliance
  static Func<bool, int64_t> AllianceWarData_IsMyRallyHead;
  static Action<const Message::SCGetAllRally*> AllianceWarMod_OnSCGetAllRally;
  static Action<const Message::SCSyncRallyInfo*> AllianceWarMod_OnSCSyncRallyInfo;
  static Action<const Message::SCAlncTerritory*> AllianceMsgSubMod_OnSCAlncTerritory;
  static Action<const Message::SCGetAlncBuildingInfo*> AllianceMsgSubMod_OnSCGetAlncBuildingInfo;
  static Action<int64_t> AllianceCityData_Add, AllianceCityData_Remove;
  static Action<host::GameObject*> CenterCityComponentSwitch;  // the royal city's model
  static Func<bool, MapCity*> ContainsTransportCity;

  static Func<host::GameObject*> GetBagRoot;
  static Func<std::vector<ItemInfoMain*>, int32_t, bool> GetItemsByType;
  static Func<int64_t, Text> GetItemCount;
  static Func<int32_t, int32_t> PlayerPropertyData_GetPropertyIntValue;
  static Func<float, int32_t, int32_t> PlayerBufferData_GetOnlyAttrValue;
  static Func<bool> PlayerBufferDataUtil_HasTreasureAutoSurvey;
  // Of a mecha's skin and a type of equipment: 0 the model, 1 the bind point, 2 the staged fight's clip, 3 the unit's id.
  // Empty to take the equipment's own.
  static Func<std::string, const std::string&, int32_t, int32_t> GetBigSceneSkinData;

  static Action<host::GameObject*> OnMainTreasureHuntShow;
  static Action<const std::vector<ItemInfoMain*>&> OnTreasureHuntShowItemTips;
  static Action<host::GameObject*, const Vec3&> GuideMod_Inst_LockSceneObj_NPC;
  static Action<> GuideMod_UnLockGuide;
  static Func<std::string> GetCurrentActionTaskActionType;
  static Func<bool, int32_t> IsFish;
  static Func<int32_t, int32_t> GetFishQuality;
  static Action<int64_t> ExploreMod_ReqGetAward;
  static Action<bool> ExploreMod_ReqExploreDatas;
  static Action<> ExploreMod_ShowRedDotDataCache;
  static Action<int64_t, int32_t> DropMod_ReqCSPickupDrop;
  static Func<int32_t, const std::vector<int32_t>&> RelicMod_GetActiveRelicCount;
  static Func<std::vector<float>, int32_t> RelicMod_GetMapPosByNpcId;
  static Func<int32_t, int64_t> CheckMapObjIsIntelligenceTarget;
  static Action<int64_t> ShowCreateMyArmyUI;  // an instance's seat

  // A tile's water has loaded: its content, and 100 x + z of the tile. Each tile keeps what is here when it is first seen.
  static Action<Velkin::BigSceneFx::SceneAssetContent*, int32_t> OnSceneContentResLoad;
};

}  // namespace SlgGame
