// Scene objects belong to the main thread, so these three stay there.
#include "ecs/world/Links.h"
#include "ecs/world/Systems.h"
#include "host/objects/Transform.h"

namespace ECS {

using host::Transform;

// Serves entities without a scale of their own. LocalPose takes position, rotation and scale
// together, so the object's present local scale is handed back to it unchanged.
class SCopyTransformTR : public System {
  void OnCreate() override {
    // Leaving out Scale keeps this query apart from that of SCopyTransformTRS; otherwise both
    // systems would write the same object.
    query_ = WakeFor(QueryDesc().All<CCopyTransform, Translation, Rotation, Transform>().None<Scale, NonUniformScale>());
  }

  void OnUpdate() override {
    query_.ForEach([](const Ref<Transform>& object, const Translation& at, const Rotation& turn) {
      if (object) object->LocalPose(at.Value, turn.Value, object->LocalScale());
    });
  }

  Query query_;
};
REGISTER_SYSTEM(SCopyTransformTR, .group = "LateSimulationSystemGroup", .after = {"SAttachment"});

// The entity's single scale replaces whatever the object had, spread over three axes: 2 becomes
// (2, 2, 2).
class SCopyTransformTRS : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CCopyTransform, Translation, Rotation, Scale, Transform>()); }

  void OnUpdate() override {
    query_.ForEach([](const Ref<Transform>& object, const Translation& at, const Rotation& turn, const Scale& scale) {
      if (object) object->LocalPose(at.Value, turn.Value, Vec3(scale.Value));
    });
  }

  Query query_;
};
REGISTER_SYSTEM(SCopyTransformTRS, .group = "LateSimulationSystemGroup", .after = {"SAttachment"});

class SCopyWorldTransformTRS : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CCopyWorldTransform, Translation, Rotation, Scale, Transform>()); }

  void OnUpdate() override {
    query_.ForEach([](const Ref<Transform>& object, const Translation& at, const Rotation& turn, const Scale& scale) {
      if (!object) return;
      // Position and rotation are set in world terms, but the scale goes in as the local one, so a
      // scaled parent object still affects the final size.
      object->Position(at.Value);
      object->Rotation(turn.Value);
      object->LocalScale(Vec3(scale.Value));
    });
  }

  Query query_;
};
REGISTER_SYSTEM(SCopyWorldTransformTRS, .group = "LateSimulationSystemGroup", .after = {"SAttachment"});

}  // namespace ECS
