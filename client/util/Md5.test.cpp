/*
 * Checks MD5 against known and equivalent inputs, and Inflate against zlib's own compress.
 */
#include "util/Md5.h"

#include <zlib.h>

#include "util/Inflate.h"

using namespace Utils;

namespace {

TEST(Md5, OfTextsAndStreams) {
  EXPECT_EQ(Md5Text("abc"), "900150983cd24fb0d6963f7d28e17f72");
  // One "?" stands for a whole character, not for each of its UTF-8 bytes.
  EXPECT_EQ(Md5OfAscii("é城"), Md5Text("??"));
  std::string large(200'000, 'x');
  std::istringstream stream("skip" + large);
  stream.seekg(4);
  EXPECT_EQ(Md5Text(stream), Md5Text(large));
}

TEST(Inflate, GivesAllOrThrows) {
  for (size_t size : {0u, 3u, 5'000'000u}) {
    std::vector<uint8_t> data(size, 'a'), packed(compressBound(size));
    uLongf length = packed.size();
    ASSERT_EQ(compress(packed.data(), &length, data.data(), size), Z_OK);
    packed.resize(length);
    EXPECT_TRUE(Inflate(packed) == data) << size;
    // Half a stream must throw, even where the data was empty.
    packed.resize(length / 2);
    EXPECT_THROW(Inflate(packed), std::runtime_error);
  }
}

}  // namespace
