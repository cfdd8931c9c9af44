#include "util/codecs/Inflate.h"

#include <zlib.h>

#include "messages/game/basics.h"
#include "util/codecs/ProtocolBuffersUtils.h"

using namespace Utils;

namespace {

TEST(Inflate, GivesAllOrThrows) {
  for (size_t size : {0u, 3u, 5'000'000u}) {
    std::vector<uint8_t> data(size, 'a'), packed(compressBound(size));
    uLongf length = packed.size();
    ASSERT_EQ(compress(packed.data(), &length, data.data(), size), Z_OK);
    packed.resize(length);
    EXPECT_TRUE(Inflate(packed) == data) << size;
    packed.resize(length / 2);
    EXPECT_THROW(Inflate(packed), std::runtime_error);
  }
}

TEST(ProtocolBuffersUtils, ReadsPlainAndCompressedMessages) {
  using P = ProtocolBuffersUtils;
  using Bytes = std::vector<uint8_t>;
  EXPECT_TRUE(P::IsCompressZip(Bytes{0x78, 0x9C}) && !P::IsCompressZip(Bytes{0x78, 0x9D}) && !P::IsCompressZip(Bytes{0x78}));
  EXPECT_TRUE(SysUtil::IsCompressZip(Bytes{0x78, 0}));
  Bytes result{1};
  EXPECT_FALSE(P::UncompressZip(Bytes{0x78}, result));
  EXPECT_TRUE(result.empty());

  const Bytes plain{0x08, 5, 0x10, 7};
  Bytes packed(compressBound(plain.size()));
  uLongf length = packed.size();
  compress(packed.data(), &length, plain.data(), plain.size());
  packed.resize(length);
  for (const Bytes& bytes : {plain, packed}) {
    auto message = P::Deserialize<SlgGame::Message::Vector2Msg>(bytes);
    EXPECT_TRUE(message->X() == 5 && message->Y() == 7);
  }
}

}  // namespace
