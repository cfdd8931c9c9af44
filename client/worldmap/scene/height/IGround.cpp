/*
 * Finds where a ray comes down on the ground, either by walking over sampled heights or by a
 * physics query. The walk puts the ray and the ground below it into one upright plane and looks
 * for the first step in which they cross. The last hit is kept with its ray, which spares a
 * repeated ray the march.
 */
#include "worldmap/scene/height/IGround.h"

#include "host/physics/Physics.h"
#include "util/math/MathUtil.h"

namespace Velkin::BigSceneFx {

bool GroundImpl_Height::GetRayHitGroundPos(const host::Ray& ray, Vec3& hitPos) {
  auto same = [](const Vec3& a, const Vec3& b) { return Utils::MathUtil::Approximately(a, b, 1e-5f); };
  // A miss leaves the cache empty, so the same ray is marched again next time.
  if (!_lastHitPosCache || !same(ray.origin, _lastRay.origin) || !same(ray.direction, _lastRay.direction)) {
    _lastRay = ray;
    _lastHitPosCache = March(ray);
  }
  if (_lastHitPosCache) hitPos = *_lastHitPosCache;
  return _lastHitPosCache.has_value();
}

std::optional<Vec3> GroundImpl_Height::March(const host::Ray& ray) const {
  // A ray that all but grazes the ground would be followed for ever.
  constexpr float kMostSteps = 100'000;
  const Vec3& origin = ray.origin;
  float down = -ray.direction.y;
  if (!(origin.y > SceneMinHeight && down > 0)) return {};

  // From here on in the upright plane of the ray: how far along the ground from below `near`, and how high.
  Vec3 near = origin.y > SceneMaxHeight ? ray.Point((origin.y - SceneMaxHeight) / down) : origin;
  // From (0, 400, 7) along (1, -1, 0), `near` is (275, 125, 7) and the stretch is (300, -300, 0).
  // Ground at 105 is then met 20 along, at x = 295.
  Vec3 stretch = ray.direction * ((origin.y - SceneMinHeight) / down);
  float span = std::hypot(stretch.x, stretch.z);
  // Straight down, one query is enough. It puts the ground's height into `near`, and ground above
  // the origin is no hit.
  if (span <= 1e-5f) return _hi->GetHeight(near) && near.y <= origin.y ? std::optional(near) : std::nullopt;
  if (!std::isfinite(span)) return {};
  Vec3 ahead = Vec3(stretch.x, 0, stretch.z) / span;
  Vec2 p1{0, near.y}, p2{span, near.y + stretch.y};
  float length = glm::distance(p1, p2);

  std::optional<Vec2> previous;
  for (float step = 0, last = std::min(std::ceil(span / StepDist), kMostSteps); step <= last; ++step) {
    Vec3 sample = near + ahead * (step * StepDist);
    // Puts the ground's height into `sample.y`. Failures before the first ground are skipped,
    // since the ray may still come over the map.
    if (!_hi->GetHeight(sample)) {
      if (previous) break;  // the ray has left the map
      continue;
    }
    Vec2 ground{step * StepDist, sample.y};
    if (auto met = previous ? IntersectSegment(p1, p2, length, *previous, ground) : std::nullopt) {
      Vec3 hit = near + ahead * met->x;
      hit.y = met->y;
      _hi->GetHeight(hit);
      return hit;
    }
    previous = ground;
  }
  return {};
}

std::optional<Vec2> GroundImpl_Height::IntersectSegment(Vec2 p1, Vec2 p2, float length, Vec2 p3, Vec2 p4) {
  if (p1 == p2 || p3 == p4) return {};
  if (p1 == p3 || p1 == p4) return p1;
  if (p2 == p3 || p2 == p4) return p2;
  Vec2 u = (p2 - p1) / length;
  auto side = [&](Vec2 p) { return (p.y - p1.y) * u.x - (p.x - p1.x) * u.y; };
  float b = side(p3), c = side(p4);
  if ((b < 0) == (c < 0)) return {};
  // One of `b` and `c` is negative and the other isn't, so `c - b` can't be 0. With p1 (0, 0), p2
  // (4, 0), p3 (1, -1) and p4 (3, 3), `t` is 3 + 3 * (1 - 3) / 4 = 1.5.
  float t4 = glm::dot(p4 - p1, u), t = t4 + c * (glm::dot(p3 - p1, u) - t4) / (c - b);
  if (t < 0 || t > length) return {};
  return p1 + u * t;
}

bool GroundImpl_Collider::GetRayHitGroundPos(const host::Ray& ray, Vec3& hitPos) {
  constexpr int kGroundLayer = 12;
  host::RaycastHit hit;
  if (!host::Physics::Raycast(ray, hit, RayDist, 1 << kGroundLayer)) return false;
  hitPos = hit.point;
  return true;
}

}  // namespace Velkin::BigSceneFx
