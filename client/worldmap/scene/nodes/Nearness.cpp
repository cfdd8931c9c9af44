/*
 * Tells listeners when a target comes into a watcher's radius and when it leaves. At intervals,
 * SCloseToTarget searches all visible targets and appends what it finds to the watchers' buffers,
 * stamped with the number of the pass. SNearProcess acts once per number: it compares older
 * records with those of the latest pass, keeps only the latter and tells the differences. The
 * buffers are thus the memory between passes, and CleanupNearObjects ends what is left in them for
 * one node.
 */
#include "worldmap/scene/nodes/Nearness.h"

#include <algorithm>

#include "host/base/Clock.h"
#include "host/base/Guarded.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"

namespace Velkin::BigSceneFx {
namespace {

using namespace host::entities;
using Event = SNearProcess::NearChangedEvent;

// The target goes by the id that it has now, while it exists.
Event EventOf(const EntityManager& entities, const CObjInfo& watcher, const CBufferNearObject& record) {
  const CObjInfo* target = entities.Find<CObjInfo>(record.TargetEntity);
  // Without a target, the event has the id from the record and an empty entity, which SNearProcess
  // takes as no longer near.
  return target ? Event::Create(watcher.LayerID, watcher.ObjID, target->LayerID, target->ObjID, record.TargetEntity)
                : Event::Create(watcher.LayerID, watcher.ObjID, record.LayerID, record.ObjID, {});
}

// No change is told twice: a listener that fails must not take the others with it.
void Tell(const Event& event, bool isNear) {
  host::Guarded(
      [&] { NodeHelper::OnNodeNearTarget(event.WatcherLayer, event.WatcherObjId, event.TargetLayer, event.TargetObjId, isNear); });
}

// A target that went before its "near" was told has no "far" either.
void Forget(EntityManager& entities, Entity watcher, Entity target) {
  if (!entities.HasComponent<CBufferNearObject>(watcher)) return;
  const Buffer<CBufferNearObject> records = entities.GetBuffer<CBufferNearObject>(watcher);
  // Backwards, as a removal shifts what comes after it.
  for (int i = records.Length(); i-- > 0;)
    if (records[i].TargetEntity == target) records.RemoveAt(i);
}

}  // namespace

REGISTER_SYSTEM(SCloseToTarget, .world = kNodeWorld, .after = {"SCellMaintain"});
REGISTER_SYSTEM(SNearProcess, .world = kNodeWorld, .group = "InitializationSystemGroup", .after = {"SVisibleProcess"});

void SCloseToTarget::OnCreate() {
  // Also for those out of view: the pass after the one that saw them last is what ends their nearness.
  WakeFor(QueryDesc().All<CBufferWatchNearObject, CObjInfo, CPos, CBufferNearObject>());
  _watcherQuery = GetEntityQuery(QueryDesc().All<CBufferWatchNearObject, CVisible, CObjInfo, CPos, CBufferNearObject>());
  _targetQuery = GetEntityQuery(QueryDesc().All<CVisible, CObjInfo, CPos>().None<CSceneRes>());
}

void SCloseToTarget::OnUpdate() {
  double now = host::Clock::RealTime();
  if (now - _lastUpdateTime < UpdateInterval) return;
  _lastUpdateTime = now;
  // Goes up even when nobody watches: SNearProcess acts on a new number alone, and an empty pass
  // has to end what was near.
  ++_currentHandlerVersion;

  watches_.clear();
  _watcherQuery.ForEach(
      [&](Entity watcher, const CObjInfo& info, const CPos& position, Buffer<const CBufferWatchNearObject> wishes) {
        for (const CBufferWatchNearObject& wanted : wishes) watches_.push_back({watcher, info.ObjID, position.Value, wanted});
      });
  if (watches_.empty()) return;
  auto& commands = NodeWorldySystem::Inst().CreateCommandBuffer();
  _targetQuery.ParallelForEach([&](Entity target, SortKey key, const CObjInfo& info, const CPos& position) {
    // Comparing squares saves the root: a radius of 10 admits less than 100, so not a target at
    // exactly 10. Two wishes of one watcher may both record the same target.
    for (const Watch& watch : watches_)
      if (watch.wanted.WatchLayer == info.LayerID && watch.objId != info.ObjID &&
          GroundDistanceSqr(watch.position, position.Value) < watch.wanted.WatchRadiusSqr)
        commands.Writer(key).AppendToBuffer(watch.watcher,
                                            CBufferNearObject::Create(target, _currentHandlerVersion, info.ObjID, info.LayerID));
  });
}

void SNearProcess::OnCreate() {
  watchers_ = GetEntityQuery(QueryDesc().All<CObjInfo, CBufferWatchNearObject, CBufferNearObject>());
}

void SNearProcess::OnUpdate() {
  if (!passes_) passes_ = &GetWorld().GetOrCreateSystem<SCloseToTarget>();
  uint32_t version = passes_->CurrentHandleVersion();
  if (std::exchange(_processedVersion, version) == version) return;

  pairs_.clear();
  watchers_.ForEach([&](Entity watcher, const CObjInfo& info, Buffer<CBufferNearObject> records) {
    bool visible = Entities().HasComponent<CVisible>(watcher);
    // An index, since inserting may move the vector. The search from here on sees this watcher's
    // pairs alone.
    auto first = std::ptrdiff_t(pairs_.size());
    int kept = 0;
    // One pair per target, so double records tell once. If the latest pass is 5, a target recorded
    // in 4 and 5 gets both marks and nothing is told; in 4 alone it has gone far, in 5 alone it
    // has come near.
    for (CBufferNearObject record : records) {
      Event event = EventOf(Entities(), info, record);
      auto pair = std::find_if(pairs_.begin() + first, pairs_.end(), [&](const Pair& known) {
        return known.event.TargetObjId == event.TargetObjId && known.event.TargetLayer == event.TargetLayer;
      });
      if (pair == pairs_.end()) pair = pairs_.insert(pair, {watcher, event});
      // Nobody has heard yet of what the latest pass found.
      if (record.HandleVerison != version) {
        pair->wasNear = true;
      } else if (visible && event.TargetEntity) {
        pair->isNear = true;
        // Packs the kept records to the front. It can't get ahead of the reading, so nothing
        // unread is overwritten.
        records[kept++] = record;
      }
    }
    records.Resize(kept);
  });
  // A watcher that is removed by one who hears of it has said its last "far": no "near" may follow that.
  for (const Pair& pair : pairs_) {
    if (!pair.isNear || pair.wasNear || !Entities().Exists(pair.watcher)) continue;
    // An earlier listener may have removed the target since the pairs were made. Dropping its
    // record keeps the next pass from telling a "far".
    if (Entities().Exists(pair.event.TargetEntity)) Tell(pair.event, true);
    else Forget(Entities(), pair.watcher, pair.event.TargetEntity);
  }
  // Resize has already cut these records off, so CleanupNearObjects, called by a listener, doesn't
  // tell them a second time.
  for (const Pair& pair : pairs_)
    if (pair.wasNear && !pair.isNear) Tell(pair.event, false);
}

void SNearProcess::CleanupNearObjects(EntityManager& entities, Entity node) {
  const CObjInfo* watcher = entities.Find<CObjInfo>(node);
  if (!watcher || !entities.HasComponent<CBufferNearObject>(node)) return;
  std::vector<Event> events;
  for (const CBufferNearObject& record : entities.FindBuffer<CBufferNearObject>(node))
    events.push_back(EventOf(entities, *watcher, record));
  // The buffer goes before anyone hears, so a listener that cleans up the same node again finds
  // nothing left to tell.
  entities.RemoveComponent<CBufferNearObject>(node);
  for (const Event& event : events) Tell(event, false);
}

}  // namespace Velkin::BigSceneFx
