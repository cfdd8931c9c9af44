/*
 * Checks which idle list or array the pools hand out, what they keep and what they drop. The pools
 * live as long as the process, one for each element type, so what one test leaves behind is seen
 * by later ones that use the same type.
 */
#include "util/pools/ListPool.h"

#include "util/ListExt.h"
#include "util/pools/ArrayPool.h"

using namespace Utils;

namespace {

// Counts on reserve giving a new vector exactly the room asked for, as the expected capacities do.
template <class T>
std::vector<T> Room(size_t capacity) {
  std::vector<T> list;
  list.reserve(capacity);
  return list;
}

TEST(ListPool, PicksAListByItsRoom) {
  struct Case {
    std::vector<size_t> idle;  // newest last
    int asked;
    size_t expected;
  };
  for (const auto& [idle, asked, expected] : {
           Case{{200, 8, 16}, 10, 16},
           Case{{200, 8}, 10, 8},  // the largest smaller one
           Case{{200}, 10, 10},    // 16 times too large and more: a new one
           Case{{9, 9, 8, 7}, 10, 9},
           Case{{50, 1, 1, 1, 1, 1, 1, 1, 1}, 10, 1},  // only the newest 8 are looked at
           Case{{16}, 0, 0},
       }) {
    // Removes what the case before left idle; otherwise its lists would be candidates here.
    ListPool<int>::Clear();
    for (size_t capacity : idle) ListPool<int>::Release(Room<int>(capacity));
    EXPECT_EQ(ListPool<int>::Claim(asked).capacity(), expected) << asked << " of " << idle.size();
  }
}

TEST(ListPool, KeepsFewLargeListsAndHandsOutEmptyOnes) {
  // Only eight large lists are kept, so the two oldest, 6000 and 6001, are dropped. Clear doesn't
  // touch the rest.
  for (size_t i = 0; i < 10; ++i) ListPool<short>::Release(Room<short>(6000 + i));
  ListPool<short>::Clear();
  std::set<size_t> kept;
  // Eight claims empty the large pool, and the ninth gets a new list of exactly 5999.
  for (int i = 0; i < 9; ++i) kept.insert(ListPool<short>::Claim(5999).capacity());
  EXPECT_EQ(kept, (std::set<size_t>{5999, 6002, 6003, 6004, 6005, 6006, 6007, 6008, 6009}));

  std::vector<short> list{1, 2, 3};
  ListPool<short>::Release(list);
  ListPool<short>::Release(list);  // has nothing left to give
  EXPECT_EQ(ListPool<short>::GetSize(), 1);
  list = ListPool<short>::Claim();
  EXPECT_TRUE(list.empty() && list.capacity() == 3);
}

TEST(ArrayPool, RoundsUpAndKeepsWhatFits) {
  using Pool = ArrayPool<int>;
  EXPECT_EQ(Pool::Claim(0).size(), 0u);
  auto array = Pool::Claim(5);
  ASSERT_EQ(array.size(), 8u);
  array[0] = 42;
  Pool::Release(array);
  EXPECT_TRUE(array.empty());
  // Exact lengths that are powers of two share the pool of Claim, so this is the same array.
  EXPECT_EQ(Pool::ClaimWithExactLength(8)[0], 42);  // never wiped

  auto odd = ListExtensions::ToArrayFromPool(std::vector<int>{1, 2, 3});
  EXPECT_EQ(odd, (std::vector<int>{1, 2, 3}));
  // It throws before the array is moved, so `odd` still has its contents for the next call.
  EXPECT_THROW(Pool::Release(odd), std::invalid_argument);
  Pool::Release(odd, true);
  EXPECT_EQ(Pool::ClaimWithExactLength(3)[2], 3);

  auto large = Pool::ClaimWithExactLength(300);
  large[0] = 42;
  Pool::Release(large, true);
  // Above 256 odd lengths are not kept, so this one is new and zeroed.
  EXPECT_EQ(Pool::ClaimWithExactLength(300)[0], 0);
  EXPECT_THROW(Pool::Claim((1 << 29) + 1), std::invalid_argument);
}

}  // namespace
