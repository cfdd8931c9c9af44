/*
 * Carries out play requests and moves entities along transform clips. SPlayAnimation turns each
 * CPlayAnimation it matches into a CAnimationState::Play; SPlaySpeedChg copies the announced time
 * scale to the CPlaySpeed components that follow it. SAnimation lets that speed pace a CAnimation
 * and writes the sampled pose to LocalToWorld.
 */
#include "ecs/animation/CAnimation.h"
#include "ecs/animation/Requests.h"
#include "ecs/world/Links.h"
#include "ecs/world/Systems.h"
#include "host/entities/Gathered.h"

namespace ECS {

class SPlayAnimation : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CPlayAnimation, CAnimationState>()); }

  void OnUpdate() override {
    query_.ParallelForEach([](const CPlayAnimation& request, CAnimationState& state) {
      if (!state.AimationClips) return;
      int32_t index = state.AimationClips->GetClipIndex(request.ClipName),
              next = state.AimationClips->GetClipIndex(request.NexClipName);
      // A request for the clip that already plays is dropped whole without ForceReplay: its speed,
      // loop type and next clip don't count either.
      if (request.ForceReplay || index != state.AnimationIndex)
        state.Play(index, request.CrossFadeDuration, request.TimeOffset, request.Speed, request.LoopType, next);
    });
    // Matched requests go even if they started nothing. An entity without CAnimationState isn't
    // matched and keeps its request.
    Entities().RemoveComponent<CPlayAnimation>(query_);
  }

  Query query_;
};
REGISTER_SYSTEM(SPlayAnimation, .group = "EndInitSystemGroup", .after = {"SAssetConversion"});

// Runs once whenever SWorldTime switches it on.
class SPlaySpeedChg : public System {
  void OnCreate() override {
    query_ = GetEntityQuery(QueryDesc().All<CPlaySpeed>());
    Enabled(false);
  }

  void OnUpdate() override {
    CPlaySpeedChgEvent event = Entities().GetSingleton<CPlaySpeedChgEvent>();
    // Returns while still enabled, so it looks again at its next update.
    if (!event.Chg) return;
    query_.ForEach([&](CPlaySpeed& speed) {
      if (speed.IsEnable) speed.Value = event.Value;
    });
    Enabled(false);
  }

  Query query_;
};
REGISTER_SYSTEM(SPlaySpeedChg, .group = "SimulateSystemGroup");

// Matrices are written after the walk, since a parent may play a clip too.
class SAnimation : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<Scale, CAnimation, LocalToWorld>()); }

  void OnUpdate() override {
    query_.ParallelForEach([&, delta = WorldDeltaTime()](Entity entity, SortKey key, CAnimation& animation, const Scale& scale,
                                                         const CPlaySpeed* speed, const CParentEntity* parent) {
      if (!animation.Data || size_t(animation.CurrentClipIndex) >= animation.Data->Clips.size()) return;
      const BlobAnimationClip& clip = animation.Data->Clips[animation.CurrentClipIndex];
      Vec3 position;
      Quat rotation;
      // Speeds below 1 count as 1 here, so CPlaySpeed can hasten a transform clip but not slow it.
      float pace = speed && speed->Value >= 1 ? speed->Value : 1;
      // At 30 FPS, a pace of 2 and a delta of 0.1 seconds the index moves by 6 frames. Storing the
      // wrapped result keeps a loop's index from growing.
      animation.CurrentFrameIndex = clip.Sample(animation.CurrentFrameIndex + pace * delta * clip.FPS, position, rotation);
      Mat4 local = host::Compose(position, rotation, Vec3(scale.Value));
      // Reads the parent's matrix from before this walk's writes, so the order in which parent and
      // child are visited doesn't matter.
      const LocalToWorld* above = parent ? Entities().Find<LocalToWorld>(parent->Value) : nullptr;
      posed_.Add(key, {entity, above ? above->Value * local : local});
    });
    posed_.Drain([&](const std::pair<Entity, Mat4>& one) { Entities().Write<LocalToWorld>(one.first).Value = one.second; });
  }

  Query query_;
  host::entities::Gathered<std::pair<Entity, Mat4>> posed_;
};
REGISTER_SYSTEM(SAnimation, .group = "LateSimulationSystemGroup");

}  // namespace ECS
