#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "game/GameState.h"

namespace SlgGame {

// What can happen to the thing that shows a map object. A receiver overrides what it cares for.
class IContentEventInterface {
 public:
  using Ids = std::vector<int64_t>;

  virtual void OnClick(int64_t childObjId) {}
  virtual void OnLodChanged(int32_t lod) {}
  virtual void OnViewLodChanged(int32_t viewLod) {}
  virtual void OnLogicVisibleChanged() {}
  virtual void OnSCDoAction(uint64_t dataDirtyMask) {}
  virtual void OnRefresh(uint64_t dataDirtyMask) {}
  virtual void OnRefresh3DUI(uint64_t dataDirtyMask) {}
  virtual void OnSelect(bool isSelect, bool isShowControlMenu) {}
  virtual void OnSkill(int32_t skillId, int32_t unitId, int64_t targetArmyId, const Ids& targetArmyIds) {}
  virtual void PassiveSkillEvent(int32_t skillId, int32_t unitId, int64_t targetArmyId, const Ids& targetArmyIds,
                                 bool skipPlayAsset) {}
  virtual void OnPlaySkillHurt(int32_t skillId, int32_t buffId, int32_t hurt, int32_t frequency) {}
  virtual void OnPlayBuff(int32_t state, const std::vector<int32_t>& param) {}
  virtual void OnClearBuff() {}
  virtual void OnConvergNum(int32_t num) {}
  virtual void OnKillStreak(int32_t num) {}
  virtual void OnHit() {}
  virtual void OnHurt(int32_t hurt) {}
  virtual void OnNearTarget(int32_t targetLayer, int64_t targetObjId, bool isNear) {}
  virtual void OnBeingWatched(int32_t watcherLayer, int64_t watcherObjId, bool isNear) {}
  virtual void OnMarchTargetEnter(int32_t startMapObjId, int32_t ring) {}
  virtual void OnMarchTargetExit(int32_t startMapObjId, bool isRelease) {}
  virtual void OnOperationStateChanged() {}
  virtual void OnAllianceFlagSelected(bool selected, int64_t allianceId) {}
  virtual void OnCollapsibleStateChanged(int32_t state) {}
  virtual void OnViewDistThreshold(int32_t threshold, float viewDist, bool isInit) {}
  virtual void OnMoveCityColliderStateChanged(bool isCollide) {}
  virtual void OnCenteralRaycastHitChanged(bool hit) {}
  virtual void OnLOD3UIToggle() {}
  virtual void OnTransferingStateChange() {}
  virtual void OnHomeStateChange(EHomeState state) {}
  virtual void ShowBuildingDialog(int32_t uiType, const std::string& showInfo, const std::string& headID, float hideTime) {}
  virtual void RefreshMapObjSkin(bool refreshFlg) {}

 protected:
  ~IContentEventInterface() = default;
};

}  // namespace SlgGame
