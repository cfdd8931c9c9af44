// Between the screen and rectangles.
#include "host/canvas/RectTransform.h"
#include "host/draw/Camera.h"

namespace host {

bool RectTransform::ScreenToWorld(const Vec2& screen, const Camera* camera, Vec3& point) const {
  // Without a camera, world units are pixels, and the ray runs straight along z from far in front.
  Ray ray = camera ? camera->ScreenPointToRay(screen) : Ray{Vec3(screen, -1000), {0, 0, 1}};
  const Mat4& world = World();
  Vec3 normal = glm::cross(Vec3(world[0]), Vec3(world[1]));
  float slope = glm::dot(normal, ray.direction);
  // The ray runs along the plane, or the rectangle is scaled to nothing and has no normal.
  if (std::abs(slope) < 1e-12f) return false;
  // The normal needn't have length 1, since its length cancels out in the division.
  float distance = glm::dot(normal, Vec3(world[3]) - ray.origin) / slope;
  if (distance < 0) return false;
  point = ray.Point(distance);
  return true;
}

bool RectTransform::ScreenToLocal(const Vec2& screen, const Camera* camera, Vec2& point) const {
  Vec3 world;
  if (!ScreenToWorld(screen, camera, world)) return false;
  point = Vec2(InverseTransformPoint(world));
  return true;
}

bool RectTransform::Contains(const Vec2& screen, const Camera* camera) const {
  Vec2 point;
  // `point` is read only if the conversion succeeded, as it is left unset otherwise.
  return ScreenToLocal(screen, camera, point) && rect_.Contains(point);
}

Vec2 RectTransform::WorldToScreen(const Camera* camera, const Vec3& point) {
  return camera ? Vec2(camera->WorldToScreenPoint(point)) : Vec2(point);
}

}  // namespace host
