#pragma once
// Asks what lies along a ray, among the colliders that are switched on, where they stand at this moment. Nothing collides
// by itself. A ray doesn't hit a collider that it starts in, nor the back of a triangle. Main thread only.
#include <limits>
#include <span>
#include <vector>

#include "host/base/Math.h"

namespace host {

class Collider;

struct RaycastHit {
  Collider* collider = nullptr;
  Vec3 point{0};
  float distance = 0;  // that the ray, or the sphere's centre, has gone
};

class Physics {
 public:
  static constexpr float kEndless = std::numeric_limits<float>::infinity();
  // One bit a layer. Layer 2 is for what rays pass through.
  static constexpr uint32_t kDefaultLayers = ~(1u << 2);

  // The nearest hit.
  static bool Raycast(const Ray& ray, RaycastHit& hit, float distance = kEndless, uint32_t layers = kDefaultLayers);
  static bool SphereCast(const Ray& ray, float radius, RaycastHit& hit, float distance = kEndless,
                         uint32_t layers = kDefaultLayers);

  // One hit a collider, the nearest first. With `hits`: as many as fit, and their number.
  static int RaycastAll(const Ray& ray, std::span<RaycastHit> hits, float distance = kEndless, uint32_t layers = kDefaultLayers);
  static std::vector<RaycastHit> RaycastAll(const Ray& ray, float distance = kEndless, uint32_t layers = kDefaultLayers);
  static std::vector<RaycastHit> SphereCastAll(const Ray& ray, float radius, float distance = kEndless,
                                               uint32_t layers = kDefaultLayers);
};

}  // namespace host
