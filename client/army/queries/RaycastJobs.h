#pragma once
// Rays against spheres. The direction has length 1. A job only improves on the results that it holds.
//
//   Entity hit = RunRaycast(JobRaycastEntity{origin, direction}, query).HitEntity;
#include <limits>

#include "ecs/Ecs.h"
#include "host/entities/Query.h"

namespace ECS::Zarn {

template <class Job>
Job RunRaycast(Job job, const Query& query) {
  query.ForEachChunk([&job](Chunk& chunk, int) { job.Execute(chunk); });
  return job;
}

// Of the armies that can be clicked, the lowest PickPriority wins, and then the one nearest to HitPoint.
struct JobRaycastArmy {
  void Execute(Chunk& chunk);

  Vec3 RayOrigin, RayDirection, HitPoint;
  int64_t HitArmyId = 0;
  float HitArmySqrDist = std::numeric_limits<float>::max();  // on the ground, and not squared
  int32_t HitPriority = std::numeric_limits<int32_t>::max();
};

// All that can be clicked, as far as there is room.
struct JobRaycastArmys {
  void Execute(Chunk& chunk);

  Vec3 RayOrigin, RayDirection, HitPoint;
  float RadiusExpand = 0;
  std::span<int64_t> HitArmyId;
  int32_t HitArmyCount = 0;
};

// The sub-matrix nearest to the ray's origin.
struct JobRaycastArmyMatrix {
  void Execute(Chunk& chunk);

  Vec3 RayOrigin, RayDirection;
  Entity HitArmy;
  float HitArmySqrDist = std::numeric_limits<float>::max();
};

// The entity nearest to the ray's origin. Its sphere lies about its translation, whatever its bounds say.
struct JobRaycastEntity {
  void Execute(Chunk& chunk);

  Vec3 RayOrigin, RayDirection;
  Entity HitEntity;
  float HitEntitySqrDist = std::numeric_limits<float>::max();
};

}  // namespace ECS::Zarn
