#pragma once
#include "ecs/Ecs.h"

namespace ECS {

struct BlobParticleSystem;

struct CParticleSystem {
  enum class EState : int32_t { None, WaitForStart, Running, Stopping, Stopped };

  static CParticleSystem Create(Blob<BlobParticleSystem> data, Entity trailPrefab, float scale) {
    return {std::move(data), trailPrefab, scale, scale > 1e-10f ? 1 / scale : 1};
  }
  // To the start of a cycle.
  void Reset() {
    ElapsedTime = StopElapsedTime = LastEmitElapsedTime = StartDelay = 0;
    EmissionBurstTriggerFlag = 0;
    State = EState::None;
  }
  void EntityFields(EntityVisitor visit) { visit(TrailPrefab); }

  Blob<BlobParticleSystem> Data;
  Entity TrailPrefab;
  float Scale = 1, InvScale = 1;
  float ElapsedTime = 0, StopElapsedTime = 0, LastEmitElapsedTime = 0;
  int32_t EmissionBurstTriggerFlag = 0;  // a bit for each burst that has fired in this cycle
  float StartDelay = 0;
  EState State{};
};

// On an effect's root, before its asset is converted: the scale of its children's particle systems.
struct CParticleSystemScale {
  static CParticleSystemScale Create(float scale) { return {scale}; }

  float Scale = 1;
};

// Its particles are meshes.
struct CMeshParticleSystem {
  static CMeshParticleSystem Create() { return {}; }
};

// The living particles, the oldest first.
struct ParticleElement {
  // Keeps a chunk to a handful of systems, so that there is work for every thread.
  static constexpr int kInlineCapacity = 8;
  Vec3 CombinedVelocity() const { return Velocity + AnimatedVelocity; }
  void EntityFields(EntityVisitor visit) { visit(TrailEntity); }

  float LifeTime = 0;
  Vec3 MoveDirection{0, 0, 1};
  float StartSpeed = 0;
  Vec3 Velocity{0}, AnimatedVelocity{0};
  float SpeedModifier = 1;
  Vec3 StartSize{0}, Size{0};
  Vec3 Position{0};  // in the space of the simulation
  Quat Rotation = kNoRotation;
  int32_t StartFrame = 0;
  Vec4 TextureST{1, 1, 0, 0};
  Vec4 StartColor{0}, Color{0};
  Entity TrailEntity;
  Vec4 CustomData1{0}, CustomData2{0};
  // The frame of the modules' vectors: the emitter's at emission where the simulation is in the world.
  float WorldSpaceScale = 1;
  Quat WorldSpaceRotation = kNoRotation;
  // The emitter's at emission, in either space.
  float WorldSpaceScale2 = 1;
  Quat WorldSpaceRotation2 = kNoRotation;
  float ElapsedTime = 0, NormalizedTime = 0;
  float MinMaxCurveLerpX = 0, MinMaxCurveLerpY = 0, MinMaxCurveLerpZ = 0;
  Vec3 RendererPivot{0};
};

struct CTrail {
  static CTrail Create(float width, float time, float minVertexDistance) { return {false, width, time, minVertexDistance}; }

  bool EnableSamplePoint = false;  // takes the entity's translation as a point in each frame
  float Width = 0;
  float Time = 0;  // that a point lives
  float MinVertexDistance = 0;
  Vec4 Color{1}, CustomData{0};
  float Length = 0;
};

// The newest first.
struct TrailPoint {
  static constexpr int kInlineCapacity = 0;
  static TrailPoint Create(const Vec3& p, const Vec3& forward, float dist) { return {.Pos = p, .Forward = forward, .Dist = dist}; }

  Vec3 Pos{0};
  float Width = 0;
  Vec4 Color{1};
  Vec3 Forward{0, 0, 1};  // to the next older point
  float ElapsedTime = 0;
  float Dist = 0;  // to that point
};

}  // namespace ECS
