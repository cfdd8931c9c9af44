#include "protocol/worldmap/Arena.h"

#include <cstdlib>
#include <mutex>
#include <new>
#include <utility>
#include <vector>

#include "protocol/worldmap/MessageBase.h"

namespace SlgGame::Message {

struct Arena::Block {
  Block* next;
  size_t size;
};

// Arenas with records in one another. They may point both ways, so that counting each other would keep them for ever.
struct Arena::Family {
  int held = 0;  // members that somebody holds
  std::vector<Arena*> members;
};

namespace {

constexpr size_t kBlock = 16 * 1024;

std::mutex families;

// Under the address sanitizer every block is its own, so that it sees each use after release.
#if defined(__has_feature)
#if __has_feature(address_sanitizer)
#define PLAIN_BLOCKS
#endif
#endif

}  // namespace

// Large replies come and go all the time, and fresh pages cost more than reading a message into them.
struct Arena::Pool {
  std::mutex lock;
  Block* blocks;
  int count;

  Block* Get() {
    std::lock_guard guard(lock);
    Block* block = blocks;
    if (block) {
      blocks = block->next;
      --count;
    }
    return block;
  }
  // Takes the chain from `first` to `last`, unless it has enough.
  bool Put(Block* first, Block* last, int length) {
    std::lock_guard guard(lock);
    if (count + length > 256) return false;
    last->next = blocks;
    blocks = first;
    count += length;
    return true;
  }
};
constinit Arena::Pool Arena::pool_{};

Arena::Block* Arena::NewBlock(size_t size, Block* next) {
  void* memory = nullptr;
#ifndef PLAIN_BLOCKS
  if (size == kBlock) memory = pool_.Get();
#endif
  if (!memory) memory = std::malloc(size);
  if (!memory) throw std::bad_alloc();
  return new (memory) Block{next, size};
}

Arena* Arena::Make(size_t expected) {
  size_t size = (sizeof(Block) + sizeof(Arena) + expected + kSpare + 15) & ~size_t(15);
  if (size > kBlock / 4) size = kBlock;
  Block* block = NewBlock(size, nullptr);
  auto* arena = new (block + 1) Arena;
  arena->blocks_ = block;
  arena->size_ = size;
  arena->next_ = reinterpret_cast<char*>(arena + 1);
  arena->end_ = reinterpret_cast<char*>(block) + size - kSpare;
  return arena;
}

void* Arena::TakeBlock(size_t size) {
  bool own = size > kBlock / 4;
  size_t whole = own ? sizeof(Block) + size + kSpare : kBlock;
  if (whole > allowed_) throw CodecError("a message that fills the memory");
  allowed_ -= whole;
  size_ += whole;
  Block* block = blocks_ = NewBlock(whole, blocks_);
  char* start = reinterpret_cast<char*>(block + 1);
  if (!own) {
    next_ = start + size;
    end_ = reinterpret_cast<char*>(block) + whole - kSpare;
  }
  return start;
}

bool Arena::Extend(const void* piece, size_t from, size_t to) {
  from = (from + 7) & ~size_t(7);
  to = (to + 7) & ~size_t(7);
  if (static_cast<const char*>(piece) + from != next_ || to - from > size_t(end_ - next_)) return false;
  next_ += to - from;
  return true;
}

void Arena::Hold() {
  if (holders_.fetch_add(1, std::memory_order_relaxed) > 0) return;
  // Reached through another member of the family, which the caller holds.
  std::lock_guard guard(families);
  ++family_->held;
}

void Arena::Release() {
  if (holders_.fetch_sub(1, std::memory_order_acq_rel) > 1) return;
  if (!family_) return Free();
  std::unique_lock guard(families);
  Family* family = family_;
  if (--family->held > 0) return;
  guard.unlock();
  for (Arena* member : family->members) member->Free();
  delete family;
}

void Arena::Join(Arena& one, Arena& other) {
  if (&one == &other) return;
  std::lock_guard guard(families);
  Family *stays = one.family_ ? one.family_ : other.family_, *goes = other.family_;
  if (!stays) stays = new Family;
  for (Arena* arena : {&one, &other}) {
    if (arena->family_) continue;
    arena->family_ = stays;
    stays->members.push_back(arena);
    ++stays->held;
  }
  if (!goes || stays == goes) return;
  if (stays->members.size() < goes->members.size()) std::swap(stays, goes);
  for (Arena* member : goes->members) member->family_ = stays;
  stays->members.insert(stays->members.end(), goes->members.begin(), goes->members.end());
  stays->held += goes->held;
  delete goes;
}

void Arena::Free() {
  Block *first = nullptr, *last = nullptr;
  int length = 0;
  for (Block* block = blocks_; block;) {
    Block* next = block->next;
#ifndef PLAIN_BLOCKS
    if (block->size == kBlock) {
      if (!first) last = block;
      block->next = first;
      first = block;
      ++length;
    } else
#endif
      std::free(block);
    block = next;
  }
  if (!first || pool_.Put(first, last, length)) return;
  while (first) std::free(std::exchange(first, first->next));
}

}  // namespace SlgGame::Message
