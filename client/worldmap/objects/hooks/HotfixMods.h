/*
 * Gives map code one object per module to call, so that callers needn't know the slots. Methods
 * that return a slot's answer go through Ask and get a default value while the slot is empty; the
 * others fire the slot and expect nothing back. HomeLogicMod, MarketMod and the calculations of
 * AllianceTerritoryMod have bodies of their own in the .cpp.
 */
#pragma once
// The map's doors to the modules of the hot-update half. Most pass their call on to a slot of MapMainFix; what takes
// only rows and a component, they work out themselves.
#include "worldmap/objects/hooks/MapMainFix.h"

namespace SlgGame {

// For a class without data.
template <class T>
struct Stateless {
  // Each struct names itself as T, so each gets its own instance, made at the first call.
  static T& Inst() {
    static T inst;
    return inst;
  }
};

struct CastleHomeSwitchMod : Stateless<CastleHomeSwitchMod> {
  // Null while the slot is empty, so check the result before using it.
  IHomeBuildingModel* FindHomeBuilding(int64_t objId, bool isMy) {
    return MapMainFix::Ask(MapMainFix::CastleHomeSwitchMod_FindHomeBuilding, objId, isMy);
  }
  void Setup_MyHomeData(Collapsiable::CollapsibleRoot* root) { MapMainFix::CastleHomeSwitchMod_Setup_MyHomeData(root); }
  void LoadMyHomeFog(Collapsiable::CollapsibleRoot* root) { MapMainFix::CastleHomeSwitchMod_LoadMyHomeFog(root); }
  // An empty slot reads as not being in another's home.
  bool IsInOtherHomeState() { return MapMainFix::Ask(MapMainFix::CastleHomeSwitchMod_IsInOtherHomeState); }
};

struct IntelligenceMod : Stateless<IntelligenceMod> {
  // The answer is a number, with 0 for an empty slot, not a bool.
  int32_t CheckMapObjIsIntelligenceTarget(int64_t objId) {
    return MapMainFix::Ask(MapMainFix::CheckMapObjIsIntelligenceTarget, objId);
  }
};

struct ExploreMod : Stateless<ExploreMod> {
  void ReqGetAward(int64_t objid) { MapMainFix::ExploreMod_ReqGetAward(objid); }
};

struct PlayerPropertyData : Stateless<PlayerPropertyData> {
  int32_t GetPropertyIntValue(int32_t property) {
    return MapMainFix::Ask(MapMainFix::PlayerPropertyData_GetPropertyIntValue, property);
  }
};

struct AllianceWarData : Stateless<AllianceWarData> {
  bool IsMyRallyHead(int64_t armyId) { return MapMainFix::Ask(MapMainFix::AllianceWarData_IsMyRallyHead, armyId); }
};

struct MarchOpMod : Stateless<MarchOpMod> {
  // HideDragSelect gets nothing but the object's id, so pass the same objId to both.
  void ShowDragSelect(int64_t objId, const host::Vec3& start, float offset, host::GameObject* parent) {
    MapMainFix::MarchOpMod_ShowDragSelect(objId, start, offset, parent);
  }
  void HideDragSelect(int64_t objId) { MapMainFix::MarchOpMod_HideDragSelect(objId); }
  void ChangeSelectObject(ObjectDataBase* obj, bool showControlUI) { MapMainFix::ChangeSelectObject(obj, showControlUI); }
};

struct TransportMod : Stateless<TransportMod> {
  bool ContainsTransportCity(MapCity* city) { return MapMainFix::Ask(MapMainFix::ContainsTransportCity, city); }
};

struct UI3DInteractionMod : Stateless<UI3DInteractionMod> {
  void Show(ObjectDataBase* obj, bool notClickableInFog) { MapMainFix::OnShowUI3DInteraction(obj, notClickableInFog); }
};

struct CameraViewMod : Stateless<CameraViewMod> {
  // While the slot is empty this answers false and the callback isn't called. Don't let a step
  // that must happen hang on the callback alone.
  bool ViewPosInDefaultOutSideDist(const host::Vec3& pos, const Action<>& callback, float movingSpeed, float zoomingSpeed,
                                   float dist, Velkin::BigSceneFx::CameraActionPlayMode playMode) {
    return MapMainFix::Ask(MapMainFix::ViewPosInDefaultOutSideDist, pos, callback, movingSpeed, zoomingSpeed, dist, playMode);
  }
  void LookAtArmy(MapSingle* march, bool select, bool follow, const Action<>& callback) {
    // The slot takes a fifth argument, which callers of this door can't choose: it is false here.
    MapMainFix::LookAtArmy(march, select, follow, callback, false);
  }
  void ClearLookAtArmy(MapSingle* march) { MapMainFix::ClearLookAtArmy(march); }
};

struct TipsMod : Stateless<TipsMod> {
  void ShowTips(int32_t tips) { MapMainFix::ShowTips(tips); }
  // The form with three texts has a slot of its own, ShowTips4. Filling ShowTips alone leaves this
  // one silent.
  void ShowTips(int32_t tips, const std::string& first, const std::string& second, const std::string& third) {
    MapMainFix::ShowTips4(tips, first, second, third);
  }
  void ShowCommonTips3(const std::string& text, host::RectTransform* owner) { MapMainFix::ShowCommonTips3(text, owner); }
};

struct InstanceMod : Stateless<InstanceMod> {
  void ShowCreateMyArmyUI(int64_t deployCfgId) { MapMainFix::ShowCreateMyArmyUI(deployCfgId); }
};

// Not a Stateless, since it keeps a reply between calls.
class HomeLogicMod {
 public:
  static HomeLogicMod& Inst();
  // A yes stands for as long as the player is the same.
  bool IsExploreCampBuilded();

 private:
  // The player for whom the camp was last found built, 0 before the first yes. Another player's id
  // doesn't match it, so a switch of player needs no reset.
  int64_t _playerIdCache = 0;
};

struct MarketMod : Stateless<MarketMod> {
  std::string GetCityName(int64_t buildId);  // empty without its rows
};

// Declared only, as the methods below take a pointer; whoever reads the component includes its
// header.
class MapObjAllianceBuildingInfoComponent;

struct AllianceTerritoryMod : Stateless<AllianceTerritoryMod> {
  using Building = const MapObjAllianceBuildingInfoComponent*;
  void OnSelectedFortress(bool selected, int64_t allianceId) {
    MapMainFix::AllianceTerritoryMod_OnSelectedFortress(selected, allianceId);
  }
  // Looks at the state alone; the other two arguments have no effect on the answer.
  bool IsBuildingState(int32_t alncBuildState, int32_t /*expiredTime*/ = 0, bool /*checkFailure*/ = false);
  // As they are now; 0 without a building.
  float CalcRemainRes(Building building);
  // Counted up from the last durability by the work since then, unless the building rests.
  float CalcAlncBuildingDurability(Building building);
  // From 0 as a fraction of the maximum, and 0 where the maximum is 0.
  float CalcAlncDurabilityPercent(Building building);
};

}  // namespace SlgGame
