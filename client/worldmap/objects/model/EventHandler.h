#pragma once
// A map object's own bus. Listeners (its contents) hear every event, actions those of one id; the one added last comes first.
// During a notify anybody may be added or removed: neither is called by that notify from then on. The bus itself may go, too.
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "host/base/Action.h"
#include "host/base/Ref.h"

namespace Velkin::BigSceneFx {
class IEventListener;
}

namespace SlgGame {

class IObjEventData;
using ObjEventAction = Func<void, IObjEventData&>;

class ActionEventHandler : public host::Tracked {
 public:
  void AddEventHandler(int32_t evt, ObjEventAction act) { actions_.push_back({evt, std::move(act)}); }
  void RemoveEventHandler(int32_t evt, const ObjEventAction& act);
  // An action that throws is logged, and the others run.
  void OnEvent(IObjEventData& objEventData);
  void Clear();
  void Clear(int32_t eventId);
  bool Empty() const { return actions_.empty(); }

 private:
  struct Entry {
    int32_t evt;  // 0 once removed
    ObjEventAction act;
  };
  void Sweep();

  std::vector<Entry> actions_;
  int notifying_ = 0;
};

class EventHandler {
 public:
  using IEventListener = Velkin::BigSceneFx::IEventListener;

  bool HasListeners() const { return _eventListeners.size() > gaps_; }
  void AddEventListener(IEventListener* lis);
  // The last one takes its place.
  void RemoveEventListener(IEventListener* lis);
  void AddEventListener(int32_t evt, ObjEventAction act);
  void RemoveEventListener(int32_t evt, const ObjEventAction& act) { _actionHandlers.RemoveEventHandler(evt, act); }
  void Clear();

  // What a listener throws reaches the caller.
  void Notify(IObjEventData& eventData);

  void Notify_AllianceFlagSelect(bool isSelect, int64_t allianceId);
  void Notify_BeingWatchedEvent(int32_t watcherLayerId, int64_t watcherObjId, bool isNear);
  void Notify_Clicked(int64_t childObjId = 0);
  void Notify_DataRefreshed(uint64_t dataDirtyMask, bool isRefresh3DUI = false);
  void Notify_ExploreGiftChange();
  void Notify_HitEvent();
  void Notify_KillStreakEvent(int32_t num);
  void Notify_LodChanged(int32_t lod);
  void Notify_LogicVisibleChange();
  void Notify_MarchTargetEnter(int32_t startObjId, int32_t ring);
  void Notify_MarchTargetExit(int32_t startObjId, bool isRelease);
  void Notify_MoveCityColliderStateChanged(bool isCollide);
  void Notify_NodeRemoved();
  void Notify_OpStateChanged();
  void Notify_PassiveSkillEvent(int32_t skillId, int32_t unitId, std::span<const int64_t> targetArmyIds, bool skipPlayAsset);
  void Notify_PlayBuff(int32_t state, std::span<const int32_t> paras);
  void Notify_PlaySkillHurtEvent(int32_t skillId, int32_t buffId, int32_t hurt, int32_t frequency);
  void Notify_SCDoActionEvent(uint64_t dataDirtyMask);
  void Notify_Select(bool isSelect, bool showControlMenu);
  void Notify_ShowBuildingDialog(int32_t uiType, std::string_view dialogInfo, std::string_view headIcon, float hideTime);
  void Notify_SkillEvent(int32_t skillId, int32_t unitId, int64_t targetId, std::span<const int64_t> targetArmyIds);
  void Notify_TransferingStateChange();

 private:
  void CloseGaps();

  std::vector<IEventListener*> _eventListeners;
  uint32_t gaps_ = 0, notifying_ = 0;  // those removed during a notify leave a gap until its end
  ActionEventHandler _actionHandlers;
};

}  // namespace SlgGame
