#pragma once
// A chunk is a block of entities that have the same types and the same shared values, one array a type.
// Write marks the array as changed; Read never does. Both give null for a type that the chunk lacks.
#include <array>

#include "host/entities/Buffer.h"

namespace host::entities {

class Chunk;
struct Family;

struct Versions {
  uint32_t change = 1;     // what writes are marked with; goes up around each system
  uint32_t structure = 0;  // goes up whenever entities come, go or move
};

// A set of types. It lives as long as its world; callers only hand it back to CreateEntity.
struct Archetype {
  struct Column {
    const ComponentType* type;
    uint32_t size;    // of one entity's cell; of a per-chunk value
    uint32_t offset;  // times the chunk's capacity; of a per-chunk value in bytes; of a shared value its place in the family
    bool plain;       // its bytes are all there is to it
  };
  static constexpr uint8_t kAbsent = 0xff;

  TypeMask mask;
  std::array<uint8_t, kMaxTypes> columnOf;
  std::vector<Column> columns;  // those with a cell an entity come first
  int cellColumns = 0, sharedCount = 0;
  uint32_t headSize = 0, rowSize = 0;
  bool hasCleanUp = false, destroyed = false;
  int index = 0, entityCount = 0;
  std::vector<Chunk*> chunks;
  std::vector<std::pair<TypeId, Archetype*>> neighbours;  // with that type more or less
  Archetype *remains = nullptr, *instance = nullptr;      // of a destroyed entity, of a copy
  Family* only = nullptr;                                 // where nothing is shared
};

struct SharedValue {
  TypeId type = kNoType;
  void* value = nullptr;
  size_t hash = 0;
  uint32_t age = 0;  // goes up when the value is freed
  bool isDefault = false;
  std::vector<Family*> families;
};

// The chunks of one archetype that have the same shared values.
struct Family {
  static constexpr int kMaxShared = 4;
  using Values = std::array<SharedValue*, kMaxShared>;
  Archetype* archetype = nullptr;
  Values shared{};
  std::vector<Chunk*> chunks, withRoom;
};

template <class T>
class BufferColumn {
 public:
  BufferColumn(const void* cells, const uint32_t* structure)
      : cells_(static_cast<char*>(const_cast<void*>(cells))), structure_(structure) {}
  explicit operator bool() const { return cells_; }
  Buffer<T> operator[](int row) const {
    return cells_ ? Buffer<T>(cells_ + size_t(row) * BufferCell::SizeFor(sizeof(T) * T::kInlineCapacity), structure_) : Buffer<T>();
  }

 private:
  char* cells_;
  const uint32_t* structure_;
};

class Chunk {
 public:
  int Count() const { return count_; }
  const Entity* Entities() const { return reinterpret_cast<const Entity*>(cells_); }
  const Archetype* GetArchetype() const { return archetype_; }

  template <class T>
  bool Has() const {
    return Has(IdOf<T>());
  }
  template <class T>
  const Stored<T>* Read() const {
    return static_cast<const Stored<T>*>(Read(CellId<T>(), 0));
  }
  template <class T>
  Stored<T>* Write() {
    return static_cast<Stored<T>*>(Write(CellId<T>(), 0));
  }
  template <class T>
  BufferColumn<const T> ReadBuffers() const {
    return {Read(IdOf<T>(), 0), &versions_->structure};
  }
  template <class T>
  BufferColumn<T> WriteBuffers() {
    return {Write(IdOf<T>(), 0), &versions_->structure};
  }
  template <class T>
  const T* Shared() const {
    return static_cast<const T*>(Shared(IdOf<T>()));
  }
  template <class T>
  T* ChunkValue() {
    static_assert(T::kPerChunk);
    return Has<T>() ? reinterpret_cast<T*>(block_ + archetype_->columns[archetype_->columnOf[IdOf<T>()]].offset) : nullptr;
  }

  // Whether T was written, or an entity arrived, after `version` (a system's LastSystemVersion).
  template <class T>
  bool DidChange(uint32_t version) const {
    return DidChange(IdOf<T>(), version);
  }

  bool Has(TypeId type) const { return archetype_->columnOf[type] != Archetype::kAbsent; }
  const void* Read(TypeId type, int row) const {
    int column = archetype_->columnOf[type];
    return column < archetype_->cellColumns ? Cell(archetype_->columns[column], row) : nullptr;
  }
  void* Write(TypeId type, int row) {
    int column = archetype_->columnOf[type];
    if (column >= archetype_->cellColumns) return nullptr;
    // Jobs that write other entities by look-up may meet here.
    if (Written(column) != versions_->change) __atomic_store_n(Marks() + column, versions_->change, __ATOMIC_RELAXED);
    return Cell(archetype_->columns[column], row);
  }
  const void* Shared(TypeId type) const {
    return Has(type) ? family_->shared[archetype_->columns[archetype_->columnOf[type]].offset]->value : nullptr;
  }
  bool DidChange(TypeId type, uint32_t version) const {
    int column = archetype_->columnOf[type];
    if (column == Archetype::kAbsent) return false;
    return version == 0 || int32_t(arrival_ - version) > 0 ||
           (column < archetype_->cellColumns && int32_t(Written(column) - version) > 0);
  }
  void Prefetch() const { __builtin_prefetch(block_); }

  // For what takes one plain value an entity.
  template <class T>
  static TypeId CellId() {
    static_assert(
        !std::is_empty_v<T> && !requires { T::kInlineCapacity; } && !requires { T::kShared; } && !requires { T::kPerChunk; },
        "tags, buffers, shared and per-chunk values have calls of their own");
    return IdOf<T>();
  }

 private:
  friend class EntityManager;
  friend class ChunkStore;

  char* Cell(const Archetype::Column& column, int row) const {
    return cells_ + size_t(column.offset) * capacity_ + size_t(column.size) * row;
  }
  uint32_t* Marks() const { return reinterpret_cast<uint32_t*>(block_); }
  uint32_t Written(int column) const { return __atomic_load_n(Marks() + column, __ATOMIC_RELAXED); }

  Archetype* archetype_ = nullptr;
  char* cells_ = nullptr;
  int count_ = 0, capacity_ = 0;
  char* block_ = nullptr;  // change marks, per-chunk values, cells
  const Versions* versions_ = nullptr;
  Family* family_ = nullptr;
  uint32_t arrival_ = 0, number_ = 0;
  int sizeClass_ = 0, inArchetype_ = 0, inFamily_ = 0, inRoom_ = -1;
};

}  // namespace host::entities
