#pragma once
// Trees of entities, and ways to end them. Both ends of a link outlast their entity, until SChildLifeCycle has seen to
// the other end. Make links with EntityHelper::AddChildEntity.
#include "ecs/Ecs.h"

namespace ECS {

struct ChildEntity {
  static constexpr int kInlineCapacity = 1;
  static constexpr bool kCleanUp = true;
  static ChildEntity Create(Entity child) { return {child}; }
  void EntityFields(EntityVisitor visit) { visit(Value); }

  Entity Value;
};

struct CParentEntity {
  static constexpr bool kCleanUp = true;
  static CParentEntity Create(Entity parent) { return {parent}; }
  void EntityFields(EntityVisitor visit) { visit(Value); }

  Entity Value;
};

// All descendants take this entity's matrix as their own.
struct CTransfromHierarchyRoot {};
// The entity's scene object stands where the entity does: by its local values, or by those in the world.
struct CCopyTransform {};
struct CCopyWorldTransform {};

struct CDelayDestroy {
  static CDelayDestroy Create(float delay) { return {delay}; }

  float DelayTime = 0, ElapsedTime = 0;
};

// Destroys the entity once no particle system is left in its tree.
struct CDestroyEffect {
  static CDestroyEffect Create() { return {}; }
};

}  // namespace ECS
