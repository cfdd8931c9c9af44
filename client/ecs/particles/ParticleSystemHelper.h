#pragma once
// Where particles start, and how they face the camera. All of it may be called from jobs.
#include "ecs/particles/BlobParticleSystem.h"
#include "ecs/particles/ParticleComponents.h"

namespace ECS {

class ParticleSystemHelper {
 public:
  using Shape = BlobParticleSystem::BlobShape;

  static bool SupportParticleSystemShapeType(ParticleShapeType type);
  // Each sets Position and MoveDirection, in the shape's own axes. Only sphere, hemisphere and box heed the scale.
  static void EmitParticleSphere(const Shape& shape, ParticleElement& p, float scale, Xorshift& rand);
  static void EmitParticleHemisphere(const Shape& shape, ParticleElement& p, float scale, Xorshift& rand);
  static void EmitParticleCone(const Shape& shape, ParticleElement& p, float scale, Xorshift& rand);
  static void EmitParticleConeVolume(const Shape& shape, ParticleElement& p, float scale, Xorshift& rand);
  static void EmitParticleCircle(const Shape& shape, ParticleElement& p, float scale, Xorshift& rand);
  static void EmitParticleBox(const Shape& shape, ParticleElement& p, float scale, Xorshift& rand);
  // By the shape's type; another type leaves the particle as it is.
  static void EmitParticle(const Shape& shape, ParticleElement& p, float scale, Xorshift& rand);

  // The turn of the particle's quad or mesh, and its corners. `cameraDirection` points at the camera. A stretched
  // particle's Size is changed, so hand in a copy.
  static Quat CalcParticleRotation(const CParticleSystem& ps, ParticleElement& p, const LocalToWorld& localToWorld,
                                   const Vec3& cameraDirection, Vec3& min, Vec3& max);
  static Quat CalcParticleRotationLocalSpace(const CParticleSystem& ps, ParticleElement& p, const LocalToWorld& localToWorld,
                                             const Vec3& cameraDirection, Vec3& min, Vec3& max);
  static Quat CalcParticleRotationWorldSpace(const CParticleSystem& ps, ParticleElement& p, const Vec3& cameraDirection, Vec3& min,
                                             Vec3& max);

  // The same for all particles of one system, with what they share worked out once.
  class Facing {
   public:
    struct Pose {
      glm::mat3 axes;
      Vec3 min, max, size;
    };
    // Without an emitter: for particles that are in the world.
    Facing(const BlobParticleSystem& data, const LocalToWorld* emitter, const Vec3& cameraDirection);
    Pose operator()(const ParticleElement& p) const;

   private:
    Pose Stretched(const ParticleElement& p) const;
    glm::mat3 TowardsCamera(const Vec3& up) const;

    const BlobParticleSystem::BlobRenderer& renderer_;
    bool local_;
    Vec3 toCamera_, front_;  // the latter as the emitter sees it, of unit length
    glm::mat3 emitter_{1}, undo_{1}, fixed_{1};
  };

  // Puts a new point in front, or moves the first one where it lies too near; drops those that are too old or too many.
  static void AddTrailPoint(CTrail& trail, Buffer<TrailPoint> points, const Vec3& position);

  static Quat AboutX(float radians) { return {std::cos(radians / 2), std::sin(radians / 2), 0, 0}; }
  static Quat AboutY(float radians) { return {std::cos(radians / 2), 0, std::sin(radians / 2), 0}; }
  static Quat AboutZ(float radians) { return {std::cos(radians / 2), 0, 0, std::sin(radians / 2)}; }
  // About these axes, in this order.
  static Quat EulerZXY(const Vec3& radians) { return AboutY(radians.y) * AboutX(radians.x) * AboutZ(radians.z); }
  static Quat EulerXYZ(const Vec3& radians) { return AboutZ(radians.z) * AboutY(radians.y) * AboutX(radians.x); }
};

}  // namespace ECS
