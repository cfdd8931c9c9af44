#pragma once
#include "scene/entities/IEntity.h"
#include "scene/scenes/ISceneManager.h"

namespace Velkin::Scenes::Entities {

// A scene's entities, in the order in which they came. What is added or removed during a pass counts from its end.
class VlkSceneEntityContainer : public SceneComponent {
  DESCRIBE(VlkSceneEntityContainer, SceneComponent)

 public:
  const std::vector<EntityPtr>& ListEntity();
  void AddEntity(EntityPtr entity);
  // These destroy it.
  void DelEntity(IEntity* entity);
  void DelEntityByIndex(int index) { DelEntity(ListEntity().at(size_t(index)).get()); }

  void Pause(const std::vector<EntityPtr>& ignoreEntitys = {});
  // Also those that Pause left out.
  void Restart();
  bool IsPaused() const { return pause; }

  void Update() override { Pass(&IEntity::Update); }
  void LateUpdate() override { Pass(&IEntity::LateUpdate); }
  void OnLeave() override;
  void OnDestroy() override;

 private:
  void Pass(void (IEntity::*pass)());
  void DestroyAll(std::vector<EntityPtr>& entities);
  void Sweep();

  bool pause = false, _isUpdating = false, sweeping_ = false;
  std::vector<EntityPtr> mListEntity, _adding, _deling;
  std::vector<EntityPtr> gone_;  // destroyed, and still in the list
};

}  // namespace Velkin::Scenes::Entities

namespace Velkin::Scenes {

// The first four throw std::logic_error where the scene has no entity container.
struct VlkSceneEntityExtensions {
  // The caller loads it.
  static EntityPtr AddEntity(ISceneManager* manager, const std::string& name, const Common::Archetype* archetype);
  static EntityPtr AddActor(ISceneManager* manager, const std::string& name, const Common::Archetype* archetype) {
    return AddEntity(manager, name, archetype);
  }
  static void RemoveEntity(ISceneManager* manager, IEntity* entity);
  static const std::vector<EntityPtr>& GetEntityList(ISceneManager* manager);
  static void Pause(ISceneManager* manager, const std::vector<EntityPtr>& ignoreEntitys = {});
  static void Resume(ISceneManager* manager);
  static bool IsPaused(ISceneManager* manager);
};

}  // namespace Velkin::Scenes
