/*
 * Gives the hooks that ObjectViewFSM calls on a content's states, with defaults that do nothing
 * except for a click, which is reported. A derived state overrides the ones it needs. OnInit and
 * OnRelease frame the time that a content spends on one object, OnEnable and OnDisable frame each
 * time that the state is the current one, and the event hooks fall in between. The content comes
 * as the owner argument, so a state need not keep it.
 */
#pragma once
// One way to draw an object: as a model, as an icon, or not at all. It hears the object's events only while it is the current one.
// A state that keeps nothing of its own may serve the machines of many contents.
#include <string>
#include <vector>

#include "game/GameState.h"
#include "worldmap/objects/display/KindInfo.h"

namespace ECS::Zarn {
// The fixed underlying type makes the enum complete here, so it can be passed by value without its
// header.
enum class ECmdBuffStatus : int32_t;
}

namespace SlgGame {

class ObjectContent;
using ::ECS::Zarn::ECmdBuffStatus;
namespace Collapsiable {
enum class eCollapsibleState : int32_t;
}

class ViewStateBase : public host::Tracked {
 public:
  using Ids = std::vector<int64_t>;
  virtual ~ViewStateBase() = default;

  EObjectViewStateType StateType = EObjectViewStateType::Null;
  // Set again by the machine's OnInit, so a content bound to its next object starts anew.
  bool IsFirstEnterState = true;  // until the end of its first OnEnable for this object

  static int32_t MapLod();
  static float ViewDist();
  static void ReportFailedRelease();  // in a catch block

 protected:
  static void ReportClick(ObjectContent* owner);  // to the hot-update half
};

template <class CONTENT, class MAPOBJ>
class ObjectViewState : public ViewStateBase {
 public:
  virtual void OnInit(CONTENT* owner) {}
  virtual void OnEnable(CONTENT* owner) {}
  // May remove the object; the machine then breaks off its change of state. It also comes on a
  // release that finds the state still current.
  virtual void OnDisable(CONTENT* owner) {}
  // Comes to states that were never entered too, so it mustn't rely on OnEnable having run.
  virtual void OnRelease(CONTENT* owner) {}
  // An override that doesn't call this one keeps the click from being reported.
  virtual void OnClick(CONTENT* owner, int64_t childObjId) { ReportClick(owner); }
  virtual void OnLodChanged(CONTENT* owner, int32_t lod) {}
  virtual void OnViewLodChanged(CONTENT* owner, int32_t viewLod) {}
  virtual void OnLogicVisibleChanged(CONTENT* owner) {}
  virtual void OnSCDoAction(CONTENT* owner, uint64_t dataDirtyMask) {}
  virtual void OnRefresh(CONTENT* owner, uint64_t dataDirtyMask) {}
  virtual void OnRefresh3DUI(CONTENT* owner, uint64_t dataDirtyMask) {}
  // The default counts for direct calls only; the machine passes both values.
  virtual void OnSelect(CONTENT* owner, bool isSelect, bool isShowControlMenu = true) {}
  virtual void OnSkill(CONTENT* owner, int32_t skillId, int32_t unitId, int64_t targetArmyId, const Ids& targetArmyIds) {}
  virtual void OnPassiveSkill(CONTENT* owner, int32_t skillId, int32_t unitId, const Ids& targetArmyIds, bool skipPlaySkill) {}
  virtual void OnPlaySkillHurt(CONTENT* owner, int32_t skillId, int32_t buffId, int32_t hurt, int32_t frequency) {}
  virtual void OnBuff(CONTENT* owner, ECmdBuffStatus status, const std::vector<int32_t>& param) {}
  virtual void OnPlayBuff(CONTENT* owner, int32_t state, const std::vector<int32_t>& param) {}
  virtual void OnClearBuff(CONTENT* owner) {}
  virtual void OnConvergNum(CONTENT* owner, int32_t num) {}
  virtual void OnKillStreak(CONTENT* owner, int32_t num) {}
  virtual void OnHit(CONTENT* owner) {}
  virtual void OnHurt(CONTENT* owner, int32_t hurt) {}
  virtual void OnNearTarget(CONTENT* owner, int32_t targetLayer, int64_t targetObjId, bool isNear) {}
  virtual void OnBeingWatched(CONTENT* owner, int32_t watcherLayer, int64_t watcherObjId, bool isNear) {}
  virtual void OnMarchTargetEnter(CONTENT* owner, int32_t startMapObjId, int32_t ring) {}
  virtual void OnMarchTargetExit(CONTENT* owner, int32_t startMapObjId, bool isRelease) {}
  virtual void OnOperationStateChanged(CONTENT* owner) {}
  virtual void OnAllianceFlagSelected(CONTENT* owner, bool selected, int64_t allianceId) {}
  virtual void OnCollapsibleStateChanged(CONTENT* owner, Collapsiable::eCollapsibleState state) {}
  virtual void OnViewDistThreshold(CONTENT* owner, int32_t threshold, float viewDist, bool isInit) {}
  virtual void OnMoveCityColliderStateChanged(CONTENT* owner, bool isCollide) {}
  virtual void OnCenteralRaycastHitChanged(CONTENT* owner, bool hit) {}
  virtual void OnLOD3UIToggle(CONTENT* owner) {}
  virtual void OnTransferingStateChange(CONTENT* owner) {}
  // Also called after OnEnable with the home state of the moment, so an override has to bear
  // hearing a value it already knows.
  virtual void OnHomeStateChange(CONTENT* owner, EHomeState state) {}
  virtual void ShowBuildDialog(CONTENT* owner, int32_t uiType, const std::string& showInfo, const std::string& headicon,
                               float hideTime) {}
  virtual void RefreshMapObjSkin(bool refreshFlag) {}
};

}  // namespace SlgGame
