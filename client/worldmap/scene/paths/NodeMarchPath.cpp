/*
 * Turns a march's route into the timed path that a node follows. Passed points shrink to a single
 * start, each point ahead adds a leg, and JobSmoothPath refines the result before it is stored on
 * the entity.
 */
#include "worldmap/scene/paths/NodeMarchPath.h"

#include "game/TimeMod.h"
#include "host/base/Clock.h"
#include "worldmap/scene/nodes/Components.h"
#include "worldmap/scene/paths/JobSmoothPath.h"

namespace ECS::Zarn {

bool SetupNodeMarchPath(host::entities::Entity entity, const Velkin::BigSceneFx::MarchPath& marchPath,
                        host::entities::EntityManager& entities) {
  const auto& route = marchPath.RoutePosList();
  const auto* at = entities.Find<Velkin::BigSceneFx::CPos>(entity);
  if (marchPath.IsStay || route.size() < 2 || !at) return false;

  // Shared by all calls, so two must not overlap. Both lists still hold the last route and are
  // reset first.
  static JobSmoothPath job;
  job.PathPoints.assign(1, {.Pos = at->Value});
  job.SubBeziers.assign(1, nullptr);
  int64_t now = SlgGame::TimeMod::Inst().GetServerTimeMS();
  for (const BPVector3& point : route) {
    // Subtracted as doubles first: a float has too few digits for a server time in milliseconds.
    auto time = float((double(point.reachTime) - double(now)) * 0.001);
    if (point.reachTime <= now) {
      // Each passed point overwrites the start, so the latest remains, with a time of zero or
      // below.
      job.PathPoints[0] = {.Time = time, .Pos = point.pos};
      continue;
    }
    const BlobBezierPath* road = point.bezier ? BezierPathCache::GetOrAddPath(*point.bezier, point.bezierReverse) : nullptr;
    // The road belongs to the leg that ends at this point, so it goes into the slot of the point
    // before.
    job.SubBeziers.back() = road;
    if (&point == &route.front()) {
      Vec3 way = at->Value - point.pos;
      way.y = 0;
      float length = glm::length(way);
      Vec3 from = road ? road->StartPos : length > 1e-5f ? point.pos - way / length * point.duration : point.pos;
      job.PathPoints[0] = {.Time = time - point.duration, .Pos = from};
    }
    job.PathPoints.push_back({.Time = time, .Pos = road ? road->EndPos : point.pos});
    // Keeps one slot for each point; the last stays empty.
    job.SubBeziers.push_back(nullptr);
  }
  if (job.PathPoints.size() < 2) return false;

  job.Execute();
  job.Store(entities, entity);
  entities.AddComponentData(entity, Velkin::BigSceneFx::CMovingState{.Since = host::Clock::RealTime()});
  return true;
}

}  // namespace ECS::Zarn
