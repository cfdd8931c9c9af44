/*
 * Holds the settings of one particle system, grouped by module, and evaluates the curves and
 * gradients in them. Nothing here changes while particles run: the clock, the state and the bursts
 * already fired are in CParticleSystem, and what belongs to one particle is in ParticleElement.
 * Values that vary between particles lie between a Min and a Max, and the caller brings the random
 * generator or the mixing factor.
 */
#pragma once
// A particle system as jobs read it. A module that isn't enabled is empty.
#include "ecs/assets/Curves.h"
#include "ecs/assets/Records.h"
#include "host/entities/Xorshift.h"

namespace ECS {

// Tells EvaluateV2 which curves count and whether time does. Constants are stored as curves too,
// and read at time 0.
enum class ParticleCurveMode : int32_t { Constant, Curve, TwoCurves, TwoConstants };
enum class ParticleSimulationSpace : int32_t { Local, World, Custom };
enum class ParticleScalingMode : int32_t { Hierarchy, Local, Shape };
// Files may hold the numbers of other shapes, up to 20.
enum class ParticleShapeType : int32_t { Sphere = 0, Hemisphere = 2, Cone = 4, Box = 5, ConeVolume = 8, Circle = 10 };
enum class ParticleRenderMode : int32_t { Billboard, Stretch, HorizontalBillboard, VerticalBillboard, Mesh, None };
enum class ParticleRenderSpace : int32_t { View, World, Local, Facing, Velocity };
enum class ParticleCustomDataMode : int32_t { Disabled, Vector, Color };

struct BlobParticleSystem {
  // An empty Max is the same as Min.
  struct MinMaxCurve {
    // These two pay no heed to the mode. The second mixes by the time itself.
    float Evaluate(float t, Xorshift& rand) const { return Mix(t, rand.NextFloat()); }
    float Evaluate(float t) const { return Mix(t, t); }
    // With TwoCurves, a Min of 2 and a Max of 6 at this time and a lerp of 0.25 give 2 + 4 * 0.25
    // = 3. A caller that passes the same lerp each time keeps a particle on its own curve between
    // the two; the default of 0 stays on Min.
    float EvaluateV2(float time, float lerp = 0) const {
      switch (mode) {
        case ParticleCurveMode::Constant: return Min.Evaluate(0);
        case ParticleCurveMode::Curve: return Min.Evaluate(time);
        case ParticleCurveMode::TwoCurves: return Mix(time, lerp);
        case ParticleCurveMode::TwoConstants: return Mix(0, lerp);
      }
      // Reached by a number outside the four modes, which the enum's int32_t can hold.
      return Failed();
    }
    float EvaluateV2Rand(float time, Xorshift& rand) const;

    // The lerp isn't clamped, so one outside 0 to 1 goes beyond the two curves. Without frames in
    // Max it has no effect.
    float Mix(float time, float lerp) const {
      float a = Min.Evaluate(time);
      return Max.Frames.empty() ? a : a + (Max.Evaluate(time) - a) * lerp;
    }
    float Failed() const;

    BlobCurve Min, Max;
    // Zero is Constant, so a curve whose mode is never set gives EvaluateV2 the start of Min.
    ParticleCurveMode mode{};
  };
  struct MinMaxGradient {
    // One draw for each channel.
    Vec4 Evaluate(float t, Xorshift& rand) const {
      // The braces fix the order of the draws: r, g, b, a. All four are drawn even if Max is
      // empty, so the generator moves on by the same amount either way. As the channels mix apart,
      // black and white can give (0.2, 0.9, 0.5), not just greys.
      Vec4 a = Min.Evaluate(t), mix{rand.NextFloat(), rand.NextFloat(), rand.NextFloat(), rand.NextFloat()};
      return Max.Frames.empty() ? a : a + (Max.Evaluate(t) - a) * mix;
    }

    BlobFloat4Curve Min, Max;
  };

  struct BlobMain {
    float Duration = 0, InvDuration = 0;
    bool Loop = false;
    Vec2 StartDelay{0};
    MinMaxCurve StartLifeTime, StartSpeed;
    bool StartSizeSeparateAxes = false;
    MinMaxCurve StartSizeX, StartSizeY, StartSizeZ;
    bool StartRotationSeparateAxes = false;
    MinMaxCurve StartRotationX, StartRotationY, StartRotationZ;
    MinMaxGradient StartColor;
    ParticleSimulationSpace SimulationSpace{};
    // This and MaxParticles start at zero, so whatever fills the module has to set both.
    float SimulationSpeed = 0;
    int32_t MaxParticles = 0;
  };
  struct BlobBurst {
    float Time = 0;
    MinMaxCurve Count;
  };
  struct BlobEmission {
    MinMaxCurve RateOverTime;
    // A burst's place here goes with its bit in CParticleSystem::EmissionBurstTriggerFlag, an
    // int32_t, so there is room for 32, and their order must hold during a cycle.
    std::vector<BlobBurst> Bursts;
  };
  struct BlobShape {
    bool Enabled = false;
    // May be a number that the enum has no name for, so a switch on it needs a way out for the
    // rest.
    ParticleShapeType ShapeType{};
    float Angle = 0, Radius = 0, Length = 0, RadiusThickness = 0, Arc = 0, radArc = 0;
    Mat4 Transform{1};
  };
  struct BlobVelocityOverLifeTime {
    bool Enabled = false, WorldSpace = false;
    MinMaxCurve SpeedX, SpeedY, SpeedZ, OrbitalX, OrbitalY, OrbitalZ, OrbitalOffsetX, OrbitalOffsetY, OrbitalOffsetZ, Radial,
        SpeedModifier;
  };
  struct BlobLimitVelocityOverLifeTime {
    bool Enabled = false, WorldSpace = false, SeparateAxes = false;
    MinMaxCurve LimitX, LimitY, LimitZ;
    float Dampen = 0;
  };
  struct BlobColorOverLifeTime {
    bool Enabled = false;
    // Evaluate draws anew at each call, so a particle keeps a steady colour between Min and Max
    // only if its generator starts from the same state each time.
    MinMaxGradient Color;
  };
  struct BlobSizeOverLifeTime {
    bool Enabled = false, SeparateAxes = false;
    MinMaxCurve SizeX, SizeY, SizeZ;
  };
  struct BlobRotationOverLifeTime {
    bool Enabled = false, SeparateAxes = false;
    MinMaxCurve AngularVelocityX, AngularVelocityY, AngularVelocityZ;
  };
  struct BlobTextureSheetAnimation {
    bool Enabled = false;
    glm::ivec2 NumTiles{0};
    Vec2 InvNumTiles{0};
    MinMaxCurve FrameOverTime;
    glm::ivec2 StartFrame{0};
    int32_t CycleCount = 0;
  };
  struct BlobTrail {
    bool Enabled = false;
    float Ratio = 0;
    MinMaxCurve LifeTime, WidthOverTrail;
    MinMaxGradient ColorOverTrail, ColorOverLifetime;
    bool InheritParticleColor = false, SizeAffectsLifetime = false, SizeAffectsWidth = false;
    float MinVertexDistance = 0;
  };
  struct BlobCustomData {
    struct Data {
      ParticleCustomDataMode Mode{};
      MinMaxGradient Color;
      // May hold fewer than four, so check the size before taking one by index.
      std::vector<MinMaxCurve> Value;  // four at most
    };
    bool Enabled = false;
    Data Data1, Data2;
  };
  struct BlobRenderer {
    BlobMesh Mesh;
    // Zero is Billboard; None has to be set.
    ParticleRenderMode RenderMode{};
    float VelocityScale = 0, LengthScale = 0;
    ParticleRenderSpace Alignment{};
    Vec3 Pivot{0};
    bool ApplyActiveColorSpace = false;
  };

  // Main, Emission and Renderer have no Enabled flag and always count. For the other modules, test
  // it before reading their curves.
  float StopDelay = 0;
  BlobMain Main;
  BlobEmission Emission;
  BlobShape Shape;
  BlobVelocityOverLifeTime VelocityOverLifeTime;
  BlobLimitVelocityOverLifeTime LimitVelocityOverLifeTime;
  BlobColorOverLifeTime ColorOverLifeTime;
  BlobSizeOverLifeTime SizeOverLifeTime;
  BlobRotationOverLifeTime RotationOverLifeTime;
  BlobTextureSheetAnimation TextureSheetAnimation;
  BlobTrail Trail;
  BlobCustomData CustomData;
  BlobRenderer Renderer;
};

}  // namespace ECS
