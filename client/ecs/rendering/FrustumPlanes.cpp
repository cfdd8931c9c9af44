/*
 * Tells whether boxes and spheres lie inside, outside or across a set of planes, and takes such
 * planes from a camera. A shape is out as soon as one plane has it wholly behind, and in only if
 * it is wholly before each of them. The test exists for single planes and for packets of four,
 * which must be built first and can then serve for many boxes.
 */
#include "ecs/rendering/FrustumPlanes.h"

#include "ecs/world/Math.h"
#include "host/draw/Camera.h"
#include "host/objects/Transform.h"

namespace ECS {
namespace {

using Packet = FrustumPlanes::PlanePacket4;
using Result = FrustumPlanes::IntersectResult;

Vec4 Packed(const Vec4& plane) { return plane; }
Vec4 Packed(const host::Plane& plane) { return {plane.normal, plane.distance}; }

template <class Plane>
void Pack(std::span<const Plane> planes, std::vector<Packet>& packets) {
  // Spare lanes get a plane so far away that it refuses nothing.
  packets.assign((planes.size() + 3) / 4, {Vec4(1), Vec4(0), Vec4(0), Vec4(32786)});
  // Six planes make two packets: plane 5 goes to lane 1 of the second, whose lanes 2 and 3 stay
  // spare.
  for (size_t i = 0; i < planes.size(); ++i) {
    Packet& packet = packets[i / 4];
    Vec4 plane = Packed(planes[i]);
    int lane = int(i % 4);
    packet.Xs[lane] = plane.x;
    packet.Ys[lane] = plane.y;
    packet.Zs[lane] = plane.z;
    packet.Distances[lane] = plane.w;
  }
}

}  // namespace

std::array<Vec4, 6> Math::CalcFrustumPlanes(const host::Camera& camera) {
  std::array<Vec4, 6> planes;
  std::ranges::transform(camera.FrustumPlanes(), planes.begin(), [](const host::Plane& plane) { return Packed(plane); });
  return planes;
}

void FrustumPlanes::FromCamera(const host::Camera& camera, std::span<Vec4> planes) {
  if (planes.size() != 6) throw std::invalid_argument("The argument planes does not have the expected length 6.");
  // The side planes are kept as the camera gives them; the last two are replaced below from its
  // place and clip distances.
  std::ranges::copy(Math::CalcFrustumPlanes(camera), planes.begin());
  // Taken from the projection, the far plane is the difference of two nearly equal rows.
  const host::Transform& place = *camera.transform();
  Vec3 forward = place.Forward();
  // How far the eye lies along the view, measured from the origin. With the eye at 10, near 0.5
  // and far 100, the distances become -10.5 and 110; a point at 20 is then 9.5 inside the near
  // plane and 90 inside the far one.
  float eye = glm::dot(forward, place.Position());
  planes[4] = {forward, -eye - camera.NearClip()};
  planes[5] = {-forward, eye + camera.FarClip()};
}

Result FrustumPlanes::Intersect(std::span<const Vec4> planes, const host::Bounds& box) {
  bool whole = true;
  for (const Vec4& plane : planes) {
    // The reach is how far the box extends from its center along the normal. With distance -1 and
    // reach 2 the box crosses the plane, so it is neither out nor whole. One that only touches
    // from outside counts as out.
    float distance = glm::dot(Vec3(plane), box.center) + plane.w, reach = glm::dot(box.extents, host::Abs(plane));
    if (distance + reach <= 0) return Result::Out;
    whole &= distance > reach;
  }
  return whole ? Result::In : Result::Partial;
}

Result FrustumPlanes::Intersect(std::span<const Vec4> planes, const Vec3& center, float radius) {
  bool whole = true;
  for (const Vec4& plane : planes) {
    float distance = glm::dot(Vec3(plane), center) + plane.w;
    // Unlike a box, a sphere that just touches the plane from outside is still partial.
    if (distance < -radius) return Result::Out;
    whole &= distance > radius;
  }
  return whole ? Result::In : Result::Partial;
}

void FrustumPlanes::BuildSOAPlanePackets(std::span<const Vec4> planes, std::vector<Packet>& packets) { Pack(planes, packets); }
void FrustumPlanes::BuildSOAPlanePackets(std::span<const host::Plane> planes, std::vector<Packet>& packets) {
  Pack(planes, packets);
}

// Gives the same answer as Intersect, but counts over all lanes instead of leaving early, so the
// inner loop has no branches.
Result FrustumPlanes::Intersect2(std::span<const Packet> packets, const host::Bounds& box) {
  const Vec3 &c = box.center, &e = box.extents;
  int out = 0, in = 0;
  for (const Packet& packet : packets) {
    const float *x = &packet.Xs.x, *y = &packet.Ys.x, *z = &packet.Zs.x, *d = &packet.Distances.x;
    for (int i = 0; i < 4; ++i) {
      float distance = x[i] * c.x + y[i] * c.y + z[i] * c.z + d[i];
      float reach = std::fabs(x[i]) * e.x + std::fabs(y[i]) * e.y + std::fabs(z[i]) * e.z;
      out += distance + reach <= 0;
      in += distance > reach;
    }
  }
  // The spare lanes count too: two packets need 8 hits to be in, though only six planes were
  // given.
  return out ? Result::Out : in == 4 * int(packets.size()) ? Result::In : Result::Partial;
}

bool FrustumPlanes::Intersect2NoPartial(std::span<const Packet> packets, const host::Bounds& box) {
  return Intersect2(packets, box) != Result::Out;
}

}  // namespace ECS
