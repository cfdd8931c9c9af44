/*
 * Keeps one lasting copy of each different text, so that equal texts, once interned, also share
 * their address. Both calls search one pool under its lock; Intern adds what is missing,
 * IsInterned answers with a null view instead.
 */
#include "util/text/StringEx.h"

#include <tsl/robin_set.h>

#include <cstring>
#include <mutex>

namespace Tessaly::Utils {
namespace {

struct Pool {
  std::mutex lock;
  // The last argument stores the hashes, so growing doesn't have to read all texts again.
  tsl::robin_set<std::string_view, std::hash<std::string_view>, std::equal_to<>, std::allocator<std::string_view>, true> texts;
  char* free = nullptr;
  size_t left = 0;

  // Short texts share blocks, which are never given back.
  char* Room(size_t size) {
    constexpr size_t kBlock = 1 << 16;
    // Sends texts above 8192 bytes elsewhere, so a new block is begun only when less than that is
    // left in the old one, and little is wasted.
    if (size > kBlock / 8) return new char[size];
    if (size > left) {
      free = new char[kBlock];
      left = kBlock;
    }
    left -= size;
    return std::exchange(free, free + size);
  }
};

Pool& ThePool() {
  static Pool* pool = new Pool;
  return *pool;
}

}  // namespace

std::string_view StringEx::Intern(std::string_view text) {
  // Empty texts never reach the pool, and a null view stays null.
  if (text.empty()) return text.data() ? "" : text;
  Pool& pool = ThePool();
  // Worked out before the lock, so that other threads wait less.
  size_t hash = std::hash<std::string_view>()(text);
  std::lock_guard hold(pool.lock);
  auto found = pool.texts.find(text, hash);
  if (found != pool.texts.end()) return *found;
  char* copy = pool.Room(text.size());
  std::memcpy(copy, text.data(), text.size());
  // The key has to view the copy, since the caller's characters may be gone later. No zero is put
  // behind it.
  return *pool.texts.insert({copy, text.size()}).first;
}

std::string_view StringEx::IsInterned(std::string_view text) {
  if (text.empty()) return text.data() ? "" : text;
  Pool& pool = ThePool();
  std::lock_guard hold(pool.lock);
  auto found = pool.texts.find(text);
  return found == pool.texts.end() ? std::string_view() : *found;
}

}  // namespace Tessaly::Utils
