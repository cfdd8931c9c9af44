/*
 * Runs particle systems on a clock moved by hand and checks how many particles live, where they
 * are and what gets drawn. The fixture builds a system with known settings, advances the loop in
 * quarter-second frames and copies the particles out; its teardown unloads the scenes before
 * RunDestroys. At four births a second one falls to each frame, so expected counts can be worked
 * out by hand. A system plays without a call to Play, so settings that matter from its first
 * moment need a restart or a Simulate.
 */
#include "host/particles/ParticleSystem.h"

#include <gtest/gtest.h>

#include "host/base/Clock.h"
#include "host/draw/Camera.h"
#include "host/draw/RecordingGpu.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/particles/ParticleSystemRenderer.h"

namespace host {
namespace {

using Particle = ParticleSystem::Particle;

class Particles : public testing::Test {
 protected:
  void SetUp() override { Clock::DriveByHand(); }
  void TearDown() override {
    Scene::UnloadAll();
    RunDestroys();
  }
  // Four a second, that rise by 1 a second and live for 10.
  static ParticleSystem* Add(Transform* parent = nullptr) {
    auto* system = GameObject::Create("", parent)->AddComponent<ParticleSystem>();
    // Assigning the whole struct also puts each setting not named here back to its default.
    system->Main() = {.duration = 1, .startLifetime = 10, .startSpeed = 1};
    system->Emission().rateOverTime = 4;
    return system;
  }
  static std::vector<Particle> Of(const ParticleSystem* system) {
    std::vector<Particle> all(size_t(system->ParticleCount()));
    system->GetParticles(all);
    return all;
  }
  // Only whole frames run: 0.5 makes two, and a rest shorter than a quarter second is dropped by
  // the cast.
  static void Run(float seconds) { Loop::Run(int(seconds * 4), 0.25f); }
};

TEST_F(Particles, SettingsDecideHowManyThereAreAfterThreeSeconds) {
  // Counts follow from rate and time. Looping gives 3 s * 4 = 12, one round of 1 s gives 4, and
  // double speed gives 6 s * 4 = 24. With a lifetime of 0.9 only ages 0, 0.25, 0.5 and 0.75 are
  // left, so 4. The bursts give 2 + 1 a round, so 9 in three rounds. A system that doesn't loop
  // still plays while particles live.
  const struct {
    void (*set)(ParticleSystem&);
    int count;
    bool playing;
  } cases[] = {
      {[](auto&) {}, 12, true},
      {[](auto& s) { s.Main().loop = false; }, 4, true},
      {[](auto& s) {
         s.Main().loop = false;
         s.Main().startLifetime = 1;
       },
       0, false},
      {[](auto& s) { s.Main().startLifetime = 0.9f; }, 4, true},
      {[](auto& s) { s.Main().startDelay = 2; }, 4, true},
      {[](auto& s) { s.Main().simulationSpeed = 2; }, 24, true},
      {[](auto& s) {
         s.Main().maxParticles = 5;
         s.Emission().rateOverTime = 1e30f;
       },
       5, true},
      {[](auto& s) { s.Emission() = {true, 0, {{0, 2}, {0.5f, 1}}}; }, 9, true},
      {[](auto& s) { s.Emission().enabled = false; }, 0, true},
  };
  for (auto& one : cases) {
    ParticleSystem* system = Add();
    one.set(*system);
    // Switching the object off and on starts the system afresh, so that the settings just made
    // hold from time zero, the delay and the burst at 0 included.
    system->gameObject()->SetActive(false);
    system->gameObject()->SetActive(true);
    Run(3);
    // The pointer difference is the index of the case, to tell which one failed.
    EXPECT_EQ(system->ParticleCount(), one.count) << &one - cases;
    EXPECT_EQ(system->IsPlaying(), one.playing) << &one - cases;
  }
}

TEST_F(Particles, ControlsReachChildrenOnlyWhenAskedTo) {
  ParticleSystem *parent = Add(), *child = Add(parent->transform());
  auto counts = [&] { return std::pair(parent->ParticleCount(), child->ParticleCount()); };
  Run(1);
  parent->Pause();
  Run(1);
  EXPECT_EQ(counts(), std::pair(4, 4));
  parent->Play(false);
  Run(1);
  EXPECT_EQ(counts(), std::pair(8, 4));
  // The parent keeps its 8, because Stop ends births but leaves living particles to their 10
  // seconds.
  parent->Stop();
  Run(1);
  EXPECT_EQ(counts(), std::pair(8, 4));
  // The first was born at 0.25, so it rose 0.75 in the first second, nothing in the two paused
  // ones, and 1 after Stop, which lets paused particles move again.
  EXPECT_FLOAT_EQ(Of(child)[0].position.y, 1.75f);
  parent->Clear(false);
  EXPECT_EQ(counts(), std::pair(0, 4));
  parent->gameObject()->SetActive(false);
  parent->gameObject()->SetActive(true);
  Run(0.5f);
  EXPECT_EQ(counts(), std::pair(2, 2));
}

TEST_F(Particles, ASeedGivesTheSameParticlesPlayedOrSimulated) {
  ParticleSystem *played = Add(), *simulated = Add();
  for (ParticleSystem* system : {played, simulated}) {
    system->Main().startLifetime = {0.5f, 2};
    system->Main().startSpeed = {1, 3};
    system->Main().force = {0, -5, 0};
    // Neither 7 a second nor a burst at 0.3 fits the quarter-second frames, so births within a
    // frame have to come out alike both ways.
    system->Emission() = {true, 7, {{0.3f, 5}}};
    system->Shape().kind = ParticleShape::Kind::Sphere;
    system->RandomSeed(9999);
  }
  Run(3.5f);
  simulated->Simulate(100);
  // Simulate begins again from zero, or this would show the state at 103.5 seconds.
  simulated->Simulate(3.5f);
  EXPECT_TRUE(simulated->IsPaused());
  auto sorted = [](std::vector<Particle> all) {
    // The order in the list may differ between the two, so the random lifetime serves as the key
    // that pairs them.
    std::ranges::sort(all, {}, &Particle::startLifetime);
    return all;
  };
  auto ours = sorted(Of(played)), theirs = sorted(Of(simulated));
  ASSERT_GT(ours.size(), 8u);
  ASSERT_EQ(ours.size(), theirs.size());
  for (size_t i = 0; i < ours.size(); ++i) EXPECT_LT(glm::distance(ours[i].position, theirs[i].position), 1e-3f);
  simulated->RandomSeed(1);
  simulated->Simulate(3.5f);
  EXPECT_NE(sorted(Of(simulated))[0].startLifetime, ours[0].startLifetime);
}

TEST_F(Particles, EachShapeKeepsToItsForm) {
  using Kind = ParticleShape::Kind;
  // Sphere has thickness 0, so places lie on the surface at radius 2. The cone's 60 degrees bound
  // the tilt from upright: cos 60 = 0.5 is the least y. Thickness 0.5 of radius 2 leaves the
  // circle a hole of radius 1. A box of size 8, 0, 2 reaches 4, 0, 1 from its middle.
  const std::pair<ParticleShape, bool (*)(Vec3 place, Vec3 way)> cases[] = {
      {{Kind::Sphere, 2, 0}, [](Vec3 place, Vec3 way) { return glm::distance(place, way * 2.0f) < 1e-4f; }},
      {{Kind::Hemisphere, 2}, [](Vec3 place, Vec3 way) { return way.y >= 0 && glm::length(place) <= 2; }},
      {{Kind::Cone, 2, 1, 60}, [](Vec3 place, Vec3 way) { return place.y == 0 && way.y >= 0.5f && glm::dot(place, way) > 0; }},
      {{Kind::Circle, 2, 0.5f}, [](Vec3 place, Vec3 way) { return way.y == 0 && glm::length(place) >= 1; }},
      {{.kind = Kind::Box, .size = {8, 0, 2}}, [](Vec3 place, Vec3) { return Bounds{Vec3(0), {4, 0, 1}}.Contains(place); }},
  };
  for (auto& [shape, holds] : cases)
    for (int i = 0; i < 27; ++i) {
      // Pick turns three numbers into a ray; the 27 rounds try each mix of 0.05, 0.5 and 0.95.
      Ray ray = shape.Pick(Vec3(i % 3, i / 3 % 3, i / 9) * 0.45f + 0.05f);
      EXPECT_TRUE(holds(ray.origin, ray.direction)) << int(shape.kind);
      EXPECT_NEAR(glm::length(ray.direction), 1, 1e-5f);
    }
}

TEST_F(Particles, TheyAreWrittenBackAndLeaveSubParticlesWhereTheyDie) {
  ParticleSystem *rocket = Add(), *sparks = Add(rocket->transform());
  rocket->transform()->Position({5, 0, 0});
  rocket->SubEmitters() = {sparks};
  sparks->Main().worldSpace = true;
  sparks->Main().startSpeed = 0;
  sparks->Emission().bursts = {{0, 3}};
  rocket->Simulate(0.5f);
  // Simulate leaves the system paused, so it has to be set going again before Run can age the
  // particles.
  rocket->Play();
  rocket->Emission().enabled = false;
  auto all = Of(rocket);
  ASSERT_EQ(all.size(), 2u);
  all[0].remainingLifetime = 0;
  all[1].position = {0, 7, 0};
  all[1].remainingLifetime = 0.375f;
  // The one with no time left is dropped here and leaves no sparks; the other dies later, in the
  // midst of a frame.
  rocket->SetParticles(all);
  EXPECT_EQ(rocket->ParticleCount(), 1);
  Run(1);
  ASSERT_EQ(sparks->ParticleCount(), 3);
  // It rises 1 a second for its last 0.375 s, from 7 to 7.375, and the rocket's x of 5 is added
  // because sparks live in the world. Speed 0 keeps them there.
  EXPECT_EQ(Of(sparks)[0].position, Vec3(5, 7.375f, 0));
}

TEST_F(Particles, SubParticlesOfSubParticlesAreTheSamePlayedOrSimulated) {
  ParticleSystem *rocket = Add(), *sparks = Add(rocket->transform()), *smoke = Add(rocket->transform());
  for (ParticleSystem* system : {rocket, sparks, smoke}) {
    system->Main().loop = false;
    system->Emission() = {true, 0, {{0, 1}}};
  }
  rocket->Main().startLifetime = sparks->Main().startLifetime = 0.6f;
  rocket->SubEmitters() = {sparks};
  sparks->SubEmitters() = {smoke};
  smoke->SubEmitters() = {rocket};  // the circle is cut
  rocket->gameObject()->SetActive(false);
  rocket->gameObject()->SetActive(true);
  Run(2);
  // The first pass checks what Run left; the Simulate at its end prepares the second. The rocket
  // dies at 0.6 s, the sparks at 1.2 s, and the smoke rises for the remaining 0.8 s, which makes a
  // height of 2.
  for (const char* how : {"played", "simulated"}) {
    ASSERT_EQ(smoke->ParticleCount(), 1) << how;
    EXPECT_NEAR(Of(smoke)[0].position.y, 2, 1e-4f) << how;
    rocket->Simulate(2);
  }
}

TEST_F(Particles, OnePlayedAgainAfterItsDurationMissesNoRoundWhenFramesDiffer) {
  ParticleSystem* system = Add();
  system->Main().loop = false;
  system->Emission() = {true, 0, {{0, 1}}};
  Run(0.5f);
  system->Play();
  // Play on a system that is already playing doesn't set its time back.
  EXPECT_FLOAT_EQ(system->Time(), 0.5f);
  Run(0.25f);
  system->Play();  // in the frame that completes its second
  Run(0.25f);
  // One from the burst at 0, and one from the round that follows when the first second is full.
  EXPECT_EQ(system->ParticleCount(), 2);
}

TEST_F(Particles, DrawsGrowWithMaterialsNotWithEmitters) {
  RecordingGpu gpu;
  GameObject::Create("")->AddComponent<Camera>();
  Material* materials[] = {new Material("effect"), new Material("effect")};
  for (int i = 0; i < 8; ++i) {
    ParticleSystem* system = Add();
    // Materials alternate with depth, so drawing strictly from back to front would take eight
    // draws.
    system->transform()->Position({0, 0, 10 + i});
    system->gameObject()->AddComponent<ParticleSystemRenderer>()->SharedMaterial(materials[i % 2]);
  }
  Run(0.25f);
  ASSERT_EQ(gpu.draws.size(), 2u);
  // Four systems share a material, each with one particle after one frame, and a square takes two
  // triangles, so six indices.
  EXPECT_EQ(gpu.draws[0].count, 4 * 6u);
  for (Material* material : materials) DestroyNow(material);
}

}  // namespace
}  // namespace host
