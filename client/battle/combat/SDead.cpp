/*
 * Carries a dead unit from its first moment to its destruction. Begin starts a clip, a flight
 * through the air or an effect with a clip, and StateElapsedTime then decides when NextStage moves
 * on. Clip and flight go through WaitDrop and Drop before the unit is destroyed, while the effect
 * kind is destroyed straight after its action; without DropAndDestroy a body stays in its first
 * stage. The chunks run in parallel, so destroyed units are gathered by job index and passed on
 * together at the end of the update.
 */
#include "army/data/BattleData.h"
#include "battle/BattleJob.h"
#include "battle/combat/CDead.h"
#include "battle/combat/Throw.h"
#include "ecs/animation/BattleDefine.h"
#include "ecs/motion/Moves.h"
#include "ecs/motion/PathPoint.h"
#include "host/entities/Gathered.h"

namespace ECS::Zarn {

// A unit whose model hasn't come yet dies when it has.
class SDead : public System {
  using EState = CDead::EState;

  struct DeadJob : BattleJob {
    void Execute(Chunk& chunk) {
      CDead* deaths = chunk.Write<CDead>();
      for (int row = 0; row < chunk.Count(); ++row) {
        Entity unit = chunk.Entities()[row];
        CDead& dead = deaths[row];
        dead.StateElapsedTime += WorldDeltaTime();
        if (dead.Action == EDeadAction::Random) {
          // HitFlyProb is a percentage: at 30, draws below 30 mean HitFly and the rest Animation.
          // The state is still None after this, so the next update begins the action that was
          // drawn.
          dead.Action = rand.NextInt(100) < data.HitFlyProb ? EDeadAction::HitFly : EDeadAction::Animation;
          continue;
        }
        if (dead.State == EState::None) Begin(unit, dead);
        else if (dead.State == EState::DoAction && dead.Action == EDeadAction::HitFly) Fly(unit, dead);
        if (dead.DropAndDestroy && dead.StateElapsedTime > dead.StateDuration) NextStage(unit, dead);
      }
    }

    // Gives the clip's length.
    float PlayClip(Entity unit, float crossFade, float timeOffset) const {
      CAnimationState& state = entities.Write<CAnimationState>(unit);
      // Without clips the length is 0. The death still runs through its stages, but a plain clip
      // stage then takes no time.
      if (!state.AimationClips) return 0;
      int32_t clip = state.AimationClips->GetClipIndex(BattleDefine::ClipNameDead);
      state.Play(clip, crossFade, timeOffset, 1, ELoopType::Clamp, -1);
      // The full length, whatever `timeOffset` was.
      return state.AimationClips->GetClipLength(clip);
    }
    float PlayClip(Entity unit, const CDead& dead) const { return dead.Deathing ? PlayClip(unit, 0, 1) : PlayClip(unit, 0.1f, 0); }

    void Begin(Entity unit, CDead& dead) {
      // A rider who falls on a sprint lies there.
      Out().RemoveComponent<CMoveTo>(unit);
      Out().RemoveComponent<BezierControlPoint>(unit);
      if (dead.Action == EDeadAction::Animation) {
        dead.SetState(EState::DoAction, PlayClip(unit, dead));
      } else if (dead.Action == EDeadAction::HitFly) {
        PlayClip(unit, 0.1f, 1);
        float distance = rand.NextFloat(data.HitFlyDistRange.x, data.HitFlyDistRange.y);
        float speed = rand.NextFloat(data.HitFlySpeedXZRange.x, data.HitFlySpeedXZRange.y);
        dead.MotionSrcPos = entities.Read<Translation>(unit).Value;
        // The body is thrown backwards as seen from its own facing, and its landing point is
        // pulled to the ground there, which may be higher or lower than the start.
        dead.MotionDstPos =
            EntityHelper::PullOnGround(dead.MotionSrcPos + entities.Read<Rotation>(unit).Value * Math::Back() * distance);
        // The time follows from the two draws: 6 far at speed 3 takes 2 seconds. A speed near 0
        // gives a time of 0 instead of a division by it.
        dead.SetParabolaState(EState::DoAction, speed > Math::Epsilon ? distance / speed : 0, data.HitFlyGravity);
      } else if (dead.Action == EDeadAction::EffectAndAnimation) {
        // The longer of the two counts, so that neither is cut off: an effect of 1.5 seconds with
        // a clip of 2 makes the stage last 2.
        dead.SetState(EState::DoAction, std::max(data.UnitDeadEffectTimeLong, PlayClip(unit, dead)));
        PlayEffect(unit);
        // The children vanish as the effect starts; with DealyRemoveChild set they stay until
        // NextStage destroys them together with the unit.
        if (!dead.DealyRemoveChild) DestroyChildren(unit);
      }
    }

    void PlayEffect(Entity unit) const {
      const LocalToWorld* place = entities.Find<LocalToWorld>(unit);
      // The stage has its duration already, so a death without an effect to show takes just as
      // long.
      if (!place || !NamesEffect(data.UnitDeadEffect)) return;
      EntityHelper::PlayEffect(world.EffectArchetype(), world.EffectEntityArchetype(), commands, jobIndex,
                               {.ResName = data.UnitDeadEffect,
                                .Layer = BattleLayer::Effect,
                                .LocalPosition = place->Position() + Vec3(0, 0.2f, 0),
                                .LocalRotation = place->Rotation(),
                                .Duration = data.UnitDeadEffectTimeLong,
                                .UseEffectDuration = true},
                               true);
    }

    void Fly(Entity unit, const CDead& dead) const {
      // The gravity has to be the one that Begin gave to SetParabolaState, since SpeedY0 only fits
      // the landing point together with it. Throw::At caps the time, so a body that is kept lies
      // still at MotionDstPos after its flight.
      Throw arc{dead.MotionSrcPos, dead.MotionDstPos, dead.StateDuration, dead.InvStateDuration, data.HitFlyGravity};
      entities.Write<Translation>(unit).Value = arc.At(dead.StateElapsedTime, dead.SpeedY0);
    }

    void NextStage(Entity unit, CDead& dead) const {
      if (dead.State == EState::DoAction && dead.Action == EDeadAction::EffectAndAnimation) {
        if (dead.DealyRemoveChild) DestroyChildren(unit);
        Destroy(unit);
      } else if (dead.State == EState::DoAction) {
        dead.SetState(EState::WaitDrop, data.DeadDropDelay);
      } else if (dead.State == EState::WaitDrop) {
        dead.SetState(EState::Drop, data.DeadDropDuration);
        // The children go when Drop begins, the unit itself only when it is over.
        DestroyChildren(unit);
      } else if (dead.State == EState::Drop) {
        Destroy(unit);
      }
    }

    void DestroyChildren(Entity unit) const {
      for (const ChildEntity& child : entities.FindBuffer<ChildEntity>(unit)) Out().DestroyEntity(child.Value);
    }
    void Destroy(Entity unit) const {
      Out().DestroyEntity(unit);
      // The destruction above is only recorded, so the entity is also noted here for OnUpdate to
      // hand on.
      destroyed.Add(jobIndex, unit);
    }

    host::entities::Gathered<Entity>& destroyed;
    const BlobBattleData& data = BattleData::Value();
  };

  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CDead, CAnimationState, Translation, Rotation>()); }

  void OnUpdate() override {
    query_.ParallelForEachChunk(
        [&, first = BattleJob(Entities())](Chunk& chunk, int index) { DeadJob{first.ForBatch(index), destroyed_}.Execute(chunk); });
    // Called here and not from the jobs, so that RemoveReplaceDeadEntity doesn't run from several
    // chunks at the same time.
    destroyed_.Drain(EntityHelper::RemoveReplaceDeadEntity);
  }

  Query query_;
  host::entities::Gathered<Entity> destroyed_;
};
REGISTER_SYSTEM(SDead, .group = "LateSimulationSystemGroup");

}  // namespace ECS::Zarn
