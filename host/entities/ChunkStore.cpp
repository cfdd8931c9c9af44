/*
 * Groups entities by their set of types into archetypes, splits these into families by the shared
 * values they hold, and keeps the rows of a family in chunks, whose blocks come in four sizes. To
 * add a row, one goes from the archetype to the family, then to a chunk with room, and takes rows
 * there whose cells are still to be filled. Removal runs the other way: closing the last row
 * releases the chunk, which may release its family and then shared values that no family holds.
 * Released things go to spare lists for reuse, so their addresses stay valid but may later stand
 * for something else.
 */
#include "host/entities/ChunkStore.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "host/entities/BufferHeap.h"

namespace host::entities {
namespace {

bool HasCell(const ComponentType& type) { return type.kind == Kind::Data || type.kind == Kind::Buffer; }
uint32_t CellAlign(const ComponentType& type) { return type.kind == Kind::Buffer ? alignof(BufferCell) : type.align; }

// Arrays lie in the order of falling alignment, so that each is aligned at any capacity.
void LayOut(Archetype& archetype) {
  std::vector<const ComponentType*> types;
  for (size_t id = archetype.mask._Find_first(); id < kMaxTypes; id = archetype.mask._Find_next(id))
    types.push_back(&ComponentType::Of(TypeId(id)));
  // Column numbers are stored as uint8_t, and kAbsent is the mark for a type without a column, so
  // no real column may reach it.
  if (types.size() >= Archetype::kAbsent) throw std::length_error("An archetype has too many types");
  // Types without cells get the key 0 and sink to the end. The first cellColumns columns are
  // therefore exactly those with cells, which the loops over cells and FamilyOf rely on.
  std::ranges::stable_sort(types, std::greater(), [](const ComponentType* type) { return HasCell(*type) ? CellAlign(*type) : 0; });

  archetype.columnOf.fill(Archetype::kAbsent);
  archetype.cellColumns = int(std::ranges::count_if(types, [](const ComponentType* type) { return HasCell(*type); }));
  // One 32-bit mark for each cell column, rounded up to 16 bytes: 3 columns need 12 and get 16, 5
  // need 20 and get 32. Per-chunk values follow in the head, rounded the same way.
  archetype.headSize = (archetype.cellColumns * sizeof(uint32_t) + 15) & ~15u;
  archetype.rowSize = sizeof(Entity);
  for (const ComponentType* type : types) {
    Archetype::Column column{type, type->size, 0, type->kind == Kind::Data && !type->destroy};
    if (type->kind == Kind::Buffer) column.size = BufferCell::SizeFor(type->size * type->inlineCapacity);
    // An offset depends on the kind: bytes within one row for cells, bytes from the start of the
    // head for per-chunk values, and the index in Family::shared for shared types.
    if (HasCell(*type)) column.offset = std::exchange(archetype.rowSize, archetype.rowSize + column.size);
    if (type->kind == Kind::PerChunk)
      column.offset = std::exchange(archetype.headSize, (archetype.headSize + type->size + 15) & ~15u);
    if (type->kind == Kind::Shared) column.offset = archetype.sharedCount++;
    archetype.hasCleanUp |= type->cleanUp;
    archetype.columnOf[type->id] = uint8_t(archetype.columns.size());
    archetype.columns.push_back(column);
  }
  archetype.destroyed = archetype.mask[IdOf<AwaitsCleanUp>()];
  if (archetype.sharedCount > Family::kMaxShared) throw std::length_error("An archetype has too many shared types");
}

void Enlist(std::vector<Chunk*>& list, Chunk& chunk, int Chunk::* place) {
  chunk.*place = int(list.size());
  list.push_back(&chunk);
}

// Fills the gap with the last chunk, so the order changes: taking A from A, B, C leaves C, B. The
// place becomes -1 only at the end, since the chunk may itself be the last one. It must be in the
// list.
void Delist(std::vector<Chunk*>& list, Chunk& chunk, int Chunk::* place) {
  list.back()->*place = chunk.*place;
  list[chunk.*place] = list.back();
  list.pop_back();
  chunk.*place = -1;
}

// A reused object keeps its old fields, so the caller must set what it needs. The deque never
// moves its elements, which keeps the many plain pointers to them valid.
template <class T>
T& Reuse(std::deque<T>& all, std::vector<T*>& spare) {
  if (spare.empty()) return all.emplace_back();
  T* last = spare.back();
  spare.pop_back();
  return *last;
}

}  // namespace

ChunkStore::~ChunkStore() {
  for (Chunk& chunk : chunks_) {
    // A released chunk has no block, and its cells are already gone.
    if (!chunk.block_) continue;
    for (int c = 0; c < chunk.archetype_->cellColumns; ++c) {
      const Archetype::Column& column = chunk.archetype_->columns[c];
      for (int row = 0; !column.plain && row < chunk.count_; ++row) DestroyCell(column, chunk.Cell(column, row));
    }
    operator delete(chunk.block_);
  }
  for (auto& blocks : spareBlocks_)
    for (char* block : blocks) operator delete(block);
  for (SharedValue& shared : shared_) {
    if (!shared.value) continue;
    const ComponentType& type = ComponentType::Of(shared.type);
    type.Destroy(shared.value, 1);
    BufferHeap::Give(shared.value, type.size);
  }
}

Archetype& ChunkStore::ArchetypeOf(const TypeMask& mask) {
  if (auto found = byMask_.find(mask); found != byMask_.end()) return *found->second;
  auto archetype = std::make_unique<Archetype>();
  archetype->mask = mask;
  archetype->index = int(archetypes_.size());
  LayOut(*archetype);
  // Checked before the archetype is entered anywhere, so that a failure leaves no trace. It also
  // ensures that the search for a size in NewChunk ends with room for at least one row.
  if (Capacity(*archetype, kUsualSize) < 1) throw std::length_error("An entity is larger than a chunk");
  byMask_[mask] = archetype.get();
  return *archetypes_.emplace_back(std::move(archetype));
}

// Adds the type if it is missing and removes it if present. The way is remembered on this side
// only; the way back is stored when someone first takes it.
Archetype& ChunkStore::Toggled(Archetype& archetype, TypeId type) {
  for (auto [toggled, neighbour] : archetype.neighbours)
    if (toggled == type) return *neighbour;
  Archetype& neighbour = ArchetypeOf(TypeMask(archetype.mask).flip(type));
  archetype.neighbours.emplace_back(type, &neighbour);
  return neighbour;
}

SharedValue* ChunkStore::FindShared(TypeId id, const void* value) const {
  const ComponentType& type = ComponentType::Of(id);
  // Values of all shared types lie in one map, so equal hashes may belong to different types. The
  // type is compared first, because `equal` casts both values to its own type.
  for (auto [at, end] = byHash_.equal_range(type.hash(value)); at != end; ++at)
    if (at->second->type == id && type.equal(at->second->value, value)) return at->second;
  return nullptr;
}

SharedValue& ChunkStore::Intern(TypeId type, const void* value) {
  // Stores the default first if the type has no values yet. AllShared then keeps it in front, and
  // a value equal to it finds it instead of being stored twice.
  AllShared(type);
  SharedValue* found = FindShared(type, value);
  return found ? *found : Store(type, value);
}

// A null value stores the default.
SharedValue& ChunkStore::Store(TypeId id, const void* value) {
  const ComponentType& type = ComponentType::Of(id);
  SharedValue& shared = Reuse(shared_, spareShared_);
  shared.type = id;
  shared.isDefault = !value;
  shared.value = BufferHeap::Take(type.size);
  if (value) type.Copy(shared.value, value, 1);
  else type.Construct(shared.value, 1);
  shared.hash = type.hash(shared.value);
  byHash_.emplace(shared.hash, &shared);
  byType_[id].push_back(&shared);
  return shared;
}

const std::vector<SharedValue*>& ChunkStore::AllShared(TypeId type) {
  auto& all = byType_[type];
  if (all.empty()) Store(type, nullptr);
  return all;
}

void ChunkStore::Release(SharedValue& shared) {
  // Several values can have the same hash, so the entry is found by its address.
  auto at = byHash_.equal_range(shared.hash).first;
  while (at->second != &shared) ++at;
  byHash_.erase(at);
  std::erase(byType_[shared.type], &shared);
  const ComponentType& type = ComponentType::Of(shared.type);
  type.Destroy(shared.value, 1);
  BufferHeap::Give(std::exchange(shared.value, nullptr), type.size);
  // The object may soon hold another value at the same address; its age then differs from before.
  ++shared.age;
  spareShared_.push_back(&shared);
}

// For each shared type, `set` wins over `like`, and `like` over the default. An archetype without
// shared types has a single family, kept in `only`, which is returned at once.
Family& ChunkStore::FamilyOf(Archetype& archetype, const Family* like, SharedValue* set) {
  if (archetype.only) return *archetype.only;
  Family::Values values{};
  const SharedValue* rarest = nullptr;
  for (size_t c = archetype.cellColumns; c < archetype.columns.size(); ++c) {
    const Archetype::Column& column = archetype.columns[c];
    if (column.type->kind != Kind::Shared) continue;
    TypeId type = column.type->id;
    SharedValue*& value = values[column.offset];
    if (set && set->type == type) value = set;
    else if (like && like->archetype->mask[type])
      value = like->shared[like->archetype->columns[like->archetype->columnOf[type]].offset];
    else value = AllShared(type).front();
    // A matching family must be listed with every one of its values, so searching the shortest
    // list is enough. With values used by 40 and by 2 families, only the 2 are looked at.
    if (!rarest || value->families.size() < rarest->families.size()) rarest = value;
  }
  if (rarest)
    for (Family* family : rarest->families)
      if (family->archetype == &archetype && family->shared == values) return *family;

  Family& family = Reuse(families_, spareFamilies_);
  family.archetype = &archetype;
  family.shared = values;
  for (int i = 0; i < archetype.sharedCount; ++i) values[i]->families.push_back(&family);
  if (!rarest) archetype.only = &family;
  return family;
}

void ChunkStore::Release(Family& family) {
  for (int i = 0; i < family.archetype->sharedCount; ++i) {
    SharedValue& shared = *family.shared[i];
    std::erase(shared.families, &family);
    // The default stays even when unused, since FamilyOf takes the front of AllShared as the
    // default.
    if (shared.families.empty() && !shared.isDefault) Release(shared);
  }
  spareFamilies_.push_back(&family);
}

int ChunkStore::Capacity(const Archetype& archetype, int sizeClass) {
  return (int(kBlockSizes[sizeClass]) - int(archetype.headSize)) / int(archetype.rowSize);
}

// The archetype must be set before, as it decides the capacity. chunkBytes_ rises only for newly
// allocated blocks, and blocks in the spare lists remain counted.
void ChunkStore::GiveBlock(Chunk& chunk, int sizeClass) {
  auto& spare = spareBlocks_[sizeClass];
  if (spare.empty()) {
    chunk.block_ = static_cast<char*>(operator new(kBlockSizes[sizeClass]));
    chunkBytes_ += kBlockSizes[sizeClass];
  } else {
    chunk.block_ = spare.back();
    spare.pop_back();
  }
  chunk.sizeClass_ = sizeClass;
  chunk.cells_ = chunk.block_ + chunk.archetype_->headSize;
  chunk.capacity_ = Capacity(*chunk.archetype_, sizeClass);
}

Chunk& ChunkStore::NewChunk(Family& family, int wanted) {
  Archetype& archetype = *family.archetype;
  // A new chunk gets the next number and its place in numbered_ once, and keeps both through later
  // reuse.
  if (spareChunks_.empty()) {
    spareChunks_.push_back(&chunks_.emplace_back());
    chunks_.back().number_ = uint32_t(numbered_.size());
    numbered_.push_back(&chunks_.back());
  }
  Chunk& chunk = Reuse(chunks_, spareChunks_);
  chunk.archetype_ = &archetype;
  chunk.family_ = &family;
  chunk.versions_ = &versions_;
  int sizeClass = 0;
  // Picks the smallest block that holds the wanted rows, or else the largest allowed. With a head
  // of 16 bytes and rows of 40, the capacities are 25, 102, 409 and 3276, so 60 wanted rows lead
  // to the second size. The fourth is open only to a family that already has 8 chunks.
  const int largest = family.chunks.size() < kCrowdFrom ? kUsualSize : kUsualSize + 1;
  while (sizeClass < largest && Capacity(archetype, sizeClass) < wanted) ++sizeClass;
  GiveBlock(chunk, sizeClass);
  // A reused block holds old bytes, while per-chunk values must start as zeros. The marks are then
  // set to the current change version.
  std::memset(chunk.block_, 0, archetype.headSize);
  std::fill_n(chunk.Marks(), archetype.cellColumns, versions_.change);
  Enlist(archetype.chunks, chunk, &Chunk::inArchetype_);
  Enlist(family.chunks, chunk, &Chunk::inFamily_);
  Enlist(family.withRoom, chunk, &Chunk::inRoom_);
  return chunk;
}

void ChunkStore::Grow(Chunk& chunk) {
  // Keeps the old block and capacity, which GiveBlock overwrites. The capacity decides where the
  // arrays lie, so they are moved one by one and not as a whole block.
  const Chunk small = chunk;
  const Archetype& archetype = *chunk.archetype_;
  GiveBlock(chunk, chunk.sizeClass_ + 1);
  std::memcpy(chunk.block_, small.block_, archetype.headSize);
  std::memcpy(const_cast<Entity*>(chunk.Entities()), small.Entities(), chunk.count_ * sizeof(Entity));
  for (int c = 0; c < archetype.cellColumns; ++c) {
    const Archetype::Column& column = archetype.columns[c];
    if (column.plain) std::memcpy(chunk.Cell(column, 0), small.Cell(column, 0), size_t(chunk.count_) * column.size);
    else
      for (int row = 0; row < chunk.count_; ++row) RelocateCell(column, chunk.Cell(column, row), small.Cell(column, row));
  }
  spareBlocks_[small.sizeClass_].push_back(small.block_);
}

// The chunk may have less room than wanted, so a caller with many entities has to ask again.
Chunk& ChunkStore::WithRoom(Family& family, int wanted) {
  // A family that has filled one chunk will hardly stop at a few more.
  if (family.withRoom.empty()) return NewChunk(family, family.chunks.empty() ? wanted : INT32_MAX);
  // A full chunk in this list is still below the usual size, because TakeRows removes the larger
  // ones when they fill up. So there is a next size for Grow.
  Chunk& chunk = *family.withRoom.back();
  while (chunk.count_ == chunk.capacity_) Grow(chunk);
  return chunk;
}

// The count must fit into the free rows, which is not checked here. With 10 rows present, taking 5
// gives 10 as the first, and the chunk then has 15.
int ChunkStore::TakeRows(Chunk& chunk, int count) {
  int first = std::exchange(chunk.count_, chunk.count_ + count);
  chunk.archetype_->entityCount += count;
  chunk.arrival_ = versions_.change;
  if (chunk.count_ == chunk.capacity_ && chunk.sizeClass_ >= kUsualSize) Delist(chunk.family_->withRoom, chunk, &Chunk::inRoom_);
  return first;
}

// The cells of the row must already be destroyed or moved away. Of 5 rows, closing row 1 moves row
// 4 there and returns its entity, whose recorded place the caller has to update; closing row 4
// moves nothing and returns an empty entity.
Entity ChunkStore::CloseRow(Chunk& chunk, int row) {
  Archetype& archetype = *chunk.archetype_;
  --archetype.entityCount;
  int last = --chunk.count_;
  // A full chunk had left the list. It must be back before Release, which takes the chunk out of
  // all three lists and needs a valid place in each.
  if (chunk.inRoom_ < 0) Enlist(chunk.family_->withRoom, chunk, &Chunk::inRoom_);
  if (last == 0) Release(chunk);
  if (row == last) return {};
  for (int c = 0; c < archetype.cellColumns; ++c) {
    const Archetype::Column& column = archetype.columns[c];
    RelocateCell(column, chunk.Cell(column, row), chunk.Cell(column, last));
  }
  return const_cast<Entity*>(chunk.Entities())[row] = chunk.Entities()[last];
}

void ChunkStore::Release(Chunk& chunk) {
  Family& family = *chunk.family_;
  Delist(chunk.archetype_->chunks, chunk, &Chunk::inArchetype_);
  Delist(family.chunks, chunk, &Chunk::inFamily_);
  Delist(family.withRoom, chunk, &Chunk::inRoom_);
  spareBlocks_[chunk.sizeClass_].push_back(std::exchange(chunk.block_, nullptr));
  spareChunks_.push_back(&chunk);
  // Without shared types the family is the archetype's `only` one and stays for later chunks.
  if (family.chunks.empty() && family.archetype->sharedCount) Release(family);
}

void ChunkStore::ConstructCells(const Archetype::Column& column, void* at, int count) {
  if (column.type->kind != Kind::Buffer) return column.type->Construct(at, count);
  // Buffer cells are column.size apart, which includes the room for inline elements.
  for (int i = 0; i < count; ++i) new (static_cast<char*>(at) + size_t(i) * column.size) BufferCell{};
}

// The elements of a buffer are copied into a fresh cell. Copying the cell's bytes would leave two
// cells with one heap block, and DestroyCell would give it back twice.
void ChunkStore::CopyCell(const Archetype::Column& column, void* to, void* from) {
  if (column.type->kind != Kind::Buffer) return column.type->Copy(to, from, 1);
  auto* source = static_cast<BufferCell*>(from);
  (new (to) BufferCell{})->Append(*column.type, source->Data(), source->length);
}

void ChunkStore::RelocateCell(const Archetype::Column& column, void* to, void* from) {
  if (column.plain) return void(std::memcpy(to, from, column.size));
  // `relocate` is present here: a data column that is not plain has a `destroy`, and registration
  // sets the two together.
  if (column.type->kind != Kind::Buffer) return column.type->relocate(to, from);
  auto* source = static_cast<BufferCell*>(from);
  auto* target = new (to) BufferCell(*source);
  // A heap block changes hands with the pointer in the copied cell. Inline elements lie inside the
  // cell and have to be moved themselves.
  if (!source->heap) column.type->Relocate(target->Data(), source->Data(), source->length);
}

void ChunkStore::DestroyCell(const Archetype::Column& column, void* at) {
  if (column.type->kind != Kind::Buffer) return column.type->Destroy(at, 1);
  auto* cell = static_cast<BufferCell*>(at);
  // The elements go first, as they may lie in the heap block. That block is returned with its size
  // in bytes: 8 elements of 12 bytes make 96.
  column.type->Destroy(cell->Data(), cell->length);
  if (cell->heap) BufferHeap::Give(cell->heap, size_t(cell->heapCapacity) * column.type->size);
}

}  // namespace host::entities
