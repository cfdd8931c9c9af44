/*
 * Keeps the points of trails, both those that particles draw behind them and those that stand
 * alone. ParticleJob gives a new particle a trail entity and later feeds it the particle's
 * position, while STrail ages the points and samples the position of entities that ask for it.
 * Both add points through AddTrailPoint, which keeps the buffer ordered from newest to oldest and
 * drops points at the old end.
 */
#include "ecs/helper/EntityHelper.h"
#include "ecs/particles/ParticleJob.h"
#include "ecs/particles/TrailRendererData.h"
#include "ecs/rendering/DynamicMesh.h"
#include "ecs/rendering/SceneHelper.h"
#include "ecs/world/Systems.h"
#include "host/base/Numbers.h"
#include "host/draw/Material.h"

namespace ECS {

void TrailRendererData::AddComponentData(EntityManager& dstManager, Entity entity, EntityAssetParam param) {
  dstManager.AddComponentData(entity, CTrail::Create(Width, Time, MinVertexDistance));
  dstManager.AddSharedComponentData(entity, CDynamicMeshRenderer::Create(SharedMaterial, param.IntParam));
  dstManager.AddBuffer<TrailPoint>(entity).Clear();
}

void TrailRendererData::Fields(host::FieldList& f) {
  f("SharedMaterial", SharedMaterial);
  f("Width", Width);
  f("Time", Time);
  f("MinVertexDistance", MinVertexDistance);
}

// Each point's Dist is the way to the next older one, the oldest has 0, and trail.Length is their
// sum. Points at 2, 1 and 0 have 1, 1 and 0, and a length of 2. Each change below has to keep this
// up.
void ParticleSystemHelper::AddTrailPoint(CTrail& trail, Buffer<TrailPoint> points, const Vec3& position) {
  if (points.IsEmpty()) return points.Add({position});
  auto before = [&](const TrailPoint& older) {
    float distance = Math::Distance(position, older.Pos);
    // Dividing by 1 when both points coincide gives a zero direction instead of NaN.
    return TrailPoint::Create(position, (older.Pos - position) / (distance > 0 ? distance : 1), distance);
  };
  TrailPoint head = before(points[0]);
  // The newest point goes along with small steps, though not for ever: many of them make a way, too.
  const bool nearBefore =
      points.Length() > 1 ? Math::Distance(position, points[1].Pos) <= 2 * trail.MinVertexDistance : head.Dist == 0;
  if (head.Dist < trail.MinVertexDistance && nearBefore) {
    // The newest point's old link goes; the new one is added below.
    trail.Length -= points[0].Dist;
    if (points.Length() > 1) head = before(points[1]);
    else head.Dist = 0;
  } else {
    points.Add({});
    // Copied from the back, as the ranges overlap.
    std::copy_backward(points.begin(), points.end() - 1, points.end());
  }
  points[0] = head;
  trail.Length += head.Dist;

  int count = points.Length();
  // The link to a dropped point is held by the one before it. The newest point stays, however old.
  for (; count > 1 && points[count - 1].ElapsedTime > trail.Time; --count) trail.Length -= points[count - 2].Dist;
  for (; count > WorldSystem::MaxTrailPoints; --count) trail.Length -= points[count - 2].Dist;
  points.Resize(count);
  // Nothing lies behind the last point now; a leftover distance would be taken off the length
  // again later.
  points[count - 1].Dist = 0;
}

Entity ParticleJob::EmitTrail() {
  if (!ps.TrailPrefab || !data.Trail.Enabled) return {};
  // At a ratio of 0, one in a hundred still gets one.
  if (host::RoundToInt(data.Trail.Ratio * 100) < mRand.NextInt(100)) return {};
  // The template goes with its asset, which may have been released.
  if (!entities.IsAlive(ps.TrailPrefab)) return {};
  Entity trail = commands.Writer(jobIndex).Instantiate(ps.TrailPrefab);
  EntityHelper::AddChildEntity(commands, jobIndex, entity, trail);
  mEmittedTrail = true;
  return trail;
}

void ParticleJob::UpdateTrail() {
  const BlobParticleSystem::BlobTrail& module = data.Trail;
  for (const ParticleElement& p : particles) {
    CTrail* trail = entities.FindWritable<CTrail>(p.TrailEntity);
    if (!trail) continue;
    trail->Time = p.LifeTime * module.LifeTime.Evaluate(p.NormalizedTime, mRand) * (module.SizeAffectsLifetime ? p.Size.x : 1);
    trail->Color = module.ColorOverLifetime.Evaluate(p.NormalizedTime, mRand) * (module.InheritParticleColor ? p.Color : Vec4(1));
    trail->Width = module.SizeAffectsWidth ? p.Size.x : 1;
    trail->CustomData = p.CustomData1;
    trail->MinVertexDistance = p.WorldSpaceScale * module.MinVertexDistance;
    Buffer<TrailPoint> points = entities.GetBuffer<TrailPoint>(p.TrailEntity);
    ParticleSystemHelper::AddTrailPoint(*trail, points, p.Position);
    entities.Write<CBounds>(p.TrailEntity) = BoundsOf(points, &TrailPoint::Pos);
    // A single point is skipped, as it would divide 0 by 0. Three points lie at 0, 0.5 and 1,
    // newest first.
    for (int i = 0, last = points.Length() - 1; last > 0 && i <= last; ++i) {
      float along = float(i) / float(last);
      points[i].Width = module.WidthOverTrail.Evaluate(along, mRand);
      points[i].Color = module.ColorOverTrail.Evaluate(along, mRand);
    }
  }
}

class STrail : public System {
  void OnCreate() override { mQuery = WakeFor(QueryDesc().All<CTrail, TrailPoint, Translation>()); }

  void OnUpdate() override {
    // Without a camera the points do not age either, so trails pause.
    if (!SceneHelper::RenderCamera()) return;
    mQuery.ParallelForEach([delta = WorldDeltaTime()](CTrail& trail, Buffer<TrailPoint> points, const Translation& at) {
      // Ageing comes first, so a point sampled in this step starts without the step's time.
      for (TrailPoint& point : points) point.ElapsedTime += delta;
      if (trail.EnableSamplePoint) ParticleSystemHelper::AddTrailPoint(trail, points, at.Value);
    });
  }

  Query mQuery;
};
REGISTER_SYSTEM(STrail, .group = "TransformSystemGroup", .after = {"SParticleSystem"});

}  // namespace ECS
