/*
 * Checks the exact bytes of single values, a round trip through many types, and the errors on
 * short data or in the wrong mode. Written runs a lambda on a fresh buffer and returns its bytes,
 * which the round trip then reads with a second buffer.
 */
#include "util/codecs/BytesBuffer.h"

using host::Vec3;
using Utils::BytesBuffer;
using Bytes = std::vector<uint8_t>;

namespace {

Bytes Written(std::function<void(BytesBuffer&)> write) {
  BytesBuffer buffer;
  write(buffer);
  return buffer.ToBytes();
}

TEST(BytesBuffer, PacksValues) {
  // The lowest byte comes first: -2 is 0xFFFE and gives FE FF. In the last case 0x09 marks the
  // first component as 0 and the second as 1, so only 0.5 follows, which is 0x3F000000.
  const std::pair<Bytes, Bytes> cases[] = {
      {Written([](auto& b) { b.WriteInt(1); }), {1, 0, 0, 0}},
      {Written([](auto& b) { b.WriteShort(-2); }), {0xFE, 0xFF}},
      {Written([](auto& b) { b.WriteMiniString(""); }), {0}},
      {Written([](auto& b) { b.WriteMiniString("é"); }), {2, 0xC3, 0xA9}},
      {Written([](auto& b) { b.WriteBytes(Bytes{7, 8, 9}, 2); }), {2, 0, 0, 0, 7, 8}},
      {Written([](auto& b) { b.WriteVector3({0, 1, 0.5f}, true); }), {0x09, 0, 0, 0, 0x3F}},
  };
  for (const auto& [bytes, expected] : cases) EXPECT_EQ(bytes, expected);
  EXPECT_THROW(Written([](auto& b) { b.WriteMiniString(std::string(256, 'x')); }), std::length_error);
}

TEST(BytesBuffer, GivesBackWhatWasWritten) {
  Bytes bytes = Written([](auto& b) {
    b.WriteULong(~0ull);
    b.WriteBool(true);
    b.WriteFloat(1.5f);
    b.WriteBytes(Bytes{7, 8});
    // The first component is so close to 1 that it is stored as a flag, hence the exact 1 that is
    // expected below.
    b.WriteVector3({1.0000001f, 0, -3}, true);
    b.WriteVector3({1, 0, -3}, false);
    b.WriteColor({1, 0.5f, 0, 0.2f});
    b.WriteRect({1, 2, 3, 4});
    b.WriteMiniString("城");
  });
  BytesBuffer buffer(bytes);
  EXPECT_EQ(buffer.ReadULong(), ~0ull);
  EXPECT_TRUE(buffer.ReadBool());
  EXPECT_EQ(buffer.ReadFloat(), 1.5f);
  EXPECT_EQ(buffer.ReadBytes(), (Bytes{7, 8}));
  EXPECT_EQ(buffer.ReadVector3(true), Vec3(1, 0, -3));
  EXPECT_EQ(buffer.ReadVector3(false), Vec3(1, 0, -3));
  // The alpha of 0.2 isn't stored and comes back as 1.
  EXPECT_EQ(buffer.ReadColor(), (host::Color{1, 0.5f, 0, 1}));
  EXPECT_EQ(buffer.ReadRect(), (host::Rect{1, 2, 3, 4}));
  EXPECT_EQ(buffer.ReadMiniString(), "城");
  // Nothing is left, so the reads took just as many bytes as the writes made.
  EXPECT_THROW(buffer.ReadByte(), std::out_of_range);
}

TEST(BytesBuffer, RefusesBrokenDataAndWrongUse) {
  // cut announces 5 bytes but has only 1 behind the length; negative announces -1.
  const Bytes cut{5, 0, 0, 0, 1}, negative{0xFF, 0xFF, 0xFF, 0xFF};
  EXPECT_EQ(BytesBuffer(cut).ReadBytes(), Bytes{1});
  EXPECT_THROW(BytesBuffer(negative).ReadBytes(), std::invalid_argument);
  // Needs 8 bytes, and cut has 5 in all.
  EXPECT_THROW(BytesBuffer(cut).ReadLong(), std::out_of_range);
  BytesBuffer reader(cut), writer;
  EXPECT_THROW(reader.WriteInt(1), std::logic_error);
  EXPECT_THROW(writer.ReadInt(), std::logic_error);
  reader.Close();
  EXPECT_THROW(reader.ReadByte(), std::logic_error);
}

}  // namespace
