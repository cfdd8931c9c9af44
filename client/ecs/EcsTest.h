#pragma once
// For tests: a default world in the frame loop, a clock driven by hand, and a camera at the origin that looks along +z.
#include <gmock/gmock.h>

#include "ecs/helper/EntityHelper.h"
#include "ecs/world/Systems.h"
#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/base/LogLines.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "render/quality/QualityMod.h"

namespace ECS {

MATCHER_P(Near, expected, "") { return glm::distance(arg, decltype(glm::abs(arg))(expected)) < 1e-3f; }
inline auto At(float x, float y, float z) { return Near(Vec3(x, y, z)); }

class EcsTest : public testing::Test {
 protected:
  // An eighth of a second adds up without rounding.
  static constexpr float kFrame = 0.125f;

  EcsTest() {
    VlkGame::D::InitLogCallback(false, false, false, true);
    world->JoinLoop(World::Presents::AfterLateUpdate);
    camera->gameObject()->Tag("MainCamera");
    SlgGame::QualityMod::Inst().qualityConfig = Make<SlgGame::QualityConfig>();  // figures ask how the device is rated
  }
  ~EcsTest() override {
    EXPECT_EQ(log.Take(), "");
    world.reset();
    host::Scene::UnloadAll();
    for (const auto& thing : things) host::DestroyNow(thing);
    host::RunDestroys();
  }

  static void Run(int frames = 1, float seconds = kFrame) { host::Loop::Run(frames, seconds); }
  // Something that stands somewhere and may have children.
  template <class... More>
  Entity Body(const Vec3& at, More... more) {
    Entity entity = entities.CreateWith(Translation{at}, Rotation{}, Scale{}, LocalToWorld{glm::translate(Mat4(1), at)}, more...);
    entities.AddComponent<ChildEntity>(entity);
    return entity;
  }
  Vec3 Position(Entity entity) const { return entities.Read<Translation>(entity).Value; }
  Vec3 Facing(Entity entity) const { return entities.Read<Rotation>(entity).Value * Math::Forward(); }
  // Destroyed with the test.
  template <class T, class... Args>
  T* Make(Args... args) {
    return static_cast<T*>(things.emplace_back(new T(args...)).get());
  }

  host::LogLines log;
  std::unique_ptr<World> world = (host::Clock::DriveByHand(), std::make_unique<World>(host::entities::kDefaultWorld));
  EntityManager& entities = world->Entities();
  host::Camera* camera = host::GameObject::Create("camera")->AddComponent<host::Camera>();
  std::vector<Ref<host::Object>> things;
};

}  // namespace ECS
