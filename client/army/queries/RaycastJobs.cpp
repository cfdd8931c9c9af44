/*
 * Tests a ray against the bounding spheres in a chunk and records hits in the job itself. Each
 * Execute supplies a way to get a row's sphere and a way to judge a hit, and Scan joins the two.
 * Results carry over from chunk to chunk, so one job object must see the chunks in turn, as in
 * RunRaycast.
 */
#include "army/queries/RaycastJobs.h"

#include "army/components/ArmyParts.h"
#include "army/components/CArmy.h"
#include "army/queries/ArmyHelper.h"
#include "ecs/rendering/RenderComponents.h"
#include "ecs/world/Math.h"
#include "host/entities/Transforms.h"

namespace ECS::Zarn {
namespace {

// Calls `hit(row, center, squared distance from the ray's origin)` for each sphere that the ray meets.
template <class Job, class SphereOf, class Hit>
void Scan(const Job& job, const Chunk& chunk, SphereOf sphereOf, Hit hit) {
  for (int row = 0; row < chunk.Count(); ++row) {
    BoundingSphere sphere = sphereOf(row);
    float square;
    if (Math::RaycastSphere(job.RayOrigin, job.RayDirection, sphere.Center, sphere.Radius, square)) hit(row, sphere.Center, square);
  }
}

BoundingSphere Placed(const BoundingSphere& sphere, const Chunk& chunk, int row) {
  // InWorld is given no scale here, in contrast to the spheres of JobRaycastEntity.
  return InWorld(sphere, chunk.Read<Translation>()[row].Value, chunk.Read<Rotation>()[row].Value);
}

template <class Job, class Hit>
void ScanArmies(const Job& job, const Chunk& chunk, float radiusExpand, Hit hit) {
  // A component belongs to a whole chunk, so one test settles it for its rows.
  if (!chunk.Has<CArmyClick>()) return;
  const CArmy* armies = chunk.Read<CArmy>();
  auto sphereOf = [&](int row) {
    const BoundingSphere& own = armies[row].GetBoundingSphere();
    return Placed({own.Center, own.Radius + radiusExpand}, chunk, row);
  };
  Scan(job, chunk, sphereOf, [&](int row, const Vec3& center, float) { hit(armies[row], center); });
}

// The returned function holds references to the chunk and to the job's fields, and is for use
// within one Execute. Of two equal distances the first found stays.
auto KeepNearest(const Chunk& chunk, Entity& nearest, float& nearestSquare) {
  return [&](int row, const Vec3&, float square) {
    if (square < nearestSquare) {
      nearest = chunk.Entities()[row];
      nearestSquare = square;
    }
  };
}

}  // namespace

void JobRaycastArmy::Execute(Chunk& chunk) {
  ScanArmies(*this, chunk, 0, [&](const CArmy& army, const Vec3& center) {
    float distance = Math::DistanceXZ(center, HitPoint);
    // Pairs compare the priority first: priority 1 at distance 9 beats priority 2 at distance 1.
    if (std::pair(army.PickPriority, distance) < std::pair(HitPriority, HitArmySqrDist)) {
      HitArmyId = army.Id;
      HitArmySqrDist = distance;
      HitPriority = army.PickPriority;
    }
  });
}

void JobRaycastArmys::Execute(Chunk& chunk) {
  auto hasRoom = [&] { return size_t(HitArmyCount) < HitArmyId.size(); };
  if (!hasRoom()) return;
  ScanArmies(*this, chunk, RadiusExpand, [&](const CArmy& army, const Vec3&) {
    // Room is tested again because the span can fill up in the middle of a chunk.
    if (hasRoom()) HitArmyId[size_t(HitArmyCount++)] = army.Id;
  });
}

void JobRaycastArmyMatrix::Execute(Chunk& chunk) {
  const CArmySubMatrix* matrices = chunk.Read<CArmySubMatrix>();
  Scan(
      *this, chunk, [&](int row) { return Placed(matrices[row].Bounds, chunk, row); }, KeepNearest(chunk, HitArmy, HitArmySqrDist));
}

void JobRaycastEntity::Execute(Chunk& chunk) {
  const Translation* places = chunk.Read<Translation>();
  const Scale* scales = chunk.Read<Scale>();
  const CBounds* bounds = chunk.Read<CBounds>();
  // A radius of 2 at scale 3 gives a sphere of radius 6.
  auto sphereOf = [&](int row) { return BoundingSphere{places[row].Value, bounds[row].Radius * scales[row].Value}; };
  Scan(*this, chunk, sphereOf, KeepNearest(chunk, HitEntity, HitEntitySqrDist));
}

}  // namespace ECS::Zarn
