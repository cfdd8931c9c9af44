/*
 * Keeps entities at, between or along points given relative to other entities. Each system
 * resolves its points through ConnectStep, which also records the destruction of an entity whose
 * point can't be found, and then writes the transform from the positions. SConnectTo also keeps a
 * clock of its own in the component.
 */
#include "ecs/helper/EntityHelper.h"
#include "ecs/rendering/SceneHelper.h"
#include "ecs/world/Systems.h"
#include "host/draw/Camera.h"
#include "host/objects/Transform.h"

namespace ECS {
namespace {

struct ConnectStep {
  // False where the point's entity is gone, and this one goes too.
  bool Find(Entity entity, SortKey key, ConnectPoint& point, Vec3& position) const {
    if (EntityHelper::GetConnectPosition(point, position, entities)) return true;
    commands.Writer(key).DestroyEntity(entity);
    return false;
  }

  const EntityManager& entities;
  CommandBuffer& commands = NextFrameCommands();
};

template <class Follow>
class FollowSystem : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<Follow, Translation>()); }

  void OnUpdate() override {
    query_.ParallelForEach([step = ConnectStep{Entities()}](Entity entity, SortKey key, const Follow& follow, Translation& at) {
      ConnectPoint point = ConnectPoint::Create(follow.Target, {}, follow.LocalPosition);
      // Only the position follows; the entity keeps its own rotation.
      if (Vec3 position; step.Find(entity, key, point, position))
        at.Value = std::is_same_v<Follow, CFollowOnGround> ? EntityHelper::PullOnGround(position) : position;
    });
  }

  Query query_;
};

}  // namespace

class SFollow : public FollowSystem<CFollow> {};
class SFollowOnGround : public FollowSystem<CFollowOnGround> {};
REGISTER_SYSTEM(SFollow, .group = "LateSimulationSystemGroup");
REGISTER_SYSTEM(SFollowOnGround, .group = "LateSimulationSystemGroup");

class SConnect : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CConnect, Translation, Rotation>()); }

  void OnUpdate() override {
    query_.ParallelForEach(
        [step = ConnectStep{Entities()}](Entity entity, SortKey key, CConnect& connect, Translation& at, Rotation& turn) {
          Vec3 a, b;
          // The second point isn't looked up once the first has failed, so the destruction is
          // recorded once even if both are gone.
          if (!step.Find(entity, key, connect.SrcPoint, a) || !step.Find(entity, key, connect.DstPoint, b)) return;
          at.Value = (a + b) * 0.5f;
          // LocalRotation stands on the left, so it turns the result about the world's axes, not
          // the line's own.
          turn.Value = connect.LocalRotation * Math::CalcRotation(b - a, turn.Value);
        });
  }

  Query query_;
};
REGISTER_SYSTEM(SConnect, .group = "LateSimulationSystemGroup", .after = {"SAttachment"});

class SConnectTo : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CConnectTo, Translation, Rotation, NonUniformScale>()); }

  void OnUpdate() override {
    const host::Camera* camera = SceneHelper::RenderCamera();
    // Without a camera the clocks stand still too, so a beam goes on later from where it was.
    if (!camera) return;
    query_.ParallelForEach(
        [step = ConnectStep{Entities()}, delta = WorldDeltaTime(), toCamera = -camera->transform()->Forward()](
            Entity entity, SortKey key, CConnectTo& connect, Translation& at, Rotation& turn, NonUniformScale& scale) {
          Vec3 a, b;
          if (!step.Find(entity, key, connect.SrcPoint, a) || !step.Find(entity, key, connect.DstPoint, b)) return;
          connect.ElapsedTime += delta;
          // Set before the early return, so that nothing shows during the delay.
          scale.Value.z = 0;
          if (connect.ElapsedTime < connect.DelayTime) return;
          float length = Math::Distance(a, b);
          // Two points in one place give no direction, so the last rotation stays.
          if (length > 0) turn.Value = Math::LookRotationSafe(b - a, toCamera);
          // Relies on MoveDuration and its inverse being set together, as SetMoveDuration does.
          // With a delay and a duration of 0.5, an elapsed 0.75 gives a share of 0.5.
          float share = connect.MoveDuration > Math::Epsilon
                            ? std::min((connect.ElapsedTime - connect.DelayTime) * connect.InvMoveDuration, 1.0f)
                            : 1;
          scale.Value.z = length * share;
          // The centre goes half as far as the tip, which keeps the near end on the first point:
          // at share 0.5 of a length of 8, the strip is 4 long and centred 2 from the start.
          at.Value = a + (b - a) * (share / 2);
        });
  }

  Query query_;
};
REGISTER_SYSTEM(SConnectTo, .group = "LateSimulationSystemGroup", .after = {"SAttachment"});

}  // namespace ECS
