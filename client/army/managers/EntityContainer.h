#pragma once
#include <map>

#include "ecs/world/WorldSystem.h"
#include "util/Singletion.h"

namespace ECS::Zarn {

// Entities of the default world by id. They end with the container.
template <class T>
class EntityContainer : public Singletion<T> {
 public:
  virtual ~EntityContainer() = default;

  void Init() {
    mEntityManager = &WorldSystem::Inst()->Entities();
    OnInit();
  }
  void Destroy() {
    OnDestroy();
    for (auto [id, entity] : mEntities) WorldSystem::Inst()->DestroyEntity(entity);
    mEntityManager = nullptr;
    mEntities.clear();
  }

  // False for an id that is taken.
  bool Add(int64_t id, Entity entity) { return mEntities.emplace(id, entity).second; }
  bool Release(int64_t id) {
    auto held = mEntities.extract(id);
    if (held) WorldSystem::Inst()->DestroyEntity(held.mapped());
    return bool(held);
  }
  Entity Find(int64_t id) const {
    auto held = mEntities.find(id);
    return held == mEntities.end() ? Entity{} : held->second;
  }

 protected:
  virtual void OnInit() {}
  virtual void OnDestroy() {}

  std::map<int64_t, Entity> mEntities;
  EntityManager* mEntityManager = nullptr;
};

}  // namespace ECS::Zarn
