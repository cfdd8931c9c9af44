/*
 * Steps particle systems once a frame. SParticleSystem visits the chunks in parallel and builds a
 * ParticleJob for each entity that has data; the job takes the system from None through
 * WaitForStart, Running and Stopping to Stopped. While it runs, a step first emits and then
 * updates, so a new particle moves and ages in the frame of its birth. Ended systems are destroyed
 * through the command buffer, as the chunks are still being walked.
 */
#include "ecs/particles/ParticleJob.h"

#include "ecs/rendering/SceneHelper.h"
#include "ecs/world/Systems.h"
#include "host/base/Numbers.h"

namespace ECS {
namespace {

using EState = CParticleSystem::EState;
using Helper = ParticleSystemHelper;

// NaN and infinity become 0, so a curve that yields them emits nothing and they never reach the
// conversion to int.
int Count(float value) { return std::isfinite(value) ? host::RoundToInt(value) : 0; }

}  // namespace

bool ParticleJob::UpdateParticleSystem(float deltaTime) {
  dt = deltaTime * data.Main.SimulationSpeed;
  if (ps.State == EState::None) {
    ps.StartDelay = mRand.NextFloat(data.Main.StartDelay.x, data.Main.StartDelay.y);
    ps.State = EState::WaitForStart;
  }
  if (ps.State == EState::WaitForStart) {
    // With a delay of 0.5 and steps of 0.2, three calls wait, reaching 0.6, and the fourth starts
    // to run. The surplus is dropped by the reset below. A delay near 0 falls through within the
    // first call.
    if (ps.StartDelay > Math::Epsilon && ps.ElapsedTime < ps.StartDelay) {
      ps.ElapsedTime += dt;
      return false;
    }
    ps.ElapsedTime = 0;
    ps.State = EState::Running;
  }
  if (ps.State == EState::Running) {
    UpdateEmission(ps.ElapsedTime * data.Main.InvDuration);
    UpdateParticles();
    // Only what passes through the command buffer learns the real names of the new trails.
    if (mEmittedTrail) commands.Writer(jobIndex).SetBuffer<ParticleElement>(entity, particles);
    // The time advances after emission, so the first step after the delay emits at t = 0. With a
    // duration of 1 and steps of 0.4 the third step ends the cycle.
    if ((ps.ElapsedTime += dt) <= data.Main.Duration) return false;
    if (data.Main.Loop) ps.Reset();
    else ps.State = EState::Stopping;
  } else if (ps.State == EState::Stopping) {
    ps.StopElapsedTime += dt;
    UpdateParticles();
    // Whichever comes first ends the system: a StopDelay of 0 ends it on the first stopping step
    // longer than 0, even with particles left.
    if (particles.IsEmpty() || ps.StopElapsedTime > data.StopDelay) {
      ps.State = EState::Stopped;
      return true;
    }
  }
  return false;
}

void ParticleJob::UpdateEmission(float t) {
  ps.LastEmitElapsedTime += dt;
  int rate = Count(data.Emission.RateOverTime.Evaluate(t, mRand) * ps.InvScale);
  // The rate gives at most one particle a step. At rate 10 with steps of 0.04 the third step, at
  // 0.12, passes 0.1 and emits. A rate that rounds to 0 never reaches the division.
  if (rate >= 1 && ps.LastEmitElapsedTime > 1 / float(rate)) {
    ps.LastEmitElapsedTime = 0;
    EmitOneParticle(t);
  }
  // Every burst whose time hasn't passed fires at once: so all of them do at the start of a cycle.
  for (size_t i = 0; i < data.Emission.Bursts.size(); ++i) {
    const BlobParticleSystem::BlobBurst& burst = data.Emission.Bursts[i];
    int32_t bit = host::ShiftLeft(1, int(i));
    if ((ps.EmissionBurstTriggerFlag & bit) || burst.Time < ps.ElapsedTime) continue;
    // Marked before emitting, so a burst cut short for lack of room isn't taken up again while its
    // bit is set.
    ps.EmissionBurstTriggerFlag |= bit;
    for (int left = Count(burst.Count.Evaluate(t, mRand) * ps.Scale); left > 0 && EmitOneParticle(t);) --left;
  }
}

bool ParticleJob::EmitOneParticle(float t) {
  const BlobParticleSystem::BlobMain& main = data.Main;
  float room = ps.Scale * float(main.MaxParticles);
  // A maximum of 100 at scale 0.5 leaves room for 50. A full system returns before drawing, so it
  // takes nothing from the shared generator here.
  if (!std::isfinite(room) || particles.Length() >= host::Truncate(room)) return false;

  ParticleElement p;
  // The floor keeps the division by LifeTime in UpdateParticles finite.
  p.LifeTime = std::max(0.01f, main.StartLifeTime.Evaluate(t, mRand));
  p.MinMaxCurveLerpX = mRand.NextFloat();
  p.MinMaxCurveLerpY = mRand.NextFloat();
  p.MinMaxCurveLerpZ = mRand.NextFloat();
  p.StartSpeed = main.StartSpeed.EvaluateV2(t, p.MinMaxCurveLerpX);
  p.StartSize = Vec3(main.StartSizeX.Evaluate(t, mRand));
  if (main.StartSizeSeparateAxes) {
    p.StartSize.y = main.StartSizeY.Evaluate(t, mRand);
    p.StartSize.z = main.StartSizeZ.Evaluate(t, mRand);
  }
  // The braces fix the order of the three draws as X, Y, Z.
  p.Rotation = main.StartRotationSeparateAxes
                   ? Helper::EulerZXY({main.StartRotationX.Evaluate(t, mRand), main.StartRotationY.Evaluate(t, mRand),
                                       main.StartRotationZ.Evaluate(t, mRand)})
                   : Helper::AboutZ(main.StartRotationZ.Evaluate(t, mRand));
  p.Color = p.StartColor = main.StartColor.Evaluate(t, mRand);
  if (data.Shape.Enabled) Helper::EmitParticle(data.Shape, p, ps.Scale, mRand);
  p.RendererPivot = Vec3(2, 2, -2) * data.Renderer.Pivot * data.Renderer.Mesh.BoundsExtent;
  p.Position = LocalToWorld{data.Shape.Transform}.TransformPoint(p.Position);

  Math::CalcMatrixRS(localToWorld.Value, p.WorldSpaceRotation2, p.WorldSpaceScale2);
  // A particle simulated in the world takes on the emitter's matrix once, here at birth. Its
  // rotation and scale are set first because the lines after them use both.
  if (main.SimulationSpace == ParticleSimulationSpace::World) {
    p.WorldSpaceScale = p.WorldSpaceScale2;
    p.WorldSpaceRotation = p.WorldSpaceRotation2;
    p.StartSize *= p.WorldSpaceScale;
    p.StartSpeed *= p.WorldSpaceScale;
    p.Position = localToWorld.TransformPoint(p.Position);
    p.MoveDirection = p.WorldSpaceRotation * p.MoveDirection;
    p.Rotation = p.WorldSpaceRotation * p.Rotation;
  }
  p.Size = p.StartSize;
  p.Velocity = p.MoveDirection * p.StartSpeed;
  p.TrailEntity = EmitTrail();
  if (const auto& sheet = data.TextureSheetAnimation; sheet.Enabled)
    p.StartFrame = mRand.NextInt(sheet.StartFrame.x, sheet.StartFrame.y);
  particles.Add(p);
  return true;
}

// The order matters: the limit needs this frame's animated velocity, and the move needs the
// limited result. Trails come last, before dead particles are dropped.
void ParticleJob::UpdateParticles() {
  if (data.VelocityOverLifeTime.Enabled) UpdateVelocity();
  if (data.LimitVelocityOverLifeTime.Enabled) UpdateVelocityLimit();
  UpdateLinearMove();
  if (data.ColorOverLifeTime.Enabled) UpdateColor();
  if (data.SizeOverLifeTime.Enabled) UpdateSize();
  if (data.RotationOverLifeTime.Enabled) UpdateRotation();
  if (data.TextureSheetAnimation.Enabled) UpdateTextureSheetAnimation();
  if (data.CustomData.Enabled) UpdateCustomData();
  if (data.Trail.Enabled) UpdateTrail();

  // Survivors slide down over the dead and keep their order: of five particles with the second and
  // fourth dead, three remain. A dead particle's trail entity goes with it.
  ParticleElement* kept = particles.begin();
  for (ParticleElement& p : particles) {
    if ((p.ElapsedTime += dt) > p.LifeTime) {
      if (p.TrailEntity) commands.Writer(jobIndex).DestroyEntity(p.TrailEntity);
      continue;
    }
    p.NormalizedTime = p.ElapsedTime / p.LifeTime;
    if (kept != &p) *kept = p;
    ++kept;
  }
  particles.Resize(int(kept - particles.begin()));
}

class SParticleSystem : public System {
  void OnCreate() override { mQuery = WakeFor(QueryDesc().All<CParticleSystem, ParticleElement, CBounds, LocalToWorld>()); }

  void OnUpdate() override {
    // Without a render camera effects stand still: no delay, cycle or age advances.
    if (!SceneHelper::RenderCamera()) return;
    CommandBuffer& commands = NextFrameCommands();
    mQuery.ParallelForEachChunk(
        [&, delta = WorldDeltaTime(), seed = GetWorld().RandomSeed()](Chunk& chunk, int index) {
          // A state of 0 would stay 0.
          Xorshift random(std::max(seed ^ uint32_t(index), 1u));
          auto* systems = chunk.Write<CParticleSystem>();
          auto* bounds = chunk.Write<CBounds>();
          auto particles = chunk.WriteBuffers<ParticleElement>();
          const auto* matrices = chunk.Read<LocalToWorld>();
          for (int i = 0; i < chunk.Count(); ++i) {
            if (!systems[i].Data) continue;
            ParticleJob job{Entities(), commands,         index,        random,     chunk.Entities()[i],
                            systems[i], *systems[i].Data, particles[i], matrices[i]};
            if (job.UpdateParticleSystem(delta)) commands.Writer(index).DestroyEntity(job.entity);
            else bounds[i] = BoundsOf(job.particles, &ParticleElement::Position);
          }
        },
        Query::kParallelFrom / 64);
  }

  Query mQuery;
};
REGISTER_SYSTEM(SParticleSystem, .group = "TransformSystemGroup", .after = {"SLocalToParent"});

}  // namespace ECS
