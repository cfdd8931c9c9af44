#pragma once
#include "ecs/helper/EntityHelper.h"
#include "host/base/Clock.h"
#include "host/draw/Camera.h"
#include "host/entities/Jobs.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"

namespace bench {

// The default world outside the frame loop, and a camera at the origin that looks along +z.
struct EntityWorld {
  EntityWorld() { camera->gameObject()->Tag("MainCamera"); }
  ~EntityWorld() {
    host::entities::Jobs::ThreadCount(threads);
    host::Scene::UnloadAll();
    host::Clock::DriveByItself();
  }

  template <class... More>
  ECS::Entity Body(const host::Vec3& at, More... more) {
    return entities.CreateWith(ECS::Translation{at}, ECS::Rotation{}, ECS::Scale{}, ECS::LocalToWorld{}, more...);
  }
  // What the last frame asked to have drawn is forgotten with it.
  static void NextFrame() {
    host::Clock::Advance(1.0 / 30);
    host::Clock::NextFrame();
  }
  void Frames(int count) {
    while (count-- > 0) {
      NextFrame();
      world.Update();
    }
  }
  ECS::System& Named(const char* name) { return world.GetOrCreateSystem(name); }

  int threads = (host::Clock::DriveByHand(), host::entities::Jobs::ThreadCount());
  ECS::World world{host::entities::kDefaultWorld};
  ECS::EntityManager& entities = world.Entities();
  host::Camera* camera = host::GameObject::Create("camera")->AddComponent<host::Camera>();
};

}  // namespace bench
