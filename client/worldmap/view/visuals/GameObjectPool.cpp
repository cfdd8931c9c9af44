/*
 * Hands out bare scene objects and takes them back for reuse. Get draws from the free list of the
 * asked type or creates an object; Release hides it and either frees it at once or parks it under
 * an id until DestroyEntity moves it to its free list. Release must name the type that Get was
 * given, or the object turns up in another type's list.
 */
#include "worldmap/view/visuals/GameObjectPool.h"

#include <map>
#include <unordered_map>

#include "engine/core/Blocks.h"
#include "facade/MapObjects.h"
#include "host/objects/Scene.h"
#include "worldmap/view/ViewMath.h"

namespace Velkin::BigSceneFx::View {

using host::GameObject;

namespace {

struct Pools {
  struct Parked {
    Ref<GameObject> object;
    GameObjectPool::EType type;
  };
  std::map<GameObjectPool::EType, std::vector<Ref<GameObject>>> free;
  using Blocks = Tasks::BlockAllocator<std::pair<const int64_t, Parked>>;
  std::unordered_multimap<int64_t, Parked, std::hash<int64_t>, std::equal_to<>, Blocks> parked;

  // Subscribes on the first use of the pools; nothing can be parked before that, so no event is
  // missed.
  Pools() { SlgGame::Facade::ECS::DestroyEntity += &GameObjectPool::DestroyEntity; }
};

Pools& ThePools() {
  static auto* pools = new Pools;
  return *pools;
}

}  // namespace

int GameObjectPool::AllocatedCount = 0;

GameObject* GameObjectPool::Get(EType type) {
  GameObject* go = nullptr;
  // The pop also runs after a hit, so the object taken leaves the list; entries that read as null
  // are dropped on the way.
  for (auto& free = ThePools().free[type]; !go && !free.empty(); free.pop_back()) go = free.back();
  if (!go) host::Scene::DontDestroyOnLoad(go = GameObject::Create("MapObject"));
  go->transform()->LocalScale(Vec3(1));
  go->transform()->LocalRotation(host::kNoRotation);
  go->transform()->LocalPosition(Vec3(0));
  go->SetActive(true);
  ++AllocatedCount;
  return go;
}

GameObject* GameObjectPool::Get(const Vec3& postion, EType type) {
  GameObject* go = Get(type);
  go->transform()->Position(postion);
  return go;
}

void GameObjectPool::Release(GameObject* go, EType type, int64_t objId) {
  if (!go || !go->Alive()) return;
  go->transform()->Parent(nullptr);
  go->SetActive(false);
  if (objId != 0) ThePools().parked.insert({objId, {go, type}});
  else ThePools().free[type].emplace_back(go);
  --AllocatedCount;
}

void GameObjectPool::DestroyEntity(int64_t objId) {
  Pools& pools = ThePools();
  auto [first, last] = pools.parked.equal_range(objId);
  // Several objects may wait under one id. They are copied to the free lists before the erase ends
  // their entries.
  for (auto at = first; at != last; ++at) pools.free[at->second.type].push_back(at->second.object);
  pools.parked.erase(first, last);
}

void GameObjectPool::Dispose() {
  // The map is emptied before the loop, so nothing that runs during the destruction can change
  // what is being walked.
  for (const auto& [type, free] : std::exchange(ThePools().free, {}))
    for (GameObject* go : free) host::Destroy(go);
  for (const auto& [id, parked] : std::exchange(ThePools().parked, {})) host::Destroy(parked.object);
}

}  // namespace Velkin::BigSceneFx::View
