/*
 * Passes BitStreamUtil's calls on to one shared reader, and decodes single values for
 * BitStreamUtil_Native straight from the words it is given.
 */
#include "worldmap/scene/height/BitStreamUtil.h"

#include <algorithm>

#include "util/codecs/BitStreamReader.h"

namespace Velkin::BigSceneFx {
namespace {
Utils::BitStreamReader reader;
}

void BitStreamUtil::SetBuffer(std::span<const uint32_t> words, int bitPos) { reader.SetBuffer(words, bitPos); }
int BitStreamUtil::Position() { return reader.Position(); }
void BitStreamUtil::Position(int bit) { reader.Position(bit); }
uint32_t BitStreamUtil::ReadValue(int count) { return reader.ReadValue(count); }

int BitStreamUtil_Native::ReadCodeIndex(std::span<const uint32_t> words, int bitPos, int index) {
  auto field = [&](size_t at, size_t count) -> uint32_t {
    size_t word = at / 32;
    // A count of 0 must leave here, as the shift below could then reach 64, which is undefined.
    if (word >= words.size() || count == 0) return 0;
    count = std::min(count, words.size() * 32 - at);
    // Two words suffice, since a width of 4 bits is at most 15: a field at bit 30 of 4 bits is
    // shifted down by 64 - 30 - 4 = 30.
    uint64_t pair = uint64_t(words[word]) << 32 | (word + 1 < words.size() ? words[word + 1] : 0);
    return uint32_t(pair >> (64 - at % 32 - count)) & BitMaskHelperLUT[count];
  };
  size_t width = field(size_t(bitPos), 4);
  return int(field(size_t(bitPos) + 4 + size_t(index) * width, width));
}

}  // namespace Velkin::BigSceneFx
