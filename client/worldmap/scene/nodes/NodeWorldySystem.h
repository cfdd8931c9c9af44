#pragma once
#include "host/entities/World.h"
#include "worldmap/scene/systems/SystemBase.h"

namespace Velkin::BigSceneFx {

// What a system names as its world to run among the nodes.
inline constexpr const char* kNodeWorld = "NodeWorld";

// Owns the entity world of the map's nodes. That is made with the first map and then runs in every frame, with or without one.
// Its jobs are over when their system's update is, so there is never one to wait for.
class NodeWorldySystem : public SystemBase {
 public:
  using Entity = host::entities::Entity;
  using Query = host::entities::Query;
  using TypeIds = std::span<const host::entities::TypeId>;

  static NodeWorldySystem& Inst();

  void Initialize(class Scene* scene, const SceneInitParam& para) override;
  // Both remove all nodes.
  void Clear() override;
  void Dispose() override;

  host::entities::World* World() const { return _world.get(); }  // none before the first map
  // What follows needs the world.
  host::entities::EntityManager& EntityManager() const { return _world->Entities(); }
  // Played back at the start of the next frame.
  host::entities::CommandBuffer& CreateCommandBuffer() const { return _commandBufferSystem->CreateCommandBuffer(); }
  // A job has ended when its walk returns, so neither of these has anything to wait for.
  void AddJobForProducer() const {}
  void CompleteAllJobs() const {}
  // From now on override areas act on the trees. A second call changes nothing.
  void AddOverrideSystem() const { _world->GetOrCreateSystem("SOverride"); }

  // The names of the systems that a node world starts with.
  static std::vector<std::string> GetAllSystems();
  static std::vector<const Type*> GetTypesDerivedFrom(const Type& type) { return Type::Derived(type); }

  const host::entities::Archetype* CreateArchetype(TypeIds types) const { return EntityManager().CreateArchetype(types); }
  Query CreateEntityQuery(std::span<const host::entities::QueryDesc> descs) const {
    return EntityManager().CreateEntityQuery(descs);
  }
  Entity CreateEntity() const { return EntityManager().CreateEntity(); }
  Entity CreateEntity(TypeIds types) const { return EntityManager().CreateEntity(types); }
  Entity CreateEntity(const host::entities::Archetype* archetype) const { return EntityManager().CreateEntity(archetype); }
  void DestroyEntity(Entity entity) const { EntityManager().DestroyEntity(entity); }
  void DestroyEntity(std::span<const Entity> entities) const { EntityManager().DestroyEntity(entities); }
  bool Exists(Entity entity) const { return EntityManager().Exists(entity); }
  template <class T>
  bool HasComponent(Entity entity) const {
    return EntityManager().HasComponent<T>(entity);
  }
  template <class T>
  void AddComponentObject(Entity entity, T* object) const {
    EntityManager().AddComponentObject(entity, object);
  }
  template <class T>
  T* GetComponentObject(Entity entity) const {
    return EntityManager().GetComponentObject<T>(entity);
  }
  // From an entity, an array of them or a query.
  template <class T, class Entities>
  void RemoveComponent(const Entities& entities) const {
    EntityManager().RemoveComponent<T>(entities);
  }
  void RemoveComponent(const Query& query, TypeIds types) const { EntityManager().RemoveComponent(query, types); }

 private:
  NodeWorldySystem() = default;

  std::unique_ptr<host::entities::World> _world;
  host::entities::CommandBufferSystem* _commandBufferSystem = nullptr;
};

}  // namespace Velkin::BigSceneFx
