/*
 * Delivers an object's events at once, within the caller's call: a Notify_ method fills an event
 * record, and Notify passes it to the listeners and then to the actions registered for its id.
 * Both lists are walked by index from the back. What is removed meanwhile is only marked, with
 * null or with id 0, since moving entries would make a running walk skip or repeat some. The
 * notifying_ counters tell when the outermost walk has ended and the marked entries can go. After
 * each call the walk checks that the bus still exists.
 */
#include "worldmap/objects/model/EventHandler.h"

#include <algorithm>

#include "engine/core/D.h"
#include "worldmap/objects/model/ObjEvents.h"
#include "worldmap/scene/layers/Content.h"

namespace SlgGame {

using VlkGame::D;

namespace {

// A record of plain numbers is cheaper on the stack than from its pool.
template <class Event, class Fill>
void Raise(EventHandler& bus, const Fill& fill) {
  // The record lives only as long as this call, so a listener that needs its values later has to
  // copy them.
  Event event;
  fill(event);
  bus.Notify(event);
}

template <class Event>
void Raise(EventHandler& bus) {
  Raise<Event>(bus, [](Event&) {});
}

// One with lists or texts keeps their room in the pool.
template <class Event, class Fill>
void RaisePooled(EventHandler& bus, const Fill& fill) {
  // The deleter gives the record back to its pool even when a listener throws.
  std::unique_ptr<Event, decltype([](Event* used) { used->Release(); })> event(Event::Get());
  fill(*event);
  bus.Notify(*event);
}

}  // namespace

void ActionEventHandler::RemoveEventHandler(int32_t evt, const ObjEventAction& act) {
  // If the same action was added twice for this id, only the earlier entry goes.
  auto found = std::ranges::find_if(actions_, [&](const Entry& entry) { return entry.evt == evt && entry.act == act; });
  if (found == actions_.end()) return;
  // 0 means removed, so no event may have the id 0.
  found->evt = 0;
  Sweep();
}

void ActionEventHandler::OnEvent(IObjEventData& objEventData) {
  const int32_t id = objEventData.EventId();
  const Ref<ActionEventHandler> self = this;  // an action may destroy the object whose bus this is
  ++notifying_;
  for (size_t i = actions_.size(); i-- > 0;) {
    if (actions_[i].evt != id) continue;
    const ObjEventAction act = actions_[i].act;  // the list may grow under it
    try {
      if (act) act(objEventData);
    } catch (...) {
      D::Error("[EventHandler]:::OnEvent Error {0}   {1}!", "action of " + host::ShortName(typeid(objEventData)),
               host::ExceptionText());
    }
    // The members went with the bus, so notifying_ must not be touched any more.
    if (!self) return;
  }
  --notifying_;
  Sweep();
}

void ActionEventHandler::Clear() {
  for (Entry& entry : actions_) entry.evt = 0;
  Sweep();
}

void ActionEventHandler::Clear(int32_t eventId) {
  for (Entry& entry : actions_)
    if (entry.evt == eventId) entry.evt = 0;
  Sweep();
}

void ActionEventHandler::Sweep() {
  // Waits for the outermost OnEvent, as erasing would shift the entries under its index. Entries
  // whose action tests empty go too; OnEvent skips them anyway.
  if (!notifying_) std::erase_if(actions_, [](const Entry& entry) { return entry.evt == 0 || !entry.act; });
}

void EventHandler::AddEventListener(IEventListener* lis) {
  if (lis) _eventListeners.push_back(lis);
  else D::Error("[MapObjEvent.AddEventListener] argument is null!");
}

void EventHandler::RemoveEventListener(IEventListener* lis) {
  auto found = std::ranges::find(_eventListeners, lis);
  // Null is turned away because it would match a gap and count it a second time.
  if (!lis || found == _eventListeners.end()) return;
  *found = nullptr;
  ++gaps_;
  CloseGaps();
}

void EventHandler::AddEventListener(int32_t evt, ObjEventAction act) {
  if (act) _actionHandlers.AddEventHandler(evt, std::move(act));
}

void EventHandler::Clear() {
  std::ranges::fill(_eventListeners, nullptr);
  // During a notify the list keeps its length, and HasListeners is false because all of it is
  // gaps.
  gaps_ = uint32_t(_eventListeners.size());
  CloseGaps();
  _actionHandlers.Clear();
}

void EventHandler::CloseGaps() {
  if (notifying_) return;
  for (size_t i = _eventListeners.size(); i-- > 0;) {
    if (_eventListeners[i]) continue;
    // Going backwards, no gap is left behind i, so the last entry is a listener or i itself: [A,
    // null, C, D] becomes [A, D, C].
    _eventListeners[i] = _eventListeners.back();
    _eventListeners.pop_back();
  }
  gaps_ = 0;
}

void EventHandler::Notify(IObjEventData& eventData) {
  // Ends the notify on every way out, also when a listener throws. If the bus is gone, it touches
  // nothing.
  struct Walk {
    EventHandler& bus;
    const Ref<ActionEventHandler> alive = &bus._actionHandlers;  // a part of the bus, which goes with it
    ~Walk() {
      if (!alive) return;
      --bus.notifying_;
      if (bus.gaps_) bus.CloseGaps();
    }
  } walk{*this};
  ++notifying_;
  // A listener added meanwhile lands behind i, so this walk doesn't reach it.
  for (size_t i = _eventListeners.size(); i-- > 0;) {
    if (IEventListener* listener = _eventListeners[i]) listener->OnEvent(eventData);
    if (!walk.alive) return;
  }
  // Not reached when a listener throws, so the actions miss that event.
  if (!_actionHandlers.Empty()) _actionHandlers.OnEvent(eventData);
}

void EventHandler::Notify_AllianceFlagSelect(bool isSelect, int64_t allianceId) {
  Raise<AllianceFlagSelectEvent>(*this, [&](auto& e) {
    e.IsSelect = isSelect;
    e.AllianceId = allianceId;
  });
}

void EventHandler::Notify_BeingWatchedEvent(int32_t watcherLayerId, int64_t watcherObjId, bool isNear) {
  Raise<BeingWatchedEvent>(*this, [&](auto& e) {
    e.WatcherLayerId = watcherLayerId;
    e.WatcherObjId = watcherObjId;
    e.IsNear = isNear;
  });
}

void EventHandler::Notify_Clicked(int64_t childObjId) {
  Raise<ClickEvent>(*this, [&](auto& e) { e.ChildObjId = childObjId; });
}

void EventHandler::Notify_DataRefreshed(uint64_t dataDirtyMask, bool isRefresh3DUI) {
  Raise<DataRefreshedEvent>(*this, [&](auto& e) {
    e.DataDirtyMask = dataDirtyMask;
    e.IsRefreshed3DUI = isRefresh3DUI;
  });
}

// There are no fields to fill; the event's type says it all.
void EventHandler::Notify_ExploreGiftChange() { Raise<ExploreGiftChangeEvent>(*this); }

void EventHandler::Notify_HitEvent() { Raise<HitEvent>(*this); }

void EventHandler::Notify_KillStreakEvent(int32_t num) {
  Raise<KillStreakEvent>(*this, [&](auto& e) { e.Num = num; });
}

void EventHandler::Notify_LodChanged(int32_t lod) {
  Raise<LodChangeEvent>(*this, [&](auto& e) { e.Lod = lod; });
}

void EventHandler::Notify_LogicVisibleChange() { Raise<LogicVisibleChangeEvent>(*this); }

void EventHandler::Notify_MarchTargetEnter(int32_t startObjId, int32_t ring) {
  Raise<MarchTargetEnterEvent>(*this, [&](auto& e) {
    e.StartObjId = startObjId;
    e.Ring = ring;
  });
}

void EventHandler::Notify_MarchTargetExit(int32_t startObjId, bool isRelease) {
  Raise<MarchTargetExitEvent>(*this, [&](auto& e) {
    e.StartObjId = startObjId;
    e.IsRelease = isRelease;
  });
}

void EventHandler::Notify_MoveCityColliderStateChanged(bool isCollide) {
  Raise<MoveCityColliderStateChangedEvent>(*this, [&](auto& e) { e.IsCollide = isCollide; });
}

void EventHandler::Notify_NodeRemoved() { Raise<NodeRemovedEvent>(*this); }

void EventHandler::Notify_OpStateChanged() { Raise<OpStateChangedEvent>(*this); }

// The ids are copied into the pooled event, so the caller's span has to last only for this call.
void EventHandler::Notify_PassiveSkillEvent(int32_t skillId, int32_t unitId, std::span<const int64_t> targetArmyIds,
                                            bool skipPlayAsset) {
  RaisePooled<PassiveSkillEvent>(*this, [&](auto& e) {
    e.SkillId = skillId;
    e.UnitId = unitId;
    e.TargetArmyIds.assign(targetArmyIds.begin(), targetArmyIds.end());
    e.SkipPlayAsset = skipPlayAsset;
  });
}

void EventHandler::Notify_PlayBuff(int32_t state, std::span<const int32_t> paras) {
  RaisePooled<PlayBuffEvent>(*this, [&](auto& e) {
    e.State = state;
    e.Params.assign(paras.begin(), paras.end());
  });
}

void EventHandler::Notify_PlaySkillHurtEvent(int32_t skillId, int32_t buffId, int32_t hurt, int32_t frequency) {
  Raise<PlaySkillHurtEvent>(*this, [&](auto& e) {
    e.SkillId = skillId;
    e.BuffId = buffId;
    e.Hurt = hurt;
    e.Frequency = frequency;
  });
}

void EventHandler::Notify_SCDoActionEvent(uint64_t dataDirtyMask) {
  Raise<SCDoActionEvent>(*this, [&](auto& e) { e.DataDirtyMask = dataDirtyMask; });
}

void EventHandler::Notify_Select(bool isSelect, bool showControlMenu) {
  Raise<SelectEvent>(*this, [&](auto& e) {
    e.IsSelect = isSelect;
    e.IsShowControlMenu = showControlMenu;
  });
}

void EventHandler::Notify_ShowBuildingDialog(int32_t uiType, std::string_view dialogInfo, std::string_view headIcon,
                                             float hideTime) {
  RaisePooled<ShowBuildingDialog>(*this, [&](auto& e) {
    e.uiType = uiType;
    e.showInfo = dialogInfo;
    e.headIcon = headIcon;
    e.hideTime = hideTime;
  });
}

// targetId goes into TargetArmyId alone and isn't added to the list of TargetArmyIds.
void EventHandler::Notify_SkillEvent(int32_t skillId, int32_t unitId, int64_t targetId, std::span<const int64_t> targetArmyIds) {
  RaisePooled<SkillEvent>(*this, [&](auto& e) {
    e.SkillId = skillId;
    e.UnitId = unitId;
    e.TargetArmyId = targetId;
    e.TargetArmyIds.assign(targetArmyIds.begin(), targetArmyIds.end());
  });
}

void EventHandler::Notify_TransferingStateChange() { Raise<TransferingStateChangeEvent>(*this); }

}  // namespace SlgGame
