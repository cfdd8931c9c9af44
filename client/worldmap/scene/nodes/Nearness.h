#pragma once
// A node can watch layers, and learns when one of their nodes comes within its radius and leaves it. Both must be visible.
#include <vector>

#include "host/entities/System.h"
#include "worldmap/scene/nodes/Components.h"

namespace Velkin::BigSceneFx {

// Once a second, appends to each watcher's list what is near it now.
class SCloseToTarget : public host::entities::System {
 public:
  static constexpr float UpdateInterval = 1;

  uint32_t CurrentHandleVersion() const { return _currentHandlerVersion; }  // the number of the last pass

 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  struct Watch {
    Entity watcher;
    int64_t objId;
    Vec3 position;
    CBufferWatchNearObject wanted;
  };

  host::entities::Query _watcherQuery, _targetQuery;
  std::vector<Watch> watches_;
  uint32_t _currentHandlerVersion = 0;
  double _lastUpdateTime = 0;
};

// Compares that with the pass before, and tells both sides of each change.
class SNearProcess : public host::entities::System {
 public:
  struct NearChangedEvent {
    int32_t WatcherLayer = 0;
    int64_t WatcherObjId = 0;
    int32_t TargetLayer = 0;
    int64_t TargetObjId = 0;
    Entity TargetEntity;

    static NearChangedEvent Create(int32_t watchLayer, int64_t watchObjId, int32_t targetLayer, int64_t targetObjId,
                                   Entity targetEntity) {
      return {watchLayer, watchObjId, targetLayer, targetObjId, targetEntity};
    }
    int64_t GetKey() const { return int64_t(uint64_t(WatcherObjId) << 32 | uint32_t(TargetObjId)); }
  };

  // Ends every nearness of a watcher that goes.
  static void CleanupNearObjects(host::entities::EntityManager& entities, Entity node);

 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  struct Pair {
    Entity watcher;
    NearChangedEvent event;
    bool wasNear = false, isNear = false;
  };

  host::entities::Query watchers_;
  SCloseToTarget* passes_ = nullptr;
  std::vector<Pair> pairs_;
  uint32_t _processedVersion = 0;
};

}  // namespace Velkin::BigSceneFx
