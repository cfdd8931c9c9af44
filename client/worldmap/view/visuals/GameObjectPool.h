#pragma once
#include "host/objects/GameObject.h"

namespace Velkin::BigSceneFx::View {

// Bare scene objects, as roots for a map object's visuals and widgets. They outlive scene loads.
struct GameObjectPool {
  // The pool adds nothing: the types keep apart what their users have equipped differently.
  enum class EType : int32_t { Empty, WithClickInfo, CollapsibleNode, WithClickInfoAndBoxCollider };
  static int AllocatedCount;

  static host::GameObject* Get(EType type);
  static host::GameObject* Get(const host::Vec3& postion, EType type);
  // With an id other than 0 it serves again only once that map object's entity is gone, which may still follow it.
  static void Release(host::GameObject* go, EType type, int64_t objId);
  static void DestroyEntity(int64_t objId);
  static void Dispose();
};

}  // namespace Velkin::BigSceneFx::View
