#pragma once
#include <vector>

#include "host/entities/System.h"

namespace Velkin::BigSceneFx {

// Picks the levels of detail of visible nodes. While the camera flies, only for those that have none.
class SLodGroup : public host::entities::System {
 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  host::entities::Query _lodGroupQuery, _viewLodAndDistQuery;
  const host::entities::Archetype* _eventArchettype = nullptr;
};

// Tells their owners in the next frame.
class SLodProcess : public host::entities::System {
 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  host::entities::Query events_;
  std::vector<host::entities::Entity> changed_;
};

}  // namespace Velkin::BigSceneFx
