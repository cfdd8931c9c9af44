/*
 * Gives the static members of MapMainFix their storage and first values, and picks the fog radius
 * for a type of object. The radii start with usable numbers, while the callbacks start empty until
 * they are filled. A new slot needs a line here besides its declaration in the header, or its
 * first use fails to link.
 */
#include "worldmap/objects/hooks/MapMainFix.h"

#include "engine/core/D.h"

namespace SlgGame {

// decltype takes the type from the header, so a changed signature needs no edit here, and a name
// that isn't declared there doesn't compile.
#define SLOT(name) decltype(MapMainFix::name) MapMainFix::name
SLOT(DebugConditionShowSCDebugArea) = false;
SLOT(UIMainLogicMainUIRoot);
// Plain variables rather than constants: a new value set at run time counts from the next read.
SLOT(_heroExploreRadius) = 1;
SLOT(_armyExploreRadius) = 1;
SLOT(_scoutExploreRadius) = 1;
SLOT(_rewardExploreRadius) = 1;
SLOT(_alliBuildExploreRadius) = 4;
SLOT(_alliCastleExploreRadius) = 3;
SLOT(_BountyExploreRadius) = 1.5f;
SLOT(AlncFortressExploreRadius) = 4;
SLOT(AlncCityExploreRadius) = 3;
SLOT(AlncGateExploreRadius) = 3;
// The callbacks begin here. The language fixes no order between the initialisers of different
// source files, so fill these from running code, not from another file's static initialiser.
SLOT(ShowTips);
SLOT(HideTips);
SLOT(ShowTips4);
SLOT(ShowDigTreasureLod3Tips);
SLOT(ShowCommonTips3);
SLOT(HideCommonTips);
SLOT(OnClick);
SLOT(OnShowUI3DInteraction);
SLOT(ChangeSelectObject);
SLOT(MarchOpMod_ShowDragSelect);
SLOT(MarchOpMod_HideDragSelect);
SLOT(ShowOrRefreshHeadUI);
SLOT(HideHeadUI);
SLOT(FreeHeadUI);
SLOT(HeadUIRefresh);
SLOT(HeadUILodChanged);
SLOT(PopUp3DHead);
SLOT(OnMapCityMoveBegin);
SLOT(OnMapCityMoveGetNewPos);
SLOT(OnOnlyPlayMapCityMove);
SLOT(ViewPosInDefaultOutSideDist);
SLOT(ViewPosWithDist);
SLOT(LookAtArmy);
SLOT(ClearLookAtArmy);
SLOT(UIMarkPopupLogicPlayMarkEffect);
SLOT(MapAssistClear);
SLOT(MapSpaceMgr_OnSingleTaskUpdate);
SLOT(MapAssistBroadcastMsgForMark);
SLOT(CastleHomeSwitchMod_FindHomeBuilding);
SLOT(CastleHomeSwitchMod_Setup_MyHomeData);
SLOT(CastleHomeSwitchMod_LoadMyHomeFog);
SLOT(CastleHomeSwitchMod_IsInOtherHomeState);
SLOT(HomeOthersData_OtherCastle);
SLOT(IsExploreCampBuilded);
SLOT(AllianceTerritoryMod_OnSelectedFlag);
SLOT(AllianceTerritoryMod_OnSelectedFortress);
SLOT(AllianceWarData_IsMyRallyHead);
SLOT(AllianceWarMod_OnSCGetAllRally);
SLOT(AllianceWarMod_OnSCSyncRallyInfo);
SLOT(AllianceMsgSubMod_OnSCAlncTerritory);
SLOT(AllianceMsgSubMod_OnSCGetAlncBuildingInfo);
SLOT(AllianceCityData_Add);
SLOT(AllianceCityData_Remove);
SLOT(CenterCityComponentSwitch);
SLOT(ContainsTransportCity);
SLOT(GetBagRoot);
SLOT(GetItemsByType);
SLOT(GetItemCount);
SLOT(PlayerPropertyData_GetPropertyIntValue);
SLOT(PlayerBufferData_GetOnlyAttrValue);
SLOT(PlayerBufferDataUtil_HasTreasureAutoSurvey);
SLOT(GetBigSceneSkinData);
SLOT(OnMainTreasureHuntShow);
SLOT(OnTreasureHuntShowItemTips);
SLOT(GuideMod_Inst_LockSceneObj_NPC);
SLOT(GuideMod_UnLockGuide);
SLOT(GetCurrentActionTaskActionType);
SLOT(IsFish);
SLOT(GetFishQuality);
SLOT(ExploreMod_ReqGetAward);
SLOT(ExploreMod_ReqExploreDatas);
SLOT(ExploreMod_ShowRedDotDataCache);
SLOT(DropMod_ReqCSPickupDrop);
SLOT(RelicMod_GetActiveRelicCount);
SLOT(RelicMod_GetMapPosByNpcId);
SLOT(CheckMapObjIsIntelligenceTarget);
SLOT(ShowCreateMyArmyUI);
SLOT(OnSceneContentResLoad);
#undef SLOT

// Reads the radius anew at each call. With the values above, a Hero, a March and a Reward each get
// 1.
float MapMainFix::GetExploreRadius(eMapObjType type) {
  using enum eMapObjType;
  if (type == Hero) return _heroExploreRadius;
  // The four types on the move share one radius, so a change of _scoutExploreRadius reaches them
  // all.
  if (type == March || type == Army || type == Assemble || type == Rally) return _scoutExploreRadius;
  if (type == Reward) return _rewardExploreRadius;
  // Reached by types without a branch above. A new type that should see into the fog needs its own
  // branch, or it logs here at each call.
  VlkGame::D::Error("MapModMain::GetExploreRadius 找不对应类型的探索迷雾范围 MapObjType:{0}", NameOf(type));
  return 0;
}

}  // namespace SlgGame
