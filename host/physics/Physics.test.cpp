/*
 * Sends rays and spheres at shapes placed far apart, and compares contact heights, the order of
 * hits and a capsule's nearest point with fixed values. The fixture builds its objects in the
 * scene and clears them after each test, so that no collider is left over for the next.
 */
#include "host/physics/Physics.h"

#include <gtest/gtest.h>

#include <array>

#include "host/draw/Mesh.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "host/physics/Collider.h"

namespace host {
namespace {

class PhysicsTest : public testing::Test {
 protected:
  void TearDown() override {
    Scene::UnloadAll();
    // Still null in a test that made no ramp.
    DestroyNow(ramp);
    RunDestroys();
  }
  template <class T>
  T* Add(const Vec3& position, int layer = 0) {
    GameObject* object = GameObject::Create("");
    object->Layer(layer);
    object->transform()->Position(position);
    return object->AddComponent<T>();
  }
  // From height 0 at z = -1 to 2 at z = 1.
  Mesh* Ramp() {
    ramp = new Mesh;
    ramp->Vertices(std::array{Vec3(-1, 0, -1), Vec3(-1, 2, 1), Vec3(1, 2, 1), Vec3(1, 0, -1)});
    ramp->Triangles(std::array{0, 1, 2, 0, 2, 3});
    return ramp;
  }
  // The direction has length 3, so a distance not measured in world units would show.
  static Ray Down(float x, float z = 0) { return {{x, 1000, z}, {0, -3, 0}}; }
  Mesh* ramp = nullptr;
};

TEST_F(PhysicsTest, RaysAndSpheresHitEachShapeWhereItIs) {
  auto* plate = Add<BoxCollider>({1000, 0, 0});
  plate->Size({4, 0.01f, 1});
  // Once turned, its long side lies along z and it spans only 999.5 to 1000.5 in x: a ray at 1001
  // misses, a sphere of 0.6 touches.
  plate->transform()->EulerAngles({0, 90, 0});
  // The largest scale, 4, makes the radius 2. At 1.2 from the middle the surface is as high as the
  // root of 4 - 1.44, which is 1.6.
  Add<SphereCollider>({10, 0, 0})->transform()->LocalScale({1, 4, 1});
  Add<CapsuleCollider>({20, 0, 0})->Center({0, 1, 0});
  auto* slope = Add<MeshCollider>({30, 0, 0});
  slope->SharedMesh(Ramp());
  // The slope now climbs from 0 to 4, so it is 3 high at z = 0.5.
  slope->transform()->LocalScale({3, 2, 1});

  constexpr float kMiss = -1;
  const struct {
    Ray ray;
    float radius, height;
  } cases[] = {
      {Down(1000, 1.9f), 0, 0.005f},
      {Down(1001), 0, kMiss},
      {Down(1001), 0.6f, 0.005f},
      {Down(10), 0, 2},
      {Down(11.2f), 0, 1.6f},
      {Down(11.6f, 1.6f), 0, kMiss},
      {Down(20), 0, 2},
      {Down(20.6f), 0, kMiss},
      {Down(20), 1, 2},
      {Down(32.5f, 0.5f), 0, 3},
      {Down(33.5f), 0, kMiss},
      {Down(30, 1), 0.5f, 4},
      {{{30, -5, 0}, {0, 1, 0}}, 0, kMiss},  // the back of a triangle
      {{{10, 0, 0}, {0, 1, 0}}, 0, kMiss},   // from inside
      {{{1000, 0, 0}, {0, 1, 0}}, 0, kMiss},
      {{{10, 9, 0}, {0, 0, 0}}, 0, kMiss},
  };
  for (auto& [ray, radius, height] : cases) {
    RaycastHit hit;
    EXPECT_NEAR(Physics::SphereCast(ray, radius, hit) ? hit.point.y : kMiss, height, 0.003f) << ray.origin.x << " " << radius;
  }
  EXPECT_EQ(slope->Bounds().Max(), Vec3(33, 4, 1));
}

TEST_F(PhysicsTest, HitsComeNearestFirstWithinLayersAndDistance) {
  Collider *low = Add<BoxCollider>({0, 0, 0}), *high = Add<BoxCollider>({0, 20, 0}, 12), *middle = Add<BoxCollider>({0, 10, 0});
  // Layer 2 isn't among the default layers, so this topmost box must not turn up.
  Add<BoxCollider>({0, 30, 0}, 2);
  auto hit = [](float distance, uint32_t layers = Physics::kDefaultLayers) {
    std::vector<Collider*> found;
    for (auto& one : Physics::RaycastAll(Down(0), distance, layers)) found.push_back(one.collider);
    return found;
  };
  EXPECT_EQ(hit(2000), (std::vector{high, middle, low}));
  // The tops are 979.5, 989.5 and 999.5 away, so 990 leaves out the lowest.
  EXPECT_EQ(hit(990), (std::vector{high, middle}));
  EXPECT_EQ(hit(2000, 1 << 12), std::vector{high});
  RaycastHit two[2];
  ASSERT_EQ(Physics::RaycastAll(Down(0), two), 2);
  EXPECT_EQ(two[1].collider, middle);
  EXPECT_FLOAT_EQ(two[1].distance, 989.5f);

  GameObject* cart = GameObject::Create("");
  middle->transform()->Parent(cart->transform());
  // Asked before the cart moves, so that the next answer has to notice a move of the parent alone.
  EXPECT_EQ(hit(2000).size(), 3u);
  cart->transform()->Position({5, 0, 0});
  low->Enabled(false);
  EXPECT_EQ(hit(2000), std::vector{high});
  DestroyNow(high->gameObject());
  EXPECT_TRUE(hit(2000).empty());
  EXPECT_TRUE(middle->Raycast(Down(5), two[0]));
}

TEST_F(PhysicsTest, ACapsuleTellsItsNearestPoint) {
  auto* capsule = Add<CapsuleCollider>({0, 0, 0});
  capsule->Radius(2);
  // Radius 2 and height 10 leave an axis from -3 to 3, so the top is at 3 + 2 = 5.
  capsule->Height(10);
  EXPECT_EQ(capsule->ClosestPoint({1, 2, 0}), Vec3(1, 2, 0));
  EXPECT_EQ(capsule->ClosestPoint({8, 2, 0}), Vec3(2, 2, 0));
  EXPECT_EQ(capsule->ClosestPoint({0, 11, 0}), Vec3(0, 5, 0));
}

}  // namespace
}  // namespace host
