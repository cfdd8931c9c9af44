#pragma once
#include "scene/entities/IEntity.h"

namespace Velkin::Entities {

enum class ECollisionType : int32_t { None, Circle, Rect, Polygon };

// An area on the ground that stops those who walk into it. The walker needs this component too, of whatever type.
class VlkEntityCollision : public VlkEntityComponent {
  DESCRIBE(VlkEntityCollision, VlkEntityComponent)

 public:
  ECollisionType CollisionType = ECollisionType::None;  // a circle has the entity's radius; a polygon stops nobody
  bool IgnoreCollision = false;
  float CollisionWidth = 0, CollisionDepth = 0;  // of a rectangle: across and along the way that the entity faces

  // Whether the target, as wide as its radius, is in this area and not on its way out.
  bool IsCollision(const VlkEntityCollision& target) const;
};

struct VlkEntityCollisionExtensions {
  static bool CheckCollisionInfo(const IEntity* entity, const IEntity* target) {
    auto *area = ComponentOf<VlkEntityCollision>(entity), *walker = area ? ComponentOf<VlkEntityCollision>(target) : nullptr;
    return walker && area->IsCollision(*walker);
  }
  static bool GetIgnoreCollision(const IEntity* entity) {
    auto* own = ComponentOf<VlkEntityCollision>(entity);
    return own && own->IgnoreCollision;
  }
};

}  // namespace Velkin::Entities
