/*
 * Gives new particles a start point and a direction taken from the emitter's shape, and works out
 * how a particle's quad or mesh is turned and how far it reaches. EmitParticle picks the function
 * for the shape's type; all chance comes from the caller's Xorshift, so the order of the draws
 * decides the outcome. Facing settles in its constructor what depends on the system, the emitter
 * and the camera, and its call operator then poses one particle at a time. The
 * CalcParticleRotation functions build a Facing for a single particle and hand out its pose.
 */
#include "ecs/particles/ParticleSystemHelper.h"

#include "ecs/world/Math.h"
#include "host/entities/Transforms.h"

namespace ECS {
namespace {

using Helper = ParticleSystemHelper;
using Shape = Helper::Shape;

// Maps u from 0..1 to a distance between the inner and the outer edge. Thickness 0 keeps points on
// the radius, 1 spreads them down to the centre; radius 4, thickness 0.25 and u 0.5 give 3 + 1 *
// 0.5 = 3.5.
float Shell(const Shape& shape, float radius, float u) {
  float inner = radius * (1 - shape.RadiusThickness);
  return inner + (radius - inner) * u;
}

Vec3 AroundZ(float radians, float radius, float z) { return {std::cos(radians) * radius, std::sin(radians) * radius, z}; }

// Angle is in degrees from the axis: radius 3 at 45 degrees widens to 5 at z = 2.
float Widened(const Shape& shape, float z) { return shape.Radius + z * std::tan(glm::radians(shape.Angle)); }

// Turns the forward axis about x, then y, then z, and places the particle along that direction.
// With a span of 180 from -90 and an Arc up to 180, z does not become negative, as the last turn
// leaves it alone.
void EmitRound(const Shape& shape, ParticleElement& p, float scale, Xorshift& rand, float span, float from) {
  Vec3 u = rand.NextFloat3(), degrees(u.x * span + from, shape.Arc * u.y - shape.Arc / 2, u.z * span + from);
  p.MoveDirection = Helper::EulerXYZ(glm::radians(degrees)) * Math::Forward();
  p.Position = p.MoveDirection * (Shell(shape, shape.Radius, rand.NextFloat()) * scale);
}

Quat Unpack(const Helper::Facing::Pose& pose, ParticleElement& p, Vec3& min, Vec3& max) {
  p.Size = pose.size;
  min = pose.min;
  max = pose.max;
  return glm::quat_cast(pose.axes);
}

}  // namespace

// Has to name the same types as the switch in EmitParticle, or particles of a supported type would
// stay unplaced.
bool Helper::SupportParticleSystemShapeType(ParticleShapeType type) {
  using enum ParticleShapeType;
  return type == Sphere || type == Hemisphere || type == Cone || type == Box || type == ConeVolume || type == Circle;
}

void Helper::EmitParticleSphere(const Shape& shape, ParticleElement& p, float scale, Xorshift& rand) {
  EmitRound(shape, p, scale, rand, 360, 0);
}

void Helper::EmitParticleHemisphere(const Shape& shape, ParticleElement& p, float scale, Xorshift& rand) {
  EmitRound(shape, p, scale, rand, 180, -90);
}

// Aims from the base at the point with the same u and angle on the ring at height StartSpeed,
// which must be set beforehand. Radius 3, angle 45, thickness 0 and speed 2 lead from ring 3 to
// ring 5: 2 out for 2 up. At speed 0 the two points coincide.
void Helper::EmitParticleCone(const Shape& shape, ParticleElement& p, float, Xorshift& rand) {
  float u = rand.NextFloat(), angle = shape.radArc * rand.NextFloat();
  p.Position = AroundZ(angle, Shell(shape, shape.Radius, u), 0);
  p.MoveDirection = Math::NormalizeSafe(AroundZ(angle, Shell(shape, Widened(shape, p.StartSpeed), u), p.StartSpeed) - p.Position);
}

void Helper::EmitParticleConeVolume(const Shape& shape, ParticleElement& p, float, Xorshift& rand) {
  float z = shape.Length * rand.NextFloat(), u = rand.NextFloat(), angle = shape.radArc * rand.NextFloat();
  p.Position = AroundZ(angle, Shell(shape, Widened(shape, z), u), z);
  // The matching point on the base has the same u and angle, so the particle continues along the
  // cone's slope.
  p.MoveDirection = Math::NormalizeSafe(p.Position - AroundZ(angle, Shell(shape, shape.Radius, u), 0));
}

void Helper::EmitParticleCircle(const Shape& shape, ParticleElement& p, float, Xorshift& rand) {
  // Drawn in a statement of its own, because C++ leaves the order in which arguments are evaluated
  // open.
  float u = rand.NextFloat();
  p.Position = AroundZ(shape.radArc * rand.NextFloat(), Shell(shape, shape.Radius, u), 0);
  p.MoveDirection = Math::NormalizeSafe(p.Position);
}

void Helper::EmitParticleBox(const Shape&, ParticleElement& p, float scale, Xorshift& rand) {
  // A cube around the origin with sides as long as the scale: 2 gives -1 to 1 on each axis.
  p.Position = (rand.NextFloat3() - 0.5f) * scale;
  p.MoveDirection = Math::Forward();
}

void Helper::EmitParticle(const Shape& shape, ParticleElement& p, float scale, Xorshift& rand) {
  switch (shape.ShapeType) {
    case ParticleShapeType::Sphere: return EmitParticleSphere(shape, p, scale, rand);
    case ParticleShapeType::Hemisphere: return EmitParticleHemisphere(shape, p, scale, rand);
    case ParticleShapeType::Cone: return EmitParticleCone(shape, p, scale, rand);
    case ParticleShapeType::Box: return EmitParticleBox(shape, p, scale, rand);
    case ParticleShapeType::ConeVolume: return EmitParticleConeVolume(shape, p, scale, rand);
    case ParticleShapeType::Circle: return EmitParticleCircle(shape, p, scale, rand);
  }
}

Helper::Facing::Facing(const BlobParticleSystem& data, const LocalToWorld* emitter, const Vec3& cameraDirection)
    : renderer_(data.Renderer), local_(emitter), toCamera_(cameraDirection) {
  if (emitter) {
    emitter_ = Math::LookAxesSafe(emitter->Forward(), emitter->Up());
    // For a pure rotation the transpose is the inverse. Without an emitter both stay the identity.
    undo_ = glm::transpose(emitter_);
  }
  front_ = undo_ * Math::NormalizeSafe(toCamera_);
  Vec3 level = Math::NormalizeSafe({toCamera_.x, 0, toCamera_.z});
  if (renderer_.RenderMode == ParticleRenderMode::HorizontalBillboard) fixed_ = undo_ * Math::LookAxesSafe(Math::Up(), level);
  if (renderer_.RenderMode == ParticleRenderMode::VerticalBillboard) fixed_ = undo_ * Math::LookAxesSafe(level, Math::Up());
}

Helper::Facing::Pose Helper::Facing::operator()(const ParticleElement& p) const {
  auto turned = [&](const glm::mat3& axes) { return Pose{axes, p.Size * -0.5f, p.Size * 0.5f, p.Size}; };
  switch (renderer_.RenderMode) {
    case ParticleRenderMode::Billboard:
    case ParticleRenderMode::Mesh:
      if (renderer_.Alignment == ParticleRenderSpace::View || renderer_.Alignment == ParticleRenderSpace::Facing)
        return turned(TowardsCamera(p.Rotation * Math::Up()));
      // Without an emitter this alignment ends at the particle's own rotation below.
      if (renderer_.Alignment == ParticleRenderSpace::World && local_)
        return turned(glm::mat3_cast(glm::inverse(p.WorldSpaceRotation2) * p.Rotation));
      break;
    case ParticleRenderMode::Stretch: return Stretched(p);
    case ParticleRenderMode::HorizontalBillboard:
    case ParticleRenderMode::VerticalBillboard: return turned(fixed_);
    default: break;
  }
  return turned(glm::mat3_cast(p.Rotation));
}

// The same as `undo_ * LookAxesSafe(toCamera_, up)`, which thousands of particles would feel.
glm::mat3 Helper::Facing::TowardsCamera(const Vec3& up) const {
  Vec3 side = glm::cross(up, toCamera_);
  float square = Math::SqrLength(side);
  // Too small when up runs along the view, too large or NaN for broken input; written as a
  // negation so that NaN lands here too. The quad then takes the world's axes.
  if (!(square > 1e-35f && square < 1e35f)) return undo_;
  side = undo_ * (side * (1 / std::sqrt(square)));
  return {side, glm::cross(front_, side), front_};
}

Helper::Facing::Pose Helper::Facing::Stretched(const ParticleElement& p) const {
  // Velocity scale 2, speed 1 and length scale 3 give 2 * 0.5 * 1 + 3 = 4.
  float stretch = renderer_.VelocityScale * 0.5f * Math::LengthSafe(p.CombinedVelocity()) + renderer_.LengthScale;
  const float emitterScale = p.WorldSpaceScale != 0 ? p.WorldSpaceScale : 1;  // an effect may grow out of nothing
  Vec3 size = local_ ? Vec3(p.Size.x, stretch * p.Size.y, p.Size.z) : Vec3(stretch * p.Size.x / emitterScale, p.Size.x, p.Size.x);
  // It lies along x: in the world from the particle on; else around it, half a width ahead.
  Vec3 half = (local_ ? Vec3(size.y, size.x, size.z) : size) * 0.5f, shift(std::fabs(size.x / 2), 0, 0);
  // Front is at right angles to the movement and turned to the camera. With side as up, the x axis
  // points against the movement, so the length trails behind; a negative stretch turns it round.
  Vec3 way = emitter_ * p.MoveDirection, side = glm::cross(way, toCamera_), front = glm::cross(side, way);
  return {undo_ * Math::LookAxesSafe(stretch < -Math::Epsilon ? -front : front, side), shift - half, shift + half, size};
}

Quat Helper::CalcParticleRotation(const CParticleSystem& ps, ParticleElement& p, const LocalToWorld& localToWorld,
                                  const Vec3& cameraDirection, Vec3& min, Vec3& max) {
  return ps.Data->Main.SimulationSpace == ParticleSimulationSpace::World
             ? CalcParticleRotationWorldSpace(ps, p, cameraDirection, min, max)
             : CalcParticleRotationLocalSpace(ps, p, localToWorld, cameraDirection, min, max);
}

Quat Helper::CalcParticleRotationLocalSpace(const CParticleSystem& ps, ParticleElement& p, const LocalToWorld& localToWorld,
                                            const Vec3& cameraDirection, Vec3& min, Vec3& max) {
  return Unpack(Facing(*ps.Data, &localToWorld, cameraDirection)(p), p, min, max);
}

Quat Helper::CalcParticleRotationWorldSpace(const CParticleSystem& ps, ParticleElement& p, const Vec3& cameraDirection, Vec3& min,
                                            Vec3& max) {
  return Unpack(Facing(*ps.Data, nullptr, cameraDirection)(p), p, min, max);
}

}  // namespace ECS
