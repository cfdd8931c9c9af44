#pragma once
// The memory of one message, of its records, lists and texts: taken piece by piece, given back as a whole when nobody
// holds any part of it.
#include <atomic>
#include <cstddef>
#include <cstdint>

namespace SlgGame::Message {

class Arena {
 public:
  // This many bytes behind every piece may be read, though not used.
  static constexpr size_t kSpare = 16;

  // `expected` bytes fit without another block. The caller holds it.
  static Arena* Make(size_t expected);

  // Aligned for every type; not cleared.
  void* Take(size_t size) {
    size = (size + 7) & ~size_t(7);
    if (size > size_t(end_ - next_)) return TakeBlock(size);
    char* taken = next_;
    next_ += size;
    return taken;
  }
  // What it may still take in further blocks. Beyond that, Take throws a CodecError.
  void Allow(size_t bytes) { allowed_ = bytes; }
  // Makes the piece that was taken last longer, where there is room for it.
  bool Extend(const void* piece, size_t from, size_t to);

  // With what is still free.
  size_t Size() const { return size_; }

  void Hold();
  void Release();
  // A record of one is stored in the other: from now on they live and die together.
  static void Join(Arena& one, Arena& other);

 private:
  struct Block;
  struct Family;
  struct Pool;
  static Pool pool_;
  Arena() = default;
  static Block* NewBlock(size_t size, Block* next);
  void* TakeBlock(size_t size);
  void Free();

  char* next_;
  char* end_;
  std::atomic<uint32_t> holders_{1};
  Family* family_ = nullptr;
  Block* blocks_ = nullptr;
  size_t allowed_ = SIZE_MAX, size_ = 0;
};

}  // namespace SlgGame::Message
