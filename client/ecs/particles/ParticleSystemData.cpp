/*
 * Turns the particle system read from a file into the blob that jobs read, and puts the components
 * that use it on entities. OnCreate checks that all modules are there, bakes them through the
 * overloads of Bake and keeps the result; AddComponentData then hands that one blob to each entity
 * it converts, so OnCreate has to come first. Trail prefabs are made on demand, one per layer, and
 * live until OnFree.
 */
#include "ecs/particles/ParticleSystemData.h"

#include "ecs/assets/EntityDataCache.h"
#include "ecs/particles/ParticleComponents.h"
#include "ecs/rendering/DynamicMesh.h"
#include "ecs/rendering/RenderComponents.h"
#include "ecs/world/WorldSystem.h"
#include "host/base/Format.h"
#include "host/base/Log.h"

namespace ECS {
namespace {

using Data = ParticleSystemData;
using Baked = BlobParticleSystem;

// The floor of 0.1 keeps the inverse finite: a duration of 0 becomes 0.1 with an inverse of 10.
// The values are matched to the members of BlobMain by position, so both lists must change
// together; the same goes for the other overloads.
Baked::BlobMain Bake(const Data::MainData& m) {
  float duration = std::max(0.1f, m.Duration);
  return {duration,
          1 / duration,
          m.Loop,
          m.StartDelay,
          m.StartLifeTime.BuildBlob(),
          m.StartSpeed.BuildBlob(),
          m.StartSizeSeparateAxes,
          m.StartSizeX.BuildBlob(),
          m.StartSizeY.BuildBlob(),
          m.StartSizeZ.BuildBlob(),
          m.StartRotationSeparateAxes,
          m.StartRotationX.BuildBlob(),
          m.StartRotationY.BuildBlob(),
          m.StartRotationZ.BuildBlob(),
          m.StartColor.BuildBlob(),
          m.SimulationSpace,
          m.SimulationSpeed,
          m.MaxParticles};
}

// Bursts keep their order from the file, and a burst's index chooses its bit in
// EmissionBurstTriggerFlag.
Baked::BlobEmission Bake(const Data::EmissionData& m) {
  Baked::BlobEmission emission{m.RateOverTime.BuildBlob()};
  for (const Data::BurstData& burst : m.Bursts) emission.Bursts.push_back({burst.Time, burst.Count.BuildBlob()});
  return emission;
}

// Baked even when the shape is disabled, because EmitOneParticle takes every new position through
// this transform. Arc is stored twice, in degrees and in radians.
Baked::BlobShape Bake(const Data::ShapeData& m) {
  return {m.Enabled,
          m.ShapeType,
          m.Angle,
          m.Radius,
          m.Length,
          m.RadiusThickness,
          m.Arc,
          glm::radians(m.Arc),
          host::Compose(m.Position, m.Rotation, m.Scale)};
}

// The leading true stands for Enabled: this overload is reached through BakeEnabled, which has
// already tested it.
Baked::BlobVelocityOverLifeTime Bake(const Data::VelocityOverLifeTimeData& m) {
  return {true,
          m.WorldSpace,
          m.SpeedX.BuildBlob(),
          m.SpeedY.BuildBlob(),
          m.SpeedZ.BuildBlob(),
          m.OrbitalX.BuildBlob(),
          m.OrbitalY.BuildBlob(),
          m.OrbitalZ.BuildBlob(),
          m.OrbitalOffsetX.BuildBlob(),
          m.OrbitalOffsetY.BuildBlob(),
          m.OrbitalOffsetZ.BuildBlob(),
          m.Radial.BuildBlob(),
          m.SpeedModifier.BuildBlob()};
}

Baked::BlobLimitVelocityOverLifeTime Bake(const Data::LimitVelocityOverLifeTimeData& m) {
  return {true, m.WorldSpace, m.SeparateAxes, m.LimitX.BuildBlob(), m.LimitY.BuildBlob(), m.LimitZ.BuildBlob(), m.Dampen};
}

Baked::BlobColorOverLifeTime Bake(const Data::ColorOverLifeTimeData& m) { return {true, m.Color.BuildBlob()}; }

Baked::BlobSizeOverLifeTime Bake(const Data::SizeOverLifeTimeData& m) {
  return {true, m.SeparateAxes, m.SizeX.BuildBlob(), m.SizeY.BuildBlob(), m.SizeZ.BuildBlob()};
}

Baked::BlobRotationOverLifeTime Bake(const Data::RotationOverLifeTimeData& m) {
  return {true, m.SeparateAxes, m.AngularVelocityX.BuildBlob(), m.AngularVelocityY.BuildBlob(), m.AngularVelocityZ.BuildBlob()};
}

Baked::BlobTextureSheetAnimation Bake(const Data::TextureSheetAnimationData& m) {
  // At least one tile each way, so the inverse stays finite and UpdateTextureSheetAnimation can
  // divide by the counts. Counts of 0 and 4 become 1 and 4, with inverses 1 and 0.25.
  glm::ivec2 tiles(std::max(m.NumTilesX, 1), std::max(m.NumTilesY, 1));
  return {true, tiles, 1.0f / Vec2(tiles), m.FrameOverTime.BuildBlob(), m.StartFrame, m.CycleCount};
}

// The trail's WorldSpace isn't passed on; the batch of a trail prefab follows the simulation space
// in Main instead.
Baked::BlobTrail Bake(const Data::TrailData& m) {
  return {true,
          m.Ratio,
          m.LifeTime.BuildBlob(),
          m.WidthOverTrail.BuildBlob(),
          m.ColorOverTrail.BuildBlob(),
          m.ColorOverLifetime.BuildBlob(),
          m.InheritParticleColor,
          m.SizeAffectsLifetime,
          m.SizeAffectsWidth,
          m.MinVertexDistance};
}

Baked::BlobCustomData::Data Bake(const Data::CustomData::Data& m) {
  Baked::BlobCustomData::Data stream{m.Mode, m.Color.BuildBlob()};
  // Curves after the fourth are dropped, since the values end up in a Vec4.
  for (size_t i = 0; i < std::min<size_t>(m.Value.size(), 4); ++i) stream.Value.push_back(m.Value[i].BuildBlob());
  return stream;
}

Baked::BlobCustomData Bake(const Data::CustomData& m) { return {true, Bake(m.Data1), Bake(m.Data2)}; }

Baked::BlobRenderer Bake(const Data::RendererData& m) {
  // The mesh starts empty here and is filled in by BuildMesh on the next line.
  Baked::BlobRenderer renderer{{}, m.RenderMode, m.VelocityScale, m.LengthScale, m.Alignment, m.Pivot, m.ApplyActiveColorSpace};
  EntityDataCache::BuildMesh(m.Mesh, renderer.Mesh);
  return renderer;
}

// A disabled module becomes a default blob without its curves being built, so Enabled has to
// default to false there for the job to pass the module over. The overloads of Bake must stand
// above this template, or the call inside it won't find them.
template <class Module>
auto BakeEnabled(const Module& module) {
  return module.Enabled ? Bake(module) : decltype(Bake(module))();
}

}  // namespace

// Logs and falls back to the start of Min, so a frame goes on with some value instead of an
// exception.
float BlobParticleSystem::MinMaxCurve::Failed() const {
  host::Console::Write(host::LogType::Error, "EvaluateV2 failed");
  return Min.Evaluate(0);
}

// The number is drawn before the mode is looked at, so every call advances the generator by the
// same draw. The message says that the two-curve mode shouldn't use this method; the value is
// still evaluated and returned.
float BlobParticleSystem::MinMaxCurve::EvaluateV2Rand(float time, Xorshift& rand) const {
  float lerp = rand.NextFloat();
  if (mode == ParticleCurveMode::TwoCurves) host::Console::Write(host::LogType::Error, "TwoCurve模式不应该用这个!");
  return EvaluateV2(time, lerp);
}

std::string ParticleSystemData::Check() const {
  const std::pair<bool, const char*> modules[] = {
      {Main.has_value(), "Main"},
      {Emission.has_value(), "Emission"},
      {Shape.has_value(), "Shape"},
      {VelocityOverLifeTime.has_value(), "VelocityOverLifeTime"},
      {LimitVelocityOverLifeTime.has_value(), "LimitVelocityOverLifeTime"},
      {ColorOverLifeTime.has_value(), "ColorOverLifeTime"},
      {SizeOverLifeTime.has_value(), "SizeOverLifeTime"},
      {RotationOverLifeTime.has_value(), "RotationOverLifeTime"},
      {TextureSheetAnimation.has_value(), "TextureSheetAnimation"},
      {Trail.has_value(), "Trail"},
      {Custom.has_value(), "Custom"},
      {Renderer.has_value(), "Renderer"},
  };
  // Reports the first absent module in the order of the table. Renderer is in the table, so it is
  // known to be there when the mesh is checked below.
  for (auto [present, name] : modules)
    if (!present) return Format("a particle system lacks the module {0}", name);
  return EntityDataCache::CheckMesh(Renderer->Mesh);
}

void ParticleSystemData::OnCreate() {
  // Every optional is dereferenced below without a test, so the check has to come first.
  if (std::string problem = Check(); !problem.empty()) throw std::invalid_argument(problem);
  // Changes the module itself as well as what gets baked: a MaxParticles of 0 becomes 1.
  Main->MaxParticles = std::clamp(Main->MaxParticles, 1, WorldSystem::MaxParticles);
  mRefBlobParticleSystem = std::make_shared<Baked>(
      Baked{StopDelay, Bake(*Main), Bake(*Emission), Bake(*Shape), BakeEnabled(*VelocityOverLifeTime),
            BakeEnabled(*LimitVelocityOverLifeTime), BakeEnabled(*ColorOverLifeTime), BakeEnabled(*SizeOverLifeTime),
            BakeEnabled(*RotationOverLifeTime), BakeEnabled(*TextureSheetAnimation), BakeEnabled(*Trail), BakeEnabled(*Custom),
            Bake(*Renderer)});
}

void ParticleSystemData::OnFree() {
  mRefBlobParticleSystem = nullptr;
  // The exchange empties the map before the first prefab is destroyed, so no entry outlives its
  // entity. At shutdown the world may already be gone, and then there is nothing to destroy.
  for (auto [layer, prefab] : std::exchange(mTrailPrefabs, {}))
    if (WorldSystem::Inst()) WorldSystem::Inst()->DestroyEntity(prefab);
}

void ParticleSystemData::AddComponentData(EntityManager& dstManager, Entity entity, float scale, EntityAssetParam param) {
  if (!mRefBlobParticleSystem) throw std::logic_error("A particle system is converted without being baked");
  auto batch = CDynamicBatch::Create(Main->SimulationSpace == ParticleSimulationSpace::World);
  Entity trailPrefab;
  // The index operator adds an empty entity for a layer it hasn't met, which tests false and leads
  // to the prefab being made. Later conversions on that layer find it and skip the block. Without
  // a trail the entity stays empty.
  if (HasTrail() && !(trailPrefab = mTrailPrefabs[param.IntParam])) {
    mTrailPrefabs[param.IntParam] = trailPrefab = dstManager.CreateEntity(WorldSystem::Inst()->TrailPrefabArchetype());
    dstManager.SetComponentData(trailPrefab, CVisible{true});
    dstManager.SetComponentData(trailPrefab, batch);
    dstManager.SetSharedComponentData(trailPrefab, CDynamicMeshRenderer::Create(Renderer->TrailMaterial, param.IntParam));
  }
  // Asks the baked mesh, not the reference in Renderer. The same answer sets the renderer's flag
  // and decides about CMeshParticleSystem below, so the two agree.
  bool meshes = mRefBlobParticleSystem->Renderer.Mesh.Valid();
  dstManager.AddSharedComponentData(entity, CDynamicMeshRenderer{Renderer->Material, param.IntParam, meshes});
  dstManager.AddComponentData(entity, CParticleSystem::Create(mRefBlobParticleSystem, trailPrefab, scale));
  dstManager.AddBuffer<ParticleElement>(entity).Clear();
  dstManager.AddBuffer<ParticleVertex>(entity).Clear();
  dstManager.AddBuffer<ParticleIndex>(entity).Clear();
  dstManager.AddComponentData(entity, batch);
  // An effect may have been hidden while it loaded.
  if (dstManager.AddComponent<CVisible>(entity)) dstManager.SetComponentData(entity, CVisible{true});
  if (meshes) dstManager.AddComponent<CMeshParticleSystem>(entity);
}

}  // namespace ECS
