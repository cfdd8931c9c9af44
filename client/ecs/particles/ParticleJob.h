#pragma once
#include "ecs/particles/ParticleSystemHelper.h"
#include "ecs/rendering/RenderComponents.h"
#include "ecs/world/Math.h"
#include "host/entities/CommandBuffer.h"

namespace ECS {

// From the emitter to the farthest of them.
template <class Point>
CBounds BoundsOf(Buffer<Point> points, Vec3 Point::* place) {
  float most = 1e-6f;
  for (const Point& point : points) most = std::max(most, Math::SqrLength(point.*place));
  return {{}, std::sqrt(most), 2 * std::sqrt(most)};
}

// One frame of one particle system. All systems of a chunk draw from one generator, so the order of the draws below
// is part of how effects look.
struct ParticleJob {
  // Whether the system has ended.
  bool UpdateParticleSystem(float deltaTime);

  void UpdateEmission(float t);
  // False where there is no room.
  bool EmitOneParticle(float t);
  Entity EmitTrail();

  void UpdateParticles();
  void UpdateVelocity();
  void UpdateVelocityLimit();
  void UpdateLinearMove();
  void UpdateColor();
  void UpdateSize();
  void UpdateRotation();
  void UpdateTextureSheetAnimation();
  void UpdateCustomData();
  void UpdateTrail();
  Vec4 GetCustomData(const BlobParticleSystem::BlobCustomData::Data& stream, float t);
  static float DampenLimit(float speed, float limit, float dampen) {
    return speed > limit ? limit + (speed - limit) * (1 - dampen) : speed;
  }

  EntityManager& entities;  // for the trails, of which each belongs to one particle
  CommandBuffer& commands;
  int jobIndex;
  Xorshift& mRand;
  Entity entity;
  CParticleSystem& ps;
  const BlobParticleSystem& data;
  Buffer<ParticleElement> particles;
  const LocalToWorld& localToWorld;
  float dt = 0;
  bool mEmittedTrail = false;
};

}  // namespace ECS
