/*
 * Feeds BundleMap small texts, some well formed and some damaged in one place each. The binary
 * block is put together by hand from Count and length bytes, then encoded, so that each test shows
 * the exact bytes that are read.
 */
#include "resources/bundles/BundleMap.h"

#include "host/base/Base64.h"

using namespace Velkin::Resources::Standard;

namespace {

// In the byte order of the machine, just as the reader copies it.
std::string Count(int32_t count) { return {reinterpret_cast<const char*>(&count), 4}; }

TEST(BundleMap, ListsFilesAndWhatIsInThem) {
  std::string longName(200, 'a');
  // For the first town: 200 a's, whose length takes two bytes, and "b", then "base". Intro is raw
  // and has no part here; the second town has a count of -1, read as none, and 0. "more" is left
  // over and ignored. The literals are split because b is a hex digit and would become part of the
  // escape before it.
  std::string block = Count(2) + "\xC8\x01" + longName +
                      "\x01"
                      "b" +
                      Count(1) +
                      "\x04"
                      "base" +
                      Count(-1) + Count(0) + "more";
  BundleMap map;
  map.ReadFrom("town:t1.bundle: 12 :ab:0:2:seventh\r\nintro:i.mp4:7::1:x\rtown:t2.bundle:-1::true:1\n&BundleInfo%#" +
               host::ToBase64(block) + "\nno entry any more");
  auto& items = map.Bundles();
  ASSERT_EQ(items.size(), 3u);
  EXPECT_EQ(items[0].ToString(), "town:t1.bundle");
  EXPECT_EQ(items[0].Size, 12);
  EXPECT_EQ(items[0].MD5, "ab");
  EXPECT_EQ(items[0].BundleType, EBundleType::AdditionalBundle);
  EXPECT_EQ(items[0].Assets, (std::vector<std::string>{longName, "b"}));
  EXPECT_EQ(items[0].Dependencies, std::vector<std::string>{"base"});
  EXPECT_TRUE(items[1].IsRaw);
  EXPECT_EQ(items[1].BundleType, EBundleType::None);
  EXPECT_FALSE(items[2].IsRaw);
  EXPECT_TRUE(items[2].Assets.empty());
  // Two entries are called town, and the later one wins.
  EXPECT_EQ(map.VlkBundleMapItemFromName("town"), &items[2]);
  EXPECT_EQ(map.VlkBundleMapItemFromName("castle"), nullptr);
}

TEST(BundleMap, RefusesWhatIsDamagedAndKeepsWhatItHad) {
  BundleMap map;
  map.ReadFrom("a:a.bundle:1::0:0");
  auto block = [](const std::string& bytes) { return "a:b:1::0:0\n&BundleInfo%:" + host::ToBase64(bytes); };
  // In order: five fields, an empty line, no number, a number beyond 32 bits, and broken Base64.
  // Then the blocks: one byte where a count takes four, more names than bytes, a length without an
  // end, a name one byte short, and no count for the dependencies.
  const std::string bad[] = {"a:b:1::0",
                             "a:b:1::0:0\n\nc:d:1::0:0",
                             "a:b:big::0:0",
                             "a:b:99999999999::0:0",
                             "&BundleInfo%QUJD",
                             block("\1"),
                             block(Count(INT32_MAX)),
                             block(Count(1) + "\xFF\xFF\xFF\xFF\xFF\xFF"),
                             block(Count(1) + "\x05"
                                              "four"),
                             block(Count(0))};
  for (const std::string& text : bad) EXPECT_ANY_THROW(map.ReadFrom(text)) << text;
  // The good map read at first has survived all the failures.
  EXPECT_EQ(map.Bundles().at(0).FinalName, "a.bundle");
}

TEST(BundleMap, FileNamesOfServersStayInTheirFolder) {
  for (auto name : {"", ".", "..", "../a", "a/b", "/etc/passwd", "a\\b"}) EXPECT_FALSE(IsPlainFileName(name)) << name;
  EXPECT_FALSE(IsPlainFileName(std::string_view("a\0b", 3)));
  // Two dots are refused as a whole name, not as the beginning of one.
  for (auto name : {"a", "..a", "town_1a2b.bundle"}) EXPECT_TRUE(IsPlainFileName(name)) << name;
}

}  // namespace
