/*
 * Sets up an engine that tests step frame by frame. The host's loop calls a driver object, which
 * passes each frame on to the engine's root, and that updates the modules. The root and its scene
 * manager are reached through statics, so each test finds or adds the module, starts the root
 * again, and at its end empties the scene. Assets come from Have(), which must precede whatever
 * loads or settles.
 */
#pragma once
// For tests of entities and acts: the engine's root with its resource manager and the scene of the start-up, a clock that is
// driven by hand, and an ear on the log.
//
//   Have({{"Hero.prefab", "{}"}});
//   EntityPtr hero = Loaded("Hero.prefab", DefaultEntityArchetypes::StandardActorEntity());
//   Frames(4);
#include <gtest/gtest.h>

#include "engine/core/testing/IdleApplication.h"
#include "host/base/Clock.h"
#include "host/base/LogLines.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/testing/ResourcesTest.h"
#include "scene/acts/VlkEntityActCache.h"
#include "scene/cameras/CameraShakeComponent.h"
#include "scene/entities/DefaultEntityArchetypes.h"
#include "scene/scenes/SubSceneManager.h"
#include "scene/scenes/VlkSceneEntityContainer.h"

namespace Velkin::Scenes {

class SceneTest : public testing::Test {
 protected:
  using Archetypes = Velkin::Entities::DefaultEntityArchetypes;
  // A power of two, so sums of frames are exact: eight make one second.
  static constexpr float kFrame = 0.125f;

  // The members are there before this body, so the root has been started when the driver gets its
  // first frame.
  SceneTest() {
    host::Clock::DriveByHand();
    host::Scene::DontDestroyOnLoad(host::GameObject::Create("Engine")->AddComponent<Driver>()->gameObject());
    Frames();
  }

  // Entities and scene components leave while the assets are still there; only then do the
  // resources go, and the host's objects last. RunDestroys carries out the destroys that are still
  // waiting. The time scale is global and would otherwise reach the next test.
  ~SceneTest() override {
    manager.UnloadScene();
    manager.Scene()->ForEach([](SceneComponent& one) {
      one.OnLeave();
      one.OnDestroy();
    });
    manager.Camera()->RestoreCamera();
    host::Clock::TimeScale(1);
    resources.reset();
    host::Scene::UnloadAll();
    host::RunDestroys();
  }

  template <class... Components>
  static const Common::Archetype* Of(const Common::Archetype* base = Archetypes::BasicEntity()) {
    return base->Append({&TypeOf<Components>()...});
  }

  // Once a test: the assets that there are, by their names.
  void Have(Resources::ResourcesTest::Files files) {
    // "Hero.prefab" becomes "scene/Hero.prefab", while a name that has a folder stays.
    for (auto& [name, content] : files) name = name.find('/') == name.npos ? "scene/" + name : name;
    resources.emplace(files);
  }

  // After a module was added to the root.
  static void Restart() {
    // Static, because the root gets its address and goes on using it after this call.
    static Application application;
    Vlk::Root()->Start(&application);
  }

  // Each frame moves the clock by `seconds` and goes through the driver's Update and LateUpdate.
  void Frames(int count = 1, float seconds = kFrame) { host::Loop::Run(count, seconds); }

  // Lets every load end, while no time passes and no entity is updated.
  void Settle() {
    // Idle means that all three counts of the loader are 0. Needs Have() first, as it reads
    // `resources`.
    EXPECT_TRUE(resources->Run([&] { return (*resources)->LoaderBusyInfo() == std::array<int, 3>{}; }));
  }

  EntityPtr Add(const std::string& name, const Common::Archetype* archetype) {
    return VlkSceneEntityExtensions::AddEntity(&manager, name, archetype);
  }

  // The position is set before the load begins. Without Have() it returns without waiting.
  EntityPtr Loaded(const std::string& name, const Common::Archetype* archetype, const Vec3& position = Vec3(0)) {
    EntityPtr entity = Add(name, archetype);
    entity->Position(position);
    entity->Load(false);
    if (resources) Settle();
    return entity;
  }

  void Remove(const EntityPtr& entity) { VlkSceneEntityExtensions::RemoveEntity(&manager, entity.get()); }
  const std::vector<EntityPtr>& All() { return VlkSceneEntityExtensions::GetEntityList(&manager); }

  // A list of its own, so a test may remove entities while it goes through it.
  std::vector<EntityPtr> Named(const std::string& name) {
    std::vector<EntityPtr> found;
    std::ranges::copy_if(All(), std::back_inserter(found), [&](const EntityPtr& one) { return one->Name() == name; });
    return found;
  }

  // Whether the asset stays when all that nobody holds is released.
  bool IsHeld(const std::string& name) {
    (*resources)->ForceGC();
    // After the collection, only an asset that somebody still holds is at 1.
    return (*resources)->GetAssetLoadingProgress(name) == 1;
  }

  // `within` bounds the distance, not each axis. A failure tells `a`, the value under test.
  static testing::AssertionResult Near(const Vec3& a, const Vec3& b, float within = 0.002f) {
    if (glm::distance(a, b) <= within) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "it is (" << a.x << ", " << a.y << ", " << a.z << ")";
  }

  // Declared first, so that the engine runs before the other members are made. The root owns the
  // module; this only refers to it.
  SubSceneManager& manager = Started();
  // Empty until Have().
  std::optional<Resources::ResourcesTest> resources;
  host::LogLines log;

 private:
  // The root gets its frames from here alone, so no engine update happens outside Frames() and
  // what else runs the host's loop.
  struct Driver : host::Component {
    unsigned Passes() const override { return host::kUpdate | host::kLateUpdate; }
    void Update() override { Vlk::Root()->Update(); }
    void LateUpdate() override { Vlk::Root()->LateUpdate(); }
  };

  // Sends the engine's warnings and errors to the host's console, so that a test finds them in one
  // log with the host's own.
  struct Application : IdleApplication {
    void DoLogWarning(const std::string& text, const Texts&) override { host::Console::Write(host::LogType::Warning, text); }
    void DoLogError(const std::string& text, const Texts&) override { host::Console::Write(host::LogType::Error, text); }
  };

  // The archetypes are set only when the module is new; the restart comes after, for each test, so
  // that an added module is started.
  static SubSceneManager& Started() {
    Resources::ResourcesTest::Manager();
    auto* manager = Vlk::Root()->GetComponent<SubSceneManager>();
    if (!manager) {
      manager = Vlk::Root()->AddComponent<SubSceneManager>();
      manager->SetArchetypes(Of<Entities::VlkSceneEntityContainer, Act::VlkEntityActCache>(),
                             Of<Velkin::Camera::CameraShakeComponent>());
    }
    Restart();
    return *manager;
  }
};

}  // namespace Velkin::Scenes
