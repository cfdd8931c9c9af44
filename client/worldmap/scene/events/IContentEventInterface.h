/*
 * Defines the calls by which a map object's visible side learns what happened to it, all generated
 * from one table. An event reaches them through IObjEventData::Execute, which asks a content for
 * its receiver and passes that to the event's own overload; NearTargetEvent, for example, then
 * calls OnNearTarget with its stored values. Because the table also carries the bare argument
 * names, a class that forwards every call can be generated from the same rows and can't miss one.
 * Lists and strings come by const reference, so a receiver that needs them after the call keeps
 * its own copy.
 */
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "game/GameState.h"

// Each operation as X(name, (parameters), (arguments)), for those who pass them all on.
#define CONTENT_EVENTS(X)                                                                                                     \
  X(OnClick, (int64_t childObjId), (childObjId))                                                                              \
  X(OnLodChanged, (int32_t lod), (lod))                                                                                       \
  X(OnViewLodChanged, (int32_t viewLod), (viewLod))                                                                           \
  X(OnLogicVisibleChanged, (), ())                                                                                            \
  X(OnSCDoAction, (uint64_t dataDirtyMask), (dataDirtyMask))                                                                  \
  X(OnRefresh, (uint64_t dataDirtyMask), (dataDirtyMask))                                                                     \
  X(OnRefresh3DUI, (uint64_t dataDirtyMask), (dataDirtyMask))                                                                 \
  X(OnSelect, (bool isSelect, bool isShowControlMenu), (isSelect, isShowControlMenu))                                         \
  X(OnSkill, (int32_t skillId, int32_t unitId, int64_t targetArmyId, const Ids& targetArmyIds),                               \
    (skillId, unitId, targetArmyId, targetArmyIds))                                                                           \
  X(PassiveSkillEvent, (int32_t skillId, int32_t unitId, int64_t targetArmyId, const Ids& targetArmyIds, bool skipPlayAsset), \
    (skillId, unitId, targetArmyId, targetArmyIds, skipPlayAsset))                                                            \
  X(OnPlaySkillHurt, (int32_t skillId, int32_t buffId, int32_t hurt, int32_t frequency), (skillId, buffId, hurt, frequency))  \
  X(OnPlayBuff, (int32_t state, const std::vector<int32_t>& param), (state, param))                                           \
  X(OnClearBuff, (), ())                                                                                                      \
  X(OnConvergNum, (int32_t num), (num))                                                                                       \
  X(OnKillStreak, (int32_t num), (num))                                                                                       \
  X(OnHit, (), ())                                                                                                            \
  X(OnHurt, (int32_t hurt), (hurt))                                                                                           \
  X(OnNearTarget, (int32_t targetLayer, int64_t targetObjId, bool isNear), (targetLayer, targetObjId, isNear))                \
  X(OnBeingWatched, (int32_t watcherLayer, int64_t watcherObjId, bool isNear), (watcherLayer, watcherObjId, isNear))          \
  X(OnMarchTargetEnter, (int32_t startMapObjId, int32_t ring), (startMapObjId, ring))                                         \
  X(OnMarchTargetExit, (int32_t startMapObjId, bool isRelease), (startMapObjId, isRelease))                                   \
  X(OnOperationStateChanged, (), ())                                                                                          \
  X(OnAllianceFlagSelected, (bool selected, int64_t allianceId), (selected, allianceId))                                      \
  X(OnCollapsibleStateChanged, (int32_t state), (state))                                                                      \
  X(OnViewDistThreshold, (int32_t threshold, float viewDist, bool isInit), (threshold, viewDist, isInit))                     \
  X(OnMoveCityColliderStateChanged, (bool isCollide), (isCollide))                                                            \
  X(OnCenteralRaycastHitChanged, (bool hit), (hit))                                                                           \
  X(OnLOD3UIToggle, (), ())                                                                                                   \
  X(OnTransferingStateChange, (), ())                                                                                         \
  X(OnHomeStateChange, (EHomeState state), (state))                                                                           \
  X(ShowBuildingDialog, (int32_t uiType, const std::string& showInfo, const std::string& headID, float hideTime),             \
    (uiType, showInfo, headID, hideTime))                                                                                     \
  X(RefreshMapObjSkin, (bool refreshFlg), (refreshFlg))

namespace SlgGame {

// What can happen to the thing that shows a map object. A receiver overrides what it cares for.
class IContentEventInterface {
 public:
  using Ids = std::vector<int64_t>;

// Turns a row into a virtual function that does nothing. The row for OnHurt becomes "virtual void
// OnHurt (int32_t hurt) {}". The parentheses around each parameter list belong to the row, since
// they let a list with commas travel as one macro argument. The third column goes unused here; a
// forwarder would write it after the function's name to make the call.
#define DECLARE(name, parameters, arguments) \
  virtual void name parameters {}
  // No semicolon follows, as each row expands to a function with its body. A new row leaves
  // existing receivers compiling, because they inherit the empty body. After a change to a row's
  // parameters, receivers that say override fail to compile, while those that don't would merely
  // declare another function that events never reach. The table expands inside the class so that
  // Ids in its rows resolves to the alias above.
  CONTENT_EVENTS(DECLARE)
#undef DECLARE

 protected:
  // Protected and not virtual: nobody can delete a receiver through this interface, which is only
  // for calling. Whoever owns one must destroy it through its own class or through another base
  // with a virtual destructor.
  ~IContentEventInterface() = default;
};

}  // namespace SlgGame
