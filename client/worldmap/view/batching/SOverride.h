#pragma once
#include "host/entities/System.h"
#include "worldmap/scene/nodes/Components.h"

namespace Velkin::BigSceneFx {

// Lets the visible override areas act on batched instances: those in reach vanish, or fall, burn or blow away. The first area that
// reaches an instance has it for good. Five passes a second, at map level 2 only. The node world starts without it:
// see NodeWorldySystem::AddOverrideSystem.
class SOverride : public host::entities::System {
 public:
  static constexpr float UpdateInterval = 0.2f;
  static bool NeedRefresh;  // a group or an area has come since the last pass
  float LastUpdateTime = 0;

 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  struct Area {
    Vec3 position;
    COverrideArea settings;
  };
  struct CalculateBatchingOverrideJob;

  host::entities::Query _overrideAreaQuery, _batchingGroupQuery;
  std::vector<Area> _areas;
};

}  // namespace Velkin::BigSceneFx
