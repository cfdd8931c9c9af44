#pragma once
#include <algorithm>
#include <mutex>
#include <optional>
#include <vector>

namespace Utils {

// Empty lists whose memory is used again, one pool an element type, for all threads. A list may come back with less
// room than asked for; it grows when filled.
template <class T>
class ListPool {
 public:
  using List = std::vector<T>;
  static constexpr int MaxCapacitySearchLength = 8, LargeThreshold = 5000, MaxLargePoolSize = 8;

  static List Claim() {
    Pools& pools = ThePools();
    std::lock_guard hold(pools.lock);
    return pools.ordinary.empty() ? List() : Take(pools.ordinary, int(pools.ordinary.size()) - 1);
  }
  static List Claim(int capacity) {
    Pools& pools = ThePools();
    {
      std::lock_guard hold(pools.lock);
      if (capacity > LargeThreshold)
        if (int large = FindCandidate(pools.large, capacity); large >= 0) return Take(pools.large, large);
      if (int found = FindCandidate(pools.ordinary, capacity); found >= 0) return Take(pools.ordinary, found);
    }
    List list;
    list.reserve(size_t(std::max(capacity, 0)));
    return list;
  }

  // Takes the memory away from the caller, whose list is empty from then on.
  static void Release(List& list) {
    if (list.capacity() == 0) return;
    List back = std::move(list);
    back.clear();
    List dropped;  // freed outside the lock
    Pools& pools = ThePools();
    std::lock_guard hold(pools.lock);
    if (back.capacity() <= size_t(LargeThreshold)) {
      pools.ordinary.push_back(std::move(back));
      return;
    }
    pools.large.push_back(std::move(back));
    if (pools.large.size() <= size_t(MaxLargePoolSize)) return;
    dropped = std::move(pools.large.front());
    pools.large.erase(pools.large.begin());
  }
  static void Release(List&& list) { Release(list); }

  static void Warmup(int count, int size) {
    std::vector<List> lists;
    for (int i = 0; i < count; ++i) lists.push_back(Claim(size));
    for (List& list : lists) Release(list);
  }
  // The few large ones stay.
  static void Clear() {
    std::lock_guard hold(ThePools().lock);
    ThePools().ordinary.clear();
  }
  static int GetSize() {
    std::lock_guard hold(ThePools().lock);
    return int(ThePools().ordinary.size());
  }

 private:
  struct Pools {
    std::mutex lock;
    std::vector<List> ordinary, large;
  };
  static Pools& ThePools() {
    static Pools* pools = new Pools;
    return *pools;
  }

  // Among the newest few: the first that is large enough yet not 16 times too large, else the largest smaller one.
  static int FindCandidate(const std::vector<List>& pool, int capacity) {
    int best = -1;
    size_t bestRoom = 0, room = size_t(std::max(capacity, 0));
    int last = int(pool.size()) - 1;
    for (int i = last; i >= 0 && i > last - MaxCapacitySearchLength; --i) {
      size_t has = pool[size_t(i)].capacity();
      if (has >= 16 * room || (best >= 0 && has <= bestRoom)) continue;
      if (has >= room) return i;
      best = i;
      bestRoom = has;
    }
    return best;
  }
  static List Take(std::vector<List>& pool, int index) {
    List taken = std::move(pool[size_t(index)]);
    if (size_t(index) + 1 < pool.size()) pool[size_t(index)] = std::move(pool.back());
    pool.pop_back();
    return taken;
  }
};

}  // namespace Utils
