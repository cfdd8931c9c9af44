/*
 * Plays particle systems and trails in a small world and compares the buffers they leave behind.
 * Play builds an asset from plain defaults, lets the test change it, and attaches it to an entity
 * at z = 10; Run then steps the world, and All or Count reads the result. The expected numbers
 * rest on steps of an eighth of a second: at speed 1, four steps make 0.5. ParticleShapes does
 * without a world and calls the helper directly.
 */
#include "ecs/EcsTest.h"
#include "ecs/particles/ParticleSystemData.h"
#include "ecs/particles/ParticleSystemHelper.h"
#include "ecs/particles/TrailRendererData.h"
#include "ecs/rendering/DynamicMesh.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/entities/Jobs.h"

namespace ECS {
namespace {

using testing::ElementsAre;
using Data = ParticleSystemData;
using Change = std::function<void(Data&)>;

Data::MinMaxCurve Is(float value) { return {{{value}}}; }
// A curve over the life of the particle; Goes(0, 4) is expected to give 2 halfway.
Data::MinMaxCurve Goes(float from, float to) { return {{{from, to}}, {}, ParticleCurveMode::Curve}; }

class Particles : public EcsTest {
 protected:
  // Unless it is changed: one white particle of size 1 that flies along z at 1 for 1 s, 10 before the camera.
  Entity Play(const Change& change, float scale = 1) {
    Data& data = assets.emplace_back();
    data.StopDelay = 9;
    data.Main = {.Duration = 2,
                 .StartLifeTime = Is(1),
                 .StartSpeed = Is(1),
                 .StartSizeX = Is(1),
                 .StartColor = {{{Vec4(1)}}},
                 .MaxParticles = 128};
    data.Emission = {.Bursts = {{0, Is(1)}}};
    data.Shape.emplace();
    data.LimitVelocityOverLifeTime.emplace();
    data.ColorOverLifeTime.emplace();
    data.SizeOverLifeTime.emplace();
    data.RotationOverLifeTime.emplace();
    data.TextureSheetAnimation.emplace();
    data.Trail.emplace();
    data.Custom.emplace();
    data.VelocityOverLifeTime = {.SpeedModifier = Is(1)};
    data.Renderer = {.Material = material};
    // Comes after the defaults so that it can override them, and before OnCreate, which has to see
    // the final values.
    change(data);
    data.OnCreate();
    Entity entity = Body({0, 0, 10}, CBounds{}, CCullingState{}, CTransfromHierarchyRoot{});
    data.AddComponentData(entities, entity, scale, {});
    return entity;
  }
  // Returns a copy, so the elements stay readable after later steps change the buffer or destroy
  // its entity.
  template <class T>
  std::vector<T> All(Entity entity) {
    Buffer<const T> buffer = entities.FindBuffer<T>(entity);
    return {buffer.begin(), buffer.end()};
  }
  int Count(Entity entity) { return entities.FindBuffer<ParticleElement>(entity).Length(); }

  // A deque leaves its elements where they are when more are added at the end, so a test can play
  // many systems without moving the earlier assets.
  std::deque<Data> assets;
  host::Material* material = Make<host::Material>();
};

TEST_F(Particles, EmitByRateAndBurstWithinTheirCap) {
  auto rate = [](float perSecond) { return [=](Data& d) { d.Emission = {Is(perSecond)}; }; };
  auto bursts = [](std::vector<Data::BurstData> all) { return [=](Data& d) { d.Emission->Bursts = all; }; };
  // Six steps make 0.75 s. A rate of 100 is held to one particle a step; 1.5 a second makes 1.125
  // and so 1, while 0.5 makes 0.375 and so none. Scale bears on a burst, where 5 * 0.5 = 2.5 gives
  // 2, and on the cap, where 128 * 2 = 256. Of 33 bursts only 32 count. A life of 0 or a delay of
  // 1 s leaves nothing.
  const std::pair<Entity, int> cases[] = {
      {Play(rate(100)), 6},
      {Play(rate(0.5f)), 0},
      {Play(rate(1.5f)), 1},
      {Play(rate(1.5f), 0.25f), 3},
      {Play(bursts({{0, Is(1)}, {1.5f, Is(2)}, {-1, Is(4)}})), 3},
      {Play(bursts({33, {0, Is(1)}})), 32},
      {Play(bursts({{0, Is(5)}}), 0.5f), 2},
      {Play(bursts({{0, Is(1e9)}}), 2), 256},
      {Play([](Data& d) { d.Main->StartLifeTime = Is(0); }), 0},
      {Play([](Data& d) { d.Main->StartDelay = {1, 1}; }), 0},
  };
  Run(6);
  // The message is the row's index, as the rows have no names.
  for (const auto& one : cases) EXPECT_EQ(Count(one.first), one.second) << &one - cases;
}

TEST_F(Particles, LoopOrEndAndWaitForACamera) {
  auto brief = [](bool loop, float stopDelay) {
    return [=](Data& d) {
      // Two steps long, so a system that does not loop is over well before the checks.
      d.Main->Duration = 0.25f;
      d.Main->Loop = loop;
      d.StopDelay = stopDelay;
    };
  };
  Entity loops = Play(brief(true, 0)), cut = Play(brief(false, 0)), lingers = Play(brief(false, 9));
  camera->Enabled(false);
  Run(20);
  camera->Enabled(true);
  Run(7);
  EXPECT_EQ(Count(loops), 3);
  EXPECT_FALSE(entities.IsAlive(cut));
  // 0.875 is 7 steps at speed 1, which shows that the 20 steps without a camera did not move the
  // particle.
  EXPECT_NEAR(entities.Read<CBounds>(lingers).Radius, 0.875f, 1e-3);
  Run(3);
  // Ten steps with a camera make 1.25 s, more than the particle's life of 1 s. The system has to
  // go then, although its StopDelay is 9.
  EXPECT_FALSE(entities.IsAlive(lingers));
}

TEST_F(Particles, ModulesShapeTheirLife) {
  using P = const ParticleElement&;
  auto position = [](P p) { return Vec4(p.Position, 0); };
  // Starts at -8 against a limit of 2, or of 4 along z when taken per axis. A dampen of 0.5
  // removes half of the excess in each step: 8 becomes 6, 5, 4.5, 4.25 and, after the fifth,
  // 4.125.
  auto limited = [](bool perAxis, float dampen) {
    return [=](Data& d) {
      d.Main->StartSpeed = Is(-8);
      d.LimitVelocityOverLifeTime = {true, false, perAxis, Is(2), Is(0), Is(4), dampen};
    };
  };
  // The particle stands still at x = 1, so the one field under test accounts for all movement. In
  // five steps, 0.625 s, a speed of 8 adds 5 and an orbit of 0.1 adds up to 0.5 radians.
  auto moved = [](auto field, float value) {
    return [=](Data& d) {
      d.Main->StartSpeed = Is(0);
      d.Shape->Position = {1, 0, 0};
      d.VelocityOverLifeTime->Enabled = true;
      (*d.VelocityOverLifeTime).*field = Is(value);
    };
  };
  using Velocity = Data::VelocityOverLifeTimeData;
  // Played ahead of the table because its scale is written once the entity exists. It must trace
  // the same circle as the unscaled one.
  const Entity smallOrbit = Play([&](Data& d) {
    moved(&Velocity::OrbitalZ, 0.1f)(d);
    d.VelocityOverLifeTime->WorldSpace = true;
  });
  entities.Write<Scale>(smallOrbit).Value = 0.5f;
  const struct {
    Entity entity;
    std::function<Vec4(P)> read;
    Vec4 expected;
  } cases[] = {
      {Play([](Data& d) { d.Main->SimulationSpeed = 0.5f; }), position, {0, 0, 0.3125f, 0}},
      {Play([](Data& d) { d.Main->SimulationSpace = ParticleSimulationSpace::World; }), position, {0, 0, 10.625f, 0}},
      {Play(moved(&Velocity::SpeedY, 8)), position, {1, 5, 0, 0}},
      {Play(moved(&Velocity::OrbitalZ, 0.1f)), position, {std::cos(0.5f), std::sin(0.5f), 0, 0}},
      {smallOrbit, position, {std::cos(0.5f), std::sin(0.5f), 0, 0}},
      {Play(moved(&Velocity::Radial, 8)), position, {6, 0, 0, 0}},
      {Play([&](Data& d) {
         // With the simulation at a standstill the orbit has to stand still too.
         moved(&Velocity::OrbitalZ, 1)(d);
         d.Main->SimulationSpeed = 0;
       }),
       position,
       {1, 0, 0, 0}},
      {Play(limited(false, 1)), position, {0, 0, 1.25f, 0}},
      {Play(limited(true, 0.5f)), [](P p) { return Vec4(p.Velocity, 0); }, {0, 0, -4.125f, 0}},
      {Play([](Data& d) { d.ColorOverLifeTime = {true, {{{Vec4(1), Vec4(1, 0, 0, 0)}}}}; }),
       [](P p) { return p.Color; },
       {1, 0.5f, 0.5f, 0.5f}},
      {Play([](Data& d) { d.SizeOverLifeTime = {true, true, Goes(0, 4), Is(3), Is(1)}; }),
       [](P p) { return Vec4(p.Size, 0); },
       {2, 3, 1, 0}},
      {Play([](Data& d) { d.RotationOverLifeTime = {.Enabled = true, .AngularVelocityZ = Is(1.6f)}; }),
       [](P p) { return Vec4(p.Rotation * Math::Right(), 0); },
       {std::cos(1.0f), std::sin(1.0f), 0, 0}},
      {Play([](Data& d) { d.TextureSheetAnimation = {true, 4, 2, Goes(0, 1), {1, 2}, 1}; }),
       [](P p) { return p.TextureST; },
       {0.25f, 0.5f, 0.25f, 0}},
      {Play([](Data& d) { d.Custom = {true, {ParticleCustomDataMode::Vector, {}, {Is(1), Goes(0, 4), Is(3), Is(4), Is(5)}}}; }),
       [](P p) { return p.CustomData1; },
       {1, 2, 3, 4}},
  };
  // Positions are those of 0.625 s, but the curves over life are expected at 0.5: white to clear
  // red gives 0.5 in three channels, and a size from 0 to 4 gives 2. Turning at 1.6 for 0.625 s
  // makes 1 radian.
  Run(5);
  for (const auto& one : cases) EXPECT_THAT(one.read(All<ParticleElement>(one.entity).at(0)), Near(one.expected)) << &one - cases;
}

TEST(ParticleShapes, PlaceAndAim) {
  using enum ParticleShapeType;
  using V = const Vec3&;
  auto near = [](float a, float b) { return std::fabs(a - b) < 1e-3f; };
  auto across = [](V v) { return glm::length(Vec2(v)); };
  // The checks follow from the shape passed below: angle 45, radius 3, length 5, thickness 0 and
  // an arc of 90 degrees, at scale 2. Sphere and hemisphere heed the scale, so their points lie 6
  // out, while cone and circle stay at 3. At 45 degrees a particle goes as far outwards as along
  // z. Type 7 has no case in EmitParticle and must leave the particle's defaults.
  const std::pair<ParticleShapeType, std::function<bool(V at, V way)>> cases[] = {
      {Sphere, [&](V at, V way) { return near(glm::distance(at, way * 6.0f), 0); }},
      {Hemisphere, [&](V at, V) { return near(glm::length(at), 6) && at.z >= 0; }},
      {Cone, [&](V at, V way) { return near(across(at), 3) && at.z == 0 && near(across(way), way.z); }},
      {ConeVolume, [&](V at, V way) { return at.z < 5 && near(across(at), 3 + at.z) && near(across(way), way.z); }},
      {Circle, [&](V at, V way) { return at.x >= 0 && at.y >= 0 && near(glm::distance(at, way * 3.0f), 0); }},
      {Box, [&](V at, V way) { return host::Bounds{{}, Vec3(1)}.Contains(at) && at != Vec3(0) && way.z == 1; }},
      {ParticleShapeType(7), [&](V at, V way) { return at == Vec3(0) && way.z == 1; }},
  };
  // A fixed seed, so that a failure comes back on the next run.
  Xorshift random(12345);
  for (const auto& [type, holds] : cases) {
    for (int i = 0; i < 50; ++i) {
      ParticleElement p{.StartSpeed = 2};
      ParticleSystemHelper::EmitParticle({true, type, 45, 3, 5, 0, 90, glm::radians(90.0f)}, p, 2, random);
      ASSERT_TRUE(holds(p.Position, p.MoveDirection)) << int(type);
    }
  }
}

// The table holds offsets from the particle, which one step has moved by kFrame along +x. The
// stretched length is 2 * 0.5 * 1 + 3 = 4: in the world it runs from the particle to 4 behind it,
// otherwise from 1.5 ahead to 2.5 behind.
TEST_F(Particles, QuadsFaceAsTheirModeSays) {
  using enum ParticleRenderMode;
  // The emitter looks along +x. Corners are the upper left and lower right ones, from the particle, in the world.
  const struct {
    ParticleRenderMode mode;
    bool inWorld;
    ParticleRenderSpace alignment;
    Vec3 first, last;
  } cases[] = {
      {Billboard, false, {}, {0.5f, 0.5f, 0}, {-0.5f, -0.5f, 0}},
      {Billboard, true, {}, {0.5f, 0.5f, 0}, {-0.5f, -0.5f, 0}},
      {Billboard, false, ParticleRenderSpace::World, {-0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}},
      {Billboard, false, ParticleRenderSpace::Local, {0, 0.5f, 0.5f}, {0, -0.5f, -0.5f}},
      {None, false, {}, {0, 0.5f, 0.5f}, {0, -0.5f, -0.5f}},
      {HorizontalBillboard, false, {}, {-0.5f, 0, -0.5f}, {0.5f, 0, 0.5f}},
      {VerticalBillboard, true, {}, {0.5f, 0.5f, 0}, {-0.5f, -0.5f, 0}},
      {Stretch, false, {}, {1.5f, 0.5f, 0}, {-2.5f, -0.5f, 0}},
      {Stretch, true, {}, {0, 0.5f, 0}, {-4, -0.5f, 0}},
  };
  for (const auto& one : cases) {
    Entity entity = Play([&](Data& d) {
      // The cast turns false into 0 and true into 1, so the table depends on World having the
      // value 1.
      d.Main->SimulationSpace = ParticleSimulationSpace(one.inWorld);
      d.Renderer->RenderMode = one.mode;
      d.Renderer->Alignment = one.alignment;
      d.Renderer->VelocityScale = 2;
      d.Renderer->LengthScale = 3;
    });
    // Turned before the first step, so that the particle already leaves along +x.
    EntityHelper::SetEntityRotation(entity, host::FromEuler({0, 90, 0}));
    Run();
    // Particles simulated in the world have their vertices there as well; the others still need
    // the emitter's matrix.
    LocalToWorld matrix = one.inWorld ? LocalToWorld{Mat4(1)} : entities.Read<LocalToWorld>(entity);
    auto corner = [&](int i) { return matrix.TransformPoint(All<ParticleVertex>(entity).at(i).Pos) - Vec3(kFrame, 0, 10); };
    EXPECT_THAT(corner(0), Near(one.first)) << &one - cases;
    EXPECT_THAT(corner(3), Near(one.last)) << &one - cases;
  }
}

TEST_F(Particles, MeshesRepeatWhileTheirIndicesReachAndVanishWhenCulled) {
  auto* mesh = Make<host::Mesh>();
  mesh->Vertices(std::vector(1000, Vec3(1, 0, 0)));
  mesh->Uvs(std::vector(1000, Vec2(0)));
  mesh->Triangles(std::array{0, 1, 999});
  Entity entity = Play([&](Data& d) {
    d.Emission->Bursts[0].Count = Is(100);
    d.Main->StartSizeX = Is(2);
    d.Renderer->Mesh = mesh;
    d.Renderer->RenderMode = ParticleRenderMode::None;
  });
  Run();
  // A hundred particles would need 100000 vertices. 65 copies of 1000 fit into what 16 bits can
  // number, 66 would not, and the last index is 64 * 1000 + 999.
  EXPECT_EQ(All<ParticleVertex>(entity).size(), 65000u);
  // The mesh has its vertices at x = 1, which the start size doubles.
  EXPECT_THAT(All<ParticleVertex>(entity).back().Pos, At(2, 0, kFrame));
  EXPECT_EQ(All<ParticleIndex>(entity).back().Index, 64999);
  EntityHelper::SetEntityVisible(entity, false);
  Run();
  EXPECT_TRUE(All<ParticleVertex>(entity).empty() && All<ParticleIndex>(entity).empty());
}

TEST_F(Particles, ASteadyEmitterMovesOnWhileItsTrailsComeAndGo) {
  Entity entity = Play([&](Data& d) {
    // One particle comes with each step, so the first in the buffer is the oldest.
    d.Emission = {Is(100)};
    d.Trail = {true, 1, Is(1), Is(2), {{{Vec4(1)}}}, {{{Vec4(1, 0, 0, 1)}}}};
    d.Renderer->TrailMaterial = material;
  });
  Run(4);
  // Kept as a copy, because its TrailEntity is still needed after the particle itself is gone.
  ParticleElement oldest = All<ParticleElement>(entity).at(0);
  EXPECT_EQ(oldest.Position.z, 0.5f);
  EXPECT_EQ(All<TrailPoint>(oldest.TrailEntity).size(), 3u);
  EXPECT_EQ(All<ParticleVertex>(oldest.TrailEntity).at(0).Color, Vec4(1, 0, 0, 1));
  EXPECT_THAT(entities.Read<LocalToWorld>(oldest.TrailEntity).Position(), At(0, 0, 10));
  // Both are seen as far as they reach, wherever the emitter is.
  EntityHelper::SetEntityPosition(entity, {0, 0, -0.25f});
  // The emitter is now behind the camera, but the oldest particle has come 0.625 along z and so
  // lies at 0.375, in front of it.
  Run();
  EXPECT_FALSE(All<ParticleVertex>(entity).empty() || All<ParticleVertex>(oldest.TrailEntity).empty());
  Entity elsewhere = Body({0, 0, 10}, CBounds{}, CCullingState{}, CTransfromHierarchyRoot{});
  assets.back().AddComponentData(entities, elsewhere, 1, {.IntParam = 5});
  Run(6);
  EXPECT_EQ(entities.GetSharedComponentData<CDynamicMeshRenderer>(All<ParticleElement>(elsewhere).at(0).TrailEntity).Layer, 5);
  entities.DestroyEntity(elsewhere);
  // Eleven steps, 1.375 s, have passed since this particle came. Its life was 1 s, and its trail
  // has to go with it, whatever became of the other emitter.
  EXPECT_FALSE(entities.Exists(oldest.TrailEntity));
  entities.DestroyEntity(entity);
  Run(2);
  EXPECT_TRUE(entities.CreateEntityQuery(QueryDesc().All<CTrail>()).IsEmpty());
}

TEST_F(Particles, ATrailAddsMovesAndDropsItsPoints) {
  Entity entity = Body({0, 0, 10}, CCullingState{1});
  entities.AddComponent<ParticleVertex>(entity);
  entities.AddComponent<ParticleIndex>(entity);
  TrailRendererData data;
  data.SharedMaterial = material;
  data.Width = 2;
  data.Time = 0.5f;
  data.MinVertexDistance = 0.5f;
  data.AddComponentData(entities, entity, {});
  entities.Write<CTrail>(entity).EnableSamplePoint = true;
  // The step to 2 is 0.25, less than the minimum of 0.5, and 2 is no more than 1 away from the
  // point at 1. The newest point therefore moves from 1.75 to 2, which leaves points at 2, 1 and
  // 0.
  for (float x : {0.0f, 1.0f, 1.75f, 2.0f}) {
    EntityHelper::SetEntityPosition(entity, {x, 0, 10});
    Run();
  }
  std::vector<float> us;
  for (const ParticleVertex& vertex : All<ParticleVertex>(entity)) us.push_back(vertex.TexCoord.x);
  // Two vertices for each of the three points; being evenly spaced, they put the middle pair at
  // half of 0.9.
  EXPECT_THAT(us, ElementsAre(0, 0, 0.45f, 0.45f, 0.9f, 0.9f));
  EXPECT_THAT(All<ParticleIndex>(entity), ElementsAre(0, 1, 2, 1, 3, 2, 2, 3, 4, 3, 5, 4));
  // Now the point at 0 is 0.625 s old, past the 0.5 s allowed, and takes its distance of 1 off the
  // length of 2.
  Run(2);
  EXPECT_EQ(entities.Read<CTrail>(entity).Length, 1);

  // With a minimum distance of 0 each call adds a point, so only the cap of 256 holds the number
  // down.
  CTrail endless = CTrail::Create(1, 9, 0);
  for (int i = 0; i < 300; ++i) ParticleSystemHelper::AddTrailPoint(endless, entities.GetBuffer<TrailPoint>(entity), {i, 0, 0});
  EXPECT_EQ(All<TrailPoint>(entity).size(), 256u);

  entities.GetBuffer<TrailPoint>(entity).Clear();
  // Steps of 0.1 are below the minimum of 0.5, yet together they must count in full: 19 of them
  // make 1.9.
  CTrail slow = CTrail::Create(1, 9, 0.5f);
  for (int i = 0; i < 20; ++i)
    ParticleSystemHelper::AddTrailPoint(slow, entities.GetBuffer<TrailPoint>(entity), {0.1f * float(i), 0, 0});
  EXPECT_FLOAT_EQ(slow.Length, 1.9f);
  slow.Time = -1;  // all but the newest go
  // The first call drops the older points, the second meets a trail with a single point. The
  // length may keep a rounding error from the sums.
  for (int i = 0; i < 2; ++i) ParticleSystemHelper::AddTrailPoint(slow, entities.GetBuffer<TrailPoint>(entity), {1.9f, 0, 0});
  EXPECT_NEAR(slow.Length, 0, 1e-5f);
}

TEST_F(Particles, ComeOutTheSameOnAnyNumberOfThreads) {
  // The thread count outlives the test, so it is put back at the end.
  int cores = host::entities::Jobs::ThreadCount();
  auto play = [&](int threads) {
    host::entities::Jobs::ThreadCount(threads);
    Entity first = Play([&](Data& d) {
      d.Emission = {Is(100)};
      // Box positions and a trail ratio of 0.5 both hang on random draws, so a change in their
      // order would show.
      d.Shape = {true, ParticleShapeType::Box};
      d.Trail = {true, 0.5f, Is(1)};
      d.Renderer->TrailMaterial = material;
    });
    std::vector<Entity> all{first};
    while (all.size() < 64) entities.AddComponent<ChildEntity>(all.emplace_back(entities.Instantiate(first)));
    // The seed comes from the world's clock, which stands still.
    host::Clock::TimeScale(0);
    Run(4);
    host::Clock::TimeScale(1);
    std::vector<std::pair<Vec3, size_t>> seen;
    for (Entity entity : all)
      for (const ParticleElement& p : All<ParticleElement>(entity))
        seen.emplace_back(p.Position, All<TrailPoint>(p.TrailEntity).size());
    entities.DestroyEntity(all);
    // Lets the destroyed systems clear away before the next round.
    Run(3, 0);
    return seen;
  };
  Run(2);
  auto alone = play(1);
  // 64 systems with one particle for each of the four steps.
  EXPECT_EQ(alone.size(), 256u);
  EXPECT_EQ(play(4), alone);
  host::entities::Jobs::ThreadCount(cores);
}

}  // namespace
}  // namespace ECS
