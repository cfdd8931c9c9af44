/*
 * Declares the modules of a particle system as plain data and the class that holds them. Fields
 * fills the modules, Check names what keeps them from being used, OnCreate bakes them into a blob,
 * AddComponentData equips entities with it, and OnFree lets it go together with the trail prefabs.
 * The simulation reads the blob, so a change to a module after OnCreate doesn't reach it until
 * OnCreate runs again.
 */
#pragma once
// A particle system as files hold it, inside an effect. Every module must be there, if only as {}.
#include <optional>

#include "ecs/assets/EntityData.h"
#include "ecs/particles/BlobParticleSystem.h"

namespace ECS {

// Apart from their holder, so that they are complete where it makes them optional.
struct ParticleModules {
  // A constant is the first frame.
  struct MinMaxCurve {
    CurveData Min, Max;
    ParticleCurveMode mode{};
    // The mode travels with the curves because evaluation depends on it.
    BlobParticleSystem::MinMaxCurve BuildBlob() const { return {{Min.Frames}, {Max.Frames}, mode}; }
    void Fields(host::FieldList& f);
  };
  struct MinMaxGradient {
    Float4CurveData Min, Max;
    BlobParticleSystem::MinMaxGradient BuildBlob() const { return {{Min.Frames}, {Max.Frames}}; }
    void Fields(host::FieldList& f);
  };

  struct MainData {
    float Duration = 0;
    bool Loop = false;
    Vec2 StartDelay{0};  // least, most
    MinMaxCurve StartLifeTime, StartSpeed;
    bool StartSizeSeparateAxes = false;
    MinMaxCurve StartSizeX, StartSizeY, StartSizeZ;
    bool StartRotationSeparateAxes = false;
    MinMaxCurve StartRotationX, StartRotationY, StartRotationZ;  // radians
    MinMaxGradient StartColor;
    ParticleSimulationSpace SimulationSpace{};
    // Scales every step of the simulation, start delay and StopDelay included. At 2 a Duration of
    // 5 is over in 2.5 seconds; at 0 the effect stands still.
    float SimulationSpeed = 1;
    // OnCreate brings it to at least 1 and at most WorldSystem::MaxParticles. On emission it is
    // multiplied by the scale of the effect.
    int32_t MaxParticles = 0;
    // Held for the file's sake: baking doesn't pass it on.
    ParticleScalingMode ScalingMode{};
    void Fields(host::FieldList& f);
  };
  struct BurstData {
    // Measured from the start of a cycle, in simulated seconds.
    float Time = 0;
    // Multiplied by the effect's scale, then rounded: 5 at scale 0.5 gives 2.5 before rounding.
    MinMaxCurve Count;
    void Fields(host::FieldList& f);
  };
  struct EmissionData {
    MinMaxCurve RateOverTime;
    std::vector<BurstData> Bursts;
    void Fields(host::FieldList& f);
  };
  // Enabled governs only how the shape places a particle. Position, Rotation and Scale apply to
  // new particles even when it is false.
  struct ShapeData {
    bool Enabled = false;
    ParticleShapeType ShapeType{};
    float Angle = 0;  // degrees, as is Arc
    float Radius = 0, Length = 0;
    float RadiusThickness = 0;  // 0: from the rim alone; 1: from the whole radius
    float Arc = 0;
    Vec3 Position{0};
    Quat Rotation = kNoRotation;
    Vec3 Scale{1};
    void Fields(host::FieldList& f);
  };
  struct VelocityOverLifeTimeData {
    bool Enabled = false, WorldSpace = false;
    MinMaxCurve SpeedX, SpeedY, SpeedZ, OrbitalX, OrbitalY, OrbitalZ, OrbitalOffsetX, OrbitalOffsetY, OrbitalOffsetZ, Radial,
        SpeedModifier;
    void Fields(host::FieldList& f);
  };
  struct LimitVelocityOverLifeTimeData {
    bool Enabled = false, WorldSpace = false, SeparateAxes = false;
    MinMaxCurve LimitX, LimitY, LimitZ;
    // The share of the excess speed that each update removes: 0 never slows a particle, 1 cuts it
    // to the limit at once.
    float Dampen = 0;
    void Fields(host::FieldList& f);
  };
  struct ColorOverLifeTimeData {
    bool Enabled = false;
    MinMaxGradient Color;
    void Fields(host::FieldList& f);
  };
  // The curves are factors on the start size, so 1 leaves it as it was. Without SeparateAxes only
  // SizeX is used.
  struct SizeOverLifeTimeData {
    bool Enabled = false, SeparateAxes = false;
    MinMaxCurve SizeX, SizeY, SizeZ;
    void Fields(host::FieldList& f);
  };
  struct RotationOverLifeTimeData {
    // Without SeparateAxes only AngularVelocityZ is used.
    bool Enabled = false, SeparateAxes = false;
    MinMaxCurve AngularVelocityX, AngularVelocityY, AngularVelocityZ;  // radians a second
    void Fields(host::FieldList& f);
  };
  struct TextureSheetAnimationData {
    bool Enabled = false;
    int32_t NumTilesX = 0, NumTilesY = 0;
    // A share of the whole sheet, not a frame number: 0.5 on 16 tiles means frame 8, to which the
    // particle's StartFrame is added.
    MinMaxCurve FrameOverTime;
    glm::ivec2 StartFrame{0};  // from, below
    int32_t CycleCount = 0;
    void Fields(host::FieldList& f);
  };
  struct TrailData {
    bool Enabled = false;
    float Ratio = 0;
    MinMaxCurve LifeTime, WidthOverTrail;
    MinMaxGradient ColorOverTrail, ColorOverLifetime;
    bool InheritParticleColor = false, SizeAffectsLifetime = false, SizeAffectsWidth = false, WorldSpace = false;
    float MinVertexDistance = 0;
    void Fields(host::FieldList& f);
  };
  struct CustomData {
    struct Data {
      ParticleCustomDataMode Mode{};
      MinMaxGradient Color;
      // One curve per component; baking takes the first four.
      std::vector<MinMaxCurve> Value;
      void Fields(host::FieldList& f);
    };
    bool Enabled = false;
    Data Data1, Data2;
    void Fields(host::FieldList& f);
  };
  struct RendererData {
    ParticleRenderMode RenderMode{};
    float VelocityScale = 0, LengthScale = 0, NormalDirection = 0;
    Ref<host::Mesh> Mesh;
    Ref<host::Material> Material, TrailMaterial;
    float MinParticleSize = 0, MaxParticleSize = 0;
    ParticleRenderSpace Alignment{};
    Vec3 Pivot{0};
    bool ApplyActiveColorSpace = false;  // colours go from gamma to linear
    void Fields(host::FieldList& f);
  };
};

class ParticleSystemData final : public ParticleModules, public IConvertToComponent {
 public:
  // There must be something to draw, particles or trails. The optionals are tested first, so this
  // can be asked before Check has passed.
  bool Valid() const override { return (Renderer && Renderer->Material) || HasTrail(); }
  // Also decides whether AddComponentData makes a trail prefab, for which TrailMaterial is needed.
  bool HasTrail() const { return Trail && Trail->Enabled && Renderer && Renderer->TrailMaterial; }
  // Why OnCreate would throw; empty where it won't.
  std::string Check() const;
  void OnCreate();
  void OnFree();
  void AddComponentData(EntityManager& dstManager, Entity entity, float scale, EntityAssetParam param);
  void AddComponentData(EntityManager& dstManager, Entity entity, EntityAssetParam param) override {
    AddComponentData(dstManager, entity, 1, param);
  }
  void Fields(host::FieldList& f);

  // Counted in simulated seconds from the step after the last cycle ends. The system ends earlier
  // if its particles are gone.
  float StopDelay = 0;  // that its particles may outlast its end
  // Optional, so that Check can tell a module that is absent from one given as {}.
  std::optional<MainData> Main;
  std::optional<EmissionData> Emission;
  std::optional<ShapeData> Shape;
  std::optional<VelocityOverLifeTimeData> VelocityOverLifeTime;
  std::optional<LimitVelocityOverLifeTimeData> LimitVelocityOverLifeTime;
  std::optional<ColorOverLifeTimeData> ColorOverLifeTime;
  std::optional<SizeOverLifeTimeData> SizeOverLifeTime;
  std::optional<RotationOverLifeTimeData> RotationOverLifeTime;
  std::optional<TextureSheetAnimationData> TextureSheetAnimation;
  std::optional<TrailData> Trail;
  std::optional<CustomData> Custom;
  std::optional<RendererData> Renderer;

 private:
  // Empty until OnCreate and again after OnFree; AddComponentData throws while it is.
  Blob<BlobParticleSystem> mRefBlobParticleSystem;
  // Owned by this object: filled by AddComponentData, destroyed by OnFree.
  std::map<int32_t, Entity> mTrailPrefabs;  // by layer
};

}  // namespace ECS
