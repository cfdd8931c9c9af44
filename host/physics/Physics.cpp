/*
 * Every query here runs through one loop over the enabled colliders, which hands its caller each
 * hit and takes back the distance still worth searching. The single queries cut that distance to
 * the latest hit, so what is left at the end is the nearest one. The queries for several hits put
 * them in order of distance.
 */
#include "host/physics/Physics.h"

#include <algorithm>

#include "host/objects/GameObject.h"
#include "host/physics/Collider.h"

namespace host {
namespace {

// `found` is told of each hit, and answers how far to look from then on.
template <class Found>
void Cast(const Ray& ray, float radius, float distance, uint32_t layers, Found found) {
  // With length 1, distances come out in world units, as Collider::Cast needs.
  Ray unit{ray.origin, glm::normalize(ray.direction)};
  for (Collider* collider : Collider::All()) {
    RaycastHit hit;
    if ((layers >> collider->gameObject()->Layer() & 1) && collider->Cast(unit, radius, distance, hit)) distance = found(hit);
  }
}

}  // namespace

bool Physics::Raycast(const Ray& ray, RaycastHit& hit, float distance, uint32_t layers) {
  return SphereCast(ray, 0, hit, distance, layers);
}

bool Physics::SphereCast(const Ray& ray, float radius, RaycastHit& hit, float distance, uint32_t layers) {
  // Cleared first, so that a miss leaves the collider null and gives false.
  hit = {};
  Cast(ray, radius, distance, layers, [&](const RaycastHit& nearer) { return (hit = nearer).distance; });
  return hit.collider;
}

int Physics::RaycastAll(const Ray& ray, std::span<RaycastHit> hits, float distance, uint32_t layers) {
  if (hits.empty()) return 0;
  size_t count = 0;
  Cast(ray, 0, distance, layers, [&](const RaycastHit& hit) {
    // Once full, the farthest gives way: with 979.5 and 999.5 held, a hit at 989.5 replaces the
    // second and becomes the new limit.
    count = std::min(count + 1, hits.size());
    size_t at = count - 1;
    for (; at > 0 && hits[at - 1].distance > hit.distance; --at) hits[at] = hits[at - 1];
    hits[at] = hit;
    return count == hits.size() ? hits.back().distance : distance;
  });
  return int(count);
}

std::vector<RaycastHit> Physics::RaycastAll(const Ray& ray, float distance, uint32_t layers) {
  return SphereCastAll(ray, 0, distance, layers);
}

std::vector<RaycastHit> Physics::SphereCastAll(const Ray& ray, float radius, float distance, uint32_t layers) {
  std::vector<RaycastHit> hits;
  Cast(ray, radius, distance, layers, [&](const RaycastHit& hit) {
    hits.push_back(hit);
    return distance;
  });
  // Hits at equal distance keep the order of Collider::All.
  std::ranges::stable_sort(hits, {}, &RaycastHit::distance);
  return hits;
}

}  // namespace host
