#pragma once
// Structural changes, recorded now and made later.
//
//   CommandBuffer& commands = playbackSystem.CreateCommandBuffer();
//   query.ParallelForEach([&](Entity entity, SortKey key, ...) { commands.Writer(key).DestroyEntity(entity); });
//
// Commands play back by sort key, and with equal keys in the order in which one thread would have recorded them.
// Those on an entity that is destroyed by then are skipped, except on clean-up types that it still has. One that fails
// is logged, and the rest goes on.
#include <atomic>
#include <memory>
#include <span>

#include "host/entities/Chunk.h"

namespace host::entities {

class CommandBuffer;
class EntityManager;

// Belongs to the thread that asked for it. Its calls mean what those of EntityManager mean.
class CommandWriter {
 public:
  // The entity is deferred: good for later commands of this buffer, also inside components that name their EntityFields.
  Entity CreateEntity(const Archetype* archetype = nullptr) const;
  Entity Instantiate(Entity original) const;
  void DestroyEntity(Entity entity) const { Record(Op::Destroy, entity, kNoType); }
  // For a change that depends on how the entity stands at playback.
  using Step = void (*)(EntityManager& entities, Entity entity);
  void Call(Entity entity, Step step) const;

  template <class T>
  void AddComponent(Entity entity) const {
    Record(Op::Add, entity, IdOf<T>());
  }
  template <class T>
  void AddComponentData(Entity entity, const T& value) const {
    if constexpr (std::is_empty_v<T>) AddComponent<T>(entity);
    else Record(Op::AddValue, entity, Chunk::CellId<T>(), &value, 1);
  }
  template <class T>
  void SetComponentData(Entity entity, const T& value) const {
    Record(Op::SetValue, entity, Chunk::CellId<T>(), &value, 1);
  }
  template <class T>
  void RemoveComponent(Entity entity) const {
    Record(Op::Remove, entity, IdOf<T>());
  }

  // Both replace the elements.
  template <class T>
  void AddBuffer(Entity entity, std::span<const T> elements = {}) const {
    Record(Op::AddBuffer, entity, BufferId<T>(), elements.data(), int(elements.size()));
  }
  template <class T>
  void SetBuffer(Entity entity, std::span<const T> elements) const {
    Record(Op::SetBuffer, entity, BufferId<T>(), elements.data(), int(elements.size()));
  }
  template <class T>
  void AppendToBuffer(Entity entity, const T& element) const {
    Record(Op::Append, entity, BufferId<T>(), &element, 1);
  }

  template <class T>
    requires T::kShared
  void AddSharedComponentData(Entity entity, const T& value) const {
    Record(Op::AddShared, entity, IdOf<T>(), &value, 1);
  }
  template <class T>
    requires T::kShared
  void SetSharedComponentData(Entity entity, const T& value) const {
    Record(Op::SetShared, entity, IdOf<T>(), &value, 1);
  }

 private:
  friend class CommandBuffer;
  enum class Op : uint8_t {
    Create,
    Instantiate,
    Destroy,
    Call,
    Add,
    AddValue,
    SetValue,
    Remove,
    AddBuffer,
    SetBuffer,
    Append,
    AddShared,
    SetShared
  };
  struct Command;

  CommandWriter(CommandBuffer& buffer, int sortKey) : buffer_(&buffer), sortKey_(sortKey) {}
  template <class T>
  static TypeId BufferId() {
    static_assert(T::kInlineCapacity >= 0);
    return IdOf<T>();
  }
  void Record(Op op, Entity entity, TypeId type, const void* values = nullptr, int count = 0) const;
  Command& Append(size_t valueBytes) const;

  CommandBuffer* buffer_;
  int sortKey_;
};

class CommandBuffer {
 public:
  CommandBuffer();
  ~CommandBuffer();

  // Any job thread. Without a key: after all that have one.
  CommandWriter Writer(int sortKey = INT32_MAX) { return {*this, sortKey}; }
  bool IsEmpty() const;
  // Leaves it empty. Its memory serves the next ones.
  void Playback(EntityManager& entities);

 private:
  friend class CommandWriter;
  using Command = CommandWriter::Command;
  struct Lane;
  struct Run;

  Entity Defer();
  Entity Resolve(Entity entity) const;
  void Play(Command& command, EntityManager& entities);
  void Clear();

  std::unique_ptr<Lane[]> lanes_;  // one a thread
  std::vector<Run> order_;
  std::vector<Entity> made_;
  std::atomic<int32_t> deferred_ = 0;
  int32_t serial_;
};

}  // namespace host::entities
