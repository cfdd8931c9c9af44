/*
 * Checks the small containers: the map that lists its values, the slots per enumeration value, the
 * flipping list and removal by swapping. Most checks are about order, since swapping moves the
 * last element and sorting or inserting changes what an index means.
 */
#include "util/DictionaryEx.h"

#include "host/base/LogLines.h"
#include "util/ListExt.h"
#include "util/threads/FlipList.h"

using namespace Utils;

namespace {

// Joins the values in list order, so one comparison checks both membership and order.
template <class V>
std::string Listed(const DictionaryEx<int, V>& map) {
  std::string all;
  for (int i = 0; i < map.Count(); ++i) all += map[size_t(i)];
  return all;
}

TEST(DictionaryEx, ListsValuesInOrder) {
  DictionaryEx<int, std::string> map;
  map.Add(1, "a");
  map.Add(1, "x");
  map.Add(2, "b");
  map.Insert(0, 3, "c");
  // The second Add of key 1 is ignored, and c was inserted in front: cab, followed by a for key 1.
  EXPECT_EQ(Listed(map) + map.Find(1), "caba");
  // Both b and c match; the search follows the list, where c stands first.
  EXPECT_EQ(map.Find([](const std::string& v) { return v > "a"; }), "c");
  map.Sort([](const std::string& a, const std::string& b) { return a.compare(b); });
  EXPECT_EQ(Listed(map), "abc");
  map.IsDirty(false);
  map.Remove(7);
  EXPECT_FALSE(map.IsDirty());
  // The last value fills the hole: abc without a becomes cb, not bc.
  map.RemoveAt(1, 0);
  EXPECT_TRUE(map.IsDirty());
  EXPECT_EQ(Listed(map), "cb");
  map.Remove(3);
  EXPECT_EQ(Listed(map), "b");
  std::string value = "old";
  // A miss clears the output value, so the old text doesn't survive.
  EXPECT_FALSE(map.TryGetValue(3, value));
  EXPECT_EQ(value, "");
}

TEST(DictionaryEx, TheKeyMayBePartOfTheValue) {
  DictionaryEx<int, int> map;
  for (int key : {1, 2, 3}) map.Add(key, key);
  // The key refers to the list slot itself. Were the slot overwritten with 3 before the key is
  // erased, key 3 would go instead of 1.
  map.RemoveAt(map[0], 0);
  EXPECT_FALSE(map.ContainsKey(1));
  EXPECT_TRUE(map.ContainsKey(3));
}

TEST(DictionaryEx, AWalkEndsAtTheFirstException) {
  host::LogLines log;
  DictionaryEx<int, int> map;
  for (int i = 0; i < 3; ++i) map.Add(i, i);
  int seen = 0;
  map.Run([&](int value) {
    ++seen;
    if (value == 1) throw std::runtime_error("stop");
  });
  // The values 0 and 1 are visited; the exception at 1 keeps 2 from its turn.
  EXPECT_EQ(seen, 2);
  EXPECT_THAT(log.Take(), testing::HasSubstr("stop"));
}

enum class Race { Human, Orc, Elf };

TEST(DictionaryEnum, HasASlotForEveryValue) {
  DictionaryEnum<Race, int> map;
  map[Race::Elf] = 3;
  EXPECT_EQ(map[Race::Elf], 3);
  EXPECT_THROW(map[Race(3)], std::out_of_range);
  EXPECT_EQ(EnumName(Race::Orc), "Orc");
}

TEST(FlipList, GivesWhatWasWrittenSinceTheLastFlip) {
  FlipList<char> list;
  list.Write('a');
  list.Write('b');
  EXPECT_EQ(list.WritingCount(), 2);
  auto& read = list.Flip();
  EXPECT_EQ(read, (std::vector<char>{'a', 'b'}));
  list.Write('c');
  // The list just read is the next to be written, so the reader has to empty it before flipping
  // again.
  read.clear();
  EXPECT_EQ(list.Flip(), std::vector<char>{'c'});
}

TEST(ListExt, RemovesBySwappingWithTheLast) {
  std::vector<char> list{'a', 'b', 'c', 'd'};
  // An int is taken as an index and a char as a value, so this removes b and puts d in its place.
  ListExt::RemoveBySwap(list, 1);
  EXPECT_EQ(list, (std::vector<char>{'a', 'd', 'c'}));
  EXPECT_TRUE(ListExt::RemoveBySwap(list, 'a'));
  EXPECT_FALSE(ListExt::RemoveBySwap(list, 'a'));
  EXPECT_TRUE(ListExt::RemoveBySwap(list, [](char c) { return c > 'c'; }));
  EXPECT_EQ(list, std::vector<char>{'c'});
  EXPECT_THROW(ListExt::RemoveBySwap(list, 1), std::out_of_range);
  list.clear();
  EXPECT_THROW(ListExt::LastItem(list), std::out_of_range);
}

}  // namespace
