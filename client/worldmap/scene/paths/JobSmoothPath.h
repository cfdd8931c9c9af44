#pragma once
#include "host/entities/EntityManager.h"
#include "worldmap/scene/paths/BezierPathCache.h"

namespace ECS::Zarn {

// Turns timed points into a path to follow: those that all but repeat their neighbour go, each gets its heading, and curved
// roads are laid in.
struct JobSmoothPath {
  static constexpr float MinRotLimit = 0.02f;  // squared, on the ground

  std::vector<PathPoint> PathPoints;
  std::vector<const BlobBezierPath*> SubBeziers;  // for each, the road that starts there, or none

  std::vector<PathPoint> SmoothedPathPoints;
  std::vector<Bezier3ControlPoint> ControlPoints;  // one for each of these
  bool IsBezier = false;

  void Execute();
  // Gives the entity the result in place of the path that it has.
  void Store(host::entities::EntityManager& entities, host::entities::Entity entity) const;
};

}  // namespace ECS::Zarn
