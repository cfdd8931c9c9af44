/*
 * Checks both modes of CacheList, the one that keeps removed objects for reuse and the one that
 * drops them.
 */
#include "util/pools/CacheList.h"

using Utils::CacheList;

namespace {

TEST(CacheList, KeepsItsObjectsForReuse) {
  CacheList<std::string> list;
  list.Add("b");
  list.Add("a");
  list.Add("c");
  // The index only has to be valid: the list gets shorter at its end, so "c" goes and "b" stays.
  list.RemoveAt(0);
  EXPECT_EQ(list.Count(), 2);
  EXPECT_EQ(list[0], "b");
  EXPECT_FALSE(list.Contains("c"));
  list.Sort([](const std::string& a, const std::string& b) { return a.compare(b); });
  EXPECT_EQ(list[0] + list[1], "ab");
  list.Clear();
  list.Remove("a");  // nothing left to take out
  EXPECT_EQ(list.Count(), 0);
  // Sorting left "a" in the first slot, and Clear didn't wipe it.
  EXPECT_EQ(list.Add(), "a");
  list.AddRange({"x", "y", "z"});
  EXPECT_EQ(list[2] + list[3], "yz");
}

TEST(CacheList, CanLetThemGo) {
  CacheList<std::string> list(4, false);
  list.AddRange({"a", "b", "c"});
  list.Remove("b");
  list.Remove("x");
  EXPECT_EQ(list[0] + list[1], "ac");
  list.Clear();
  EXPECT_EQ(list.Add(), "");
}

}  // namespace
