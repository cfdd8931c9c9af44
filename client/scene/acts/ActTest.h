#pragma once
// For tests of steps: a hero at the origin who faces z, a foe 10 in front of him, and acts that are written in place.
#include "scene/FigureFiles.h"
#include "scene/SceneTest.h"
#include "scene/acts/VlkEntityActComponent.h"
#include "scene/battle/EquipAttachComponent.h"
#include "scene/entities/VlkEntityGameObject.h"

namespace Velkin::Entities::Act {

class ActTest : public Scenes::SceneTest {
 protected:
  using Files = Resources::ResourcesTest::Files;

  static std::string Json(const std::string& steps, float lifeTime = 0) {
    return R"({"EntityActData": {"mLifeTime": )" + std::to_string(lifeTime) + R"(, "components": [)" + steps + "]}}";
  }

  // With the effects "Fire.prefab", "l_Fire.prefab" and "Ice.prefab".
  void Cast(Files files) {
    for (const char* name : {"Fire.prefab", "l_Fire.prefab", "Ice.prefab"})
      files.push_back({name, R"({"components": {"ParticleSystem": {"main": {"simulationSpeed": 2}}, "TrailRenderer": {}}})"});
    Have(Scenes::FigureFiles(std::move(files)));
    hero = Loaded("Legacy.prefab", Of<EquipAttachComponent>(Archetypes::StandardActorEntity()));
    foe = Loaded("Legacy.prefab", Archetypes::StandardActorEntity(), {0, 0, 10});
  }

  // At the foe; the next frame is its first.
  ActPtr Play(const std::string& name) {
    ActPtr run = VlkEntityActExtensions::PlayAct(hero.get(), name);
    run->TargetList = {foe};
    Settle();
    return run;
  }

  // What they spawn has loaded by the end of each.
  void Run(int frames = 1) {
    for (int i = 0; i < frames; ++i) {
      Frames();
      Settle();
    }
  }

  static host::GameObject* Object(const EntityPtr& entity) { return VlkEntityGameObject::Of(entity.get()); }
  static float Pose(const EntityPtr& entity) { return Object(entity)->transform()->Find("Bone")->LocalPosition().x; }

  EntityPtr hero, foe;
};

}  // namespace Velkin::Entities::Act
