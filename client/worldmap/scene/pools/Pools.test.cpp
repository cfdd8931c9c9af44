/*
 * Checks the pools and the indexed list by their counts, by which object or number comes out next,
 * and by what a clear leaves alive.
 */
#include "host/base/LogLines.h"
#include "worldmap/scene/pools/IndexedList.h"
#include "worldmap/scene/pools/ObjectPool.h"

using namespace Velkin::BigSceneFx;

namespace {

// The number makes each Thing a class of its own, with its own pool and `living` count, since
// pools outlast a single test.
template <int>
struct Thing {
  static inline int living = 0;
  Thing() { ++living; }
  ~Thing() { --living; }
  void Dispose() { ++disposed; }
  int disposed = 0;
};

TEST(ObjectPool, GrowsInStepsAndCounts) {
  auto& pool = ObjectPool<Thing<0>>::Inst();
  auto *a = pool.CreateObject(), *b = pool.CreateObject();
  pool.CreateObject();
  pool.Release(a);
  ObjectPoolStatus status;
  pool.GetStatus(status, true);
  // Three of the first ten were taken and one came back, which leaves eight free.
  EXPECT_EQ(status.ToString(), "mCreate = 3/ mRelease = 1/ mKeep = 2/\nmFree = 8/ mAll = 10");
  EXPECT_EQ(pool.CreateObject(), a);
  EXPECT_NE(pool.CreateObject(), b);
  pool.GetStatus(status, true);
  // The counters were zeroed, so two more are out; `mKeep` adds them to the 2 already in this
  // record.
  EXPECT_EQ(std::pair(status.mKeep, status.mCSubR), std::pair(4, 2));

  auto& fixed = ObjectPool<Thing<1>>::Inst();
  fixed.Reserve(1, 0);
  EXPECT_TRUE(fixed.CreateObject() && !fixed.CreateObject());
}

TEST(ObjectPool, ARestartFreesOnlyWhatWaits) {
  auto& pool = ObjectPool<Thing<2>>::Inst();
  auto* used = pool.CreateObject();
  Utils::AllObjectPool::Clear();
  EXPECT_EQ(Thing<2>::living, 1);
  EXPECT_EQ(used->disposed, 0);
  pool.Release(used);
  ObjectPoolStatus status;
  pool.GetStatus(status, false);
  // The object waits again, but it dates from before the clear and is not counted among all.
  EXPECT_EQ(std::pair(status.mFree, status.mAll), std::pair(1, 0));
  pool.Clear();
  EXPECT_EQ(Thing<2>::living, 0);
}

TEST(NamedObjectPool, KeepsNamesApartAndDisposesAll) {
  auto& pool = NamedObjectPool<Thing<3>>::Inst();
  auto *rock = pool.CreateObject("rock"), *ruin = pool.CreateObject("ruin");
  pool.Release("rock", rock);
  EXPECT_NE(pool.CreateObject("ruin"), rock);
  // Each name made its own batch of four: rock has four free again, ruin two.
  EXPECT_EQ(pool.GetStatus(true), "mCreate = 3/ mRelease = 1/ mKeep = 2/\nmFree = 6/ mAll = 8");
  EXPECT_EQ(pool.CreateObject("rock"), rock);
  // One taken since the counters were zeroed: here `mKeep` is set afresh, not added up.
  EXPECT_THAT(pool.GetStatus(true), testing::HasSubstr("mKeep = 1/"));
  pool.Clear();
  EXPECT_EQ(ruin->disposed, 1);
  // Of eight, the five that waited are freed; the rock and both ruins are still out.
  EXPECT_EQ(Thing<3>::living, 3);
}

TEST(IndexedList, ReusesTheNumberFreedLast) {
  VlkGame::D::InitLogCallback(false, true, true, true);
  host::LogLines log;
  IndexedList<const char*> list(4);
  // Braces evaluate from left to right, which fixes the order of the calls.
  EXPECT_EQ((std::vector{list.Add("a"), list.Add("b"), list.Add("c")}), (std::vector{2, 3, 4}));
  EXPECT_STREQ(list.Remove(3), "b");
  EXPECT_STREQ(list.Remove(2), "a");
  for (int none : {-1, 0, 1, 3, 5}) EXPECT_FALSE(list[none] || list.Remove(none)) << none;
  // The other numbers are out of range and answered without a log line.
  EXPECT_EQ(std::ranges::count(log.Take(), '\n'), 2);  // 1 and 3
  // 2 was freed after 3 and so comes first; with the chain used up, the list grows to 5.
  EXPECT_EQ((std::vector{list.Add("d"), list.Add("e"), list.Add("f")}), (std::vector{2, 3, 5}));
  EXPECT_STREQ(list.Replace(4, "g"), "c");
  EXPECT_STREQ(list[4], "g");
  list.Clear();
  EXPECT_EQ(list.Add("h"), 2);
}

}  // namespace
