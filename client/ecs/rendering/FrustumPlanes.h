#pragma once
// A plane is (normal, distance), with a normal of unit length that points inwards.
#include <span>
#include <vector>

#include "ecs/Ecs.h"

namespace ECS {

class FrustumPlanes {
 public:
  enum class IntersectResult { Out, In, Partial };
  // Four planes, to be tested at once.
  struct PlanePacket4 {
    Vec4 Xs, Ys, Zs, Distances;
  };

  // Left, right, bottom, top, near, far. Throws unless there is room for exactly six.
  static void FromCamera(const host::Camera& camera, std::span<Vec4> planes);
  static IntersectResult Intersect(std::span<const Vec4> planes, const host::Bounds& box);
  static IntersectResult Intersect(std::span<const Vec4> planes, const Vec3& center, float radius);

  // Replaces the content of `packets`, whose memory serves again.
  static void BuildSOAPlanePackets(std::span<const Vec4> planes, std::vector<PlanePacket4>& packets);
  static void BuildSOAPlanePackets(std::span<const host::Plane> planes, std::vector<PlanePacket4>& packets);
  static IntersectResult Intersect2(std::span<const PlanePacket4> packets, const host::Bounds& box);
  static bool Intersect2NoPartial(std::span<const PlanePacket4> packets, const host::Bounds& box);
  static Vec4 dot4(const Vec4& xs, const Vec4& ys, const Vec4& zs, const Vec4& mx, const Vec4& my, const Vec4& mz) {
    return xs * mx + ys * my + zs * mz;
  }
};

}  // namespace ECS
