#include "util/codecs/SimpleCollectionSerializer.h"

#include <map>

#include "util/Logger.h"

using namespace Tessaly::Utils;
using Blob = SimpleCollectionSerializer;

namespace {

template <class... Values>
std::vector<uint8_t> Written(const Values&... values) {
  std::vector<uint8_t> stream;
  (Blob::Write(stream, values), ...);
  return stream;
}
std::vector<uint8_t> Hex(std::string_view text) {
  std::vector<uint8_t> bytes;
  for (size_t i = 0; i < text.size(); i += 3) bytes.push_back(uint8_t(std::stoi(std::string(text.substr(i, 2)), nullptr, 16)));
  return bytes;
}

TEST(Blob, Layout) {
  struct {
    std::vector<uint8_t> got, expected;
  } cases[] = {
      {Written(std::vector{1, -2}), Hex("02 00 00 00 01 00 00 00 FE FF FF FF")},
      {Written(std::map<std::string, int>{{"ab", 7}}), Hex("01 00 00 00 02 00 00 00 61 62 07 00 00 00")},
      {Written(1.0f, 1.0, true, int16_t(-2)), Hex("00 00 80 3F 00 00 00 00 00 00 F0 3F 01 FE FF")},
      {Written(std::vector<bool>{true}, std::vector<std::string>{}), Hex("01 00 00 00 01 00 00 00 00")},
  };
  for (auto& [got, expected] : cases) EXPECT_EQ(got, expected);

  tsl::ordered_map<int, uint8_t> unsorted{{3, uint8_t(3)}, {1, uint8_t(1)}};
  std::vector<uint8_t> sorted, asTheyCame;
  Blob::Write(sorted, unsorted);
  Blob::Write(asTheyCame, unsorted, false);
  EXPECT_EQ(sorted[4], 1);
  EXPECT_EQ(asTheyCame[4], 3);
}

TEST(Blob, ReadsBackWhatWasWritten) {
  std::vector<uint8_t> stream = Written(std::vector<std::string>{"a", "", "城"}, std::vector{0.5f}, int64_t(-5), 2.5);
  Blob::EngineVector3Int::Write(stream, {1, 2, 3});
  Blob::Write(stream, std::map<int, bool>{{1, true}, {2, false}});
  int offset = 0;
  std::vector<std::string_view> texts;
  std::vector<float> floats;
  std::unordered_map<int, bool> flags;
  EXPECT_TRUE(Blob::Read(stream, offset, texts));
  EXPECT_TRUE(Blob::Read(stream, offset, floats));
  EXPECT_EQ(Blob::Read<int64_t>(stream, offset), -5);
  EXPECT_EQ(Blob::Read<double>(stream, offset), 2.5);
  EXPECT_EQ(Blob::EngineVector3Int::Read(stream, offset), glm::ivec3(1, 2, 3));
  EXPECT_TRUE(Blob::Read(stream, offset, flags));
  EXPECT_EQ(texts, (std::vector<std::string_view>{"a", "", "城"}));
  EXPECT_EQ(floats, (std::vector{0.5f}));
  EXPECT_TRUE(flags.at(1) && !flags.at(2));
  EXPECT_EQ(offset, int(stream.size()));
  EXPECT_EQ(texts[2].data(), StringEx::IsInterned("城").data());

  offset = 0;
  std::map<int, int> twice;
  EXPECT_TRUE(Blob::Read(Hex("02 00 00 00 01 00 00 00 05 00 00 00 01 00 00 00 06 00 00 00"), offset, twice));
  EXPECT_EQ(twice, (std::map<int, int>{{1, 6}}));
  offset = 0;
  EXPECT_EQ(Blob::Read<std::string>(Hex("02 00 00 00 C0 61"), offset), "\uFFFDa");
  offset = 0;
  EXPECT_TRUE(Blob::Read<bool>(Hex("02"), offset));
}

TEST(Blob, BrokenOnes) {
  int lines = 0;
  Func<void, const std::string&> count = [&](const std::string&) { ++lines; };
  Logger::ErrorHandler += count;
  std::vector<int> list;
  std::vector<uint8_t> bytes;
  std::map<int, std::string> map;
  for (const char* blob : {"", "01 00 00", "FF FF FF FF", "FF FF FF 7F 01 00 00 00", "04 00 00 00 01 02 03"}) {
    int offset = 0;
    EXPECT_THROW(Blob::Read(Hex(blob), offset, list), std::out_of_range) << blob;
    EXPECT_THROW(Blob::Read(Hex(blob), offset = 0, bytes), std::out_of_range) << blob;
    EXPECT_THROW(Blob::Read(Hex(blob), offset = 0, map), std::out_of_range) << blob;
  }
  EXPECT_EQ(lines, 0);

  auto cut = Hex("03 00 00 00 01 00 00 00 02 00 00 00 03 00");
  int offset = 0;
  EXPECT_FALSE(Blob::Read(cut, offset, list));
  EXPECT_EQ(list, (std::vector{1, 2}));
  EXPECT_FALSE(Blob::Read(cut, offset = 0, list, true));
  EXPECT_EQ(list, (std::vector{1, 2, 0}));
  EXPECT_FALSE(Blob::Read(Hex("02 00 00 00 01 00 00 00 01 00 00 00 61 02 00 00 00 FF FF FF FF"), offset = 0, map));
  EXPECT_EQ(map, (std::map<int, std::string>{{1, "a"}}));
  EXPECT_EQ(lines, 3);
  Logger::ErrorHandler -= count;
}

TEST(BitConverterEx, BothOrders) {
  std::vector<uint8_t> bytes(8);
  EXPECT_EQ(BitConverterEx::CopyInt32InBigEndianOrder(0x01020304, bytes, 2), 6);
  EXPECT_EQ(bytes, Hex("00 00 01 02 03 04 00 00"));
  EXPECT_EQ(BitConverterEx::CopyInt32InLittleEndianOrder(0x01020304, bytes), 4);
  EXPECT_EQ(bytes, Hex("04 03 02 01 03 04 00 00"));
  EXPECT_THROW(BitConverterEx::CopyInt32InBigEndianOrder(1, bytes, 5), std::out_of_range);
  EXPECT_THROW(BitConverterEx::CopyInt32InBigEndianOrder(1, bytes, -1), std::out_of_range);
  int16_t small = 0;
  BitConverterEx::ToInt16InBigEndianOrder(small, Hex("FF FE"));
  EXPECT_EQ(small, -2);
  BitConverterEx::ToInt16InLittleEndianOrder(small, Hex("FE FF"));
  EXPECT_EQ(small, -2);
  double number = 0;
  BitConverterEx::CopyDoubleInBigEndianOrder(-1.5, bytes);
  EXPECT_EQ(BitConverterEx::ToDoubleInBigEndianOrder(number, bytes), 8);
  EXPECT_EQ(number, -1.5);
  EXPECT_EQ(BitConverterEx::ReverseBits(int16_t(0x1122)), 0x2211);
  std::vector<uint8_t> stream;
  MemoryStreamEx::WriteInt64InBigEndianOrder(stream, 1);
  EXPECT_EQ(stream, Hex("00 00 00 00 00 00 00 01"));
}

TEST(StringEx, ATextIsPooledOnce) {
  EXPECT_EQ(StringEx::IsInterned("never pooled").data(), nullptr);
  std::string text(100000, 'x');
  auto pooled = StringEx::Intern(text);
  EXPECT_EQ(StringEx::Intern(std::string(text)).data(), pooled.data());
  EXPECT_NE(pooled.data(), text.data());
  EXPECT_EQ(StringEx::IsInterned(text), text);
}

}  // namespace
