/*
 * Finds the visible node under the view's central ray by testing its sphere, and reports only when
 * that node differs from the one of the run before. LastHitEntity carries the result between runs,
 * and the old node is told first that it is no longer hit.
 */
#include "worldmap/scene/nodes/SCentralRaycast.h"

#include "host/base/Guarded.h"
#include "util/math/MathUtil.h"
#include "worldmap/scene/nodes/CViewport.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"

namespace Velkin::BigSceneFx {

REGISTER_SYSTEM(SCentralRaycast, .world = kNodeWorld, .group = "InitializationSystemGroup", .after = {"SVisibleProcess"});

void SCentralRaycast::OnCreate() { _query = GetEntityQuery(host::entities::QueryDesc().All<CRaycast, CPos, CVisible>()); }

void SCentralRaycast::OnUpdate() {
  const CViewport& view = Entities().GetSingleton<CViewport>();
  if (!view.Enable || !view.EnableCentralRaycastTest) return;
  // The first that is hit, not the nearest. So close to the ground few nodes are visible.
  Entity hit;
  // Farther away than RAY_LENGTH the hit stays empty, which still lets the node hit last be
  // reported as left.
  if (view.ViewDist <= RAY_LENGTH) {
    _query.ForEach([&](Entity node, const CPos& position, const CRaycast& sphere) {
      if (!hit && Utils::MathUtil::RaySphereIntersect(view.CentralRay.origin, view.CentralRay.direction, position.Value,
                                                      sphere.Radius, RAY_LENGTH_SQR))
        hit = node;
    });
  }
  Entity before = std::exchange(LastHitEntity, hit);
  if (before == hit) return;
  Report(before, false);
  Report(hit, true);
}

void SCentralRaycast::Report(Entity node, bool isHit) const {
  // Called for an empty entity too, when nothing is or was hit; without a CObjInfo there is
  // nothing to report.
  if (const CObjInfo* info = Entities().Find<CObjInfo>(node))
    host::Guarded([&] { NodeHelper::OnNodeCentralRaycastHit(info->LayerID, info->ObjID, isHit); });
}

}  // namespace Velkin::BigSceneFx
