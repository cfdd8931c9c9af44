/*
 * Packs the arguments of a notification into one object, so that the bus can deliver every kind in
 * the same way. For content, the virtual Execute unpacks the fields into a call on
 * IContentEventInterface. An action gets the record itself, chosen by SEventId, and casts it to
 * read the fields. A Clear written here resets only the fields that it names, so a sender has to
 * set the others each time.
 */
#pragma once
// What can happen to a map object. Each record calls one operation of the content that it is handed to.
#include "worldmap/scene/events/SceneEvents.h"

namespace SlgGame {

// ObjectDataBase raises it from RefreshData and RefreshDataDirectly with the flag off, and from
// Refresh3DUI with it on. An action hears both sorts and must look at the flag itself. The mask
// may be 0, as in a forced refresh without changes.
struct DataRefreshedEvent : PooledEvent<DataRefreshedEvent> {
  uint64_t DataDirtyMask = 0;    // DataRefreshedBitFlag
  bool IsRefreshed3DUI = false;  // for the head widgets alone
  void Clear() override {
    DataDirtyMask = 0;
    IsRefreshed3DUI = false;
  }
  void Execute(IContentEventInterface& to) override {
    // Just one of the two is called, so content that must redraw its head widgets on a full
    // refresh has to do it from OnRefresh.
    IsRefreshed3DUI ? to.OnRefresh3DUI(DataDirtyMask) : to.OnRefresh(DataDirtyMask);
  }
};

// These two are for actions only.
struct NodeRemovedEvent : PooledEvent<NodeRemovedEvent> {};
struct ExploreGiftChangeEvent : PooledEvent<ExploreGiftChangeEvent> {
  // Gives the same number as SEventId, so listeners registered by either spelling hear the same
  // event.
  static int32_t SEventID() { return SEventId(); }
};

struct AllianceFlagSelectEvent : PooledEvent<AllianceFlagSelectEvent> {
  bool IsSelect = false;
  int64_t AllianceId = 0;
  void Execute(IContentEventInterface& to) override { to.OnAllianceFlagSelected(IsSelect, AllianceId); }
};

struct ChangeMapObjSkin : PooledEvent<ChangeMapObjSkin> {
  bool refreshFlag = false;
  void Execute(IContentEventInterface& to) override { to.RefreshMapObjSkin(refreshFlag); }
};

struct ClearBuffEvent : PooledEvent<ClearBuffEvent> {
  void Execute(IContentEventInterface& to) override { to.OnClearBuff(); }
};

struct ClickEvent : PooledEvent<ClickEvent> {
  // Stays 0 unless the sender names a child; Clear keeps the child of an earlier click from being
  // reported again.
  int64_t ChildObjId = 0;
  void Clear() override { ChildObjId = 0; }
  void Execute(IContentEventInterface& to) override { to.OnClick(ChildObjId); }
};

struct ConvergNumEvent : PooledEvent<ConvergNumEvent> {
  int32_t Num = 0;
  void Execute(IContentEventInterface& to) override { to.OnConvergNum(Num); }
};

struct HitEvent : PooledEvent<HitEvent> {
  void Execute(IContentEventInterface& to) override { to.OnHit(); }
};

struct HurtEvent : PooledEvent<HurtEvent> {
  int32_t Hurt = 0;
  void Execute(IContentEventInterface& to) override { to.OnHurt(Hurt); }
};

struct KillStreakEvent : PooledEvent<KillStreakEvent> {
  int32_t Num = 0;
  void Execute(IContentEventInterface& to) override { to.OnKillStreak(Num); }
};

struct Lod3UIToggleEvent : PooledEvent<Lod3UIToggleEvent> {
  void Execute(IContentEventInterface& to) override { to.OnLOD3UIToggle(); }
};

struct LodChangeEvent : PooledEvent<LodChangeEvent> {
  int32_t Lod = 0;
  void Execute(IContentEventInterface& to) override { to.OnLodChanged(Lod); }
};

// Tells only that visibility has changed. The new state isn't in the record, so a receiver has to
// ask for it, for instance through LogicVisible.
struct LogicVisibleChangeEvent : PooledEvent<LogicVisibleChangeEvent> {
  void Execute(IContentEventInterface& to) override { to.OnLogicVisibleChanged(); }
};

struct MarchTargetEnterEvent : PooledEvent<MarchTargetEnterEvent> {
  int32_t StartObjId = 0;
  int32_t Ring = 0;
  void Execute(IContentEventInterface& to) override { to.OnMarchTargetEnter(StartObjId, Ring); }
};

struct MarchTargetExitEvent : PooledEvent<MarchTargetExitEvent> {
  int32_t StartObjId = 0;
  bool IsRelease = false;
  void Execute(IContentEventInterface& to) override { to.OnMarchTargetExit(StartObjId, IsRelease); }
};

struct MoveCityColliderStateChangedEvent : PooledEvent<MoveCityColliderStateChangedEvent> {
  bool IsCollide = false;
  void Execute(IContentEventInterface& to) override { to.OnMoveCityColliderStateChanged(IsCollide); }
};

struct OnHomeStateChangeEvent : PooledEvent<OnHomeStateChangeEvent> {
  EHomeState HomeState = EHomeState::None;
  void Execute(IContentEventInterface& to) override { to.OnHomeStateChange(HomeState); }
};

struct OpStateChangedEvent : PooledEvent<OpStateChangedEvent> {
  void Execute(IContentEventInterface& to) override { to.OnOperationStateChanged(); }
};

struct PlayBuffEvent : PooledEvent<PlayBuffEvent> {
  int32_t State = 0;
  std::vector<int32_t> Params;
  // Empties the list alone. State keeps its last value and must be set for each use.
  void Clear() override { Params.clear(); }
  void Execute(IContentEventInterface& to) override { to.OnPlayBuff(State, Params); }
};

// Four numbers of the same type go out in a row: a swapped pair would still compile, so the order
// here must match that of OnPlaySkillHurt.
struct PlaySkillHurtEvent : PooledEvent<PlaySkillHurtEvent> {
  int32_t SkillId = 0;
  int32_t BuffId = 0;
  int32_t Hurt = 0;
  int32_t Frequency = 0;
  void Execute(IContentEventInterface& to) override { to.OnPlaySkillHurt(SkillId, BuffId, Hurt, Frequency); }
};

// The mask goes to OnSCDoAction and not to OnRefresh, so a bit set here refreshes nothing by
// itself.
struct SCDoActionEvent : PooledEvent<SCDoActionEvent> {
  uint64_t DataDirtyMask = 0;
  void Execute(IContentEventInterface& to) override { to.OnSCDoAction(DataDirtyMask); }
};

struct SelectEvent : PooledEvent<SelectEvent> {
  bool IsSelect = false;
  bool IsShowControlMenu = false;
  void Execute(IContentEventInterface& to) override { to.OnSelect(IsSelect, IsShowControlMenu); }
};

struct ShowBuildingDialog : PooledEvent<ShowBuildingDialog> {
  int32_t uiType = 0;
  std::string showInfo;
  std::string headIcon;
  float hideTime = 0;
  void Execute(IContentEventInterface& to) override { to.ShowBuildingDialog(uiType, showInfo, headIcon, hideTime); }
};

struct SkillEvent : PooledEvent<SkillEvent> {
  int32_t SkillId = 0;
  int32_t UnitId = 0;
  int64_t TargetArmyId = 0;
  // Uses the interface's own type, so the list passes to OnSkill as it is. Nothing in this struct
  // empties it: set it whole rather than adding to it.
  IContentEventInterface::Ids TargetArmyIds;
  void Execute(IContentEventInterface& to) override { to.OnSkill(SkillId, UnitId, TargetArmyId, TargetArmyIds); }
};

struct PassiveSkillEvent : PooledEvent<PassiveSkillEvent> {
  int32_t SkillId = 0;
  int32_t UnitId = 0;
  int64_t TargetArmyId = 0;
  IContentEventInterface::Ids TargetArmyIds;
  bool SkipPlayAsset = false;
  void Execute(IContentEventInterface& to) override {
    // The operation bears the name of this struct; the call through "to" is what selects the
    // method.
    to.PassiveSkillEvent(SkillId, UnitId, TargetArmyId, TargetArmyIds, SkipPlayAsset);
  }
};

struct TransferingStateChangeEvent : PooledEvent<TransferingStateChangeEvent> {
  void Execute(IContentEventInterface& to) override { to.OnTransferingStateChange(); }
};

// Separate from LodChangeEvent: each reaches an operation of its own, and neither triggers the
// other here.
struct ViewLodChangeEvent : PooledEvent<ViewLodChangeEvent> {
  int32_t ViewLod = 0;
  void Execute(IContentEventInterface& to) override { to.OnViewLodChanged(ViewLod); }
};

}  // namespace SlgGame
