/*
 * Decides whether an area stops a walker: the walker has to touch it, with its own radius added,
 * and must not be heading out. Everything is measured on the ground, and an entity's own area
 * doesn't stop it.
 */
#include "scene/moving/VlkEntityCollision.h"

#include "scene/moving/VlkEntityMoveTo.h"

using namespace Velkin::Scenes::Base;

namespace Velkin::Entities {

bool VlkEntityCollision::IsCollision(const VlkEntityCollision& target) const {
  const IEntity &own = *Entity(), &walker = *target.Entity();
  bool circle = CollisionType == ECollisionType::Circle;
  if ((!circle && CollisionType != ECollisionType::Rect) || IgnoreCollision || own.ID() == walker.ID()) return false;
  Vec3 outwards = host::Flat(walker.Position() - own.Position());
  auto heading = [&] { return VlkEntityMoveToExtensions::GetWillMoveDir(&walker); };
  if (circle) {
    if (own.CollisionRadius() + walker.CollisionRadius() < glm::length(outwards)) return false;
    float inwards = glm::dot(heading(), host::Normalized(-outwards));
    // A heading more than about 73 degrees off the way to the centre passes by; 45 degrees off
    // gives 0.707 and is stopped.
    return inwards > 0.3f && inwards < 1;
  }

  Vec3 front = host::Normalized(host::Flat(own.Orientation())), side(front.z, 0, -front.x);
  float along = glm::dot(outwards, front), across = glm::dot(outwards, side), radius = walker.CollisionRadius();
  if (front == Vec3(0) || std::fabs(along) > CollisionDepth / 2 + radius || std::fabs(across) > CollisionWidth / 2 + radius)
    return false;
  // The way out is away from the middle of the square at the walker's end.
  Vec3 longAxis = CollisionWidth > CollisionDepth ? side : front;
  // For 6 by 2 the two middles lie 2 from the centre on the long axis.
  Vec3 middle = longAxis * (std::fabs(CollisionWidth - CollisionDepth) / 2 * (glm::dot(outwards, longAxis) > 0 ? 1.0f : -1.0f));
  // A walker without a heading gives 0 and counts as blocked.
  return glm::dot(heading(), host::Normalized(middle - outwards)) >= 0;
}

}  // namespace Velkin::Entities
