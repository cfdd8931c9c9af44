/*
 * Checks access to single bits and fields in words, arrays and streams, mostly at the borders:
 * across two words, at the last bit and past the end. Fields count from the highest bit, so the
 * first four bits of 0xA0000000 are 1010.
 */
#include "util/codecs/Bit.h"

#include "util/codecs/BitArray.h"
#include "util/codecs/BitData.h"
#include "util/codecs/BitField256.h"
#include "util/codecs/BitStreamReader.h"
#include "util/codecs/DataBitArray.h"

using namespace Utils;
using SlgGame::BitData;

namespace {

TEST(Bit, SingleBitsAndFields) {
  // Positions 32 and -1 don't exist and read as false even with all bits set.
  EXPECT_TRUE(Bit::getBit(-1, 31) && !Bit::getBit(-1, 32) && !Bit::getBit(-1, -1));
  EXPECT_EQ(Bit::setBit(0, 31, true), INT32_MIN);
  EXPECT_EQ(Bit::setBit(5, 32, true), 5);

  const int32_t word = int32_t(0xA0000000);
  // A new value is cut to the field's length: 0xF3 put into the first four bits of 0xA5 leaves 3
  // there, giving 0x35.
  const std::pair<int32_t, int32_t> cases[] = {
      {Bit::getBit(word, 0, 4), 10},
      {Bit::getBit(word, 2, 2), 2},
      {Bit::getBit(word, 30, 4), 0},  // doesn't fit
      {Bit::getBit(word, 30, 32), word},
      {Bit::getBit(word, 5, 0), 0},
      {Bit::setBit(0, 28, 4, 15), 15},
      {Bit::setBit(5, 0, 0, 1), 5},
      {Bit::setBit(-1, 0, 4, 0), 0x0FFFFFFF},
      {Bit::getBit(0b101'10, 5, 3, 2), 0b10},
      {BitData::getBit(uint8_t(0xA5), 0, 4), 10},
      {BitData::setBit(uint8_t(0xA5), 0, 4, uint8_t(0xF3)), 0x35},
      {BitData::setBit(0b11111, 5, 31, 1, 2, 0), 0b10011},
  };
  for (const auto& [value, expected] : cases) EXPECT_EQ(value, expected);
}

TEST(BitArray, FieldsMayStraddleWords) {
  BitArray bits("flags", {0, 0});
  // 9 is 1001: its first half, 10, ends the first word and its second half, 01, begins the next.
  // Set returns that second word.
  EXPECT_EQ(bits.Set(30, 4, 9), 0x40000000);
  EXPECT_EQ(bits.array, (std::vector<int32_t>{2, 0x40000000}));
  EXPECT_EQ(bits.Get(30, 4), 9);
  bits.Set(64, 32, -5);  // grows to twice the size
  EXPECT_EQ(bits.Length(), 128);
  EXPECT_EQ(bits.Get(64, 32), -5);
  bits.Set(33, 32, 0x12345678);
  EXPECT_EQ(bits.Get(33, 32), 0x12345678);
  // The field would end at 129, past the 128 bits, and reads as 0, not as the part that exists.
  EXPECT_EQ(bits.Get(120, 9), 0);
  EXPECT_THROW(bits.Set(-1, 4, 1), std::out_of_range);
  EXPECT_EQ(BitArray("", {-1, 3}).GetCRC() + BitArray("").GetCRC(), 2);
}

TEST(DataBitArray, ReadsWordsFromEitherEnd) {
  SlgGame::DataBitArray bits;
  bits.Init({1});
  // The second argument is the opposite of the bit expected, so falling back on it would fail the
  // test. Init turns each word around: the 1 is found at 31.
  EXPECT_TRUE(bits.Get(31, false) && !bits.Get(0, true));
  EXPECT_EQ(bits.GetCRC(), INT32_MIN);
  bits.InitFromArray(std::vector<int32_t>{1});
  EXPECT_TRUE(bits.Get(0, false));
  bits.AddLength(3);
  // 32 + 3 bits make 34 the last position, and Set refuses 35.
  EXPECT_TRUE(bits.Set(34, true) && !bits.Set(35, true));
  EXPECT_EQ(bits.GetCRC(), 1);
  bits.Clear();
  EXPECT_TRUE(bits.Get(0, true) && !bits.Set(0, true));
}

TEST(BitField256, CountsWhatIsBelow) {
  BitField256 field;
  for (int pos : {0, 63, 64, 255}) field.SetBit(pos, true);
  // The position itself isn't counted: below 64 lie 0 and 63, below 65 also 64, and 255 adds
  // nothing to its own count.
  for (auto [pos, count] : {std::pair{0, 0}, {1, 1}, {64, 2}, {65, 3}, {255, 3}})
    EXPECT_EQ(field.CountBitsBelow(pos), count) << pos;
  field.SetBit(63, false);
  EXPECT_EQ(field.CountBitsBelow(255), 2);
  EXPECT_THROW(field.GetBit(256), std::out_of_range);
}

TEST(BitStreamReader, ReadsAcrossWordsToTheEnd) {
  const std::vector<uint32_t> words{0x0000000A, 0x50000000};
  BitStreamReader reader;
  EXPECT_THROW(reader.ReadValue(1), std::logic_error);
  // Two words hold 64 bits, so a start at 64 is already outside.
  EXPECT_THROW(reader.SetBuffer(words, 64), std::invalid_argument);
  reader.SetBuffer(words, 28);
  // From bit 28, the last four bits of the first word give A and the first four of the second give
  // 5.
  EXPECT_EQ(reader.ReadValue(8), 0xA5u);
  EXPECT_EQ(reader.Position(), 36);
  reader.Position(0);
  EXPECT_EQ(reader.ReadValue(32), 10u);
  reader.Position(60);
  uint32_t bits = 9;
  // Only four bits remain after 60. Read takes those and returns their number, where ReadValue
  // throws.
  EXPECT_EQ(reader.Read(bits, 2, 8), 4);
  EXPECT_EQ(bits, 0u);
  EXPECT_THROW(reader.ReadValue(1), std::out_of_range);
  EXPECT_THROW(reader.Position(64), std::out_of_range);
}

}  // namespace
