/*
 * Stocks schools with fish and swims them. SFishSchool answers a CCreateSchoolInstance by making
 * or destroying children until each kind in the school's buffer has its share. SFishMove first
 * writes the mean place and heading of the children into the school, then steers each fish by that
 * and by its nearest target. The two meet in the fish's world matrix: the first sets it once, the
 * second reads and rewrites it.
 */
#include "ecs/ambient/Fish.h"

#include "ecs/helper/EntityHelper.h"
#include "ecs/world/Systems.h"
#include "host/base/Numbers.h"

namespace ECS {

// Brings each kind of fish to the count that the school's ratio asks for.
class SFishSchool : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CCreateSchoolInstance, CFishSchool, Translation>()); }

  void OnUpdate() override {
    for (Entity school : query_.ToEntityArray()) {
      // Stocking an earlier school creates and destroys entities, so a listed one is tested again
      // before it is read.
      if (!query_.Matches(school)) continue;
      float ratio = Entities().Read<CCreateSchoolInstance>(school).CountRatio;
      // Taken off first, so one request is answered once; adding the component again asks anew.
      Entities().RemoveComponent<CCreateSchoolInstance>(school);
      // The buffer is looked up anew in each round and the element copied, because Stock changes
      // entities and a view kept across it could go stale.
      for (int i = 0; i < Entities().FindBuffer<FishPrefabElement>(school).Length(); ++i) {
        FishPrefabElement kind = Entities().FindBuffer<FishPrefabElement>(school)[i];
        // A ratio of 0.55 with a count of 10 gives 5.5, cut to 5. A negative ratio counts as 0.
        Stock(school, kind.Prefab, std::max(0, host::Truncate(ratio * float(kind.Count))));
      }
    }
  }

  // Counts the living children of this kind by the template noted in CFish, then evens out the
  // difference. With 5 living and 2 wanted, missing is -3: the first three go, and the loop below
  // does not run.
  void Stock(Entity school, Entity prefab, int wanted) {
    EntityManager& entities = Entities();
    std::vector<Entity> living;
    for (const ChildEntity& child : entities.FindBuffer<ChildEntity>(school))
      if (const CFish* fish = entities.Find<CFish>(child.Value); fish && fish->PrefabEntity == prefab)
        living.push_back(child.Value);
    int missing = wanted - int(living.size());
    if (missing < 0) entities.DestroyEntity(std::span(living).first(-missing));
    // Its template goes with the asset, which may have been released.
    if (!entities.IsAlive(prefab)) return;

    // Copied before the loop, since instantiating may move the components they come from.
    const CFishSchool settings = entities.Read<CFishSchool>(school);
    const Vec3 center = entities.Read<Translation>(school).Value;
    Xorshift random = GetWorld().NewRandom();
    for (; missing > 0; --missing) {
      Entity fish = entities.Instantiate(prefab);
      EntityHelper::AddChildEntity(school, fish);
      // The box is centred on the school: around (10, 0, 5) with a size of (4, 2, 4), x runs from
      // 8 to 12, y from -1 to 1 and z from 3 to 7.
      Vec3 at = random.NextFloat3(center - settings.InitialSize / 2.0f, center + settings.InitialSize / 2.0f);
      // Set in the world's frame, not the school's, as SFishMove expects; the fish starts out
      // facing the centre.
      entities.SetComponentData(fish, LocalToWorld{host::Compose(at, Math::LookRotationSafe(center - at, Math::Up()), Vec3(1))});
      entities.SetComponentData(fish, CFish::Create(prefab, settings, random));
    }
  }

  Query query_;
};
REGISTER_SYSTEM(SFishSchool, .group = "EndInitSystemGroup", .after = {"SAssetConversion"});

// A fish heeds its school as a whole and the nearest target, never another fish.
class SFishMove : public System {
  void OnCreate() override {
    schools_ = WakeFor(QueryDesc().All<CFishSchool, ChildEntity>());
    fishes_ = GetEntityQuery(QueryDesc().All<CFish, CParentEntity, Scale, LocalToWorld>());
  }

  void OnUpdate() override {
    const EntityManager& entities = Entities();
    // This pass must end before the fish are steered, as they read its results. Targets are
    // children too and count in the mean.
    schools_.ParallelForEach(
        [&](CFishSchool& school, Buffer<const ChildEntity> children) {
          school.SchoolPos = Vec3(0);
          school.SchoolForward = children.IsEmpty() ? Math::Forward() : Vec3(0);
          for (const ChildEntity& child : children)
            if (const auto* matrix = entities.Find<LocalToWorld>(child.Value)) {
              school.SchoolPos += matrix->Position();
              school.SchoolForward += matrix->Forward();
            }
          // Guards the division; an empty school keeps the default heading set above.
          if (!children.IsEmpty()) {
            school.SchoolPos /= float(children.Length());
            school.SchoolForward /= float(children.Length());
          }
        },
        Query::kParallelFrom / 16);

    // Each call writes the matrix of its own fish only, and takes the school as the first pass
    // left it.
    fishes_.ParallelForEach([&, delta = WorldDeltaTime()](const CFish& fish, const CParentEntity& parent, const Scale& scale,
                                                          LocalToWorld& matrix) {
      const CFishSchool* school = entities.Find<CFishSchool>(parent.Value);
      Buffer<const FishFollowTarget> targets = entities.FindBuffer<FishFollowTarget>(parent.Value);
      if (!school || targets.IsEmpty()) return;
      Vec3 at = matrix.Position(), forward = matrix.Forward();
      // Three unit pulls: towards the school's mean heading, away from its mean place, and to the
      // nearest target. The sum is normalized, so only the proportions of the weights count: (0,
      // 0, 2) steers just like (0, 0, 1).
      Vec3 wanted = Math::NormalizeSafe(fish.AlignmentWeight * Math::NormalizeSafe(school->SchoolForward - forward) +
                                        fish.SeparationWeight * Math::NormalizeSafe(at - school->SchoolPos) +
                                        fish.FollowWeight * Math::NormalizeSafe(Nearest(targets, at) - at));
      // Turns by the share delta: after 0.125 seconds a heading of (0, 0, 1) with (1, 0, 0) wanted
      // becomes (0.125, 0, 0.875), normalized to about (0.14, 0, 0.99). A delta of 0 changes
      // nothing.
      forward = Math::NormalizeSafe(forward + (wanted - forward) * delta);
      matrix.Value =
          host::Compose(at + forward * (fish.MoveSpeed * delta), Math::LookRotationSafe(forward, Math::Up()), Vec3(scale.Value));
    });
  }

  // Squared distances are enough to compare. Targets without a matrix are passed over, the first
  // of equals wins, and the result is the origin if none has a matrix.
  Vec3 Nearest(std::span<const FishFollowTarget> targets, const Vec3& at) const {
    Vec3 nearest(0);
    float least = std::numeric_limits<float>::max();
    for (const FishFollowTarget& target : targets) {
      const auto* matrix = Entities().Find<LocalToWorld>(target.Value);
      if (matrix && Math::SqrLength(matrix->Position() - at) < least) {
        nearest = matrix->Position();
        least = Math::SqrLength(nearest - at);
      }
    }
    return nearest;
  }

  Query schools_, fishes_;
};
REGISTER_SYSTEM(SFishMove, .group = "LateSimulationSystemGroup", .after = {"SAnimation"});

}  // namespace ECS
