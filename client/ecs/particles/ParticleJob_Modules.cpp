// Each module reads a particle's NormalizedTime as the last frame left it.
#include "ecs/particles/ParticleJob.h"
#include "ecs/world/Math.h"
#include "host/base/Numbers.h"

namespace ECS {
namespace {

using Curve = BlobParticleSystem::MinMaxCurve;
using Helper = ParticleSystemHelper;

// Braces evaluate from left to right, so the draws come as X, Y, Z. As arguments of an ordinary
// call their order would be up to the compiler, and effects could look different.
Vec3 Drawn(const Curve& x, const Curve& y, const Curve& z, float t, Xorshift& rand) {
  return Vec3{x.Evaluate(t, rand), y.Evaluate(t, rand), z.Evaluate(t, rand)};
}

// With the mix that the particle drew when it was born.
Vec3 Own(const Curve& x, const Curve& y, const Curve& z, const ParticleElement& p) {
  float t = p.NormalizedTime;
  return {x.EvaluateV2(t, p.MinMaxCurveLerpX), y.EvaluateV2(t, p.MinMaxCurveLerpY), z.EvaluateV2(t, p.MinMaxCurveLerpZ)};
}
// A single curve always uses the X mix, even where the curve passed in is the one for Z, as in
// UpdateRotation.
float Own(const Curve& curve, const ParticleElement& p) { return curve.EvaluateV2(p.NormalizedTime, p.MinMaxCurveLerpX); }

// A divisor of 0 gives no movement instead of infinity or NaN, which matters for dt when the
// simulation speed is 0.
Vec3 Over(const Vec3& v, float divisor) { return divisor != 0 ? v / divisor : Vec3(0); }

}  // namespace

// Sets AnimatedVelocity anew each frame, so nothing adds up from earlier frames. Speed, centre and
// orbit are evaluated with the shared generator, while the radial speed uses the mix the particle
// keeps for life.
void ParticleJob::UpdateVelocity() {
  const auto& module = data.VelocityOverLifeTime;
  for (ParticleElement& p : particles) {
    float t = p.NormalizedTime;
    Vec3 speed = Drawn(module.SpeedX, module.SpeedY, module.SpeedZ, t, mRand);
    Vec3 center = Drawn(module.OrbitalOffsetX, module.OrbitalOffsetY, module.OrbitalOffsetZ, t, mRand);
    // Radians an update, not a second.
    Vec3 orbit = Drawn(module.OrbitalX, module.OrbitalY, module.OrbitalZ, t, mRand);
    float radial = module.Radial.EvaluateV2(t, p.MinMaxCurveLerpZ);
    auto inSimulation = [&](const Vec3& own) { return p.WorldSpaceRotation * own * p.WorldSpaceScale; };
    p.AnimatedVelocity = inSimulation(speed);
    // Only the speeds may be given in the world: an orbit that was turned or scaled would lead away.
    if (module.WorldSpace) p.AnimatedVelocity = glm::inverse(p.WorldSpaceRotation2) * Over(p.AnimatedVelocity, p.WorldSpaceScale2);
    if (orbit != Vec3(0) || radial != 0) {
      // Brings the position back into the emitter's own axes, relative to the orbit's centre, so
      // that the turn happens around that centre.
      Vec3 local = Over(glm::inverse(p.WorldSpaceRotation) * p.Position, p.WorldSpaceScale) - center;
      Vec3 moved = Helper::EulerZXY(orbit) * local;
      // The wanted displacement is divided by dt because UpdateLinearMove multiplies by dt again.
      // With no orbit, a radial speed of 2 and a dt of 0.02, the particle is to move 0.04 outward,
      // which makes a velocity of 2.
      p.AnimatedVelocity += inSimulation(Over(moved + Math::NormalizeSafe(moved) * (radial * dt) - local, dt));
    }
    p.SpeedModifier = module.SpeedModifier.EvaluateV2(t);
  }
}

// Each update takes away the share Dampen of what exceeds the limit, whatever dt is. A speed of 10
// with limit 4 and Dampen 0.25 becomes 4 + 6 * 0.75 = 8.5; with Dampen 1 it drops to 4 at once.
void ParticleJob::UpdateVelocityLimit() {
  const auto& module = data.LimitVelocityOverLifeTime;
  for (ParticleElement& p : particles) {
    Vec3 velocity = p.CombinedVelocity();
    if (module.SeparateAxes) {
      Vec3 limit = Own(module.LimitX, module.LimitY, module.LimitZ, p);
      if (module.WorldSpace) limit = p.WorldSpaceRotation * limit * p.WorldSpaceScale;
      // Magnitudes are compared and the sign is put back afterwards. The limit needs fabs too,
      // since the rotation above can make a component negative.
      for (int axis = 0; axis < 3; ++axis)
        velocity[axis] =
            std::copysign(DampenLimit(std::fabs(velocity[axis]), std::fabs(limit[axis]), module.Dampen), velocity[axis]);
    } else {
      velocity = p.MoveDirection * DampenLimit(Math::LengthSafe(velocity), Own(module.LimitX, p), module.Dampen);
    }
    // The limit applies to the combined velocity, but only Velocity is stored, so the animated
    // part is taken out again before UpdateLinearMove combines them.
    p.Velocity = velocity - p.AnimatedVelocity;
  }
}

void ParticleJob::UpdateLinearMove() {
  for (ParticleElement& p : particles) p.Position += p.CombinedVelocity() * (dt * p.SpeedModifier);
}

void ParticleJob::UpdateColor() {
  // The draws are made on a copy, which has to be written back after the loop; otherwise the next
  // module would draw the same numbers again.
  Xorshift random = mRand;
  for (ParticleElement& p : particles) p.Color = p.StartColor * data.ColorOverLifeTime.Color.Evaluate(p.NormalizedTime, random);
  mRand = random;
}

// Starts from StartSize every frame, so the curve's factor doesn't compound. Without separate axes
// the X curve scales all three.
void ParticleJob::UpdateSize() {
  const auto& module = data.SizeOverLifeTime;
  for (ParticleElement& p : particles)
    p.Size = p.StartSize * (module.SeparateAxes ? Own(module.SizeX, module.SizeY, module.SizeZ, p) : Vec3(Own(module.SizeX, p)));
}

// Unlike colour and size, rotation accumulates: each frame multiplies a turn of angular velocity
// times dt onto the last one.
void ParticleJob::UpdateRotation() {
  const auto& module = data.RotationOverLifeTime;
  for (ParticleElement& p : particles)
    p.Rotation *= module.SeparateAxes
                      ? Helper::EulerXYZ(Own(module.AngularVelocityX, module.AngularVelocityY, module.AngularVelocityZ, p) * dt)
                      : Helper::AboutZ(Own(module.AngularVelocityZ, p) * dt);
}

void ParticleJob::UpdateTextureSheetAnimation() {
  const auto& sheet = data.TextureSheetAnimation;
  int64_t tiles = int64_t(sheet.NumTiles.x) * sheet.NumTiles.y;
  for (ParticleElement& p : particles) {
    // Only the fraction of the cycles counts: with 2 cycles, a NormalizedTime of 0.75 gives 1.5
    // and reads the curve at 0.5.
    float cycles = p.NormalizedTime * float(sheet.CycleCount), share = sheet.FrameOverTime.Evaluate(cycles - std::floor(cycles));
    // On a 4 by 4 sheet with StartFrame 0, a share of 0.5 gives frame 8, hence column 0 and row 4
    // - 1 - 2 = 1 from the bottom. A share of 1 gives 16 and wraps to frame 0. Baking keeps both
    // tile counts at 1 or more, so the modulo never divides by 0.
    int64_t frame = (int64_t(host::Truncate(share * float(tiles) + 0.5f)) + p.StartFrame) % tiles;
    // From the top left, row by row.
    Vec2 tile(frame % sheet.NumTiles.x, sheet.NumTiles.y - 1 - frame / sheet.NumTiles.x);
    p.TextureST = Vec4(sheet.InvNumTiles, tile * sheet.InvNumTiles);
  }
}

// A vector stream fills one component per curve, up to four, and leaves the rest 0. A mode that is
// neither Color nor Vector gives zeros and draws nothing.
Vec4 ParticleJob::GetCustomData(const BlobParticleSystem::BlobCustomData::Data& stream, float t) {
  if (stream.Mode == ParticleCustomDataMode::Color) return stream.Color.Evaluate(t, mRand);
  Vec4 value(0);
  if (stream.Mode != ParticleCustomDataMode::Vector) return value;
  for (int i = 0; i < std::min(int(stream.Value.size()), 4); ++i) value[i] = stream.Value[i].Evaluate(t, mRand);
  return value;
}

void ParticleJob::UpdateCustomData() {
  for (ParticleElement& p : particles) {
    p.CustomData1 = GetCustomData(data.CustomData.Data1, p.NormalizedTime);
    p.CustomData2 = GetCustomData(data.CustomData.Data2, p.NormalizedTime);
  }
}

}  // namespace ECS
