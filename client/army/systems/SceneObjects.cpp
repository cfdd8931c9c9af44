// Keeps scene objects in step with the entities of armies. They belong to the main thread, so these systems stay there.
#include "army/components/ArmyParts.h"
#include "army/components/CArmy.h"
#include "ecs/helper/EntityHelper.h"
#include "ecs/world/Systems.h"
#include "host/objects/GameObject.h"
#include "host/objects/Transform.h"

namespace ECS::Zarn {

using host::Transform;

// A map object's transform stands at the centre of its army.
template <bool kInWorld>
class CopyArmyTransform : public System {
  void OnCreate() override {
    QueryDesc armies = QueryDesc().All<CArmy, Translation, Rotation, Transform>();
    query_ = WakeFor(kInWorld ? armies.All<CCopyArmyWordTransform>() : armies.None<CCopyArmyWordTransform>());
  }

  void OnUpdate() override {
    // Scene objects lie scattered in memory: asked for all at once, they come side by side.
    query_.ForEach([](const Ref<Transform>& object) {
      if (object) {
        __builtin_prefetch(&object->LocalPosition());
        __builtin_prefetch(&object->Children());
      }
    });
    query_.ForEach([step = 2 * GetWorld().DeltaTime()](const Ref<Transform>& object, const CArmy& army, const Translation& at,
                                                       const Rotation& turn) {
      if (!object) return;
      Quat rotation = turn.Value;
      if (army.SmoothRotate && !HasFlag(army.LogicFlags, EArmyLogicFlags::IgnoreSmoothRotate))
        rotation = Math::Slerp(kInWorld ? object->Rotation() : object->LocalRotation(), rotation, step);
      const Vec3 centre = at.Value + rotation * army.GetBoundingSphere().Center;
      if (kInWorld) {
        object->Position(centre);
        object->Rotation(rotation);
      } else {
        object->LocalPose(centre, rotation, object->LocalScale());
      }
    });
  }

  Query query_;
};

class SCopyArmyTransform : public CopyArmyTransform<false> {};
REGISTER_SYSTEM(SCopyArmyTransform, .group = "LateSimulationSystemGroup");

class SCopyArmyWorldTransform : public CopyArmyTransform<true> {};
REGISTER_SYSTEM(SCopyArmyWorldTransform, .group = "LateSimulationSystemGroup");

// The scene object of an effect is active while neither its entity nor any above it is hidden.
class SSyncTransformVisible : public System {
  void OnCreate() override {
    trees_ = GetEntityQuery(QueryDesc().All<CVisible>().Any<ChildEntity, CCopyTransform>());
    WakeFor(QueryDesc().All<CCopyTransform, Transform>());
  }

  void OnUpdate() override {
    trees_.ForEachChunk([this](Chunk& chunk, int) {
      if (!chunk.DidChange<CVisible>(LastSystemVersion()) && !chunk.DidChange<CParentEntity>(LastSystemVersion())) return;
      for (int i = 0; i < chunk.Count(); ++i) Collect(chunk.Entities()[i]);
    });
    // Switching an object may call into anything, so not during the walk.
    for (Entity entity : found_)
      if (Transform* object = Entities().GetComponentObject<Transform>(entity))
        object->gameObject()->SetActive(EntityHelper::IsEntityVisible(entity, Entities()));
    found_.clear();
  }

  void Collect(Entity entity) {
    if (Entities().HasComponent<CCopyTransform>(entity)) found_.push_back(entity);
    for (const ChildEntity& child : Entities().FindBuffer<ChildEntity>(entity)) Collect(child.Value);
  }

  Query trees_;
  std::vector<Entity> found_;
};
REGISTER_SYSTEM(SSyncTransformVisible, .group = "EndInitSystemGroup", .after = {"SAssetConversion"});

}  // namespace ECS::Zarn
