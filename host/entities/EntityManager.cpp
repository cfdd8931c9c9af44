/*
 * Carries out changes of structure by moving entities between chunks. A record per index says in
 * which chunk and row an entity is, and a version tells its present owner from earlier ones.
 * Public calls check the entity, then call BeginChange, then find the target archetype and end in
 * Enter, Move or Erase, which keep records and rows in step. Queries learn of new archetypes
 * through Known, before the first entity gets there. Methods that take a query first copy its
 * matches to `scratch_`, as the changes would alter what it matches.
 */
#include "host/entities/EntityManager.h"

#include <algorithm>
#include <stdexcept>

#include "host/base/Format.h"
#include "host/entities/ChunkStore.h"
#include "host/entities/QueryState.h"

namespace host::entities {
namespace {

TypeMask CleanUpTypes(const Archetype& archetype) {
  TypeMask mask;
  for (const Archetype::Column& column : archetype.columns) mask[column.type->id] = column.type->cleanUp;
  return mask;
}

}  // namespace

// The first record is never used, and has a version that the null entity lacks.
EntityManager::EntityManager() : records_{{-1, 0, 0}}, store_(std::make_unique<ChunkStore>(versions_, chunks_)) {}
// Defined here because the header only declares ChunkStore, and its unique_ptr needs the full type
// to delete it.
EntityManager::~EntityManager() = default;

// Must come before the first modification, so that a throw leaves the world as it was. Counting up
// `structure` is what ends the buffer handles, which hold a pointer to it.
void EntityManager::BeginChange() {
  if (walks_.load(std::memory_order_relaxed)) throw std::logic_error("A structural change during a walk over entities");
  ++versions_.structure;
}

// Every archetype passes here before it gets an entity.
Archetype& EntityManager::Known(Archetype& archetype) {
  // Catches up on all archetypes made since the last call, including those made only on the way to
  // another. The counter makes each query consider each archetype once.
  for (const auto& all = store_->Archetypes(); knownArchetypes_ < all.size(); ++knownArchetypes_)
    for (const auto& query : queries_) query->Consider(*all[knownArchetypes_]);
  return archetype;
}

// Going through a mask makes the order of types and duplicates irrelevant. Queries don't hear of
// the archetype until Known sees it.
const Archetype* EntityManager::CreateArchetype(std::span<const TypeId> types) {
  TypeMask mask;
  for (TypeId type : types) mask.set(type);
  return &store_->ArchetypeOf(mask);
}

// Gives a row that is already taken its entity. Index 0 ends the free list, which works because
// the first record is never handed out.
Entity EntityManager::Enter(Chunk& chunk, int row) {
  Entity entity{firstFree_, 1};
  if (firstFree_) {
    Record& record = records_[firstFree_];
    // The next free index is kept in `row`, so it must be read before the record is overwritten.
    firstFree_ = record.row;
    entity.Version = -record.version;
    record = {entity.Version, chunk.number_, row};
  } else {
    entity.Index = int32_t(records_.size());
    records_.push_back({1, chunk.number_, row});
  }
  ++count_;
  return const_cast<Entity*>(chunk.Entities())[row] = entity;
}

// Closes a row whose cells are already moved out or destroyed. If another entity was moved to fill
// the gap, its record must follow.
void EntityManager::Leave(Chunk& chunk, int row) {
  if (Entity moved = store_->CloseRow(chunk, row)) records_[moved.Index].row = row;
}

Entity EntityManager::CreateEntity() { return CreateEntity(CreateArchetype<>()); }

Entity EntityManager::CreateEntity(const Archetype* archetype) {
  Entity entity;
  CreateEntities(archetype, {&entity, 1});
  return entity;
}

void EntityManager::CreateEntities(const Archetype* wanted, std::span<Entity> made) {
  if (made.empty()) return;
  BeginChange();
  Archetype& archetype = Known(*const_cast<Archetype*>(wanted));
  Family& family = store_->FamilyOf(archetype);
  // Reserving for every small batch would defeat the vector's geometric growth, so only a batch
  // larger than the whole capacity does it.
  if (made.size() > records_.capacity()) records_.reserve(records_.size() + made.size());
  while (!made.empty()) {
    Chunk& chunk = store_->WithRoom(family, int(made.size()));
    // Takes what fits and leaves the rest to the next turn: with 250 wanted and 40 of 100 rows
    // used, this turn makes 60.
    int count = std::min(int(made.size()), chunk.capacity_ - chunk.count_), first = store_->TakeRows(chunk, count);
    for (int i = 0; i < count; ++i) made[i] = Enter(chunk, first + i);
    for (int c = 0; c < archetype.cellColumns; ++c)
      ChunkStore::ConstructCells(archetype.columns[c], chunk.Cell(archetype.columns[c], first), count);
    made = made.subspan(count);
  }
}

Entity EntityManager::Instantiate(Entity original) {
  Chunk& from = Existing(original);
  BeginChange();
  Archetype& source = *from.archetype_;
  // Worked out once per archetype and then kept, as the result depends only on its types.
  if (!source.instance)
    source.instance =
        &store_->ArchetypeOf((source.mask & ~CleanUpTypes(source)).reset(IdOf<Prefab>()).reset(IdOf<AwaitsCleanUp>()));
  Archetype& archetype = Known(*source.instance);
  Chunk& to = store_->WithRoom(store_->FamilyOf(archetype, from.family_));
  int row = store_->TakeRows(to, 1), originalRow = records_[original.Index].row;
  for (int c = 0; c < archetype.cellColumns; ++c) {
    const Archetype::Column& column = archetype.columns[c];
    // The copy's types are a subset of the original's, so the column looked up in the source is
    // never absent.
    ChunkStore::CopyCell(column, to.Cell(column, row), from.Cell(source.columns[source.columnOf[column.type->id]], originalRow));
  }
  return Enter(to, row);
}

// Moves an entity to a chunk of another family. Cells of types in both are relocated, new ones
// constructed and the remaining ones destroyed. Index and version stay, so handles to the entity
// remain good.
void EntityManager::Move(Entity entity, Chunk& to) {
  Record& record = records_[entity.Index];
  Chunk& from = *chunks_[record.chunk];
  const Archetype &source = *from.archetype_, &target = *to.archetype_;
  int oldRow = record.row, row = store_->TakeRows(to, 1), kept = 0;
  const_cast<Entity*>(to.Entities())[row] = entity;
  for (int c = 0; c < target.cellColumns; ++c) {
    const Archetype::Column& column = target.columns[c];
    int old = source.columnOf[column.type->id];
    if (old == Archetype::kAbsent) {
      ChunkStore::ConstructCells(column, to.Cell(column, row), 1);
    } else {
      ChunkStore::RelocateCell(column, to.Cell(column, row), from.Cell(source.columns[old], oldRow));
      ++kept;
    }
  }
  // Skipped when every cell found a new place. From {Number, Name} to {Number}, one of two is
  // kept, so the loop runs and destroys the Name.
  for (int c = 0; kept < source.cellColumns && c < source.cellColumns; ++c) {
    const Archetype::Column& column = source.columns[c];
    if (!column.plain && !to.Has(column.type->id)) ChunkStore::DestroyCell(column, from.Cell(column, oldRow));
  }
  record.chunk = to.number_;
  record.row = row;
  Leave(from, oldRow);
}

void EntityManager::Move(Entity entity, Archetype& to, SharedValue* set) {
  const Family* from = GetChunk(entity)->family_;
  Family& family = store_->FamilyOf(Known(to), from, set);
  // The same family means the same types and shared values, as when a shared value is set to what
  // it already was. Nothing moves then.
  if (&family != from) Move(entity, store_->WithRoom(family));
}

void EntityManager::Erase(Entity entity) {
  Record& record = records_[entity.Index];
  Chunk& chunk = *chunks_[record.chunk];
  // Read first, because the record's `row` becomes the link of the free list below.
  int row = record.row;
  for (int c = 0; c < chunk.archetype_->cellColumns; ++c) {
    const Archetype::Column& column = chunk.archetype_->columns[c];
    if (!column.plain) ChunkStore::DestroyCell(column, chunk.Cell(column, row));
  }
  // Entity 5:1 leaves version -2 behind, so no handle to it matches and the next one made there is
  // 5:2. After INT32_MAX the version starts again at 1 instead of overflowing.
  record = {entity.Version == INT32_MAX ? -1 : -(entity.Version + 1), 0, std::exchange(firstFree_, entity.Index)};
  --count_;
  Leave(chunk, row);
}

void EntityManager::DestroyEntity(Entity entity) {
  if (!IsAlive(entity)) return;
  BeginChange();
  Archetype& archetype = *GetChunk(entity)->archetype_;
  if (!archetype.hasCleanUp) return Erase(entity);
  // The target keeps the clean-up types, and Move destroys the cells of all others.
  if (!archetype.remains) archetype.remains = &store_->ArchetypeOf(CleanUpTypes(archetype).set(IdOf<AwaitsCleanUp>()));
  Move(entity, *archetype.remains);
}

void EntityManager::DestroyEntity(std::span<const Entity> entities) {
  for (Entity entity : entities) DestroyEntity(entity);
}

// From the back, so that no row is filled only to be emptied again.
void EntityManager::DestroyEntity(const Query& query) {
  query.ToEntityArray(scratch_);
  std::ranges::reverse(scratch_);
  DestroyEntity(scratch_);
}

bool EntityManager::AddComponent(Entity entity, TypeId type) {
  Chunk& chunk = Existing(entity);
  if (chunk.Has(type)) return false;
  BeginChange();
  Move(entity, store_->Toggled(*chunk.archetype_, type));
  return true;
}

bool EntityManager::AddComponent(std::span<const Entity> entities, TypeId type) {
  bool any = false;
  for (Entity entity : entities) any |= AddComponent(entity, type);
  return any;
}

bool EntityManager::AddComponent(const Query& query, TypeId type) {
  query.ToEntityArray(scratch_);
  if (ComponentType::Of(type).kind != Kind::PerChunk) return AddComponent(scratch_, type);
  bool any = false;
  for (size_t next = 0; next < scratch_.size();) {
    Chunk& from = *GetChunk(scratch_[next]);
    // Relies on the query listing whole chunks one after another. The span is taken before the
    // first move, since `from` shrinks with each one.
    auto entities = std::span(scratch_).subspan(next, from.count_);
    next += entities.size();
    if (from.Has(type)) continue;
    BeginChange();
    Family& family = store_->FamilyOf(Known(store_->Toggled(*from.archetype_, type)), from.family_);
    Chunk* to = nullptr;
    for (Entity entity : entities) {
      // A new chunk, not one with room, because entities from elsewhere would bring two per-chunk
      // values together. The count passed is what is still left to move.
      if (!to || to->count_ == to->capacity_) to = &store_->NewChunk(family, from.count_);
      Move(entity, *to);
    }
    any = true;
  }
  return any;
}

bool EntityManager::RemoveComponent(Entity entity, TypeId type) {
  if (!HasComponent(entity, type)) return false;
  BeginChange();
  Archetype& rest = store_->Toggled(*GetChunk(entity)->archetype_, type);
  // The last clean-up type of a destroyed entity is going, so the entity goes too, with any types
  // added since.
  if (rest.destroyed && !rest.hasCleanUp) Erase(entity);
  else Move(entity, rest);
  return true;
}

bool EntityManager::RemoveComponent(std::span<const Entity> entities, TypeId type) {
  bool any = false;
  for (Entity entity : entities) any |= RemoveComponent(entity, type);
  return any;
}

bool EntityManager::RemoveComponent(const Query& query, TypeId type) { return RemoveComponent(query, {&type, 1}); }

bool EntityManager::RemoveComponent(const Query& query, std::span<const TypeId> types) {
  query.ToEntityArray(scratch_);
  bool any = false;
  // All types work on the one list taken above, since an entity may stop matching after the first.
  // One that is erased on the way is passed over by the later types.
  for (TypeId type : types) any |= RemoveComponent(scratch_, type);
  return any;
}

bool EntityManager::ChangeComponents(Entity entity, std::span<const TypeId> add, std::span<const TypeId> remove) {
  Chunk& chunk = Existing(entity);
  BeginChange();
  // Only the target changes in the loops, one type at a time, and the entity moves once at the
  // end. Nothing here erases an entity, unlike RemoveComponent.
  Archetype* to = chunk.archetype_;
  for (TypeId type : add)
    if (!to->mask[type]) to = &store_->Toggled(*to, type);
  for (TypeId type : remove)
    if (to->mask[type]) to = &store_->Toggled(*to, type);
  if (to == chunk.archetype_) return false;
  Move(entity, *to);
  return true;
}

Chunk& EntityManager::Existing(Entity entity) const {
  if (Chunk* chunk = GetChunk(entity)) return *chunk;
  throw std::logic_error(Format("Entity {0}:{1} does not exist", entity.Index, entity.Version));
}

void EntityManager::ThrowAbsent(Entity entity, TypeId type) const {
  // Throws first if the entity itself is missing, so the message below is only for a missing type.
  Existing(entity);
  throw std::logic_error(Format("Entity {0}:{1} has no {2}", entity.Index, entity.Version, ComponentType::Of(type).name));
}

const void* EntityManager::Read(Entity entity, TypeId type) const {
  if (const void* value = Find(entity, type)) return value;
  ThrowAbsent(entity, type);
}

void* EntityManager::Write(Entity entity, TypeId type) {
  if (void* value = FindWritable(entity, type)) return value;
  ThrowAbsent(entity, type);
}

const void* EntityManager::GetShared(Entity entity, TypeId type) const {
  if (const void* value = Existing(entity).Shared(type)) return value;
  ThrowAbsent(entity, type);
}

bool EntityManager::SetShared(Entity entity, TypeId type, const void* value, bool add) {
  Archetype& archetype = *Existing(entity).archetype_;
  bool absent = !archetype.mask[type];
  if (absent && !add) ThrowAbsent(entity, type);
  BeginChange();
  Archetype& to = absent ? store_->Toggled(archetype, type) : archetype;
  // Intern gives the stored value that equals this one, so setting an equal value leads to the
  // same family and no move.
  Move(entity, to, &store_->Intern(type, value));
  return absent;
}

const std::vector<SharedValue*>& EntityManager::AllShared(TypeId type) { return store_->AllShared(type); }

Query EntityManager::CreateEntityQuery(std::span<const QueryDesc> descs) {
  // Equal descriptions in the same order share one state. It is held by pointer, so handles stay
  // good as the list grows.
  for (const auto& query : queries_)
    if (std::ranges::equal(query->descs, descs)) return Query(query.get());
  QueryState& query = *queries_.emplace_back(new QueryState{this, {descs.begin(), descs.end()}});
  // Only archetypes that Known has passed. Later ones reach this query through Known, so none is
  // considered twice.
  for (size_t i = 0; i < knownArchetypes_; ++i) query.Consider(*store_->Archetypes()[i]);
  return Query(&query);
}

Query EntityManager::AllWith(TypeId type) {
  if (allWith_.size() <= type) allWith_.resize(type + 1);
  // Made on first use and kept by type id, so looking up a singleton needn't search the queries
  // each time.
  if (!allWith_[type].state_) allWith_[type] = CreateEntityQuery(QueryDesc{.all = TypeMask().set(type)});
  return allWith_[type];
}

// 0 is the version of a system that never ran.
uint32_t EntityManager::NextSystemVersion() {
  ++versions_.change;
  if (versions_.change == 0) ++versions_.change;
  return versions_.change;
}

size_t EntityManager::Bytes() const {
  return records_.capacity() * sizeof(Record) + chunks_.size() * sizeof(Chunk) + store_->ChunkBytes();
}

}  // namespace host::entities
