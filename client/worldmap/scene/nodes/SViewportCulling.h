#pragma once
#include <vector>

#include "host/entities/System.h"
#include "worldmap/scene/nodes/Components.h"

namespace Velkin::BigSceneFx {

class SCellCulling;

// Decides which nodes are visible: those that are, and those whose cell is in view. Where neither the view nor they have moved, that
// can wait a while.
class SViewportCulling : public host::entities::System {
 public:
  static constexpr float CullingInterval = 0.2f, MarchLineCullingInterval = 0.5f;
  // The next pass looks at all of them.
  static bool ForceCullingNextFrame;

 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  using Query = host::entities::Query;

  const host::entities::Archetype* eventArchetype_ = nullptr;
  SCellCulling* cells_ = nullptr;
  Query _forceVisibleQuery, _forceInVisibleQuery;  // of nodes and march lines alike
  Query _inQueryCulling, _outQueryCulling, _marchlineQueryCulling;
  uint32_t _lastVisibleCellDataVersion = 0;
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
