#pragma once
// The default world as the main thread uses it. All takes effect at once, and means what it means to EntityManager.
#include "ecs/Ecs.h"
#include "host/entities/Transforms.h"
#include "host/entities/World.h"

namespace ECS {

class WorldSystem : public System {
 public:
  using TypeList = std::span<const host::entities::TypeId>;
  static constexpr int MaxParticles = 128, MaxTrailPoints = 256;

  // None while there is no default world.
  static WorldSystem* Inst();

  // An effect that is a scene object; the same with a matrix.
  const Archetype* EffectArchetype() const { return effect_; }
  const Archetype* EffectArchetypeSynVisable() const { return effectSynVisable_; }
  // Neither of these two has a ChildEntity buffer.
  const Archetype* MeshArchetype() const { return mesh_; }
  const Archetype* SkinMeshArchetype() const { return skinMesh_; }
  const Archetype* AttachmentArchetype() const { return attachment_; }
  const Archetype* SoundArchetype() const { return sound_; }
  const Archetype* FishPrefabArchetype() const { return fishPrefab_; }
  const Archetype* FishFollowTargetPrefabArchetype() const { return fishFollowTargetPrefab_; }
  const Archetype* TrailPrefabArchetype() const { return trailPrefab_; }
  // Root and children of an effect that is made of entities.
  const Archetype* EffectEntityArchetype() const { return effectEntity_; }
  const Archetype* EffectChildEntityArchetype() const { return effectChildEntity_; }
  const Archetype* TransformAttachEntityBoneArchetype() const { return transformAttachEntityBone_; }

  // Played back at the start of the next simulation.
  CommandBuffer& CreateCommandBuffer() const { return mCommandBufferSystem->CreateCommandBuffer(); }
  void PlayBackCommands() const { mCommandBufferSystem->Update(); }  // or at once
  // A job has ended when its walk returns, so neither of these has anything to wait for.
  void AddJobHandleForProducer() const {}
  void CompleteAllJobs() const {}

  // The same all through a frame.
  uint32_t RandomSeed() const { return GetWorld().RandomSeed(); }
  Xorshift NewRandom() const { return GetWorld().NewRandom(); }

  const Archetype* CreateArchetype(TypeList types) const { return Entities().CreateArchetype(types); }
  Query CreateEntityQuery(std::span<const QueryDesc> descs) const { return Entities().CreateEntityQuery(descs); }
  Query CreateEntityQuery(const QueryDesc& desc) const { return Entities().CreateEntityQuery(desc); }
  Entity CreateEntity() const { return Entities().CreateEntity(); }
  Entity CreateEntity(TypeList types) const { return Entities().CreateEntity(types); }
  Entity CreateEntity(const Archetype* archetype) const { return Entities().CreateEntity(archetype); }
  void DestroyEntity(Entity entity) const { Entities().DestroyEntity(entity); }
  void DestroyEntity(std::span<const Entity> entities) const { Entities().DestroyEntity(entities); }
  // Also a destroyed one that awaits its clean-up.
  bool Exists(Entity entity) const { return Entities().Exists(entity); }
  Chunk* GetChunk(Entity entity) const { return Entities().GetChunk(entity); }

  template <class T>
  bool HasComponent(Entity entity) const {
    return Entities().HasComponent<T>(entity);
  }
  template <class T>
  T GetComponentData(Entity entity) const {
    return Entities().Read<T>(entity);
  }
  template <class T>
  void SetComponentData(Entity entity, T value) const {
    Entities().SetComponentData(entity, std::move(value));
  }
  template <class T>
  T GetSharedComponentData(Entity entity) const {
    return Entities().GetSharedComponentData<T>(entity);
  }
  template <class T>
  void SetSharedComponentData(Entity entity, const T& value) const {
    Entities().SetSharedComponentData(entity, value);
  }
  template <class T>
  void AddComponentObject(Entity entity, T* object) const {
    Entities().AddComponentObject(entity, object);
  }
  template <class T>
  T* GetComponentObject(Entity entity) const {
    return Entities().GetComponentObject<T>(entity);
  }

  template <class T>
  bool AddComponent(Entity entity) const {
    return Entities().AddComponent<T>(entity);
  }
  template <class T>
  bool AddComponentData(Entity entity, T value) const {
    return Entities().AddComponentData(entity, std::move(value));
  }
  template <class T>
  bool AddComponentDataIfNotExist(Entity entity, T value) const {
    return !HasComponent<T>(entity) && AddComponentData(entity, std::move(value));
  }
  template <class T>
  bool RemoveComponent(Entity entity) const {
    return Entities().RemoveComponent<T>(entity);
  }
  template <class T>
  void RemoveComponent(const Query& query) const {
    Entities().RemoveComponent<T>(query);
  }
  template <class T>
  void RemoveComponent(std::span<const Entity> entities) const {
    Entities().RemoveComponent<T>(entities);
  }
  void RemoveComponent(const Query& query, TypeList types) const { Entities().RemoveComponent(query, types); }

  template <class T>
  Buffer<T> GetBuffer(Entity entity) const {
    return Entities().GetBuffer<T>(entity);
  }
  // Empty, also where the entity had one.
  template <class T>
  Buffer<T> AddBuffer(Entity entity) const {
    Buffer<T> buffer = Entities().AddBuffer<T>(entity);
    buffer.Clear();
    return buffer;
  }
  template <class T>
  void AppendToBuffer(Entity entity, T element) const {
    Entities().AppendToBuffer(entity, std::move(element));
  }

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  host::entities::CommandBufferSystem* mCommandBufferSystem = nullptr;
  const Archetype *effect_, *effectSynVisable_, *mesh_, *skinMesh_, *attachment_, *sound_, *fishPrefab_, *fishFollowTargetPrefab_,
      *trailPrefab_, *effectEntity_, *effectChildEntity_, *transformAttachEntityBone_;
};

}  // namespace ECS
