#pragma once
// The events that the map itself hands to contents.
#include "worldmap/scene/events/IContentEventInterface.h"
#include "worldmap/scene/events/IObjEventData.h"

namespace SlgGame {

// To a watcher.
struct NearTargetEvent : PooledEvent<NearTargetEvent> {
  int32_t TargetLayerId = 0;
  int64_t TargetObjId = 0;
  bool IsNear = false;
  void Execute(IContentEventInterface& evtImpl) override { evtImpl.OnNearTarget(TargetLayerId, TargetObjId, IsNear); }
};

// To what it watches.
struct BeingWatchedEvent : PooledEvent<BeingWatchedEvent> {
  int32_t WatcherLayerId = 0;
  int64_t WatcherObjId = 0;
  bool IsNear = false;
  void Execute(IContentEventInterface& evtImpl) override { evtImpl.OnBeingWatched(WatcherLayerId, WatcherObjId, IsNear); }
};

struct CenteralRaycastHitChangedEvent : PooledEvent<CenteralRaycastHitChangedEvent> {
  bool IsHit = false;
  void Execute(IContentEventInterface& evtImpl) override { evtImpl.OnCenteralRaycastHitChanged(IsHit); }
};

}  // namespace SlgGame
