#pragma once
#include <vector>

#include "host/entities/System.h"
#include "worldmap/scene/nodes/Components.h"

namespace Velkin::BigSceneFx {

class SCellCulling;

// Decides which nodes are visible. Those that are, are looked at in every pass; hidden ones when their cell has its turn, all
// within 16 passes. While the camera moves or zooms there are two passes a second, else one a frame.
class SViewportCulling : public host::entities::System {
 public:
  static constexpr float CullingInterval = 0.2f, MarchLineCullingInterval = 0.5f, CulingIntervalWhenMoving = 0.5f;
  // The next pass comes at once, and takes all cells.
  static bool ForceCullingNextFrame;

 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  using Query = host::entities::Query;

  const host::entities::Archetype* eventArchetype_ = nullptr;
  SCellCulling* cells_ = nullptr;
  Query _forceVisibleQuery, _forceInVisibleQuery;  // of nodes and march lines alike
  Query _inQueryCulling, _outQueryCullingPerframe, _outQueryCullingPerInterval, _marchlineQueryCulling;
  uint32_t _lastVisibleCellDataVersion = 0;
  size_t _cellIndexIterator = 0;
  float _lastUpdateTime = 0;
};

// Tells the layers what the last frame's culling changed.
class SVisibleProcess : public host::entities::System {
 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  host::entities::Query events_;
  std::vector<Entity> changed_;
};

}  // namespace Velkin::BigSceneFx
