#pragma once
// The entities that have certain types. A Query is a small value that stays good as long as its world.
//
//   Query movers = entities.CreateEntityQuery(QueryDesc().All<Translation, CSpeed>().None<CResting>());
//   movers.ParallelForEach([&](Entity entity, SortKey key, Translation& at, const CSpeed& speed, const CBoost* boost) {...});
//   movers.Where(SCDOwnerCell{cell}).ForEachChunk([&](Chunk& chunk, int chunkIndex) {...});
//
// The lambda's parameters say what it wants: `T&` writes, `const T&` reads, a pointer is null where the chunk lacks the
// type, `Buffer<T>` and `Buffer<const T>` likewise. Structural changes throw during a walk: record them in a command
// buffer, or walk over ToEntityArray. The parallel forms return when all is done.
#include <tuple>

#include "host/entities/Chunk.h"

namespace host::entities {

class EntityManager;
struct QueryState;

struct QueryDesc {
  template <class... T>
  QueryDesc& All() {
    (all.set(IdOf<T>()), ...);
    return *this;
  }
  template <class... T>
  QueryDesc& Any() {
    (any.set(IdOf<T>()), ...);
    return *this;
  }
  template <class... T>
  QueryDesc& None() {
    (none.set(IdOf<T>()), ...);
    return *this;
  }
  // Leaves out entities with a type that `WritesTo` T, unless All or Any names that type.
  template <class T>
  QueryDesc& SoleWriterOf() {
    written = IdOf<T>();
    return *this;
  }
  QueryDesc& IncludePrefabs() {
    prefabs = true;
    return *this;
  }

  bool Matches(const Archetype& archetype) const;
  bool operator==(const QueryDesc&) const = default;

  TypeMask all, any, none;
  TypeId written = kNoType;
  bool prefabs = false;
};

// The chunk's index in the walk: what a job gives to CommandBuffer::Writer.
struct SortKey {
  int value;
  operator int() const { return value; }
};

class Query {
 public:
  using ChunkVisitor = FunctionRef<void(Chunk& chunk, int chunkIndex)>;
  // Fewer entities than this aren't worth waking the workers, at some 50 ns each. Dearer jobs name a lower number.
  static constexpr int kParallelFrom = 2048;

  Query() = default;

  bool IsEmpty() const;
  int Count() const;
  int ChunkCount() const;
  // Whether the entity exists and is one of these. Any thread, while nothing changes structure.
  bool Matches(Entity entity) const;
  // Only the chunks with this shared value; costs one look-up. For the walk at hand: a later entity may not be seen.
  template <class T>
  Query Where(const T& value) const {
    static_assert(T::kShared);
    return Where(IdOf<T>(), &value);
  }

  // Replaces the content of `entities`, whose memory serves again.
  void ToEntityArray(std::vector<Entity>& entities) const;
  std::vector<Entity> ToEntityArray() const;
  // Throws unless there is exactly one.
  Entity GetSingletonEntity() const;

  void ForEachChunk(ChunkVisitor visit) const;
  void ParallelForEachChunk(ChunkVisitor visit, int parallelFrom = kParallelFrom) const;
  template <class F>
  void ForEach(const F& f) const {
    ForEachChunk([&f](Chunk& chunk, int index) { EachRow(f, &F::operator(), chunk, index); });
  }
  template <class F>
  void ParallelForEach(const F& f, int parallelFrom = kParallelFrom) const {
    ParallelForEachChunk([&f](Chunk& chunk, int index) { EachRow(f, &F::operator(), chunk, index); }, parallelFrom);
  }

 private:
  friend class EntityManager;
  explicit Query(QueryState* state) : state_(state) {}
  Query Where(TypeId type, const void* value) const;
  template <class F>
  void EachList(F visit) const;
  [[noreturn]] static void ThrowAbsent(TypeId type);

  template <class Parameter>
  struct Column;
  template <class F, class... Parameters>
  static void EachRow(const F& f, void (F::*)(Parameters...) const, Chunk& chunk, int index) {
    [&f, count = chunk.Count()](Column<Parameters>... columns) {
      for (int row = 0; row < count; ++row) f(columns[row]...);
    }(Column<Parameters>(chunk, index)...);
  }

  QueryState* state_ = nullptr;
  bool filtered_ = false;
  const SharedValue* filter_ = nullptr;
  uint32_t filterAge_ = 0;
};

template <>
struct Query::Column<Entity> {
  Column(Chunk& chunk, int) : entities(chunk.Entities()) {}
  Entity operator[](int row) const { return entities[row]; }
  const Entity* entities;
};
template <>
struct Query::Column<SortKey> {
  Column(Chunk&, int index) : key{index} {}
  SortKey operator[](int) const { return key; }
  SortKey key;
};
template <class T>
struct Query::Column<T*> {
  Column(Chunk& chunk, int) {
    if constexpr (std::is_const_v<T>) values = chunk.Read<std::remove_const_t<T>>();
    else values = chunk.Write<T>();
  }
  T* operator[](int row) const { return values ? values + row : nullptr; }
  T* values;
};
template <class T>
struct Query::Column<T&> : Column<T*> {
  Column(Chunk& chunk, int index) : Column<T*>(chunk, index) {
    if (!this->values) ThrowAbsent(IdOf<T>());
  }
  T& operator[](int row) const { return this->values[row]; }
};
template <class T>
struct Query::Column<Buffer<T>> : BufferColumn<T> {
  Column(Chunk& chunk, int) : BufferColumn<T>(chunk.WriteBuffers<T>()) {}
};
template <class T>
struct Query::Column<Buffer<const T>> : BufferColumn<const T> {
  Column(Chunk& chunk, int) : BufferColumn<const T>(chunk.ReadBuffers<T>()) {}
};

}  // namespace host::entities
