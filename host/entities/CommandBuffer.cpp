/*
 * Records structural changes from many threads without locks and carries them out later on an
 * EntityManager. Each thread appends to its own lane, where commands with the same key and turn
 * form a linked run. Playback gathers the runs of all lanes, sorts them and plays their commands
 * one by one, then clears the buffer. Entities created on the way have negative placeholders until
 * their command has played, and Resolve translates these through made_.
 */
#include "host/entities/CommandBuffer.h"

#include <algorithm>
#include <stdexcept>

#include "host/base/Guarded.h"
#include "host/entities/BufferHeap.h"
#include "host/entities/EntityManager.h"
#include "host/entities/Jobs.h"

namespace host::entities {
namespace {

constexpr size_t kBlockSize = 8192;

int32_t NextSerial() {
  static std::atomic<int32_t> serial = 0;
  return ++serial;
}

// Where an entity belongs that is made and at once given further types, each of which would move it. A way that no entity
// has gone before is left for the commands themselves.
template <class Command>
const Archetype* Destination(const Archetype* archetype, const Command& create) {
  using Op = decltype(create.op);
  // Looks ahead only along the same run, while the commands concern the new entity and name a
  // type. If it starts without types and then gets A and B, and both steps are known as
  // neighbours, it is made directly with A and B. The later commands still play and fill in the
  // values.
  for (const Command* next = create.next; next && next->entity == create.entity && next->type != kNoType; next = next->next) {
    if (archetype->mask[next->type]) continue;
    auto way = std::ranges::find(archetype->neighbours, next->type, &std::pair<TypeId, Archetype*>::first);
    const bool adds = next->op == Op::Add || next->op == Op::AddValue || next->op == Op::AddBuffer;
    if (!adds || way == archetype->neighbours.end()) break;
    archetype = way->second;
  }
  return archetype;
}

}  // namespace

// Followed by its values.
struct CommandWriter::Command {
  Op op;
  TypeId type;
  // How many values of the type follow. It stays 0 for Create, Instantiate and Call, although data
  // follows them too, so that Clear does not look up a type for them.
  int32_t count;
  Entity entity;
  Command* next;

  void* Values() { return this + 1; }
};

// Commands that one thread recorded in a row, with one key.
struct CommandBuffer::Run {
  int sortKey;
  uint32_t inLane;
  uint64_t turn;
  Command *first, *last;
};

// Aligned to 64 bytes so that threads writing to neighbouring lanes do not contend for a cache
// line.
struct alignas(64) CommandBuffer::Lane {
  struct Block {
    char* memory;
    size_t size;
  };
  std::vector<Run> runs;
  std::vector<Block> blocks;
  size_t used = 0;  // of the last block
  bool holdsObjects = false;

  // What is left of the last block is given up when a request does not fit: with 8000 of 8192
  // bytes used, 300 more open a new block. Memory handed out stays in place, so pointers between
  // commands hold.
  void* Take(size_t bytes) {
    if (blocks.empty() || blocks.back().size - used < bytes) {
      const size_t size = std::max(bytes, kBlockSize);
      blocks.push_back({static_cast<char*>(BufferHeap::Take(size)), size});
      used = 0;
    }
    return blocks.back().memory + std::exchange(used, used + bytes);
  }
};

CommandWriter::Command& CommandWriter::Append(size_t valueBytes) const {
  CommandBuffer::Lane& lane = buffer_->lanes_[Jobs::ThreadIndex()];
  // Sizes are rounded up to 8, for instance 13 to 16, which keeps the next command aligned.
  auto* command = new (lane.Take(sizeof(Command) + ((valueBytes + 7) & ~size_t(7)))) Command{};
  uint64_t turn = Jobs::Turn();
  if (lane.runs.empty() || lane.runs.back().sortKey != sortKey_ || lane.runs.back().turn != turn) {
    lane.runs.push_back({sortKey_, uint32_t(lane.runs.size()), turn, command, command});
  } else {
    auto& run = lane.runs.back();
    run.last->next = command;
    run.last = command;
  }
  // Callers assign a whole Command to the result, which also resets `next`. That is fine only
  // while it is the last of its run, so it must happen before another Append.
  return *command;
}

void CommandWriter::Record(Op op, Entity entity, TypeId id, const void* values, int count) const {
  // Needs no type, so Destroy can pass kNoType. An empty buffer comes this way too.
  if (count == 0) return void(Append(0) = {op, id, 0, entity});
  const ComponentType& type = ComponentType::Of(id);
  Command& command = Append(size_t(count) * type.size) = {op, id, count, entity};
  type.Copy(command.Values(), values, count);
  // Tells Clear that it must walk the commands of this lane to destroy their values.
  if (type.destroy) buffer_->lanes_[Jobs::ThreadIndex()].holdsObjects = true;
}

// Only the pointer is recorded, so the archetype must still exist at playback. Null stands for an
// archetype without types.
Entity CommandWriter::CreateEntity(const Archetype* archetype) const {
  Command& command = Append(sizeof archetype) = {Op::Create, kNoType, 0, buffer_->Defer()};
  *static_cast<const Archetype**>(command.Values()) = archetype;
  return command.entity;
}

Entity CommandWriter::Instantiate(Entity original) const {
  Command& command = Append(sizeof original) = {Op::Instantiate, kNoType, 0, buffer_->Defer()};
  *static_cast<Entity*>(command.Values()) = original;
  return command.entity;
}

void CommandWriter::Call(Entity entity, Step step) const {
  Command& command = Append(sizeof step) = {Op::Call, kNoType, 0, entity};
  *static_cast<Step*>(command.Values()) = step;
}

CommandBuffer::CommandBuffer() : lanes_(new Lane[Jobs::kMaxThreads]), serial_(NextSerial()) {}
CommandBuffer::~CommandBuffer() { Clear(); }

bool CommandBuffer::IsEmpty() const {
  return std::all_of(&lanes_[0], &lanes_[0] + Jobs::kMaxThreads, [](const Lane& lane) { return lane.runs.empty(); });
}

// The first entity gets the index -1, the second -2, and Resolve turns -2 back into place 1 of
// made_. Relaxed order is enough, since the numbers only have to differ.
Entity CommandBuffer::Defer() { return {-1 - deferred_.fetch_add(1, std::memory_order_relaxed), serial_}; }

Entity CommandBuffer::Resolve(Entity entity) const {
  if (entity.Index >= 0) return entity;
  if (entity.Version != serial_) throw std::logic_error("A deferred entity of another command buffer");
  // Gives an empty entity if the creating command has not played yet, or had nothing to copy.
  return made_[-1 - entity.Index];
}

void CommandBuffer::Play(Command& command, EntityManager& entities) {
  using Op = CommandWriter::Op;
  void* values = command.Values();
  if (command.op == Op::Create) {
    auto* archetype = *static_cast<const Archetype**>(values);
    if (!archetype) archetype = entities.CreateArchetype<>();
    made_[-1 - command.entity.Index] = entities.CreateEntity(Destination(archetype, command));
    return;
  }
  if (command.op == Op::Instantiate) {
    Entity original = Resolve(*static_cast<Entity*>(values));
    if (entities.IsAlive(original)) made_[-1 - command.entity.Index] = entities.Instantiate(original);
    return;
  }
  Entity entity = Resolve(command.entity);
  if (command.op == Op::Destroy) return entities.DestroyEntity(entity);
  if (command.op == Op::Call) {
    if (entities.IsAlive(entity)) (*static_cast<CommandWriter::Step*>(values))(entities, entity);
    return;
  }

  // Looked up only now, because the commands handled above may carry kNoType, which lies outside
  // the type table.
  const ComponentType& type = ComponentType::Of(command.type);
  if (!entities.IsAlive(entity) && !(type.cleanUp && entities.HasComponent(entity, type.id))) return;
  // Deferred entities inside the recorded values are replaced in place, before the values are
  // copied to their destination.
  for (int i = 0; type.entityFields && i < command.count; ++i)
    type.entityFields(static_cast<char*>(values) + size_t(i) * type.size, [this](Entity& field) { field = Resolve(field); });

  if (command.op == Op::Add || command.op == Op::AddValue || command.op == Op::AddBuffer) entities.AddComponent(entity, type.id);
  switch (command.op) {
    case Op::AddValue:
    case Op::SetValue: {
      void* cell = entities.Write(entity, type.id);
      // Copy expects raw memory, but the cell holds a live value, so that one is destroyed first.
      type.Destroy(cell, 1);
      type.Copy(cell, values, 1);
      break;
    }
    case Op::AddBuffer:
    case Op::SetBuffer:
    case Op::Append: {
      auto* cell = static_cast<BufferCell*>(entities.Write(entity, type.id));
      if (command.op != Op::Append) cell->Resize(type, 0);
      cell->Append(type, values, command.count);
      break;
    }
    case Op::AddShared:
    case Op::SetShared: entities.SetShared(entity, type.id, values, command.op == Op::AddShared); break;
    case Op::Remove: entities.RemoveComponent(entity, type.id); break;
    default: break;
  }
}

void CommandBuffer::Playback(EntityManager& entities) {
  order_.clear();
  for (int i = 0; i < Jobs::kMaxThreads; ++i) order_.insert(order_.end(), lanes_[i].runs.begin(), lanes_[i].runs.end());
  if (order_.empty()) return;
  // With equal keys the turn decides, whichever lane a run is from. Within one turn, a thread that
  // records with keys 1, 2, 1 makes three runs, and inLane keeps the two with key 1 in their
  // order.
  std::ranges::sort(order_, {}, [](const Run& run) { return std::tuple(run.sortKey, run.turn, run.inLane); });
  made_.assign(deferred_, {});
  for (const Run& run : order_) {
    for (Command* command = run.first; command; command = command->next) {
      Guarded([&] { Play(*command, entities); });
    }
  }
  Clear();
}

void CommandBuffer::Clear() {
  for (Lane& lane : std::span(lanes_.get(), Jobs::kMaxThreads)) {
    if (std::exchange(lane.holdsObjects, false))
      for (const Run& run : lane.runs)
        for (Command* command = run.first; command; command = command->next)
          if (command->count) ComponentType::Of(command->type).Destroy(command->Values(), command->count);
    for (const Lane::Block& block : lane.blocks) BufferHeap::Give(block.memory, block.size);
    lane.runs.clear();
    // `used` may keep its old value, since Take starts a new block when there is none and resets
    // it then.
    lane.blocks.clear();
  }
  deferred_ = 0;
  // A new serial makes Resolve reject entities deferred before this point.
  serial_ = NextSerial();
}

}  // namespace host::entities
