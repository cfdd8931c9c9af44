/*
 * Decides which archetypes a query covers and walks their chunks. QueryState keeps the verdict on
 * each archetype it is shown, so a walk does no matching of descriptions itself. EachList turns
 * that state, or the filter set by Where, into lists of chunks, on which both walks build. While
 * visitors run, the manager's walks_ counter stays raised.
 */
#include "host/entities/Query.h"

#include <algorithm>
#include <stdexcept>

#include "host/base/Format.h"
#include "host/entities/ChunkStore.h"
#include "host/entities/EntityManager.h"
#include "host/entities/Jobs.h"
#include "host/entities/QueryState.h"

namespace host::entities {
namespace {

// The destructor lowers the counter even when a visitor throws. A count, unlike a flag, lets walks
// nest.
struct Walk {
  explicit Walk(std::atomic<int>& walks) : walks(walks) { ++walks; }
  ~Walk() { --walks; }
  std::atomic<int>& walks;
};

}  // namespace

bool QueryDesc::Matches(const Archetype& archetype) const {
  const TypeMask &has = archetype.mask, named = all | any;
  // An empty `any` demands nothing, hence the check before it is compared.
  if ((has & all) != all || (has & none).any() || (any.any() && (has & any).none())) return false;
  if (has[IdOf<Prefab>()] && !prefabs && !named[IdOf<Prefab>()]) return false;
  if (has[IdOf<Disabled>()] && !named[IdOf<Disabled>()]) return false;
  // An archetype with a column that writes to the same type is refused, unless All or Any names
  // that column's type.
  return written == kNoType || std::ranges::none_of(archetype.columns, [&](const Archetype::Column& column) {
           return column.type->writesTo == written && !named[column.type->id];
         });
}

// One matching description is enough. The verdict is appended but later looked up by archetype
// index, so archetypes must be shown once each, in index order.
void QueryState::Consider(Archetype& archetype) {
  matches.push_back(std::ranges::any_of(descs, [&](const QueryDesc& desc) { return desc.Matches(archetype); }));
  if (matches.back()) archetypes.push_back(&archetype);
}

template <class F>
void Query::EachList(F visit) const {
  // A filter that found nothing, or whose age has moved on, yields no lists at all: the walk is
  // empty, not unfiltered.
  if (!filtered_) {
    for (const Archetype* archetype : state_->archetypes) visit(archetype->chunks);
  } else if (filter_ && filter_->age == filterAge_) {
    for (const Family* family : filter_->families)
      if (state_->matches[family->archetype->index]) visit(family->chunks);
  }
}

Query Query::Where(TypeId type, const void* value) const {
  Query query = *this;
  // The copy carries one filter, so a second Where replaces the first.
  query.filtered_ = true;
  query.filter_ = state_->manager->store_->FindShared(type, value);
  query.filterAge_ = query.filter_ ? query.filter_->age : 0;
  return query;
}

bool Query::IsEmpty() const {
  // Relies on listed chunks holding at least one entity.
  if (filtered_) return ChunkCount() == 0;
  return std::ranges::none_of(state_->archetypes, &Archetype::entityCount);
}

int Query::Count() const {
  int count = 0;
  if (filtered_) {
    EachList([&](const std::vector<Chunk*>& chunks) {
      for (const Chunk* chunk : chunks) count += chunk->Count();
    });
  } else {
    for (const Archetype* archetype : state_->archetypes) count += archetype->entityCount;
  }
  return count;
}

int Query::ChunkCount() const {
  size_t count = 0;
  EachList([&](const std::vector<Chunk*>& chunks) { count += chunks.size(); });
  return int(count);
}

bool Query::Matches(Entity entity) const {
  const Chunk* chunk = state_->manager->GetChunk(entity);
  if (!chunk || !state_->matches[chunk->GetArchetype()->index]) return false;
  return !filtered_ || (filter_ && filter_->age == filterAge_ && chunk->Shared(filter_->type) == filter_->value);
}

void Query::ToEntityArray(std::vector<Entity>& entities) const {
  entities.clear();
  ForEachChunk([&](Chunk& chunk, int) { entities.insert(entities.end(), chunk.Entities(), chunk.Entities() + chunk.Count()); });
}

std::vector<Entity> Query::ToEntityArray() const {
  std::vector<Entity> entities;
  ToEntityArray(entities);
  return entities;
}

Entity Query::GetSingletonEntity() const {
  if (int count = Count(); count != 1) throw std::logic_error(Format("A singleton is wanted, and there are {0}", count));
  Entity only;
  ForEachChunk([&](Chunk& chunk, int) { only = chunk.Entities()[0]; });
  return only;
}

void Query::ForEachChunk(ChunkVisitor visit) const {
  Walk walk(state_->manager->walks_);
  // Runs on across all lists, so a chunk's index is unique within the walk.
  int index = 0;
  EachList([&](const std::vector<Chunk*>& chunks) {
    for (size_t i = 0; i < chunks.size(); ++i) {
      if (i + 1 < chunks.size()) chunks[i + 1]->Prefetch();
      visit(*chunks[i], index++);
    }
  });
}

void Query::ParallelForEachChunk(ChunkVisitor visit, int parallelFrom) const {
  // On a thread busy with a forked job CanFork is false, so a nested walk goes serially and leaves
  // `gathered` alone. By default 2047 entities stay on the caller and 2048 may fork.
  if (!Jobs::CanFork() || Count() < parallelFrom) return ForEachChunk(visit);
  Walk walk(state_->manager->walks_);
  // Shared by all queries of this state, so two parallel walks of it must not overlap.
  std::vector<Chunk*>& chunks = state_->gathered;
  chunks.clear();
  // Same order as ForEachChunk, so a chunk gets the same index in either form.
  EachList([&](const std::vector<Chunk*>& list) { chunks.insert(chunks.end(), list.begin(), list.end()); });
  Jobs::ParallelFor(int(chunks.size()), [&](int index) { visit(*chunks[index], index); });
}

void Query::ThrowAbsent(TypeId type) {
  throw std::logic_error(Format("A walk wants {0}, which its query doesn't require", ComponentType::Of(type).name));
}

}  // namespace host::entities
