#pragma once
// Where an EntityManager keeps things: archetypes, shared values, families and the memory of their chunks.
#include <deque>
#include <memory>
#include <memory_resource>
#include <unordered_map>

#include "host/entities/Chunk.h"

namespace host::entities {

// Marks what is left of a destroyed entity while it still has clean-up types.
struct AwaitsCleanUp {};

class ChunkStore {
 public:
  explicit ChunkStore(const Versions& versions, std::vector<Chunk*>& numbered) : versions_(versions), numbered_(numbered) {}
  ~ChunkStore();

  Archetype& ArchetypeOf(const TypeMask& mask);
  Archetype& Toggled(Archetype& archetype, TypeId type);
  const std::vector<std::unique_ptr<Archetype>>& Archetypes() const { return archetypes_; }

  // The stored value that equals `value`. A new one stays only if a family takes it.
  SharedValue& Intern(TypeId type, const void* value);
  SharedValue* FindShared(TypeId type, const void* value) const;
  // The default first, then in the order of storing.
  const std::vector<SharedValue*>& AllShared(TypeId type);

  // Shared values are those of `like` where it has them, else the default; `set` replaces one.
  Family& FamilyOf(Archetype& archetype, const Family* like = nullptr, SharedValue* set = nullptr);
  // With room for one entity at least; `wanted` tells how many are about to come.
  Chunk& WithRoom(Family& family, int wanted = 1);
  Chunk& NewChunk(Family& family, int wanted);
  // Takes `count` rows at the end, whose cells are raw memory.
  int TakeRows(Chunk& chunk, int count);
  // Fills a row whose cells are raw memory with the last one, and gives the entity that moved. An empty chunk goes.
  Entity CloseRow(Chunk& chunk, int row);

  static void ConstructCells(const Archetype::Column& column, void* at, int count);
  static void CopyCell(const Archetype::Column& column, void* to, void* from);
  static void RelocateCell(const Archetype::Column& column, void* to, void* from);
  static void DestroyCell(const Archetype::Column& column, void* at);

  size_t ChunkBytes() const { return chunkBytes_; }

 private:
  // A chunk grows up to the usual size. The last is for crowds, whose arrays would else be too short to be read ahead.
  static constexpr int kSizeClasses = 4, kUsualSize = 2;
  static constexpr size_t kBlockSizes[kSizeClasses] = {1024, 4096, 16384, 131072};
  static constexpr size_t kCrowdFrom = 8;  // chunks of one family
  static int Capacity(const Archetype& archetype, int sizeClass);
  void GiveBlock(Chunk& chunk, int sizeClass);
  void Grow(Chunk& chunk);
  void Release(Chunk& chunk);
  void Release(Family& family);
  void Release(SharedValue& shared);
  SharedValue& Store(TypeId type, const void* value);

  const Versions& versions_;
  std::vector<Chunk*>& numbered_;
  std::vector<std::unique_ptr<Archetype>> archetypes_;
  std::unordered_map<TypeMask, Archetype*> byMask_;
  std::deque<Chunk> chunks_;
  std::deque<Family> families_;
  std::deque<SharedValue> shared_;
  std::vector<Chunk*> spareChunks_;
  std::vector<Family*> spareFamilies_;
  std::vector<SharedValue*> spareShared_;
  std::vector<char*> spareBlocks_[kSizeClasses];
  std::pmr::unsynchronized_pool_resource nodes_;  // shared values come and go all the time
  std::pmr::unordered_multimap<size_t, SharedValue*> byHash_{&nodes_};
  std::unordered_map<TypeId, std::vector<SharedValue*>> byType_;
  size_t chunkBytes_ = 0;
};

}  // namespace host::entities
