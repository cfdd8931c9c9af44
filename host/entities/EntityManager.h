#pragma once
// The entities of one world. Changes of structure (create, destroy, add, remove, set a shared value) are for the main
// thread, and end every pointer, reference and buffer handle into the chunks. Between them any thread may look entities
// up, and write what no other thread touches.
//
// What is called Find or Has answers for any entity. The rest throws std::logic_error for an entity that doesn't exist
// or lacks the type; only destroying and removing are harmless then.
#include <atomic>
#include <memory>
#include <span>

#include "host/entities/Query.h"

namespace host::entities {

class ChunkStore;

class EntityManager {
 public:
  EntityManager();
  ~EntityManager();

  const Archetype* CreateArchetype(std::span<const TypeId> types);
  template <class... T>
  const Archetype* CreateArchetype() {
    return CreateArchetype(std::array<TypeId, sizeof...(T)>{IdOf<T>()...});
  }
  Entity CreateEntity();
  Entity CreateEntity(const Archetype* archetype);
  Entity CreateEntity(std::span<const TypeId> types) { return CreateEntity(CreateArchetype(types)); }
  // With these plain values and tags.
  template <class... T>
  Entity CreateWith(T... values) {
    Entity entity = CreateEntity(CreateArchetype<T...>());
    (SetComponentData(entity, std::move(values)), ...);
    return entity;
  }
  void CreateEntities(const Archetype* archetype, std::span<Entity> made);
  // A copy with buffers of its own, without `Prefab` and without clean-up types.
  Entity Instantiate(Entity original);

  // An entity with clean-up types loses all others, and exists until the last of those is removed.
  void DestroyEntity(Entity entity);
  void DestroyEntity(std::span<const Entity> entities);
  void DestroyEntity(const Query& query);

  bool Exists(Entity entity) const { return Place(entity); }
  // Exists, and was not destroyed.
  bool IsAlive(Entity entity) const { return Exists(entity) && !GetChunk(entity)->archetype_->destroyed; }
  Chunk* GetChunk(Entity entity) const {
    const Record* record = Place(entity);
    return record ? chunks_[record->chunk] : nullptr;
  }
  int Count() const { return count_; }

  template <class T>
  bool HasComponent(Entity entity) const {
    return HasComponent(entity, IdOf<T>());
  }
  template <class T>
  const Stored<T>* Find(Entity entity) const {
    return static_cast<const Stored<T>*>(Find(entity, Chunk::CellId<T>()));
  }
  template <class T>
  Stored<T>* FindWritable(Entity entity) {
    return static_cast<Stored<T>*>(FindWritable(entity, Chunk::CellId<T>()));
  }
  template <class T>
  const T& Read(Entity entity) const {
    return *static_cast<const T*>(Read(entity, Chunk::CellId<T>()));
  }
  template <class T>
  T& Write(Entity entity) {
    return *static_cast<T*>(Write(entity, Chunk::CellId<T>()));
  }
  template <class T>
  T GetComponentData(Entity entity) const {
    return Read<T>(entity);
  }
  template <class T>
  void SetComponentData(Entity entity, T value) {
    if constexpr (!std::is_empty_v<T>) Write<T>(entity) = std::move(value);
  }

  // Each tells whether it changed the entity's types. AddComponentData writes the value either way.
  template <class T>
  bool AddComponent(Entity entity) {
    return AddComponent(entity, IdOf<T>());
  }
  template <class T>
  bool AddComponentData(Entity entity, T value) {
    bool added = AddComponent<T>(entity);
    SetComponentData(entity, std::move(value));
    return added;
  }
  template <class T>
  bool RemoveComponent(Entity entity) {
    return RemoveComponent(entity, IdOf<T>());
  }
  // For all of a query or an array. A per-chunk type is added by query: each chunk stays one, and its value is zero.
  template <class T>
  bool AddComponent(const Query& query) {
    return AddComponent(query, IdOf<T>());
  }
  template <class T>
  bool AddComponent(std::span<const Entity> entities) {
    return AddComponent(entities, IdOf<T>());
  }
  template <class T>
  bool RemoveComponent(const Query& query) {
    return RemoveComponent(query, IdOf<T>());
  }
  template <class T>
  bool RemoveComponent(std::span<const Entity> entities) {
    return RemoveComponent(entities, IdOf<T>());
  }

  template <class T>
  Buffer<T> GetBuffer(Entity entity) {
    return {Write(entity, IdOf<T>()), &versions_.structure};
  }
  template <class T>
  Buffer<const T> FindBuffer(Entity entity) const {
    const void* cell = Find(entity, IdOf<T>());
    return cell ? Buffer<const T>(const_cast<void*>(cell), &versions_.structure) : Buffer<const T>();
  }
  // A buffer that is there already keeps its elements.
  template <class T>
  Buffer<T> AddBuffer(Entity entity) {
    AddComponent<T>(entity);
    return GetBuffer<T>(entity);
  }
  template <class T>
  void AppendToBuffer(Entity entity, T element) {
    GetBuffer<T>(entity).Add(std::move(element));
  }

  // Of equal values the first stored is the one that all get.
  template <class T>
  const T& GetSharedComponentData(Entity entity) const {
    return *static_cast<const T*>(GetShared(entity, SharedId<T>()));
  }
  template <class T>
  void SetSharedComponentData(Entity entity, const T& value) {
    SetShared(entity, SharedId<T>(), &value, false);
  }
  template <class T>
  bool AddSharedComponentData(Entity entity, const T& value) {
    return SetShared(entity, SharedId<T>(), &value, true);
  }
  // The default value first, then all that are in use, in the order of storing.
  template <class T>
  void GetAllUniqueSharedComponentData(std::vector<const T*>& values) {
    values.clear();
    for (const SharedValue* shared : AllShared(SharedId<T>())) values.push_back(static_cast<const T*>(shared->value));
  }

  // Components of scene objects. Null where the entity has none, or it is gone.
  template <class T>
  bool AddComponentObject(Entity entity, T* object) {
    return AddComponentData(entity, Ref<T>(object));
  }
  template <class T>
  T* GetComponentObject(Entity entity) const {
    const Ref<T>* object = Find<T>(entity);
    return object ? object->get() : nullptr;
  }

  // The one entity of the world that has T.
  template <class T>
  bool HasSingleton() {
    return AllWith(IdOf<T>()).Count() == 1;
  }
  template <class T>
  const T& GetSingleton() {
    return Read<T>(AllWith(IdOf<T>()).GetSingletonEntity());
  }
  template <class T>
  void SetSingleton(T value) {
    SetComponentData(AllWith(IdOf<T>()).GetSingletonEntity(), std::move(value));
  }

  Query CreateEntityQuery(const QueryDesc& desc) { return CreateEntityQuery({&desc, 1}); }
  // What matches any of them.
  Query CreateEntityQuery(std::span<const QueryDesc> descs);

  uint32_t GlobalSystemVersion() const { return versions_.change; }
  uint32_t NextSystemVersion();
  // What the entities take, used or spare, without buffers that have outgrown their chunk.
  size_t Bytes() const;

  // The same by type id.
  bool HasComponent(Entity entity, TypeId type) const { return Exists(entity) && GetChunk(entity)->Has(type); }
  const void* Find(Entity entity, TypeId type) const {
    const Record* record = Place(entity);
    return record ? chunks_[record->chunk]->Read(type, record->row) : nullptr;
  }
  void* FindWritable(Entity entity, TypeId type) {
    const Record* record = Place(entity);
    return record ? chunks_[record->chunk]->Write(type, record->row) : nullptr;
  }
  const void* Read(Entity entity, TypeId type) const;
  void* Write(Entity entity, TypeId type);
  bool AddComponent(Entity entity, TypeId type);
  bool AddComponent(std::span<const Entity> entities, TypeId type);
  bool AddComponent(const Query& query, TypeId type);
  bool RemoveComponent(Entity entity, TypeId type);
  bool RemoveComponent(std::span<const Entity> entities, TypeId type);
  bool RemoveComponent(const Query& query, TypeId type);
  bool RemoveComponent(const Query& query, std::span<const TypeId> types);
  // In one move, however many they are. Of a live entity; no type is in both lists.
  bool ChangeComponents(Entity entity, std::span<const TypeId> add, std::span<const TypeId> remove);
  const void* GetShared(Entity entity, TypeId type) const;
  bool SetShared(Entity entity, TypeId type, const void* value, bool add);

 private:
  friend class Query;
  // A free one has the version that its next entity gets, negated.
  struct Record {
    int32_t version;
    uint32_t chunk;
    int32_t row;  // of a free one: the next free
  };

  template <class T>
  static TypeId SharedId() {
    static_assert(T::kShared);
    return IdOf<T>();
  }
  const Record* Place(Entity entity) const {
    return uint32_t(entity.Index) < records_.size() && records_[entity.Index].version == entity.Version ? &records_[entity.Index]
                                                                                                        : nullptr;
  }
  Chunk& Existing(Entity entity) const;
  [[noreturn]] void ThrowAbsent(Entity entity, TypeId type) const;
  void BeginChange();
  Archetype& Known(Archetype& archetype);
  Entity Enter(Chunk& chunk, int row);
  void Leave(Chunk& chunk, int row);
  void Move(Entity entity, Chunk& to);
  void Move(Entity entity, Archetype& to, SharedValue* set = nullptr);
  void Erase(Entity entity);
  const std::vector<SharedValue*>& AllShared(TypeId type);
  Query AllWith(TypeId type);

  std::vector<Record> records_;
  std::vector<Chunk*> chunks_;
  Versions versions_;
  std::unique_ptr<ChunkStore> store_;
  std::vector<std::unique_ptr<QueryState>> queries_;
  std::vector<Query> allWith_;
  std::vector<Entity> scratch_;
  int32_t firstFree_ = 0, count_ = 0;
  size_t knownArchetypes_ = 0;
  std::atomic<int> walks_ = 0;
};

}  // namespace host::entities
