#pragma once
// Fields of bits in a row of words, the highest bit of the first word first. One that reaches beyond the end is cut there.
#include <array>
#include <cstdint>
#include <span>

namespace Velkin::BigSceneFx {

struct BitStreamLayout {
  static constexpr int BitBuffer_SizeOfElement_Shift = 5, BitBuffer_SizeOfElement = 32, SizeOfUInt32 = 32,
                       BitBuffer_SizeOfElement_Mod = 31;
  // So many low bits.
  static constexpr std::array<uint32_t, 33> BitMaskHelperLUT = [] {
    std::array<uint32_t, 33> masks{};
    for (size_t bits = 1; bits < masks.size(); ++bits) masks[bits] = masks[bits - 1] << 1 | 1;
    return masks;
  }();
};

// One reader for the main thread; the words must outlive its use. Wrong use throws.
struct BitStreamUtil : BitStreamLayout {
  static void SetBuffer(std::span<const uint32_t> words, int bitPos);
  static int Position();
  static void Position(int bit);
  static uint32_t ReadValue(int count);
};

// Keeps nothing, so it serves any thread.
struct BitStreamUtil_Native : BitStreamLayout {
  // At `bitPos` stand 4 bits of width, then values of that width: the one at `index`.
  static int ReadCodeIndex(std::span<const uint32_t> words, int bitPos, int index);
};

}  // namespace Velkin::BigSceneFx
